#include "portal/app/home/banner.h"

#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/router.h"
#include "portal/app/home/trading_shop.h"
#include "portal/app/views/web_links.h"
#include "portal/login/user_state.h"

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

} // namespace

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
        launchExternal(banner.htmlUrl.value_or(""));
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
