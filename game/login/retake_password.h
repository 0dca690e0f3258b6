// A new password for whoever forgot his: the account gets a code, and the code sets the password.
#pragma once

#include "game/login/account_window.h"

#include <string>

class RetakePasswordWnd : public AccountWindow {
public:
    explicit RetakePasswordWnd(const std::string& ID);

private:
    void SendCode();
    void CheckFirstPage();
    void Confirm();
};
