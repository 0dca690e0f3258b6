// What the login server says of the player's real name, and whether he may play with it.
#pragma once

#include "game/base/singleton.h"

#include <string>

class IdCardVerify : public Singleton<IdCardVerify> {
public:
    std::string m_AccountId; // of the current login
    std::string m_Index;     // the server's token for the check; secret
    int m_RealnameStatus = 0;

    // After the login: on to the roles, or to what the status asks for.
    void CheckIdentity();
    void CompleteAnti(); // on to the roles
};
