// The log-in with a phone number and a code by SMS. A number without an account gets one. Who logged in before has a
// token, which stands as stars in the place of the code until the field is touched.
#pragma once

#include "game/login/account_window.h"

#include <string>

class PhoneLoginWnd : public AccountWindow {
public:
    explicit PhoneLoginWnd(const std::string& ID);
    void LeaveByKey() override;

private:
    void SendCode();
    void AskForCode(const std::string& phone, Register::VerifyCode purpose);
    void Login();
    void OnReply(const GatewayReply& reply);
    void ShowForm(bool on); // or the panel of the login under way

    std::string m_PhoneNum;
    static inline std::string s_newNumber; // gets an account with its code, whichever window that is typed in
};
