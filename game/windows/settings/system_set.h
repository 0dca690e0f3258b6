// The system's menu, and the screen's settings behind it.
#pragma once

#include "game/gui/controls/game_window.h"

#include <string>

class SystemSet : public GameWindow {
public:
    explicit SystemSet(const std::string& ID);

protected:
    void OnDestroy() override;
};

// Nothing holds before OK.
class VedioSet : public GameWindow {
public:
    explicit VedioSet(RDWndBase* parent);

private:
    void PrepareSizes();
    void Show(int size, bool isFullScreen, bool usesSkinFrame);
    void Store();
};
