// Fingers and keys on their way to the windows. RJControl lies over the whole main canvas, below all else, and draws
// nothing: what no text field takes, it turns into a message for the game.
#pragma once

#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

#include <cstdint>
#include <utility>
#include <vector>

class RJControl : public engine::ui::Graphic, public engine::ui::PointerHandler {
public:
    // A faster drag upwards ends the voice record under way.
    static constexpr int CANCELRECORD_HOLD = 10;

    bool OnPress(const engine::ui::PointerEvent& event) override;
    void OnDrag(const engine::ui::PointerEvent& event) override;
    void OnRelease(const engine::ui::PointerEvent& event) override;
    bool OnScroll(const engine::ui::PointerEvent& event) override;
    void OnKey(int msg, int key);

protected:
    void FillMesh(engine::Mesh&) override {}

private:
    // Without a camera on the world there is no game to play.
    bool CanEvent() const;
    void Send(int msg, uint32_t flags, const engine::ui::PointerEvent& event);
    // Two fingers on the scene are a gesture there; the windows hear nothing until it is over.
    bool WndProcTouches(int msg);
    void OnMultiTouchesMove() const;
    float WholeSteps(const engine::ui::PointerEvent& event);

    struct Rest {
        int finger;
        float up;
    };
    std::vector<Rest> m_rests; // of slow drags, less than a unit each
    std::vector<engine::Touch> mTouchesOnScene;
    bool sMultiTouched = false;
};

// The engine's input, and what the game wants of it beside: keys for the windows, and the phone's back key.
class RJStandaloneInputModule : public engine::ui::InputModule {
public:
    void Process() override;

private:
    void ProcessKeyInput();

    struct Held {
        int key;
        uint32_t since;
        bool isTyped; // it went into a field, and must not become a hot key when the typing ends
    };
    std::vector<Held> m_held;
};
