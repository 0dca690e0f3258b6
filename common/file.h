// Whole files. Failures answer false or none and leave nothing half-written.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace common {

std::optional<std::string> ReadFile(const std::string& path);

// Writes beside the target first and renames over it, so a reader sees the old file or the whole new one. Makes the
// folder when it is missing. `mode` are the permissions of the new file.
bool ReplaceFile(const std::string& path, std::string_view bytes, unsigned mode = 0644);

} // namespace common
