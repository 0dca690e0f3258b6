#include "game/login/account_window.h"

#include "common/text.h"
#include "game/data/language_texts.h"
#include "game/framework/managers.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/login/age_limit.h"
#include "game/login/auto_login_handle.h"
#include "game/login/login_gui.h"
#include "game/login/server_select.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_manager.h"
#include "game/player/tools.h"
#include "game/session/game_status.h"

namespace {

template <class Call>
void ForEachAccountWindow(Call call)
{
    if (RDWndBase* const desktop = UIManager::The().GetDeskTopM())
        desktop->ForEachChild([&](RDWndBase& window) {
            if (auto* const open = dynamic_cast<AccountWindow*>(&window))
                call(*open);
        });
}

const bool s_fillsIsAccountPassword = RDWndEdit::IsAccountPassword.Fill([](const RDWndEdit& edit) {
    const LoginGUI* const login = GUIFormManager::Instance().GetClass<LoginGUI>();
    bool isPassword = login && login->IsPassWordEdit(&edit);
    ForEachAccountWindow([&](const AccountWindow& window) { isPassword |= window.IsPassWordEdit(&edit); });
    return isPassword;
});

} // namespace

AccountWindow::AccountWindow(const std::string& ID, const char* panel, std::initializer_list<const char*> passwords)
    : GameWindow(ID), m_passwords(passwords.begin(), passwords.end())
{
    if (!Build(panel) || !GetChildM(panel))
        return;
    m_panel = panel;
    Centre();
    ModifyWndProperty(this, WndMovable | WndPopup);
}

void AccountWindow::CloseAll()
{
    ForEachAccountWindow([](AccountWindow& window) { window.CloseM(); });
}

bool AccountWindow::IsPassWordEdit(const RDWndBase* edit) const
{
    return edit && IsBuilt() &&
           std::ranges::any_of(m_passwords, [&](const std::string& name) { return GetChildM(At(name)) == edit; });
}

// ---- Controls

void AccountWindow::HideHint(std::string_view edit, std::string_view hint)
{
    OnChildUp(At(edit), [this, name = At(hint)] { ShowChild(name, false); });
}

std::string AccountWindow::AccountIn(std::string_view edit) const
{
    return std::string(common::Trimmed(ChildText(At(edit))));
}

bool AccountWindow::CheckPhone(const std::string& phone) const
{
    if (!Tools::CheckPhone(phone))
        MessageBox::Tell(LanguageText(331));
    return Tools::CheckPhone(phone);
}

bool AccountWindow::CheckCode(const std::string& code) const
{
    if (!Tools::CheckPhoneVerifyCode(code))
        MessageBox::Tell(LanguageText(330));
    return Tools::CheckPhoneVerifyCode(code);
}

void AccountWindow::MarkCodeButton(std::string_view button, bool isSent)
{
    if (RDWndBase* const found = GetChildM(At(button)))
        found->AddWndProperty("code", isSent ? "1" : "0");
}

// ---- Where it goes on

void AccountWindow::ShowReply(const GatewayReply& reply) const
{
    MessageBox::Tell(reply.message);
}

void AccountWindow::Prompt(int text)
{
    LuaManager::CallFunction("win_msg_up", LanguageText(text));
}

void AccountWindow::ShowAgeLimit()
{
    GUIFormManager::Instance().ShowClass<AgeLimit>();
}

// The servers' greeting logs in with the account, or the choice of servers does.
void AccountWindow::LogIn(const std::string& account, const std::string& password)
{
    AutoLoginHandle& login = AutoLoginHandle::Instance();
    login.SaveUserName(account);
    login.SavePassword(password, account);
    GameStatus::Instance().firstTimeToLaunchGame = true;
    if (ServerSelect* const servers = GUIFormManager::Instance().GetClass<ServerSelect>()) {
        GameStatus::Instance().autoLogin = true;
        return servers->DoSelectServer(0);
    }
    login.m_RegisterAndLogin = true;
    login.SetUserNameAndPwd(account, password);
    Managers::Net()->NetInit();
    Managers::Net()->ConnectToServer();
}

void AccountWindow::LeadBack(std::initializer_list<const char*> controls)
{
    SetIsESCClose(true);
    for (const char* const back : controls)
        OnChildUp(At(back), [this] { BackToLogin(); });
}

void AccountWindow::BackToLogin()
{
    CloseM();
    if (ServerSelect* const servers = GUIFormManager::Instance().GetClass<ServerSelect>())
        return servers->DoSelectServer(0);
    Managers::Net()->NetInit();
    Managers::Net()->ConnectToServer();
    GUIFormManager::Instance().ShowClass<LoginGUI>();
    if (LoginGUI* const login = GUIFormManager::Instance().GetClass<LoginGUI>())
        login->showLogin(); // it was there all the time
}
