// A key of the log-in's keyboard on the screen.
#pragma once

#include "game/gui/controls/wnd_button.h"

class KeyboardButton : public RDWndButton {
public:
    using RDWndButton::RDWndButton;
};
