#include "engine/core/input.h"

#include <algorithm>
#include <deque>
#include <vector>

namespace engine {
namespace {

struct PointerStep {
    int finger;
    TouchPhase phase; // Began, Moved, Ended or Cancelled
    glm::vec2 position;
};

struct State {
    std::vector<Touch> touches;
    std::deque<PointerStep> waitingSteps;
    std::vector<KeyEvent> keyEvents;
    std::vector<KeyEvent> waitingKeys;
    std::vector<int> held, pressed, released;
    glm::vec2 pointer{0};
    bool hovers = false;
    float wheel = 0;
    float waitingWheel = 0;
    bool textInput = false;
    glm::vec2 caretFrom{0}, caretTo{0};
};

State& The()
{
    static State state;
    return state;
}

bool Has(const std::vector<int>& keys, int key)
{
    return std::find(keys.begin(), keys.end(), key) != keys.end();
}

struct NamedKey {
    std::string_view name;
    int key;
};
constexpr NamedKey kNamedKeys[] = {
    {"Backspace", Key::Backspace},
    {"Tab", Key::Tab},
    {"Return", Key::Return},
    {"Escape", Key::Escape},
    {"Space", Key::Space},
    {"Delete", Key::Delete},
    {"KeypadEnter", Key::KeypadEnter},
    {"Up", Key::Up},
    {"Down", Key::Down},
    {"Left", Key::Left},
    {"Right", Key::Right},
    {"Insert", Key::Insert},
    {"Home", Key::Home},
    {"End", Key::End},
    {"PageUp", Key::PageUp},
    {"PageDown", Key::PageDown},
    {"LeftShift", Key::LeftShift},
    {"RightShift", Key::RightShift},
    {"LeftControl", Key::LeftControl},
    {"RightControl", Key::RightControl},
    {"LeftAlt", Key::LeftAlt},
    {"RightAlt", Key::RightAlt},
};

} // namespace

int Key::FromName(std::string_view name)
{
    if (name.size() == 1 && name[0] > ' ' && name[0] < 127)
        return name[0] >= 'A' && name[0] <= 'Z' ? name[0] + 32 : name[0];
    if (name.size() <= 3 && name.starts_with('F')) {
        const int number = std::atoi(std::string(name.substr(1)).c_str());
        return number >= 1 && number <= 12 ? F1 + number - 1 : 0;
    }
    for (const NamedKey& one : kNamedKeys)
        if (one.name == name)
            return one.key;
    return 0;
}

std::span<const Touch> Input::Touches()
{
    return The().touches;
}

glm::vec2 Input::PointerPosition()
{
    return The().pointer;
}

bool Input::IsHovering()
{
    return The().hovers;
}

float Input::Wheel()
{
    return The().wheel;
}

bool Input::IsKeyHeld(int key)
{
    return Has(The().held, key);
}

bool Input::IsKeyPressed(int key)
{
    return Has(The().pressed, key);
}

bool Input::IsKeyReleased(int key)
{
    return Has(The().released, key);
}

std::span<const int> Input::HeldKeys()
{
    return The().held;
}

std::span<const KeyEvent> Input::KeyEvents()
{
    return The().keyEvents;
}

void Input::StartTextInput()
{
    The().textInput = true;
}

void Input::StopTextInput()
{
    The().textInput = false;
}

bool Input::IsTextInputOn()
{
    return The().textInput;
}

void Input::SetTextInputArea(glm::vec2 from, glm::vec2 to)
{
    The().caretFrom = from;
    The().caretTo = to;
}

void Input::TextInputArea(glm::vec2& from, glm::vec2& to)
{
    from = The().caretFrom;
    to = The().caretTo;
}

void Input::Press(int finger, glm::vec2 position)
{
    The().waitingSteps.push_back({finger, TouchPhase::Began, position});
}

void Input::Move(int finger, glm::vec2 position)
{
    auto& steps = The().waitingSteps;
    const auto last =
        std::find_if(steps.rbegin(), steps.rend(), [=](const PointerStep& step) { return step.finger == finger; });
    if (last != steps.rend() && last->phase == TouchPhase::Moved)
        last->position = position;
    else
        steps.push_back({finger, TouchPhase::Moved, position});
}

void Input::Release(int finger, glm::vec2 position, bool cancelled)
{
    The().waitingSteps.push_back({finger, cancelled ? TouchPhase::Cancelled : TouchPhase::Ended, position});
}

void Input::Scroll(float lines)
{
    The().waitingWheel += lines;
}

void Input::Send(KeyEvent event)
{
    The().waitingKeys.push_back(std::move(event));
}

bool Input::IsDrained()
{
    return The().waitingSteps.empty() && The().waitingKeys.empty();
}

void Input::BeginFrame()
{
    State& state = The();

    std::erase_if(state.touches, [](const Touch& touch) { return touch.phase >= TouchPhase::Ended; });
    for (Touch& touch : state.touches) {
        touch.phase = TouchPhase::Stationary;
        touch.movement = {0, 0};
    }
    std::vector<int> moved; // fingers that had their step
    for (auto step = state.waitingSteps.begin(); step != state.waitingSteps.end();) {
        if (Has(moved, step->finger)) {
            ++step;
            continue;
        }
        moved.push_back(step->finger);
        const auto touch = std::find_if(state.touches.begin(), state.touches.end(),
                                        [&](const Touch& one) { return one.finger == step->finger; });
        if (touch != state.touches.end()) {
            touch->phase = step->phase == TouchPhase::Began ? TouchPhase::Moved : step->phase;
            touch->movement = step->position - touch->position;
            touch->position = step->position;
        } else if (step->phase == TouchPhase::Began) {
            state.touches.push_back({step->finger, TouchPhase::Began, step->position, {0, 0}});
        } else { // a mouse that isn't pressed
            state.pointer = step->position;
            state.hovers = true;
        }
        step = state.waitingSteps.erase(step);
    }
    if (!state.touches.empty()) {
        state.pointer = state.touches.back().position;
        state.hovers = false;
    }

    state.keyEvents.clear();
    std::swap(state.keyEvents, state.waitingKeys);
    state.pressed.clear();
    state.released.clear();
    for (const KeyEvent& event : state.keyEvents) {
        if (event.kind == KeyEvent::Down && !Has(state.held, event.key)) {
            state.held.push_back(event.key);
            state.pressed.push_back(event.key);
        } else if (event.kind == KeyEvent::Up && std::erase(state.held, event.key)) {
            state.released.push_back(event.key);
        }
    }
    state.wheel = std::exchange(state.waitingWheel, 0.0f);
}

void Input::Reset()
{
    The() = State();
}

} // namespace engine
