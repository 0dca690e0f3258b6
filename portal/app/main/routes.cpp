#include "portal/account/routes.h"
#include "portal/app/main/main_screen.h"
#include "portal/app/main/shell.h"
#include "portal/cloud/routes.h"
#include "portal/gallery/gallery.h"
#include "portal/games/routes.h"
#include "portal/login/routes.h"
#include "portal/points/routes.h"
#include "portal/service/routes.h"
#include "portal/social/routes.h"

namespace portal {

std::span<const Route> allRoutes()
{
    static const std::vector<Route> all = [] {
        std::vector<Route> rows;
        for (const std::span<const Route> feature :
             {mainRoutes(), loginRoutes(), accountRoutes(), gameRoutes(), cloudRoutes(), pointsRoutes(), socialRoutes(),
              serviceRoutes(), galleryRoutes()})
            rows.insert(rows.end(), feature.begin(), feature.end());
        return rows;
    }();
    return all;
}

} // namespace portal
