// Marks what a caller may already ask for but nobody has built. `grep -rn NotBuilt` lists what is left.
#pragma once

#include <string_view>

// Logs once for each text.
void NotBuilt(std::string_view what);
