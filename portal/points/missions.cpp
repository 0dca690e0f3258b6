#include "portal/points/missions.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/views/dialogs.h"
#include "portal/launcher/start_game.h"
#include "portal/login/account_risk.h"
#include "portal/login/logout.h"
#include "portal/login/user_state.h"
#include "portal/points/balance.h"
#include "portal/points/events.h"
#include "portal/points/result_dialog.h"

namespace portal {
namespace {

constexpr Num leastPoints = 100; // that it takes to join a mission

void play(const MissionTask& task)
{
    StartRequest request;
    request.serverId = task.serverId.value_or(0);
    request.oemUrl = task.appOemUrl.value_or("");
    request.groupId = task.groupId;
    request.groupName = task.groupName.value_or("");
    request.agentName = task.agentName.value_or("");
    startGame(request);
}

} // namespace

MissionState missionState(const std::optional<Num>& status)
{
    const Num state = status.value_or(0) - 1;
    return state >= 0 && state <= Num(MissionState::EMPTY) ? MissionState(state) : MissionState::EMPTY;
}

void MissionListLogic::onInit()
{
    on<TaskJoinedEvent>([this](const TaskJoinedEvent& event) { onTask(event.id, event.state); });
    on<LoginStateChangeEvent>([this](const LoginStateChangeEvent&) { refresh(); });
}

Task<List<MissionSummary>> MissionListLogic::ask(int page, std::optional<Text> words, std::optional<Num> label)
{
    auto reply = co_await api(ep::taskHallList, page, words, label);
    co_return std::move(reply.entity);
}

Task<List<MissionSummary>> MissionListLogic::loadPage(int page)
{
    return ask(page, std::nullopt, std::nullopt);
}

void MissionListLogic::onTask(Num id, MissionState state)
{
    const List<MissionSummary>& shown = rows().rows();
    const auto found = std::ranges::find(shown, std::optional(id), &MissionSummary::id);
    if (found == shown.end())
        return;
    if (state != MissionState::JOINED) {
        renew();
        return;
    }
    if (missionState(found->status) == state)
        return;
    rows().change(int(found - shown.begin()), [](MissionSummary& mission) {
        mission.status = Num(MissionState::JOINED) + 1;
        mission.receivedRewardNumber = mission.receivedRewardNumber.value_or(0) + 1;
    });
}

void MissionListLogic::show(int row)
{
    showMission(rows()[row].id.value_or(0), true);
}

void MissionLobbyLogic::onInit()
{
    MissionListLogic::onInit();
    on<LoginStateChangeEvent>([this](const LoginStateChangeEvent&) { emit userChanged(); });
    on<AccountChangedEvent>([this](const AccountChangedEvent&) { emit userChanged(); });
    on<DoubleTapRefreshEvent>([this](const DoubleTapRefreshEvent& event) {
        if (event.kind == MainTabKind::Mission && header() != Refreshing)
            emit pullWanted();
    });
}

bool MissionLobbyLogic::risky() const
{
    return hasSecurityRisk();
}

void MissionLobbyLogic::showRules()
{
    router().show("points/MissionRulesDialog.qml", std::make_shared<PageLogic>(), {.kind = PageKind::Dialog});
}

void MissionSearchLogic::onReady()
{
    setStatus(Success); // nothing is searched for yet
    spawn([this] { return loadLabels(); });
}

Task<> MissionSearchLogic::loadLabels()
{
    const auto reply = co_await api(ep::hallServiceLabel);
    m_labels = reply.entity;
    if (m_labels.empty())
        m_labels = {{6, "单职业"}, {1, "复古"}, {2, "金币"}, {5, "合击"}, {3, "微变"}, {4, "超变"}, {7, "三职业"}};
    emit changed();
}

QVariantList MissionSearchLogic::labels() const
{
    QVariantList list;
    for (const GameLabelType& label : m_labels)
        list += toMap(label);
    return list;
}

void MissionSearchLogic::search(const QString& keyword, std::optional<Num> label)
{
    m_keyword = keyword;
    m_label = label;
    emit changed();
    reload(); // without a keyword it clears the list, and voids an answer under way
}

void MissionSearchLogic::type(const QString& text)
{
    if (text != m_keyword)
        search(text, std::nullopt);
}

void MissionSearchLogic::chooseLabel(int index)
{
    const GameLabelType& label = m_labels.at(size_t(index));
    search(label.labelTypeName.value_or(""), label.labelTypeId);
}

void MissionSearchLogic::clear()
{
    search("", std::nullopt);
}

Task<List<MissionSummary>> MissionSearchLogic::loadPage(int page)
{
    constexpr Num anyLabel = -1;
    if (m_keyword.isEmpty())
        return []() -> Task<List<MissionSummary>> { co_return List<MissionSummary>(); }();
    return ask(page, m_keyword, m_label.value_or(anyLabel));
}

void MissionSearchLogic::submit()
{
    const QString words = m_keyword.trimmed();
    if (words.isEmpty() || m_label)
        return;
    m_history.remember(words);
    search(m_keyword, std::nullopt);
}

void MissionSearchLogic::askToForget()
{
    spawnOnce("forget", [this] { return forget(); });
}

Task<> MissionSearchLogic::forget()
{
    const bool isGone = co_await m_history.forget();
    if (isGone)
        emit changed();
}

QStringList MissionSearchLogic::shownHistory(double width) const
{
    constexpr int letter = 14, around = 32, margins = 40;
    double used = 0;
    int row = 0;
    QStringList shown;
    for (const QString& words : m_history.words()) {
        const double across = double(words.size()) * letter + around;
        const bool wraps = used + across > width - margins;
        used = wraps ? across : used + across;
        if (wraps && ++row == 2)
            break;
        shown += words;
    }
    return shown;
}

void MissionLobbyMineViewLogic::onInit()
{
    on<AppResumedEvent>([this](const AppResumedEvent&) { renew(); });       // from the game, where missions are reached
    on<PointsChangedEvent>([this](const PointsChangedEvent&) { renew(); }); // a reward without an answer, too
}

Task<List<MissionRow>> MissionLobbyMineViewLogic::loadPage(int page)
{
    enum Status { Running = 1, Reached, Done };
    const int status = m_tab + 1;
    const auto reply = co_await api(ep::myTaskList, status, page);
    List<MissionRow> list;
    for (const MissionTask& task : reply.entity) {
        const QString end = task.taskEndTime.value_or("");
        MissionRow& row = list.emplace_back();
        row.task = task;
        switch (task.status.value_or(0)) {
        case Running:
        case Reached:
            row.time = "任务完成截止时间:" + end;
            row.action = task.status == Num(Running) ? "去完成" : "领取奖励";
            break;
        case Done:
            row.time = "任务完成时间:" + task.taskCompleteTime.value_or("");
            row.stamp = "mission_lobby/mission_completed";
            break;
        default:
            row.time = "任务过期时间:" + end;
            row.stamp = "mission_lobby/mission_state_expired";
        }
    }
    co_return list;
}

void MissionLobbyMineViewLogic::show(int row)
{
    showMission(rows()[row].task->taskId.value_or(0), false);
}

void MissionLobbyMineViewLogic::act(int row)
{
    const MissionTask task = *rows()[row].task;
    if (task.status == Num(1))
        play(task);
    else
        spawnOnce("award", [this, task] { return receiveAward(task); });
}

Task<> MissionLobbyMineViewLogic::receiveAward(MissionTask task)
{
    const Num id = task.id.value_or(0);
    try {
        co_await api(ep::receiveTaskAward, id);
    } catch (const std::exception& error) {
        showErrorToast(error);
        co_return;
    }
    renew();
    TaskResult result;
    result.title = "奖励领取成功";
    result.subtitle = "请在指定时间内使用";
    result.text = task.rewardDetail.value_or("10元优惠券");
    const Choice choice = co_await showTaskResult(result);
    if (choice == Choice::Second)
        router().open("/mission_game_coupon_screen");
}

MyMissionsLogic::MyMissionsLogic(const Arguments& arguments)
    : m_first(std::clamp(int(arguments.value<Num>("defaultTabIndex")), 0, 2))
{
    for (const int tab : {0, 1, 2})
        m_lists.push_back(std::make_shared<MissionLobbyMineViewLogic>(tab));
}

void MyMissionsLogic::onInit()
{
    for (const auto& list : m_lists)
        adopt(list);
}

QList<QObject*> MyMissionsLogic::lists() const
{
    QList<QObject*> all;
    for (const auto& list : m_lists)
        all += list.get();
    return all;
}

void showMission(Num id, bool fromHall)
{
    router().show("points/MissionDetailDialog.qml", std::make_shared<MissionDetailLogic>(id, fromHall),
                  {.kind = PageKind::Dialog});
}

void MissionDetailLogic::onReady()
{
    spawn([this] { return load(); });
}

Task<> MissionDetailLogic::load()
{
    try {
        const auto reply = co_await api(ep::details, m_id);
        if (!reply.entity)
            throw Failure("the mission is missing");
        m_detail = reply.entity;
    } catch (const std::exception& error) {
        tellFault(error);
        leave();
        co_return;
    }
    setStatus(Success);
    emit changed();
}

int MissionDetailLogic::state() const
{
    return int(missionState(m_detail ? m_detail->status : std::nullopt));
}

QString MissionDetailLogic::time() const
{
    if (!m_detail)
        return {};
    const auto text = [](const std::optional<Text>& time) { return time.value_or(""); };
    switch (missionState(m_detail->status)) {
    case MissionState::NOT_START:
        return "任务开始时间：" + text(m_detail->taskStartTime);
    case MissionState::JOINED:
        return "任务完成截止时间：" + text(m_detail->taskGetEndTime);
    case MissionState::COMPLETED:
        return "任务完成时间：" + text(m_detail->taskCompleteTime);
    case MissionState::EXPIRED:
        return "任务过期时间：" + text(m_detail->taskGetEndTime ? m_detail->taskGetEndTime : m_detail->taskEndTime);
    default:
        return {};
    }
}

QVariantList MissionDetailLogic::goals() const
{
    QVariantList list;
    const auto add = [&](const QString& text, const std::optional<Num>& now, const std::optional<Num>& target) {
        QVariantList goal{text.arg(target.value_or(0))};
        if (now && target)
            goal << *now << *target;
        list.push_back(goal);
    };
    if (m_detail && m_detail->gameExperienceFlag == Num(1))
        add("体验游戏%1分钟", m_detail->gameNowExperienceTime, m_detail->gameExperienceTime);
    if (m_detail && m_detail->gameLevelFlag == Num(1))
        add("等级达到Lv.%1", m_detail->gameNowLevelTime, m_detail->gameLevelTime);
    return list;
}

// The hall's list doesn't know yet that nobody can join any more, or that the user has: that answer may have been lost.
void MissionDetailLogic::tellState()
{
    const MissionState state = missionState(m_detail ? m_detail->status : std::nullopt);
    const bool isTold = state == MissionState::JOINED || state == MissionState::EXPIRED || state == MissionState::EMPTY;
    if (m_isFromHall && m_detail && isTold)
        app().events.post(TaskJoinedEvent{m_detail->id.value_or(m_id), state});
}

void MissionDetailLogic::leave()
{
    tellState();
    close();
}

void MissionDetailLogic::join()
{
    if (userState().isLoggedIn()) {
        spawnOnce("join", [this] { return askToJoin(); });
        return;
    }
    showToast("您还没有登录，请先登录后再进行操作");
    logout(); // whatever is left of an earlier session
    open("/login_screen", {{"showTouristLogin", true}, {"needShowRealNameAuthDialog", false}});
}

Task<> MissionDetailLogic::askToJoin()
{
    Num points = 0;
    try {
        points = co_await PointsBalance::ask();
    } catch (const std::exception& error) {
        showErrorToast(error);
        co_return;
    }
    if (closed())
        co_return;
    const bool isRich = points >= leastPoints;
    DialogText text;
    text.title = "未完成任务将会扣除50积分";
    text.message = QString("当前积分：%1\n(积分低于100无法领取任务)").arg(points);
    text.mainText = "取消";
    text.secondText = isRich ? "立即参与" : "去赚积分";
    const Choice choice = co_await showAppDialog(text);
    if (choice != Choice::Second) {
        close();
        co_return;
    }
    if (isRich) {
        co_await joinTask();
        co_return;
    }
    leave();
    router().open("/bonus_points_page");
}

// The road goes on when the dialog is closed.
Task<> MissionDetailLogic::joinTask()
{
    close();
    MissionTask task;
    std::exception_ptr fault;
    try {
        const auto reply = co_await api(ep::joinTask, m_id);
        task = reply.entity.value_or(MissionTask());
    } catch (const std::exception& error) {
        showErrorToast(error);
        fault = std::current_exception();
    }
    if (fault) {
        const auto reply = co_await api(ep::details, m_id);
        m_detail = reply.entity;
        tellState();
        co_return;
    }
    app().events.post(TaskJoinedEvent{m_id, MissionState::JOINED});
    TaskResult result;
    result.title = "参与任务成功";
    result.subtitle = "请在指定时间完成任务";
    result.text = task.groupName.value_or("");
    result.detail = task.serverName.value_or("");
    result.left = "查看任务";
    result.right = "进入游戏";
    result.closes = true;
    const Choice choice = co_await showTaskResult(result);
    if (choice == Choice::Main)
        router().open("/mission_lobby_mine_page");
    else if (choice == Choice::Second)
        play(task);
}

} // namespace portal
