#include "game/windows/main/game_wnd_lib_api.h"

#include "game/data/language_texts.h"
#include "game/data/skill_tables.h"
#include "game/framework/managers.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/paged_window.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/login/leave_game.h"
#include "game/lua/lua_manager.h"
#include "game/lua/script_api.h"
#include "game/net/net_module.h"
#include "game/player/hero_companion.h"
#include "game/player/player_controls.h"
#include "game/player/player_self.h"
#include "game/player/tools.h"
#include "game/protocol/servant_messages.h"
#include "game/roles/role_manager.h"
#include "game/settings/audio_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/stores/call_back_mgr.h"
#include "game/stores/family_data.h"
#include "game/stores/mail_data.h"
#include "game/stores/player_requests.h"
#include "game/stores/treasure_house.h"
#include "game/windows/main/defend_windows.h"
#include "game/windows/main/hud_window.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>

namespace {

// The scripts know which mode comes next, and may allow none.
void ChangeAttackMode()
{
    const Player* self = PlayerSelf::Get();
    if (!self)
        return;
    const int next = LuaManager::CallFunctionAndReturn<int>(
        "GetNextAttacModeBtnText", int(self->m_RoleProperty.Property[protocol::role_atk_mode]));
    if (next != -1)
        Tools::ChangeAttacMode(next);
}

void SummonHero()
{
    const RoleManager* roles = Managers::Role();
    if (!PlayerSelf::Get())
        return;
    const uint64_t hero = roles->GetPlayerHeroGUID();
    if (hero)
        Tools::HeroQuite(hero);
    else
        Tools::HeroSummon(0);
}

void Toggle(std::string_view window)
{
    GUIFormManager::Instance().ToggleByName(window);
}

// It asks for what is new.
void ToggleMail(std::string_view window)
{
    while (CallBackMgr::Instance().PopNextCallBack("New Mail Hint"))
        ;
    Toggle(window);
    if (GUIFormManager::Instance().GetByName(window))
        MailDataMgr::Instance().RefreshMails(0);
}

// They open with the server's answer.
void ToggleRanks(std::string_view window)
{
    GUIFormManager& windows = GUIFormManager::Instance();
    windows.GetByName(window) ? windows.ToggleByName(window) : GUIFormManager::RequestRanks();
}

void WithHero(std::string_view window)
{
    if (Managers::Role()->GetPlayerHeroGUID() != 0)
        Toggle(window);
}

template <int Page>
void ShowPage(std::string_view window)
{
    PagedWindow::Show(window, Page);
}
template <int Page>
void TogglePage(std::string_view window)
{
    PagedWindow::Toggle(window, Page);
}

// Built by the scripts.
void ToggleForm(std::string_view name)
{
    if (RDWndBase* open = UIManager::The().GetDeskTopM()->FindChildM(name))
        open->CloseOrBringUp();
    else
        LuaManager::Instance().RunLuaString(fmt::format("UI:Lua_GenForm('{}')", name), std::string(name));
}

void MuteAll()
{
    bool& isMute = GameSettingParse::Instance().GetGameAudioSetting()->m_bAllMute;
    isMute = !isMute;
    GameAudioConfigDataPool::Instance().ApplyStored();
    GameSettingParse::Instance().SaveGameAudioSetting();
}

// ---- The hero companion

void LockHerosTarget()
{
    const RoleManager& roles = *Managers::Role();
    const Role* target = roles.GetCurSelect();
    if (const uint64_t hero = roles.GetPlayerHeroGUID(); hero && target && target->GetID())
        Modules::Net()->Send(protocol::HeroLockTargetCmd{.hero_guid = hero, .target_guid = target->GetID()});
}

void GuardByHero()
{
    using namespace protocol;
    PlayerSelf* self = PlayerSelf::Get();
    if (self && Managers::Role()->GetPlayerHeroGUID())
        self->Hero.SetCurHeroState(self->Hero.GetCurHeroState() == CLIENT_DUMMY_STATE_PROTECT
                                       ? CLIENT_DUMMY_STATE_FOLLOW
                                       : CLIENT_DUMMY_STATE_PROTECT);
}

// The player begins the skill that both do together; the hero has learned it.
void HitTogether()
{
    PlayerSelf* const self = PlayerSelf::Get();
    const PlayerSelf* const hero = PlayerHeroCL::Get();
    if (!self || !hero)
        return;
    for (const PlayerSkillInfo& skill : hero->m_PlayerSkillList)
        if (const SkillDB* const row = SkillDBMgr::Instance().Get(skill.ID); row && row->Type == skill_type_joint)
            return void(self->UseSkill(skill.ID));
}

// ---- What others have asked for: the oldest is put before the player

bool Answer(const char* kind)
{
    const std::optional<CallBackFunData> request = CallBackMgr::Instance().PopNextCallBack(kind);
    if (request && request->ask)
        request->ask();
    return request.has_value();
}

// ---- Whoever stands before the player and looks at him

void AskToTrade()
{
    constexpr int kNobodyThere = MultiLanguageManager::U8TEXT + 159;
    if (Answer("交易请求消息"))
        return;
    const PlayerSelf* self = PlayerSelf::Get();
    const Role* other =
        self ? Managers::Role()->GetOtherRoleOnGrid(self->Tile + Direction8::GetDirectionOffset(self->GetDir()))
             : nullptr;
    if (other && other->IsPlayer() && other->GetDir() == Direction8::GetOppositeDirection(self->GetDir()))
        PlayerRequests::Trade(other->GetID());
    else
        MessageBox::Tell(LanguageText(kNobodyThere));
}

void ShowHide(bool RoleVisibility::* hides)
{
    RoleManager& roles = *Managers::Role();
    roles.*hides = !(roles.*hides);
    roles.RefreshShowPlayer();
}

struct Command {
    std::string_view name, window; // the window that it opens and closes, or what it does
    void (*run)(std::string_view window) = Toggle;
};

constexpr Command kCommands[] = {
    {"OnOpenPakage", "Package"},
    {"OnFriendWindow", "FriendWindow"},
    {"OnVIPWindow", "VipWnd"},
    {"OnPaymentWindow", "PaymentWnd"},
    {"OnMailWindow", "MailListWnd", ToggleMail},
    {"OnQuestWindow", "QuestDlg"},
    {"OnSettingWindow", "SystemSet"},
    {"OnFamilyWindow", "", [](std::string_view) { FamilyDataMgr::OpenFamilyWindow(); }},
    {"OnEhanceRolePreperyWindow", "EnhanceProperty"},
    {"OnGameMallWindow", "GameMall"},
    {"OnTeamBtn", "TeamWnd"},
    {"OnChatBlockBtn", "ChatBlockListWnd"},
    {"OnCampaignWindow", "Campaign"},
    {"OnGameSettingWindow", "GameSettingDlg"},
    {"OnRankWindow", "RankWnd"},
    {"OnOpenTop", "RankWnd", ToggleRanks},
    {"OnDefendWindow", "", [](std::string_view) { ToggleDefendWindow(); }},
    {"OnBigMapWindow", "BigMapWindow"},
    {"OnAchieveWindow", "AchieveWnd"},
    {"OnCBGDealerWnd", "", [](std::string_view) { TreasureHouse::Toggle(); }},
    {"OnSkillWindow", "RoleGUI", ShowPage<RolePages::Skills>},
    {"OnRoleWindow", "RoleGUI", ShowPage<RolePages::Equipment>},
    {"OnSkillButton", "RoleGUI", TogglePage<RolePages::Skills>},
    {"OnRoleButton", "RoleGUI", TogglePage<RolePages::Equipment>},
    {"OnHeroPakageWindow", "HeroPackage", WithHero},
    {"OnHeroPropWindow", "HeroGUI",
     [](std::string_view window) {
         if (Managers::Role()->GetPlayerHeroGUID() != 0)
             PagedWindow::Toggle(window, HeroPages::Properties);
     }},
    {"OnSummonHero", "", [](std::string_view) { SummonHero(); }},
    {"OnRide", "", [](std::string_view) { PlayerControls::Ride(); }},
    {"OnAttackMode", "", [](std::string_view) { ChangeAttackMode(); }},
    {"OnSoundMute", "", [](std::string_view) { MuteAll(); }},
    {"OnTradeBtn", "", [](std::string_view) { AskToTrade(); }},
    {"OnShowHide", "",
     [](std::string_view) { Managers::Role()->SetHideOtherPlayer(!Managers::Role()->m_HideOtherPlayer); }},
    {"OnShowHideFamilyPlayer", "", [](std::string_view) { ShowHide(&RoleVisibility::m_HideFamilyPlayer); }},
    {"OnShowHideOtherMonster", "", [](std::string_view) { ShowHide(&RoleVisibility::m_HideOtherMonster); }},
    {"OnHeroListWindow", "英雄列表", ToggleForm},
    {"OnHeroLockTarget", "", [](std::string_view) { LockHerosTarget(); }},
    {"OnHeroDoJoinHit", "", [](std::string_view) { HitTogether(); }},
    {"OnChangeHeroState", "",
     [](std::string_view) {
         if (PlayerSelf* self = PlayerSelf::Get())
             self->Hero.ChangeHeroState();
     }},
    {"OnSetHeroDefend", "", [](std::string_view) { GuardByHero(); }},
    {"OnDealWithTeamInviteReq", "", [](std::string_view) { Answer("组队请求消息"); }},
    {"QuiteGame", "", [](std::string_view) { LeaveGame::QuiteGame(); }},
    {"QuiteToLogin", "", [](std::string_view) { LeaveGame::QuiteToLogin(); }},
};

// A command's name as a part of its type, since members of the scripts' objects are plain functions.
template <size_t Size>
struct Name {
    char text[Size];
    constexpr Name(const char (&name)[Size]) { std::copy_n(name, Size, text); }
};
template <Name name, Name command = name>
ScriptMember Script()
{
    return Member(name.text, [] { GameWndLibAPI::Run(command.text); });
}

const ClMembers s_requests = {Script<"OnDealWithTeamInviteReq">()};

const ClMembers s_members = {
    Script<"OnFriendWindow">(),
    Script<"OnVIPWindow">(),
    Script<"OnPaymentWindow">(),
    Script<"OnQuestWindow">(),
    Script<"OnSettingWindow">(),
    Script<"OnGameMallWindow">(),
    Script<"OnTeamBtn">(),
    Script<"OnFamilyWindow">(),
    Script<"OnMailWindow">(),
    Script<"OnCampaignWindow">(),
    Script<"OnGameSettingWindow">(),
    Script<"OnRankWindow">(),
    Script<"OnDefendWindow">(),
    Script<"OnSkillWindow">(),
    Script<"OnRoleWindow">(),
    Script<"OnSummonHero">(),
    Script<"OnRide">(),
    Script<"OnAttackMode">(),
    Script<"OnTradeBtn">(),
    Script<"OnShowHide">(),
    Script<"OnHeroPakageWindow">(),
    Script<"OnHeroListWindow">(),
    Script<"OnHeroLockTarget">(),
    Script<"OnHeroDoJoinHit">(),
    Script<"OnChangeHeroState">(),
    Script<"OnSetHeroDefend">(),
    Script<"OnOpenCampaign", "OnCampaignWindow">(),
    Script<"OnEhanceRolePreperyWindow">(),
    Script<"OnShowHideFamilyPlayer">(),
    Script<"OnShowHideOtherMonster">(),
    Script<"OnCBGDealerWnd">(),
    Script<"OnHeroPropWindow">(),
    Script<"OnOpenTop">(),
    Member("OnAchieveWindow", [] {}), // scripts have one of their own
    Member("OnShowHideEx",
           [](bool onlyOwnGuild) {
               if (onlyOwnGuild)
                   ShowHide(&RoleVisibility::m_HideSelfGuildPlayer);
               else
                   GameWndLibAPI::Run("OnShowHide");
           }),
};

} // namespace

bool GameWndLibAPI::Run(std::string_view name)
{
    const auto found = std::ranges::find(kCommands, name, &Command::name);
    if (found == std::end(kCommands))
        return false;
    found->run(found->window);
    return true;
}

void GameWndLibAPI::OpenSkillSet(int page)
{
    PlayerControls::m_PrepareSkillID = -1;
    PagedWindow::Show("RoleGUI", page);
}
