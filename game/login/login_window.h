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
    void OnPress(std::string_view control, std::function<void()> call);
    void ShowControl(std::string_view control, bool show);
    void EnableControl(std::string_view control, bool enable);
    void SetControlText(std::string_view control, std::string text);
    std::string ControlText(std::string_view control) const;
    template <class T>
    T* Control(std::string_view control) const
    {
        return dynamic_cast<T*>(GetChildM(control));
    }
};
