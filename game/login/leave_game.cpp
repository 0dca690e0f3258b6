#include "game/login/leave_game.h"

#include "game/base/debug.h"
#include "game/base/not_built.h"
#include "game/data/language_texts.h"
#include "game/framework/managers.h"
#include "game/framework/timers.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/auto_login_handle.h"
#include "game/login/login_window.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/net/net_manager.h"
#include "game/net/net_module.h"
#include "game/platform/platform_sdk.h"
#include "game/player/game_proc.h"
#include "game/protocol/session_messages.h"
#include "game/scene/scene_loader.h"
#include "game/session/account_setting.h"
#include "game/session/game_status.h"
#include "game/stores/gui_data_manager.h"

#include "engine/core/device.h"
#include "engine/core/world.h"

namespace {

enum : int { kToLogin = 1, kQuits = 2 }; // for the scripts

bool ScriptsDecide(int way)
{
    if (!LuaManager::Instance().GetLuaGlobal("ModifyQuiteGameMethod", false))
        return false;
    LuaManager::CallFunction("OnQuiteGame", way);
    return true;
}

bool UsesPlatformLogin()
{
    return LuaManager::Instance().GetLuaGlobal("UsePlatformLogin", 0) != 0 &&
           AccountSettingDataPool::Instance().GetAccountSetting().m_LastLoginAccoutType != LOGIN_ACCOUT;
}

void ChooseAnew()
{
    AutoLoginHandle::Instance().HandleError(); // the way back into the world, too, ends here
    GameStatus::Instance().m_TryReConnectGate = false;
    Managers::Net()->Disconnect(); // it may be on its way
    Client::Instance().FSM.Transition(GameState::SelectServer);
}

// The server's answer leads on. Without a line there will be none, and one that has died unnoticed brings none either.
void GoOnAlone()
{
    constexpr const char* kFarewell = "FAREWELL";
    constexpr int kPatience = 30000; // milliseconds; a busy server needs them
    if (!Modules::Net()->IsConnected())
        return ChooseAnew();
    Modules::Timer()->DelTimer(kFarewell);
    Modules::Timer()->AddTimer(
        kFarewell,
        [](const std::string&) {
            if (GameStatus::Instance().m_IsQuitingGame &&
                Client::Instance().FSM.CurrentStateID() == GlobalAction::InGame)
                ChooseAnew();
        },
        kPatience, TimerEventType::Once);
}

// Asked for twice, so nothing asks again.
const bool s_leaves = GameProc::QuitGame.Fill(LeaveGame::DoQuiteGame);
const bool s_withoutScene = SceneLoader::LoadingFailed.Fill(LeaveGame::DoQuiteToServerSelect);

} // namespace

void LeaveGame::QuiteGame()
{
    if (GameStatus::Instance().IsKwz())
        m_KwzCannotOpenUrl = true;
    SaveSkillBar();
    if (!ScriptsDecide(kQuits))
        CampaignLeft(true);
}

void LeaveGame::QuiteToLogin()
{
    if (!ScriptsDecide(kToLogin))
        CampaignLeft(false);
}

void LeaveGame::SayGoodBye(int exitType)
{
    GUIDataManager::Instance().SaveSkillHotKeys();
    if (!GameStatus::Instance().m_IsSendExitGame)
        return;
    protocol::ExitGSReq request;
    request.exittype = uint8_t(exitType);
    Modules::Net()->Send(request);
}

void LeaveGame::EndWorld()
{
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ONQUITEGAME);
    GUIFormManager::Instance().CloseAllSenceGUI();
    GameStatus& status = GameStatus::Instance();
    status.m_IsQuitingGame = true;
    status.m_IsEnterGame = status.m_HasEnterGS = false;
}

void LeaveGame::DoQuiteToServerSelect()
{
    SaveSkillBar();
    if (GameStatus::Instance().m_IsSendExitGame)
        Modules::Net()->m_ShowTerminateMsgBox = false;
    SayGoodBye(protocol::E_EXIT_EXITGS);
    EndWorld();
    GoOnAlone();
}

void LeaveGame::DoQuiteToLogin()
{
    SaveSkillBar();
    SayGoodBye(protocol::E_EXIT_LOGOUTGS);
    EndWorld();
    GoOnAlone();
}

void LeaveGame::DoQuiteGame()
{
    if (GameStatus::Instance().m_LauncherType != LAUNCHER_TYPE_NORMAL)
        m_KwzCannotOpenUrl = true;
    SayGoodBye(protocol::E_EXIT_EXITGS);
    EndWorld();
    auto* const farewell = new MessageBox("QuiteGameMessageBox", MESSAGE_DEFAULT, MESSAGE_STYLE_NULL);
    farewell->SetMessageText(LanguageText(187));
    Managers::Net()->CloudLog(fmt::format("GameWndLibAPI:DoQuiteGame isSendExitGSReq = {}",
                                          GameStatus::Instance().m_IsSendExitGame ? "True" : "False"));
    Modules::Timer()->AddTimer(
        "destroyGame", [](const std::string&) { engine::World::The().RequestQuit(); }, 2000, TimerEventType::Once);
}

void LeaveGame::DoBackToServerSelect()
{
    GameStatus::Instance().m_TryReConnectGate = false;
    Managers::Net()->Disconnect();
    Client::Instance().FSM.Transition(GameState::SelectServer);
    ClearPlatformAccount();
}

void LeaveGame::ClearPlatformAccount()
{
    if (!GameStatus::Instance().m_OemPlatform.empty())
        engine::Host::Call("logout");
}

void LeaveGame::BackFromRoles()
{
    GameStatus& status = GameStatus::Instance();
    if (!status.m_OemPlatform.empty() || PlatformSDK::Instance().IsThirdPlatformLogin() || UsesPlatformLogin())
        return DoBackToServerSelect();
    if (!status.m_UserNameStr.empty() && !status.m_UserTockenStr.empty())
        return; // the launcher has decided who plays
    status.m_TryReConnectGate = false;
    Managers::Net()->Disconnect();
    Managers::Net()->NetInit();
    Managers::Net()->ConnectToServer();
    Client::Instance().FSM.Transition(GameState::Login);
}
