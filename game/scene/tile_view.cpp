/*
 * Draws the map's grid around the player as coloured lines, with blocked tiles, seats, guild
 * points and the player's path, and writes coordinates and the version on the screen. Switch
 * creates the object or destroys it when it is already there. OnWake prepares the renderer and the
 * text lines, which OnLateFrame then relies on. That one refreshes the texts every time it has a
 * player, a scene and map data, and has Rebuild make a new mesh less often.
 */
#include "game/scene/tile_view.h"

#include "game/scene/game_scene_manager.h"
#include "game/scene/map.h"
#include "game/scene/scene_player.h"
#include "game/util/files/framework_config.h"

#include "engine/core/clock.h"
#include "engine/core/world.h"
#include "engine/ui/canvas.h"
#include "engine/world/model_renderer.h"

#include <fmt/format.h>
#include <glm/geometric.hpp>

using engine::GameObject;
using glm::vec2;
using glm::vec4;

namespace {

// Odd, so that the player's tile is in the middle with 24 on each side.
constexpr int32_t kShown = 49; // tiles on each axis
constexpr float kLift = 0.1f, kWidth = 0.035f;
// Also the key by which Switch finds the shown object again.
constexpr const char* kName = "TileView";

// Lines as flat ribbons.
struct Lines {
    std::vector<engine::ModelVertex> vertices;
    std::vector<uint32_t> indices;
    float height;

    void Add(vec2 from, vec2 to, const vec4& colour)
    {
        // The ends must differ, since a way of length 0 can't be normalized. `side` is half the
        // width across the way, so the ribbon lies evenly about its line.
        const vec2 way = glm::normalize(to - from), side = vec2(-way.y, way.x) * kWidth / 2.f;
        const uint32_t first = uint32_t(vertices.size());
        for (const vec2 at : {from - side, from + side, to + side, to - side}) {
            engine::ModelVertex& vertex = vertices.emplace_back();
            vertex.position = {at.x, height, at.y};
            vertex.colour = engine::ToPixel(colour);
        }
        // Two triangles over the four corners just added, counted from `first` because all ribbons
        // share one list.
        indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
    void Cross(vec2 corner, float size, const vec4& colour)
    {
        Add(corner, corner + vec2(size), colour);
        Add(corner + vec2(size, 0), corner + vec2(0, size), colour);
    }
};

} // namespace

void TileView::Switch(const Map& map)
{
    if (GameObject* shown = engine::World::The().Find(kName))
        return shown->Destroy();
    GameObject* object = GameObject::Create(kName);
    // Without this a change of scene would end the view.
    object->KeepAcrossScenes();
    object->Add<TileView>(map);
}

void TileView::OnWake()
{
    engine::ModelRenderer* lines = Owner().Add<engine::ModelRenderer>();
    lines->SetMaterials({engine::Material::Create("Game/Grid")});
    engine::ui::Box& screen = engine::ui::Create("Texts");
    screen.Owner().SetParent(&Owner());
    screen.Owner().Add<engine::ui::Canvas>();
    for (size_t i = 0; i < m_Lines.size(); ++i) {
        engine::ui::Box& line = engine::ui::Create("Line", &screen);
        line.SetPosition({5, -25 - 20 * float(i)});
        line.SetSize({500, 24});
        m_Lines[i] = line.Owner().Add<engine::ui::Text>();
        m_Lines[i]->SetFontSize(20);
        m_Lines[i]->SetColour({1, 0, 0, 1});
        // The texts mustn't catch clicks meant for what is below them.
        m_Lines[i]->isPointerTarget = false;
        line.Owner().Add<engine::ui::Outline>();
    }
}

void TileView::OnLateFrame()
{
    const ScenePlayer* player = ScenePlayer::Self();
    GameSceneManager* scene = Managers::Scene();
    // Leaves the last picture and texts as they are until everything is there again.
    if (!player || !scene || !m_Map.Data())
        return;
    const Tile tile = player->SceneTile();
    const double now = engine::Clock::Now();
    // A new tile moves the window at once. The half second catches what changes while the player
    // stands still, such as dynamic tiles.
    if (tile != m_OldTile || now - m_Built > 0.5) {
        m_OldTile = tile;
        m_Built = now;
        Rebuild(tile, player->ScenePosition().y + kLift);
    }
    const ServerTile own = m_Map.ToServer(tile), pointed = m_Map.ToServer(scene->MouseOnTile());
    m_Lines[0]->SetString(fmt::format("位置: {} {}", own.x, own.y));
    m_Lines[1]->SetString(fmt::format("鼠标位置: {} {}", pointed.x, pointed.y));
    m_Lines[2]->SetString(
        fmt::format("客户端版本: {}", FrameworkConfig::GetBaseParameter(BaseParameterType::BundleVersion)));
}

void TileView::Rebuild(Tile player, float height)
{
    constexpr vec4 kLine(1, 1, 1, 0.3f), kRed(1, 0, 0, 1), kYellow(1, 1, 0, 1), kMagenta(1, 0, 1, 0.8f),
        kCyan(0, 1, 1, 0.8f), kOrange(1, 0.5f, 0, 0.8f), kGuild(1, 0.92f, 0.016f, 1);
    const MapLogicData& grid = m_Map.Data()->m_LogicData;
    const float size = m_Map.Data()->m_TileSize;
    Lines lines{{}, {}, height};
    const Tile from = player - Tile{kShown / 2, kShown / 2};
    // Clipped to the map: a player at x = 10 starts at -14 and sees 0 to 34.
    for (int32_t z = std::max(0, from.z); z < std::min(from.z + kShown, grid.TileZ()); ++z)
        for (int32_t x = std::max(0, from.x); x < std::min(from.x + kShown, grid.TileX()); ++x) {
            const vec2 corner = vec2(x, z) * size;
            // Takes corners as fractions of the tile, so (0.5, 0.5) is its centre.
            const auto mark = [&](vec2 a, vec2 b, const vec4& colour) {
                lines.Add(corner + a * size, corner + b * size, colour);
            };
            // Two edges are enough, as the neighbours draw the other two.
            mark({0, 0}, {1, 0}, kLine);
            mark({0, 0}, {0, 1}, kLine);
            if (m_Map.DynamicTileData.IsForbid({x, z}))
                lines.Cross(corner, size, kRed);
            // The small crosses for Forbid and MagicForid lie in different quarters of the tile,
            // so both stay readable together, also under the large cross of a dynamic block.
            if (grid.IsTileType(x, z, eTilePropType::Forbid)) {
                mark({0, 1}, {0.5f, 0.5f}, kRed);
                mark({0.5f, 1}, {0, 0.5f}, kRed);
            }
            if (grid.IsTileType(x, z, eTilePropType::MagicForid)) {
                mark({0.5f, 1}, {1, 0.5f}, kYellow);
                mark({0.5f, 0.5f}, {1, 1}, kYellow);
            }
            if (grid.IsTileType(x, z, eTilePropType::DickPro))
                mark({0.25f, 0.25f}, {0.75f, 0.25f}, kOrange);
            // Sitting and leaning are drawn alike but for the colour. All gives a cross; from
            // Direction on, the difference is the number of an eDirection8, and a line runs from
            // the centre to that edge or corner. Other values draw nothing.
            for (const auto& [way, colour] :
                 {std::pair{grid.GetSitDir(x, z), kMagenta}, {grid.GetLeanOnDir(x, z), kCyan}})
                if (way == eSitDir::All)
                    lines.Cross(corner, size, colour);
                else if (way >= eSitDir::Direction)
                    mark({0.5f, 0.5f}, Direction8::GetPointByDirection(eDirection8(way - eSitDir::Direction)), colour);
        }
    for (const std::optional<GuildPoint>& point : m_Map.Data()->m_GuildData.m_GuildPoints)
        if (point && point->m_Tile.Distance(player) <= kShown / 2)
            lines.Cross(vec2(point->m_Tile.x, point->m_Tile.z) * size, size, kGuild);
    // OnLateFrame has made sure that there is a player.
    const std::vector<Tile> path = ScenePlayer::Self()->ScenePath();
    // Joins tile centres. Repeated tiles are skipped, as Add can't take a line without length; a
    // path of one tile draws nothing.
    for (size_t i = 1; i < path.size(); ++i)
        if (path[i] != path[i - 1])
            lines.Add((vec2(path[i - 1].x, path[i - 1].z) + 0.5f) * size, (vec2(path[i].x, path[i].z) + 0.5f) * size,
                      {0, 1, 1, 1});
    // The whole mesh is replaced, and the lists are moved into it, so `lines` is spent after this.
    Owner().Get<engine::ModelRenderer>()->SetMesh(
        std::make_shared<engine::ModelMesh>(std::move(lines.vertices), std::move(lines.indices)));
}
