// What the answers to boxes about the account and the connection do, and those boxes themselves.
#include "game/data/language_texts.h"
#include "game/framework/managers.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/login/auto_login_handle.h"
#include "game/login/leave_game.h"
#include "game/net/net_manager.h"
#include "game/player/player_controls.h"
#include "game/scene/game_scene_manager.h"
#include "game/session/account_setting.h"
#include "game/session/game_status.h"

#include "engine/core/main_thread.h"
#include "engine/core/world.h"

namespace {

constexpr const char* kNetBox = "NetMessageBox"; // of all trouble with the connection

// From there he may log in as somebody else, so nothing goes on as the role that he played.
void ToServers()
{
    AutoLoginHandle::Instance().HandleError();
    Managers::Scene()->StopSounds();
    GUIFormManager::Instance().CloseAllSenceGUI();
    GameStatus& status = GameStatus::Instance();
    status.m_IsQuitingGame = true;
    status.m_IsEnterGame = status.m_TryReConnectGate = false;
    Client::Instance().FSM.Transition(GameState::SelectServer);
}

void LogInAgain()
{
    GameStatus& status = GameStatus::Instance();
    if (AccountSettingDataPool::Instance().GetAccountSetting().m_LastLoginAccoutType != LOGIN_ACCOUT ||
        !status.m_OemPlatform.empty() || status.m_PlayerSelfID == 0)
        return ToServers();
    status.m_IsEnterGame = false;
    ReLogin::m_DoAutoReLogin = ReLogin::InGame;
    ReLogin::m_SelcetRoleGUID = status.m_PlayerSelfID;
    AutoLoginHandle::Instance().DoReLogin();
}

void GiveUp()
{
    AutoLoginHandle::Instance().HandleError();
    if (Client::Instance().FSM.CurrentStateID() != GlobalAction::SelectServer)
        LeaveGame::DoQuiteToLogin();
    Client::Instance().FSM.Transition(GameState::SelectServer);
    PlayerControls::SetAutoAttac(false);
}

MessageBox& ShowNetBox(const std::string& text, MESSAGE_TYPE type, MESSAGE_STYLE style)
{
    auto* const box = new MessageBox(kNetBox, type, style);
    box->SetMessageText(text);
    return *box;
}

void ShowNotice(NetManager::Notice notice)
{
    // When the box is done with its press: it goes with the game.
    const auto quit = [](EventDataD&) { engine::MainThread::Post([] { engine::World::The().RequestQuit(); }); };
    switch (notice) {
    case NetManager::Notice::KickedOff:
        return MessageBox::Tell(LanguageText(351), KICKOFF_FROMSERVER);
    case NetManager::Notice::Retry:
        MessageBox::SetNeedShow(MESSAGE_NETTEST, false); // nobody can wish it away
        ShowNetBox("无可用网络连接, 是否重试?", MESSAGE_NETTEST, MESSAGE_STYLE_OKCANCEL);
        return;
    case NetManager::Notice::Merged: {
        MessageBox& box =
            ShowNetBox("服务器正在维护或已合区，请退出应用稍后重新进入", MESSAGE_DEFAULT, MESSAGE_STYLE_OKCANCEL);
        box.SetOnCloseOK(quit);
        box.SetOnCloseCancel(quit);
        return;
    }
    case NetManager::Notice::ClockTrouble:
        ShowNetBox(LanguageText(433), MESSAGE_DEFAULT, MESSAGE_STYLE_NULL);
    }
}

void CloseNetBox()
{
    RDWndBase* const desktop = UIManager::The().GetDeskTopM();
    if (RDWndBase* const box = desktop ? desktop->FindChildM(kNetBox) : nullptr)
        box->CloseM();
}

template <void (*Act)()>
void Answer(MessageBox&)
{
    Act();
}

const bool s_fillsShowNotice =
    NetManager::ShowNotice.Fill(ShowNotice) && NetManager::CloseNetMessageBox.Fill(CloseNetBox) &&
    MessageBox::FillOk(KICKOFF_FROMSERVER, Answer<ToServers>) &&
    MessageBox::FillOk(MESSAGE_RELOGIN, Answer<LogInAgain>) &&
    MessageBox::FillOk(MESSAGE_NETTEST, [](MessageBox&) { Managers::Net()->DoReconnet(); }) &&
    MessageBox::FillCancel(MESSAGE_NETTEST, Answer<GiveUp>) &&
    MessageBox::FillOk(MESSAGE_AUTOATTAC, [](MessageBox&) { PlayerControls::SetAutoAttac(true); }) &&
    MessageBox::OnAnyCancel.Fill([] { LeaveGame::m_KwzCannotOpenUrl = false; });

} // namespace
