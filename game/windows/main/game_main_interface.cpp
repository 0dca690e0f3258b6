#include "game/windows/main/game_main_interface.h"

#include "game/base/not_built.h"
#include "game/base/owner.h"
#include "game/framework/managers.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_event_define.h"
#include "game/lua/lua_manager.h"
#include "game/player/player_self.h"
#include "game/roles/role_manager.h"
#include "game/session/game_status.h"
#include "game/settings/basic_setting.h"

#include <fmt/format.h>

#include <iterator>
#include <utility>

namespace {

constexpr const char* kSkillBarID = "SkillBar";

struct Screen {
    int width, height;
};

// In which the parts are made: those made later are asked first for a touch, so the sticks, whose zones lie below
// others, come first. Orders among the interface's own parts, or among the desktop's windows.
struct Row {
    const char *ID, *kind;
    enum { Always, WithSticks, WithPad } mode;
    void (*place)(RDWndBase& part, Screen screen);
    enum { Unordered, Own, OnDesktop } ordered;
    int order;
};

// A layout that has put itself somewhere stays there.
void Place(RDWndBase& part, void (*place)(RDWndBase& part, Screen screen), Screen screen)
{
    const RDPoint own = part.GetPosM();
    place(part, screen);
    if (own != RDPoint{})
        part.SetPosM(own.x, own.y);
}

void PlaceSkillBar(RDWndBase& part, Screen)
{
    part.SetPosM(0, -90);
}

// A lane for what others say across the screen; they aren't in the order of their heights.
template <int Y>
void Lane(RDWndBase& part, Screen)
{
    part.SetPosM(0, 100 + Y);
    part.SetMouseEnableIN(false);
}

constexpr Row kRows[] = {
    {"RockerWnd", "RockerWnd", Row::WithSticks, nullptr, Row::Own, 29},
    {"RockerWnd2", "RockerWnd2", Row::WithSticks, nullptr, Row::Own, 29},
    {"ChatWindowEXHide", "ChatWindowEXHide", Row::Always, nullptr, Row::OnDesktop, 0},
    {"LittleMap", "LittleMap", Row::Always, nullptr, Row::Own, 30},
    {"TaskWindow", "TaskWindow", Row::Always, nullptr, Row::OnDesktop, 0},
    {"SysAnnWindow", "SysAnnWindow", Row::Always,
     [](RDWndBase& part, Screen screen) {
         part.SetPosM((screen.width - part.GetSizeM().cx) / 2,
                      LuaManager::Instance().GetLuaGlobal("SysAnnYOffset", 0) + 2);
         part.SetMouseEnableIN(false);
     },
     Row::OnDesktop, 43},
    {"SysAnnWindow0", "DanmakuWindow", Row::Always, Lane<50>, Row::Unordered, 0},
    {"SysAnnWindow1", "DanmakuWindow", Row::Always, Lane<120>, Row::Unordered, 0},
    {"SysAnnWindow2", "DanmakuWindow", Row::Always, Lane<85>, Row::Unordered, 0},
    {"SysAnnWindow3", "DanmakuWindow", Row::Always, Lane<155>, Row::Unordered, 0},
    {"SysAnnWindow4", "DanmakuWindow", Row::Always, Lane<220>, Row::Unordered, 0},
    {"SysAnnWindow5", "DanmakuWindow", Row::Always, Lane<190>, Row::Unordered, 0},
    {"SysAnnWindow6", "DanmakuWindow", Row::Always, Lane<260>, Row::Unordered, 0},
    {"SysAnnWindow7", "DanmakuWindow", Row::Always, Lane<300>, Row::Unordered, 0},
    {"ActAnnRollWindow", "ActAnnRollWindow", Row::Always,
     [](RDWndBase& part, Screen screen) { part.SetPosM((screen.width - part.GetSizeM().cx) / 2, 130); }, Row::Own, 43},
    {"SpeakerWindow", "SpeakerWindow", Row::Always, nullptr, Row::Unordered, 0},
    {"PlayerHeaderInfo", "PlayerHeaderInfo", Row::Always, [](RDWndBase& part, Screen) { part.SetPosM(0, 0); }, Row::Own,
     30},
    {"MobileBuffPanel", "MobileBuffPanel", Row::Always, nullptr, Row::Own, 30},
    {kSkillBarID, "SkillBar", Row::Always, PlaceSkillBar, Row::Own, 28},
    {"SkillBar2", "SkillBar2", Row::Always, nullptr, Row::Own, 28},
    {"GameMainBar", "GameMainBar", Row::Always, nullptr, Row::OnDesktop, 0},
    {"ChatWindow", "ChatWindow", Row::Always,
     [](RDWndBase& part, Screen screen) { part.SetPosM(290, screen.height - 139); }, Row::OnDesktop,
     0}, // dialogs lie above it
    {"DownLoadWnd", "DownLoadWnd", Row::Always, nullptr, Row::Own, 30},
    {"AnnPlayWnd", "AnnPlayWnd", Row::Always,
     [](RDWndBase& part, Screen screen) {
         part.SetPosM(screen.width - part.GetSizeM().cx + 10, screen.height - part.GetSizeM().cy - 255);
     },
     Row::Unordered, 0},
    {"AnnReplayWnd", "AnnReplayWnd", Row::Always,
     [](RDWndBase& part, Screen screen) {
         part.SetPosM(screen.width - part.GetSizeM().cx - 5, screen.height - part.GetSizeM().cy - 235);
     },
     Row::Unordered, 0},
    {"FriendChatMinWnd", "FriendChatMinWnd", Row::Always, nullptr, Row::Own, 31},
    {"TeamMemberWindow", "TeamMemberWindow", Row::Always, [](RDWndBase& part, Screen) { part.SetPosM(4, 290); },
     Row::Own, 30},
    {"DefendIcon", "DefendIcon", Row::Always,
     [](RDWndBase& part, Screen) {
         const RDWndBase* head = part.GetParentM()->FindChildM("PlayerHeaderInfo");
         part.SetPosM(head ? head->GetSizeM().cx : 0, 10);
         GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_DEFENDICONINIT);
     },
     Row::Unordered, 0},
    {"EquimentNoticWindow", "EquimentNoticWindow", Row::Always, [](RDWndBase& part, Screen) { part.SetPosM(0, 102); },
     Row::Unordered, 0},
    {"SysMsgWindow", "SysMsgWindow", Row::Always,
     [](RDWndBase& part, Screen screen) { part.SetPosM(screen.width - 300, 230); }, Row::OnDesktop,
     43}, // above the windows, whose refusals it tells
    {"SysMsgWindow2", "SysMsgWindow2", Row::Always, [](RDWndBase& part, Screen) { part.SetPosM(100, 230); },
     Row::OnDesktop, 43},
    {"AutoPathWnd", "AutoPathWnd", Row::Always, nullptr, Row::Own, 30},
    {"GamePad", "GamePad", Row::WithPad,
     [](RDWndBase& part, Screen screen) {
         part.SetPosM(0, screen.height);
         part.BringBottomM(); // its script finds the others, which are still asked first
     },
     Row::Own, 29},
};

void OpenIt()
{
    GUIFormManager& windows = GUIFormManager::Instance();
    if (windows.GetClass<GameMainInterface>())
        return;
    windows.ShowClass<GameMainInterface>();
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_INITMAININTERFACE);
}

void RebuildSkillBar()
{
    if (auto* open = GUIFormManager::Instance().GetClass<GameMainInterface>())
        open->ReCreateSkillBar();
}

const bool s_fillsOpenMainInterface = GUIFormManager::Know<GameMainInterface>() &&
                                      GuiCalls::OpenMainInterface.Fill(OpenIt) &&
                                      GameBasicConfigDataPool::RebuildsSkillBar.Fill(RebuildSkillBar);

} // namespace

GameMainInterface::GameMainInterface(const std::string& ID) : RDWndBase(ID, UIManager::The().GetDeskTopM())
{
    RDWndBase& desktop = *GetParentM();
    const Screen screen{GetDeviceWidth(), GetDeviceHeight()};
    const bool usesPad = LuaManager::Instance().GetLuaGlobal("UseGamePad", false);
    RDWndBase* parts[std::size(kRows)] = {};
    for (size_t i = 0; i < std::size(kRows); ++i) {
        const Row& row = kRows[i];
        if (row.mode == (usesPad ? Row::WithSticks : Row::WithPad))
            continue;
        parts[i] = Make(row.ID, row.kind);
        if (parts[i] && row.place)
            Place(*parts[i], row.place, screen);
    }
    for (size_t i = 0; i < std::size(kRows); ++i)
        if (parts[i] && kRows[i].ordered == Row::Own)
            SetLocalZOrder(*parts[i], kRows[i].order);
        else if (parts[i] && kRows[i].ordered == Row::OnDesktop)
            parts[i]->SetViewParent(&desktop, kRows[i].order);
    Hud::SetInterface(this);
    ShowOtherRoleHeadInfo();
    CloseOtherRoleHeadInfo();
}

RDWndBase* GameMainInterface::Make(const char* ID, const char* kind)
{
    if (const Hud::Part* part = Hud::FindPart(kind))
        return part->make(ID, this);
    NotBuilt(fmt::format("{} in the main interface", kind));
    return nullptr;
}

void GameMainInterface::UpDatedataM()
{
    if (const RoleManager* roles = Managers::Role()) {
        WatchChoice(*roles);
        WatchHero(*roles);
    }
    RDWndBase::UpDatedataM();
}

// The hero companion has a head only while he is out.
void GameMainInterface::WatchHero(const RoleManager& roles)
{
    constexpr const char* kHead = "HeroHeadInfo";
    const bool isOut = roles.GetPlayerHeroGUID() != 0;
    if (std::exchange(m_hasHero, isOut) == isOut)
        return;
    static Owned<Owner::Role, bool> isHeard; // a new size of the screen makes the head anew
    if (std::exchange<bool>(isHeard, isOut) != isOut)
        isOut ? DoDialogOpen() : DoDialogClose();
    RDWndBase* head = FindChildM(kHead);
    if (isOut && !head)
        head = Make(kHead, "HeroHeaderInfo");
    else if (!isOut && head)
        head->CloseM();
    if (isOut && head)
        head->SetVisibleM(GameStatus::Instance().m_IsHeroHeadShow);
}

// ---- Whom the player has chosen

void GameMainInterface::WatchChoice(const RoleManager& roles)
{
    constexpr int kSight = 20; // tiles; a server may tell of roles far beyond the screen
    const Role* chosen = roles.GetCurSelect();
    const PlayerSelf* const self = PlayerSelf::Get();
    if (chosen && self && chosen->Tile.Distance(self->Tile) > kSight)
        chosen = nullptr;
    const bool showsMonsters = self && self->Settings.SHOWMONSTERHEADERINFO;
    const bool hasHead = chosen && (chosen->IsPlayer() || (chosen->RoleType() == eRoleType::Monster && showsMonsters));
    if (const uint64_t id = hasHead ? chosen->GetID() : 0; id != m_chosen) {
        m_chosen = id;
        if (id)
            ShowOtherRoleHeadInfo();
        if (OtherRoleHeadInfo* panel = m_pOtherRoleHeadInfo.Get())
            panel->SetRoleGUID(id); // without one it hides in its next pass
    }
}

void GameMainInterface::ShowOtherRoleHeadInfo()
{
    if (OtherRoleHeadInfo* panel = m_pOtherRoleHeadInfo.Get())
        return panel->SetVisibleM(true);
    RDWndBase* desktop = GetParentM();
    auto* panel = new OtherRoleHeadInfo("OtherRoleHeadInfo", desktop);
    desktop->SetLocalZOrder(*panel, -1);
    m_pOtherRoleHeadInfo = panel;
}

void GameMainInterface::CloseOtherRoleHeadInfo()
{
    if (OtherRoleHeadInfo* panel = m_pOtherRoleHeadInfo.Get()) {
        panel->SetVisibleM(false);
        panel->SetRoleGUID(0);
    }
}

void GameMainInterface::ReCreateSkillBar()
{
    if (RDWndBase* old = FindChildM(kSkillBarID))
        old->CloseM();
    if (RDWndBase* bar = Make(kSkillBarID, "SkillBar"))
        Place(*bar, PlaceSkillBar, {GetDeviceWidth(), GetDeviceHeight()});
}

void GameMainInterface::CloseM()
{
    for (RDWndBase* part :
         {FindChildM("TaskWindow"), FindChildM("GameMainBar"), static_cast<RDWndBase*>(m_pOtherRoleHeadInfo.Get())})
        if (part)
            part->CloseM();
    RDWndBase::CloseM();
}

void GameMainInterface::OnDestroy()
{
    if (RDWndBase* panel = m_pOtherRoleHeadInfo.Get())
        panel->CloseM();
    RDWndBase::OnDestroy();
}
