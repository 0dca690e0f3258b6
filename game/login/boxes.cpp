#include "game/login/boxes.h"

#include "game/base/debug.h"
#include "game/data/language_texts.h"
#include "game/framework/managers.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/login/auto_login_handle.h"
#include "game/login/leave_game.h"
#include "game/login/login_window.h"
#include "game/net/net_manager.h"
#include "game/player/game_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/record_manager.h"
#include "game/session/account_setting.h"
#include "game/session/game_status.h"

#include "engine/core/main_thread.h"
#include "engine/core/world.h"

#include <utility>

namespace {

constexpr const char* kNetBox = "NetMessageBox"; // of all trouble with the connection

using Call = std::function<void()>;

class Box : public LoginWindow {
public:
    enum Buttons { None, Ok, OkCancel };

    Box(const std::string& ID, const std::string& text, Buttons buttons, Call ok, Call cancel) : LoginWindow(ID)
    {
        OpenScript("MessageBox");
        SetControlText("MessageText", text);
        ShowControl("MessageBox_OK", buttons != None);
        ShowControl("MessageBox_Cancle", buttons == OkCancel);
        if (RDWndBase* const button = GetChildM("MessageBox_OK"); button && buttons == Ok)
            button->SetPosM((GetSizeM().cx - button->GetSizeM().cx) / 2, button->GetPosM().y);
        Answer("MessageBox_OK", std::move(ok));
        Answer("MessageBox_Cancle", std::move(cancel));
        SetPosM((GetDeviceWidth() - GetSizeM().cx) / 2, (GetDeviceHeight() - GetSizeM().cy) / 2);
        UIManager::The().GetDeskTopM()->SetLocalZOrder(*this, 1001);
        UIManager::The().PushPopUpDialogM(*this);
        CDebug::Log("message box: {0}", text);
    }

private:
    void Answer(const char* button, Call call)
    {
        OnPress(button, [this, call = std::move(call)] {
            const Call act = call; // closing ends this one
            CloseM();
            if (act)
                act();
        });
    }
    void OnDestroy() override
    {
        UIManager::The().PopPopUpDialogM(*this);
        LoginWindow::OnDestroy();
    }
};

void ToServers()
{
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
    if (Client::Instance().FSM.CurrentStateID() != GlobalAction::SelectServer)
        LeaveGame::DoQuiteToLogin();
    Client::Instance().FSM.Transition(GameState::SelectServer);
}

void ShowNotice(NetManager::Notice notice)
{
    // When the box is done with its press: it goes with the game.
    const auto quit = [] { engine::MainThread::Post([] { engine::World::The().RequestQuit(); }); };
    switch (notice) {
    case NetManager::Notice::KickedOff:
        return ShowKickOffBox(LanguageText(351));
    case NetManager::Notice::Retry:
        return ShowQuestion(
            kNetBox, "无可用网络连接, 是否重试?", [] { Managers::Net()->DoReconnet(); }, GiveUp);
    case NetManager::Notice::Merged:
        return ShowQuestion(kNetBox, "服务器正在维护或已合区，请退出应用稍后重新进入", quit, quit);
    case NetManager::Notice::ClockTrouble:
        new Box(kNetBox, LanguageText(433), Box::None, {}, {});
    }
}

const bool s_filled = NetManager::ShowNotice.Fill(ShowNotice) &&
                      NetManager::CloseNetMessageBox.Fill([] { CloseBox(kNetBox); }) &&
                      GameManager::ShowMessage.Fill([](const std::string& text) { ShowBox(text); }) &&
                      RecordManager::ShowMessage.Fill([](const char* text) { ShowBox(text); });

} // namespace

void ShowBox(const std::string& text)
{
    ShowBoxThen(text, {});
}

void ShowBoxThen(const std::string& text, Call ok)
{
    new Box("MessageBox", text, Box::Ok, std::move(ok), {});
}

void ShowKickOffBox(const std::string& text)
{
    if (GameStatus::Instance().m_IsEnterGame)
        Managers::Scene()->StopSounds();
    new Box("MessageBox", text, Box::Ok, ToServers, {});
}

void ShowReLoginBox(const std::string& text)
{
    new Box("MessageBox", text, Box::Ok, LogInAgain, {});
}

void ShowQuestion(const std::string& name, const std::string& text, Call ok, Call cancel)
{
    new Box(name, text, Box::OkCancel, std::move(ok), std::move(cancel));
}

void CloseBox(const std::string& name)
{
    RDWndBase* const desktop = UIManager::The().GetDeskTopM();
    if (RDWndBase* const box = desktop ? desktop->FindChildM(name) : nullptr)
        box->CloseM();
}
