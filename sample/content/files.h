// Whole files for the commands: what fails throws a text that names the file.
#pragma once

#include <string>
#include <string_view>

namespace sample {

std::string ReadOrThrow(const std::string& path);
void WriteOrThrow(const std::string& path, std::string_view bytes);

} // namespace sample
