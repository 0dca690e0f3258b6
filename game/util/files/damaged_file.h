// What the game wrote and can't read any more isn't thrown away: whoever looks after it may still want it.
#pragma once

#include <string>

// Gives the file the further ending ".damaged", in place of an older one. Nothing happens without a file.
void SetAsideDamagedFile(const std::string& path);
