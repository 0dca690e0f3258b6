#include "game/lua/lua_manager.h"

#include "game/lua/script_constants.h"
#include "game/util/tables/load_manager.h"

#include <algorithm>

namespace {

std::string WithEnding(std::string_view name, std::string_view ending)
{
    std::string file(name);
    if (file.size() <= ending.size() || !file.ends_with(ending))
        file += ending;
    return file;
}

} // namespace

bool LuaManager::Init()
{
    InitGlobalVarsTable();
    ClearLuaScripts();
    LuaGUIManager::Instance().Load();
    RunLuaString("GUI = Veltor3DGame.GUIScriptAPI.Instance", "LuaManager");
    RunLuaString("UI = Veltor3DGame.LuaApi.Instance", "LuaManager");
    RunLuaString("CL = Veltor3DGame.GameLuaAPI.Instance", "LuaManager");
    GenAllLuaVar();
    LoadManager::Instance().SetPercent(0.12f);
    return LoadAllLuaFiles();
}

void LuaManager::InitGlobalVarsTable()
{
    m_LuaGlobalVar = LuaTable::New();
    SetLuaGlobal("TeamMemberWindowCols", 2);
    SetLuaGlobal("TeamMemberWindowRows", 5);
    SetLuaGlobal("UseClientCommand", false);
    SetLuaGlobal("HintDefaultWidth", 161);
    SetLuaGlobal("HintOrgXOffset", 12);
    SetLuaGlobal("HintOrgYOffset", 10);
    SetLuaGlobal("HintMarginX", 2);
    SetLuaGlobal("HintCmpSameHeight", false);
    SetVar("LuaGlobal", m_LuaGlobalVar);
}

void LuaManager::GenAllLuaVar()
{
    ForEachScriptConstant([](const std::string& name, int value) { SetVar(name, value); });
    SetVar("EVENT_DEFAULT_TAG", "0");
}

bool LuaManager::LoadAllLuaFiles()
{
    const bool isAllFound = LoadLuaScripts("LoadAllFile.lua", false, false);
    const bool isLogicFound = LoadLuaScripts("GameLogic.lua", false, false);
    LoadManager::Instance().SetPercent(0.14f);
    return isAllFound && isLogicFound;
}

LuaGUIManager::Data LuaManager::GetFile(const std::string& name, bool isForce, bool isGUI)
{
    auto& cache = isGUI ? m_LoadedGUILayoutLuaFiles : m_LoadedGUIScriptLuaFiles;
    const auto found = cache.find(name);
    if (found != cache.end() && !isForce)
        return found->second;
    const LuaGUIManager& packs = LuaGUIManager::Instance();
    return cache[name] = isGUI ? packs.GetGUILayoutData(name) : packs.GetGUIScriptData(name);
}

bool LuaManager::LoadLuaScripts(std::string_view name, bool isForce, bool isGUI)
{
    const std::string file = WithEnding(name, ".lua");
    const LuaGUIManager::Data script = GetFile(file, isForce, isGUI);
    if (!script || script->empty())
        return false;
    DoBuff(*script, file);
    return true;
}

bool LuaManager::HasLua(std::string_view name, bool isGUI)
{
    return GetFile(WithEnding(name, ".lua"), false, isGUI) != nullptr;
}

bool LuaManager::HasLaye(std::string_view name, bool isGUI)
{
    return GetFile(WithEnding(name, ".laye"), false, isGUI) != nullptr;
}

void LuaManager::ClearLuaScripts()
{
    m_LoadedGUILayoutLuaFiles.clear();
    m_LoadedGUIScriptLuaFiles.clear();
}

bool LuaManager::RunLuaString(const std::string& text, const std::string& name)
{
    if (text.empty())
        return false;
    DoString(text, name.empty() ? text : name);
    return true;
}

void LuaManager::RegisterScript(LuaScriptCallbackTag answer, std::string_view key, std::string_view function)
{
    Callbacks& waiting = m_CallBackMap[int(answer)];
    const auto same = std::find_if(waiting.begin(), waiting.end(), [&](const auto& one) { return one.first == key; });
    if (same != waiting.end())
        same->second = function;
    else
        waiting.emplace_back(key, function);
}

void LuaManager::UnregisterScript(LuaScriptCallbackTag answer, std::string_view key)
{
    if (const auto waiting = m_CallBackMap.find(int(answer)); waiting != m_CallBackMap.end())
        std::erase_if(waiting->second, [&](const auto& one) { return one.first == key; });
}

void LuaManager::CallWaiting(LuaScriptCallbackTag answer)
{
    // Gone before the first runs, so that it can ask again.
    const Callbacks waiting = m_CallBackMap.extract(int(answer)).mapped();
    const LuaTable params = GetLuaParam();
    for (const auto& [key, function] : waiting) {
        SetLuaParam(params); // what one of them did may have led to an event with others
        CallFunction(function);
    }
}

LuaManager::Callbacks LuaManager::GetCallBack(LuaScriptCallbackTag answer) const
{
    const auto waiting = m_CallBackMap.find(int(answer));
    return waiting == m_CallBackMap.end() ? Callbacks() : waiting->second;
}
