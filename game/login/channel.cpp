#include "game/login/channel.h"

#include "common/text.h"
#include "game/base/debug.h"
#include "game/framework/managers.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/ui_manager.h"
#include "game/login/leave_game.h"
#include "game/login/login_window.h"
#include "game/net/net_manager.h"
#include "game/platform/sdk_delegate.h"
#include "game/player/game_proc.h"
#include "game/session/game_status.h"

#include "engine/core/world.h"

namespace {

void Disconnect()
{
    GameStatus::Instance().m_TryReConnectGate = false;
    Managers::Net()->Disconnect();
}

void ToServers()
{
    Disconnect();
    Client::Instance().FSM.Transition(GameState::SelectServer);
}

void LeaveWorld()
{
    UIManager::The().CloseMobilePopupMenu();
    LeaveGame::DoQuiteToServerSelect();
}

void OnLogout()
{
    LeaveWorld();
    if (!GameStatus::Instance().m_OemPlatform.empty())
        ToServers();
}

void OnExit()
{
    if (GameStatus::Instance().m_IsEnterGame)
        return LeaveGame::DoQuiteGame();
    ToServers();
    engine::World::The().RequestQuit();
}

void OnSwitchAccount(const std::string& text)
{
    const ChannelLogin login = ChannelLogin::Read(text, "OnSwitchAccount");
    LeaveWorld();
    if (!login.succeeded)
        return;
    Disconnect();
    SDKDelegate::Instance().SwitchAccount(login);
}

// "name|id|token". The token is never logged.
void OnLoginResult(const std::string& text)
{
    const std::vector<std::string_view> parts = common::Split(text, '|');
    if (parts.size() < 3)
        return;
    CDebug::Log("onLoginResult userName = {0}, userId = {1}", parts[0], parts[1]);
    GameStatus& status = GameStatus::Instance();
    status.m_NickName = parts[0];
    status.m_UserNameStr = parts[1];
    status.m_UserTockenStr = parts[2];
    Managers::Net()->TestInitialize();
}

} // namespace

void HandleChannelCalls()
{
    PlatformSDK& phone = PlatformSDK::Instance();
    phone.On("OnLogout", [](const std::string&) { OnLogout(); });
    phone.On("OnExit", [](const std::string&) { OnExit(); });
    phone.On("OnSwitchAccount", OnSwitchAccount);
    phone.On("onLoginResult", OnLoginResult);
    GameProc::ThirdExit.Fill([] { PlatformSDK::Instance().ThirdExit(); });
}

bool OpenOwnLogin()
{
    if (!PlatformSDK::CallFlag("useTokenLoginFailureIsOpenLoginGUI"))
        return false;
    PlatformSDK::Instance().m_DonotUseThirdAccount = true;
    GameStatus& status = GameStatus::Instance();
    for (std::string* const known : {&status.m_PlatformName, &status.m_UserNameStr, &status.m_UserTockenStr,
                                     &status.m_NickName, &status.m_LoginUserName})
        known->clear();
    GUIFormManager::Instance().CloseAllSenceGUI();
    ToServers();
    Managers::Net()->NetInit();
    Managers::Net()->ConnectToServer();
    return true;
}
