// The manager of the windows.
#pragma once

#include "game/framework/managers.h"

class UIManager : public Manager {
public:
    void SetCanvasScaler() {}

protected:
    engine::Routine OnStart() override;
    void OnUpdate() override;
};
