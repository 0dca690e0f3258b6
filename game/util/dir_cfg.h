// Where the game's own folders are, below its data: paths as its files and bundles name them.
#pragma once

#include "game/base/door.h"

#include <cstdint>
#include <string>
#include <string_view>

class DirCfg {
public:
    static constexpr std::string_view CLIENT_DIR = "runtime/", CLIENT_DIR_ANDROID = "runtime_android/",
                                      MAP_DATA_DIR = "map/", UI_DIR = "ui/", Shader_DIR = "Shaders/",
                                      USER_DIR = "Users/", TASK_DIR = "task/";

    static std::string GetMapPath(std::string_view mapName) { return Join(MAP_DATA_DIR, mapName); }
    static std::string GetTestMapPath(std::string_view mapName) { return Join(MAP_DATA_DIR, "test/", mapName); }
    static std::string GetUserPath(std::string_view file) { return Join(USER_DIR, file); }
    // Of the player in the world; empty when there is none.
    static std::string GetRolePath(std::string_view file)
    {
        const uint64_t role = PlayerDBID();
        return role ? Join(USER_DIR, std::to_string(role), "/", file) : std::string();
    }
    static std::string GetUIPath(std::string_view file) { return Join(UI_DIR, file, ".lua"); }
    static std::string GetTaskPath(std::string_view file) { return Join(TASK_DIR, file); }

    static inline Door<uint64_t()> PlayerDBID{"the role that the player is in"};

private:
    template <class... Parts>
    static std::string Join(const Parts&... parts)
    {
        std::string path;
        (path.append(parts), ...);
        return path;
    }
};
