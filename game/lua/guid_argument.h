// The ids of things, and sums of money, as scripts hand them over: decimal text. Nil is 0, any other text is the
// script's error.
#pragma once

#include "common/text.h"
#include "game/lua/script_api.h"

template <class Number>
struct ScriptNumberText {
    Number value = 0;
    operator Number() const { return value; }
    static ScriptNumberText Read(std::string_view text)
    {
        if (!text.data())
            return {};
        const size_t begin = text.find_first_not_of(' ');
        if (begin != text.npos)
            text = text.substr(begin, text.find_last_not_of(' ') + 1 - begin);
        if (text.starts_with('+'))
            text.remove_prefix(1);
        const std::optional<Number> number = common::WholeNumber<Number>(text);
        if (!number)
            throw ScriptError("\"" + std::string(text) + "\" is no id");
        return {*number};
    }
};
using ScriptGuid = ScriptNumberText<uint64_t>;
using ScriptGold = ScriptNumberText<int64_t>;

template <class Number>
struct ScriptArgument<ScriptNumberText<Number>> {
    static ScriptNumberText<Number> Read(lua_State* L, int index)
    {
        return ScriptNumberText<Number>::Read(lua::ReadText(L, index));
    }
};
