#include "game/gui/lua_load_layout.h"

#include "game/gui/wnd_base.h"
#include "game/lua/lua_manager.h"

#include <lua.hpp>

namespace {

constexpr const char* LUAUI = "LuaUI";
constexpr const char* LUAUIEVENT = "LuaUIEvent";

// Puts the table's own table of that name on the stack, made when there is none.
void OpenTable(lua_State* L, const char* key)
{
    lua_getfield(L, -1, key);
    if (lua_istable(L, -1))
        return;
    lua_pop(L, 1);
    lua_newtable(L);
    lua_pushvalue(L, -1);
    lua_setfield(L, -3, key);
}

void OpenUp(lua_State* L, const RDWndBase& window)
{
    luaL_checkstack(L, 4, "windows are too deep in each other");
    window.ForEachChild([L](const RDWndBase& child) {
        OpenTable(L, child.GetIDM().c_str());
        OpenUp(L, child);
        lua_pop(L, 1);
    });
}

bool IsEmpty(lua_State* L)
{
    lua_pushnil(L);
    if (!lua_next(L, -2))
        return true;
    lua_pop(L, 2);
    return false;
}

// Takes out the tables that nobody has put anything into. One that only held such stays.
void CloseUp(lua_State* L)
{
    luaL_checkstack(L, 4, "windows are too deep in each other");
    std::vector<std::string> empty;
    for (lua_pushnil(L); lua_next(L, -2); lua_pop(L, 1))
        if (lua_istable(L, -1) && lua_type(L, -2) == LUA_TSTRING) {
            if (IsEmpty(L))
                empty.emplace_back(lua_tostring(L, -2));
            else
                CloseUp(L);
        }
    for (const std::string& key : empty) {
        lua_pushnil(L);
        lua_setfield(L, -2, key.c_str());
    }
}

// With LuaUI.name on the stack; nothing happens without such a table.
template <class Call>
void WithTable(const std::string& name, Call call)
{
    const LuaCall look;
    lua_State* L = look.State();
    if (!L || !lua::PushGlobal(L, LUAUI) || !lua_istable(L, -1))
        return;
    lua_getfield(L, -1, name.c_str());
    if (lua_istable(L, -1))
        call(L);
}

} // namespace

void LuaRecord::reg(RDWndBase& window) const
{
    for (const auto& [event, function] : data)
        window.RegistScriptEvent(event, function);
    for (const LuaRecord& record : child)
        if (RDWndBase* inner = window.FindChildM(record.name))
            record.reg(*inner);
}

void LuaLoadLayout::DynamicRegisterLuaEvent(std::string_view name, RDWndBase& window)
{
    name = name.substr(name.rfind('\\') + 1);
    if (name.size() >= 5 && name.ends_with(".lay"))
        name.remove_suffix(4);
    if (name.empty())
        return;
    if (const auto known = m_data.find(name); known != m_data.end())
        return Bind(known->second, window);

    const std::string own(name);
    LuaManager& scripts = LuaManager::Instance();
    if (!scripts.HasLua(own, false))
        return;
    window.MoveTempChildLstToChildLst();
    LoadBegin(own, window);
    scripts.LoadLuaScripts(own, true, false);
    Analyze(own, window);
    LoadEnd(own);
}

void LuaLoadLayout::Clear(std::string_view name)
{
    if (const auto known = m_data.find(name); known != m_data.end())
        m_data.erase(known);
}

void LuaLoadLayout::Bind(const Root& root, RDWndBase& window)
{
    root.record.reg(window);
    if (!root.hasInit)
        return;
    const std::string function = std::string(LUAUI) + "." + root.record.name + ".OnInit";
    LuaManager::Instance().SetTemporary(window.GetGUIID());
    LuaManager::CallFunction(function, window.GetGUIID(), 0, 0, 0);
}

void LuaLoadLayout::LoadBegin(const std::string& name, const RDWndBase& window)
{
    const LuaCall look;
    lua_State* L = look.State();
    if (!L)
        return;
    lua_pushvalue(L, LUA_GLOBALSINDEX);
    OpenTable(L, LUAUI);
    OpenTable(L, name.c_str());
    OpenUp(L, window);
}

void LuaLoadLayout::LoadEnd(const std::string& name)
{
    WithTable(name, CloseUp);
}

void LuaLoadLayout::UpdateEvents()
{
    const LuaCall look;
    lua_State* L = look.State();
    if (!L || !lua::PushGlobal(L, LUAUIEVENT) || !lua_istable(L, -1))
        return;
    for (lua_pushnil(L); lua_next(L, -2); lua_pop(L, 1))
        if (lua_type(L, -2) == LUA_TNUMBER && lua_type(L, -1) == LUA_TSTRING) {
            const int event = int(lua_tointeger(L, -2));
            const auto [known, isNew] = m_events.emplace(lua_tostring(L, -1), event);
            if (!isNew)
                known->second = std::min(known->second, event); // of several, the first
        }
}

void LuaLoadLayout::Analyze(const std::string& name, RDWndBase& window)
{
    if (m_events.empty())
        UpdateEvents();
    if (m_events.empty())
        return;
    Root root{.record = {.name = name, .data = {}, .child = {}}};
    WithTable(name, [&](lua_State* L) {
        root.record = Read(L, std::string(LUAUI) + "." + name, window);
        root.record.name = name;
        lua_getfield(L, -1, "OnInit");
        root.hasInit = lua_isfunction(L, -1);
        lua_pop(L, 1);
    });
    m_data[name] = root;
    Bind(root, window); // its script may clear what is kept
}

LuaRecord LuaLoadLayout::Read(lua_State* L, const std::string& path, const RDWndBase& window) const
{
    luaL_checkstack(L, 4, "windows are too deep in each other");
    LuaRecord record{.name = window.GetIDM(), .data = {}, .child = {}};
    for (lua_pushnil(L); lua_next(L, -2); lua_pop(L, 1)) {
        if (lua_type(L, -2) != LUA_TSTRING || !lua_isfunction(L, -1))
            continue;
        const std::string_view key = lua_tostring(L, -2);
        if (const auto event = m_events.find(key); event != m_events.end())
            record.data[event->second] = fmt::format("{}.{}", path, key);
    }
    window.ForEachChild([&](const RDWndBase& child) {
        lua_getfield(L, -1, child.GetIDM().c_str());
        if (lua_istable(L, -1))
            if (LuaRecord inner = Read(L, path + "." + child.GetIDM(), child); !inner.empty())
                record.child.push_back(std::move(inner));
        lua_pop(L, 1);
    });
    return record;
}
