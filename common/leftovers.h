// What a program left behind that was ended in the middle of writing: half files under names that nobody asks for.
#pragma once

#include <string>

namespace common {

// Removes those below the folder. What a process that still runs is writing stays. Answers how many.
int RemoveLeftovers(const std::string& folder);

} // namespace common
