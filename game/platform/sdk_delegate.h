// A partner's channel: its login, its payments, and what it and the statistics hear of accounts and purchases. Main
// thread only.
#pragma once

#include "game/base/door.h"
#include "game/base/singleton.h"
#include "game/platform/platform_sdk.h"

#include <string>

class SDKDelegate : public Singleton<SDKDelegate> {
public:
    // The channel's user and application, for its own servers.
    std::string m_OpenID, m_AppID;

    void Login();
    void OnSDKLogin(const ChannelLogin& login);
    // Another account was chosen on the phone's side.
    void SwitchAccount(const ChannelLogin& login);

    // The local date and time, then a random number.
    static std::string GetOrderNo();

    void ReportLoginData(const std::string& userId) const;
    void ReportRegisterData(const std::string& userId, const std::string& userName) const;
    void ReportStartPayData(int money, const std::string& orderNo, const std::string& productName) const;
    void ReportFinishPayData(int money, int source, const std::string& orderNo, const std::string& productName) const;

    // One channel has its own codes, which the service for accounts turns into a login.
    static inline Door<void(const std::string& token, const std::string& appId)> QuickGetChannelCode{
        "logging in with a channel's code"};
};
