// Whole files, for callers who can't go on without them.
#pragma once

#include "common/file.h"

#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

// Turns failures that the common file functions report by their result into std::runtime_error.
// Reading throws the caller's message or one that names the path; writing throws when the file
// couldn't be replaced.
inline std::string ReadOrThrow(const std::string& path, const std::string& fault)
{
    std::optional<std::string> bytes = common::ReadFile(path);
    if (!bytes)
        throw std::runtime_error(fault);
    return std::move(*bytes);
}

inline std::string ReadOrThrow(const std::string& path)
{
    return ReadOrThrow(path, "file not exist: " + path);
}

inline void WriteOrThrow(const std::string& path, std::string_view bytes)
{
    if (!common::ReplaceFile(path, bytes))
        throw std::runtime_error(path + " can't be written");
}
