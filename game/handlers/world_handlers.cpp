#include "game/handlers/world_handlers.h"

#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/not_built.h"
#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/data/map_tables.h"
#include "game/data/quest_tables.h"
#include "game/framework/managers.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/auto_login_handle.h"
#include "game/login/bind_phone.h"
#include "game/login/cloud_play.h"
#include "game/login/create_role.h"
#include "game/login/leave_game.h"
#include "game/login/platform_server.h"
#include "game/login/select_role.h"
#include "game/login/title_music.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/net/net_cloud_session.h"
#include "game/net/net_manager.h"
#include "game/net/net_module.h"
#include "game/platform/cloud_player_data_report.h"
#include "game/platform/payment.h"
#include "game/player/game_manager.h"
#include "game/player/player_self.h"
#include "game/protocol/chat_messages.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/handlers.h"
#include "game/protocol/map_messages.h"
#include "game/protocol/role_messages.h"
#include "game/protocol/session_messages.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/record_manager.h"
#include "game/scene/sound_manager.h"
#include "game/session/cloud_config.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/settings/auto_battle_config.h"
#include "game/settings/basic_setting.h"
#include "game/settings/custom_data.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/graphics_setting.h"
#include "game/settings/hot_key_manager.h"
#include "game/settings/item_setting.h"
#include "game/stores/achieve_data.h"
#include "game/stores/chat_data.h"
#include "game/stores/family_data.h"
#include "game/stores/main_quest.h"
#include "game/stores/prompts.h"
#include "game/stores/server_notices.h"

namespace {

using namespace protocol;

GlobalFSM& States()
{
    return Client::Instance().FSM;
}

// To the controller of a cloud device, who reads the texts.
void Report(int state, std::string_view what)
{
    Managers::Net()->CloudReport(state, fmt::format("F(ClientGSImpl:{}", what));
}

// Whoever was killed a short while ago is out because of that.
void ReportExit(int state, bool mayBeDeath, std::string_view what, std::string details)
{
    constexpr uint32_t kShort = 89999; // milliseconds
    const CloudConfig& cloud = CloudConfig::Instance();
    const PlayerSelf* const self = PlayerSelf::Get();
    const uint32_t gone = TimerManager::Instance().g_curTime - cloud.died_tick;
    std::string killer;
    if (mayBeDeath && (!self || !self->IsAlive() || (cloud.died_tick != 0 && gone <= kShort))) {
        state = 10515;
        details = fmt::format("[Death Exit] killer_name:{}, {}", cloud.killer_name, details);
        killer = nlohmann::json{{"killer_name", cloud.killer_name}}.dump();
    }
    Managers::Net()->CloudLog(fmt::format("ClientGSImpl:{} {}", what, details));
    Managers::Net()->CloudReport(state, fmt::format("F(ClientGSImpl:{}) {}", what, details), killer);
}

// ---- The way in

void EnterFailed(const EnterGSAck& ack)
{
    CDebug::LogError("进入游戏场景失败：{0}", ack.errmsg);
    GameStatus& status = GameStatus::Instance();
    status.m_IsEnterMap = status.m_WaitEnterGame = status.m_TryReConnectGate = false;
    Managers::Net()->Disconnect();
    Report(10506, fmt::format("OnRecv_EnterGSAck) game net disconnected for EnterGS failed, entertype:{}, errcode:{}, "
                              "errmsg:{}, errdesc:{}",
                              ack.entertype, ack.errcode, ack.errmsg, CErrInfo::GetErrDesc(ack.errcode)));
    MessageBox::Tell(common::FillText(LanguageText(524), {ack.errmsg}), KICKOFF_FROMSERVER);
}

void EnterRole(u64 guid)
{
    RoleManager& roles = *Managers::Role();
    roles.ReCreatePlayerInstance(guid);
    const auto name = roles.m_RoleNameMap.find(guid);
    if (Player* const self = roles.GetPlayerSelf(); self && name != roles.m_RoleNameMap.end())
        self->SetName(name->second);
}

// A cloud device has what the scripts kept for the role where it came from.
void TakeCustomDataFromPhone()
{
    const CloudGameConfig* const config = CloudConfig::Instance().GetCloudConfigPtr();
    if (!config || (config->customNumbers.empty() && config->customTexts.empty()))
        return;
    PlayerSelfCustomData& custom = PlayerSelfCustomData::Own();
    for (const auto& [key, value] : config->customNumbers)
        custom.SetINTData(key, value);
    for (const auto& [key, value] : config->customTexts)
        custom.SetStringData(key, value);
    custom.Save();
}

// After the choice of a role, not when the map's server changes.
void EnterFirst(const EnterGSAck& ack)
{
    const bool isInWorld = States().CurrentStateID() == GlobalAction::InGame;
    if (isInWorld)
        Managers::Game()->OnExitGame();
    Leave(Owner::Role); // something may still have come for the last one
    GameStatus& status = GameStatus::Instance();
    status.m_HasEnterGS = status.m_TryReConnectGate = true;
    status.m_PlayerSelfID = ack.roleguid;
    PlayerSelfCustomData::Own().Load(ack.roleguid);
    TakeCustomDataFromPhone();
    if (status.m_ToggleAutoBattleLogic)
        CustomAutoBattleConfiguration::LoadOwn();
    HotKeyManager::Instance().LoadConfig();
    status.m_AutoPopCampaign = GameSettingParse::Instance().GetGameBasicSetting()->m_AutoPopCampaign;
    const GameItemSettingData* const items = GameSettingParse::Instance().GetGameItemSettingData();
    status.m_PickUpAllItem = items->m_PickAllItem;
    status.m_ShowAllItemName = items->m_ShowAllItemName;
    if (isInWorld)
        Managers::Game()->OnEnterGame();
    else
        States().Transition(GameState::InGame);
    EnterRole(ack.roleguid);
    GameGraphicsQualityConfigDataPool::Instance().ApplyStored(); // to the world's own camera
    GuiCalls::OpenMainInterface();
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ONLOGIN, CloudMode::CloudClient);
}

void OnRecv_EnterGSAck(EnterGSAck& ack)
{
    GameStatus& status = GameStatus::Instance();
    if (ack.errcode == ERR_OK) {
        CDebug::Log("进入游戏场景");
        status.m_ShowSelectRole = true;
        GUIFormManager::Instance().CloseClass<CreateRole>();
        GUIFormManager::Instance().CloseClass<SelectRole>();
        StopTitleMusic();
        status.m_IsEnterGame = status.m_WaitPlayerSelfAppear = true;
        LeaveGame::m_KwzCannotOpenUrl = false;
        OfferCloudPlay();
        Modules::Net()->Send(Voice2TextAuthReq());
    }
    CDebug::Log("Enter Game Server");
    PlatformServer::Instance().OnEnterGame(ack.errcode == ERR_OK);
    status.m_AutoPopCampaign = status.m_IsQuitingGame = status.m_NetInitEnd = false;
    if (ack.errcode != ERR_OK)
        return EnterFailed(ack);
    if (ack.entertype == 0) {
        EnterFirst(ack);
    } else {
        EnterRole(ack.roleguid);
        status.m_IsEnterMap = false;
    }
    status.m_WaitEnterGame = false;
    Modules::Net()->Send(AgentKeyReq());
    if (BindPhoneWnd2::IsWanted())
        GUIFormManager::Instance().ShowClass<BindPhoneWnd2>();
    Report(10200, "OnRecv_EnterGSAck) game enter gs ok");
    NetCloudSession::Instance().SwitchNextStage();
}

void OnRecv_EnterMapNtf(EnterMapNtf& ntf)
{
    constexpr int kEntered = 354;           // text
    constexpr uint32_t kAskingPause = 5000; // milliseconds
    CDebug::Log("进入地图: {0}", ntf.logic);
    CloudPlayerDataReport::Instance().EnterMap();
    GameStatus& status = GameStatus::Instance();
    status.m_PopCampaignSecondPage |= std::exchange(status.m_AutoPopCampaign, false);
    FamilyDataMgr::Instance().InitFamilyData();
    const MapDB* const map = MapDBMgr::Instance().GetByKeyName(ntf.logic);
    const bool isThere = Managers::Game()->OnEnterMap(ntf.logic, ntf.mapcode) && map; // which tells the player
    Managers::Net()->CloudLog(fmt::format("ClientGSImpl:EnterMapNtf map:{} load:{}", ntf.logic, isThere));
    if (!isThere)
        return Report(10301, fmt::format("EnterMapNtf) game map({}) load failed", ntf.logic));
    Report(10300,
           fmt::format("EnterMapNtf) game map(key:{} logic:{} name:{}) load ok", map->KeyName, map->Logic, map->Name));
    Managers::Role()->OnJumpMap();
    status.m_IsEnterMap = true;
    status.m_LittleMapID = map->MiniMap;
    status.m_ForbidShowBigMap = map->ForbidShowBigMap == 1;
    if (PlayerSelf* const self = PlayerSelf::Get())
        self->m_FightOnHorse = map->FightOnHorse != 0;
    const int32_t rounds = Managers::Scene()->GetMapBGMLoopCount(ntf.logic);
    Managers::Sound()->SetBGMLoopCount(rounds >= 1 ? rounds : map->SoundLoopCount);
    Managers::Scene()->PlayBGM(map->SoundInfo);
    Prompts::Show(PromptKind::ChatLine, LanguageText(kEntered) + map->Name);
    GuiCalls::OpenMainInterface();
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ONENTERMAP, map->KeyName, 0, 0);
    AchieveDataMgr::AchieveStateQueryReq();
    static Owned<Owner::Role, uint32_t> asked;
    const uint32_t now = TimerManager::Instance().g_curTime;
    if ((asked == 0 || now - asked > kAskingPause) && AskForMainQuest())
        asked = now;
}

// A MoveNtf brings him back to life.
void OnRecv_PlayerReliveAck(PlayerReliveAck& ack)
{
    Managers::Net()->CloudLog(fmt::format("ClientGSImpl:OnRecv_PlayerReliveAck relive_type:{} success:{}",
                                          ack.relive_type, ack.error_code == 0));
}

void OnRecv_MapBossRefreshListAck(MapBossRefreshListAck& ack)
{
    BossView::TellAll([&](BossView& view) { view.OnBossList(ack.json); });
}

void OnRecv_CaptchaReq(CaptchaReq& question)
{
    ServerNotices::AskPicture(question);
}

void OnRecv_AgentKeyAck(AgentKeyAck& ack)
{
    Payment::DecodeKey(ack.key);
}

// ---- The way out

void OnRecv_ExitGSAck(ExitGSAck& ack)
{
    GameStatus& status = GameStatus::Instance();
    if (ack.exittype != E_EXIT_LOGOUTGS) {
        const int state = ack.exittype == E_EXIT_FORCE_KICK ? 10510
                          : ack.exittype == E_EXIT_DBKICK   ? 10511
                          : ack.exittype == E_EXIT_GSKICK   ? 10512
                          : ack.exittype == E_EXIT_GTKICK   ? 10513
                                                            : 10516;
        ReportExit(state, ack.exittype == E_EXIT_GSKICK, "OnRecv_ExitGSAck",
                   fmt::format("exittype:{}, errcode:{}, errmsg:{}, errdesc:{}", ack.exittype, ack.errcode, ack.errmsg,
                               CErrInfo::GetErrDesc(ack.errcode)));
    }
    const auto toRoles = [] {
        GUIFormManager::Instance().CloseAllSenceGUI();
        States().Transition(GameState::SelectRole);
    };
    if (ack.errcode != ERR_OK) {
        CDebug::LogError("ExitGSAck: {0}", ack.errmsg);
        toRoles();
    } else {
        status.m_IsEnterGame = false;
        switch (ack.exittype) {
        case E_EXIT_DBKICK:
        case E_EXIT_GSKICK:
        case E_EXIT_GTKICK:
        case E_EXIT_FORCE_KICK:
            status.m_TryReConnectGate = false;
            Managers::Net()->Disconnect();
            MessageBox::Tell(LanguageText(356), KICKOFF_FROMSERVER);
            break;
        case E_EXIT_LOGOUTGS:
        case E_EXIT_NETERROR:
        case E_EXIT_RELOGIN:
            CDebug::Log("收到退出2");
            toRoles();
            break;
        case E_EXIT_EXITGS:
            CDebug::Log("收到退出1");
            status.m_TryReConnectGate = false;
            States().Transition(GameState::SelectServer);
            break;
        default:
            CDebug::Log("收到退出3");
        }
    }
    status.m_IsQuitingGame = false;
}

void OnRecv_KickRoleNtf(KickRoleNtf& ntf)
{
    CDebug::Log("收到踢人协议");
    GameStatus& status = GameStatus::Instance();
    status.m_TryReConnectGate = status.m_IsEnterGame = false;
    Managers::Net()->Disconnect();
    if (LuaManager::Instance().GetLuaGlobal("ShowKickRoleTip", true))
        MessageBox::Tell(ntf.errmsg.empty() ? std::string(CErrInfo::GetErrDesc(ntf.errcode)) : ntf.errmsg,
                         KICKOFF_FROMSERVER);
    else
        States().Transition(GameState::SelectServer);
    ReportExit(
        ntf.errcode == ERR_CLOUD_REPEATLOGIN ? 10514 : 10509, true, "OnRecv_KickRoleNtf",
        fmt::format("errcode:{}, errmsg:{}, errdesc:{}", ntf.errcode, ntf.errmsg, CErrInfo::GetErrDesc(ntf.errcode)));
}

// The role moves to the servers of another area, and the client follows.
void OnRecv_MigrateRoleDataNtf(MigrateRoleDataNtf& ntf)
{
    enum : u32 { kBegins = 1, kEnds = 2 };
    GameStatus& status = GameStatus::Instance();
    GameGUIDataBridge& scripts = GameGUIDataBridge::Instance();
    status.m_JumpServerStatus = 0;
    if (ntf.status == kBegins) {
        status.m_JumpServerStatus = 1;
        scripts.OnGameLuaEvent(LUA_EVENT_JUMPINFO, 1);
        FamilyDataMgr::Instance().ClearFamilyData();
    } else if (ntf.status == kEnds) {
        if (ntf.errcode == ERR_OK && status.m_IsQuitingGame) {
            States().Transition(GameState::SelectServer);
        } else if (ntf.errcode == ERR_OK) {
            status.m_JumpServerStatus = 2;
            ReLogin::m_SelcetRoleGUID = ntf.role_guid;
            AutoLoginHandle::Instance().DoJumpServer2(ntf.dst_zone_id);
        }
        scripts.OnGameLuaEvent(LUA_EVENT_JUMPINFO, 2, ntf.errcode == ERR_OK);
    }
}

} // namespace

void HandleWorldMessages()
{
    Handlers::On<EnterGSAck>(OnRecv_EnterGSAck);
    Handlers::On<EnterMapNtf>(OnRecv_EnterMapNtf);
    Handlers::On<PlayerReliveAck>(OnRecv_PlayerReliveAck);
    Handlers::On<MapBossRefreshListAck>(OnRecv_MapBossRefreshListAck);
    Handlers::On<CaptchaReq>(OnRecv_CaptchaReq);
    Handlers::On<AgentKeyAck>(OnRecv_AgentKeyAck);
    Handlers::On<ExitGSAck>(OnRecv_ExitGSAck);
    Handlers::On<KickRoleNtf>(OnRecv_KickRoleNtf);
    Handlers::On<MigrateRoleDataNtf>(OnRecv_MigrateRoleDataNtf);
    Handlers::On<Voice2TextAuthAck>([](Voice2TextAuthAck& ack) { Managers::Record()->SetTokenValue(ack.token); });
}
