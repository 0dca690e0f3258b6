#include "game/gui/rj_control.h"

#include "game/base/timer_manager.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_events.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/ui_utility.h"
#include "game/lua/game_gui_data_bridge.h"

#include "engine/gfx/camera.h"

#include <algorithm>
#include <cmath>

namespace {

// Flags carry a signed number.
uint32_t ToFlags(float movement)
{
    return uint32_t(int32_t(movement));
}

// Without a game behind them, the windows have it all.
void SendToGame(int msg, uint32_t flags, float x, float y, int touchID)
{
    if (GuiCalls::WndProc)
        return GuiCalls::WndProc(msg, flags, x, y, touchID);
    UIManager& windows = UIManager::The();
    if (msg == LBUTTONDOWN || msg == MOUSEMOVE)
        MouseManager::Instance().SetMousePos(int(x), int(y));
    if (!windows.PostMessageM(msg, flags, x, y, touchID))
        windows.ProcessMouseInput(msg, x, y, touchID);
    if (msg == LBUTTONUP)
        MouseManager::Instance().SetMouseImageInfo({});
}

} // namespace

bool RJControl::CanEvent() const
{
    return IsLive() && engine::Camera::Main();
}

void RJControl::Send(int msg, uint32_t flags, const engine::ui::PointerEvent& event)
{
    const glm::vec2 point = UIUtility::GetLocalPosition(event);
    SendToGame(msg, flags, point.x, point.y, event.finger);
}

bool RJControl::OnPress(const engine::ui::PointerEvent& event)
{
    if (!CanEvent())
        return false;
    std::erase_if(m_rests, [&](const Rest& rest) { return rest.finger == event.finger; });
    if (!WndProcTouches(LBUTTONDOWN))
        Send(LBUTTONDOWN, 0, event);
    return true;
}

void RJControl::OnRelease(const engine::ui::PointerEvent& event)
{
    if (CanEvent() && !WndProcTouches(LBUTTONUP))
        Send(LBUTTONUP, 0, event);
}

void RJControl::OnDrag(const engine::ui::PointerEvent& event)
{
    if (!CanEvent() || WndProcTouches(MOUSEMOVE))
        return;
    if (event.movement.y > CANCELRECORD_HOLD)
        GuiCalls::CancelRecord();
    if (!MouseManager::Instance().OnMouseMove(UIUtility::GetLocalPosition(event)))
        Send(MOUSEMOVE, ToFlags(WholeSteps(event)), event);
}

// How far up it went in design units. What is less than one counts for the next step.
float RJControl::WholeSteps(const engine::ui::PointerEvent& event)
{
    auto way = std::ranges::find(m_rests, event.finger, &Rest::finger);
    if (way == m_rests.end())
        way = m_rests.insert(way, {event.finger, 0});
    const glm::vec2 before = event.position - event.movement;
    way->up += UIUtility::GetLocalPosition(before).y - UIUtility::GetLocalPosition(event.position).y;
    const float steps = std::trunc(way->up);
    way->up -= steps;
    return steps;
}

// Whole lines, up is positive.
bool RJControl::OnScroll(const engine::ui::PointerEvent& event)
{
    if (CanEvent() && event.wheel != 0)
        Send(MOUSEWHEEL, ToFlags(event.wheel < 0 ? std::floor(event.wheel) : std::ceil(event.wheel)), event);
    return true;
}

void RJControl::OnKey(int msg, int key)
{
    SendToGame(msg, uint32_t(key), 0, 0, 0);
}

bool RJControl::WndProcTouches(int msg)
{
    constexpr size_t kMost = 3;
    mTouchesOnScene.clear();
    const auto touches = engine::Input::Touches();
    for (size_t i = 0; touches.size() > 1 && i < touches.size() && mTouchesOnScene.size() < kMost; ++i) {
        const engine::Touch& touch = touches[i];
        const glm::vec2 point = UIUtility::GetLocalPosition(touch);
        const bool isDown = touch.phase != engine::TouchPhase::Ended && touch.phase != engine::TouchPhase::Cancelled;
        if (isDown &&
            UIManager::The().RDTouchOnTheScene(msg, ToFlags(touch.movement.y), point.x, point.y, touch.finger))
            mTouchesOnScene.push_back(touch);
    }
    if (msg == MOUSEMOVE) {
        if (touches.size() < 2)
            return false;
        if (mTouchesOnScene.size() >= 2 && GuiCalls::BeginGesture()) {
            OnMultiTouchesMove();
            sMultiTouched = true;
            return true;
        }
    }
    if (!sMultiTouched)
        return false;
    sMultiTouched = !mTouchesOnScene.empty();
    return true;
}

void RJControl::OnMultiTouchesMove() const
{
    constexpr float kSpan = 20; // pixels in one step
    const engine::Touch *left = &mTouchesOnScene[0], *right = &mTouchesOnScene[1];
    if (left->position.x > right->position.x)
        std::swap(left, right);
    const float apart = right->movement.x - left->movement.x;
    if (apart > kSpan)
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_FINGERS_SEPARATE);
    else if (apart < -kSpan)
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_FINGERS_GATHER);
}

// ---- RJStandaloneInputModule

void RJStandaloneInputModule::Process()
{
    const engine::Ref<RJStandaloneInputModule> self = this;
    InputModule::Process();
    if (self && engine::Input::IsKeyPressed(engine::Key::Escape))
        GuiCalls::onClickBackKey();
    if (self)
        ProcessKeyInput();
}

// A key that is held for half a second comes again in every frame. Not Enter: it would answer the next question too,
// and open and leave the chat in turns.
void RJStandaloneInputModule::ProcessKeyInput()
{
    constexpr uint32_t kRepeatAfter = 501;
    const RDCanvas* desktop = UIManager::The().GetDeskTopM();
    RJControl* target = desktop ? desktop->GetControl() : nullptr;
    if (!target)
        return;
    const uint32_t now = TimerManager::Instance().g_curTime;
    const auto isTyping = [] { return UIManager::The().GetActiveEditWnd() != nullptr; };
    const auto note = [&](int key) {
        const auto known = std::ranges::find(m_held, key, &Held::key);
        const bool isNew = known == m_held.end();
        const bool isEnter = key == engine::Key::Return || key == engine::Key::KeypadEnter;
        const bool comesAgain =
            !isNew && !isEnter && now - known->since >= kRepeatAfter && (!known->isTyped || isTyping());
        if (isNew)
            m_held.push_back({key, now, isTyping()});
        if (isNew || comesAgain)
            target->OnKey(KEYDOWN, key);
    };
    const std::vector<int> held(engine::Input::HeldKeys().begin(), engine::Input::HeldKeys().end());
    for (int key : held)
        note(key);
    // One that was released in the frame in which it went down counts too.
    for (const engine::KeyEvent& event : engine::Input::KeyEvents())
        if (event.kind == engine::KeyEvent::Down && std::ranges::find(m_held, event.key, &Held::key) == m_held.end())
            note(event.key);
    for (size_t i = 0; i < m_held.size();) {
        const int key = m_held[i].key;
        if (engine::Input::IsKeyHeld(key)) {
            ++i;
            continue;
        }
        m_held.erase(m_held.begin() + ptrdiff_t(i));
        target->OnKey(KEYUP, key);
    }
}
