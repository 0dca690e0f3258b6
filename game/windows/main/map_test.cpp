// Places on maps: where a tile is seen, which tile was tapped, and who is dead.
#include "game/base/timer_manager.h"
#include "game/data/creature_tables.h"
#include "game/data/map_tables.h"
#include "game/gui/testing/window_test.h"
#include "game/windows/main/map_places.h"
#include "game/windows/main/map_view.h"

#include <gtest/gtest.h>

namespace {

TEST(MapPlaces, TheNearestIconOfAMonsterIsMeant)
{
    MonsterDB turtle;
    turtle.Id = 77;
    turtle.KeyName = "test_turtle";
    MonsterDBMgr::Instance().Add(77, turtle);
    TimerManager::Instance().g_curTime = 1000;
    const auto icon = [](uint32_t x, uint32_t y, const char* monster) {
        MapiconDB row;
        row.MapX = x;
        row.MapY = y;
        row.MonsterName = monster;
        return row;
    };
    const MapiconDB icons[] = {icon(10, 10, "test_turtle"), icon(90, 90, "test_turtle"), icon(80, 80, "fox")};
    const auto alive = [&](std::string_view json) {
        MapPlaces places;
        for (const MapiconDB& one : icons)
            places.bosses.push_back({&one});
        places.ReadBossList(json);
        std::string result;
        for (const MapPlaces::Boss& boss : places.bosses)
            result += boss.isAlive ? "+" : std::to_string((boss.ReliveTime - 1000) / 1000);
        return result;
    };
    EXPECT_EQ(alive(R"({"bosslist":[{"id":77,"x":80,"y":80,"t":30}]})"), "+30+");
    EXPECT_EQ(alive(R"({"bosslist":[{"id":77,"x":80,"y":80,"t":30},{"id":77,"x":85,"y":85,"t":9}]})"), "930+")
        << "each is taken once";
    for (const char* nothing :
         {"", "[]", "{}", R"({"bosslist":3})", R"({"bosslist":[7,{"id":"a"},{"id":77,"x":-1,"y":1,"t":5}]})",
          R"({"bosslist":[{"id":5,"x":1,"y":1,"t":5},{"id":77,"x":1,"y":1,"t":0}]})"})
        EXPECT_EQ(alive(nothing), "+++") << nothing;
    MonsterDBMgr::Instance().Remove(77);
}

using MapViews = WindowTest;

TEST_F(MapViews, ATapFindsTheTileThatIsSeenThere)
{
    Pass();
    MapView view;
    EXPECT_FALSE(view.TileAt({5, 5})) << "no map yet";
    view.Create(*Desktop()->transform);
    view.ShowMap(0, 120, 100, 0.5f); // the tiles lie in the middle half
    view.Place({-100, 40}, {600, 500});
    for (const ServerTile tile : {ServerTile{0, 0}, ServerTile{60, 50}, ServerTile{119, 99}}) {
        const RDPoint pixel = view.Corner() + view.PixelOf(tile);
        EXPECT_EQ(view.TileAt(pixel + RDPoint{1, 1}), tile) << tile.x;
    }
    EXPECT_FALSE(view.TileAt({-100 + 149, 40 + 200}));
    EXPECT_FALSE(view.TileAt({-100 + 451, 40 + 200}));
}

} // namespace
