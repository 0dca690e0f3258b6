#include "game/script/runtime/lua_libraries.h"

#include "game/script/runtime/lua_const.h"
#include "game/script/runtime/lua_state.h"

#include "game/base/debug.h"

#include "engine/core/log.h"

#include <lua.hpp>

// Their own headers name only what their Lua side needs.
extern "C" {
int luaopen_cjson(lua_State* L);
int luaopen_lpeg(lua_State* L);
int luaopen_socket_core(lua_State* L);
int luaopen_mime_core(lua_State* L);
}

namespace lua {

int Fail(lua_State* L, const char* message)
{
    luaL_where(L, 1);
    lua_pushstring(L, message);
    lua_concat(L, 2);
    return lua_error(L);
}

} // namespace lua

namespace {

void Preload(lua_State* L, const char* name, lua_CFunction open)
{
    lua_getglobal(L, "package");
    lua_getfield(L, -1, "preload");
    lua_pushcfunction(L, open);
    lua_setfield(L, -2, name);
    lua_pop(L, 2);
}

// As if a script had required it, and as a global too.
void Load(lua_State* L, const char* name, lua_CFunction open)
{
    Preload(L, name, open);
    lua_getglobal(L, "require");
    lua_pushstring(L, name);
    if (lua_pcall(L, 1, 1, 0) != 0) {
        CDebug::LogError("The script library {} can't be opened: {}", name, lua_tostring(L, -1));
        lua_pop(L, 1);
    } else {
        lua_setglobal(L, name);
    }
}

// To the client's log: phones show no other output.
int Print(lua_State* L)
{
    const int count = lua_gettop(L);
    lua_getglobal(L, "tostring");
    for (int i = 1; i <= count; ++i) {
        lua_pushvalue(L, count + 1);
        lua_pushvalue(L, i);
        lua_call(L, 1, 1);
        if (!lua_isstring(L, -1))
            return luaL_error(L, "'tostring' must return a string to 'print'");
        lua_replace(L, i);
    }
    lua_settop(L, count);
    luaL_checkstack(L, count, nullptr);
    for (int i = count; i > 1; --i) {
        lua_pushliteral(L, "\t");
        lua_insert(L, i);
    }
    lua_concat(L, lua_gettop(L));
    engine::LogInfo("{}", lua::ReadText(L, -1));
    return 0;
}

int Bounded(lua_State* L)
{
    if (LuaCall::IsStackShort())
        return luaL_error(L, "stack overflow");
    return reinterpret_cast<lua_CFunction>(lua_touserdata(L, lua_upvalueindex(1)))(L);
}

// These call scripts back, or start them, with so much of the machine's stack in use that endless recursion would break
// it before Lua notices.
void Bound(lua_State* L, const char* library, const char* name)
{
    lua_getglobal(L, library);
    lua_getfield(L, -1, name);
    lua_pushlightuserdata(L, reinterpret_cast<void*>(lua_tocfunction(L, -1)));
    lua_pushcclosure(L, Bounded, 1);
    lua_setfield(L, -3, name);
    lua_pop(L, 2);
}

} // namespace

void OpenLuaSocket(lua_State* L)
{
    Preload(L, "socket.core", luaopen_socket_core);
    Preload(L, "mime.core", luaopen_mime_core);
}

void OpenLuaLibraries(lua_State* L)
{
    luaL_openlibs(L);
    lua_pushcfunction(L, Print);
    lua_setglobal(L, "print");
    Load(L, "pb", OpenPb);
    Load(L, "struct", OpenStruct);
    Load(L, "lpeg", luaopen_lpeg);
    Load(L, "json", luaopen_cjson);
    if (LuaConst::openLuaSocket)
        OpenLuaSocket(L);
    Bound(L, "string", "gsub");
    Bound(L, "coroutine", "create");
    Bound(L, "coroutine", "wrap");
    Bound(L, "lpeg", "match");
}
