// A map as a person writes it: one thing a line, in tiles counted from the map's upper left corner.
//
//     size 120 100
//     scene 0000000101
//     ground grass
//     water 0 80 120 12          # x y width height; blocks walking, magic flies over it
//     bridge 58 78 4 16          # wood that may be walked on
//     road 60 30 3 50
//     house 20 30 9 7 2          # a front door towards: 0 up, 2 right, 4 down, 6 left
//     gate 110 47 2 7            # one walks through; walls written below it stand under its ends
//     wall 110 0 2 48
//     trees 24 2 2 30 20 7       # how many, somewhere in there; the last number decides where
//     lamp 57 77
//     sound river 60 84 20
#pragma once

#include "game/scene/map_data.h"

#include <string>
#include <string_view>
#include <vector>

namespace sample {

struct MapThing {
    enum Kind { Water, Bridge, Road, House, Wall, Tree, Lamp, Reeds, Stone, Gate } kind;
    int x, y, width, height;
    int turn = 0; // an eDirection8
};

struct MapSource {
    int width = 0, height = 0;
    std::string scene;
    eTileMaterial ground = eTileMaterial::Grass;
    std::vector<MapThing> things;
    std::vector<MapSoundObj> sounds;

    // Throws std::runtime_error that names the line.
    static MapSource Read(const std::string& path);
    // The map's two files, without its scenery.
    MapData Build() const;
};

} // namespace sample
