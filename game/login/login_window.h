// What the windows before the world have in common: a script of the window's name builds its controls, and the window
// finds them by their names. A control that the script leaves out is passed over.
#pragma once

#include "game/gui/wnd_base.h"

#include <functional>
#include <string>
#include <string_view>

class LoginWindow : public RDWndBase {
public:
    // On the desktop unless it has a parent.
    explicit LoginWindow(const std::string& ID, RDWndBase* parent = nullptr);

protected:
    // Controls are named by their paths: "AutoLoginWnd\\TickHint".
    bool OpenScript(std::string_view name);
};
