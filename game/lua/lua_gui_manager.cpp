#include "game/lua/lua_gui_manager.h"

#include "common/file.h"
#include "game/base/debug.h"
#include "game/util/files/gzip_utility.h"
#include "game/util/files/path_utility.h"
#include "game/util/files/zrc4.h"

#include <algorithm>
#include <filesystem>

namespace {

constexpr std::string_view kOfficialLayouts[] = {"AntiAgain.lua", "AntiMsgBox.lua", "NewAntiWnd.lua",
                                                 "ThirdServerSelect", "AgeLimitScript.lua"};
constexpr std::string_view kOfficialScripts[] = {
    "DB_ItemDefine.lua",    "DB_AttDefine.lua",    "DB_BuffDefine.lua", "DB_SkillDefine.lua", "DB_SuitDefine.lua",
    "ItemEntityDefine.lua", "GameEventDefine.lua", "GameEvent.lua",     "GameLogic.lua",      "GMBox.lua"};

template <class List>
bool Has(const List& names, std::string_view path)
{
    const std::string_view name = path.substr(path.rfind('/') + 1);
    return std::find(std::begin(names), std::end(names), name) != std::end(names);
}

template <class Files>
LuaGUIManager::Data Find(const Files& files, std::string_view name)
{
    const auto found = files.find(name);
    return found == files.end() ? nullptr : found->second;
}

// The path below the resource folder of a file that lies unpacked; empty when it is nowhere.
std::string FindLoose(const char* folder, std::string_view name, bool isOfficial, bool onlyExtra)
{
    const std::string file = fmt::format("Lua/{}/{}", folder, name.substr(name.rfind('/') + 1));
    if (const std::string own = PathUtility::GetExtraPath(file); !isOfficial && std::filesystem::is_regular_file(own))
        return own.substr(PathUtility::GetResource3DPath("").size());
    const bool isThere = std::filesystem::is_regular_file(PathUtility::GetResource3DPath(file));
    return isThere && (isOfficial || !onlyExtra) ? file : std::string();
}

LuaGUIManager::Data ReadLoose(const std::string& file, const char* folder, std::string_view name)
{
    const std::optional<std::string> bytes =
        file.empty() ? std::nullopt : common::ReadFile(PathUtility::GetResource3DPath(file));
    if (!bytes) {
        CDebug::Log("{} laye文件在{}下不存在", name, folder);
        return nullptr;
    }
    std::optional<std::string> text = ZRc4Utility::GetDecodeBytes(*bytes);
    return text ? std::make_shared<const std::string>(std::move(*text)) : nullptr;
}

std::string Told(std::string path, const char* folder, std::string_view name)
{
    if (path.empty())
        CDebug::Log("{} lua文件在{}下不存在", name, folder);
    return path;
}

} // namespace

LuaGUIManager::Files LuaGUIManager::Read(std::string_view pack, bool isExtra)
{
    Files files;
    for (const char* ending : {".dz", ".zip"}) {
        const std::string file = std::string(pack) + ending;
        const std::string path = isExtra ? PathUtility::GetExtraPath(file) : PathUtility::GetResource3DPath(file);
        if (!std::filesystem::is_regular_file(path))
            continue;
        GZipUtility::FileDic unpacked;
        GZipUtility::UnzipToLuaDic(path, unpacked);
        for (auto& [name, bytes] : unpacked)
            files[name] = std::make_shared<const std::string>(std::move(bytes));
        break;
    }
    return files;
}

void LuaGUIManager::Load()
{
    m_ExtraGUIScriptZip = Read("Lua/GUIScript", true);
    m_DefaultGUIScriptZip = Read("Lua/GUIScript", false);
    m_ExtraGUILayoutZip = Read("Lua/GUILayout", true);
    m_DefaultGUILayoutZip = Read("Lua/GUILayout", false);
}

LuaGUIManager::Data LuaGUIManager::GetGUIScriptData(std::string_view name) const
{
    Data data = UseOfficialGUIScriptFile(name) ? nullptr : Find(m_ExtraGUIScriptZip, name);
    if (!data)
        data = Find(m_DefaultGUIScriptZip, name);
    if (!data)
        CDebug::Log("{} lua文件在GUIScript下不存在", name);
    return data;
}

LuaGUIManager::Data LuaGUIManager::GetGUILayoutData(std::string_view name, bool onlyExtra) const
{
    const bool isOfficial = UseOfficialGUILayoutFile(name);
    Data data = isOfficial ? nullptr : Find(m_ExtraGUILayoutZip, name);
    if (!data && (isOfficial || !onlyExtra))
        data = Find(m_DefaultGUILayoutZip, name);
    if (!data)
        CDebug::Log("{} lua文件在GUILayout下不存在", name);
    return data;
}

std::string LuaGUIManager::GetLayOut(std::string_view name) const
{
    std::string file(name);
    if (file.size() < 5 || !file.ends_with(".lay"))
        file += ".lay";
    const Data data = GetGUILayoutData(file);
    return data ? *data : std::string();
}

LuaGUIManager::Data LuaGUIManager::GetGUIScriptBytesFromFile(std::string_view name)
{
    return ReadLoose(FindLoose("GUIScript", name, UseOfficialGUIScriptFile(name), false), "GUIScript", name);
}

LuaGUIManager::Data LuaGUIManager::GetGUILayoutBytesFromFile(std::string_view name, bool onlyExtra)
{
    return ReadLoose(FindLoose("GUILayout", name, UseOfficialGUILayoutFile(name), onlyExtra), "GUILayout", name);
}

std::string LuaGUIManager::GetGUIScriptFilePath(std::string_view name)
{
    return Told(FindLoose("GUIScript", name, UseOfficialGUIScriptFile(name), false), "GUIScript", name);
}

std::string LuaGUIManager::GetGUILayoutFilePath(std::string_view name, bool onlyExtra)
{
    return Told(FindLoose("GUILayout", name, UseOfficialGUILayoutFile(name), onlyExtra), "GUILayout", name);
}

bool LuaGUIManager::UseOfficialGUILayoutFile(std::string_view name)
{
    return Has(kOfficialLayouts, name);
}

bool LuaGUIManager::UseOfficialGUIScriptFile(std::string_view name)
{
    return Has(kOfficialScripts, name);
}
