#include "portal/api/interceptors.h"

#include "common/json.h"
#include "portal/api/api_client.h"
#include "portal/api/identity.h"
#include "portal/app/core/app_context.h"
#include "portal/codec/gbk.h"

#include <QLoggingCategory>

namespace portal {
namespace {

Q_LOGGING_CATEGORY(requests, "portal.requests", QtInfoMsg)

constexpr int cacheLifetime = 180000; // also how long an unused entry stays, in ms

// Their network failures show no toast: they run beside what the user does.
const QSet<QString> silentErrorPaths{
    "/api/smallTarget/report",
    "/api/telegrafLog/writeGameLog",
    "/gameserverapi.do",
    "/api/app/logger/config/icNew",
    "/browsecount.do",
    "/smallTarget/gameZone/gameZoneStatus",
    "/qvx/app/auth/getAccountStatus",
    "/qvx/user/isBindByInfo",
    "/smallTarget/isCollection",
    "/smallTarget/addPalyed",
    "/qvx/app/hallManage/appHallPlayedOrder",
    "/qvx/user/check",
    "/qvx/user/checkLoginToken",
    "/smallTarget/game/data/getGameZoneRoles",
    "/desensitization/word/list",
    "/qvx/user/checkPlay",
    "/qvx/user/checkOneClick",
    "/smallTarget/getLoggerConfig",
    "/smallTarget/gameZone/historicalOpenArea",
    "/cps/app/advert/historicalOpenArea",
    "/smallTarget/gameZone/ad/historicalOpenArea",
    "/smallTarget/gameZone/futureOpenArea",
    "/cps/app/advert/futureOpenArea",
    "/smallTarget/gameZone/ad/futureOpenArea",
    "/smallTarget/gameZone/todayOpenArea",
    "/cps/app/advert/todayOpenArea",
    "/smallTarget/gameZone/ad/todayOpenArea",
    "/smallTarget/loggerGlobalConfig",
};

std::optional<QString> cacheKey(const HttpRequest& request)
{
    const Num userId = apiClient().userId;
    const QString part = userId >= 1 ? "_" + QString::number(userId) : QString();
    QString key = request.method + part + "_" + request.url().toString(QUrl::FullyEncoded);
    if (request.method == "GET")
        return key;
    const OrderedJson body = OrderedJson::parse(request.body.begin(), request.body.end(), nullptr, false);
    if (request.method != "POST" || !body.is_object())
        return {};
    char link = '_';
    for (const auto& [name, value] : body.items()) {
        const std::string text = value.is_string() ? value.get<std::string>() : value.dump();
        if (text.empty())
            continue;
        key += link + QString::fromStdString(name + "=" + text);
        link = '&';
    }
    return key;
}

// The headers as the log may show them.
QString shownHeaders(const HttpHeaders& headers)
{
    QStringList lines;
    for (const auto& [name, value] : headers)
        lines += name + ": " + (name.toLower().contains("cookie") ? QByteArray("***") : value);
    return "{" + lines.join(", ") + "}";
}

QString shownAddress(const HttpRequest& request)
{
    return request.url().toString(QUrl::RemoveQuery | QUrl::RemoveUserInfo);
}

Task<> tellExpired(std::function<Task<>()> tell, std::shared_ptr<bool> telling)
{
    const auto end = qScopeGuard([telling] { *telling = false; });
    co_await tell();
}

} // namespace

std::optional<HttpReply> ResponseCacheInterceptor::onRequest(HttpRequest& request)
{
    if (!findHeader(request.headers, "rjSaveRespCache"))
        return {};
    const qint64 now = app().clock.ticks();
    m_entries.removeIf([now](const auto& entry) { return now - entry->lastUse >= cacheLifetime; });
    const std::optional<QString> key = cacheKey(request);
    const auto found = key ? m_entries.find(*key) : m_entries.end();
    if (found == m_entries.end() || found->validTill <= now)
        return {};
    found->lastUse = now;
    return HttpReply{200,
                     {{"rjSaveRespCache", *findHeader(request.headers, "rjSaveRespCache")}, {"isRjCachedData", "true"}},
                     found->body};
}

void ResponseCacheInterceptor::onResponse(const HttpRequest& request, HttpReply& reply)
{
    const QByteArray* asked = findHeader(request.headers, "rjSaveRespCache");
    if (!asked || findHeader(reply.headers, "isRjCachedData") || !reply.body.startsWith('{'))
        return;
    const int lifetime = asked->toInt();
    const qint64 now = app().clock.ticks();
    if (const std::optional<QString> key = cacheKey(request))
        m_entries[*key] = {reply.body, now + (lifetime >= 1 ? lifetime : cacheLifetime), now};
}

std::optional<HttpReply> CommonInterceptor::onRequest(HttpRequest& request)
{
    const AppContext& context = app();
    const Num now = unixtime();
    const Num agentId = currentAgentId();
    const Num groupId = currentGroupId();
    const QString& tid = context.host.subAgentId;
    const QString& subTid = context.config.subTid;

    const auto add = [&](const char* name, const auto& value) {
        if (!findHeader(request.headers, name))
            request.headers.emplace_back(name, QVariant(value).toByteArray());
    };
    add("subTid", subTid);
    add("tid", tid);
    add("agentId", agentId);
    add("groupId", groupId);
    add("packageIndex", int(context.config.packageType));
    add("appVersion", context.globals.version);
    add("clientType", 1);
    add("bundleId", context.globals.packageName);
    add("globalUnixtime", now);
    add("globalSign", md5Text(context.settings.text("requestKey") + QString::number(now) + QString::number(agentId) +
                              QString::number(groupId) + tid + subTid));
    add("themeId", m_client.isDark() ? 1 : 2);
    add("inviteType", 1);
    add("gameType", "rj");
    add("appType", appType());

    const QByteArray cookie = context.prefs.getString("RJ_LOGIN_COOKIE").toUtf8();
    if (!cookie.isEmpty() && !findHeader(request.headers, "rjSkipToken"))
        setHeader(request.headers, "rj-cookie", cookie);
    return {};
}

void CommonInterceptor::onResponse(const HttpRequest& request, HttpReply& reply)
{
    captureCookie(request, reply);
    if (findHeader(request.headers, "gbk"))
        try {
            reply.body = QByteArray::fromStdString(gbkToUtf8(reply.body.toStdString()));
        } catch (const std::exception&) {
            // Not GBK after all: it is read as it came.
        }
    reply.json = parseJson(reply.body);
    if (!reply.json && !findHeader(request.headers, "NotBaseResponse")) {
        qInfo("Response error--->no JSON\n\trequest:%s\n\theader:%s", qUtf8Printable(shownAddress(request)),
              qUtf8Printable(shownHeaders(request.headers)));
        return;
    }
    if (!tellsSessionEnd(request, reply))
        return;
    endSession(request);
    throw HttpError(HttpErrorKind::Unknown, "the session has ended");
}

void CommonInterceptor::captureCookie(const HttpRequest& request, const HttpReply& reply)
{
    const QByteArray* cookie = findHeader(reply.headers, "rj-cookie");
    if (!cookie || cookie->isEmpty() || m_client.isOfEarlierSession(request))
        return;
    if (cookie->contains(", ")) { // several headers arrive as one
        qInfo("%s brings more than one session; none is taken", qUtf8Printable(shownAddress(request)));
        return;
    }
    const QString value = QString::fromUtf8(*cookie);
    if (value != app().prefs.getString("RJ_LOGIN_COOKIE"))
        app().prefs.setString("RJ_LOGIN_COOKIE", value);
}

// Many requests may be under way when a session ends. The first reply that tells it counts, and the others say nothing
// new, however late they come.
void CommonInterceptor::endSession(const HttpRequest& request)
{
    if (*m_telling || m_client.isOfEarlierSession(request) || !m_client.sessionExpired)
        return;
    m_client.forgetSession();
    *m_telling = true;
    spawn(nullptr, [tell = m_client.sessionExpired, telling = m_telling] { return tellExpired(tell, telling); });
}

void CommonInterceptor::onError(HttpError& error)
{
    if (error.reply) {
        error.reply->json = parseJson(error.reply->body);
        if (tellsSessionEnd(*error.request, *error.reply)) {
            endSession(*error.request);
            return;
        }
    }
    if (error.kind == HttpErrorKind::Cancel)
        return;
    m_client.switchToFallbackApiBase();
    if (error.kind == HttpErrorKind::Unknown) {
        const QString text = "加载失败，请检查网络是否正常~";
        if (!silentErrorPaths.contains(QUrl(error.request->path).path()))
            showToast(text);
        error.cause.emplace(52, text);
    } else {
        error.cause.emplace(53, "网络连接超时，请检查是否连接了可用的Wifi或移动网络。");
    }
}

std::optional<HttpReply> LoggingInterceptor::onRequest(HttpRequest& request)
{
    if (findHeader(request.headers, "skipLogger"))
        m_silent.insert(request.path);
    return {};
}

void LoggingInterceptor::onResponse(const HttpRequest& request, HttpReply& reply)
{
    if (!m_silent.contains(request.path))
        qCDebug(requests, "%s %s: %d, %lld bytes", request.method.constData(), qUtf8Printable(shownAddress(request)),
                reply.status, qlonglong(reply.body.size()));
}

void LoggingInterceptor::onError(HttpError& error)
{
    if (!m_silent.contains(error.request->path))
        qCDebug(requests, "%s %s: %s", error.request->method.constData(), qUtf8Printable(shownAddress(*error.request)),
                qUtf8Printable(error.message));
}

} // namespace portal
