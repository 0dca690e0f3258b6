#include "portal/launcher/server_lookup.h"

#include "common/json.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/views/dialogs.h"

namespace portal {
namespace {

constexpr auto goneText = "区服不存在，可能已被合区!";

bool opensLater(const QString& openingTime)
{
    const QDateTime opens = readDate(openingTime);
    return opens.isValid() && app().clock.now() <= opens; // a text that is no time doesn't keep anybody out
}

// Lists of groups that moved lie beside the old ones, in a folder of another name.
QString secondAddress(const QString& addresses)
{
    const QStringList parts = addresses.split('/');
    if (parts.size() < 2 || parts[parts.size() - 2].isEmpty())
        return {};
    return QString(addresses).replace(parts[parts.size() - 2], "veltor");
}

// The game's own servers know each zone. The record made from that joins the list.
Task<ServerPtr> addServerFromOemInfo(Num serverId, Num groupId, ServerListPtr list)
{
    OrderedJson addresses = OrderedJson::array();
    for (const auto& [id, known] : list->ips)
        if (!id.startsWith('-')) // made here
            addresses.push_back({{"id", id.toStdString()}, {"ip", known.join(';').toStdString()}});
    const Body body{QByteArray::fromStdString(addresses.dump())};
    std::optional<OemServerInfo> info;
    try {
        const auto reply = co_await api(ep::getZoneOemInfo, serverId, groupId, body);
        if (reply.entity && reply.entity->code == 0)
            info = reply.entity->data;
    } catch (const std::exception& error) {
        qInfo("getServerOemInfo error:%s", error.what());
    }
    if (!info)
        co_return ServerPtr();
    Num addressList = -1; // published lists have no negative ids
    while (list->ips.contains(QString::number(addressList)))
        --addressList;
    list->ips[QString::number(addressList)] = QString(info->ips).split(';');
    auto server = std::make_shared<Server>();
    const Num merged = info->mergeToId;
    server->id = merged != 0 ? merged : Num(info->zoneId);
    server->serverId = server->id;
    server->ip = addressList;
    server->clientVerNo = info->clientverno;
    server->userResourceId = QString::number(info->userresourceid);
    server->startTime = info->starttime;
    server->res = info->res;
    server->groupId = QString::number(info->groupId);
    server->gameInfoId = 0;
    list->testServers.push_back(server);
    co_return server;
}

} // namespace

Task<Num> getMergedServerId(Num serverId)
{
    try {
        const auto merge = co_await api(ep::getMergeToServerId, serverId);
        co_return merge.entity ? merge.entity->mergetoserverid.value_or(0) : 0;
    } catch (const std::exception& error) {
        qInfo("getMergeToServerId error:%s", error.what());
    }
    co_return 0;
}

Task<std::optional<FoundServer>> findServerForStart(ServerListPtr list, Num serverId, QString addresses, Num groupId,
                                                    std::function<bool()> onMissing)
{
    if (!list) {
        const QStringList pieces = addresses.split(';');
        ServerListOptions known;
        known.key = groupId;
        list = co_await serverLists().fetch(pieces, known);
    }
    if (!list)
        co_return std::nullopt;

    const auto status = co_await api(ep::checkServerStatus, serverId);
    if (status.entity && status.entity->status == int(ServerState::Merged) && status.entity->mergeServerId)
        serverId = *status.entity->mergeServerId;
    ServerPtr server = list->findServer(serverId, true);
    if (!server) {
        const Num merged = co_await getMergedServerId(serverId);
        qInfo("mergedSeverId: %lld", merged);
        if (merged != 0)
            server = list->findServer(merged);
    }
    // Fetched without the group, whose list is known already.
    for (const bool isPublished : {false, true}) {
        if (server)
            break;
        QString other = isPublished ? QString() : secondAddress(addresses);
        if (isPublished) {
            const auto published = co_await api(ep::getOemMegByServerId, serverId);
            other = published.entity ? published.entity->zozListAddr.value_or("") : "";
            qInfo(" getOemMegByServerId = %s", qUtf8Printable(other));
        }
        if (other.isEmpty())
            continue;
        const QStringList pieces = other.split(';');
        const ServerListPtr second = co_await serverLists().fetch(pieces);
        if (!second)
            continue;
        list = second;
        server = list->findServer(serverId);
    }
    if (!server)
        server = co_await addServerFromOemInfo(serverId, groupId, list);
    if (server)
        co_return FoundServer{server, list, status.entity};
    const QString gone = goneText;
    if (!onMissing || !onMissing())
        co_await tell(gone);
    co_return std::nullopt;
}

Task<bool> checkServerStatusForStart(std::optional<ServerStatusCheck> status, Num serverId, bool isOutsideList)
{
    if (status && status->status == int(ServerState::Merged)) {
        const auto again = co_await api(ep::checkServerStatus, serverId);
        status = again.entity;
    }
    if (!status)
        co_return true;
    const bool isNormal = status->status == int(ServerState::Normal);
    if (isNormal && !isOutsideList)
        co_return true;
    const QString openingTime = status->startTime.value_or("");
    const bool isClosed = co_await showNotOpenYetDialog(openingTime);
    if (isClosed || isNormal)
        co_return !isClosed;
    const bool isDown = status->status == int(ServerState::NotStarted);
    const QString why = status->msg.value_or("");
    const QString message = !why.isEmpty() ? why : isDown ? "区服未启动，请联系游戏客服处理!" : goneText;
    co_await tell(message);
    co_return false;
}

Task<bool> showNotOpenYetDialog(QString openingTime)
{
    if (!opensLater(openingTime))
        co_return false;
    const QString message = "未到开区时间";
    co_await tell(message);
    co_return true;
}

std::function<bool()> tellWhenItOpens(QString openingTime)
{
    return [openingTime] {
        if (!opensLater(openingTime))
            return false;
        spawn(nullptr, [openingTime] { return showNotOpenYetDialog(openingTime); });
        return true;
    };
}

} // namespace portal
