// Binds the functions of scripts to windows by names alone: what a script puts into LuaUI.Bag.Close.OnLButtonUp hears
// of the button "Close" of the window "Bag". The names of the events stand in LuaUIEvent.
//
// A name is looked at once; further windows of that name get the same. Main thread only.
#pragma once

#include "game/base/singleton.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

class RDWndBase;
struct lua_State;

// The functions for one window and those inside it.
struct LuaRecord {
    std::string name;
    std::map<int, std::string> data; // by event: "LuaUI.Bag.Close.OnLButtonUp"
    std::vector<LuaRecord> child;

    bool empty() const { return data.empty() && child.empty(); }
    void reg(RDWndBase& window) const;
};

class LuaLoadLayout : public Singleton<LuaLoadLayout> {
public:
    // The name may have a folder and the ending ".lay". Its script fills the tables and is run for the first window.
    void DynamicRegisterLuaEvent(std::string_view name, RDWndBase& window);
    // The next window of that name is looked at anew.
    void Clear(std::string_view name);
    void ClearAll() { m_data.clear(); }

    // The steps of it: tables for all controls before the script runs, then the functions in them, then the empty ones
    // go.
    static void LoadBegin(const std::string& name, const RDWndBase& window);
    void Analyze(const std::string& name, RDWndBase& window);
    static void LoadEnd(const std::string& name);

private:
    struct Root {
        LuaRecord record;
        bool hasInit = false; // LuaUI.Bag.OnInit runs for each window
    };
    static void Bind(const Root& root, RDWndBase& window);
    void UpdateEvents();
    LuaRecord Read(lua_State* L, const std::string& path, const RDWndBase& window) const;

    std::map<std::string, Root, std::less<>> m_data;
    std::map<std::string, int, std::less<>> m_events; // by the functions' names
};
