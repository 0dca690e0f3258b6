// The files of the two interface packs: scripts, and layouts with the scripts that build windows. What the current
// server area brings of its own wins, but for the official files, which always are the game's. Main thread only.
#pragma once

#include "game/base/singleton.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

class LuaGUIManager : public Singleton<LuaGUIManager> {
public:
    // None when there is no such file. It outlives another Load.
    using Data = std::shared_ptr<const std::string>;

    // Reads the packs anew.
    void Load();

    // The names are as in the packs, without folders. A file that isn't there is logged.
    Data GetGUIScriptData(std::string_view name) const;
    Data GetGUILayoutData(std::string_view name, bool onlyExtra = false) const;
    // The ".lay" file's text, with or without its ending in the name; empty when there is none.
    std::string GetLayOut(std::string_view name) const;
    bool RDIsFileExist(std::string_view name, bool onlyExtra) const
    {
        return GetGUILayoutData(name, onlyExtra) != nullptr;
    }

    // The same for files that lie unpacked in folders named like the packs: their text, and where they are below the
    // resource folder.
    static Data GetGUIScriptBytesFromFile(std::string_view name);
    static Data GetGUILayoutBytesFromFile(std::string_view name, bool onlyExtra = false);
    static std::string GetGUIScriptFilePath(std::string_view name);
    static std::string GetGUILayoutFilePath(std::string_view name, bool onlyExtra = false);

    static bool UseOfficialGUILayoutFile(std::string_view name);
    static bool UseOfficialGUIScriptFile(std::string_view name);

private:
    using Files = std::map<std::string, Data, std::less<>>;
    static Files Read(std::string_view pack, bool isExtra);

    Files m_ExtraGUIScriptZip, m_DefaultGUIScriptZip, m_ExtraGUILayoutZip, m_DefaultGUILayoutZip;
};
