#include "game/scene/sound_manager.h"

GAME_CLASS(Manager, SoundManager)
