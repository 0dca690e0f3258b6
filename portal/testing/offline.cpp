#include "portal/testing/offline.h"

namespace portal {

OfflineTest::OfflineTest()
{
    settings.set("requestKey", "0123456789abcdef0123456789abcdef");
    settings.set("reportPrefix", "0123456789abcdef0123456789abcdef012");
    settings.set("apiBase", "https://portal.test/api");
    settings.set("qwyApiBase", "https://qwy.test/api");
    settings.set("fallbackApiBase", "https://other.test/api");
    for (const char* host : {"reportHost", "gameLogHost", "gameServerHost", "counterHost"})
        settings.set(host, "https://reports.test");
    context = std::make_unique<AppContext>(host, data.path(), settings);
    context->clock.hold(QDateTime(QDate(2026, 5, 1), QTime(12, 30), Qt::LocalTime));
    context->globals.version = "1.2.3";
    context->globals.packageName = "test.tavenport";
    context->globals.deviceId = "device";
    context->globals.writablePath = data.path();
    context->host.subAgentId = "1001";
    client = std::make_unique<ApiClient>(std::make_unique<FakeTransport>(world));
    client->files = std::make_unique<FakeTransport>(world);
    client->isOnline = [] { return true; };
}

void OfflineTest::answer(const QString& path, const QByteArray& entity)
{
    world->replies[path] = R"({"code":0,"status":true,"entity":)" + entity + "}";
}

QString OfflineTest::header(const char* name) const
{
    const QByteArray* value = findHeader(lastRequest().headers, name);
    return value ? QString::fromUtf8(*value) : QString();
}

QString OfflineTest::query(const QString& name) const
{
    for (const auto& [known, value] : lastRequest().query)
        if (known == name)
            return value;
    return {};
}

size_t OfflineTest::countOf(const QString& path) const
{
    return size_t(
        std::ranges::count_if(world->requests, [&](const HttpRequest& request) { return request.path == path; }));
}

void OfflineTest::finish(Task<> task)
{
    bool ended = false;
    const auto watch = [](Task<> task, bool& ended) -> Task<> {
        co_await task;
        ended = true;
    };
    auto running = watch(std::move(task), ended);
    if (!ended)
        throw std::logic_error("the step still waits");
}

} // namespace portal
