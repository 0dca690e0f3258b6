#include "game/lua/lua_value.h"

#include "game/lua/lua_state.h"

#include <fmt/format.h>
#include <lua.hpp>

#include <charconv>

namespace {

// Each state gets a number of its own, so that what outlives one means nothing to the next.
uint32_t s_states = 0;

} // namespace

namespace lua {

void CountState()
{
    ++s_states;
}

void Push(lua_State* L, std::nullptr_t)
{
    lua_pushnil(L);
}

void Push(lua_State* L, bool value)
{
    lua_pushboolean(L, value);
}

void Push(lua_State* L, double value)
{
    lua_pushnumber(L, value);
}

void Push(lua_State* L, std::string_view value)
{
    lua_pushlstring(L, value.data() ? value.data() : "", value.size());
}

namespace {

[[noreturn]] void WrongKind(lua_State* L, int index, const char* due)
{
    throw ScriptError(fmt::format("{} expected, got {}", due, luaL_typename(L, index)));
}

} // namespace

void OutOfRange(double number)
{
    throw ScriptError(fmt::format("the number {} is out of range", number));
}

double ReadNumber(lua_State* L, int index)
{
    if (lua_type(L, index) != LUA_TNUMBER)
        WrongKind(L, index, "number");
    return lua_tonumber(L, index);
}

bool ReadBool(lua_State* L, int index)
{
    if (!lua_isboolean(L, index))
        WrongKind(L, index, "boolean");
    return lua_toboolean(L, index);
}

std::string_view ReadText(lua_State* L, int index)
{
    if (lua_isnil(L, index))
        return {};
    size_t size = 0;
    const char* text = lua_tolstring(L, index, &size);
    if (!text)
        WrongKind(L, index, "string");
    return {text, size};
}

LuaRef ReadTable(lua_State* L, int index)
{
    if (lua_isnil(L, index))
        return {};
    if (!lua_istable(L, index))
        WrongKind(L, index, "table");
    lua_pushvalue(L, index);
    return LuaRef::Pop(L);
}

std::optional<double> ConvertNumber(lua_State* L, int index)
{
    switch (lua_type(L, index)) {
    case LUA_TBOOLEAN:
        return lua_toboolean(L, index);
    case LUA_TNUMBER:
        return lua_tonumber(L, index);
    case LUA_TSTRING: {
        size_t size = 0;
        const char* text = lua_tolstring(L, index, &size);
        if (std::string_view(text, size) == "True" || std::string_view(text, size) == "true")
            return 1;
        if (std::string_view(text, size) == "False" || std::string_view(text, size) == "false")
            return 0;
        double number = 0;
        const auto [end, error] = std::from_chars(text, text + size, number);
        return error == std::errc() && end == text + size ? std::optional(number) : std::nullopt;
    }
    default:
        return std::nullopt;
    }
}

std::optional<std::string> ConvertText(lua_State* L, int index)
{
    if (lua_isboolean(L, index))
        return lua_toboolean(L, index) ? "True" : "False";
    if (!lua_isstring(L, index))
        return std::nullopt;
    if (lua_type(L, index) == LUA_TNUMBER)
        return fmt::format("{}", lua_tonumber(L, index));
    return std::string(ReadText(L, index));
}

} // namespace lua

LuaRef LuaRef::Pop(lua_State* L)
{
    LuaRef ref;
    ref.m_ref = luaL_ref(L, LUA_REGISTRYINDEX);
    ref.m_state = s_states;
    return ref;
}

LuaRef::LuaRef(const LuaRef& other)
{
    if (!other)
        return;
    other.Push(LuaState::Current());
    *this = Pop(LuaState::Current());
}

LuaRef::~LuaRef()
{
    if (*this)
        luaL_unref(LuaState::Current(), LUA_REGISTRYINDEX, m_ref);
}

LuaRef::operator bool() const
{
    return m_ref > 0 && m_state == s_states && LuaState::Current();
}

void LuaRef::Push(lua_State* L) const
{
    if (*this)
        lua_rawgeti(L, LUA_REGISTRYINDEX, m_ref);
    else
        lua_pushnil(L);
}
