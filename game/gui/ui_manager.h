// The root of all windows: their canvases and handles, the passes of each frame, and the road of a press or key to the
// window that it is for.
//
// Windows are known by their handles, which count from 1 and never come back. Keep a handle rather than a pointer
// wherever something outlives a call: any handler may close any window. Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/base/scope_guard.h"
#include "game/framework/managers.h"
#include "game/gui/first_glance.h"
#include "game/gui/gui_types.h"
#include "game/gui/ui_wnd_property.h"
#include "game/gui/wnd_ref.h"

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

class RDCanvas;
class RDEventSystems;
class TopLayer;

class UIManager : public Manager {
public:
    static constexpr std::string_view UI_ROOT_ID = "UIManager_DeskTop";
    static constexpr std::string_view UI_SCENE_ID = "UIManager_Scene";
    static constexpr std::string_view UI_CAPTURE_ID = "UIManager_Capture";

    UIManager();
    ~UIManager() override;
    // The one there is. Windows need it as long as they live.
    static UIManager& The();

    // ---- Handles

    int Register(RDWndBase& window);
    // Takes over its memory, which lasts until the next frame. The canvases stay their owner's.
    bool UnRegister(RDWndBase& window);
    // Its memory goes by another hand.
    void Release(RDWndBase& window);
    // The next update begins with it.
    void DeleteLater(const RDWndBase& window) { m_closed.emplace_back(&window); }
    // None for 0 and for a window that is gone.
    RDWndBase* GetWndHandle(int handle, bool log = false) const;
    // By IDs from a window (the desktop without one): "Bag,Page,Close". "parent" goes up.
    RDWndBase* GetWindow(RDWndBase* start, std::string_view path) const;

    // ---- Canvases. None before the start is done.

    RDCanvas* GetDeskTopM() const { return m_pCanvas.get(); }
    RDCanvas* GetSceneM() const { return m_pScene.get(); }
    RDCanvas* GetCapture() const { return m_pCapture.get(); }
    RDCanvas* CreateCapture();
    TopLayer* GetTopLayer() const;
    // The screen has another size.
    void SetCanvasScaler();

    // ---- Passes. Each frame does what is due; whoever changes much at once may run them too, but not while a window
    // is being made: its parts aren't there yet.

    void UpDatedataM();
    void RenderM();
    void FollowTyping(); // the engine's field and the phone's keyboard follow GetActiveEditWnd()
    // Hides the hint and lets the window under the pointer show its own.
    void RenderHintM();

    // Steps of higher rooms, in this order: the first after each drawing pass, the others in every frame.
    enum FrameStep {
        AfterDrawing,
        QuestRunner,
        ItemChanges,
        UsageReport,
        IdentityCheck,
        CloudReport,
        ItemViews,
        Actions,
        FrameStepCount
    };
    static inline std::array<Door<void()>, FrameStepCount> FrameSteps{{
        Door<void()>{"what follows each drawing of the windows"},
        Door<void()>{"the runner of quests"},
        Door<void()>{"changes of items that wait"},
        Door<void()>{"reports of use"},
        Door<void()>{"the check of identity"},
        Door<void()>{"reports of cloud devices"},
        Door<void()>{"views of items"},
        Door<void()>{"actions of windows"},
    }};

    // ---- Messages

    // False when a window took it; the scene may have it else.
    bool PostMessageM(int msg, uint32_t flags, float x, float y, int touchID);
    // What the windows took is shown by the layer above them.
    void ProcessMouseInput(int msg, float x, float y, int touchID);
    // Whether no window lies under the point.
    bool RDTouchOnTheScene(int msg, uint32_t flags, float x, float y, int touchID);

    // Asked for presses and moves when no dialog holds the desktop: the first before the desktop's windows, the last
    // when none of those took it. True passes it on.
    using Receiver = std::function<bool(int msg, uint32_t flags, float x, float y, int touchID)>;
    static inline Receiver FirstReceiver;
    static inline Receiver LastReceiver;

    // Whether a press or key of the player is being heard. What happens otherwise is a server's or a script's doing.
    bool IsPlayerHeard() const { return m_isPlayerHeard; }
    // Until the block is left. Scripts that press a button meanwhile aren't him.
    auto HearPlayer(bool on = true)
    {
        return ScopeGuard([this, before = std::exchange(m_isPlayerHeard, on)] { m_isPlayerHeard = before; });
    }

    // ---- Who has what

    // A window holds a finger from its press to its release and gets all that it does, wherever it is.
    void HoldTouch(int touchID, const RDWndBase& window);
    void LetTouchGo(int touchID);
    bool HoldsTouch(const RDWndBase& window) const;
    bool IsTouchHeld(int touchID) const;               // by some window
    int GetCurTouchID() const { return m_CurTouchID; } // the finger of the message under way
    // The window is gone, or gives way to another one: nothing here means it any more.
    void Forget(const RDWndBase& window);
    bool IsDeskTop(const RDWndBase& window) const;

    // A press makes a window active, and so does code. Typing goes to the active one.
    bool SetActiveWndM(RDWndBase* window);
    RDWndBase* GetActiveWndM() const { return m_CurActiveWnd.Get(); }
    // The one that is being typed into: the active one while it takes text, is seen and no dialog holds it off. Letters
    // are its own then, no hot keys.
    RDWndBase* GetActiveEditWnd() const;
    bool EndTyping(); // false when nobody typed
    const std::string& GetActiveWndIDM() const;
    // The window that the pointer is in; the desktop counts as none.
    RDWndBase* GetCurMouseInWndM() const;
    void SetCurMouseInWndM(RDWndBase* window) { m_CurMouseInWnd = window; }
    const std::string& GetCurMouseInWndIDM() const;

    WndRef m_CurKeyFocus; // gets keys first
    WndRef m_CurActiveItemCtrl;
    WndRef m_FloatingWnd; // gets presses even before dialogs
    bool m_MouseOnLinkItem = false;
    bool m_TabEnble = true;           // Tab goes from window to window
    std::string m_HighPriorityUIName; // of a window on the desktop that is asked before the others

    RDPoint GetMousePos() const { return m_CurMousePos; }
    void UpdateCurMousePos(float x, float y);
    bool MounseLBtnDown() const { return m_MouseLBtnDown; }

    // ---- Dialogs, menus, lists

    // While the top one is visible, nothing behind it reacts.
    void PushPopUpDialogM(RDWndBase& window);
    bool PopPopUpDialogM(const RDWndBase& window);
    RDWndBase* GetCurPopUpDialogM() const;
    RDWndBase* GetHoldingDialog() const; // the top one, unless a press beside it closes it; keys are its own too

    void SetPopupMenu(RDWndBase* menu, bool atPointer);
    RDWndBase* GetPopupMenu() const { return m_PopupMenu.Get(); }
    void ClosePopupMenu();
    void SetMobilePopupMenu(RDWndBase* menu) { m_MobilePopupMenu = menu; }
    RDWndBase* GetMobilePopupMenu() const { return m_MobilePopupMenu.Get(); }
    void CloseMobilePopupMenu();
    void SetDragDownBox(RDWndBase* list, bool atPointer);
    RDWndBase* GetDragDownBox() const { return m_DragDownBox.Get(); }
    void CloseDragDownBox(); // unless the pointer is in it

    void MoveCtrlToParentTop(RDWndBase& window);
    void MoveCtrlToParentBottom(RDWndBase& window);

    // ---- Esc

    bool HasESCCloseWindow() const { return FindESCWindow() != nullptr; }
    bool CloseWindowByESC();
    void CloseAllESCWindow();

    // ---- Layouts

    // None for a kind that layouts don't have.
    static std::optional<UIWndProperty> CreateUIProperty(int type);
    // None, with a log line, when nobody makes that kind.
    static RDWndBase* CreateGUIWnd(const UIWndProperty& record, RDWndBase* parent);

    // Takes over what the scripts say about the interface as a whole. After they are loaded.
    void InitLuaGlobal();
    static bool IsTextureExist(int64_t imageId);

    // Makes the canvases. Happens by itself when the fonts are there.
    void Open();

protected:
    engine::Routine OnStart() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnRelease() override;

private:
    struct Message;
    bool Offer(RDWndBase* window, const Message& message); // false when it took it
    bool IsUnheard(const Message& message);
    std::pair<WndRef, int> OpenWindows() const;
    bool PostPointer(const Message& message);
    bool PostWheel(const Message& message);
    RDWndBase* WheelTakerAt(RDPoint point) const;
    bool PostKey(const Message& message);
    bool PostToHolders(const Message& message);
    void EndTouch(int touchID);
    bool PostToDesktop(const Message& message);
    void DeleteClosed();
    void FreeDeleted();
    void CloseMenus();
    bool IsMouseInDragDownBox() const;
    void PlaceAtPointer(RDWndBase& window, int shift) const;
    bool ActivateNext();
    RDWndBase* FindESCWindow() const;

    std::unordered_map<int, RDWndBase*> m_UIDataMap;
    std::vector<WndRef> m_closed;                      // they wait for the next update
    std::vector<std::unique_ptr<RDWndBase>> m_deleted; // their memory lasts until the next frame
    int ComponentHandleID = 0;
    std::unique_ptr<RDCanvas> m_pCanvas, m_pScene, m_pCapture;
    std::unique_ptr<RDEventSystems> m_pEvent;

    std::vector<std::pair<int, WndRef>> m_CurFocusWndMap; // by touch, in the order of the presses
    int m_CurTouchID = -1;
    FirstGlance m_tapped;
    RDPoint m_tapPlace;
    int m_tapTouch = -1;
    std::pair<WndRef, int> m_openWhenTapped;
    std::optional<int> m_unheardTouch;
    std::vector<WndRef> m_PopUpDlgLst;
    WndRef m_CurMouseInWnd, m_CurActiveWnd, m_PopupMenu, m_MobilePopupMenu, m_DragDownBox;
    RDPoint m_CurMousePos;
    bool m_MouseLBtnDown = false, m_isPlayerHeard = false;
    uint32_t m_LastGUIUpdataTick = 0;
};
