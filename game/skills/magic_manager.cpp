#include "game/skills/magic_manager.h"

GAME_CLASS(Manager, MagicManager)
