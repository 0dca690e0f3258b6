#include "game/windows/main/little_map.h"

#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/framework/managers.h"
#include "game/gui/color_utility.h"
#include "game/gui/hud.h"
#include "game/player/player_controls.h"
#include "game/player/player_self.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/map_regions.h"
#include "game/session/game_status.h"
#include "game/windows/main/game_main_bar.h"
#include "game/windows/main/game_wnd_lib_api.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

HUD_PART(LittleMap);

namespace {

constexpr int64_t Background = 2099900000, Self = 1859900011;
constexpr int Reach = 20, MostDots = 50; // tiles to each side, and dots of each kind

constexpr const char* Unfolded[] = {"LittleMapBack", "MapImage", "ScaleLarge", "ScaleSmall", "BigMap",
                                    "Achieve",       "Vip",      "Campaign",   "Help",       "Rank",
                                    "Aid",           "NetworkStatus", "PlayerPos", "ZoneInfo"};

const Map& TheMap()
{
    return Managers::Scene()->Map;
}

} // namespace

LittleMap::LittleMap(const std::string& ID, RDWndBase* parent) : HudWindow(ID, parent)
{
    Build("LittleMap");
    constexpr std::pair<const char*, const char*> Commands[] = {
        {"Vip", "OnVIPWindow"},          {"Rank", "OnRankWindow"},       {"Campaign", "OnCampaignWindow"},
        {"Aid", "OnGameSettingWindow"},  {"Achieve", "OnAchieveWindow"},
    };
    for (const auto& [button, command] : Commands)
        OnTap(button, [command] { GameWndLibAPI::Run(command); });
    OnTap("BigMap", [] {
        if (!GameStatus::Instance().m_ForbidShowBigMap)
            GameWndLibAPI::Run("OnBigMapWindow");
    });
    OnTap("ShowLittleMap", [this] {
        m_LittleMapShow = !m_LittleMapShow;
        Fold();
    });
    for (const char* name : {"MapName", "PlayerPos", "ZoneInfo"})
        MakeLabel(name);
    if (auto* map = Find<RDWndImage>("MapImage")) {
        map->SetCheckTexturePoint(0);
        map->SetOnLButtonClick([this](EventDataD& data) { Walk(data.pos); });
    }
    Fold();
}

void LittleMap::SetHighlightImageID(int64_t id, int x, int y)
{
    m_HighlightImageID = id;
    m_highlightAt = {x, y};
}

void LittleMap::Fold()
{
    constexpr int64_t ToFold = 1900500068, ToUnfold = 1900500064;
    for (const char* name : Unfolded)
        Show(name, m_LittleMapShow);
    if (RDWndBase* button = Find("ShowLittleMap"))
        button->SetImageID(m_LittleMapShow ? ToFold : ToUnfold);
    m_PlayerOldTile = Tile::invalid;
}

// ---- Texts

void LittleMap::UpDatedataM()
{
    ShowNetwork();
    if (m_UpdataCount++ % 10 == 0 && !TheMap().IsLoading())
        ShowPlace();
    RDWndBase::UpDatedataM();
}

void LittleMap::ShowNetwork()
{
    constexpr struct {
        int from, text;
        int64_t picture;
    } Levels[] = {{482, 2, 1900500080}, {302, 3, 1900500084}, {0, 4, 1900500081}};
    const uint32_t now = TimerManager::Instance().g_curTime;
    auto* status = Find<RDWndImage>("NetworkStatus");
    if (!status || now - m_pingTick <= 1000)
        return;
    m_pingTick = now;
    const PlayerSelf* self = PlayerSelf::Get();
    const int delay = self ? self->GetMoveNetDelayTick() : 0; // there and back
    for (const auto& level : Levels)
        if (delay >= level.from) {
            status->SetImageID(level.picture);
            status->SetHint(fmt::format("{}{} ms", LanguageTextOf(MultiLanguageManager::LITTLEMAP + level.text),
                                        delay / 2));
            break;
        }
}

void LittleMap::ShowPlace()
{
    constexpr int Normal = MultiLanguageManager::U8TEXT + 120;
    const Player* self = PlayerSelf::Get();
    const Tile tile = self ? self->Tile : Tile::zero;
    const std::string& name = GameMainBar::MapName();
    if (tile == m_PlayerOldTile && name == m_shownName)
        return;
    m_PlayerOldTile = tile;
    m_shownName = name;
    const ServerTile place = self ? TheMap().ToServer(tile) : ServerTile{};
    Write("MapName", m_LittleMapShow ? name : fmt::format("{}({} {})", name, place.x, place.y));
    Write("PlayerPos", fmt::format("{},{}", place.x, place.y));
    const MapRegions& regions = TheMap().Regions();
    const int zone = regions.InAthleticsZone(place.x, place.y) ? 2 : regions.InSafeZone(place.x, place.y) ? 1 : 0;
    Write("ZoneInfo", LanguageTextOf(Normal + zone));
}

// ---- The view

RDWndBase* LittleMap::Host() const
{
    RDWndBase* view = Find("MapImageView");
    return view ? view : Find("MapImage");
}

bool LittleMap::BuildView()
{
    if (m_clip)
        return true;
    const RDWndBase* host = Host();
    if (!host || !host->ComponentTransform)
        return false;
    m_clip.Create("MapImageView", *host->ComponentTransform);
    m_shape = m_clip.Box().Owner().Add<engine::ui::ShapeMask>();
    m_shape->SetShowsGraphic(false);
    m_back.Create("MapView", m_clip.Box());
    m_map.Create("MapImage", m_clip.Box());
    engine::ui::Box& layer = engine::ui::Create("MapLayer", &m_clip.Box());
    m_dots = layer.Owner().Add<MapLayer>();
    m_dots->isPointerTarget = false;
    m_self.Create("SelfDot", m_clip.Box());
    m_highlight.Create("MapHightlight", *host->ComponentTransform);
    return true;
}

void LittleMap::DrawPostM()
{
    const Player* self = PlayerSelf::Get();
    if (self && m_LittleMapShow && !TheMap().IsLoading() && BuildView()) {
        const RDSize view = Host()->GetSizeM();
        m_clip.Show(m_Texture, m_MaskImageID);
        m_clip.Image().SetEnabled(true); // without a picture the view is a rectangle
        m_clip.Box().SetSize({view.cx, view.cy});
        if (m_highlight.Show(m_Texture, m_HighlightImageID)) {
            m_highlight.Box().SetSize({view.cx, view.cy});
            m_highlight.Place(float(m_highlightAt.x), float(m_highlightAt.y));
        }
        const bool isThere = ReadPicture();
        m_clip.Box().Owner().SetActive(isThere);
        if (isThere) {
            MoveView(TheMap().ToServer(self->Tile));
            MarkRoles();
        }
    }
    RDWndBase::DrawPostM();
}

bool LittleMap::ReadPicture()
{
    const MapData* data = TheMap().Data();
    m_map.Show(m_Texture, GameStatus::Instance().m_LittleMapID);
    if (!data || !m_map.HasSprite() || data->m_LogicData.TileX() <= 0 || data->m_LogicData.TileZ() <= 0)
        return false;
    m_map.UseSpriteSize();
    m_picture = SizeOf(*m_map.Image().Picture());
    const glm::vec2 inner = glm::vec2(m_picture.cx, m_picture.cy) * data->m_MinimapSize;
    m_perTile = inner / glm::vec2(data->m_LogicData.TileX(), data->m_LogicData.TileZ());
    m_margin = {(m_picture.cx - int(inner.x)) / 2, (m_picture.cy - int(inner.y)) / 2};
    return true;
}

RDPoint LittleMap::PixelOf(ServerTile tile) const
{
    return m_margin + RDPoint{int(m_perTile.x * float(tile.x)), int(m_perTile.y * float(tile.y))};
}

// The player stands in the middle, unless nothing would be seen beyond the edge of the map and what lies around it.
void LittleMap::MoveView(ServerTile self)
{
    const RDSize view = Host()->GetSizeM();
    m_back.Show(m_Texture, Background);
    m_back.UseSpriteSize();
    const RDSize around = m_back.HasSprite() ? SizeOf(*m_back.Image().Picture()) : m_picture;
    const auto hold = [](int corner, int margin, int size, int seen) {
        return size <= seen ? (seen - size) / 2 + margin : std::clamp(corner, seen - size + margin, margin);
    };
    const RDPoint pixel = PixelOf(self);
    const RDPoint margin{(around.cx - m_picture.cx) / 2, (around.cy - m_picture.cy) / 2};
    m_corner = {hold(view.cx / 2 - pixel.x, margin.x, around.cx, view.cx),
                hold(view.cy / 2 - pixel.y, margin.y, around.cy, view.cy)};
    m_back.Place(float(m_corner.x - margin.x), float(m_corner.y - margin.y));
    m_map.Place(float(m_corner.x), float(m_corner.y));
    m_dots->Box().SetPosition({m_corner.x, -m_corner.y});
    m_self.Show(m_Texture, Self);
    m_self.UseSpriteSize();
    const glm::vec2 size = m_self.Box().Size();
    m_self.Place(float(m_corner.x + pixel.x) - size.x / 2, float(m_corner.y + pixel.y) - size.y / 2);
}

void LittleMap::AddDot(const Role& role, const RDColor& colour, int& count)
{
    const Player& self = *PlayerSelf::Get();
    const Tile way = role.Tile - self.Tile;
    if (count >= MostDots || std::abs(way.x) > Reach || std::abs(way.z) > Reach)
        return;
    ++count;
    const RDPoint at = PixelOf(TheMap().ToServer(role.Tile));
    m_next.push_back({colour, {at.x - 1, at.y - 1, at.x + 2, at.y + 2}});
}

void LittleMap::MarkRoles()
{
    static const RDColor Friendly(121, 255, 53, 255);
    const RoleManager& roles = *Managers::Role();
    int monsters = 0, players = 0, people = 0;
    m_next.clear();
    for (const Monster* monster : roles.GetAllMonsters())
        if (monster->IsAlive())
            AddDot(*monster, monster->HasMaster() ? ColorUtility::COLOR_YELLOW : ColorUtility::COLOR_RED, monsters);
    for (const Player* player : roles.GetNearbyPlayers())
        if (player != PlayerSelf::Get())
            AddDot(*player, ColorUtility::COLOR_YELLOW, players);
    if (m_ShowNpc)
        for (const Npc* npc : roles.GetNpcList())
            AddDot(*npc, Friendly, people);

    const auto isSame = [](const MapDot& a, const MapDot& b) { return a.rect == b.rect && a.color == b.color; };
    if (std::ranges::equal(m_next, m_drawn, isSame))
        return;
    m_dots->Clear();
    for (size_t i = 0; i < m_next.size(); ++i)
        m_dots->Add(m_next[i], int(i));
    std::swap(m_drawn, m_next);
}

void LittleMap::Walk(RDPoint tapped)
{
    PlayerSelf* self = PlayerSelf::Get();
    if (!self || m_perTile.x <= 0 || m_perTile.y <= 0)
        return;
    const RDPoint pixel = tapped - m_corner - m_margin;
    const ServerTile target{int(std::floor(float(pixel.x) / m_perTile.x)), int(std::floor(float(pixel.y) / m_perTile.y))};
    if (PlayerControls::IsAutoAttac && PlayerControls::IsAutoAttac())
        PlayerControls::SetAutoAttac(false);
    if (PlayerControls::ResetAutoQuestState)
        PlayerControls::ResetAutoQuestState();
    self->PushMoveCommand(TheMap().ToClient(target));
}
