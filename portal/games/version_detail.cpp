/*
 * Fetches one version of the game together with the states of its servers, and turns the record
 * into what the page shows. Each load goes through reload() to loadDetail(), which fills m_detail
 * and then emits loaded(); the getters compute their values from m_detail when they are read. The
 * buttons for starting a server and for the full list work on the same record, so they need a
 * finished load.
 */
#include "portal/games/version_detail.h"

#include "portal/api/endpoints/servers.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/toast.h"
#include "portal/app/home/remote_config.h"
#include "portal/app/views/web_html.h"
#include "portal/games/version_video.h"

namespace portal {

VersionDetailViewLogic::VersionDetailViewLogic(const Arguments& arguments)
    : m_versionId(arguments.required<Num>("versionId")),
      m_kind(VersionEntryKind(arguments.value<int>("kind", int(VersionEntryKind::Version)))),
      m_scrollsToServers(arguments.value<bool>("scrollToServers")),
      m_comments(std::make_shared<VersionDetailCommentViewLogic>(m_versionId))
{
}

VersionDetailViewLogic::~VersionDetailViewLogic() = default;

void VersionDetailViewLogic::onInit()
{
    // A quiet reload: the status stays as it is, so the page remains visible while the new record
    // is on its way.
    on<ThemeChangedEvent>([this](const ThemeChangedEvent&) { reload(false); });
    on<SwitchTabEvent>([this](const SwitchTabEvent&) { close(); });
}

void VersionDetailViewLogic::onReady()
{
    reload(true);
}

void VersionDetailViewLogic::onClose()
{
    // A version without a video has no view here.
    if (m_videoView)
        m_videoView->player().pause();
}

void VersionDetailViewLogic::reload(bool isFirst)
{
    if (isFirst)
        setStatus(Loading);
    spawn([this, isFirst] { return loadDetail(isFirst); });
}

Task<> VersionDetailViewLogic::loadDetail(bool isFirst)
{
    // Loads can overlap, for instance when the theme changes while one waits. Only the latest may
    // write to the page.
    const auto isNewest = m_load.next();
    VersionDetail detail;
    List<ServerStatus> states;
    try {
        const auto reply = co_await api(ep::editionDetail, m_versionId);
        if (!reply.entity)
            throw Failure("there is no such version");
        detail = *reply.entity;
        // Servers without an id can't be asked about. If none has one, the second request is left
        // out and the servers keep the flags of the first reply.
        List<Num> ids;
        if (detail.servers)
            for (const VersionDetailServer& server : *detail.servers)
                if (server.serverId)
                    ids.push_back(*server.serverId);
        if (!ids.empty()) {
            const auto known = co_await api(ep::hallGameZoneStatus, detail.sourceId, ids);
            states = known.entity;
        }
    } catch (const std::exception& error) {
        if (!isNewest() || closed())
            co_return;
        showErrorToast(error);
        // Only a load that shows the spinner ends in the error page. After a failed quiet reload
        // the old content stays, with just the toast.
        if (status() == Loading)
            setStatus(Error);
        co_return;
    }
    // No member of the record is touched before this check, so an outdated reply leaves no trace.
    if (!isNewest() || closed())
        co_return;
    bool isAnyOpen = false;
    if (!states.empty())
        for (VersionDetailServer& server : *detail.servers) {
            const auto isOpen = [&](const ServerStatus& state) {
                return state.serverId == server.serverId && state.status == 1;
            };
            // A server that the reply leaves out counts as closed too. With servers 7 and 8 and a
            // single state, 7 with status 1, server 7 is available and 8 is not. States exist only
            // if ids were collected, so detail.servers is set here.
            server.unavailable = std::ranges::none_of(states, isOpen);
            isAnyOpen = isAnyOpen || !server.unavailable;
        }
    m_detail = std::move(detail);
    if (m_detail.videos && !m_detail.videos->empty())
        setUpVideo(m_detail.videos->front().url.value_or(""));
    emit loaded();
    // After a quiet reload the status is still Success, and the comments aren't adopted a second
    // time.
    if (status() != Success)
        adopt(m_comments);
    setStatus(Success);
    // Comes after loaded() and Success, so the servers are there to scroll to. A theme change
    // doesn't move the page again.
    if (isFirst && isAnyOpen && m_scrollsToServers)
        emit serversWanted();
}

// Another look of the app asks for the version anew; its video goes on.
void VersionDetailViewLogic::setUpVideo(const QString& address)
{
    // The exchange stores the new address and compares the old one. The test for an empty address
    // must stand first, or a reply without a video would wipe the stored one.
    if (address.isEmpty() || std::exchange(m_videoAddress, address) == address)
        return;
    const auto player = VideoPlayer::make(address);
    setVersionVideo(player);
    m_videoView = std::make_shared<VideoViewLogic>(player, false);
    adopt(m_videoView);
}

QString VersionDetailViewLogic::score() const
{
    const auto& score = m_detail.scoreFlag == 0 ? m_detail.overallScore : m_detail.gamerScore;
    if (!score)
        return {};
    // A score of 8 reads "8.0", while 10 loses its decimal.
    return *score >= 10 ? "10" : QString::number(*score, 'f', 1);
}

QStringList VersionDetailViewLogic::screenshots() const
{
    QStringList addresses;
    if (m_detail.screenshots)
        for (const VersionDetailScreenshot& screenshot : *m_detail.screenshots)
            addresses += screenshot.url.value_or("");
    if (!m_videoView && !addresses.isEmpty())
        addresses.removeFirst(); // it stands at the page's head
    return addresses;
}

QString VersionDetailViewLogic::strategy() const
{
    constexpr int pictureWidth = 320;
    const QString plain = m_detail.versionStrategy.value_or("");
    const QString rich = m_detail.richTextStrategy.value_or("");
    // The plain text decides whether there is anything to show; the rich one replaces it only if
    // both are there. Escaping comes before the line breaks, or the <br> tags would be escaped as
    // well.
    return plain.isEmpty() || !rich.isEmpty() ? webHtml(plain.isEmpty() ? "" : rich, pictureWidth)
                                              : plain.toHtmlEscaped().replace('\n', "<br>");
}

QVariantList VersionDetailViewLogic::recentServers() const
{
    QVariantList rows;
    if (m_detail.recentLyServers)
        for (const VersionDetailServer& server : *m_detail.recentLyServers)
            rows += toMap(rowOf(server));
    return rows;
}

bool VersionDetailViewLogic::showsLevels() const
{
    return remoteConfig().versionScoreConfig != 0;
}

double VersionDetailViewLogic::infoHeight() const
{
    constexpr double levels = 158, serversTitle = 68, serverRow = 38;
    const size_t recent = m_detail.recentLyServers ? m_detail.recentLyServers->size() : 0;
    // With levels and two recent servers this is 158 + 68 + 2 * 38 = 302. The title's height
    // counts only if there are rows.
    return (showsLevels() ? levels : 0) + (recent ? serversTitle + serverRow * double(recent) : 0);
}

void VersionDetailViewLogic::startServer(int recent)
{
    if (m_videoView)
        m_videoView->player().pause();
    const auto& shown = *m_detail.recentLyServers;
    VersionDetailServer server = shown.at(size_t(recent));
    // loadDetail() sets the flag only in the full list, so the recent entry takes it over from
    // there by its id. If it isn't found, it keeps its own.
    if (m_detail.servers) // which know whether they can be played on
        if (const auto known = std::ranges::find(*m_detail.servers, server.serverId, &VersionDetailServer::serverId);
            known != m_detail.servers->end())
            server.unavailable = known->unavailable;
    startVersionServer(server, m_kind, m_versionId);
}

void VersionDetailViewLogic::showServers()
{
    // Throws if the record has no servers, so this may be called only when it has some.
    const auto& servers = m_detail.servers.value();
    int first = 0;
    // The list opens at the newest of the recent servers shown first on the page, or at its top if
    // that one isn't in it.
    if (m_detail.recentLyServers && !m_detail.recentLyServers->empty()) {
        const auto found =
            std::ranges::find(servers, m_detail.recentLyServers->front().serverId, &VersionDetailServer::serverId);
        first = found == servers.end() ? 0 : int(found - servers.begin());
    }
    router().show(
        "games/VersionServersPage.qml",
        std::make_shared<VersionServersLogic>(m_detail.versionName.value_or(""), servers, first, m_kind, m_versionId));
}

} // namespace portal
