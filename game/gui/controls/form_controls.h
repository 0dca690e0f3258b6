// The controls that forms describe: how each kind is made, and what its attributes do.
#pragma once

#include "game/gui/ctrl_define.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

class RDWndBase;

// Names and values of a control's attributes, as its element has them.
using FormValues = std::vector<std::pair<std::string, std::string>>;

// Empty when there is no such attribute.
std::string_view FindFormValue(const FormValues& values, std::string_view name);

// In the state that the attributes start from. None for a kind that isn't built yet.
RDWndBase* MakeFormControl(const CTRL_DEFINE::Kind& kind, const std::string& ID, RDWndBase* parent,
                           const FormValues& values);
// Attributes, events, and as properties of the window whatever else there is. A window of another class only takes what
// all windows do.
void UpdateFormControl(RDWndBase& window, const CTRL_DEFINE::Kind& kind, const FormValues& values);
