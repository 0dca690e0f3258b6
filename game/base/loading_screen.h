// What the lower rooms tell the loading screen. The screen itself fills this table when it exists; until then the
// calls do nothing but keep their last value. Main thread only.
#pragma once

#include <functional>
#include <string>
#include <string_view>

class LoadingScreen {
public:
    static void SetInfo(std::string_view text);      // what is going on
    static void SetPercent(float part);              // 0 to 1
    static void SetErrorText(std::string_view text); // shown in red; also forbids entering the game
    static void Update();                            // once a frame

    static const std::string& Info() { return s_info; }
    static const std::string& ErrorText() { return s_error; }
    static float Percent() { return s_percent; }
    static bool ForbidsEntering() { return !s_error.empty(); }

    struct Shown {
        std::function<void(std::string_view)> info;
        std::function<void(float)> percent;
        std::function<void(std::string_view)> errorText;
        std::function<void()> update;
    };
    static inline Shown shown;

private:
    static inline std::string s_info;
    static inline std::string s_error;
    static inline float s_percent = 0;
};
