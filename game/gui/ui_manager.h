// The manager of the windows.
#pragma once

#include "game/framework/managers.h"

class UIManager : public Manager {
protected:
    void OnUpdate() override;
};
