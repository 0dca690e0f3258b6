// New accounts: with a name of one's own, with a phone number that proves itself by a code, or with one tap.
#pragma once

#include "game/login/account_window.h"

#include <string>

class RegisterAccountWnd : public AccountWindow {
public:
    explicit RegisterAccountWnd(const std::string& ID);

private:
    void SendRegistration();
};

class RegisterPhoneWnd : public AccountWindow {
public:
    explicit RegisterPhoneWnd(const std::string& ID);

private:
    void SendCode();
    void SendRegistration();
};

// Draws a name and a password. They are shown once it worked, and their picture goes to the phone's album.
class QuickRegWnd : public AccountWindow {
public:
    explicit QuickRegWnd(const std::string& ID);
    void DrawPostM() override;

private:
    void DrawAccount();
    void SendRegistration();
    void OnReply(const GatewayReply& reply);
    void ShowAccount();
    static engine::Routine SavePicture();

    std::string m_Account, m_Password, m_RandomAccout;
    int m_CaptureFrame = 0; // frames until the picture is taken; 0: none
};
