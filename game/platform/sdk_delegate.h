// A partner's channel: its login, its payments, and what it and the statistics hear of accounts and purchases. Main
// thread only.
#pragma once

#include "game/base/door.h"
#include "game/base/singleton.h"
#include "game/platform/platform_sdk.h"

#include <cstdint>
#include <optional>
#include <string>

class SDKDelegate : public Singleton<SDKDelegate> {
public:
    // The channel's user and application, for its own servers.
    std::string m_OpenID, m_AppID;

    void Login();
    void OnSDKLogin(const ChannelLogin& login);
    // Another account was chosen on the phone's side.
    void SwitchAccount(const ChannelLogin& login);

    // What it wants to know of roles. Nothing is told without a channel, or a role in the world.
    struct Role {
        uint64_t id = 0;
        std::string name;
        int level = 0, gender = 0, job = 0, vip = 0;
        int64_t ingots = 0, experience = 0;
        uint64_t familyId = 0;
        std::string familyName;
    };
    void CreateRole(const Role& role, uint32_t server) const;
    void UpdateRole() const;
    // A purchase through the channel's own payment.
    void Pay(int money, const std::string& productId, const std::string& productName, const std::string& productDesc,
             int count, const std::string& customParam) const;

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
