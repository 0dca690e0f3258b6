// What the game itself does at keys. Players bind them by these names; the keys stand in the settings file.
#include "game/base/debug.h"
#include "game/data/skill_tables.h"
#include "game/gui/controls/input_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/lua_load_layout.h"
#include "game/gui/paged_window.h"
#include "game/login/leave_game.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_task.h"
#include "game/net/net_module.h"
#include "game/player/game_proc.h"
#include "game/player/player_self.h"
#include "game/player/tools.h"
#include "game/player/under_pointer.h"
#include "game/protocol/role_messages.h"
#include "game/protocol/servant_messages.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/session/game_status.h"
#include "game/settings/battle_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/hot_key_manager.h"
#include "game/stores/chat_data.h"
#include "game/stores/family_data.h"
#include "game/stores/friend_data.h"
#include "game/stores/player_requests.h"
#include "game/stores/team_data.h"
#include "game/windows/main/game_wnd_lib_api.h"
#include "game/windows/social/chat_commands.h"
#include "game/windows/social/chat_window.h"

namespace {

using Role = GameProc::RoleUnderPointer;

bool IsInGame()
{
    return GameStatus::Instance().m_IsEnterGame;
}

// ---- Windows

template <size_t Length>
struct Name {
    char text[Length];
    constexpr Name(const char (&name)[Length]) { std::copy_n(name, Length, text); }
};

template <Name Window>
void Toggle()
{
    if (IsInGame())
        GUIFormManager::Instance().ToggleByName(Window.text);
}

void OpenFamily()
{
    if (IsInGame())
        FamilyDataMgr::OpenFamilyWindow();
}

// Closed, whatever page it shows.
template <int Page>
void ToggleRole()
{
    GUIFormManager& windows = GUIFormManager::Instance();
    if (!IsInGame())
        return;
    windows.GetToClose("RoleGUI") ? windows.CloseByName("RoleGUI") : PagedWindow::Show("RoleGUI", Page);
}

void ToggleBigMap()
{
    if (!GameStatus::Instance().m_ForbidShowBigMap)
        Toggle<"BigMapWindow">();
}

template <Name Window>
void ToggleOfHero()
{
    if (Tools::GetPlayerHeroGUID() != 0)
        GUIFormManager::Instance().ToggleByName(Window.text);
}

void ShowHeroProtect()
{
    if (Tools::GetPlayerHeroGUID() != 0)
        PagedWindow::Show("HeroGUI", HeroPages::Protection);
}

// ---- Who is under the pointer

template <auto Act>
void WithPlayer()
{
    const std::optional<Role> role = GameProc::Instance().RoleMouseOn();
    if (!role)
        return ChatDataMgr::Instance().AddSystemInfo("请先锁定目标再进行操作。");
    if (const Player* const player = role->kind == Role::Player ? Managers::Role()->GetPlayerByGuid(role->id) : nullptr)
        Act(*player);
}

void SendAway(const Player& player)
{
    if (TeamDataMgr::Instance().IsPlayerInTeam(player.name()))
        InputBox::AskForName(eInputBoxType_DelTeamPlayer, "确认请离队伍", player.name());
}

// ---- The hero

void ChangeServantMode()
{
    if (!IsInGame())
        return;
    CDebug::Log("随从攻击模式改变");
    Modules::Net()->Send(protocol::ServantModeReq());
    if (const uint64_t hero = Tools::GetPlayerHeroGUID())
        Modules::Net()->SendDummyPkg(hero, protocol::ServantModeReq());
}

void SummonHero()
{
    const uint64_t hero = Tools::GetPlayerHeroGUID();
    hero ? Tools::HeroQuite(hero) : Tools::HeroSummon(0);
}

void SendHeroBack()
{
    if (const uint64_t hero = Tools::GetPlayerHeroGUID())
        Tools::HeroQuite(hero);
}

void LockHerosTarget()
{
    const std::optional<Role> role = GameProc::Instance().RoleMouseOn();
    if (const uint64_t hero = Tools::GetPlayerHeroGUID(); hero && role && role->id)
        Modules::Net()->Send(protocol::HeroLockTargetCmd{.hero_guid = hero, .target_guid = role->id});
}

// ---- The player's role

void WithSelf(void (*act)(PlayerSelf&))
{
    if (PlayerSelf* const self = PlayerSelf::Get())
        act(*self);
}

void JoinHit()
{
    GameWndLibAPI::Run("OnHeroDoJoinHit");
}

void ChangeAttackMode()
{
    GameWndLibAPI::Run("OnAttackMode");
}

void Revive()
{
    constexpr uint8_t kInTown = 2;
    if (const PlayerSelf* const self = PlayerSelf::Get(); self && !self->IsAlive())
        Modules::Net()->Send(protocol::PlayerReliveReq{.relive_type = kInTown});
}

void TurnPoisons()
{
    const GameSettingParse& settings = GameSettingParse::Instance();
    GameBattleSettingData* const battle = settings.GetGameBattleSettingData();
    if (!battle)
        return;
    bool& takesTurns = battle->m_BattleSettingData[AUTO_REDGREEN];
    takesTurns = !takesTurns;
    settings.SaveGameBattleSettingData();
    ChatDataMgr::Instance().AddSystemInfo(takesTurns ? "自动红绿毒 开" : "自动红绿毒 关");
    GameSettingParse::RefreshPages();
}

// ---- The chat and the scripts

void NextChannel()
{
    if (ChatWindow* const chat = ChatWindow::Current())
        chat->ChangeToNextChannel(false);
}

void LockChat()
{
    if (ChatWindow* const chat = ChatWindow::Current())
        chat->ChatLockBtn_ChangeState();
}

void ReloadScripts()
{
    CDebug::Log("Start Reload LuaScript");
    LuaTask::Instance().ClearTask();
    LuaManager::Instance().Init();
    LuaLoadLayout::Instance().ClearAll();
    CDebug::Log("End Reload LuaScript");
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_RELOADLUAEND);
}

// Nothing happens at these; the log shows that the key was heard.
template <Name What>
void Note()
{
    CDebug::Log("Todo {0}", What.text);
}

struct Function {
    const char* name;
    const char* desc; // until the settings file says another
    void (*press)();
};

constexpr Function kFunctions[] = {
    {"网页1", "(测试用)", Note<"HkcbhWebBoxControl">},
    {"网页2", "(测试用)", Note<"HkcbhWebBoxControl">},
    {"重新加载脚本", "(测试用)", ReloadScripts},
    {"重新加载特效", "(测试用)", Note<"HkcbhReloadMagicFiles">},
    {"重新加载任务", "(测试用)", Note<"HkcbhReloadQuest">},
    {"大地图", "[TAB]", ToggleBigMap},
    {"商城", "[CTRL + B]", Toggle<"GameMall">},
    {"宠物攻击模式", "[CTRL + A]", ChangeServantMode},
    {"组队", "[CTRL + D]", Toggle<"TeamWnd">},
    {"好友", "[CTRL + F]", Toggle<"FriendWindow">},
    {"行会", "[CTRL + G]", OpenFamily},
    {"成就", "[CTRL + Y]", [] { GUIFormManager::Instance().ToggleByName("AchieveWnd"); }},
    {"任务", "[CTRL + R]", Toggle<"QuestDlg">},
    {"英雄装备", "[CTRL + C]", ToggleOfHero<"HeroGUI">},
    {"召唤英雄", "[CTRL + V]", SummonHero},
    {"英雄包裹", "[CTRL + X]", ToggleOfHero<"HeroPackage">},
    {"英雄锁定", "[CTRL + X]", LockHerosTarget},
    {"收回英雄", "[Q]", SendHeroBack},
    {"英雄合击", "[CTRL + X]", JoinHit},
    {"英雄状态", "[CTRL + X]", [] { WithSelf([](PlayerSelf& self) { self.Hero.ChangeHeroState(); }); }},
    {"英雄守护", "[CTRL + X]", [] { WithSelf([](PlayerSelf& self) { self.Hero.GuardPlace(); }); }},
    {"角色攻击模式", "[CTRL + H]", ChangeAttackMode},
    {"角色聊天模式", "[CTRL + T]", NextChannel},
    {"活动", "[CTRL + N]", Toggle<"Campaign">},
    {"切换选择", "[CTRL + TAB]", [] { Managers::Role()->ChangeSelect(0); }},
    {"显示隐藏生物", "[CTRL + Z]", [] { GameWndLibAPI::Run("OnShowHide"); }},
    {"上下坐骑", "[CTRL + Q]", [] { WithSelf([](PlayerSelf& self) { self.RideHorse(); }); }},
    {"加仇人", "[ALT + S]", WithPlayer<[](const Player& player) { FriendDataMgr::ReqForAddBlackList(player.name()); }>},
    {"组队请求", "[ALT + W]",
     WithPlayer<[](const Player& player) { TeamDataMgr::Instance().TeamCatchReq(player.name()); }>},
    {"队伍踢人", "[ALT + E]", WithPlayer<SendAway>},
    {"好友请求", "[ALT + F]", WithPlayer<[](const Player& player) { FriendDataMgr::ReqForAddFriend(player.name()); }>},
    {"交易请求", "[ALT + T]", WithPlayer<[](const Player& player) { PlayerRequests::Trade(player.DBID); }>},
    {"小退", "[ALT + X]", LeaveGame::QuiteToLogin},
    {"大退", "[ALT + Q]", LeaveGame::QuiteGame},
    {"锁定聊天窗口", "[ALT + ~]", LockChat},
    {"回城复活", "[ALT + R]", Revive},
    {"自动红绿毒切换开关", "[ALT + Z]", TurnPoisons},
    {"包裹", "[ALT + Q]", Toggle<"Package">},
    {"装备", "[ALT + ~]", ToggleRole<RolePages::Equipment>},
    {"技能", "[ALT + R]", ToggleRole<RolePages::Skills>},
    {"系统设置", "[ALT + Z]", Toggle<"GameSettingDlg">},
    {"老板键", "[CTRL + HOME]", Note<"HkcbhBossKey">},
    {"英雄保护", "[CTRL + X]", ShowHeroProtect},
    {"周围敌人显示栏", "[Z]", [] {}},
    {"鼠标锁定及拾取", "[~]", MouseSelectAndPickUpItem},
};

std::vector<HotKeyHandleInfo> AllFunctions()
{
    std::vector<HotKeyHandleInfo> all;
    for (const Function& function : kFunctions)
        all.push_back({function.name,
                       [press = function.press](bool isDown) {
                           if (isDown)
                               press();
                       },
                       HotKeyType::HotKeyNormal, function.desc});
    // The only one that lasts as long as its key is held.
    all.push_back(
        {"录音",
         [](bool isDown) { GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_RECORD, int(isDown), "0", "0"); },
         HotKeyType::HotKeyNormal, "[CTRL + ~]"});
    return all;
}

const bool s_fillsFunctions = HotKeyManager::Functions.Fill(AllFunctions) &&
                              ChatCommands::ReloadScripts.Fill(ReloadScripts) &&
                              ChatCommands::BackToLogin.Fill(LeaveGame::DoQuiteToLogin) &&
                              ChatCommands::SwitchDebugMode.Fill([] { Managers::Scene()->SwitchDebugMode(); });

} // namespace
