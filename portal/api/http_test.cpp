#include "portal/api/endpoints/account.h"
#include "portal/api/endpoints/games.h"
#include "portal/api/endpoints/hall.h"
#include "portal/api/endpoints/messages.h"
#include "portal/api/endpoints/points.h"
#include "portal/api/endpoints/servers.h"
#include "portal/api/user_errors.h"
#include "portal/app/views/pictures.h"
#include "portal/testing/backend.h"

#include <QTcpServer>
#include <QTcpSocket>

#include <future>

namespace portal {

using Http = BackendTest;

// What a call ends with, as the page that made it sees it.
struct Outcome {
    QString error;
    std::optional<QString> toast;
    std::optional<Num> cause;
};

template <class Call>
Task<> observe(Call call, Outcome& outcome)
{
    try {
        co_await call();
    } catch (const std::exception& error) {
        outcome.error = QString::fromUtf8(error.what());
        outcome.toast = describeApiError(error);
        if (const auto* failure = dynamic_cast<const HttpError*>(&error); failure && failure->cause)
            outcome.cause = failure->cause->code;
    }
}

TEST_F(Http, BrokenRepliesEndInTheErrorMeantForThem)
{
    const QString generic = "加载失败，请检查网络是否正常~";
    const std::string path = "/api/smallTarget/score/mallList";
    const std::string wrongRow = R"({"code":0,"status":true,"entity":[5]})";
    const std::string rows = R"({"code":0,"status":true,"entity":[)";
    struct Case {
        const char* name;
        std::string rule;
        QString error;
        QString toast;
        std::optional<Num> cause;
    };
    const Case cases[] = {
        {"no JSON", "text " + path + " hello", "the reply is no JSON", generic, {}},
        {"another shape", "text " + path + " [1, 2]", "the reply is no object but array", generic, {}},
        {"no status", "text " + path + R"( {"code": 0})", "true or false expected, null found", generic, {}},
        {"a wrong row",
         "text " + path + " " + wrongRow,
         "MallCommodity: an object expected, number found",
         generic,
         {}},
        {"refused", "text " + path + R"( {"code": 7, "status": false, "msg": "卖完了"})", "卖完了", "卖完了", {}},
        {"refused with an entity that is none",
         "text " + path + R"( {"code": 7, "status": false, "msg": "卖完了", "entity": ""})",
         "卖完了",
         "卖完了",
         {}},
        {"refused without a word",
         "text " + path + R"( {"code": 7, "status": false, "msg": ""})",
         "数据获取错误，请稍后重试",
         "数据获取错误，请稍后重试",
         {}},
        {"an error page", "status " + path + " 500", "the server answered 500", generic, 53},
        {"noise", "garbage " + path + " 5000", "the reply is no JSON", generic, {}},
        {"nothing", "text " + path + " ", "the reply is no JSON", generic, {}},
    };
    for (const Case& broken : cases) {
        ASSERT_EQ(server.AddRules(broken.rule, ""), "");
        Outcome outcome;
        run([&] { return observe([] { return api(ep::mallList, 1, -1); }, outcome); });
        EXPECT_EQ(outcome.error, broken.error) << broken.name;
        EXPECT_EQ(outcome.toast, broken.toast) << broken.name;
        EXPECT_EQ(outcome.cause, broken.cause) << broken.name;
    }
}

TEST_F(Http, CutAndHugeRepliesDoNoHarm)
{
    Outcome cut;
    ASSERT_EQ(server.AddRules("cut /api/smallTarget/score/mallList 100", ""), "");
    run([&] { return observe([] { return api(ep::mallList, 1, -1); }, cut); });
    EXPECT_EQ(cut.cause, 52);
    EXPECT_EQ(context.toast.text(), "加载失败，请检查网络是否正常~");

    // 50 MB: a list that is one, brackets without end, and more than anyone would send.
    std::string rows = R"({"code":0,"status":true,"entity":[{"id":1})";
    while (rows.size() < 50'000'000)
        rows += R"(,{"commodityName":"a name of some length, to fill the list up","id":12345678})";
    const std::string replies[] = {rows + "]}", std::string(50'000'000, '['), std::string(70'000'000, ' ')};
    const QString errors[] = {"", "the reply is no JSON", "the reply is too large"};
    for (size_t i = 0; i < std::size(replies); ++i) {
        server.Handle("/api/smallTarget/score/scoreOrderList",
                      [&](const sample::WebQuery&) { return sample::WebAnswer{.body = replies[i]}; });
        Outcome outcome;
        run([&] { return observe([] { return api(ep::scoreOrderList, 2, 1); }, outcome); });
        EXPECT_EQ(outcome.error, errors[i]);
    }
}

TEST_F(Http, AStoppedServerIsToldOnceAndARetryWorks)
{
    context.config.apiBasePath = "http://127.0.0.1:9/api";
    auto away = std::make_unique<ApiClient>();
    int toasts = 0;
    QObject::connect(&context.toast, &Toast::changed, [&] { ++toasts; });
    Outcome outcome;
    run([&] { return observe([] { return api(ep::mallList, 1, -1); }, outcome); });
    EXPECT_EQ(outcome.cause, 53);
    EXPECT_EQ(toasts, 0); // the page tells it
    EXPECT_EQ(outcome.toast, "加载失败，请检查网络是否正常~");
    away.reset();

    context.config.apiBasePath.reset();
    ApiClient back;
    outcome = {};
    run([&] { return observe([] { return api(ep::mallList, 1, -1); }, outcome); });
    EXPECT_EQ(outcome.error, "");
}

TEST_F(Http, AnEndedSessionIsToldOnceHoweverManyRequestsWereUnderWay)
{
    int told = 0;
    Answer<bool> read;
    client.sessionExpired = [&]() -> Task<> {
        ++told;
        context.prefs.setString("RJ_LOGIN_COOKIE", "");
        const QFuture<bool> closed = read.future();
        co_await closed;
    };
    LoginReqVO login = newLoginRequest();
    login.userName = "someone";
    login.passWord = "pa55word";
    const Body body = loginBody(login);
    run([&] { return observe([&] { return api(ep::login, body); }, *std::make_unique<Outcome>()); });
    EXPECT_EQ(context.prefs.getString("RJ_LOGIN_COOKIE"), "sample-session-1");

    backend->EndSessions();
    std::vector<Outcome> outcomes(12);
    size_t ended = 0;
    for (Outcome& outcome : outcomes)
        spawn(nullptr, [&] {
            return observe(
                [&]() -> Task<> {
                    const auto count = qScopeGuard([&] { ++ended; });
                    co_await api(ep::mallList, 1, -1);
                },
                outcome);
        });
    waitFor([&] { return ended >= 6; });
    read.give(true); // the user is quick; the other replies come after the dialog
    waitFor([&] { return ended == outcomes.size(); });
    EXPECT_EQ(told, 1);
    for (const Outcome& outcome : outcomes) {
        EXPECT_EQ(outcome.error, "the session has ended");
        EXPECT_EQ(outcome.toast, std::nullopt);
    }

    run([&] { return observe([&] { return api(ep::login, body); }, outcomes[0]); });
    EXPECT_EQ(context.prefs.getString("RJ_LOGIN_COOKIE"), "sample-session-2");
    backend->EndSessions();
    run([&] { return observe([] { return api(ep::mallList, 1, -1); }, outcomes[0]); });
    EXPECT_EQ(told, 2);

    run([&] { return observe([&] { return api(ep::login, body); }, outcomes[0]); });
    ASSERT_EQ(server.AddRules("text /api/smallTarget/score/pollMessage nonsense", ""), "");
    run([&] { return observe([] { return api(ep::pollMessage); }, outcomes[0]); });
    EXPECT_TRUE(log().contains("rj-cookie: ***"));
    for (const char* secret : {"sample-session", "pa55word", "sample-login-token"})
        EXPECT_FALSE(log().contains(secret)) << secret;
}

// The server closes each kept connection at the second request, before it answers.
TEST_F(Http, ABrokenConnectionSendsNoPostTwice)
{
    QTcpServer breaking;
    ASSERT_TRUE(breaking.listen(QHostAddress::LocalHost));
    int posts = 0;
    QObject::connect(&breaking, &QTcpServer::newConnection, [&] {
        QTcpSocket* const connection = breaking.nextPendingConnection();
        QObject::connect(connection, &QTcpSocket::readyRead, [&posts, connection, served = false]() mutable {
            const QByteArray bytes = connection->readAll();
            posts += int(bytes.count("POST "));
            if (!bytes.endsWith("}"))
                return;
            if (std::exchange(served, true))
                connection->close();
            else
                connection->write("HTTP/1.1 200 OK\r\nContent-Length: 27\r\n\r\n{\"code\": 0, \"status\": true}");
        });
    });
    context.config.apiBasePath = QString("http://127.0.0.1:%1").arg(breaking.serverPort());
    ApiClient other;
    Outcome outcomes[2];
    for (Outcome& outcome : outcomes)
        run([&] { return observe([] { return api(ep::mallList, 1, -1); }, outcome); });
    EXPECT_EQ(outcomes[0].error, "");
    EXPECT_NE(outcomes[1].error, "");
    EXPECT_EQ(posts, 2);
}

TEST_F(Http, ASlowServerIsNoLostConnectionAndASilentOneHasItsLimit)
{
    ASSERT_EQ(server.AddRules("stall /never", ""), "");
    for (const char* body : {"", "{}"}) {
        SCOPED_TRACE(body);
        std::promise<void> answering;
        server.Handle("/slow", [&](const sample::WebQuery&) {
            answering.get_future().wait();
            return sample::WebAnswer{.body = R"({"code":0,"status":true})"};
        });
        const Timer later = context.clock.after(400, [&] { answering.set_value(); });
        const auto ask = [&](const char* path, int receiveMs) {
            HttpRequest request;
            request.path = QString::fromStdString(server.Address()) + path;
            request.body = body;
            request.connectMs = 250;
            request.receiveMs = receiveMs;
            std::optional<HttpErrorKind> fault;
            run([&] {
                return [](HttpClient& http, HttpRequest request, std::optional<HttpErrorKind>& fault) -> Task<> {
                    try {
                        co_await http.send(request);
                    } catch (const HttpError& error) {
                        fault = error.kind;
                    }
                }(client.http, request, fault);
            });
            return fault;
        };
        EXPECT_EQ(ask("/slow", 5000), std::nullopt);
        EXPECT_EQ(ask("/never", 50), HttpErrorKind::ReceiveTimeout);
    }
}

// Each connection dies without a word after its first answer.
TEST_F(Http, DeadConnectionsAreLeftBehind)
{
    QTcpServer dying;
    ASSERT_TRUE(dying.listen(QHostAddress::LocalHost));
    QObject::connect(&dying, &QTcpServer::newConnection, [&] {
        QTcpSocket* const connection = dying.nextPendingConnection();
        QObject::connect(connection, &QTcpSocket::readyRead, [connection, served = false]() mutable {
            const QByteArray bytes = connection->readAll();
            if ((bytes.startsWith("GET") || bytes.endsWith("{}")) && !std::exchange(served, true))
                connection->write("HTTP/1.1 200 OK\r\nContent-Length: 27\r\n\r\n{\"code\": 0, \"status\": true}");
        });
    });
    HttpRequest request;
    request.path = QString("http://127.0.0.1:%1/").arg(dying.serverPort());
    request.body = "{}";
    request.receiveMs = 500;
    const auto ask = [&](Outcome& outcome) {
        return [&] { return observe([&] { return client.http.send(request); }, outcome); };
    };
    Outcome beside, outcomes[4];
    spawn(nullptr, ask(beside));
    for (Outcome& outcome : outcomes) {
        if (&outcome == &outcomes[3]) // the phone slept
            context.clock.hold(context.clock.now().addSecs(600));
        run(ask(outcome));
    }
    EXPECT_EQ(outcomes[0].error, "");
    EXPECT_EQ(outcomes[1].error, "the server stopped sending");
    EXPECT_EQ(outcomes[2].error, "") << "one silence tells of all connections";
    EXPECT_EQ(outcomes[3].error, "");

    const FetchPicture fetch = picturesFromNet(data.path() + "/pictures");
    for (const char* name : {"first", "after a sleep"}) {
        const QFuture<QByteArray> picture = fetch(QUrl(request.path + name));
        waitFor([&] { return picture.isFinished(); });
        EXPECT_FALSE(picture.result().isEmpty()) << name;
        context.clock.hold(context.clock.now().addSecs(600));
    }
}

TEST_F(Http, UnansweredRequestsHoldUpNoOthers)
{
    ASSERT_EQ(server.AddRules("stall /api/smallTarget/score/mallList", ""), "");
    auto waiting = std::make_unique<ApiClient>();
    std::vector<Outcome> outcomes(14);
    for (Outcome& outcome : outcomes)
        spawn(nullptr, [&] { return observe([] { return api(ep::mallList, 1, -1); }, outcome); });
    Outcome last;
    run([&] { return observe([] { return api(ep::pollMessage); }, last); });
    EXPECT_EQ(last.error, "");
    waitFor([&] { return server.Asked().size() == outcomes.size() + 1; });
    waiting.reset();
}

TEST_F(Http, AForgottenSessionStaysForgotten)
{
    // An ordinary cookie goes with each request until the session is forgotten.
    std::vector<std::string> cookies;
    server.Handle("/api/smallTarget/score/pollMessage", [&](const sample::WebQuery& query) {
        const auto cookie = query.headers.find("cookie");
        cookies.push_back(cookie == query.headers.end() ? "" : cookie->second);
        return sample::WebAnswer{.body = R"({"code":0,"status":true,"entity":[]})", .headers = {"Set-Cookie: a=b"}};
    });
    const auto ask = [] { return []() -> Task<> { co_await api(ep::pollMessage); }(); };
    run(ask);
    run(ask);
    client.forgetSession();
    run(ask);
    EXPECT_EQ(cookies, (std::vector<std::string>{"", "a=b", ""}));

    // A reply on its way when the user logs out.
    std::promise<void> answering;
    server.Handle("/api/smallTarget/score/mallList", [&](const sample::WebQuery&) {
        answering.get_future().wait();
        return sample::WebAnswer{.body = R"({"code":106,"status":false})", .headers = {"rj-cookie: old"}};
    });
    int told = 0;
    client.sessionExpired = [&]() -> Task<> {
        ++told;
        co_return;
    };
    Outcome late;
    spawn(nullptr, [&] { return observe([] { return api(ep::mallList, 1, -1); }, late); });
    waitFor([&] { return server.Asked().size() == 4; });
    client.forgetSession();
    answering.set_value();
    waitFor([&] { return !late.error.isEmpty(); });
    EXPECT_EQ(context.prefs.getString("RJ_LOGIN_COOKIE"), "");
    EXPECT_EQ(told, 0);
}

TEST_F(Http, ARedirectKeepsTheSessionOnItsHost)
{
    context.prefs.setString("RJ_LOGIN_COOKIE", "sample-session-1");
    const std::string other = "http://localhost:" + std::to_string(server.Port());
    const std::string path = "/api/smallTarget/score/mallList";
    const std::pair<std::string, QString> cases[] = {{other, "the server sends the request elsewhere"},
                                                     {server.Address(), ""}};
    ASSERT_EQ(server.AddRules(R"(text /there {"code":0,"status":true,"entity":[]})", ""), "");
    for (const auto& [host, error] : cases) {
        ASSERT_EQ(server.AddRules("redirect " + path + " " + host + "/there", ""), "");
        Outcome outcome;
        run([&] { return observe([] { return api(ep::mallList, 1, -1); }, outcome); });
        EXPECT_EQ(outcome.error, error);
    }
    EXPECT_EQ(std::ranges::count(server.Asked(), "/there"), 1);
}

TEST_F(Http, AnEndingAppEndsItsRequests)
{
    ASSERT_EQ(server.AddRules("stall /api/smallTarget/score/mallList", ""), "");
    auto ending = std::make_unique<ApiClient>();
    Outcome outcome;
    spawn(nullptr, [&] { return observe([] { return api(ep::mallList, 1, -1); }, outcome); });
    waitFor([&] { return !server.Asked().empty(); });
    ending.reset();
    EXPECT_NE(outcome.error, "");
    EXPECT_EQ(outcome.cause, std::nullopt);
}

} // namespace portal
