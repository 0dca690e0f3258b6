#include "portal/testing/sample_pages.h"

namespace portal {

SamplePages::SamplePages() : server("sample/portal", "http://backend.test")
{
    server.KeepWorld("");
    settings = Deployment::read("sample/portal/deployment.json");
    host.answers["reportLogin"] = {};
    host.answers["reportRegister"] = {};
    backend->onRequest = [this](const HttpRequest& request) { pass(request); };
}

SamplePages::~SamplePages()
{
    backend->onRequest = {}; // pages that close may still ask
}

void SamplePages::open(const QString& route, const QVariantMap& arguments)
{
    shell->router->open(route, {.arguments = arguments});
    advance(300);
}

void SamplePages::press(const QString& button)
{
    advance(2100);
    tap(button);
    advance(400);
}

void SamplePages::type(const QString& field, const QString& text)
{
    item(field + "Text")->setProperty("text", text);
    settle();
}

void SamplePages::loginByPassword(const QString& account, const QString& password)
{
    type("account", account);
    type("password", password);
    tap("agree");
    press("login");
}

void SamplePages::startAs(const QString& account, const QString& password)
{
    start("/main_screen");
    open("/login_screen");
    loginByPassword(account, password);
    EXPECT_EQ(topRoute(), "/main_screen");
    EXPECT_TRUE(shell->user.isLoggedIn());
}

size_t SamplePages::asked(const QString& path) const
{
    return size_t(std::ranges::count(backend->requests, path, &HttpRequest::path));
}

void SamplePages::pass(const HttpRequest& request)
{
    backend->replies.erase(request.path);
    backend->silent.erase(request.path);
    if (request.path == turn.first)
        line = std::exchange(turn, {}).second;
    if (!online || line == Line::Cut)
        return;
    if (line == Line::Silent) {
        backend->silent.insert(request.path);
        return;
    }
    const QString address = request.path.section("?timer=", 0, 0); // which downloads add
    if (const auto file = files.find(address); file != files.end()) {
        backend->replies[request.path] = file->second;
        return;
    }
    sample::WebQuery query{request.method.toStdString(),
                           request.url().path().toStdString(),
                           request.url().query(QUrl::FullyEncoded).toStdString(),
                           {},
                           request.body.toStdString()};
    for (const auto& [name, value] : request.headers)
        query.headers[name.toLower().toStdString()] = value.toStdString();
    if (!request.contentType.isEmpty())
        query.headers["content-type"] = request.contentType.toStdString();
    const sample::WebAnswer answer = server.Answer(query);
    if (line == Line::Lossy)
        throw HttpError(HttpErrorKind::Unknown, "the connection was closed");
    backend->replies[request.path] = QByteArray::fromStdString(answer.body);
    backend->headers[request.path].clear();
    for (const std::string& header : answer.headers)
        backend->headers[request.path].emplace_back(QByteArray::fromStdString(header.substr(0, header.find(':'))),
                                                    QByteArray::fromStdString(header.substr(header.find(": ") + 2)));
}

} // namespace portal
