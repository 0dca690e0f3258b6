// The screen in front of the loading: a higher room has it and fills this table. What it shows stands in LoadManager.
#pragma once

#include <functional>

struct LoadingScreen {
    static inline std::function<void()> Show;       // put it up; start-up does this first
    static inline std::function<void()> Update;     // once a frame, as long as the program runs
    static inline std::function<void()> UpdateBack; // the scripts are there: its background may come from them
};
