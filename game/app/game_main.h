// The root behaviour: the start scene carries it, and the whole game hangs on it.
#pragma once

#include "engine/core/behaviour.h"

class GameMain : public engine::Behaviour {
public:
    void OnWake() override;
};
