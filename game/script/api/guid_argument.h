// The ids of things as scripts hand them over: decimal text. Nil is 0, any other text is the script's error.
#pragma once

#include "common/text.h"
#include "game/script/runtime/script_api.h"

struct ScriptGuid {
    uint64_t value = 0;
    operator uint64_t() const { return value; }
    static ScriptGuid Read(std::string_view text)
    {
        if (!text.data())
            return {};
        const size_t begin = text.find_first_not_of(' ');
        if (begin != text.npos)
            text = text.substr(begin, text.find_last_not_of(' ') + 1 - begin);
        if (text.starts_with('+'))
            text.remove_prefix(1);
        const std::optional<uint64_t> guid = common::WholeNumber<uint64_t>(text);
        if (!guid)
            throw ScriptError("\"" + std::string(text) + "\" is no id");
        return {*guid};
    }
};

template <>
struct ScriptArgument<ScriptGuid> {
    static ScriptGuid Read(lua_State* L, int index) { return ScriptGuid::Read(lua::ReadText(L, index)); }
};
