// Scripts that build windows.
#pragma once

#include <string_view>

class RDWndBase;

// Runs the script of that name, with or without ".lua", to build controls in the window. False when there is none.
bool OpenWindowScript(const RDWndBase& window, std::string_view name);

// The same by the layout of that name, or the script where the packs have none.
bool OpenWindowLook(RDWndBase& window, std::string_view name);
