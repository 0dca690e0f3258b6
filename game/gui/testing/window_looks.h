// Looks of windows for a test, found where the game's own are. Gone with the object. Their script may make simple
// controls by names alone:
//
//     Parts(top, { edits = "Name Price", buttons = "OK" }) -- also checks, lists, texts, items and images
#pragma once

#include "common/archive.h"
#include "common/file.h"
#include "game/util/files/path_utility.h"

#include <filesystem>
#include <span>
#include <string>
#include <string_view>

class WindowLooks {
    static constexpr std::string_view kParts = R"lua(
        function Each(names, make)
            for name in (names or ""):gmatch("%S+") do make(name) end
        end
        function Parts(top, parts)
            Each(parts.edits, function(name) GUI:EditCreate(top, name, 0, 0, 100, 20) end)
            Each(parts.buttons, function(name) GUI:ButtonCreate(top, name, 0, 0, 30) end)
            Each(parts.checks, function(name) GUI:CheckBoxCreate(top, name, 0, "", 0, 60) end)
            Each(parts.lists, function(name) GUI:ListBoxCreate(top, name, 0, 60, 300, 200) end)
            Each(parts.texts, function(name) GUI:RichEditCreate(top, name, 0, 60, 300, 200) end)
            Each(parts.items, function(name) GUI:ItemCtrlCreate(top, name, 0, 0, 90, 50, 50) end)
            Each(parts.images, function(name) GUI:WndSetSizeM(GUI:ImageCreate(top, name, 0, 0, 0), 40, 40) end)
        end
    )lua";

public:
    // All of them are made by the same script.
    WindowLooks(std::string_view script, std::span<const char* const> windows)
        : m_file(PathUtility::GetResource3DPath("Lua/GUILayout.zip"))
    {
        common::ZipWriter pack;
        for (const char* const window : windows)
            pack.Add(std::string(window) + ".lua", std::string(kParts) + std::string(script));
        std::filesystem::create_directories(std::filesystem::path(m_file).parent_path());
        common::ReplaceFile(m_file, pack.Finish());
    }
    ~WindowLooks() { std::filesystem::remove(m_file); }
    WindowLooks(const WindowLooks&) = delete;
    WindowLooks& operator=(const WindowLooks&) = delete;

private:
    const std::string m_file;
};
