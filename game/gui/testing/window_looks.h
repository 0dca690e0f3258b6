// Looks of windows for a test, found where the game's own are. Gone with the object.
#pragma once

#include "common/archive.h"
#include "common/file.h"
#include "game/util/files/path_utility.h"

#include <filesystem>
#include <span>
#include <string>
#include <string_view>

class WindowLooks {
public:
    // All of them are made by the same script.
    WindowLooks(std::string_view script, std::span<const char* const> windows)
        : m_file(PathUtility::GetResource3DPath("Lua/GUILayout.zip"))
    {
        common::ZipWriter pack;
        for (const char* const window : windows)
            pack.Add(std::string(window) + ".lua", script);
        std::filesystem::create_directories(std::filesystem::path(m_file).parent_path());
        common::ReplaceFile(m_file, pack.Finish());
    }
    ~WindowLooks() { std::filesystem::remove(m_file); }
    WindowLooks(const WindowLooks&) = delete;
    WindowLooks& operator=(const WindowLooks&) = delete;

private:
    const std::string m_file;
};
