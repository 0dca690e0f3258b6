// The log-in with account and password. Whoever has logged in before is logged in again after four seconds. An account
// that the launcher handed over needs no form.
#pragma once

#include "game/login/login_window.h"
#include "game/login/register.h"

#include <cstdint>

class LoginGUI : public LoginWindow {
public:
    explicit LoginGUI(const std::string& ID);

    void LoginIN();
    // The account is online elsewhere: tries again by itself, or gives up and says so.
    void SetLoginError(int code);
    void LoginSucess();
    bool AutoLogin() const { return m_IsAutoLogin; }
    void showLogin();
    void SetLoginWndVisible(bool visible);
    void SetAutoLoginWndVisible(bool visible) { ShowChild("AutoLoginWnd", visible); }
    bool IsPassWordEdit(const RDWndBase* edit) const;
    void ResetAccoutAndPwd(); // offers the account that is remembered

    void UpDatedataM() override;
    void CloseM() override; // and the page that it opened
    bool OnKeyDownM(uint32_t key) override;

private:
    void BuildTokenForm();
    void BuildPasswordForm();
    void BeginCountDown();
    void CountDown();
    void GoBack(); // to the choice of servers
    template <class Window>
    void Leave();
    void RegisterAccount();
    void ToggleKeyboard();
    void HideKeyboard();
    static void LoginByPage();

    Register m_Register;

    bool m_IsAutoLogin = false;
    bool m_AutoLoginStatus = false; // counting down
    uint32_t m_AutoStartTick = 0;   // game clock
    WndRef m_hint;                  // while a page's login is checked
};
