// Where a benchmark's game keeps its files: a folder of its own that goes with it.
#pragma once

#include "engine/core/device.h"

#include <fmt/format.h>

#include <filesystem>
#include <string>

#include <unistd.h>

struct OwnFolder {
    const std::string path =
        (std::filesystem::temp_directory_path() / fmt::format("halvric-bench-{}", ::getpid())).string();

    OwnFolder() { engine::Folders::Set(path, path); }
    ~OwnFolder() { std::filesystem::remove_all(path); }
};
