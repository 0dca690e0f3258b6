// What the tables say of one map, as the big map shows it: where its ways lead, who stands there, which places have a
// name, and where great monsters live.
#pragma once

#include "game/scene/tile.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct MapiconDB;
struct NpcDB;

struct MapPlaces {
    static constexpr std::string_view kWaySuffix = "跳转点";

    MapPlaces() = default;
    explicit MapPlaces(std::string_view map);

    struct Way {
        std::string to; // the map's name as players read it
        ServerTile tile;
    };
    struct Person {
        const NpcDB* npc;
        ServerTile tile;
    };
    struct Boss {
        const MapiconDB* icon;
        bool isAlive = true;
        uint32_t ReliveTime = 0; // game clock
        bool isAwaited = false;  // until then
    };
    std::vector<Way> ways;      // one to each map, in the order of their names
    std::vector<Person> people; // in the order of what they are
    std::vector<const MapiconDB*> names;
    std::vector<Boss> bosses;

    static const std::string& TitleOf(const NpcDB& npc);
    // As lists show them; the ways come first.
    std::vector<std::string> Lines(bool withPeople = true) const;
    // The server's list of those who are dead, as JSON: {"bosslist": [{"id", "x", "y", "t": seconds}]}. The nearest
    // icon of that monster is meant.
    void ReadBossList(std::string_view json);
};
