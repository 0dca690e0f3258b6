#include "game/lua/lua_state.h"

#include "common/file.h"
#include "game/lua/lua_libraries.h"
#include "game/lua/script_changes.h"

#include "game/base/debug.h"

#include <fmt/format.h>
#include <lua.hpp>

#include <cstdlib>
#include <set>

namespace lua {
void CountState();
}

namespace {

uint64_t s_changes = 0;
int s_handler = 0; // the reference of Traceback
std::set<std::string, std::less<>> s_missing;

// Libraries count in 32 bits, some of them six bytes for each of a text, and write beyond their buffers when that
// overflows: so no value gets near it.
void* Allocate(void*, void* block, size_t, size_t size)
{
    constexpr size_t kLargest = 256 * 1024 * 1024;
    if (size == 0)
        std::free(block);
    return size == 0 || size > kLargest ? nullptr : std::realloc(block, size);
}

// Turns an error into its text with the calls that led there.
int Traceback(lua_State* L)
{
    if (!lua_isstring(L, 1)) {
        if (!luaL_callmeta(L, 1, "__tostring"))
            lua_pushfstring(L, "(a %s as error)", luaL_typename(L, 1));
        lua_replace(L, 1);
        lua_settop(L, 1);
    }
    luaL_traceback(L, L, lua_tostring(L, 1), 1);
    return 1;
}

int Index(lua_State* L)
{
    lua_gettable(L, 1);
    return 1;
}

// Replaces the table on top by its value for the key. A table's fallbacks count, and may be scripts of their own.
void GetField(lua_State* L, std::string_view key)
{
    if (!lua_istable(L, -1)) {
        lua_pop(L, 1);
        lua_pushnil(L);
        return;
    }
    lua::Push(L, key);
    lua_rawget(L, -2);
    if (!lua_isnil(L, -1) || !luaL_getmetafield(L, -2, "__index")) {
        lua_remove(L, -2);
        return;
    }
    lua_pop(L, 2);
    lua_pushcfunction(L, Index);
    lua_insert(L, -2);
    lua::Push(L, key);
    if (lua_pcall(L, 2, 1, 0) != 0) {
        DebugView::LogError(lua::ReadText(L, -1));
        lua_pop(L, 1);
        lua_pushnil(L);
    }
}

// The part before the next dot or colon, which it takes off.
std::string_view NextName(std::string_view& names)
{
    const size_t end = std::min(names.find_first_of(".:"), names.size());
    const std::string_view name = names.substr(0, end);
    names.remove_prefix(std::min(end + 1, names.size()));
    return name;
}

} // namespace

namespace lua {

bool PushGlobal(lua_State* L, std::string_view name)
{
    if (name.find_first_of(".:") == name.npos) {
        Push(L, name);
        lua_rawget(L, LUA_GLOBALSINDEX);
        if (!lua_isnil(L, -1))
            return true;
        lua_pop(L, 1);
    }
    lua_pushvalue(L, LUA_GLOBALSINDEX);
    do
        GetField(L, NextName(name));
    while (!name.empty());
    return !lua_isnil(L, -1);
}

uint64_t Changes()
{
    return s_changes;
}

void SetGlobal(lua_State* L, std::string_view name)
{
    ++s_changes;
    Push(L, name);
    lua_insert(L, -2);
    lua_rawset(L, LUA_GLOBALSINDEX); // a guard against new globals is for the scripts, not for us
}

void PushNewTable(lua_State* L, int elements)
{
    lua_createtable(L, elements, 0);
}

void SetElement(lua_State* L, int index)
{
    lua_rawseti(L, -2, index);
}

void LogWrongKind(std::string_view name, const std::exception& error)
{
    CDebug::LogError("{}: {}", name, error.what());
}

} // namespace lua

void LuaState::Open()
{
    Close();
    if (s_current)
        return;
    s_current = lua_newstate(Allocate, nullptr);
    if (!s_current)
        throw std::runtime_error("there is no memory for the scripts");
    lua::CountState();
    ++s_changes;
    s_missing.clear();
    lua_pushcfunction(s_current, Traceback);
    s_handler = luaL_ref(s_current, LUA_REGISTRYINDEX);
    OpenLuaLibraries(s_current);
}

void LuaState::Close()
{
    if (!s_current)
        return;
    if (LuaCall::IsRunning()) {
        CDebug::LogError("The scripts can't end while one of them runs; they stay");
        return;
    }
    lua_close(s_current);
    s_current = nullptr;
    ++s_changes;
    lua::CountState();
}

bool LuaState::DoBuff(std::string_view bytes, const std::string& name)
{
    LuaCall chunk;
    return chunk.Load(bytes, "@" + name) && chunk.Run();
}

bool LuaState::DoString(std::string_view text, const std::string& name)
{
    LuaCall chunk;
    return chunk.Load(text, name) && chunk.Run();
}

bool LuaState::DoFile(const std::string& file)
{
    const std::optional<std::string> bytes = common::ReadFile(file);
    if (!bytes)
        CDebug::LogError("The script {} can't be read", file);
    return bytes && DoBuff(*bytes, file);
}

bool LuaState::FunctionExist(std::string_view name)
{
    return bool(LuaCall(name, LuaCall::Missing::Quiet));
}

bool LuaState::HasVar(std::string_view name)
{
    const LuaCall look;
    return look.State() && lua::PushGlobal(look.State(), name);
}

void LuaState::GC()
{
    if (s_current)
        lua_gc(s_current, LUA_GCCOLLECT, 0);
}

LuaCall::LuaCall() : m_state(LuaState::Current())
{
    if (m_state) {
        m_top = lua_gettop(m_state);
        luaL_checkstack(m_state, LUA_MINSTACK, nullptr);
    }
}

void LuaCall::Begin()
{
    lua_rawgeti(m_state, LUA_REGISTRYINDEX, s_handler);
}

void LuaCall::TakeFunction()
{
    lua_pushvalue(m_state, -1); // the call takes this one
    m_function = lua_gettop(m_state);
}

LuaCall::LuaCall(std::string_view function, Missing missing) : LuaCall()
{
    if (!m_state)
        return;
    Begin();
    const bool isFound = lua::PushGlobal(m_state, function) && lua_isfunction(m_state, -1);
    if (isFound) {
        TakeFunction();
        if (const size_t colon = function.rfind(':'); colon != function.npos)
            lua::PushGlobal(m_state, function.substr(0, colon));
    } else if (missing == Missing::Log && !s_missing.contains(function)) {
        s_missing.emplace(function);
        CDebug::LogWarning("The scripts have no function {}", function);
    }
}

LuaCall::LuaCall(const LuaRef& function) : LuaCall()
{
    if (!m_state || !function)
        return;
    Begin();
    function.Push(m_state);
    if (lua_isfunction(m_state, -1))
        TakeFunction();
}

LuaCall::~LuaCall()
{
    if (m_state)
        lua_settop(m_state, m_top);
}

bool LuaCall::Load(std::string_view chunk, const std::string& name)
{
    if (!m_state)
        return false;
    Begin();
    if (luaL_loadbufferx(m_state, chunk.data(), chunk.size(), name.c_str(), "t") != 0) {
        DebugView::LogError(lua::ReadText(m_state, -1));
        return false;
    }
    luaJIT_setmode(m_state, -1, LUAJIT_MODE_FUNC | LUAJIT_MODE_OFF); // it runs once: machine code for it never pays
    TakeFunction();
    return true;
}

bool LuaCall::IsStackShort()
{
    constexpr uintptr_t kShare = 512 * 1024; // phones give a thread 1 MB
    return s_depth > 0 && s_stackStart - reinterpret_cast<uintptr_t>(__builtin_frame_address(0)) > kShare;
}

// A stack that is full has no room for the handler that tells where.
void LuaCall::LogError(bool isBare)
{
    std::string text(lua::ReadText(m_state, -1));
    if (isBare) {
        lua_Debug function{};
        lua_pushvalue(m_state, m_function - 1);
        lua_getinfo(m_state, ">S", &function);
        text += fmt::format(", in a call of {}:{}", function.short_src, function.linedefined);
    }
    DebugView::LogError(text);
}

bool LuaCall::Run(int results)
{
    if (s_depth == 0)
        s_stackStart = reinterpret_cast<uintptr_t>(__builtin_frame_address(0));
    if (s_depth == kMaxDepth || IsStackShort()) {
        if (!s_tooDeep) {
            luaL_traceback(m_state, m_state, "stack overflow: scripts and game call each other without end", 0);
            DebugView::LogError(lua::ReadText(m_state, -1));
        }
        s_tooDeep = true;
        return false;
    }
    ++s_depth;
    ++s_changes;
    const int arguments = lua_gettop(m_state) - m_function;
    const int error = lua_pcall(m_state, arguments, results, m_function - 2);
    --s_depth;
    if (error && !s_tooDeep) // else it was told at the bottom
        LogError(error == LUA_ERRERR);
    if (s_depth == 0)
        s_tooDeep = false;
    return error == 0;
}

LuaTable LuaTable::New(int elements)
{
    const LuaCall look;
    if (!look.State())
        return {};
    lua_createtable(look.State(), elements, 0);
    return LuaTable(Pop(look.State()));
}

lua_State* LuaTable::Open() const
{
    lua_State* L = *this ? LuaState::Current() : nullptr;
    if (L)
        Push(L);
    return L;
}

void LuaTable::Store(lua_State* L, int index)
{
    ++s_changes;
    lua_rawseti(L, -2, index);
    lua_pop(L, 1);
}

void LuaTable::Store(lua_State* L, std::string_view key)
{
    ++s_changes;
    lua::Push(L, key);
    lua_insert(L, -2);
    lua_rawset(L, -3);
    lua_pop(L, 1);
}

int LuaTable::Length() const
{
    const LuaCall look;
    return Open() ? int(lua_objlen(look.State(), -1)) : 0;
}

bool LuaTable::IsText(int index) const
{
    const LuaCall look;
    return Fetch(index) && lua_type(look.State(), -1) == LUA_TSTRING;
}

bool LuaTable::Fetch(int index) const
{
    lua_State* L = Open();
    if (!L)
        return false;
    lua_rawgeti(L, -1, index);
    return !lua_isnil(L, -1);
}

bool LuaTable::Fetch(std::string_view key) const
{
    lua_State* L = Open();
    if (!L)
        return false;
    lua::Push(L, key);
    lua_rawget(L, -2);
    return !lua_isnil(L, -1);
}

LuaRef LuaTable::Table(lua_State* L)
{
    return lua_istable(L, -1) ? LuaRef::Pop(L) : LuaRef();
}
