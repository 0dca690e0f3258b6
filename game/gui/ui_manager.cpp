#include "game/gui/ui_manager.h"

#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/gui/app_delegate.h"
#include "game/gui/control_factory.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_tuning.h"
#include "game/gui/leaves_by_key.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/rj_input_field.h"
#include "game/gui/top_layer.h"
#include "game/gui/wnd_base.h"
#include "game/index/resource_index.h"
#include "game/lua/lua_manager.h"
#include "game/lua/lua_task.h"
#include "game/resources/fonts.h"
#include "game/session/cloud_mode.h"
#include "game/util/values/number_text.h"

#include "engine/core/device.h"
#include "engine/core/input.h"

#include <algorithm>
#include <ranges>

GAME_CLASS(Manager, UIManager)

namespace {

UIManager* s_current = nullptr;
int s_lastHandle = 0; // of all desktops: references to windows of an earlier one must find none of this one
constexpr uint32_t kLogicPassSpan = 34; // milliseconds

bool IsSeenAt(RDWndBase* window, RDPoint screen)
{
    if (!window || !window->GetVisibleM())
        return false;
    const RDPoint point = window->ChangeScreenToClientM(screen.x, screen.y);
    return window->PtInWindowM(point.x, point.y);
}

} // namespace

struct UIManager::Message {
    int msg;
    uint32_t flags;
    float x, y;
    int touchID;
};

UIManager::UIManager()
{
    s_current = this;
    m_UIDataMap.reserve(500);
}

UIManager::~UIManager()
{
    OnRelease();
    if (s_current == this)
        s_current = nullptr;
}

UIManager& UIManager::The()
{
    return *s_current;
}

RDWndBase* WndRef::Get() const
{
    return m_handle > 0 && s_current ? s_current->GetWndHandle(m_handle) : nullptr;
}

engine::Routine UIManager::OnStart()
{
    co_await LoadFonts();
    Open();
}

void UIManager::Open()
{
    m_pCanvas = std::make_unique<RDCanvas>(CanvasType::Main, std::string(UI_ROOT_ID));
    m_pScene = std::make_unique<RDCanvas>(CanvasType::Scene, std::string(UI_SCENE_ID));
    m_pEvent = std::make_unique<RDEventSystems>("GameEventSystem");
}

void UIManager::OnRelease()
{
    for (std::unique_ptr<RDCanvas>* canvas : {&m_pCanvas, &m_pScene, &m_pCapture})
        if (*canvas) {
            (*canvas)->SafeDelete();
            canvas->reset();
        }
    m_pEvent.reset();
    FreeDeleted();
}

// ---- Handles

int UIManager::Register(RDWndBase& window)
{
    ComponentHandleID = ++s_lastHandle;
    m_UIDataMap[ComponentHandleID] = &window;
    return ComponentHandleID;
}

bool UIManager::UnRegister(RDWndBase& window)
{
    if (m_UIDataMap.erase(window.GetGUIID()) == 0)
        return false;
    if (&window != m_pCanvas.get() && &window != m_pScene.get() && &window != m_pCapture.get())
        m_deleted.emplace_back(&window);
    return true;
}

void UIManager::Release(RDWndBase& window)
{
    m_UIDataMap.erase(window.GetGUIID());
    for (std::unique_ptr<RDWndBase>& deleted : m_deleted)
        if (deleted.get() == &window)
            deleted.release();
}

// Nobody is in the middle of one now.
void UIManager::FreeDeleted()
{
    std::exchange(m_deleted, {}).clear();
}

// Those that are closed by that wait for the update after this one.
void UIManager::DeleteClosed()
{
    for (const WndRef& closed : std::exchange(m_closed, {}))
        if (RDWndBase* window = closed.Get())
            window->SafeDelete();
}

RDWndBase* UIManager::GetWndHandle(int handle, bool log) const
{
    const auto found = m_UIDataMap.find(handle);
    if (found != m_UIDataMap.end())
        return found->second;
    if (log && handle != 0)
        CDebug::Log("找不到当前Handle:{0}", handle);
    return nullptr;
}

RDWndBase* UIManager::GetWindow(RDWndBase* start, std::string_view path) const
{
    constexpr int kMostSteps = 10;
    RDWndBase* window = start ? start : m_pCanvas.get();
    int steps = 0;
    for (std::string_view rest = path; window && !rest.empty();) {
        const size_t from = rest.find_first_not_of(" ,");
        if (from == rest.npos)
            break;
        rest.remove_prefix(from);
        const std::string_view ID = Trimmed(rest.substr(0, rest.find(',')));
        rest.remove_prefix(std::min(rest.find(','), rest.size()));
        if (++steps > kMostSteps) {
            CDebug::Log("GUIScriptAPI::GetWindow 调用层数过多，控件名字:{0}", path);
            return nullptr;
        }
        window = ID == "parent" ? window->GetParentM() : window->FindChildM(ID);
    }
    return window;
}

// ---- Canvases

RDCanvas* UIManager::CreateCapture()
{
    if (!m_pCapture)
        m_pCapture = std::make_unique<RDCanvas>(CanvasType::Capture, std::string(UI_CAPTURE_ID));
    return m_pCapture.get();
}

TopLayer* UIManager::GetTopLayer() const
{
    return m_pCanvas ? m_pCanvas->GetTopLayer() : nullptr;
}

void UIManager::SetCanvasScaler()
{
    for (const std::unique_ptr<RDCanvas>* canvas : {&m_pCanvas, &m_pScene})
        if (*canvas)
            (*canvas)->SetCanvasScaler();
}

bool UIManager::IsDeskTop(const RDWndBase& window) const
{
    return &window == m_pCanvas.get();
}

// ---- Passes

void UIManager::OnUpdate()
{
    // The game's clock moves here and nowhere else.
    TimerManager& clock = TimerManager::Instance();
    clock.RDSetTickCount();
    clock.RDAddFrameCount();
    FreeDeleted();
    if (!m_pCanvas)
        return;

    const auto step = [](FrameStep one) { Guarded("A step of the interface failed: ", [one] { FrameSteps[one](); }); };
    const bool isSlow = engine::Screen::targetFrameRate == 30;
    constexpr uint32_t kUnseenLogic = 8, kUnseenPlaces = 16; // frames from one pass to the next while nobody looks
    const auto isDue = [&](uint32_t unseen) {
        return !CloudMode::CloudUnRenderImages || clock.m_FrameCount % unseen == 0;
    };
    if (isDue(kUnseenLogic))
        UpDatedataM();
    if (isSlow || clock.m_FrameCount % 2 == 0) {
        if (isDue(kUnseenPlaces))
            RenderM();
        step(AfterDrawing);
        LuaTask::Instance().Run();
    }
    if (clock.m_FrameCount % (isSlow ? 3 : 6) == 0)
        step(QuestRunner);
    for (int i = ItemChanges; i < FrameStepCount; ++i)
        step(FrameStep(i));
    FollowTyping();
}

void UIManager::UpDatedataM()
{
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (now - m_LastGUIUpdataTick < kLogicPassSpan)
        return;
    m_LastGUIUpdataTick = now;
    DeleteClosed();
    for (const std::unique_ptr<RDCanvas>* canvas : {&m_pCanvas, &m_pCapture})
        if (*canvas)
            (*canvas)->UpDatedataM();
}

void UIManager::RenderM()
{
    for (const std::unique_ptr<RDCanvas>* canvas : {&m_pCanvas, &m_pCapture})
        if (*canvas)
            (*canvas)->RenderM();
}

void UIManager::OnLateUpdate()
{
    if (CloudMode::CloudUnRenderImages)
        return;
    for (const std::unique_ptr<RDCanvas>* canvas : {&m_pCanvas, &m_pScene})
        if (*canvas)
            (*canvas)->CanvasRenderM();
}

void UIManager::RenderHintM()
{
    if (TopLayer* top = GetTopLayer())
        top->HideHint();
    if (RDWndBase* under = GetCurMouseInWndM(); under && under->GetVisibleM())
        under->RenderHintM();
}

// ---- Messages

bool UIManager::Offer(RDWndBase* window, const Message& message)
{
    return !window || window->PostMessageM(message.msg, message.flags, message.x, message.y, message.touchID);
}

bool UIManager::PostMessageM(int msg, uint32_t flags, float x, float y, int touchID)
{
    const Message message{msg, flags, x, y, touchID};
    if (!m_pCanvas)
        return true;
    const auto player = HearPlayer();
    if (msg >= MOUSEWHEEL && msg <= RBUTTONDBLCLK)
        UpdateCurMousePos(x, y);
    if (msg == LBUTTONDOWN || msg == LBUTTONUP)
        m_MouseLBtnDown = msg == LBUTTONDOWN;
    if (IsUnheard(message))
        return false;
    if (!Offer(m_PopupMenu.Get(), message))
        return false;
    if (msg >= MOUSEMOVE && msg <= LBUTTONUP && IsMouseInDragDownBox() && !Offer(m_DragDownBox.Get(), message))
        return false;
    if (msg == MOUSEWHEEL)
        return PostWheel(message);
    if (msg >= MOUSEMOVE && msg <= RBUTTONDBLCLK)
        return PostPointer(message);
    if (msg == KEYDOWN || msg == KEYUP || msg == CHAR)
        return PostKey(message);
    return Offer(m_CurActiveWnd.Get(), message);
}

// The second tap of a double one is meant for what the first one has closed, or covered with what it has opened.
bool UIManager::IsUnheard(const Message& message)
{
    constexpr int kNextButton = 25; // which may have come near
    const bool isDown = message.msg == LBUTTONDOWN, isUp = message.msg == LBUTTONUP;
    if (isDown) {
        const bool isSecond = !m_tapped.IsOver(kNextButton) && !IsTouchHeld(message.touchID);
        if (isSecond && OpenWindows() != m_openWhenTapped)
            m_unheardTouch = message.touchID;
        else if (m_unheardTouch == message.touchID)
            m_unheardTouch.reset(); // nobody was told that it was lifted
    }
    if (m_unheardTouch == message.touchID && message.msg >= MOUSEMOVE && message.msg <= LBUTTONUP) {
        if (isUp)
            m_unheardTouch.reset();
        return true;
    }
    if (isDown) {
        m_tapped.BeginAtFinger();
        m_tapPlace = m_CurMousePos;
        m_tapTouch = message.touchID;
    } else if (isUp && message.touchID == m_tapTouch && m_tapped.IsOver(kNextButton)) {
        m_tapped = {}; // it was held or dragged, as the stick is: he may press there again
    }
    if (isDown || (isUp && !m_tapped.IsOver(kNextButton)))
        m_openWhenTapped = OpenWindows();
    return false;
}

// The topmost one, and how many there are: one that opens or closes changes it. Those that come and go by themselves,
// as the head of whoever is struck, count only where the first tap was: the second one may lie beyond a window's edge.
// The one that was tapped comes up only with the next update, when a quick tap is over.
std::pair<WndRef, int> UIManager::OpenWindows() const
{
    std::pair<WndRef, int> open;
    bool comesUp = false;
    for (RDWndBase* const window : m_pCanvas->GetChildLstM())
        if (window->IsLiveM() && window->GetVisibleM() && window->IsCanRevMsg() &&
            (window->GetIsESCClose() || IsSeenAt(window, m_tapPlace))) {
            if (window->ComesUp() || !comesUp)
                open.first = window;
            comesUp |= window->ComesUp();
            ++open.second;
        }
    return open;
}

bool UIManager::PostWheel(const Message& message)
{
    CloseDragDownBox();
    ClosePopupMenu();
    RDWndBase* under = WheelTakerAt(m_CurMousePos);
    if (!under)
        under = GetCurMouseInWndM();
    if (!under)
        return true;
    if (!Offer(under, message))
        return false;
    Message move = message;
    move.msg = MOUSEMOVE;
    return Offer(m_pCanvas.get(), move);
}

// The innermost window there that scrolls.
RDWndBase* UIManager::WheelTakerAt(RDPoint point) const
{
    const auto find = [&](const auto& self, RDWndBase& window) -> RDWndBase* {
        const RDPoint client = window.ChangeScreenToClientM(point.x, point.y) - window.GetWndOffset();
        const bool isInside = window.PtInWindowM(client.x, client.y);
        if (!isInside && window.ClipsPresses())
            return nullptr;
        const std::vector<RDWndBase*>& children = window.GetChildLstM();
        for (size_t i = children.size(); i-- > 0;)
            if (children[i]->GetVisibleM() && children[i]->IsLiveM() && children[i]->IsCanRevMsg())
                if (RDWndBase* under = self(self, *children[i]))
                    return under;
        return isInside ? &window : nullptr;
    };
    RDWndBase* list = IsMouseInDragDownBox() ? m_DragDownBox.Get() : nullptr;
    RDWndBase* dialog = GetCurPopUpDialogM();
    RDWndBase* from = list ? list : dialog && dialog->GetVisibleM() ? dialog : m_pCanvas.get();
    RDWndBase* under = find(find, *from);
    while (under && (!under->TakesWheel() || under->GetIgnoreSelfWheel()))
        under = under->GetParentM();
    return under;
}

bool UIManager::PostPointer(const Message& message)
{
    const int msg = message.msg;
    if (msg != MOUSEMOVE && msg != RBUTTONDOWN)
        CloseMenus();
    m_CurTouchID = message.touchID;
    const bool passesOn = PostToHolders(message) && Offer(m_FloatingWnd.Get(), message) && PostToDesktop(message);
    if (msg == LBUTTONUP)
        EndTouch(message.touchID);
    if (msg == LBUTTONDOWN && !IsTouchHeld(message.touchID)) // beside all windows
        EndTyping();
    if (msg == LBUTTONDOWN || msg == RBUTTONDOWN)
        CloseMenus();
    return passesOn;
}

// Whoever only takes what happens inside it hasn't heard that the finger was lifted elsewhere.
void UIManager::EndTouch(int touchID)
{
    for (const auto& [touch, holder] : m_CurFocusWndMap)
        if (RDWndBase* const window = holder.Get(); touch == touchID && window && window->CheckTouchID(touchID))
            window->ResetTouchID();
    LetTouchGo(touchID);
}

// Windows that hold this finger come first, whatever lies above them.
bool UIManager::PostToHolders(const Message& message)
{
    const size_t count = m_CurFocusWndMap.size();
    for (size_t i = 0; i < m_CurFocusWndMap.size(); ++i) {
        const auto [touch, holder] = m_CurFocusWndMap[i];
        if (touch != message.touchID)
            continue;
        if (!Offer(holder.Get(), message))
            return false;
        if (m_CurFocusWndMap.size() != count)
            return true;
    }
    return true;
}

bool UIManager::PostToDesktop(const Message& message)
{
    RDWndBase* dialog = GetCurPopUpDialogM();
    const bool isPress = message.msg == LBUTTONDOWN || message.msg == RBUTTONDOWN;
    while (isPress && dialog && dialog->GetVisibleM() && dialog->YieldsAt({int(message.x), int(message.y)})) {
        PopPopUpDialogM(*dialog);
        dialog->CloseM();
        dialog = GetCurPopUpDialogM();
    }
    if (dialog && dialog->GetVisibleM()) {
        Offer(dialog, message);
        return false; // nothing behind it reacts
    }
    const auto ask = [&](const Receiver& receiver) {
        return !receiver || receiver(message.msg, message.flags, message.x, message.y, message.touchID);
    };
    RDWndBase* first = m_HighPriorityUIName.empty() ? nullptr : m_pCanvas->FindChildM(m_HighPriorityUIName);
    if (first && first->GetVisibleM()) {
        if (!Offer(first, message))
            return false;
    } else if (!ask(FirstReceiver)) {
        return false;
    }
    return Offer(m_pCanvas.get(), message) && ask(LastReceiver);
}

bool UIManager::PostKey(const Message& message)
{
    if (message.msg != CHAR)
        CloseMenus();
    if (message.msg == KEYUP && message.flags == '\t' && m_TabEnble && ActivateNext())
        return true;
    if (message.msg == KEYUP && message.flags == 27)
        CloseWindowByESC();
    if (RDWndBase* focus = m_CurKeyFocus.Get()) {
        Offer(focus, message);
        return false;
    }
    const bool isHeldOff = message.msg == KEYDOWN && GetHoldingDialog(); // no hot keys behind it either
    RDWndBase* active = m_CurActiveWnd.Get();
    return Offer(active ? active : m_pCanvas.get(), message) && !isHeldOff;
}

// Labels and frames between the fields are passed over, and buttons too by whoever types.
bool UIManager::ActivateNext()
{
    RDWndBase* active = m_CurActiveWnd.Get();
    if (!active || !active->GetParentM())
        return false;
    std::vector<RDWndBase*> siblings = active->GetParentM()->GetChildLstM();
    const bool isTyping = GetActiveEditWnd();
    std::erase_if(siblings, [&](RDWndBase* one) {
        return one != active &&
               !(one->IsCanRevMsg() && one->GetVisibleM() && one->GetEnableM() && (!isTyping || one->TextField()));
    });
    if (siblings.size() < 2)
        return false;
    const auto own = std::ranges::find(siblings, active);
    SetActiveWndM(own == siblings.end() || own + 1 == siblings.end() ? siblings.front() : *(own + 1));
    return true;
}

void UIManager::ProcessMouseInput(int msg, float x, float y, int touchID)
{
    if (TopLayer* top = GetTopLayer())
        top->ProcessMouseInput(msg, x, y, touchID);
}

bool UIManager::RDTouchOnTheScene(int msg, uint32_t flags, float x, float y, int touchID)
{
    return !m_pCanvas || m_pCanvas->TouchOnTheScene(msg, flags, x, y, touchID);
}

// ---- Who has what

void UIManager::HoldTouch(int touchID, const RDWndBase& window)
{
    LetTouchGo(touchID);
    m_CurFocusWndMap.emplace_back(touchID, &window);
}

void UIManager::LetTouchGo(int touchID)
{
    std::erase_if(m_CurFocusWndMap, [&](const auto& held) { return held.first == touchID; });
}

bool UIManager::HoldsTouch(const RDWndBase& window) const
{
    return std::ranges::any_of(m_CurFocusWndMap, [&](const auto& held) { return held.second == &window; });
}

bool UIManager::IsTouchHeld(int touchID) const
{
    return std::ranges::any_of(m_CurFocusWndMap, [&](const auto& held) { return held.first == touchID; });
}

void UIManager::Forget(const RDWndBase& window)
{
    std::erase_if(m_CurFocusWndMap, [&](const auto& held) { return held.second == &window; });
    std::erase(m_PopUpDlgLst, WndRef(&window));
    for (WndRef* place : {&m_CurMouseInWnd, &m_CurActiveWnd, &m_CurKeyFocus, &m_CurActiveItemCtrl, &m_FloatingWnd,
                          &m_PopupMenu, &m_MobilePopupMenu, &m_DragDownBox})
        if (*place == &window)
            *place = {};
}

bool UIManager::SetActiveWndM(RDWndBase* window)
{
    if (m_CurActiveWnd == window)
        return true;
    const WndRef next = window;
    if (RDWndBase* const before = std::exchange(m_CurActiveWnd, next).Get())
        before->ActiveChanged(false);
    if (RDWndBase* const now = next.Get(); now && m_CurActiveWnd == next) // else one that heard of it chose another
        now->ActiveChanged(true);
    FollowTyping();
    return true;
}

RDWndBase* UIManager::GetActiveEditWnd() const
{
    RDWndBase* const active = GetActiveWndM();
    if (!active || !active->TakesText())
        return nullptr;
    const RDWndBase* const dialog = GetHoldingDialog();
    bool isHeldOff = dialog;
    for (RDWndBase* window = active; window; window = window->GetParentM()) {
        if (!window->IsLiveM() || window->IsEndClose() || window->IsInvisible())
            return nullptr;
        isHeldOff &= window != dialog;
    }
    return isHeldOff ? nullptr : active;
}

bool UIManager::EndTyping()
{
    return GetActiveEditWnd() && SetActiveWndM(nullptr);
}

void UIManager::FollowTyping()
{
    RDWndBase* const typed = GetActiveEditWnd();
    engine::ui::InputField* const field = typed ? typed->TextField() : nullptr;
    if (field && field->IsActive()) {
        if (engine::Input::IsTextInputOn())
            return;
        field->Deactivate(); // the player has closed the phone's keyboard
        SetActiveWndM(nullptr);
    } else if (field) {
        field->Activate();
    } else if (engine::ui::InputModule* const input = engine::ui::InputModule::Current();
               input && dynamic_cast<RJInputField*>(input->Selected())) { // others aren't the windows'
        input->Select(nullptr);
    }
}

const std::string& UIManager::GetActiveWndIDM() const
{
    static const std::string none;
    const RDWndBase* window = GetActiveWndM();
    return window ? window->GetIDM() : none;
}

RDWndBase* UIManager::GetCurMouseInWndM() const
{
    RDWndBase* window = m_CurMouseInWnd.Get();
    return window == m_pCanvas.get() ? nullptr : window;
}

const std::string& UIManager::GetCurMouseInWndIDM() const
{
    static const std::string none;
    const RDWndBase* window = m_CurMouseInWnd.Get();
    return window ? window->GetIDM() : none;
}

void UIManager::UpdateCurMousePos(float x, float y)
{
    const RDSize size = m_pCanvas->GetSizeM();
    m_CurMousePos = {std::clamp(int(x), 0, std::max(size.cx, 0)), std::clamp(int(y), 0, std::max(size.cy, 0))};
}

// ---- Dialogs, menus, lists

void UIManager::PushPopUpDialogM(RDWndBase& window)
{
    if (!window.IsLiveM() || std::ranges::find(m_PopUpDlgLst, WndRef(&window)) != m_PopUpDlgLst.end())
        return;
    m_PopUpDlgLst.emplace_back(&window);
    window.BringTopM();
}

bool UIManager::PopPopUpDialogM(const RDWndBase& window)
{
    return std::erase(m_PopUpDlgLst, WndRef(&window)) > 0;
}

RDWndBase* UIManager::GetCurPopUpDialogM() const
{
    return m_PopUpDlgLst.empty() ? nullptr : m_PopUpDlgLst.back().Get();
}

RDWndBase* UIManager::GetHoldingDialog() const
{
    constexpr RDPoint kBeside{-1, -1}; // all windows
    RDWndBase* const dialog = GetCurPopUpDialogM();
    return dialog && dialog->GetVisibleM() && !dialog->YieldsAt(kBeside) ? dialog : nullptr;
}

// Moves it left and up as far as it doesn't fit.
void UIManager::PlaceAtPointer(RDWndBase& window, int shift) const
{
    const RDSize room = m_pCanvas->GetSizeM(), size = window.GetSizeM();
    RDPoint place = m_CurMousePos;
    if (place.x + size.cx > room.cx)
        place.x = room.cx - size.cx - shift;
    if (place.y + size.cy > room.cy)
        place.y = room.cy - size.cy - shift;
    window.SetPosM(place.x, place.y);
}

void UIManager::SetPopupMenu(RDWndBase* menu, bool atPointer)
{
    m_PopupMenu = menu;
    if (menu && atPointer)
        PlaceAtPointer(*menu, 1);
}

void UIManager::ClosePopupMenu()
{
    if (RDWndBase* menu = std::exchange(m_PopupMenu, {}).Get()) {
        menu->SetAllItemVisiable(true);
        menu->SetVisibleM(false);
    }
}

void UIManager::CloseMobilePopupMenu()
{
    if (RDWndBase* menu = std::exchange(m_MobilePopupMenu, {}).Get())
        menu->SetVisibleM(false);
}

void UIManager::SetDragDownBox(RDWndBase* list, bool atPointer)
{
    m_DragDownBox = list;
    if (list && atPointer)
        PlaceAtPointer(*list, 0);
}

bool UIManager::IsMouseInDragDownBox() const
{
    return IsSeenAt(m_DragDownBox.Get(), m_CurMousePos);
}

void UIManager::CloseDragDownBox()
{
    if (IsMouseInDragDownBox())
        return;
    if (RDWndBase* list = std::exchange(m_DragDownBox, {}).Get())
        list->SetVisibleM(false);
}

// The phone's menu stays for a press on it.
void UIManager::CloseMenus()
{
    CloseDragDownBox();
    ClosePopupMenu();
    if (!IsSeenAt(m_MobilePopupMenu.Get(), m_CurMousePos))
        CloseMobilePopupMenu();
}

void UIManager::MoveCtrlToParentTop(RDWndBase& window)
{
    if (RDWndBase* parent = window.GetParentM())
        parent->BringChildTop(window.GetIDM());
}

void UIManager::MoveCtrlToParentBottom(RDWndBase& window)
{
    if (RDWndBase* parent = window.GetParentM())
        parent->BringChildBottom(window.GetIDM());
}

// ---- Esc

// What it would close: the top dialog that lets it, else the topmost window, its inner ones first. The interface itself
// stays, and lies below all: its inner ones take their turn by when they came up.
RDWndBase* UIManager::FindESCWindow() const
{
    const auto closes = [](const RDWndBase* window) {
        return window && window->GetIsESCClose() && window->IsLiveM() && window->GetVisibleM();
    };
    for (size_t i = m_PopUpDlgLst.size(); i-- > 0;)
        if (RDWndBase* dialog = m_PopUpDlgLst[i].Get(); closes(dialog))
            return dialog;
    if (!m_pCanvas)
        return nullptr;
    RDWndBase* last = nullptr;
    uint32_t cameUp = 0;
    bool hasTopmost = false;
    for (RDWndBase* const window : m_pCanvas->GetChildLstM() | std::views::reverse) {
        if (!window->GetVisibleM() || !window->IsLiveM() || (closes(window) && std::exchange(hasTopmost, true)))
            continue;
        const std::vector<RDWndBase*>& inner = window->GetChildLstM();
        const auto found = std::find_if(inner.rbegin(), inner.rend(), closes);
        RDWndBase* const first = found != inner.rend() ? *found : closes(window) ? window : nullptr;
        const uint32_t when = first ? std::max(first->CameUp(), closes(window) ? window->CameUp() : 0) : 0;
        if (when > cameUp) {
            last = first;
            cameUp = when;
        }
    }
    return last;
}

bool UIManager::CloseWindowByESC()
{
    RDWndBase* window = FindESCWindow();
    if (auto* const own = dynamic_cast<LeavesByKey*>(window))
        own->LeaveByKey();
    else if (window && !GuiCalls::SayNo(*window))
        window->CloseM();
    return window;
}

void UIManager::CloseAllESCWindow()
{
    const auto close = [](RDWndBase* window) {
        if (window && window->GetIsESCClose())
            window->CloseM();
    };
    const std::vector<WndRef> dialogs = m_PopUpDlgLst;
    for (size_t i = dialogs.size(); i-- > 0;)
        close(dialogs[i].Get());
    std::vector<WndRef> windows;
    m_pCanvas->ForEachChild([&](RDWndBase& window) { windows.emplace_back(&window); });
    for (size_t i = windows.size(); i-- > 0;)
        close(windows[i].Get());
}

// ---- Layouts

std::optional<UIWndProperty> UIManager::CreateUIProperty(int type)
{
    return UIWndProperty::Knows(type) ? std::optional<UIWndProperty>(type) : std::nullopt;
}

RDWndBase* UIManager::CreateGUIWnd(const UIWndProperty& record, RDWndBase* parent)
{
    RDWndBase* window = ControlFactory::Create(record, parent);
    if (!window)
        CDebug::LogError("CreateGUIWnd Error");
    return window;
}

bool UIManager::IsTextureExist(int64_t imageId)
{
    return GUIAtlasDataPool::Instance().Has(imageId);
}

void UIManager::InitLuaGlobal()
{
    const auto take = [](const char* name, auto& value) { value = LuaManager::Instance().GetLuaGlobal(name, value); };
    take("ItemCtrlTextAutoFit", GuiTuning::ItemCtrlTextAutoFit);
    take("TipMarginX", GuiTuning::TipMarginX);
    take("TipsDrawGrow", GuiTuning::TipsDrawGrow);
    take("TipCmpSameHeight", GuiTuning::TipCmpSameHeight);
    take("CompareFuZhouTip", GuiTuning::CompareFuZhouTip);
    take("ItemCtrlIsShowQuestionMark", GuiTuning::ItemCtrlIsShowQuestionMark);
    take("TreeFillRect", GuiTuning::TreeFillRect);
    take("SupportWindowMove", GuiTuning::SupportWindowMove);
    take("DragWindowAlpha", GuiTuning::DragWindowAlpha);
    take("ItemCtrlShowRefineLevel", GuiTuning::ItemCtrlShowRefineLevel);
    take("ItemTipDelayTime", GuiTuning::ItemTipDelayTime);
    take("UseNewRockerPosCheck", GuiTuning::UseNewRockerPosCheck);
    take("EditDrawPosAs2D", GuiTuning::EditDrawPosAs2D);
    take("RichEdit_RI_ShowUnderline", GuiTuning::RichTextShowUnderline);
    take("MouseItemWidth", MouseManager::Instance().m_MouseItemWidth);
}
