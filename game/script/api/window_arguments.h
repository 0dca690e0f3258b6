// Windows as scripts name them, for the members of GUI and UI.
//
// GUI takes a handle first. UI works on the current window, whose handle is in the scripts' global Temporary; its
// members answer whether they did their work, and hand values over in LuaRet.
#pragma once

#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/lua/lua_manager.h"
#include "game/lua/script_api.h"

// The window of a handle. One that is gone or of another class is quietly none.
template <class T = RDWndBase>
struct Wnd {
    T* window;
    bool IsMissing() const { return !window; }
    T* operator->() const { return window; }
    T& operator*() const { return *window; }
};

// Another class is the script's error.
template <class T>
struct Forced : Wnd<T> {};

// 0 is the desktop.
struct Root0 : Wnd<> {};

// The current one. Why there is none stands in the log.
template <class T = RDWndBase>
struct Cur : Wnd<T> {};

RDWndBase* CurrentWindow();
void LogWrongCurrent(const RDWndBase& window);

template <class T>
struct ScriptArgument<Wnd<T>> {
    static Wnd<T> Read(lua_State* L, int index)
    {
        RDWndBase* window = UIManager::The().GetWndHandle(ScriptArgument<int>::Read(L, index));
        return {dynamic_cast<T*>(window)};
    }
};
template <class T>
struct ScriptArgument<Forced<T>> {
    static Forced<T> Read(lua_State* L, int index)
    {
        RDWndBase* window = UIManager::The().GetWndHandle(ScriptArgument<int>::Read(L, index));
        T* forced = dynamic_cast<T*>(window);
        if (window && !forced)
            throw ScriptError("the window " + window->GetIDM() + " is of another kind");
        return {{forced}};
    }
};
template <>
struct ScriptArgument<Root0> {
    static Root0 Read(lua_State* L, int index)
    {
        const int handle = ScriptArgument<int>::Read(L, index);
        return {{handle ? UIManager::The().GetWndHandle(handle) : UIManager::The().GetDeskTopM()}};
    }
};
template <class T>
struct ScriptArgument<Cur<T>> {
    static constexpr int kTakes = 0;
    static Cur<T> Read(lua_State*, int)
    {
        RDWndBase* window = CurrentWindow();
        T* current = dynamic_cast<T*>(window);
        if (window && !current)
            LogWrongCurrent(*window);
        return {{current}};
    }
};

// Puts {first, second} into LuaRet and answers true.
template <class... Values>
bool ReturnTable(const Values&... values)
{
    return LuaManager::Instance().SetLuaRet(LuaTable::Of(values...));
}
template <class T>
bool Return(const T& value)
{
    return LuaManager::Instance().SetLuaRet(value);
}

// The scripts work on it from now on, and get its handle. False for none.
bool MakeCurrent(const RDWndBase* window);

// Whoever listens to the release gets it, else who listens to the click. For them it isn't the player who presses.
void PressByScript(RDWndBase& window, int up, int click);

// What scripts may call although it has no effect on a phone: answers false.
template <class... Args>
ScriptMember Nothing(const char* name)
{
    return Member(name, [](Args...) { return false; });
}

// ---- Members that are just a method or field of the window

namespace lua {

template <class Window>
struct Handle {
    using Type = Wnd<Window>;
};
template <class Window>
struct Handle<Forced<Window>> {
    using Type = Forced<Window>;
};

template <auto Method, class Window, class Result, class... Args>
ScriptMember GuiMethod(const char* name)
{
    return Member(
        name,
        [](typename Handle<Window>::Type window, std::remove_cvref_t<Args>... args) -> std::remove_cvref_t<Result> {
            return (window.window->*Method)(std::move(args)...);
        });
}
template <auto Method, class Window, class Result, class... Args>
ScriptMember UiMethod(const char* name)
{
    return Member(name, [](Cur<Window> window, std::remove_cvref_t<Args>... args) {
        if constexpr (std::is_void_v<Result>) {
            (window.window->*Method)(std::move(args)...);
            return true;
        } else {
            return Return((window.window->*Method)(std::move(args)...));
        }
    });
}

template <class Window, class Method>
struct MethodOf;
template <class Window, class Owner, class Result, class... Args>
struct MethodOf<Window, Result (Owner::*)(Args...)> {
    using Target = std::conditional_t<std::is_void_v<Window>, Owner, Window>;
    template <auto Method>
    static ScriptMember Gui(const char* name)
    {
        return GuiMethod<Method, Target, Result, Args...>(name);
    }
    template <auto Method>
    static ScriptMember Ui(const char* name)
    {
        return UiMethod<Method, Target, Result, Args...>(name);
    }
};
template <class Window, class Owner, class Result, class... Args>
struct MethodOf<Window, Result (Owner::*)(Args...) const> : MethodOf<Window, Result (Owner::*)(Args...)> {};

} // namespace lua

// The method with the script's arguments; its result is the script's. `Window` narrows the class that has it, and may
// be Forced<…>.
template <auto Method, class Window = void>
ScriptMember Gui(const char* name)
{
    return lua::MethodOf<Window, decltype(Method)>::template Gui<Method>(name);
}
// On the current window. Its result goes to LuaRet.
template <auto Method, class Window = void>
ScriptMember Ui(const char* name)
{
    return lua::MethodOf<Window, decltype(Method)>::template Ui<Method>(name);
}

// A row of GUI's tables. It may stand for a member of UI too, whose name has "Lua_" in front.
struct GuiMember {
    ScriptMember gui;
    std::optional<ScriptMember> ui;

    GuiMember(const ScriptMember& member) : gui(member) {}
    GuiMember(const ScriptMember& member, const ScriptMember& current) : gui(member), ui(current) {}
    template <class Value>
    GuiMember Else(Value value) const
    {
        GuiMember member = *this;
        member.gui = gui.Else(value);
        return member;
    }
};
template <auto Method, class Window = void>
GuiMember GuiAndUi(const char* name)
{
    return {Gui<Method, Window>(name), Ui<Method, Window>(name)};
}
// On the current window in both.
inline GuiMember OfCurrent(const ScriptMember& member)
{
    return {member, member};
}
struct GuiMembers {
    GuiMembers(std::initializer_list<GuiMember> members);
};
