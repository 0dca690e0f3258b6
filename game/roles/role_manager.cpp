#include "game/roles/role_manager.h"

GAME_CLASS(Manager, RoleManager)
