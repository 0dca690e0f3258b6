// The windows that show the controls, one for each family.
#pragma once

#include <vector>

struct ControlWindow {
    const char *button, *name;
    void (*open)();
};
const std::vector<ControlWindow>& ControlWindows();
