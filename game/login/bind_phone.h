// A phone for an account: before the login, which follows at once, or in the middle of the game.
#pragma once

#include "game/login/account_window.h"

#include <string>

class PhoneBinding : public AccountWindow {
protected:
    PhoneBinding(const std::string& ID, const char* panel, const char* button);

private:
    // The account that logged in last, when it is kept. What is known already can't be changed.
    void FillInAccount();
    void FillIn(std::string_view edit, std::string_view hint, const std::string& text);
    void SendCode();
    void Bind();
    virtual std::string Password(const std::string& account) const = 0;
    virtual void OnBound(const std::string& account, const std::string& password) = 0;
    virtual void ShowFailure(const GatewayReply& reply) const = 0;
};

class BindPhoneWnd : public PhoneBinding {
public:
    explicit BindPhoneWnd(const std::string& ID);

private:
    std::string Password(const std::string&) const override { return ChildText(At("Password")); }
    void OnBound(const std::string& account, const std::string& password) override;
    void ShowFailure(const GatewayReply& reply) const override;
};

class BindPhoneWnd2 : public PhoneBinding {
public:
    explicit BindPhoneWnd2(const std::string& ID);

    // Whether the player is to be reminded when the world is entered.
    static bool IsWanted();

private:
    std::string Password(const std::string& account) const override;
    void OnBound(const std::string&, const std::string&) override;
    void ShowFailure(const GatewayReply& reply) const override { ShowReply(reply); }
};
