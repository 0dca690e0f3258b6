#include "game/windows/main/little_map.h"

#include "common/text.h"
#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/framework/managers.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/hud.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_manager.h"
#include "game/platform/web_view_box.h"
#include "game/player/player_controls.h"
#include "game/player/player_self.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/map_regions.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"
#include "game/stores/call_back_mgr.h"
#include "game/stores/campaign_data.h"
#include "game/windows/main/game_main_bar.h"
#include "game/windows/main/game_wnd_lib_api.h"

#include "engine/ui/mask.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>

HUD_PART(LittleMap);

namespace {

constexpr int64_t kOwnMark = 1859900011;
const RDColor kFriendly(121, 255, 53, 255);

// Buttons that lead elsewhere may stay: a layout marks them with this property.
constexpr const char* kStays = "stays_when_folded";

constexpr const char* kUnfolded[] = {"LittleMapBack", "MapImage",      "ScaleLarge", "ScaleSmall", "BigMap",
                                     "Achieve",       "Vip",           "Campaign",   "Help",       "Rank",
                                     "Aid",           "NetworkStatus", "PlayerPos",  "ZoneInfo"};

const Map& TheMap()
{
    return Managers::Scene()->Map;
}

// The last two parts of the server's address.
std::string ServerPlace()
{
    const std::string address = GameStatus::m_ConnectIP();
    const std::vector<std::string_view> parts = common::Split(address, '.');
    return parts.size() < 4 ? std::string()
                            : fmt::format("*.*.{}.{} : {}", parts[2], parts[3], GameStatus::m_ConnectPort());
}

// The players' manual, as far as their server has one.
void OpenHelp()
{
    const std::string& title = LanguageText(MultiLanguageManager::LITTLEMAP + 1);
    const std::string address = ServerList::Site("m_GameHelpUrl");
    GWebBoxMgr& pages = GWebBoxMgr::Instance();
    if (CloudMode::CloudClient || address.empty())
        return;
    if (pages.GetWebBox(title))
        pages.ShowWebBox();
    else
        pages.NewWebBox(title, {0, 0}, {400, 400}, address, "ResizeOnce", {});
}

} // namespace

LittleMap::LittleMap(const std::string& ID, RDWndBase* parent)
    : HudWindow(ID, parent), m_ShowPingIP(LuaManager::Instance().GetLuaGlobal("ShowPingIP", true)),
      m_teammate(LuaManager::Instance().GetLuaGlobal<int64_t>("LittleMapTeammateMark", 0))
{
    Build("LittleMap");
    constexpr std::pair<const char*, const char*> kCommands[] = {
        {"Vip", "OnVIPWindow"},
        {"Aid", "OnGameSettingWindow"},
        {"Achieve", "OnAchieveWindow"},
    };
    for (const auto& [button, command] : kCommands)
        OnChildClick(button, [command] { GameWndLibAPI::Run(command); });
    OnChildClick("Campaign", [this] {
        if (auto* button = Part<RDWndButton>("Campaign"))
            button->SetIsActivePageBtn(false);
        while (CallBackMgr::Instance().PopNextCallBack(CampaignDataMgr::kReminders))
            ;
        GameWndLibAPI::Run("OnCampaignWindow");
    });
    OnChildClick("Rank", [] { GameWndLibAPI::Run("OnOpenTop"); });
    OnChildClick("BigMap", [] {
        if (!GameStatus::Instance().m_ForbidShowBigMap)
            GameWndLibAPI::Run("OnBigMapWindow");
    });
    OnChildClick("Help", OpenHelp);
    OnTap("ShowLittleMap", [this] {
        m_LittleMapShow = !m_LittleMapShow;
        Fold();
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_LITTLEMAPSIZECHANGE, m_LittleMapShow);
    });
    for (const char* name : {"MapName", "PlayerPos", "ZoneInfo"})
        MakeLabel(name);
    if (auto* map = Part<RDWndImage>("MapImage")) {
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
    constexpr int64_t kToFold = 1900500068, kToUnfold = 1900500064;
    for (const char* name : kUnfolded)
        if (const RDWndBase* part = Part(name); part && part->GetWndProperty(kStays).empty())
            ShowChild(name, m_LittleMapShow);
    if (RDWndBase* button = Part("ShowLittleMap"))
        button->SetImageID(m_LittleMapShow ? kToFold : kToUnfold);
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
    } kLevels[] = {{482, 2, 1900500080}, {302, 3, 1900500084}, {0, 4, 1900500081}};
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (now - m_pingTick <= 1000)
        return;
    m_pingTick = now;
    auto* status = Part<RDWndImage>("NetworkStatus");
    if (!status)
        return;
    const PlayerSelf* self = PlayerSelf::Get();
    const int delay = self ? self->GetMoveNetDelayTick() : 0; // there and back
    std::tuple line(delay, GameStatus::m_ConnectIP(), GameStatus::m_ConnectPort());
    if (line == m_shownLine)
        return;
    m_shownLine = std::move(line);
    for (const auto& level : kLevels)
        if (delay >= level.from) {
            status->SetImageID(level.picture);
            status->SetHint(fmt::format("{}{}{} ms", m_ShowPingIP ? ServerPlace() : std::string(),
                                        LanguageText(MultiLanguageManager::LITTLEMAP + level.text), delay / 2));
            break;
        }
}

void LittleMap::ShowPlace()
{
    constexpr int kNormal = MultiLanguageManager::U8TEXT + 120;
    const Player* self = PlayerSelf::Get();
    const Tile tile = self ? self->Tile : Tile::zero;
    const std::string& name = GameMainBar::MapName();
    if (tile == m_PlayerOldTile && name == m_shownName)
        return;
    m_PlayerOldTile = tile;
    m_shownName = name;
    const ServerTile place = self ? TheMap().ToServer(tile) : ServerTile{};
    SetChildText("MapName", m_LittleMapShow ? name : fmt::format("{}({} {})", name, place.x, place.y));
    SetChildText("PlayerPos", fmt::format("{},{}", place.x, place.y));
    const int zone = TheMap().Regions().InAthleticsZone(place.x, place.y) ? 2 : self && self->IsInSafeZone() ? 1 : 0;
    SetChildText("ZoneInfo", LanguageText(kNormal + zone));
}

// ---- The view

RDWndBase* LittleMap::Host() const
{
    RDWndBase* view = Part("MapImageView");
    return view ? view : Part("MapImage");
}

bool LittleMap::BuildView()
{
    const RDWndBase* host = Host(); // scripts may take it away
    if (!host || !host->ComponentTransform)
        return false;
    if (m_clip)
        return true;
    m_clip.Create("MapImageView", *host->ComponentTransform);
    m_clip.Box().Owner().Add<engine::ui::ShapeMask>()->SetShowsGraphic(false);
    m_view.Create(m_clip.Box());
    m_highlight.Create("MapHightlight", *host->ComponentTransform);
    return true;
}

void LittleMap::DrawPostM()
{
    const bool isDue = TimerManager::Instance().m_FrameCount % 3 == 0; // it moves by whole tiles
    const Player* self = isDue ? PlayerSelf::Get() : nullptr;
    const MapData* data = TheMap().Data();
    if (self && data && m_LittleMapShow && !TheMap().IsLoading() && BuildView()) {
        const RDSize view = Host()->GetSizeM();
        m_clip.Show(m_Texture, m_MaskImageID);
        m_clip.Image().SetEnabled(true); // without a picture the view is a rectangle
        m_clip.Box().SetSize({view.cx, view.cy});
        m_highlight.Show(m_Texture, m_HighlightImageID);
        m_highlight.Box().SetSize({view.cx, view.cy});
        m_highlight.Place(float(m_highlightAt.x), float(m_highlightAt.y));
        const MapLogicData& grid = data->m_LogicData;
        if (m_view.ShowMap(GameStatus::Instance().m_LittleMapID, grid.TileX(), grid.TileZ(), data->m_MinimapSize)) {
            MoveView(TheMap().ToServer(self->Tile));
            MarkRoles();
        }
    }
    RDWndBase::DrawPostM();
}

// The player stands in the middle, unless nothing would be seen beyond the edge of the map and what lies around it.
void LittleMap::MoveView(ServerTile self)
{
    const RDSize view = Host()->GetSizeM(), picture = m_view.PictureSize(), around = m_view.AroundSize();
    const auto hold = [](int corner, int size, int whole, int seen) {
        const int margin = (whole - size) / 2;
        return whole <= seen ? (seen - size) / 2 : std::clamp(corner, seen - size - margin, margin);
    };
    m_view.Place({0, 0}, picture);
    const RDPoint pixel = m_view.PixelOf(self);
    m_view.Place({hold(view.cx / 2 - pixel.x, picture.cx, around.cx, view.cx),
                  hold(view.cy / 2 - pixel.y, picture.cy, around.cy, view.cy)},
                 picture);
}

void LittleMap::MarkRoles()
{
    constexpr int kReach = 20, kMost = 50; // tiles to each side, and dots of each kind
    RoleManager& roles = *Managers::Role();
    const Player& self = *PlayerSelf::Get();
    m_view.BeginMarks();
    int count = 0;
    const auto isNear = [&](const Role& role) {
        const Tile way = role.Tile - self.Tile;
        return std::abs(way.x) <= kReach && std::abs(way.z) <= kReach;
    };
    const auto mark = [&](const Role& role, const RDColor& colour) {
        if (count < kMost && isNear(role)) {
            m_view.AddDot(m_view.PixelOf(TheMap().ToServer(role.Tile)), 1, 2, colour);
            ++count;
        }
    };
    for (const Monster* monster : roles.GetAllMonsters())
        if (monster->IsAlive())
            mark(*monster, monster->HasMaster() ? ColorUtility::COLOR_YELLOW : ColorUtility::COLOR_RED);
    count = 0;
    for (const Player* player : roles.GetNearbyPlayers()) {
        const bool isMate = m_teammate && RoleDataManager::IsInTeam && RoleDataManager::IsInTeam(player->DBID);
        if (player == &self || (!isMate && !isNear(*player)) ||
            (isMate && m_view.AddPicture(m_teammate, m_view.PixelOf(TheMap().ToServer(player->Tile)))))
            continue;
        mark(*player, roles.GetCastleWarPlayerNameColor(
                          *player, roles.GetFamilyWarPlayerNameColor(*player, ColorUtility::COLOR_YELLOW)));
    }
    count = 0;
    if (m_ShowNpc)
        for (const Npc* npc : roles.GetNpcList())
            mark(*npc, kFriendly);
    m_view.AddPicture(kOwnMark, m_view.PixelOf(TheMap().ToServer(self.Tile)));
    m_view.EndMarks();
}

void LittleMap::Walk(RDPoint tapped)
{
    if (const std::optional<ServerTile> tile = m_view.TileAt(tapped))
        PlayerControls::WalkTo(TheMap().ToClient(*tile));
}
