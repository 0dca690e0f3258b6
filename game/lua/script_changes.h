// What the scripts say can only change while one of them runs, or when the game writes into their tables. So whoever
// asks them the same question thousands of times a frame may keep the answer:
//
//     Door.Fill(UntilScriptsRun<GameBaseBridge::CorrectFontWidth>);
//
// Main thread only.
#pragma once

#include "game/lua/lua_state.h"

#include <cstdint>

namespace lua {
uint64_t Changes(); // another number after each
}

template <auto Ask>
auto UntilScriptsRun()
{
    static uint64_t s_since = ~uint64_t(0);
    static decltype(Ask()) s_answer{};
    if (LuaCall::IsRunning())
        return Ask();
    if (const uint64_t now = lua::Changes(); now != s_since) {
        s_answer = Ask();
        s_since = now;
    }
    return s_answer;
}
