/*
 * Fetches the servers of one agent and shows them as two lists: the groups, and the servers of the
 * chosen group. loadList() gets a list, then show() rebuilds the groups and showServers() the
 * servers, both filtered by isAllowed(). The answer about cloud support comes by its own way and
 * redraws the servers only. m_groups and m_servers run in step with the rows drawn, so an index
 * from the page means the same entry in both, and each rebuild has to find the selection again.
 */
#include "portal/games/server_list.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/router.h"
#include "portal/app/home/remote_config.h"
#include "portal/games/game_shown.h"
#include "portal/login/user_data.h"
#include "portal/login/user_state.h"

namespace portal {
namespace {

constexpr int reloadMs = 600'000;

// Holds its own copy of the text, so a reload of the list underneath does not change what is
// copied.
class CopyBubbleLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QPointF place MEMBER m_place CONSTANT)
public:
    CopyBubbleLogic(const QString& text, const QPointF& place) : m_text(text), m_place(place) {}
    Q_INVOKABLE void copy()
    {
        copyToClipboard(m_text);
        showToast("复制成功");
        close();
    }

private:
    const QString m_text;
    QPointF m_place;
};

// Leaves out servers with no number or number 0, and keeps the first of equal numbers: 5, 0, 7, 5
// gives 5, 7.
List<Num> idsOf(const std::vector<ServerPtr>& servers)
{
    List<Num> ids;
    std::set<Num> known;
    for (const ServerPtr& server : servers)
        if (const Num id = server->serverId.value_or(0); id != 0 && known.insert(id).second)
            ids.push_back(id);
    return ids;
}

auto partsOf(const ServerGroupRow& row)
{
    return std::tie(row.name);
}
// update() compares rows by these fields alone. A field that is drawn but not named here would not
// reach the page when nothing else changed.
auto partsOf(const ServerRow& row)
{
    return std::tie(row.name, row.time, row.isServer, row.featured, row.hasCloud);
}

// The same rows keep their places and what is drawn of them.
template <class Row>
void update(ListModel<Row>& model, std::vector<Row> rows)
{
    const auto same = [](const Row& left, const Row& right) { return partsOf(left) == partsOf(right); };
    if (!std::ranges::equal(model.rows(), rows, same))
        model.show(std::move(rows));
}

} // namespace

void ServerListLogic::onInit()
{
    every(reloadMs, [this] { load(); });
}

void ServerListLogic::load()
{
    spawn([this] { return loadList(); });
}

Task<> ServerListLogic::loadList()
{
    // Taken before the first wait, so that after the later ones this load can tell whether a newer
    // one has begun, and then leave the page alone.
    const auto isNewest = m_load.next();
    // Comes first because isAllowed() and show() use these words to hide servers and to star group
    // names.
    co_await loadSensitiveWords();
    ServerListOptions options;
    options.key = m_entry.groupId;
    options.force = true;
    options.isAwaited = [this] { return !closed(); };
    const QStringList addresses = m_entry.oemUrl.split(';', Qt::SkipEmptyParts);
    ServerListPtr list;
    if (!addresses.isEmpty()) // else the whole app would end
        list = co_await serverLists().fetch(addresses, options);
    if (!isNewest() || closed())
        co_return;
    if (list) {
        // Has to run while m_list is still the old list, whose order is carried over.
        if (m_list)
            list->keepOrderOf(*m_list);
        // Not waited for, so the servers appear without it. If its answer comes first, the set is
        // simply ready when show() draws the rows.
        spawn([this, list] { return loadCloudSupport(list); });
        // Waited for before m_list changes, because isAllowed() reads the result while the rows
        // are built.
        co_await loadVersionServers(list);
        if (!isNewest() || closed())
            co_return;
        m_list = list;
        show();
        // Only the first list to arrive jumps to the server that the page was opened for; later
        // reloads leave the user's selection. The flag is set even if that server is not in the
        // list.
        if (!std::exchange(m_wasFound, true))
            findEntry();
    }
    // A failed reload keeps the old list on the page and counts as success; the error shows only
    // while no list has ever come.
    setStatus(m_list ? Success : Error);
    if (std::exchange(m_loading, false))
        emit loadingChanged();
}

Task<> ServerListLogic::loadVersionServers(ServerListPtr list)
{
    // One good answer serves for the life of the page. After an error m_versionServers stays
    // empty, so the next reload asks again.
    if (!remoteConfig().showServerLabels || m_versionServers)
        co_return;
    const List<Num> servers = idsOf(list->servers), testServers = idsOf(list->testServers);
    const Num groupId = m_entry.groupId;
    const auto reply = co_await api(ep::getInVersionServer, groupId, servers, testServers);
    if (!reply.error)
        m_versionServers = reply.entity;
}

Task<> ServerListLogic::loadCloudSupport(ServerListPtr list)
{
    const List<Num> servers = idsOf(list->servers);
    if (!remoteConfig().cloudServersEnabled || servers.empty())
        co_return;
    const auto reply = co_await api(ep::getCloudServersSwitch, servers);
    m_onCloud.clear();
    for (const ServerCloudSupport& server : reply.entity)
        if (server.isSupportCloud == 1)
            m_onCloud.insert(server.gameServerId);
    if (!closed())
        showServers();
}

bool ServerListLogic::isAllowed(const Server& server) const
{
    if (isHome())
        return true;
    if (userState().sensitiveWords.hides(server.serverName))
        return false;
    // Only number 0 is held against the version's list; any other number, or none, passes here.
    // With a list of 0 and 12 the line is shown, with 12 alone it is hidden, and with no list it
    // is shown.
    if (server.serverId != Num(0) || !m_versionServers)
        return true;
    const auto& listed = m_list->useTestServers ? m_versionServers->testGameServerIds : m_versionServers->gameServerIds;
    return !listed || std::ranges::find(*listed, 0) != listed->end();
}

std::vector<ServerPtr> ServerListLogic::shownServers(const ServerGroup& group) const
{
    std::vector<ServerPtr> shown;
    for (const ServerPtr& server : m_list->useTestServers ? group.testServers : group.servers)
        if (isAllowed(*server))
            shown.push_back(server);
    return shown;
}

// The chosen group and server stay chosen in a newer list.
void ServerListLogic::show()
{
    // Read before the groups are cleared. The id is kept, not the index, since a newer list may
    // put the group elsewhere; if it is gone, the first group is chosen.
    const QString chosen = m_group < int(m_groups.size()) ? m_groups[size_t(m_group)]->id : QString();
    const auto hasServers = [&](const std::shared_ptr<ServerGroup>& group) {
        return std::ranges::any_of(group->servers, [&](const ServerPtr& server) {
            return server->serverId.value_or(0) >= 1 && isAllowed(*server);
        });
    };
    m_groups.clear();
    std::vector<ServerGroupRow> rows;
    for (const auto& group : m_list->groups)
        if (isHome() || !remoteConfig().showGroupLabels || hasServers(group)) {
            m_groups.push_back(group);
            rows.emplace_back().name = isHome() ? group->name : userState().sensitiveWords.stars(group->name);
        }
    const auto found = std::ranges::find(m_groups, chosen, &ServerGroup::id);
    m_group = found == m_groups.end() ? 0 : int(found - m_groups.begin());
    update(m_groupRows, std::move(rows));
    showServers();
}

void ServerListLogic::showServers()
{
    const bool hasChosen = m_server >= 0 && m_server < int(m_servers.size());
    // Keeps the old server alive past the clear below. It is matched by id, as a reload brings new
    // objects.
    const ServerPtr chosen = hasChosen ? m_servers[size_t(m_server)] : nullptr;
    m_servers.clear();
    if (m_list && m_group < int(m_groups.size()))
        m_servers = shownServers(*m_groups[size_t(m_group)]);
    const auto& group = userState().loggerConfig;
    // Times are hidden only on a PROFILE page whose loggerConfig says so; a missing config or
    // value shows them.
    const bool hasTimes = !isHome() || !group || group->showOpenTime.value_or(true);
    std::vector<ServerRow> rows;
    rows.reserve(m_servers.size());
    for (const ServerPtr& server : m_servers) {
        const Num id = server->serverId.value_or(-1);
        ServerRow& row = rows.emplace_back();
        row.name = server->serverName;
        row.time = hasTimes ? formatOpenTime(server->startTime) : QString();
        row.isServer = id != 0;
        // The check for a number matters: a server without one has id -1 here, which is also the
        // entry's value for no server wanted, and would be marked by mistake.
        row.featured = server->serverId && id == m_entry.serverId;
        row.hasCloud = m_onCloud.contains(id);
    }
    const auto isIt = [&](const ServerPtr& server) { return chosen && server->id == chosen->id; };
    const auto found = std::ranges::find_if(m_servers, isIt);
    m_server = found == m_servers.end() ? -1 : int(found - m_servers.begin());
    update(m_serverRows, std::move(rows));
    emit selectionChanged();
}

void ServerListLogic::findEntry()
{
    if (m_entry.serverId == -1)
        return;
    for (size_t group = 0; group < m_groups.size(); ++group) {
        // Filtered just as showServers() does it, so that the position found here is also right in
        // m_servers.
        const std::vector<ServerPtr> servers = shownServers(*m_groups[group]);
        const auto found = std::ranges::find(servers, std::optional(m_entry.serverId), &Server::serverId);
        if (found == servers.end())
            continue;
        m_group = int(group);
        showServers();
        // Set after showServers(), which puts its own result into m_server.
        m_server = int(found - servers.begin());
        emit selectionChanged();
        emit serverFound();
        return;
    }
}

void ServerListLogic::chooseGroup(int index)
{
    // Counted before the rows are built, so the fifth tap shows the other servers at once.
    if (index == 0)
        countTestTap();
    m_group = index;
    // Cleared so that showServers() does not look for the old group's server in the new one; then
    // the first server is chosen, or -1 in an empty group.
    m_server = -1;
    showServers();
    m_server = m_servers.empty() ? -1 : 0;
    emit selectionChanged();
    emit groupChosen();
}

// Five quick taps on the first group change between the published servers and those under test.
void ServerListLogic::countTestTap()
{
    constexpr qint64 pauseMs = 999;
    constexpr int needed = 5;
    const qint64 now = app().clock.ticks();
    // Only the pause between two taps counts, not the whole time: five taps 900 ms apart reach 5
    // after 3600 ms, while a pause of 1000 ms starts again at 1.
    m_testTaps = m_testTaps > 0 && now - m_lastTestTap <= pauseMs ? m_testTaps + 1 : 1;
    m_lastTestTap = now;
    if (m_testTaps < needed || !m_list)
        return;
    m_testTaps = 0;
    m_list->useTestServers = !m_list->useTestServers;
}

void ServerListLogic::chooseServer(int index)
{
    m_server = index;
    emit selectionChanged();
}

void ServerListLogic::start(int index)
{
    const ServerPtr server = m_servers.at(size_t(index));
    ListStart start;
    start.list = m_list;
    start.server = server;
    start.serverName = server->serverName;
    start.addToPlayed = !m_list->useTestServers;
    // May run after the page is gone, hence the weak pointer that is locked before `this` is used.
    // The list is captured because a reload can replace m_list meanwhile.
    start.onBeforeDownload = [weak = weak_from_this(), this, server, list = m_list] {
        const auto self = weak.lock();
        if (!self)
            return;
        // Looked up again, since the row may have moved since the tap. When a reload has replaced
        // the object, the selection stays as it is.
        const auto row = std::ranges::find(m_servers, server);
        if (row != m_servers.end())
            chooseServer(int(row - m_servers.begin()));
        if (!list->useTestServers)
            reportServerStart(m_entry, *list, *server);
    };
    startFromList(m_entry, start);
}

void ServerListLogic::offerCopy(int index, const QPointF& place)
{
    ShowOptions options;
    options.kind = PageKind::Busy;
    const QString& line = m_servers.at(size_t(index))->serverName;
    router().show("games/CopyBubble.qml", std::make_shared<CopyBubbleLogic>(line, place), options);
}

} // namespace portal

#include "server_list.moc"
