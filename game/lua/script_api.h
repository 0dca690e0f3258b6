// What scripts may call: the objects GUI, UI and CL with their members. Tables of lambdas, each next to what it serves:
//
//     const GuiMembers s_buttons = {
//         Member("ButtonSetScale", [](Wnd<RDWndButton> b, int x, int y) { b->ButtonSetScale(x / 1e4f, y / 1e4f); }),
//         Gui<&RDWndButton::GetButtonShine>("ButtonGetShine"),
//         GuiAndUi<&RDWndButton::SetButtonShine>("ButtonSetShine"),
//         Member("ImageGetRenderState", [](Wnd<RDWndImage> i) { return i->m_RenderState; }).Else(-1),
//     };
//
// A member gets exactly its parameters, each converted to its type. What doesn't convert, and any std::exception that
// the member throws, is an error in the calling script; the game never sees it. All members of one signature share the
// code that converts for them.
//
//     integers      truncated; more bits than the type has are an error, but the sign doesn't count: 0xffffffff is -1
//     string_view   a text or number; nil is an error. It lives as long as the call.
//     TextOrNil     the same, and nil is the empty text
//     bool          true or false
//     LuaTable      nil is an error
//     LuaFunction   nil is an error
//     LuaRef        any value
#pragma once

#include "game/lua/lua_state.h"

#include <array>
#include <tuple>
#include <vector>

enum class ScriptApi { GUI, UI, CL };

struct TextOrNil : std::string_view {
    using std::string_view::string_view;
};

struct LuaFunction : LuaRef {
    explicit LuaFunction(LuaRef function) : LuaRef(std::move(function)) {}
};

// Reads the argument at a place of the stack. Higher rooms specialize it for types of their own:
//  - when such a value answers IsMissing(), the function isn't run and the script gets the member's failure value;
//  - `static constexpr int kTakes = 0` is for what comes from elsewhere than the arguments.
template <class T>
struct ScriptArgument;

template <class T>
constexpr int ArgumentsTaken()
{
    if constexpr (requires { ScriptArgument<std::remove_cvref_t<T>>::kTakes; })
        return ScriptArgument<std::remove_cvref_t<T>>::kTakes;
    else
        return 1;
}

struct ScriptMember {
    using Function = void (*)();

    const char* name;
    Function function;
    int (*invoke)(lua_State* L, const ScriptMember& member); // for all functions of its signature; how many results
    int arguments;                                           // without the object
    int optional = 0;                                        // of them, at the end
    double failNumber = 0;
    const char* failText = "";

    // What the script gets when a parameter names nothing, if not false, 0 or the empty text.
    ScriptMember Else(double value) const
    {
        ScriptMember member = *this;
        member.failNumber = value;
        return member;
    }
    ScriptMember Else(const char* value) const
    {
        ScriptMember member = *this;
        member.failText = value;
        return member;
    }
    // The last ones may be left out; they count as nil.
    ScriptMember Optional(int count) const
    {
        ScriptMember member = *this;
        member.optional = count;
        return member;
    }
};

class LuaBinder {
public:
    // Before any state is opened; the tables below do it.
    static void Add(ScriptApi api, const ScriptMember& member);
    // Veltor3DGame.GUIScriptAPI, .LuaApi and .GameLuaAPI, each with its Instance.
    static void Bind(lua_State* L);
    // All that are registered, for whoever wants to look.
    static const std::vector<ScriptMember>& Members(ScriptApi api);
};

// A table of members. GuiMembers stands with the windows that its rows name.
template <ScriptApi Api>
struct ScriptMembers {
    ScriptMembers(std::initializer_list<ScriptMember> members)
    {
        for (const ScriptMember& member : members)
            LuaBinder::Add(Api, member);
    }
};
using UiMembers = ScriptMembers<ScriptApi::UI>;
using ClMembers = ScriptMembers<ScriptApi::CL>;

// ---- How a member is made and called

namespace lua {

double ArgumentNumber(lua_State* L, int index);
std::string_view ArgumentText(lua_State* L, int index);
LuaRef ArgumentValue(lua_State* L, int index);
bool ArgumentTruth(lua_State* L, int index);
LuaFunction ArgumentFunction(lua_State* L, int index);
LuaTable ArgumentTable(lua_State* L, int index);

} // namespace lua

template <std::integral T>
struct ScriptArgument<T> {
    static T Read(lua_State* L, int index)
    {
        if constexpr (std::is_same_v<T, bool>) {
            return lua::ArgumentTruth(L, index);
        } else {
            const double number = std::trunc(lua::ArgumentNumber(L, index));
            using Unsigned = std::make_unsigned_t<T>;
            constexpr double End = 2.0 * double(std::numeric_limits<Unsigned>::max() / 2 + 1);
            if (!(number >= -End / 2 && number < End))
                lua::OutOfRange(number);
            return number < 0 ? T(int64_t(number)) : T(uint64_t(number));
        }
    }
};
template <class T>
    requires std::is_enum_v<T>
struct ScriptArgument<T> {
    static T Read(lua_State* L, int index) { return T(ScriptArgument<std::underlying_type_t<T>>::Read(L, index)); }
};
template <std::floating_point T>
struct ScriptArgument<T> {
    static T Read(lua_State* L, int index) { return T(lua::ArgumentNumber(L, index)); }
};
template <>
struct ScriptArgument<std::string_view> {
    static std::string_view Read(lua_State* L, int index) { return lua::ArgumentText(L, index); }
};
template <>
struct ScriptArgument<std::string> {
    static std::string Read(lua_State* L, int index) { return std::string(lua::ArgumentText(L, index)); }
};
template <>
struct ScriptArgument<TextOrNil> {
    static TextOrNil Read(lua_State* L, int index)
    {
        const std::string_view text = lua::ReadText(L, index);
        return {text.data(), text.size()};
    }
};
template <>
struct ScriptArgument<LuaRef> {
    static LuaRef Read(lua_State* L, int index) { return lua::ArgumentValue(L, index); }
};
template <>
struct ScriptArgument<LuaFunction> {
    static LuaFunction Read(lua_State* L, int index) { return lua::ArgumentFunction(L, index); }
};
template <>
struct ScriptArgument<LuaTable> {
    static LuaTable Read(lua_State* L, int index) { return lua::ArgumentTable(L, index); }
};

template <class Result, class... Args>
struct ScriptSignature {
    using Function = Result (*)(Args...);

    static int Invoke(lua_State* L, const ScriptMember& member)
    {
        return Invoke(L, member, std::index_sequence_for<Args...>());
    }

private:
    template <class T>
    static bool IsMissing(const T& argument)
    {
        if constexpr (requires { argument.IsMissing(); })
            return argument.IsMissing();
        else
            return false;
    }

    // Where the n-th parameter's argument is. The first is the object.
    static constexpr std::array<int, sizeof...(Args) + 1> Places()
    {
        std::array<int, sizeof...(Args) + 1> places{2};
        const int taken[] = {ArgumentsTaken<Args>()..., 0};
        for (size_t i = 0; i < sizeof...(Args); ++i)
            places[i + 1] = places[i] + taken[i];
        return places;
    }

    template <size_t... I>
    static int Invoke(lua_State* L, const ScriptMember& member, std::index_sequence<I...>)
    {
        // Braces read them from left to right.
        std::tuple<std::remove_cvref_t<Args>...> arguments{
            ScriptArgument<std::remove_cvref_t<Args>>::Read(L, Places()[I])...};
        const bool isMissing = (IsMissing(std::get<I>(arguments)) || ...);
        const auto function = reinterpret_cast<Function>(member.function);
        if constexpr (std::is_void_v<Result>) {
            if (!isMissing)
                function(std::get<I>(std::move(arguments))...);
            return 0;
        } else {
            if (!isMissing)
                lua::PushValue(L, function(std::get<I>(std::move(arguments))...));
            else if constexpr (std::is_same_v<Result, bool>)
                lua::Push(L, member.failNumber != 0);
            else if constexpr (std::is_arithmetic_v<Result>)
                lua::Push(L, member.failNumber);
            else
                lua::Push(L, std::string_view(member.failText));
            return 1;
        }
    }
};

template <class Result, class... Args>
ScriptMember MakeMember(const char* name, Result (*function)(Args...))
{
    return {name, reinterpret_cast<ScriptMember::Function>(function), ScriptSignature<Result, Args...>::Invoke,
            (0 + ... + ArgumentsTaken<Args>())};
}

template <class Lambda>
ScriptMember Member(const char* name, Lambda lambda)
{
    return MakeMember(name, +lambda);
}
