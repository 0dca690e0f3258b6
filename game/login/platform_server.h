// The maker's account and statistics services around a login: through whom the player came, how many log in, and what a
// partner's channel needs to log somebody in. Nobody waits for most of it. Main thread only.
#pragma once

#include "game/base/singleton.h"
#include "game/login/register.h"

#include <string>

class PlatformServer : public Singleton<PlatformServer> {
public:
    // After a login: the number of whoever brought the player is asked for, or told when it is known.
    void OnLogin();
    // After the role has entered the world.
    void OnEnterGame(bool succeeded);
    void SendLoginStatisticInfo() const;

    // The one channel whose logins need a code of the account service first. Its answer connects.
    void QuickGetChannelCode(const std::string& token, const std::string& appId) const;
    // Which payment the store of the phone wants for that amount; the session keeps the answer.
    void QueryAppStorePaySence(int amount) const;
    // Whether the account that logged in last has a phone; the session keeps the answer.
    void CheckBindPhone() const;

private:
    Register m_Tid, m_Binding; // both at a time
};
