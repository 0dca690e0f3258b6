#include "game/states/package_replacement.h"
#include "game/states/preload.h"

#include "game/index/resource_index.h"

#include <gtest/gtest.h>

namespace {

TEST(Preloads, NameAssetsByTheirIds)
{
    const struct {
        const char *id, *asset;
    } cases[] = {
        {"Shadow_01", "Shadow.prefab"},     {"8001", "08001.prefab"},
        {"200010000", "0200010000.prefab"}, {"08100_b", "08100_b.prefab"},
        {"0000000101", "0000000101.scene"}, {"1900300000", "19003.spriteatlas"},
        {"2100000000", "2100000000"},       {"123", ""},
    };
    for (const auto& [id, asset] : cases)
        EXPECT_EQ(Preload::GetAssetName(id), asset) << id;
}

TEST(Preloads, KnowWhereMapsAreEntered)
{
    const struct {
        const char *id, *name;
        Tile tile;
    } cases[] = {
        {"reed_town.map(12,34)", "reed_town", {12, 34}},
        {"reed_town.map", "reed_town", Tile::invalid},
        {"reed_town.map(12)", "reed_town", Tile::invalid},
        {"reed_town.map(a,3)", "reed_town", Tile::invalid},
    };
    for (const auto& [id, name, tile] : cases) {
        const Preload::MapEntry entry(id);
        EXPECT_EQ(entry.name, name) << id;
        EXPECT_EQ(entry.jumpPoint, tile) << id;
    }
}

} // namespace
