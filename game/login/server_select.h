// The choice of a server and of the way to log in. An account that logged in before goes on by itself, after a moment
// in which the player can say otherwise.
#pragma once

#include "game/login/login_window.h"
#include "game/login/register.h"

#include <cstdint>
#include <memory>

class ServerSelect : public LoginWindow {
public:
    explicit ServerSelect(const std::string& ID);

    void DoSelectServer(int index); // logs in with an account and password
    void DoQuite();                 // tells the game server
    void Offer();                   // all ways to log in: nothing goes on by itself any more
    // The player agrees to fights between players anywhere.
    void SaveConfirmPKSetting();

    void UpDatedataM() override;
    void CloseM() override; // and the page that it opened

private:
    void BindButtons();
    void BeginByItself();
    void AccountLogin();
    void WeChatLogin();
    void AskMessenger(); // who the player is
    void OnMessengerReply(const GatewayReply& reply, bool wasSaved);
    void PhoneLogin();
    void OpenPhoneLogin();
    void SendPhoneToken();
    void OnPhoneReply(const GatewayReply& reply);
    void CountDown();
    void ChangeAccount();
    void ShowKinds(bool show); // the buttons of the ways to log in
    void ShowCheck(bool show); // the panel of the account that goes on by itself
    void ShowCheck(const std::string& name, const std::string& hint);
    void Wait(bool isSent, int textOfSilence); // for the register service
    void Give(const std::string& text);        // up: the player chooses again
    bool HasAgreed() const;
    void StepLogo();

    bool m_UsePlatformLogin;
    bool m_AutoLoginStatus = false; // counting down
    bool m_ServerBtnPressed = false;
    bool m_ChangePhoneNumFlag = false; // the phone goes on in a moment, unless the player says otherwise
    std::unique_ptr<Register> m_Register = std::make_unique<Register>(); // a new one forgets what was asked
    int m_textOfSilence = 0;                                             // while an answer is awaited
    uint32_t m_askedAt = 0, m_AccoutCheckInTime = 10000;
    uint32_t m_AutoStartTick = 0, m_ServerBtnClickTime = 0, m_WndStartTick = 0; // game clock
    int m_WndStartCount = 0;
    int64_t m_SrcImageID = 0;
};
