#include "game/lua/script_api.h"

#include "game/lua/lua_libraries.h"

#include "game/base/debug.h"
#include "game/base/not_built.h"

#include "engine/core/clock.h"

#include <fmt/format.h>
#include <lua.hpp>

#include <chrono>

namespace {

struct ApiClass {
    const char* name;
    std::vector<ScriptMember> members;
    const void* instance = nullptr; // the object that scripts call, in the current state
};

std::array<ApiClass, 3>& Classes()
{
    static std::array<ApiClass, 3> classes{{{"GUIScriptAPI"}, {"LuaApi"}, {"GameLuaAPI"}}};
    return classes;
}

// What an API object holds; scripts can't make one themselves.
struct Object {
    const ApiClass* type;
};

const ApiClass* TypeOf(lua_State* L, int index)
{
    const auto* object = static_cast<const Object*>(lua_touserdata(L, index));
    return object && lua_objlen(L, index) == sizeof(Object) ? object->type : nullptr;
}

bool Is(lua_State* L, int index, const ApiClass& type)
{
    const void* object = lua_touserdata(L, index);
    return object && (object == type.instance || TypeOf(L, index) == &type);
}

// The one function behind all members. Its upvalues: the member, its class.
int Thunk(lua_State* L)
{
    const auto& member = *static_cast<const ScriptMember*>(lua_touserdata(L, lua_upvalueindex(1)));
    const auto* type = static_cast<const ApiClass*>(lua_touserdata(L, lua_upvalueindex(2)));
    const int given = lua_gettop(L) - 1;
    if (!Is(L, 1, *type))
        return luaL_error(L, "%s: call it on the API object, with a colon", member.name);
    if (given != member.arguments) {
        if (member.optional != 0 && (given > member.arguments || given < member.arguments - member.optional))
            return luaL_error(L, "invalid arguments to method: Veltor3DGame.%s.%s", type->name, member.name);
        if (member.optional == 0)
            return luaL_error(L, "%s takes %d arguments, not %d", member.name, member.arguments, given);
        lua_settop(L, member.arguments + 1);
    }
    char message[500];
    {
        const ScriptRunning running(L);
        try {
            const int results = member.invoke(L, member);
            if (!LuaCall::IsTooDeep())
                return results;
            std::snprintf(message, sizeof message, "%s: too many calls in one another", member.name);
        } catch (const std::exception& error) {
            std::snprintf(message, sizeof message, "%s: %s", member.name, error.what());
        }
    }
    return lua::Fail(L, message);
}

int ToString(lua_State* L)
{
    const ApiClass* type = TypeOf(L, 1);
    lua_pushfstring(L, "Veltor3DGame.%s", type ? type->name : "?");
    return 1;
}

// For names that the class doesn't have; nil.
int Unknown(lua_State* L)
{
    const auto* type = static_cast<const ApiClass*>(lua_touserdata(L, lua_upvalueindex(1)));
    if (lua_type(L, 2) == LUA_TSTRING)
        NotBuilt(fmt::format("{}:{} for scripts", type->name, lua::ReadText(L, 2)));
    return 0;
}

int ReadOnly(lua_State* L)
{
    return luaL_error(L, "the API classes can't be changed");
}

// Upvalues: the class, its objects' metatable, the name as the message has it.
int New(lua_State* L)
{
    if (lua_gettop(L) != 0)
        return luaL_error(L, "invalid arguments to ctor method: %s.New", lua_tostring(L, lua_upvalueindex(3)));
    auto* object = static_cast<Object*>(lua_newuserdata(L, sizeof(Object)));
    object->type = static_cast<const ApiClass*>(lua_touserdata(L, lua_upvalueindex(1)));
    lua_pushvalue(L, lua_upvalueindex(2));
    lua_setmetatable(L, -2);
    return 1;
}

// Puts a class into the module: a table that shows `members`, which is on top, but takes nothing new.
void Publish(lua_State* L, const char* module, const std::string& name)
{
    lua_getglobal(L, module);
    if (lua_isnil(L, -1)) {
        lua_pop(L, 1);
        lua_newtable(L);
        lua_pushvalue(L, -1);
        lua_setglobal(L, module);
    }
    lua_newtable(L); // the class
    lua_newtable(L); // its metatable
    lua_pushvalue(L, -4);
    lua_setfield(L, -2, "__index");
    lua_pushcfunction(L, ReadOnly);
    lua_setfield(L, -2, "__newindex");
    lua_setmetatable(L, -2);
    lua_setfield(L, -2, name.c_str());
    lua_pop(L, 2);
}

void Register(lua_State* L, ApiClass& type)
{
    const auto addNew = [&](const std::string& name) { // to the table on top; the objects' metatable lies below it
        lua_pushlightuserdata(L, &type);
        lua_pushvalue(L, -3);
        lua_pushstring(L, name.c_str());
        lua_pushcclosure(L, New, 3);
        lua_setfield(L, -2, "New");
        lua_pushcfunction(L, ToString);
        lua_setfield(L, -2, "__tostring");
    };
    const std::string className = fmt::format("Veltor3DGame.{}", type.name);

    lua_newtable(L); // the objects' metatable
    lua_pushcfunction(L, ToString);
    lua_setfield(L, -2, "__tostring");
    lua_pushstring(L, className.c_str());
    lua_setfield(L, -2, "__metatable"); // what scripts see of it

    lua_createtable(L, 0, int(type.members.size()) + 3);
    for (const ScriptMember& member : type.members) {
        lua_pushlightuserdata(L, const_cast<ScriptMember*>(&member));
        lua_pushlightuserdata(L, &type);
        lua_pushcclosure(L, Thunk, 2);
        lua_setfield(L, -2, member.name);
    }
    lua_newtable(L);
    lua_pushlightuserdata(L, &type);
    lua_pushcclosure(L, Unknown, 1);
    lua_setfield(L, -2, "__index");
    lua_setmetatable(L, -2);
    addNew(className);
    lua_pushvalue(L, -1);
    lua_setfield(L, -3, "__index"); // a plain table: no call is needed to find a member
    lua_getfield(L, -1, "New");
    lua_call(L, 0, 1);
    lua_pushvalue(L, -1);
    lua_setfield(L, -3, "Instance");
    type.instance = lua_touserdata(L, -1);
    lua_insert(L, -3); // object, metatable, members
    Publish(L, "Veltor3DGame", type.name);

    lua_newtable(L); // of the single instance's own class
    addNew(fmt::format("Veltor3DFramework.Singleton<{}>", className));
    lua_pushvalue(L, -3);
    lua_setfield(L, -2, "Instance");
    Publish(L, "Veltor3DFramework", fmt::format("Singleton_Veltor3DGame_{}", type.name));
    lua_pop(L, 2);
}

} // namespace

void LuaBinder::Add(ScriptApi api, const ScriptMember& member)
{
    Classes()[size_t(api)].members.push_back(member);
}

void LuaBinder::Bind(lua_State* L)
{
    const auto start = std::chrono::steady_clock::now();
    for (ApiClass& type : Classes())
        Register(L, type);
    const std::chrono::duration<float> seconds = std::chrono::steady_clock::now() - start;
    CDebug::Log("Register lua type cost time: {0}", seconds.count());
}

const std::vector<ScriptMember>& LuaBinder::Members(ScriptApi api)
{
    return Classes()[size_t(api)].members;
}

namespace lua {

namespace {

[[noreturn]] void WrongArgument(lua_State* L, int index, const char* due)
{
    throw ScriptError(fmt::format("argument {} must be a {}, not {}", index - 1, due, luaL_typename(L, index)));
}

} // namespace

double ArgumentNumber(lua_State* L, int index)
{
    const double number = lua_tonumber(L, index);
    if (number == 0 && !lua_isnumber(L, index))
        WrongArgument(L, index, "number");
    return number;
}

std::string_view ArgumentText(lua_State* L, int index)
{
    if (lua_isnil(L, index))
        return {};
    size_t size = 0;
    const char* text = lua_tolstring(L, index, &size);
    if (!text)
        WrongArgument(L, index, "string");
    return {text, size};
}

LuaRef ArgumentValue(lua_State* L, int index)
{
    lua_pushvalue(L, index);
    return LuaRef::Pop(L);
}

bool ArgumentTruth(lua_State* L, int index)
{
    if (!lua_isboolean(L, index))
        WrongArgument(L, index, "boolean");
    return lua_toboolean(L, index);
}

LuaFunction ArgumentFunction(lua_State* L, int index)
{
    if (!lua_isfunction(L, index))
        WrongArgument(L, index, "function");
    return LuaFunction(ArgumentValue(L, index));
}

LuaTable ArgumentTable(lua_State* L, int index)
{
    if (!lua_istable(L, index))
        WrongArgument(L, index, "table");
    return LuaTable(ArgumentValue(L, index));
}

} // namespace lua
