// The manager of players, monsters, NPCs and dropped items.
#pragma once

#include "game/framework/managers.h"

#include <cstdint>
#include <map>
#include <set>
#include <string>

class RoleManager : public Manager {
public:
    std::map<uint64_t, std::string> m_RoleNameMap; // the account's roles by their ids
    std::set<uint16_t> m_NeedIgnoreItems;          // templates that the bag has no room for; nobody reaches for them

    void OnEnterGame() {}
    void OnExitGame() {}
    void RemoveAllRolesExceptMe() {}
};
