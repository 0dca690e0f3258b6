// The manager of players, monsters, NPCs and dropped items.
#pragma once

#include "game/framework/managers.h"

class RoleManager : public Manager {
public:
    void OnEnterGame() {}
    void OnExitGame() {}
    void RemoveAllRolesExceptMe() {}
};
