/*
 * Loads an edition's record and its agent's server list, and matches the one to the other. load()
 * runs when the page is ready and after a theme change; loadAll() replaces the record, the list
 * and the matched servers in one go, then emits loaded(). The getters read these members, and
 * start() begins the game on one of the matched servers.
 */
#include "portal/games/version_profile.h"

#include "portal/app/core/helpers.h"
#include "portal/games/game_shown.h"

namespace portal {

void VersionProfileLogic::onInit()
{
    on<ThemeChangedEvent>([this](const ThemeChangedEvent&) { load(); });
}

void VersionProfileLogic::load()
{
    setStatus(Loading);
    spawn([this] { return loadAll(); });
}

Task<> VersionProfileLogic::loadAll()
{
    const auto isNewest = m_load.next();
    const auto reply = co_await api(ep::getTemplateDetail, m_editionId);
    ServerListOptions known;
    known.key = m_entry.groupId;
    // The entry may name several addresses, separated by semicolons. With none, the list stays
    // null and no server is matched, but the record can still be shown.
    const QStringList addresses = m_entry.oemUrl.split(';', Qt::SkipEmptyParts);
    ServerListPtr list;
    if (!addresses.isEmpty())
        list = co_await serverLists().fetch(addresses, known);
    std::vector<ServerPtr> servers;
    const List<Num> ids = reply.entity ? reply.entity->serverIds.value_or(List<Num>()) : List<Num>();
    for (size_t i = 0; list && i < ids.size(); ++i) {
        ServerPtr server = list->findServer(ids[i]);
        if (!server) {
            // An id that the list doesn't know may have been merged into another server; 0 means
            // that it wasn't.
            const Num merged = co_await getMergedServerId(ids[i]);
            server = merged != 0 ? list->findServer(merged) : nullptr;
        }
        // Two ids merged into one server lead to the same pointer, which is listed once.
        if (server && std::ranges::find(servers, server) == servers.end())
            servers.push_back(server);
    }
    // The last wait is over, so from here the members change together and m_servers fits m_list.
    if (!isNewest() || closed())
        co_return;
    m_hasRecord = reply.entity.has_value();
    m_record = reply.entity.value_or(GameVersionInfo());
    m_list = list;
    m_servers = std::move(servers);
    emit loaded();
    // Either half is enough for a page; only without a record and without servers is it an error.
    setStatus(m_hasRecord || !m_servers.empty() ? Success : Error);
}

QStringList VersionProfileLogic::pictures() const
{
    QStringList addresses;
    if (m_record.screenshots)
        for (const IdUrlEntry& picture : *m_record.screenshots)
            addresses += picture.url.value_or("");
    return addresses;
}

QStringList VersionProfileLogic::tags() const
{
    return tagPictures(m_record.verTypes, std::nullopt);
}

QVariantList VersionProfileLogic::gifts() const
{
    return giftRows(m_record.giftCodeList);
}

QString VersionProfileLogic::openingTime(const Server& server) const
{
    // A time in the edition's record goes before the server's own start time.
    if (m_record.cutServerVOS)
        for (const AppTemplateDetailServerVOSList& cut : *m_record.cutServerVOS)
            if (cut.serverId == server.serverId && cut.advertTime)
                return formatDate(readDate(*cut.advertTime), "MM-dd HH:mm");
    const QStringList day = server.startTime.section(' ', 0, 0).split('-');
    const QStringList clock = server.startTime.section(' ', 1, 1).split(':');
    if (day.size() < 3 || clock.size() < 2)
        return {};
    // Month 5, day 3 and the clock 10:00:00 give "05-03 10:00". A start time without all its parts
    // gives an empty text above.
    return day[1].rightJustified(2, '0') + "-" + day[2].rightJustified(2, '0') + " " + clock[0] + ":" + clock[1];
}

QVariantList VersionProfileLogic::servers() const
{
    QVariantList rows;
    for (const ServerPtr& server : m_servers) {
        const QString& name = server->clientName.isEmpty() ? server->serverName : server->clientName;
        rows += QVariantMap{{"time", openingTime(*server)}, {"name", name}};
    }
    return rows;
}

void VersionProfileLogic::start(int index)
{
    ListStart start;
    start.list = m_list;
    // The index is that of a row from servers(), which keeps the order of m_servers.
    start.server = m_servers.at(size_t(index));
    start.subLocation = 2;
    // The details are gathered now and copied, so the report needs nothing from this page later.
    // The qualified name is needed because the page's own spawn() would hide the free one.
    start.onBeforeDownload = [details = detailsOf(*m_list, *start.server)] {
        portal::spawn(nullptr, [details] { return ReportService::sendReport(4, 7, "home", details); });
    };
    startFromList(m_entry, start);
}

} // namespace portal
