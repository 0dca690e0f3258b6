// The way from the game into its scripts: starts them, loads further ones from the packs, calls their functions, and
// exchanges values with them. Main thread only.
//
//     int gold = LuaManager::Instance().CallFunctionAndReturn<int>("GetEnhanceTransferGold", level);
//     bool big = LuaManager::Instance().GetLuaGlobal("UseBigIcons", false);
#pragma once

#include "game/base/singleton.h"
#include "game/lua/lua_callback_tag.h"
#include "game/lua/lua_gui_manager.h"
#include "game/lua/lua_state.h"

#include <unordered_map>
#include <vector>

class LuaManager : public Singleton<LuaManager>, public LuaState {
public:
    // ---- Start

    // After all managers have started, and again for a full reload. True when both start scripts were found.
    bool Init();
    bool LoadAllLuaFiles();

    // ---- Files of the packs. ".lua" may be missing in the name. `isGUI` takes those that build windows.

    // Runs it, from the cache unless forced. True when there is such a file, even when it failed.
    bool LoadLuaScripts(std::string_view name, bool isForce, bool isGUI);
    bool HasLua(std::string_view name, bool isGUI);
    bool HasLaye(std::string_view name, bool isGUI); // a form's file, ".laye"
    LuaGUIManager::Data GetFile(const std::string& name, bool isForce, bool isGUI);
    void ClearLuaScripts();
    // False only for an empty text. Without a name the text names itself.
    bool RunLuaString(const std::string& text, const std::string& name = {});

    // ---- Settings of the scripts: their table LuaGlobal. Who reads one names its default.

    template <class T>
    T GetLuaGlobal(std::string_view key, T otherwise) const
    {
        return m_LuaGlobalVar.Get<T>(key, otherwise);
    }
    std::string GetLuaGlobal(std::string_view key, const char* otherwise) const
    {
        return m_LuaGlobalVar.Get<std::string>(key, otherwise);
    }
    template <class T>
    void SetLuaGlobal(std::string_view key, const T& value)
    {
        m_LuaGlobalVar.Set(key, value);
    }

    // ---- The globals through which values cross

    // What a member of an API hands over beside its truth value. Answers true, so that a member can end with it.
    template <class T>
    bool SetLuaRet(const T& value)
    {
        SetVar("LuaRet", value);
        return true;
    }
    template <class T = int>
    T GetLuaRet() const
    {
        return GetVar<T>("LuaRet");
    }
    template <class T>
    void SetLuaArg(const T& value)
    {
        SetVar("LuaArg", value);
    }
    template <class T = int>
    T GetLuaArg() const
    {
        return GetVar<T>("LuaArg");
    }
    void SetLuaParam(const LuaTable& table) { SetVar("LuaParam", table); }
    LuaTable GetLuaParam() const { return GetVar<LuaTable>("LuaParam"); }
    // The handle of the window that scripts work on.
    void SetTemporary(int handle) { SetVar("Temporary", handle); }
    int GetTemporary() const { return GetVar<int>("Temporary"); }
    void SetAttachParent(int handle) { SetLuaGlobal("AttachPartent", handle); }

    // ---- Script functions that wait for an answer of a server. The first answer takes all that wait for its kind.

    using Callbacks = std::vector<std::pair<std::string, std::string>>; // key and function, in the order they came

    void RegisterScript(LuaScriptCallbackTag answer, std::string_view key, std::string_view function);
    void UnregisterScript(LuaScriptCallbackTag answer, std::string_view key);
    // They find the values in LuaParam.
    template <class... Args>
    void Call(LuaScriptCallbackTag answer, const Args&... args)
    {
        if (!m_CallBackMap.contains(int(answer)))
            return;
        SetParams(args...);
        CallWaiting(answer);
    }
    Callbacks GetCallBack(LuaScriptCallbackTag answer) const;
    void Clear() { m_CallBackMap.clear(); }

    // Makes LuaParam a table of the values.
    template <class... Args>
    static void SetParams(const Args&... args)
    {
        const LuaCall look;
        if (!look.State())
            return;
        lua::PushParams(look.State(), args...);
        lua::SetGlobal(look.State(), "LuaParam");
    }

    void InitGlobalVarsTable(); // anew, without the scripts' values

private:
    void GenAllLuaVar();
    void CallWaiting(LuaScriptCallbackTag answer);

    LuaTable m_LuaGlobalVar;
    // A file that wasn't there is kept as none.
    std::map<std::string, LuaGUIManager::Data, std::less<>> m_LoadedGUIScriptLuaFiles, m_LoadedGUILayoutLuaFiles;
    std::unordered_map<int, Callbacks> m_CallBackMap;
};
