// What a window keeps only once it is needed. For the window's own sources.
#pragma once

#include "game/gui/wnd_base.h"

#include <array>
#include <utility>

struct RDWndBase::Rare {
    // ---- Events. Handlers are shared with the call that runs them, so they may be replaced meanwhile.

    std::map<int, std::shared_ptr<const EventHandler>> code;
    std::map<int, std::vector<std::string>> scripts;
    std::map<int, ScriptEventItemD> namedScripts;
    std::map<int, std::shared_ptr<const ScriptEventObj>> scriptObjects;

    // ---- Timers, in the order of adding

    struct Timer {
        int ID;
        int elapse;       // milliseconds
        uint32_t oldTime; // of the last firing, or of the adding
        std::shared_ptr<const std::function<void(int)>> handle;
        std::string ScriptHandle, ScriptParam;
    };
    std::vector<Timer> timers;
    std::vector<int> timerIDs; // those that the update under way goes through
    bool areTimersChanged = false;

    // ---- A click that waits for a second one

    struct Click {
        WndRef sender;
        uint32_t tick;
        bool isWaiting;
    };
    std::optional<Click> click;

    // ---- Taps that stand for other buttons

    int touches = 0; // their kinds
    uint32_t pressedAt = 0, tappedAt = 0;
    RDPoint pressed, tapped{RD_INT_INF, RD_INT_INF};

    // ---- The effect of opening and closing. Steps are those of a render pass.

    float initScale = 0.1f, finalScale = 1, scaleStep = 0.1f;
    float initOpacity = 0.1f, finalOpacity = 1, opacityStep = 0.1f;
    float scale = 0, opacity = 0;
    bool isOpening = true;
    uint32_t endCloseStartTick = 0;

    ActionAttr attr;

    // ---- Hints and tips

    std::vector<std::string> hint;
    int hintWidth = 110;
    RDColor hintColor{0xffffffff};
    bool isHaveTip = false, isTipsAutoRemove = true;
    std::string tipFunction, tipInfo;
    std::vector<WndRef> tips;

    // ---- Order

    std::vector<std::pair<engine::Ref<engine::ui::Box>, int64_t>> parts; // of its own pictures
    std::vector<WndRef> guests; // drawn in it, though another window is their parent
    std::vector<std::string> childrenToTop, childrenToBottom;

    // ---- What its owner keeps

    std::array<int64_t, USERDATA_MAX> userData{};
    std::map<std::string, std::string, std::less<>> properties;
};
