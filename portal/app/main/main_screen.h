// The main screen: a bar of tabs, each with a page of its own and those opened above it. Which tabs there are depends
// on the package and on what the backend switches on.
#pragma once

#include "portal/app/core/router.h"

namespace portal {

// One tab as it may show.
struct MainTab {
    MainTabKind kind;
    const char* icon;  // in assets/images/navigation
    const char* title; // for pages that don't stand yet
    const char* page;
    std::shared_ptr<PageLogic> (*make)(const Arguments& arguments);
};

// Those of this package, in their order.
std::vector<const MainTab*> visibleMainTabs();
// Where the main screen begins. `wish` is what the backend asks for.
int initialMainTab(int wish);

std::span<const Route> mainRoutes();

} // namespace portal
