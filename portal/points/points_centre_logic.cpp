#include "portal/points/points_centre_logic.h"

#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/home/main_tabs.h"
#include "portal/app/views/dialogs.h"
#include "portal/login/user_state.h"
#include "portal/points/events.h"

#include <ranges>

namespace portal {
namespace {

// The date with that "MM-dd" that is nearest to today, so that a calendar may reach over the turn of the year.
QDate nearestDate(const QString& day, const QDate& today)
{
    QDate nearest;
    for (const int year : {-1, 0, 1}) {
        const QDate date = QDate::fromString(QString::number(today.year() + year) + '-' + day, "yyyy-MM-dd");
        if (date.isValid() && (!nearest.isValid() || std::abs(date.daysTo(today)) < std::abs(nearest.daysTo(today))))
            nearest = date;
    }
    return nearest;
}

CalendarDay shownDay(const SignInDay& day, const QDate& today)
{
    const QDate date = nearestDate(day.signInDate, today);
    const bool isPast = date < today, isSigned = day.signInStatus == 1;
    CalendarDay shown;
    shown.today = date == today;
    shown.name = date == today ? "今天" : date == today.addDays(1) ? "明天" : day.signInDate;
    shown.picture = isSigned ? "bonus_points/checked_in"
                    : isPast ? "bonus_points/no_check_in"
                             : "bonus_points/waiting_check_in";
    shown.score = day.signInStatus != 0 ? "+" + QString::number(day.signInScore) : isPast ? "未签" : "待签";
    shown.pays = day.signInScore != 0;
    return shown;
}

void report(int subType, const QString& page)
{
    spawn(nullptr, [=] { return ReportService::sendReport(8, subType, page); });
}

// How many days in a row, and what today brought.
class SignedInLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(int days MEMBER m_days CONSTANT)
    Q_PROPERTY(int points MEMBER m_points CONSTANT)
public:
    explicit SignedInLogic(const SignInDetail& detail)
        : m_days(int(detail.continuitySignIn)), m_points(int(detail.todayScore))
    {
    }

private:
    int m_days, m_points;
};

} // namespace

void PointsCentreLogic::onInit()
{
    adopt(m_balance);
    on<PointsChangedEvent>([this](const PointsChangedEvent&) { spawn([this] { return refreshTasks(); }); });
}

void PointsCentreLogic::load()
{
    setStatus(Loading);
    loadState([this] { return fetch(); });
}

Task<> PointsCentreLogic::fetch()
{
    co_await m_balance->load();
    const Envelope days = co_await loadSignInDetail();
    const Envelope tasks = co_await loadTaskList();
    days.check();
    tasks.check();
    try {
        const auto reminder = co_await api(ep::queryUserSwitch);
        m_reminderOn = reminder.entity && reminder.entity->scoreMessageSwitch == Num(1);
    } catch (const std::exception&) {
        // Reported already. The switch keeps its value.
    }
    emit changed();
    if (!isTodaySigned())
        spawnOnce("sign in", [this] { return signIn(); }, "活动火爆，请稍后再试~");
}

// What can't be asked for stays as it was. Both answer how it ended.
Task<Envelope> PointsCentreLogic::loadSignInDetail()
{
    const auto detail = co_await api(ep::signInDetail);
    if (detail.entity)
        m_signIn = *detail.entity;
    co_return detail;
}

Task<Envelope> PointsCentreLogic::loadTaskList()
{
    const auto tasks = co_await api(ep::taskList);
    if (tasks.entity)
        m_tasks = *tasks.entity;
    co_return tasks;
}

Task<> PointsCentreLogic::refreshTasks()
{
    co_await loadTaskList();
    emit changed();
}

// The last entry of today decides. Without one nobody is signed in unasked.
bool PointsCentreLogic::isTodaySigned() const
{
    const QString today = app().clock.now().toString("MM-dd");
    for (const SignInDay& day : std::views::reverse(m_signIn.signInResVOList))
        if (day.signInDate == today)
            return day.signInStatus == 1;
    return true;
}

Task<> PointsCentreLogic::signIn()
{
    const auto signedIn = co_await api(ep::signIn);
    signedIn.check();
    co_await loadSignInDetail();
    emit changed();
    app().events.post(PointsChangedEvent{});
    if (signedIn.entity)
        m_balance->set(signedIn.entity->score);
    if (!closed())
        router().show("points/SignedInDialog.qml", std::make_shared<SignedInLogic>(m_signIn),
                      {.kind = PageKind::Dialog, .dismissable = false, .closesByBack = true});
}

QVariantList PointsCentreLogic::calendar() const
{
    constexpr size_t days = 21, week = 7;
    const QDate today = app().clock.now().date();
    QVariantList weeks;
    for (size_t i = 0; i < std::min(days, m_signIn.signInResVOList.size()); ++i) {
        if (i % week == 0)
            weeks.push_back(QVariantList());
        QVariantList last = weeks.back().toList();
        last.push_back(toMap(shownDay(m_signIn.signInResVOList[i], today)));
        weeks.back() = last;
    }
    return weeks;
}

QVariantList PointsCentreLogic::tasks() const
{
    QVariantList list;
    for (const PointsTask& task : m_tasks.taskListResBOList)
        list += toMap(task);
    return list;
}

void PointsCentreLogic::toggleReminder()
{
    spawnOnce("reminder", [this] { return switchReminder(); });
}

Task<> PointsCentreLogic::switchReminder()
{
    const bool next = !m_reminderOn;
    const int value = next ? 1 : 0;
    co_await api(ep::userSwitch, value);
    m_reminderOn = next;
    emit changed();
    showToast(next ? "您已开启签到提醒服务~" : "您已关闭签到提醒服务~");
}

void PointsCentreLogic::act(int task)
{
    constexpr Num rewarded = 1;
    const PointsTask& chosen = m_tasks.taskListResBOList.at(size_t(task));
    if (chosen.status == rewarded)
        spawnOnce("claim", [this, id = chosen.id] { return claim(id); }, "领取失败，请稍后再试~");
    else if (chosen.status == 0)
        leaveForGames();
}

Task<> PointsCentreLogic::claim(Num taskId)
{
    const auto reward = co_await api(ep::receiveScore, taskId);
    reward.check();
    app().events.post(PointsChangedEvent{});
    showToast(QString("已成功领取%1积分~").arg(reward.entity ? reward.entity->score : 0));
}

// Points are earned in the games, which the main screen has.
void PointsCentreLogic::leaveForGames()
{
    router().backToMain();
    scrollToFirstMatch();
}

void PointsCentreLogic::openMall()
{
    report(3, "bonus_points_mall_home_page");
    open("/integral_mall_screen");
}

void PointsCentreLogic::explainPoints()
{
    spawnOnce("explain", [] {
        return []() -> Task<> {
            DialogText text;
            text.title = "积分说明";
            text.message = "1. 积分可通过抽奖活动、限时活动、每日任务、推荐任务获得。\n"
                           "2. 积分可用来每日抽奖，积分商城兑换奖品。\n"
                           "3. 积分不可交易或赠送，仅能当前账号进行使用。\n"
                           "4. 以任何不正当手段获得积分的账号积分自动清零或封号。";
            text.mainText = "我知道了";
            DialogPicture picture;
            picture.name = "bonus_points/dialog_bg_with_title";
            co_await showPictureDialog(text, picture);
        }();
    });
}

void PointsCentreLogic::explainCalendar(double x, double y)
{
    showOverlayOnce("points/CalendarHint.qml", std::make_shared<PageLogic>(), QPointF(x - 78, y + 20));
}

void PointsCentreLogic::offerComments()
{
    if (app().config.isQwyMulti())
        return;
    report(5, "bonus_points_home");
    spawnOnce("comments", [this] { return askForComments(); });
}

Task<> PointsCentreLogic::askForComments()
{
    constexpr int secondTab = 1;
    DialogText text;
    text.title = "游戏点评";
    text.message =
        "任务：优质点评有奖\n奖励：500积分/日\n"
        "选择一款游戏发布点评：围绕游戏画面、玩法、操作、氪金等方面点评游戏，评为优质点评随机获得30-100积分奖励。"
        "每日最多发布5篇，最高可获得500积分\n"
        "步骤①：点击下方【去评论】，选择喜欢的游戏，开始游戏并体验60分钟\n"
        "步骤②：退出游戏返回游戏详情，点击【评价】-【轻点发布我的评价】";
    text.mainText = "去评论";
    text.secondText = "取消";
    DialogPicture picture;
    picture.name = "invite/game_comment_on_top_bg";
    picture.closesOutside = true;
    const Choice choice = co_await showPictureDialog(text, picture);
    if (choice != Choice::Main)
        co_return;
    router().backToMain();
    const auto& group = userState().loggerConfig;
    const bool showsGroup = app().config.isCommon() && (!group || group->displayFlag.value_or(true));
    if (!showsGroup || userState().isVersionHallShown())
        app().events.post(SwitchTabEvent{secondTab});
}

} // namespace portal

#include "points_centre_logic.moc"
