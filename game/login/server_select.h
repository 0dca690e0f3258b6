// The choice of a server and of the way to log in. An account that logged in before goes on by itself, after a moment
// in which the player can say otherwise.
#pragma once

#include "game/login/login_window.h"

#include <cstdint>

class ServerSelect : public LoginWindow {
public:
    explicit ServerSelect(const std::string& ID);

    void DoSelectServer(int index); // logs in with an account and password
    void DoQuite();                 // tells the game server
    // The player agrees to fights between players anywhere.
    void SaveConfirmPKSetting();

    void UpDatedataM() override;

private:
    void BindButtons();
    void BeginByItself();
    void AccountLogin();
    void WeChatLogin();
    void PhoneLogin();
    void CountDown();
    void ChangeAccount();
    void ShowKinds(bool show); // the buttons of the ways to log in
    void ShowCheck(bool show); // the panel of the account that goes on by itself
    bool HasAgreed() const;
    void StepLogo();

    bool m_UsePlatformLogin;
    bool m_AutoLoginStatus = false; // counting down
    bool m_ServerBtnPressed = false;
    uint32_t m_AutoStartTick = 0, m_ServerBtnClickTime = 0, m_WndStartTick = 0; // game clock
    int m_WndStartCount = 0;
    int64_t m_SrcImageID = 0;
};
