// The manager of skill effects.
#pragma once

#include "game/framework/managers.h"

class MagicManager : public Manager {
public:
    void OnExitGame() {}
};
