#include "game/windows/main/big_map_window.h"

#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/now.h"
#include "game/data/creature_tables.h"
#include "game/data/map_marks.h"
#include "game/data/map_tables.h"
#include "game/data/quest_tables.h"
#include "game/framework/managers.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_list_box.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/lua/lua_help.h"
#include "game/lua/lua_manager.h"
#include "game/lua/script_api.h"
#include "game/lua/script_words.h"
#include "game/net/net_module.h"
#include "game/player/player_controls.h"
#include "game/player/player_self.h"
#include "game/protocol/map_messages.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/session/game_status.h"
#include "game/stores/prompts.h"
#include "game/stores/team_data.h"
#include "game/windows/main/other_role_head_info.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace {

constexpr int64_t kWayEnd = 1859900009, kWayPoint = 1859900024;
constexpr uint32_t kHoverColour = 0xfffff000;
const RDColor kPerson(121, 255, 53, 255), kGate(255, 214, 102, 255);

const Map& TheMap()
{
    return Managers::Scene()->Map;
}

void Tell(const std::string& text)
{
    Prompts::Show(PromptKind::SystemMessage, text);
}

RDRect Around(RDPoint middle, RDSize size)
{
    return {middle.x - size.cx / 2, middle.y - size.cy / 2, middle.x - size.cx / 2 + size.cx,
            middle.y - size.cy / 2 + size.cy};
}

const bool s_knowsBigMapWindow = GUIFormManager::Know<BigMapWindow>();

} // namespace

// ---- MarkTwinkle

void MarkTwinkle::Read(const RDWndBase& control)
{
    const std::pair<const char*, uint32_t*> values[] = {{"frame_count", &frame_count},
                                                        {"rate", &rate},
                                                        {"total_time", &total_time},
                                                        {"width", &width},
                                                        {"height", &height}};
    for (const auto& [name, value] : values) {
        const auto number =
            common::WholeNumber<uint32_t>(control.GetWndProperty(fmt::format("BigMapCtrl_self_twinkling_{}", name)));
        if (number && (*number > 0 || value != &rate))
            *value = *number;
    }
}

void MarkTwinkle::Start()
{
    m_isOn = image > 0;
    m_start = Now();
    m_frame = 0;
}

bool MarkTwinkle::IsRunning() const
{
    return m_isOn && Now() - m_start < total_time;
}

// A single frame fades in; of several, one that isn't loaded yet lets the one before stay.
MarkTwinkle::Frame MarkTwinkle::Next(TexturePtr& pictures)
{
    if (frame_count == 1) {
        m_frame = m_frame % 10 + 1;
        return {image, RDColor(m_frame == 10 ? 0xffffffff : m_frame * 0x19999999)};
    }
    if (frame_count == 0)
        return {image, RDColor(0xffffffff)};
    const uint32_t next = m_frame % frame_count;
    if (pictures.GetTexture(image + next))
        m_frame = next + 1;
    return {image + (m_frame + frame_count - 1) % frame_count, RDColor(0xffffffff)};
}

// ---- BigMapWindow

BigMapWindow::BigMapWindow(const std::string& ID)
    : HudWindow(ID, UIManager::The().GetDeskTopM()),
      m_font(ScriptGlobal<std::string>("BigMapWindow_JumpNameFont", "SIMLI18")),
      m_nameColour(ScriptGlobal<uint32_t>("BigMapWindow_JumpNameTxtColor", kHoverColour)),
      m_usesNames(ScriptGlobal("UseJumpPointName", true)), m_onlyWays(ScriptGlobal("ShowNpcSubName", false)),
      m_asksForBosses(ScriptGlobal("BigMapShowBossReliveTime", false)),
      m_wayPicture(ScriptGlobal<int64_t>("JumpPointImageId", 0)),
      m_ownPicture(ScriptGlobal<int64_t>("BigMapPlayerselfPosImg", 1859900011)),
      m_matePicture(ScriptGlobal<int64_t>("BigMapTeammateMark", 1859900012))
{
    GuiCalls::Play2D("Sound/UI/mianbantanchu");
    Build("BigMapWindow");
    CalSize();
    m_twinkle.image = ScriptGlobal<int64_t>("BigMapPlayerselfTwinkingImg", 0);
    if (auto* control = Part<RDWndImage>("BigMapCtrl")) {
        control->SetCheckTexturePoint(0);
        control->SetOnLButtonClick([this](EventDataD& data) { OnTap(data.pos); });
        m_twinkle.Read(*control);
    }
    BindControls();
    UpdateBigMapUI({});
}

BigMapWindow* BigMapWindow::Open()
{
    GUIFormManager& windows = GUIFormManager::Instance();
    if (!windows.GetClass<BigMapWindow>() && !GameStatus::Instance().m_ForbidShowBigMap)
        windows.ShowClass<BigMapWindow>();
    return windows.GetClass<BigMapWindow>();
}

void BigMapWindow::BindControls()
{
    constexpr std::pair<const char*, region_type> kSwitches[] = {
        {"SafeCB", region_safe}, {"StallCB", region_stall}, {"ReliveCB", region_relive}};
    for (const auto& [name, type] : kSwitches)
        OnChildClick(name, [this, type] { m_regions.flip(size_t(type)); });
    OnChildClick("NPCFilterBtn", [this] { ShowList(People); });
    OnChildClick("NearbyPlayerFilterBtn", [this] { ShowList(Players); });
    OnChildClick("CloseBtn", [this] { CloseM(); });
    OnChildClick("WorldMapBtn", [] {
        if (ScriptGlobal("UseNewWorldMap", false))
            OpenWindowScript(*UIManager::The().GetDeskTopM(), "WorldMap");
        else
            GUIFormManager::Instance().ShowByName("WorldMapWnd");
    });
    if (auto* list = Part<RDWndListBox>("MonsNPCNearbyPlayerLB")) {
        list->SetAlwaysSelectChange(true);
        list->SetOnSelectChange([this](EventDataD& data) { OnLine(data.pos.y); });
    }
}

void BigMapWindow::CloseM()
{
    OtherHeaderMenu::Shared().SetVisibleM(false);
    HudWindow::CloseM();
}

void BigMapWindow::OnDestroy()
{
    GuiCalls::Play2D("Sound/UI/guanbi");
    HudWindow::OnDestroy();
}

// ---- Which map

void BigMapWindow::UpdateBigMapUI(std::string_view map)
{
    const std::string key(map.empty() ? TheMap().MapName : map);
    m_tapped.reset();
    m_way.clear();
    m_passes = 0;
    const bool isSame = key == m_CurMapKeyName;
    const MapDB* row = MapDBMgr::Instance().GetByKeyName(key);
    m_CurMapKeyName = key;
    m_InSameMap = key == TheMap().MapName;
    m_BigMapImageID = row ? row->MiniMap : 0;
    SetChildText("MapNameEdit", row ? row->Name : std::string());
    SetChildText("MousePosEdit", "");
    if (!row)
        return m_grid.reset();
    if (row->ForbidShowBigMap == 1)
        return CloseM();
    if (isSame && m_grid)
        return;
    if (!ReadGrid(row->Logic))
        m_grid.reset();
    m_places = MapPlaces(key);
    ShowMonsterPictures();
    if (m_asksForBosses && !m_places.bosses.empty())
        Modules::Net()->Send(protocol::MapBossRefreshListReq());
    ShowList(People);
    m_twinkle.Start();
}

// Where monsters of interest live, with what is to be known of them.
void BigMapWindow::ShowMonsterPictures()
{
    auto* control = Part<RDWndImage>("BigMapCtrl");
    if (!control)
        return;
    control->CloseAllChildM();
    for (int i = 0; const MonsInfoDB* row : MonsInfoConfig::Instance().Data()) {
        const std::string ID = fmt::format("{}_{}", row->KeyName, i++);
        if (row->map_name != m_CurMapKeyName || row->image == 0)
            continue;
        const RDPoint corner{int(row->x), int(row->y)};
        auto* const picture = new RDWndImage(ID, control, row->image, corner.x, corner.y);
        picture->SetTipInfo(row->Tips);
        picture->SetOnLButtonClick([this, corner](EventDataD& data) { OnTap(corner + data.pos); }); // it covers the map
    }
}

// Of another map only its tiles are read.
bool BigMapWindow::ReadGrid(const std::string& logic)
{
    if (m_InSameMap && TheMap().Data()) {
        m_grid = Grid{TheMap().Data()->m_LogicData, TheMap().Data()->m_MinimapSize};
        return m_grid->tiles.TileX() > 0;
    }
    m_grid = Grid{};
    try {
        if (!MapData::ReadTiles(logic, m_grid->tiles, m_grid->share))
            return false;
        m_grid->tiles.ReverseTileZ();
        return m_grid->tiles.TileX() > 0 && m_grid->tiles.TileZ() > 0;
    } catch (const std::exception& fault) {
        CDebug::LogError("{0}: {1}", logic, fault.what());
        return false;
    }
}

// ---- The list

void BigMapWindow::ShowList(Filter filter)
{
    m_filter = filter;
    for (const auto& [name, page] : {std::pair("NPCFilterBtn", People), std::pair("NearbyPlayerFilterBtn", Players)})
        if (auto* button = Part<RDWndButton>(name))
            button->SetIsActivePageBtn(filter == page);
    auto* list = Part<RDWndListBox>("MonsNPCNearbyPlayerLB");
    if (!list)
        return;
    const RDColor kWay(135, 206, 250, 255);
    list->Clear();
    if (filter == People) {
        size_t line = 0;
        for (std::string& text : m_places.Lines())
            list->ListAddString(std::move(text), line++ < m_places.ways.size() ? kWay : ColorUtility::COLOR_WHITE);
        return;
    }
    int count = 0;
    for (const Player* player : Managers::Role()->GetNearbyPlayers())
        if (player != PlayerSelf::Get() && count++ < kNearbyPlayers)
            list->ListAddString(player->name(), ColorUtility::COLOR_WHITE);
}

// Leads to a place; of a player it offers what can be done with him.
void BigMapWindow::OnLine(int row)
{
    if (row < 0)
        return;
    const std::string name = Part<RDWndListBox>("MonsNPCNearbyPlayerLB")->GetString(row);
    if (m_filter == Players) {
        if (const Player* const player = Managers::Role()->GetPlayerByName(name))
            return OtherHeaderMenu::Shared().ShowFor(*player);
        return Tell(name + "已经走远了。");
    }
    const size_t ways = m_places.ways.size(), line = size_t(row);
    if (m_InSameMap)
        Tell("走向" + name);
    if (line < ways)
        WalkTo(m_places.ways[line].tile);
    else if (line - ways < m_places.people.size())
        WalkTo(m_places.people[line - ways].tile, m_places.people[line - ways].npc->Id);
}

std::vector<std::string> BigMapWindow::GetJumpAndNPCStringList() const
{
    return m_places.Lines(!m_onlyWays);
}

// Of several who are called so the last one.
void BigMapWindow::NPCListBox_OnLButtonUp(std::string_view line)
{
    if (m_filter != People || line.empty())
        return;
    for (const MapPlaces::Way& way : m_places.ways)
        if (line == way.to + std::string(MapPlaces::kWaySuffix))
            return WalkTo(way.tile);
    const auto person =
        std::find_if(m_places.people.rbegin(), m_places.people.rend(),
                     [&](const MapPlaces::Person& one) { return one.npc->Name == line || one.npc->Subname == line; });
    if (person != m_places.people.rend())
        WalkTo(person->tile, person->npc->Id);
}

// ---- Walking. Nobody walks on a map that he isn't on.

void BigMapWindow::WalkTo(ServerTile tile, int person)
{
    if (!m_InSameMap)
        return Tell("你在别的地图上，先从路口走过来。");
    if (!m_grid)
        return;
    m_way.clear();
    m_passes = 0;
    PlayerControls::WalkTo(TheMap().ToClient(tile), person);
}

void BigMapWindow::OnTap(RDPoint point)
{
    const std::optional<ServerTile> tile = m_grid ? m_view.TileAt(point) : std::nullopt;
    if (!tile)
        return;
    WalkTo(*tile);
    if (!m_InSameMap)
        return;
    m_tapped = tile;
    if (auto* place = Part<RDWndEdit>("MousePosEdit")) {
        place->SetTextM(fmt::format("{}, {}", tile->x, tile->y));
        place->SetTextColorM(m_grid->tiles.IsForbid(TheMap().ToClient(*tile)) ? ColorUtility::COLOR_RED.Color()
                                                                              : ColorUtility::COLOR_WHITE.Color());
    }
}

ServerTile BigMapWindow::GetCurMouseGridPos() const
{
    return m_tapped ? *m_tapped : ServerTile{-1, m_grid ? m_grid->tiles.TileZ() : 0};
}

void BigMapWindow::UpDatedataM()
{
    if (!TheMap().IsLoading())
        WatchPlayer();
    HudWindow::UpDatedataM();
}

// On another map the window goes with him; when he was put elsewhere, his mark blinks.
void BigMapWindow::WatchPlayer()
{
    constexpr int kOneStep = 3;
    const PlayerSelf* self = PlayerSelf::Get();
    if (!self)
        return;
    if (m_InSameMap != (m_CurMapKeyName == TheMap().MapName)) // he has left the map that it shows, or come there
        UpdateBigMapUI(m_InSameMap ? std::string() : m_CurMapKeyName);
    const bool isElsewhere = m_lastTile != Tile::invalid && m_lastTile.Distance(self->Tile) > kOneStep;
    m_lastTile = self->Tile;
    if (isElsewhere) {
        m_way.clear();
        m_twinkle.Start();
    }
}

// ---- Drawing

void BigMapWindow::DrawPostM()
{
    const uint32_t pace = m_twinkle.IsRunning() ? m_twinkle.rate : 10;
    if (m_passes++ % pace == 0)
        Draw();
    HudWindow::DrawPostM();
}

void BigMapWindow::Draw()
{
    const RDWndBase* control = Part("BigMapCtrl");
    if (!control || !control->ComponentTransform)
        return;
    if (!m_view)
        m_view.Create(*control->ComponentTransform);
    const MapLogicData none;
    const MapLogicData& tiles = m_grid ? m_grid->tiles : none;
    if (!m_view.ShowMap(m_BigMapImageID, tiles.TileX(), tiles.TileZ(), m_grid ? m_grid->share : 1)) {
        m_passes = 0; // it is loading
        return;
    }
    PlaceMap(control->GetSizeM());
    m_view.BeginMarks();
    if (m_grid) {
        DrawRegions();
        DrawPeople();
        DrawNames();
        DrawBosses();
        if (m_InSameMap && PlayerSelf::Get()) {
            DrawWay();
            DrawTeam();
            DrawPlayer();
        }
        DrawTapped();
    }
    m_view.EndMarks();
}

// The whole map and what lies around it fit into the control.
void BigMapWindow::PlaceMap(RDSize control)
{
    const RDSize picture = m_view.PictureSize(), around = m_view.AroundSize();
    glm::vec2 scale = glm::vec2(control.cx, control.cy) / glm::max(glm::vec2(around.cx, around.cy), glm::vec2(1));
    if (GameStatus::Instance().m_LittleMapLockAspect) {
        scale = glm::vec2(std::min(scale.x, scale.y));
        if (const int64_t mask = Part("BigMapCtrl")->GetUserData(0)) {
            if (!m_mask)
                m_mask.Create("MapMask", *Part("BigMapCtrl")->ComponentTransform);
            m_mask.Show(m_textures, mask);
            m_mask.Box().SetSize({control.cx, control.cy});
        }
    }
    const RDSize shown{int(float(picture.cx) * scale.x), int(float(picture.cy) * scale.y)};
    m_view.Place({(control.cx - shown.cx) / 2, (control.cy - shown.cy) / 2}, shown);
}

int BigMapWindow::Write(std::string_view text, RDPoint foot, uint32_t colour)
{
    constexpr float kScale = 0.7f;
    return m_view.AddText({text, m_font, kScale, RDColor(colour ? colour : m_nameColour)}, foot);
}

bool BigMapWindow::IsTapped(const RDRect& area) const
{
    return m_tapped && area.PtInRect(m_view.PixelOf(*m_tapped));
}

// The points stay after the player has arrived.
void BigMapWindow::DrawWay()
{
    constexpr size_t kStep = 10;
    const PlayerSelf& self = *PlayerSelf::Get();
    if (std::vector<Tile> way = self.ScenePath(); !way.empty() && way.back() != self.Tile)
        m_way = std::move(way);
    for (size_t i = 0; i < m_way.size(); i += kStep)
        m_view.AddPicture(kWayPoint, m_view.PixelOf(TheMap().ToServer(m_way[i])));
    if (!m_way.empty())
        m_view.AddPicture(kWayEnd, m_view.PixelOf(TheMap().ToServer(m_way.back())));
}

void BigMapWindow::DrawPeople()
{
    constexpr RDSize kSize{4, 4};
    for (const MapPlaces::Person& person : m_places.people) {
        const RDPoint at = m_view.PixelOf(person.tile);
        m_view.AddDot(at, 2, 2, kPerson);
        if (IsTapped(Around(at, kSize)))
            Write(WithBreaksAs(person.npc->Name, ""), at - RDPoint{0, 6}, kHoverColour);
    }
}

void BigMapWindow::DrawRegions()
{
    const RDColor colours[] = {{0, 255, 0, 100}, {0, 0, 255, 100}, {0, 0, 255, 100}, {255, 255, 0, 100}};
    for (const MapRegion& region : RegionDataMgr::Instance().GetRegions())
        if (size_t(region.type) < m_regions.size() && m_regions.test(size_t(region.type)) && region.region &&
            region.keyname == m_CurMapKeyName)
            DrawRegion(region, colours[region.type]);
}

// Areas that lie askew are drawn as the square inside of them.
void BigMapWindow::DrawRegion(const MapRegion& region, const RDColor& colour)
{
    enum { Any, Straight, Askew, Oval };
    const RegionInfoDB& row = *region.region;
    const int left = int(row.left), top = int(row.top);
    int kind = row.type;
    if (kind == Any)
        kind = row.left2 == 0 && row.top2 == 0 ? Straight : Askew;
    const auto area = [&](int fromX, int fromY, int toX, int toY) {
        const RDPoint from = m_view.PixelOf({fromX, fromY}), to = m_view.PixelOf({toX, toY});
        m_view.AddArea({from.x, from.y, to.x, to.y}, colour, kind == Oval);
    };
    if (kind == Straight) {
        area(left, top, left + int(row.width), top + int(row.height));
    } else if (kind == Askew) {
        const int side = int(row.top2) - top;
        area(left - side / 4, top + side / 4, left - side / 4 + side / 2, top + side / 4 + side / 2);
    } else if (kind == Oval) {
        area(left - int(row.oval_a), top - int(row.oval_b), left + int(row.oval_a), top + int(row.oval_b));
    }
}

void BigMapWindow::DrawPlayer()
{
    const ServerTile tile = TheMap().ToServer(PlayerSelf::Get()->Tile);
    SetChildText("RolePosEdit", fmt::format("{}, {}", tile.x, tile.y));
    if (!m_twinkle.IsRunning()) {
        m_view.AddPicture(m_ownPicture, m_view.PixelOf(tile));
        return;
    }
    const MarkTwinkle::Frame frame = m_twinkle.Next(m_textures);
    m_view.AddPicture(frame.image, m_view.PixelOf(tile), frame.colour, {int(m_twinkle.width), int(m_twinkle.height)});
}

void BigMapWindow::DrawTeam()
{
    const RDColor kMate(60, 120, 255, 255);
    const MapDB* map = MapDBMgr::Instance().GetByKeyName(TheMap().MapName);
    for (const auto& [guid, mate] : TeamDataMgr::Instance().GetTeamMemberInfos()) {
        const Player* seen = Managers::Role()->GetOtherPlayer(guid, false);
        if (!seen && (!map || (mate.member.map_name != map->Name && mate.member.map_name != map->KeyName)))
            continue;
        const RDPoint at =
            m_view.PixelOf(seen ? TheMap().ToServer(seen->Tile) : ServerTile{mate.ntf_info.x, mate.ntf_info.y});
        if (!m_view.AddPicture(m_matePicture, at))
            m_view.AddDot(at, 1, 2, kMate);
    }
}

// The ways to other maps: by name, or as points that tell it when they are tapped.
void BigMapWindow::DrawNames()
{
    for (const MapiconDB* icon : m_places.names) {
        const RDPoint at = m_view.PixelOf({int(icon->MapX), int(icon->MapY)});
        if (m_usesNames) {
            Write(icon->JumpName, at + RDPoint{0, 10}, icon->NameColor);
            continue;
        }
        const std::optional<RDSize> picture = m_wayPicture ? m_view.AddPicture(m_wayPicture, at) : std::nullopt;
        if (!picture)
            m_view.AddDot(at, 2, 2, kGate);
        if (IsTapped(Around(at, picture.value_or(RDSize{4, 4}))))
            Write(icon->JumpName, at - RDPoint{0, 6}, kHoverColour);
    }
}

// From below: the icon, how long until it is back, and its name.
void BigMapWindow::DrawBosses()
{
    for (const MapPlaces::Boss& boss : m_places.bosses) {
        const MapiconDB& icon = *boss.icon;
        const RDPoint at = m_view.PixelOf({int(icon.MapX), int(icon.MapY)});
        const std::optional<RDSize> size = m_view.AddPicture(boss.isAlive ? icon.NotKilledImage : icon.KilledImage, at);
        if (!size)
            continue;
        RDPoint foot{at.x, at.y - size->cy / 2};
        if (const auto left = int32_t(boss.ReliveTime - Now()); boss.isAwaited && left > 0)
            foot.y -= Write(fmt::format("{:02}:{:02}:{:02}", left / 3600000, left / 60000 % 60, left / 1000 % 60), foot,
                            icon.NameColor);
        Write(icon.JumpName, foot, icon.NameColor);
    }
}

void BigMapWindow::DrawTapped()
{
    if (!m_tapped)
        return;
    const bool isBlocked = m_InSameMap && m_grid->tiles.IsForbid(TheMap().ToClient(*m_tapped));
    m_view.AddText({fmt::format("{} {}", m_tapped->x, m_tapped->y), "system", 1,
                    isBlocked ? ColorUtility::COLOR_RED : ColorUtility::COLOR_WHITE},
                   m_view.PixelOf(*m_tapped) - RDPoint{0, 16});
}

// ---- Scripts

namespace {

const UiMembers s_ui = {
    Member("OpenBigMapWithKeyName",
           [](std::string_view map) {
               if (BigMapWindow* window = BigMapWindow::Open())
                   window->UpdateBigMapUI(map);
           }),
};

const ClMembers s_cl = {
    Member("OnOpenWorld",
           [] {
               if (!GameStatus::Instance().m_ForbidShowBigMap)
                   GUIFormManager::Instance().ToggleByName("BigMapWindow");
           }),
    Member("GetJumpAndNPCStringList",
           [] {
               const BigMapWindow* window = BigMapWindow::Open();
               return window && LuaManager::Instance().SetLuaRet(LuaHelp::ArrayMake(window->GetJumpAndNPCStringList()));
           }),
    Member("NPCListBoxOnLButtonUp",
           [](TextOrNil line) {
               if (BigMapWindow* window = BigMapWindow::Open())
                   window->NPCListBox_OnLButtonUp(line);
           }),
    Member("GetCurMouseGridPosInBigMap",
           [] {
               const auto* window = GUIFormManager::Instance().GetClass<BigMapWindow>();
               const ServerTile tile = window ? window->GetCurMouseGridPos() : ServerTile{};
               return LuaManager::Instance().SetLuaRet(LuaTable::Of(tile.x, tile.y));
           }),
};

const ScriptMembers<ScriptApi::GUI> s_gui = {
    Member("BigMapWindowUpdateMonsterAlive",
           [](int handle, int icon, bool isAlive) {
               auto* window = dynamic_cast<BigMapWindow*>(UIManager::The().GetWndHandle(handle));
               if (!window)
                   return;
               auto& bosses = window->Places().bosses;
               const auto boss =
                   std::ranges::find_if(bosses, [&](const MapPlaces::Boss& one) { return int(one.icon->Id) == icon; });
               if (boss != bosses.end())
                   boss->isAlive = isAlive;
           }),
};

} // namespace
