#include "portal/api/identity.h"

#include "portal/api/api_client.h"
#include "portal/app/core/app_context.h"

#include "common/digest.h"

#include <QUuid>

namespace portal {
namespace {

Num listValue(const char* name)
{
    if (app().config.isQwyMulti())
        return 0;
    const auto& list = app().launcher.serverListConfig;
    return list.isEmpty() ? -1 : list.value(name).toLongLong();
}

} // namespace

Num currentAgentId()
{
    return listValue("agentid");
}

Num currentGroupId()
{
    return listValue("groupid");
}

const QString& traceId()
{
    static const QString id = QUuid::createUuid().toString(QUuid::WithoutBraces);
    return id;
}

Num appType()
{
    return apiClient().versionHallShown ? 3 : 7;
}

std::optional<Num> tidNumber()
{
    bool isNumber = false;
    const Num number = app().host.subAgentId.toLongLong(&isNumber);
    return isNumber ? std::optional(number) : std::nullopt;
}

Num unixtime()
{
    return app().clock.now().toMSecsSinceEpoch();
}

QString md5Text(const QString& text)
{
    return QString::fromStdString(common::Md5Hex(text.toStdString()));
}

} // namespace portal
