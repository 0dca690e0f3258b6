#include "game/lua/lua_libraries.h"

#include "game/lua/lua_const.h"
#include "game/lua/lua_state.h"

#include "game/base/debug.h"

#include "engine/core/log.h"

#include <lua.hpp>

#include <algorithm>
#include <cmath>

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

// What a library's objects are made of is no script's business: with it a script could free an object twice, or pass
// one off as another, and so reach the memory of this process. Scripts get the kind's name in its place.
void HideMetatables(lua_State* L)
{
    for (lua_pushnil(L); lua_next(L, LUA_REGISTRYINDEX) != 0; lua_pop(L, 1)) {
        if (lua_type(L, -2) != LUA_TSTRING || !lua_istable(L, -1))
            continue;
        const std::string_view name = lua::ReadText(L, -2);
        if (name == "_LOADED" || name == "_PRELOAD") // tables that scripts use
            continue;
        lua_pushvalue(L, -2);
        lua_setfield(L, -2, "__metatable");
    }
}

int OpenHidden(lua_State* L)
{
    const int results = reinterpret_cast<lua_CFunction>(lua_touserdata(L, lua_upvalueindex(1)))(L);
    HideMetatables(L);
    return results;
}

void Preload(lua_State* L, const char* name, lua_CFunction open)
{
    lua_getglobal(L, "package");
    lua_getfield(L, -1, "preload");
    lua_pushlightuserdata(L, reinterpret_cast<void*>(open));
    lua_pushcclosure(L, OpenHidden, 1);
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

// These functions call scripts back, or start them, with so much of the machine's stack in use that endless recursion
// would break it before Lua notices.
int Bounded(lua_State* L)
{
    if (LuaCall::IsStackShort())
        return luaL_error(L, "stack overflow");
    return reinterpret_cast<lua_CFunction>(lua_touserdata(L, lua_upvalueindex(1)))(L);
}

void Bound(lua_State* L, const char* library, const char* name)
{
    lua_getglobal(L, library);
    lua_getfield(L, -1, name);
    lua_pushlightuserdata(L, reinterpret_cast<void*>(lua_tocfunction(L, -1)));
    lua_pushcclosure(L, Bounded, 1);
    lua_setfield(L, -3, name);
    lua_pop(L, 2);
}

int CallUpvalue(lua_State* L)
{
    lua_pushvalue(L, lua_upvalueindex(1));
    lua_insert(L, 1);
    lua_call(L, lua_gettop(L) - 1, LUA_MULTRET);
    return lua_gettop(L);
}

// The same for functions that have values of their own.
int BoundedClosure(lua_State* L)
{
    return LuaCall::IsStackShort() ? luaL_error(L, "stack overflow") : CallUpvalue(L);
}

// And for those that make such functions.
int MakeBounded(lua_State* L)
{
    CallUpvalue(L);
    lua_pushcclosure(L, BoundedClosure, 1);
    return 1;
}

// Puts `around` in the place of a function of the table on top, which it gets as its value.
void Wrap(lua_State* L, const char* name, lua_CFunction around)
{
    lua_getfield(L, -1, name);
    lua_pushcclosure(L, around, 1);
    lua_setfield(L, -2, name);
}

// Whether the pattern, or so many of it, is small enough: it may be as deep as it is large, and the library reckons its
// size with 32 bits.
int CheckPattern(lua_State* L)
{
    constexpr double kLargest = 128 * 1024; // bytes
    constexpr double kEach = 16;            // of a character
    if (LuaCall::IsStackShort())
        return luaL_error(L, "stack overflow");
    double size = 0;
    switch (lua_type(L, 1)) {
    case LUA_TNUMBER:
        size = std::abs(lua_tonumber(L, 1)) * kEach;
        break;
    case LUA_TSTRING:
        size = lua_objlen(L, 1) * kEach;
        break;
    case LUA_TUSERDATA:
        size = lua_objlen(L, 1);
        break;
    }
    if (lua_isnumber(L, 2))
        size *= std::abs(lua_tonumber(L, 2)) + 1;
    if (!(size <= kLargest))
        return luaL_error(L, "the pattern is too large");
    return 0;
}

// Coroutines that are made one beside the other can still run one within the other, and so can parts of a pattern.
constexpr const char* kBoundNesting = R"(
local check, operators = ...
local resume, wrap, min = coroutine.resume, coroutine.wrap, math.min
function coroutine.resume(...)
    check()
    return resume(...)
end
function coroutine.wrap(body)
    local go = wrap(body)
    return function(...)
        check()
        return go(...)
    end
end
for _, name in ipairs({"B", "C", "Cf", "Cg", "Cmt", "Cs", "Ct", "P"}) do
    local make = lpeg[name]
    lpeg[name] = function(part, ...)
        check(part)
        return make(part, ...)
    end
end
for _, name in ipairs({"__add", "__div", "__len", "__mul", "__sub", "__unm"}) do
    local make = operators[name]
    operators[name] = function(one, other)
        check(one)
        check(other)
        return make(one, other)
    end
end
local power = operators.__pow
function operators.__pow(part, times)
    check(part, times)
    return power(part, times)
end
lpeg.pcode, lpeg.ptree = nil, nil -- aids for debugging: they make patterns of any size
local P, match, setmaxstack = lpeg.P, lpeg.match, lpeg.setmaxstack
function lpeg.match(pattern, ...)
    pattern = P(pattern)
    check(pattern)
    return match(pattern, ...)
end
function lpeg.setmaxstack(calls)
    setmaxstack(min(calls, 10000))
end
)";

void BoundNesting(lua_State* L)
{
    if (luaL_loadstring(L, kBoundNesting) == 0) {
        lua_pushcfunction(L, CheckPattern);
        luaL_getmetatable(L, "lpeg-pattern");
        if (lua_pcall(L, 2, 0, 0) == 0)
            return;
    }
    throw std::runtime_error(lua_tostring(L, -1));
}

// Servers send scripts too, and anybody on the way can write into the line. So scripts reckon, ask the clock and use
// what the client gives them; they reach no files, programs or memory. What isn't named here is gone, in a newer Lua
// too. Compiled code isn't checked by the machine that runs it: so there is none.
constexpr const char* kKeepHarmless = R"(
local kept = {
    _G = "_G _VERSION assert collectgarbage error gcinfo getfenv getmetatable ipairs load loadstring module next " ..
        "pairs pcall rawequal rawget rawlen rawset require select setfenv setmetatable tonumber tostring type unpack xpcall " ..
        "bit coroutine debug math os package string table",
    bit = "arshift band bnot bor bswap bxor lshift rol ror rshift tobit tohex",
    coroutine = "create isyieldable resume running status wrap yield",
    debug = "traceback",
    math = "abs acos asin atan atan2 ceil cos cosh deg exp floor fmod frexp huge ldexp log log10 max min mod modf pi pow " ..
        "rad random randomseed sin sinh sqrt tan tanh",
    os = "clock date difftime time",
    package = "loaded loaders path preload seeall",
    string = "byte char find format gmatch gsub len lower match rep reverse sub upper",
    table = "concat foreach foreachi getn insert maxn move pack remove sort unpack",
}
local loaded, preload, loaders, load = package.loaded, package.preload, package.loaders, load
local function readSource(chunk, name, _, environment)
    return load(chunk, name, "t", environment)
end
for name, library in pairs(loaded) do
    local members = kept[name]
    for member in pairs(members and library or {}) do
        if not (" " .. members .. " "):find(" " .. member .. " ", 1, true) then
            library[member] = nil
        end
    end
    loaded[name] = members and library
end
for name in pairs(preload) do
    preload[name] = nil
end
for i = #loaders, 2, -1 do -- the first one looks into package.preload, the others for files
    loaders[i] = nil
end
_G.load, _G.loadstring = readSource, readSource
)";

} // namespace

static bool IsSocket(lua_State* L, int index)
{
    if (lua_type(L, index) != LUA_TUSERDATA || !luaL_getmetafield(L, index, "__metatable"))
        return false;
    const std::string_view kind = lua::ReadText(L, -1);
    lua_pop(L, 1);
    return kind.starts_with("tcp{") || kind.starts_with("udp{");
}

// The library's own believes the number of whatever says that it has one, and writes beyond its sets.
static int SelectSockets(lua_State* L)
{
    lua_settop(L, 3);
    for (const int list : {1, 2}) {
        if (lua_isnil(L, list))
            continue;
        luaL_checktype(L, list, LUA_TTABLE);
        lua_newtable(L); // the script's may change on the way
        for (int i = 1; lua_rawgeti(L, list, i), !lua_isnil(L, -1); ++i) {
            if (!IsSocket(L, -1))
                return luaL_argerror(L, list, "there is something else than sockets");
            lua_rawseti(L, -2, i);
        }
        lua_pop(L, 1);
        lua_replace(L, list);
    }
    return CallUpvalue(L);
}

// The library's own takes a number below zero for values that lie under the script's on the machine's stack.
static int SkipValues(lua_State* L)
{
    const lua_Integer skipped = luaL_checkinteger(L, 1);
    luaL_argcheck(L, skipped >= 0, 1, "it can't be below zero");
    return int(std::max<lua_Integer>(lua_gettop(L) - 1 - skipped, 0));
}

static int OpenOwnSockets(lua_State* L)
{
    luaopen_socket_core(L);
    // A script could take over every other line of this process, the screen's among them, and so reach the user's
    // programs.
    for (const char* const kind : {"tcp{master}", "tcp{client}", "tcp{server}", "udp{connected}", "udp{unconnected}"}) {
        luaL_getmetatable(L, kind);
        lua_getfield(L, -1, "__index");
        lua_pushnil(L);
        lua_setfield(L, -2, "setfd");
        lua_pop(L, 2);
    }
    Wrap(L, "select", SelectSockets);
    Wrap(L, "skip", SkipValues);
    Wrap(L, "protect", MakeBounded);
    Wrap(L, "newtry", MakeBounded);
    return 1;
}

void OpenLuaSocket(lua_State* L)
{
    Preload(L, "socket.core", OpenOwnSockets);
    Preload(L, "mime.core", luaopen_mime_core);
}

void OpenLuaLibraries(lua_State* L)
{
    luaL_openlibs(L);
    // Else a number like 1LL would open it later, for every script. The machine needs it to its own end.
    lua_getglobal(L, "require");
    lua_pushliteral(L, "ffi");
    lua_call(L, 1, 1);
    luaL_ref(L, LUA_REGISTRYINDEX);
    Bound(L, "_G", "load");
    Bound(L, "string", "gsub");
    Bound(L, "string", "format");
    Bound(L, "table", "sort");
    lua_pushvalue(L, LUA_GLOBALSINDEX);
    Wrap(L, "require", BoundedClosure);
    lua_pop(L, 1);
    if (!LuaConst::openLuaDebugger && luaL_dostring(L, kKeepHarmless) != 0) // who looks for faults needs all of Lua
        throw std::runtime_error(lua_tostring(L, -1));
    lua_pushcfunction(L, Print);
    lua_setglobal(L, "print");
    Bound(L, "_G", "print");
    Load(L, "pb", OpenPb);
    Load(L, "struct", OpenStruct);
    // Debian's version ends the program at `#lpeg.Cmt(...)` and at a grammar within a grammar.
    Load(L, "lpeg", luaopen_lpeg);
    Bound(L, "lpeg", "locale");
    Load(L, "json", luaopen_cjson);
    if (LuaConst::openLuaSocket)
        OpenLuaSocket(L);
    BoundNesting(L);
}
