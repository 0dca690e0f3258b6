#include "portal/api/reports.h"

#include "portal/api/api_client.h"
#include "portal/api/endpoints/reports.h"
#include "portal/api/identity.h"
#include "portal/app/core/app_context.h"

namespace portal {
namespace {

// What is under way when the app ends is called off. That is no failure.
bool isCalledOff(const std::exception& error)
{
    const auto* failure = dynamic_cast<const HttpError*>(&error);
    return app().clock.isClosed() || (failure && failure->kind == HttpErrorKind::Cancel);
}

// None when there is nothing to report.
std::optional<QString> contentOf(const std::exception_ptr& error)
{
    try {
        std::rethrow_exception(error);
    } catch (const HttpError& failure) {
        if (isCalledOff(failure))
            return std::nullopt;
        if (!failure.request)
            return failure.message;
        const HttpRequest& request = *failure.request;
        QStringList params;
        for (const auto& [name, value] : request.query)
            params += name + ": " + value;
        return QString("[url:%1  path:%2 method:%3 params:{%4}] %5")
            .arg(request.url().toString(QUrl::FullyEncoded), request.path, request.method, params.join(", "),
                 failure.message.isEmpty() ? "null" : failure.message);
    } catch (const std::exception& other) {
        return QString::fromUtf8(other.what());
    }
}

} // namespace

QString reportSignature()
{
    return md5Text(app().settings.text("reportPrefix") + app().clock.now().toString("yyyyMMddHHmm"));
}

Task<> ReportService::reportError(int type, int subType, QString content, QString pageName)
{
    return reportError(type, subType, content, pageName, GameIds());
}

Task<> ReportService::reportError(int type, int subType, QString content, QString pageName, GameIds game)
{
    const AppContext& context = app();
    const ErrorReport report{
        .agentId = currentAgentId(),
        .apiVersion = 1,
        .appVersion = context.globals.version,
        .channel = 0,
        .content = content,
        .deviceId = context.globals.deviceId,
        .gameAgentId = game.agentId,
        .gameGroupId = game.groupId,
        .gameServerId = game.serverId,
        .groupId = currentGroupId(),
        .level = "ERROR",
        .pageName = pageName,
        .subType = subType,
        .tid = context.host.subAgentId,
        .traceId = traceId(),
        .type = type,
    };
    const Body body = bodyOf(report);
    try {
        const auto reply = co_await api(ep::writeGameLog, body);
        if (reply.status)
            qInfo("report exception succeeded, body: %s", reply.entity.json.constData());
        else
            qInfo("report exception failed, error: %s", qUtf8Printable(reply.toString()));
    } catch (const std::exception& error) {
        if (!isCalledOff(error))
            qInfo("report exception failed, error: %s", error.what());
    }
}

Task<> ReportService::sendReport(int type, int subType, QString pageName, ReportDetails details)
{
    const AppContext& context = app();
    const Num now = unixtime();
    const QString signedText = context.settings.text("requestKey") + QString::number(now) + QString::number(type) +
                               QString::number(subType) + traceId() + context.globals.deviceId;
    const TargetReportReqVO report{
        .agentId = currentAgentId(),
        .agentName = context.launcher.appName,
        .apiVersion = 1,
        .appType = appType(),
        .appVersion = context.globals.version,
        .channel = 0,
        .clientSubtype = "",
        .clientType = "1",
        .deviceId = context.globals.deviceId,
        .gameAgentId = details.gameAgentId,
        .gameGroupId = details.gameGroupId,
        .gameServerId = details.serverId,
        .groupId = currentGroupId(),
        .groupName = context.launcher.appName,
        .masterPackageId = context.config.masterPackageId,
        .pageName = pageName,
        .represent = details.represent,
        .serverId = details.serverId,
        .serverName = details.serverName,
        .subType = subType,
        .tid = tidNumber(),
        .traceId = traceId(),
        .type = type,
        .advertId = details.advertId,
        .sourceId = details.sourceId,
        .sign = md5Text(signedText),
        .unixtime = now,
        .searchTerm = details.searchTerm,
        .searchLabel = details.searchLabel,
    };
    const Body body = bodyOf(report);
    QString failure;
    try {
        co_await api(ep::reportNew, body);
    } catch (const std::exception& error) {
        if (isCalledOff(error))
            co_return;
        failure = QString::fromUtf8(error.what());
        qInfo("sendReport exception: %s", error.what());
    }
    const QString noPage;
    if (!failure.isNull())
        co_await reportError(2, 3, failure, noPage);
}

Task<> ReportService::sendReport(int type, int subType, QString pageName)
{
    return sendReport(type, subType, pageName, ReportDetails());
}

Task<> ReportService::reportSearchTerm(QString term)
{
    ReportDetails details;
    details.searchTerm = term;
    return sendReport(4, 11, "search", details);
}

Task<> ReportService::reportSearchLabel(QString label)
{
    ReportDetails details;
    details.searchLabel = label;
    return sendReport(4, 12, "search", details);
}

void reportApiError(const std::exception_ptr& error, int subType)
{
    const auto content = hasApp() ? contentOf(error) : std::nullopt;
    if (content)
        spawn(nullptr, [text = *content, subType] { return ReportService::reportError(2, subType, text, QString()); });
}

} // namespace portal
