// Plain files of settings that ship with the programs: lines of `name = value`; "#" starts a comment line.
#pragma once

#include <functional>
#include <map>
#include <string>

namespace common {

// Answers an error text, empty when all went well; on an error the values stay as they were.
std::string ReadValueFile(const std::string& path, std::map<std::string, std::string, std::less<>>& values);

} // namespace common
