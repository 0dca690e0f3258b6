// Where the player tells his name and identity card, and a phone when the account has none yet.
#pragma once

#include "game/login/account_window.h"

#include <functional>
#include <string>

class NewAntiWnd : public AccountWindow {
public:
    explicit NewAntiWnd(const std::string& ID);

    void SetTips(const std::string& text);  // empty hides them
    void OnAnswer(const std::string& text); // of the check: it can be tried again
    void LeaveByKey() override { Close(); }

private:
    void Confirm();
    void SendCode();
    void BindPhone(const std::string& phone, const std::string& code, std::function<void()> then);
    void Close();

    bool m_AlreadyBindPhone = false, m_IsInGame = false;
};
