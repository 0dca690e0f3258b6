// The manager of music and sounds.
#pragma once

#include "game/framework/managers.h"

class SoundManager : public Manager {};
