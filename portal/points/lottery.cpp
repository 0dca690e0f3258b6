#include "portal/points/lottery.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/router.h"
#include "portal/app/views/dialogs.h"
#include "portal/login/user_state.h"
#include "portal/points/records.h"

#include <QCryptographicHash>

namespace portal {
namespace {

// A share of the screen's height in percent, with two digits at most and one at least.
QString percent(double pixels, double screenHeight)
{
    QString text = QString::number(pixels / screenHeight * 100, 'f', 2);
    if (text.endsWith('0'))
        text.chop(1);
    return text;
}

QString lotteryBase()
{
    QString base = app().config.apiBasePath.value_or("");
    if (base.contains("9090"))
        return base.remove(":9090");
    const qsizetype host = base.indexOf("://");
    const qsizetype path = base.indexOf('/', host < 0 ? 0 : host + 3);
    if (!base.contains("vozarud") && !base.contains("api"))
        return base;
    const QString before = path < 0 ? base : base.left(path); // a host may be called so too
    return before + (path < 0 ? QString() : base.mid(path).remove("/api")) + "/qvxIntegral/index.html";
}

} // namespace

QString DailyLotteryLogic::address(double screenHeight) const
{
    const auto& user = userState().user;
    const QString base = lotteryBase();
    qInfo("lottery url: %s", qUtf8Printable(base));
    const QString time = QString::number(app().clock.now().toMSecsSinceEpoch());
    const QString account = QString::number(user ? user->platformUsrId.value_or(0) : 0);
    const QString text = app().settings.text("couponKey") + time + account;
    const QString sign = QCryptographicHash::hash(text.toUtf8(), QCryptographicHash::Md5).toHex();
    return base + "?height=" + percent(91, screenHeight) + "&padding=" + percent(53, screenHeight) +
           "&usersSign=" + sign + "&platformUsrId=" + account + "&unixTime=" + time +
           "&userID=" + QString::number(user ? user->userId.value_or(0) : 0);
}

bool DailyLotteryLogic::follows(const QString& link)
{
    if (!link.startsWith("rjbk"))
        return true;
    close();
    return false;
}

void DailyLotteryLogic::hear(const QString& message)
{
    if (message == "back")
        close();
    else if (message == "prize")
        router().show("points/RecordsPage.qml", std::make_shared<RecordListLogic>(RecordListLogic::Prizes));
    else if (message == "integral")
        spawnOnce("points", [this] { return tellMissingPoints(); });
}

void DailyLotteryLogic::fail()
{
    showToast("加载失败，请检查网络是否正常~");
    close();
}

Task<> DailyLotteryLogic::tellMissingPoints()
{
    DialogText text;
    text.title = "任务不足提示";
    text.message = "快去做任务赚积分吧";
    text.mainText = "我知道了";
    text.secondText = "去做任务";
    const Choice choice = co_await showAppDialog(text);
    if (choice == Choice::Second)
        replaceWith("/bonus_points_page");
}

} // namespace portal
