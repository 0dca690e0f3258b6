#include "portal/games/played_games_logic.h"

#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/router.h"
#include "portal/app/views/dialogs.h"
#include "portal/cloud/cloud_devices.h"
#include "portal/cloud/cloud_text.h"
#include "portal/cloud/device_picker.h"
#include "portal/games/delete_games.h"
#include "portal/launcher/game_paths.h"
#include "portal/launcher/start_game.h"
#include "portal/login/user_data.h"
#include "portal/login/user_state.h"

namespace portal {
namespace {

constexpr Num openStatus = 1, closedStatus = 0;
constexpr int mostDevices = int(CloudDevices::most);

QString dateOf(const PlayedGame& game)
{
    return game.gmtModify.value_or("").section(' ', 0, 0);
}

QString nameOf(const PlayedGame& game)
{
    return (game.isMerge.value_or(0) != 0 ? game.mergeServerName : game.serverName).value_or("");
}

bool is3D(const PlayedGame& game)
{
    return game.gameInfoId == gameInfoId(GameKind::Game3D);
}

Num gameTypeOf(const PlayedGame& game)
{
    return Num(game.gameInfoId == gameInfoId(GameKind::Game2D) ? CloudGames::Game2D : CloudGames::Game3D);
}

void report(int type, int subType, const QString& page, const ReportDetails& details = {})
{
    spawn(nullptr, [=] { return ReportService::sendReport(type, subType, page, details); });
}

void openPurchase(Num gameType)
{
    PushOptions options;
    options.arguments = {{"pageType", 0}, {"gameType", gameType}};
    router().open("/cloud_device_purchase_screen", options);
}

Task<bool> confirms(QString title, QString message, QString confirm)
{
    DialogText text;
    text.title = title;
    text.message = message;
    text.mainText = "取消";
    text.secondText = confirm;
    const Choice choice = co_await showAppDialog(text);
    co_return choice == Choice::Second;
}

Task<> offerFirstDevice(Num gameType)
{
    const QString title = "云挂机提示", confirm = "前往购买";
    const QString message = "您还未购买云设备，是否前往购买?\n(云设备可享受24小时挂机游戏、游戏多开等特权)";
    const bool goes = co_await confirms(title, message, confirm);
    report(20, goes ? 7 : 14, "play_games");
    if (goes)
        openPurchase(gameType);
}

Task<> offerFittingDevice(Num gameType, bool mayBuy)
{
    const QString title = "云挂机提示", confirm = "前往购买";
    const QString message = "您当前的可用云设备不支持云挂机" + cloudGameTypeName(gameType) + "游戏，是否前往购买新设备";
    const bool goes = co_await confirms(title, message, confirm);
    if (!goes)
        report(20, 14, "play_games");
    else if (mayBuy)
        openPurchase(gameType);
    else
        showToast("当前无可购买新设备！");
}

Task<> tellServerMissing(PlayedGame game)
{
    DialogText text;
    text.message = "当前区服不存在，请联系游戏客服进行反馈";
    text.mainText = "复制错误信息";
    const Choice choice = co_await showCommonDialog(text);
    if (choice != Choice::Main)
        co_return;
    const auto number = [](const std::optional<Num>& value) { return value ? QString::number(*value) : "null"; };
    copyToClipboard("分组ID:" + number(game.groupId) + "\t分组名称：" + game.groupName.value_or("null") + "\t分区ID：" +
                    number(game.serverId) + "\t分区名称：" + nameOf(game) + "\t 错误原因：当前区服不存在");
    showToast("复制成功");
}

void reportStart(const FoundServer& found)
{
    ReportDetails details;
    details.serverId = found.server->serverId.value_or(0);
    details.serverName = found.server->serverName;
    details.gameAgentId = found.list->agentId();
    details.gameGroupId = found.list->groupId();
    report(3, 2, "me", details);
}

// The rows below a game that is open.
List<PlayedRow> serverRows(const PlayedGroup& group, size_t index)
{
    List<PlayedRow> rows;
    const List<PlayedGame>& games = *group.entries;
    for (size_t i = 0; i < games.size(); ++i) {
        const PlayedGame& game = games[i];
        PlayedRow& row = rows.emplace_back();
        row.kind = PlayedGamesLogic::Server;
        row.group = Num(index);
        row.entry = Num(i);
        row.title = nameOf(game);
        row.merged = game.isMerge == Num(1);
        row.detail = game.serverName; // as it was called before the merge
        const QString level = game.level ? QString(" %1级").arg(*game.level) : QString();
        const QString name = game.name.value_or(""), date = dateOf(game);
        row.icon = name.isEmpty() ? "" : "role_info";
        row.role = (name.isEmpty() ? "" : name + level) + (name.isEmpty() || date.isEmpty() ? "" : "  |  ") + date;
        row.open = game.serverStatus.value_or(openStatus) == openStatus;
        row.onCloud = game.isOnCloud == Num(1);
        row.hasCloud = *row.open && game.isSupportCloud != Num(0);
    }
    return rows;
}

List<PlayedRow> rowsOf(const List<PlayedGroup>& groups, const List<Num>& selected)
{
    List<PlayedRow> rows;
    for (size_t i = 0; i < groups.size(); ++i) {
        const PlayedGroup& group = groups[i];
        PlayedRow& row = rows.emplace_back();
        row.kind = group.entries ? PlayedGamesLogic::Game : PlayedGamesLogic::Ending;
        row.group = Num(i);
        if (!group.entries)
            continue;
        row.title = group.mainAgentName;
        row.detail = group.gmtModify.value_or("").section(' ', 0, 0);
        row.icon = cloudGameIcon(group.gameInfoId == gameInfoId(GameKind::Game3D) ? Num(CloudGames::Game3D) : 0,
                                 group.iconUrl.value_or(""));
        row.expanded = group.expanded;
        row.selected = std::ranges::find(selected, group.groupId.value_or(0)) != selected.end();
        if (group.expanded) {
            const List<PlayedRow> servers = serverRows(group, i);
            rows.insert(rows.end(), servers.begin(), servers.end());
        }
    }
    return rows;
}

} // namespace

void PlayedGamesLogic::onInit()
{
    on<LoginStateChangeEvent>([this](const LoginStateChangeEvent&) { reload(); });
    on<PlayedEntriesDeletedEvent>([this](const PlayedEntriesDeletedEvent&) { renew(); });
    on<MainScreenShownEvent>([this](const MainScreenShownEvent&) { renew(); });
    on<AppResumedEvent>([this](const AppResumedEvent&) { renew(); });
    on<CloudHangStoppedEvent>([this](const CloudHangStoppedEvent& event) {
        for (PlayedGroup& group : m_groups)
            if (group.entries)
                for (PlayedGame& game : *group.entries)
                    if (game.serverId == event.gameServerId)
                        game.isOnCloud = 0;
        for (int row = 0; row < rows().count(); ++row)
            if (rows()[row].kind == Num(Server) && gameAt(row).serverId == event.gameServerId)
                rows().change(row, [](PlayedRow& shown) { shown.onCloud = false; });
    });
}

bool PlayedGamesLogic::onBack()
{
    if (!m_editing)
        return false;
    toggleEditing();
    return true;
}

Task<List<PlayedRow>> PlayedGamesLogic::loadPage(int)
{
    List<PlayedGroup> groups;
    if (app().isLoggedIn()) {
        co_await loadSensitiveWords();
        const auto reply = co_await api(ep::playedList);
        groups = groupPlayedGames(reply.entity, userState().sensitiveWords);
    }
    if (m_groups.empty() && !groups.empty())
        groups.front().expanded = true;
    for (PlayedGroup& group : groups)
        for (const PlayedGroup& known : m_groups)
            if (known.entries && known.groupId == group.groupId)
                group.expanded = known.expanded;
    const bool hasOthers = m_editing && !m_groups.empty() && m_groups.size() != groups.size();
    withRows([this, groups, hasOthers] {
        m_groups = groups;
        if (hasOthers)
            toggleEditing();
    });
    co_return rowsOf(groups, hasOthers ? List<Num>() : m_selected);
}

const PlayedGame& PlayedGamesLogic::gameAt(int row)
{
    const PlayedRow& shown = rows()[row];
    return m_groups.at(size_t(shown.group.value_or(0))).entries->at(size_t(shown.entry.value_or(0)));
}

void PlayedGamesLogic::toggleEditing()
{
    m_editing = !m_editing;
    m_selected.clear();
    for (int row = 0; row < rows().count(); ++row)
        if (rows()[row].selected.value_or(false))
            rows().change(row, [](PlayedRow& shown) { shown.selected = false; });
    emit changed();
}

void PlayedGamesLogic::toggleGame(int row)
{
    const size_t index = size_t(rows()[row].group.value_or(0));
    PlayedGroup& group = m_groups.at(index);
    group.expanded = !group.expanded;
    rows().change(row, [&](PlayedRow& shown) { shown.expanded = group.expanded; });
    if (group.expanded)
        rows().insert(row + 1, serverRows(group, index));
    else
        rows().remove(row + 1, int(group.entries->size()));
}

double PlayedGamesLogic::revealDistance(int row, double top, double viewHeight) const
{
    const List<PlayedRow>& shown = rows().rows();
    if (!shown.at(size_t(row)).expanded.value_or(false))
        return 0;
    double end = top + rowHeight;
    for (size_t i = size_t(row) + 1; i < shown.size() && shown[i].kind == Num(Server); ++i)
        end += shown[i].merged.value_or(false) ? mergedRowHeight : rowHeight;
    return end > viewHeight ? std::min(end - viewHeight, top) : std::min(top, 0.0);
}

void PlayedGamesLogic::toggleSelected(int row)
{
    const Num id = m_groups.at(size_t(rows()[row].group.value_or(0))).groupId.value_or(0);
    const auto known = std::ranges::find(m_selected, id);
    const bool selects = known == m_selected.end();
    if (selects)
        m_selected.push_back(id);
    else
        m_selected.erase(known);
    rows().change(row, [&](PlayedRow& shown) { shown.selected = selects; });
    emit changed();
}

void PlayedGamesLogic::toggleSelectAll()
{
    if (!m_editing)
        return;
    const bool selects = !allSelected();
    m_selected.clear();
    for (const PlayedGroup& group : m_groups)
        if (selects && group.entries)
            m_selected.push_back(group.groupId.value_or(0));
    for (int row = 0; row < rows().count(); ++row)
        if (rows()[row].kind == Num(Game))
            rows().change(row, [&](PlayedRow& shown) { shown.selected = selects; });
    emit changed();
}

void PlayedGamesLogic::askToDelete()
{
    if (m_selected.empty())
        showToast("请选择游戏");
    else
        spawnOnce("delete", [this] { return deleteSelected(); });
}

Task<> PlayedGamesLogic::deleteSelected()
{
    const List<Num> chosen = m_selected; // ticks may change meanwhile
    const QString question = "确定将 %1 个游戏从在玩中删除吗？删除后，该游戏下所有记录会全部删除。";
    const bool areGone = co_await deleteGames(ep::deletePlayedByGroupIds, chosen, question);
    if (!areGone)
        co_return;
    std::erase_if(m_groups, [&](const PlayedGroup& group) {
        return group.entries && std::ranges::find(chosen, group.groupId.value_or(0)) != chosen.end();
    });
    if (m_groups.size() == 1) // only the ending
        m_groups.clear();
    m_selected.clear();
    rows().show(rowsOf(m_groups, m_selected));
    if (m_groups.empty()) {
        if (m_editing)
            toggleEditing();
        setStatus(Empty);
    }
    emit changed();
}

void PlayedGamesLogic::goToFirstTab()
{
    app().events.post(SwitchTabEvent{0});
}

void PlayedGamesLogic::play(int row)
{
    spawnTap(shared_from_this(), [this, game = gameAt(row)] { return start(game, std::nullopt); });
}

void PlayedGamesLogic::playOnCloud(int row)
{
    spawnOnce("cloud", [this, game = gameAt(row)] { return startCloudPlay(game); });
}

Task<> PlayedGamesLogic::start(PlayedGame game, std::optional<Num> device)
{
    StartRequest request;
    request.serverId = game.serverId;
    request.groupId = game.groupId;
    request.groupName = game.groupName.value_or("");
    request.agentName = game.mainAgentName.value_or("");
    request.oemUrl = game.oemUrl.value_or("");
    request.available = game.serverStatus.value_or(openStatus) != closedStatus;
    request.qvxSign = game.qvxPro == Num(1);
    request.location = 5;
    request.subLocation = 0;
    request.cloudDeviceId = device.value_or(-1);
    request.onBeforeDownload = reportStart;
    request.onServerMissing = [game] {
        portal::spawn(nullptr, [game] { return tellServerMissing(game); });
        return true;
    };
    if (device)
        request.onResult = [self = std::weak_ptr(shared_from_this()), this](bool isFree) {
            if (isFree && self.lock())
                emit cloudStarted();
        };
    co_await checkAndStartGame(request);
}

Task<> PlayedGamesLogic::startCloudPlay(PlayedGame game)
{
    ReportDetails details;
    details.serverId = game.serverId.value_or(0);
    details.serverName = game.serverName.value_or("");
    report(20, 4, "play_games", details);
    const Num gameType = gameTypeOf(game), server = game.serverId.value_or(0);
    const auto stays = router().stay();
    List<CloudDevice> devices;
    try {
        devices = co_await cloudDevices().known();
    } catch (const std::exception& error) {
        showErrorToast(error);
        co_return;
    }
    if (!stays())
        co_return;
    const size_t owned = devices.size();
    if (devices.empty()) {
        co_await offerFirstDevice(gameType);
        co_return;
    }
    const auto playing = co_await api(ep::getByGameServer, server);
    if (!stays())
        co_return;
    if (playing && playing.entity) {
        co_await start(game, playing.entity->spaceInfoId);
        co_return;
    }
    std::erase_if(devices, [](const CloudDevice& device) { return device.spaceStatus != Num(0); });
    if (devices.empty()) {
        const QString title = "云设备提示", confirm = "前往云挂机查看";
        const QString message = "当前云设备均在挂机中，请选择退出一个云挂机游戏或购买新的云设备后再启动。";
        const bool goes = co_await confirms(title, message, confirm);
        if (goes)
            emit cloudWanted();
        co_return;
    }
    std::erase_if(devices, [&](const CloudDevice& device) {
        return device.gameType != Num(CloudGames::All) && device.gameType != gameType;
    });
    if (devices.empty()) {
        co_await offerFittingDevice(gameType, owned < mostDevices);
        co_return;
    }
    std::optional<CloudDevice> chosen = devices.front();
    if (devices.size() > 1)
        chosen = co_await pickCloudDevice(is3D(game), devices);
    if (chosen)
        co_await start(game, chosen->spaceInfoId);
}

} // namespace portal
