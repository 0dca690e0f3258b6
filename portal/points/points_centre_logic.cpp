#include "portal/points/points_centre_logic.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/not_built.h"

#include <ranges>

namespace portal {

void PointsCentreLogic::onReady()
{
    loadState([this] { return load(); });
}

Task<> PointsCentreLogic::load()
{
    co_await loadBalance();
    co_await loadSignInDetail();
    co_await loadTaskList();
    todaySigned = isTodaySigned();
    try {
        const auto reminder = co_await api(ep::queryUserSwitch);
        reminderOn = reminder.entity && reminder.entity->scoreMessageSwitch == 1;
    } catch (const std::exception&) {
        // Reported already. The switch keeps its value.
    }
    if (!todaySigned)
        spawn([this] { return signIn(); });
    emit changed();
}

Task<> PointsCentreLogic::loadBalance()
{
    const auto score = co_await api(ep::getPlayerScore);
    balance = score.entity;
}

Task<> PointsCentreLogic::loadSignInDetail()
{
    const auto detail = co_await api(ep::signInDetail);
    signInDetail = detail.entity.value_or(SignInDetail());
}

Task<> PointsCentreLogic::loadTaskList()
{
    const auto tasks = co_await api(ep::taskList);
    taskList = tasks.entity.value_or(PointsTaskList());
}

// The last entry of today decides. Without one nobody is signed in unasked.
bool PointsCentreLogic::isTodaySigned() const
{
    const QString today = app().clock.now().toString("MM-dd");
    for (const SignInDay& day : std::views::reverse(signInDetail.signInResVOList))
        if (day.signInDate == today)
            return day.signInStatus == 1;
    return true;
}

Task<> PointsCentreLogic::signIn()
{
    const auto signedIn = co_await api(ep::signIn);
    if (!signedIn.entity)
        co_return;
    balance = signedIn.entity->score;
    co_await loadSignInDetail();
    todaySigned = true;
    emit changed();
    NotBuilt("the dialog after signing in");
}

void PointsCentreLogic::toggleReminder()
{
    spawn([this] { return switchReminder(); });
}

Task<> PointsCentreLogic::switchReminder()
{
    const int next = reminderOn ? 0 : 1;
    co_await api(ep::userSwitch, next);
    reminderOn = next == 1;
    emit changed();
    showToast(reminderOn ? "您已开启签到提醒服务~" : "您已关闭签到提醒服务~");
}

void PointsCentreLogic::claimReward(qlonglong taskId)
{
    spawn([this, taskId] { return claim(taskId); });
}

Task<> PointsCentreLogic::claim(Num taskId)
{
    const auto reward = co_await api(ep::receiveScore, taskId);
    if (!reward.entity)
        co_return;
    co_await loadBalance();
    co_await loadTaskList();
    emit changed();
    showToast(QString("已成功领取%1积分~").arg(reward.entity->score));
}

} // namespace portal
