#include "game/scene/record_manager.h"

GAME_CLASS(Manager, RecordManager)
