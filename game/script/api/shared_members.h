// Members that scripts find twice: CL answers the value, UI ("Lua_" in front) puts it into LuaRet and answers whether
// there is one.
//
//     const SharedMembers s_texts = {
//         Shared<[](TextOrNil text) { return ColorUtility::GetColor(text).Color(); }>("GetColor"),
//         Shared<GetFontStrWidth>("GetFontStrWidth"), // std::optional<int>: without a value CL answers 0
//         Done<[](uint32_t id) { LuaTask::Instance().DelTask(id); }>("DelDelayTask"),
//     };
#pragma once

#include "game/script/api/window_arguments.h"

#include <optional>

struct SharedMember {
    ScriptMember cl, ui;
};
struct SharedMembers {
    SharedMembers(std::initializer_list<SharedMember> members);
};

namespace lua {

template <auto Function, class Result, class... Args>
SharedMember Share(const char* name, Result (*)(Args...))
{
    return {Member(name, [](Args... args) { return Function(std::move(args)...); }),
            Member(name, [](Args... args) { return Return(Function(std::move(args)...)); })};
}
template <auto Function, class Value, class... Args>
SharedMember Share(const char* name, std::optional<Value> (*)(Args...))
{
    return {Member(name, [](Args... args) { return Function(std::move(args)...).value_or(Value()); }),
            Member(name, [](Args... args) {
                const std::optional<Value> value = Function(std::move(args)...);
                return value && Return(*value);
            })};
}
template <auto Function, class Result, class... Args>
ScriptMember AnswerTrue(const char* name, Result (*)(Args...))
{
    return Member(name, [](Args... args) { return Function(std::move(args)...), true; });
}

} // namespace lua

// The function's value.
template <auto Function>
SharedMember Shared(const char* name)
{
    return lua::Share<Function>(name, +Function);
}
// CL answers what the function does, UI always true.
template <auto Function>
SharedMember Done(const char* name)
{
    return {MakeMember(name, +Function), lua::AnswerTrue<Function>(name, +Function)};
}
// The same in both: it fills LuaRet itself.
inline SharedMember Same(const ScriptMember& member)
{
    return {member, member};
}
