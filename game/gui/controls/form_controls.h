// The controls that forms describe: how each kind is made, and what its attributes do.
#pragma once

#include "game/gui/form_values.h"

// In the state that the attributes start from. None for a kind that isn't built yet.
RDWndBase* MakeFormControl(const CTRL_DEFINE::Kind& kind, const std::string& ID, RDWndBase* parent,
                           const FormValues& values);
// Attributes, events, and as properties of the window whatever else there is. A window of another class only takes what
// all windows do.
void UpdateFormControl(RDWndBase& window, const CTRL_DEFINE::Kind& kind, const FormValues& values);
