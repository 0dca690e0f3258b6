#include "portal/app/home/main_tabs.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/router.h"

namespace portal {

void scrollToFirstMatch()
{
    if (!app().showMainTab)
        return;
    const auto& tabs = app().mainTabs;
    const auto isZone = [](MainTabKind kind) {
        return kind == MainTabKind::Qwy || kind == MainTabKind::QwyVersionHall;
    };
    const auto zone = std::ranges::find_if(tabs, isZone);
    app().showMainTab(zone == tabs.end() ? 0 : int(zone - tabs.begin()));
}

void showCloudHang()
{
    router().backToMain();
    app().events.post(MainTabSwitchEvent{1, MainTabKind::PlayGames, 2});
}

} // namespace portal
