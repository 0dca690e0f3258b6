// The one Lua state of the client, and every way into it: chunks, functions by name, globals, tables.
//
// LuaModule opens it; game code comes through LuaManager, which offers all of this. No script error leaves these calls:
// it is logged with its traceback, and the answer is false or the kind's empty value. While there is no state, nothing
// exists and nothing happens. Main thread only.
#pragma once

#include "game/lua/lua_value.h"

class LuaTable;

class LuaState {
public:
    // ---- Life

    static void Open(); // with its libraries; ends the one before
    static void Close();
    // None before Open. While a script calls the game, the coroutine that does.
    static lua_State* Current() { return s_current; }

    // ---- Chunks. `name` stands in error messages. False when the chunk failed.

    static bool DoBuff(std::string_view bytes, const std::string& name);
    static bool DoString(std::string_view text, const std::string& name);
    static bool DoFile(const std::string& file);

    // ---- Functions. "Bag.Open" is a function in a table, "Bag:Open" gets that table as its first argument.

    static bool FunctionExist(std::string_view name);
    // Whether there was such a function and it ran without an error. A missing one is logged, once.
    template <class... Args>
    static bool CallFunction(std::string_view name, const Args&... args);
    template <class... Args>
    static bool CallFunction(const LuaRef& function, const Args&... args);
    // Its first result.
    template <class T, class... Args>
    static T CallFunctionAndReturn(std::string_view name, const Args&... args);

    // ---- Globals

    static bool HasVar(std::string_view name);
    // `otherwise` when it is nil or of another kind; the latter is logged.
    template <class T>
    static T GetVar(std::string_view name, T otherwise = {});
    template <class T>
    static void SetVar(std::string_view name, const T& value);

    static void GC();

private:
    friend class LuaCall;
    friend class ScriptRunning;
    static inline lua_State* s_current = nullptr;
};

// Makes the coroutine that calls the game the current state, as long as the call lasts.
class ScriptRunning {
public:
    explicit ScriptRunning(lua_State* L) : m_before(LuaState::s_current) { LuaState::s_current = L; }
    ~ScriptRunning() { LuaState::s_current = m_before; }
    ScriptRunning(const ScriptRunning&) = delete;

private:
    lua_State* m_before;
};

// One protected call, step by step: name the function, push the arguments, run, read.
class LuaCall {
public:
    enum class Missing { Log, Quiet };
    LuaCall(); // only looks, and leaves the stack as it was
    explicit LuaCall(std::string_view function, Missing missing = Missing::Log);
    explicit LuaCall(const LuaRef& function);
    ~LuaCall();
    LuaCall(const LuaCall&) = delete;

    // Whether there is such a function.
    explicit operator bool() const { return m_function != 0; }
    lua_State* State() const { return m_state; }

    template <class T>
    void Push(const T& value)
    {
        lua::PushValue(m_state, value);
    }
    // Takes a chunk as the function; false when it doesn't compile, which is logged. Only source: the machine runs
    // compiled chunks unchecked.
    bool Load(std::string_view chunk, const std::string& name);
    // False after an error, which is logged.
    bool Run(int results = 0);

    // How deep a script called from a script called from... may be.
    static constexpr int kMaxDepth = 100;
    static bool IsRunning() { return s_depth > 0; }
    // Raised too deep: every script on the way out fails.
    static bool IsTooDeep() { return s_tooDeep; }
    // Whether scripts have used up their share of the machine's own stack.
    static bool IsStackShort();

private:
    void Begin();
    void TakeFunction(); // the one on top
    void LogError(bool isBare);

    lua_State* m_state;
    int m_top = 0;
    int m_function = 0;
    static inline int s_depth = 0;
    static inline uintptr_t s_stackStart = 0; // where the outermost call began
    static inline bool s_tooDeep = false;
};

// A table of the scripts.
class LuaTable : public LuaRef {
public:
    LuaTable() = default;
    explicit LuaTable(LuaRef table) : LuaRef(std::move(table)) {}
    static LuaTable New(int elements = 0);
    // {first, second, ...}
    template <class... Values>
    static LuaTable Of(const Values&... values)
    {
        LuaTable table = New(sizeof...(values));
        int index = 0;
        (table.Set(++index, values), ...);
        return table;
    }

    template <class T>
    void Set(int index, const T& value)
    {
        if (lua_State* L = Open()) {
            lua::PushValue(L, value);
            Store(L, index);
        }
    }
    template <class T>
    void Set(std::string_view key, const T& value)
    {
        if (lua_State* L = Open()) {
            lua::PushValue(L, value);
            Store(L, key);
        }
    }

    int Length() const;
    bool IsText(int index) const;
    // Converted, as far as it can be; none else.
    template <class T, class Key>
    std::optional<T> Find(const Key& key) const
    {
        const LuaCall look;
        if (!Fetch(key))
            return std::nullopt;
        if constexpr (std::derived_from<T, LuaRef>)
            return T(Table(look.State()));
        else
            return lua::Convert<T>(look.State(), -1);
    }
    template <class T, class Key>
    T Get(const Key& key, T otherwise = {}) const
    {
        std::optional<T> value = Find<T>(key);
        return value ? std::move(*value) : otherwise;
    }

private:
    lua_State* Open() const; // pushes the table
    static void Store(lua_State* L, int index);
    static void Store(lua_State* L, std::string_view key);
    bool Fetch(int index) const; // pushes the value; false for nil
    bool Fetch(std::string_view key) const;
    static LuaRef Table(lua_State* L); // the value on top, when it is one
};

template <class... Args>
bool LuaState::CallFunction(std::string_view name, const Args&... args)
{
    LuaCall call(name);
    if (!call)
        return false;
    (call.Push(args), ...);
    return call.Run();
}

template <class... Args>
bool LuaState::CallFunction(const LuaRef& function, const Args&... args)
{
    LuaCall call(function);
    if (!call)
        return false;
    (call.Push(args), ...);
    return call.Run();
}

namespace lua {

bool PushGlobal(lua_State* L, std::string_view name); // false for nil; pushes it all the same
void SetGlobal(lua_State* L, std::string_view name);  // to the value on top, which it takes
void LogWrongKind(std::string_view name, const std::exception& error);

// A table of the values, as events and answers hand them over.
void PushNewTable(lua_State* L, int elements);
void SetElement(lua_State* L, int index); // of the table below the value on top
template <class... Args>
void PushParams(lua_State* L, const Args&... args)
{
    PushNewTable(L, sizeof...(args));
    int index = 0;
    ((PushParam(L, args), SetElement(L, ++index)), ...);
}

} // namespace lua

template <class T, class... Args>
T LuaState::CallFunctionAndReturn(std::string_view name, const Args&... args)
{
    LuaCall call(name);
    if (!call)
        return T();
    (call.Push(args), ...);
    if (!call.Run(1))
        return T();
    try {
        return lua::Read<T>(call.State(), -1);
    } catch (const ScriptError& error) {
        lua::LogWrongKind(name, error);
        return T();
    }
}

template <class T>
T LuaState::GetVar(std::string_view name, T otherwise)
{
    const LuaCall look;
    if (!look.State() || !lua::PushGlobal(look.State(), name))
        return otherwise;
    try {
        return lua::Read<T>(look.State(), -1);
    } catch (const ScriptError& error) {
        lua::LogWrongKind(name, error);
        return otherwise;
    }
}

template <class T>
void LuaState::SetVar(std::string_view name, const T& value)
{
    const LuaCall look;
    if (!look.State())
        return;
    lua::PushValue(look.State(), value);
    lua::SetGlobal(look.State(), name);
}
