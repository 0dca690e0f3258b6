#include "portal/app/home/trading_shop.h"

#include "portal/api/endpoints/servers.h"
#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/router.h"
#include "portal/app/home/remote_config.h"
#include "portal/app/home/web_page.h"
#include "portal/app/theme/theme_util.h"
#include "portal/login/account_risk.h"
#include "portal/login/real_name_prompt.h"
#include "portal/login/user_state.h"

namespace portal {
namespace {

Task<> showShop(ShopVisit shop)
{
    const auto stays = router().stay();
    const auto code = co_await api(ep::getTradeBankCode);
    if (!stays())
        co_return;
    const bool is3D = shop.is3D.value_or(!userState().isGroup2DGame());
    const QString base = is3D ? remoteConfig().jvqBkH5Url : remoteConfig().rjBkH5Url;
    QString address = base + "?accessCode=" + code.entity + "&themeId=" + (theme().isDarkMode() ? "1" : "2") +
                      "&platform=1&packageType=" + QString::number(int(app().config.packageType));
    if (app().config.isCommon())
        address += "&operatorId=" + QString::number(shop.operatorId);
    qInfo("h5url--->%s", qUtf8Printable(base)); // the code opens the user's shop
    const bool belowStatusBar = false;
    co_await showWebPage(address, belowStatusBar);
    if (!shop.visitedPage.isEmpty())
        co_await ReportService::sendReport(21, shop.visitKind, shop.visitedPage);
}

// False when the session ended meanwhile. Other failures are told.
Task<bool> tryToShow(ShopVisit shop)
{
    try {
        co_await showShop(shop);
    } catch (const std::exception& error) {
        if (!userState().isLoggedIn())
            co_return false;
        showErrorToast(error);
    }
    co_return true;
}

} // namespace

Task<> openTradingShop(ShopVisit shop)
{
    const bool wasLoggedIn = userState().isLoggedIn();
    const bool isLoggedIn = co_await ensureLogin();
    if (!isLoggedIn)
        co_return;
    const auto stays = router().stay();
    co_await refreshRealName();
    if (!stays())
        co_return;
    if (needsRealNameAuth()) {
        if (wasLoggedIn) {
            const auto prove = [] { router().open("/real_name_auth_screen"); };
            co_await showRealNameAuthDialogIfNeeded(prove);
        }
        if (needsRealNameAuth())
            co_return;
    }
    const bool isDone = co_await tryToShow(shop);
    if (isDone)
        co_return;
    const bool isBack = co_await ensureLogin();
    if (isBack)
        co_await tryToShow(shop);
}

Task<> openTradingShop()
{
    return openTradingShop(ShopVisit());
}

} // namespace portal
