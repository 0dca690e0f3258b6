/*
 * Loads the hall's versions page by page in the chosen order, and starts over when the login state
 * or the theme changes.
 */
#include "portal/games/game_lists.h"

#include "portal/app/core/app_context.h"

#include <QRandomGenerator>

namespace portal {

void VersionHallLogic::onInit()
{
    on<LoginStateChangeEvent>([this](const LoginStateChangeEvent&) { refresh(); });
    on<ThemeChangedEvent>([this](const ThemeChangedEvent&) { refresh(); });
}

Task<List<GameVersionItem>> VersionHallLogic::loadPage(int page)
{
    const Num package = Num(app().config.packageType);
    // sortOption counts from 0, the request from 1: option 2 is sent as sortType 3.
    const int sortType = sortOption + 1;
    auto reply = co_await api(ep::hallList, package, page, sortType);
    // Picked before the rows are moved out; an empty first page keeps the old hint.
    if (page == 1 && !reply.entity.empty())
        searchHint =
            reply.entity[QRandomGenerator::global()->bounded(quint32(reply.entity.size()))].versionName.value_or("");
    co_return std::move(reply.entity);
}

} // namespace portal
