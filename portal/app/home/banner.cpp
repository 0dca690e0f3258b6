#include "portal/app/home/banner.h"

#include "portal/api/endpoints/servers.h"
#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/router.h"
#include "portal/app/home/remote_config.h"
#include "portal/app/home/web_page.h"
#include "portal/app/theme/theme_util.h"
#include "portal/login/account_risk.h"
#include "portal/login/real_name_prompt.h"
#include "portal/login/user_state.h"

#include <QDesktopServices>

namespace portal {
namespace {

// What a banner leads to.
enum Target { Outside = 2, Nothing, NewcomerCard, CloudPurchase, TradingShop, PointsMall, VersionHall };

List<LinkModule> banners()
{
    const auto& modules = userState().linkModules;
    return modules && userState().isAdvertSpaceShown() ? modules->bannerList.value_or(List<LinkModule>())
                                                       : List<LinkModule>();
}

void comingSoon()
{
    showToast("敬请期待", true);
}

Task<> showTradingShop()
{
    const auto code = co_await api(ep::getTradeBankCode);
    const bool is2D = userState().isGroup2DGame();
    const QString base = is2D ? remoteConfig().rjBkH5Url : remoteConfig().jvqBkH5Url;
    QString address = base + "?accessCode=" + code.entity + "&themeId=" + (theme().isDarkMode() ? "1" : "2") +
                      "&platform=1&packageType=" + QString::number(int(app().config.packageType));
    if (app().config.isCommon())
        address += "&operatorId=-1";
    qInfo("h5url--->%s", qUtf8Printable(base)); // the code opens the user's shop
    const bool belowStatusBar = false;
    co_await showWebPage(address, belowStatusBar);
    co_await ReportService::sendReport(21, 1, "my_treasure_house");
}

} // namespace

Task<> openTradingShop()
{
    const bool isLoggedIn = co_await ensureLogin();
    if (!isLoggedIn)
        co_return;
    if (needsRealNameAuth()) {
        const auto prove = [] { router().open("/real_name_auth_screen"); };
        co_await showRealNameAuthDialogIfNeeded(prove);
        co_return;
    }
    bool again = false; // the session ended meanwhile
    try {
        co_await showTradingShop();
    } catch (const std::exception& error) {
        again = !userState().isLoggedIn();
        if (!again)
            showErrorToast(error);
    }
    if (!again)
        co_return;
    const bool isBack = co_await ensureLogin();
    if (!isBack)
        co_return;
    try {
        co_await showTradingShop();
    } catch (const std::exception& error) {
        showErrorToast(error);
    }
}

void BannerLogic::onInit()
{
    QObject::connect(&userState(), &UserState::linksChanged, this, &BannerLogic::changed);
}

QStringList BannerLogic::pictures() const
{
    QStringList list;
    for (const LinkModule& banner : banners())
        list += banner.moduleHrefPicture.value_or("");
    return list;
}

int BannerLogic::interval() const
{
    const auto& modules = userState().linkModules;
    const Num seconds = modules ? modules->seconds.value_or(0) : 0;
    return seconds > 0 ? int(seconds) * 1000 : 3000;
}

void BannerLogic::choose(int index)
{
    const List<LinkModule> all = banners();
    if (index < 0 || size_t(index) >= all.size())
        return;
    if (!userState().isLoggedIn()) {
        open("/login_screen");
        return;
    }
    const LinkModule& banner = all[size_t(index)];
    const QString id = banner.moduleHrefId ? QString::number(*banner.moduleHrefId) : QString();
    spawn([id] { return ReportService::sendReport(22, 1, id); });
    switch (banner.hrefSubId.value_or(0)) {
    case Outside:
        QDesktopServices::openUrl(QUrl(banner.htmlUrl.value_or("")));
        break;
    case Nothing:
        break;
    case NewcomerCard:
        open("/cloud_game_newcomer_experience_screen");
        break;
    case CloudPurchase:
        open("/cloud_device_purchase_screen", {{"pageType", 0}});
        break;
    case TradingShop:
        if (userState().isTradingBankShown())
            spawnOnce("shop", [] { return openTradingShop(); });
        else
            comingSoon();
        break;
    case PointsMall:
        open("/integral_mall_screen");
        break;
    case VersionHall:
        if (userState().isVersionHallShown())
            app().events.post(SwitchTabEvent{1});
        else
            comingSoon();
        break;
    default:
        comingSoon();
    }
}

} // namespace portal
