// The shop where players trade with each other: a page of the web, for users who are logged in and have told their
// name.
#pragma once

#include "portal/api/model.h"
#include "portal/app/core/task.h"

namespace portal {

struct ShopVisit {
    Num operatorId = -1;        // whose players trade there; -1 for all
    std::optional<bool> is3D{}; // the shop of which game; this package's own when nothing is said
    QString visitedPage = {};   // the visit is reported under this name...
    int visitKind = 0;          // ...and number
};
Task<> openTradingShop(ShopVisit visit);
Task<> openTradingShop();

} // namespace portal
