// Fingers (the mouse is finger 0) and keys find the objects they are meant for. Main thread only.
//
// A press goes to the topmost pointer target under it and from there up the tree to the first handler that takes it.
// Who took it gets that finger's drags and its release, wherever the finger is; each finger goes its own way. Handlers
// may destroy anything, themselves included.
#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/input.h"
#include "engine/core/world.h"

#include <glm/vec2.hpp>

#include <memory>
#include <vector>

namespace engine::ui {

class Graphic;

// Positions are pixels from the lower left, as in Input.
struct PointerEvent {
    int finger = 0;
    glm::vec2 position{0};
    glm::vec2 pressPosition{0};
    glm::vec2 movement{0};    // since this finger's last event
    float wheel = 0;          // lines, away from the user is positive
    bool isCancelled = false; // the release is none of the user's doing
    int clicks = 1;           // quick presses at one place: 2 is a double click
    Ref<GameObject> target;   // what lay under the press, or the wheel
};

// What a component answers to, beside its own base class. Each answers whether it took the event; if not, the next one
// up the tree is asked.
class PointerHandler {
public:
    virtual ~PointerHandler() = default;

    virtual bool OnPress(const PointerEvent&) { return false; }
    virtual bool OnScroll(const PointerEvent&) { return false; }

    // Only for who took the press.
    virtual void OnDrag(const PointerEvent&) {}    // it moved, once it is kDragThreshold pixels away
    virtual void OnRelease(const PointerEvent&) {} // always comes, unless the component is gone
    virtual void OnClick(const PointerEvent&) {}   // after the release, when it still lay on the handler's object

    static constexpr float kDragThreshold = 10;
};

// Gets the keys and the typed text while it is selected.
class Selectable {
public:
    virtual ~Selectable() = default;
    virtual void OnSelect() {}
    virtual void OnDeselect() {}
    virtual void OnSelectedFrame() {} // once a frame, before the game's own steps
};

// Reads the input once a frame, before the game's own steps. Have one, on an object that stays; derive from it to see
// more of the input. Keep it off, and no canvas takes anything.
class InputModule : public Component {
public:
    // The live one, or none.
    static InputModule* Current();

    // One frame's input. The base sends pointers first, then keys to what is selected.
    virtual void Process();

    // A component that is Selectable too; none deselects.
    void Select(Component* component);
    Component* Selected() const { return m_selected.Get(); }

    // The topmost pointer target there, on any canvas.
    static Graphic* Hit(glm::vec2 pixel);

    // Gives up a finger's press: its handler gets a cancelled release, and nothing more of it.
    void Cancel(int finger);

    void OnEnable() override;
    void OnDisable() override;

protected:
    // Called for each step of a finger, and of the mouse when it moves unpressed.
    virtual void OnPointerMove(const PointerEvent&) {}

private:
    struct Pressed {
        PointerEvent event;
        Ref<Component> component;
        PointerHandler* handler = nullptr;
        bool isDragged = false;
    };
    void Press(const Touch& touch);
    void Move(Pressed& pressed, const Touch& touch);
    void Release(size_t index, const Touch& touch);
    void Scroll();

    World::Hook m_hook;
    std::vector<Pressed> m_pressed;
    Ref<Component> m_selected;
    glm::vec2 m_lastPosition{-1};
    struct LastPress {
        glm::vec2 position{0};
        double time = -1;
        int clicks = 0;
    } m_lastPress;
};

} // namespace engine::ui
