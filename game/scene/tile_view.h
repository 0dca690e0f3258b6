// Shows the tiles around the player: what blocks, who stands where, navigation points, and the way he goes. For those
// who work on the game. Main thread only.
#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/game_object.h"
#include "engine/ui/text.h"
#include "engine/world/model_mesh.h"

#include "game/scene/tile.h"

#include <array>
#include <memory>

class Map;

class TileView : public engine::Behaviour {
public:
    explicit TileView(const Map& map) : m_Map(map) {}

    // On, and off again.
    static void Switch(const Map& map);

    void OnWake() override;
    void OnLateFrame() override;

private:
    void Rebuild(Tile player, float height);

    const Map& m_Map;
    Tile m_OldTile = Tile::invalid;
    double m_Built = 0;
    std::array<engine::ui::Text*, 3> m_Lines{};
};
