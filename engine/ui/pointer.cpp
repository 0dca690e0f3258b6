#include "engine/ui/pointer.h"

#include "engine/core/clock.h"
#include "engine/ui/canvas.h"

#include <algorithm>

namespace engine::ui {
namespace {

constexpr double kDoubleClickTime = 0.3; // seconds between two presses
constexpr float kDoubleClickReach = 12;  // pixels

InputModule* s_current = nullptr;

bool IsWithin(const GameObject* object, const GameObject& ancestor)
{
    while (object && object != &ancestor)
        object = object->Parent();
    return object;
}

// Asks the handlers from the object upwards until one takes the event. A handler may change the tree: the way up is
// settled before.
template <class Ask>
bool AskUpwards(GameObject* object, Ask ask, Ref<Component>& taker, PointerHandler*& takingHandler)
{
    struct Asked {
        Ref<Component> component;
        PointerHandler* handler;
    };
    std::vector<Asked> chain;
    for (; object; object = object->Parent())
        for (const std::unique_ptr<Component>& component : object->Components())
            if (auto* handler = dynamic_cast<PointerHandler*>(component.get()))
                chain.push_back({component.get(), handler});
    for (const Asked& one : chain)
        if (one.component && one.component->IsLive() && ask(*one.handler)) {
            taker = one.component;
            takingHandler = one.handler;
            return true;
        }
    return false;
}

} // namespace

InputModule* InputModule::Current()
{
    return s_current;
}

void InputModule::OnEnable()
{
    s_current = this;
    m_hook = World::The().OnFrameStep(FrameStep::Input, [this] { Process(); });
}

void InputModule::OnDisable()
{
    Select(nullptr);
    m_pressed.clear();
    m_hook.reset();
    if (s_current == this)
        s_current = nullptr;
}

Graphic* InputModule::Hit(glm::vec2 pixel)
{
    for (Canvas* canvas : Canvas::All())
        if (!canvas->Camera() || !canvas->Camera()->target)
            if (Graphic* hit = canvas->Hit(pixel))
                return hit;
    return nullptr;
}

void InputModule::Process()
{
    const Ref<InputModule> self = this; // a handler may end it
    for (size_t i = 0; self && i < Input::Touches().size(); ++i) {
        const Touch touch = Input::Touches()[i];
        if (touch.phase == TouchPhase::Began) {
            Press(touch);
            continue;
        }
        const auto pressed = std::find_if(m_pressed.begin(), m_pressed.end(),
                                          [&](const Pressed& one) { return one.event.finger == touch.finger; });
        if (pressed == m_pressed.end())
            continue;
        if (touch.phase == TouchPhase::Moved)
            Move(*pressed, touch);
        else if (touch.phase != TouchPhase::Stationary)
            Release(size_t(pressed - m_pressed.begin()), touch);
    }
    if (!self)
        return;
    if (const glm::vec2 position = Input::PointerPosition(); position != m_lastPosition) {
        const glm::vec2 movement = position - std::exchange(m_lastPosition, position);
        if (Input::Touches().empty()) // each touch has moved above
            OnPointerMove({.position = position, .pressPosition = position, .movement = movement});
    }
    if (self && Input::Wheel() != 0)
        Scroll();
    if (self)
        if (auto* selected = dynamic_cast<Selectable*>(m_selected.Get()))
            selected->OnSelectedFrame();
}

void InputModule::Press(const Touch& touch)
{
    // A finger that is pressed again was lost in between.
    Cancel(touch.finger);

    const bool isQuick =
        Clock::Now() - m_lastPress.time < kDoubleClickTime &&
        glm::all(glm::lessThan(glm::abs(touch.position - m_lastPress.position), glm::vec2(kDoubleClickReach)));
    m_lastPress = {touch.position, Clock::Now(), isQuick ? m_lastPress.clicks + 1 : 1};

    Pressed pressed;
    pressed.event = {.finger = touch.finger,
                     .position = touch.position,
                     .pressPosition = touch.position,
                     .clicks = m_lastPress.clicks};
    Graphic* hit = Hit(touch.position);
    GameObject* target = hit ? &hit->Owner() : nullptr;
    pressed.event.target = target;
    if (m_selected && !IsWithin(target, m_selected->Owner()))
        Select(nullptr);
    if (!pressed.event.target)
        return;
    const auto ask = [&](PointerHandler& handler) { return handler.OnPress(pressed.event); };
    if (AskUpwards(target, ask, pressed.component, pressed.handler) && pressed.component)
        m_pressed.push_back(std::move(pressed));
}

void InputModule::Move(Pressed& pressed, const Touch& touch)
{
    pressed.event.movement = touch.position - pressed.event.position;
    pressed.event.position = touch.position;
    const PointerEvent event = pressed.event;
    if (glm::length(touch.position - event.pressPosition) >= PointerHandler::kDragThreshold)
        pressed.isDragged = true;
    const bool isDragged = pressed.isDragged;
    const Ref<Component> component = pressed.component;
    PointerHandler* handler = pressed.handler;
    OnPointerMove(event); // may end the press
    if (isDragged && event.movement != glm::vec2(0) && component && component->IsLive())
        handler->OnDrag(event);
}

void InputModule::Release(size_t index, const Touch& touch)
{
    Pressed pressed = std::move(m_pressed[index]);
    m_pressed.erase(m_pressed.begin() + ptrdiff_t(index));
    if (!pressed.component)
        return;
    PointerEvent& event = pressed.event;
    event.movement = touch.position - event.position;
    event.position = touch.position;
    event.isCancelled = touch.phase == TouchPhase::Cancelled;
    const Graphic* hit = event.isCancelled ? nullptr : Hit(touch.position);
    const bool isClick = hit && IsWithin(&hit->Owner(), pressed.component->Owner());
    pressed.handler->OnRelease(event);
    if (isClick && pressed.component && pressed.component->IsLive())
        pressed.handler->OnClick(event);
}

void InputModule::Cancel(int finger)
{
    for (size_t i = 0; i < m_pressed.size(); ++i)
        if (m_pressed[i].event.finger == finger) {
            const Touch touch{finger, TouchPhase::Cancelled, m_pressed[i].event.position, {0, 0}};
            Release(i, touch);
            return;
        }
}

void InputModule::Scroll()
{
    const glm::vec2 position = Input::PointerPosition();
    Graphic* hit = Hit(position);
    if (!hit)
        return;
    const PointerEvent event{
        .position = position, .pressPosition = position, .wheel = Input::Wheel(), .target = &hit->Owner()};
    Ref<Component> taker;
    PointerHandler* handler = nullptr;
    AskUpwards(&hit->Owner(), [&](PointerHandler& one) { return one.OnScroll(event); }, taker, handler);
}

void InputModule::Select(Component* component)
{
    if (m_selected == component)
        return;
    const Ref<Component> next = component;
    if (const Ref<Component> before = std::exchange(m_selected, nullptr))
        if (auto* selectable = dynamic_cast<Selectable*>(before.Get()))
            selectable->OnDeselect();
    if (m_selected || !next) // the one that left chose another
        return;
    m_selected = next;
    if (auto* selectable = dynamic_cast<Selectable*>(next.Get()))
        selectable->OnSelect();
}

} // namespace engine::ui
