// What the interface asks of higher rooms: scripts, sounds, the game's own input handling. They fill this in at
// start-up; what nobody has filled does nothing.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

struct EventDataD;

struct GuiCalls {
    template <class Signature>
    using Call = std::function<Signature>;

    // ---- Scripts

    // By name, for an event of a window.
    static inline Call<void(std::string_view function, const EventDataD& data, std::string_view param)>
        CallUIEventLuaFunc;
    // An event of the game (LuaEventDefine) without arguments.
    static inline Call<void(int event)> OnGameLuaEvent;
    static inline Call<void(const std::string& chunk, const std::string& name)> RunLuaString;

    // ---- Sounds

    // `kind` is an eSoundEffectType.
    static inline Call<void(const char* path, int kind)> Play2D;

    // ---- The game behind the windows

    // Every message goes there first; it hands it to UIManager::PostMessageM and takes what no window wants.
    static inline Call<void(int msg, uint32_t flags, float x, float y, int touchID)> WndProc;
    static inline Call<void()> onClickBackKey;
    static inline Call<void()> CancelRecord; // of the voice
    // Whether two fingers on the scene are a gesture there: they are where a joystick is shown and no game pad is in
    // use. Its own touch is over then.
    static inline Call<bool()> BeginGesture;
    static inline Call<bool()> IsRockActive;

    template <class Signature, class... Args>
    static void Do(const Call<Signature>& call, Args&&... args)
    {
        if (call)
            call(std::forward<Args>(args)...);
    }
};
