// The base of everything on the screen. A window has a name among its siblings, a place in its parent, children above
// its own pictures, and events that code and scripts listen to. A plain one groups others.
//
// The parent owns its windows: make one with `new` and a parent. Closing takes effect at once, the next update begins
// with deleting what was closed, and the memory lasts until the frame after that, with the engine's objects. So any
// handler may close or delete any window, its own too. Whoever keeps a window beyond a call keeps a WndRef.
//
// Two passes go through the tree: UpDatedataM runs timers and deletes what was closed, RenderM brings the engine's
// objects up to date. Setters only store, so they may be called at any time and as often as one likes.
//
// Places count from the upper left corner of the parent's content. Main thread only.
#pragma once

#include "game/gui/gui_events.h"
#include "game/gui/ui_wnd_property.h"
#include "game/gui/wnd_ref.h"

#include "engine/ui/box.h"
#include "engine/ui/mask.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

struct FontInfo;
class Action;
namespace engine::ui {
class InputField;
}
namespace pugi {
class xml_node;
}

enum FlgDefine : uint32_t {
    flg_dlgSysBtn_func = 0x1,
    flg_dlgSysBtn_min = 0x2,
    flg_dlgSysBtn_close = 0x4,
    flg_dlgProperty_changeSize = 0x8,
    flg_dlgProperty_noBar = 0x10,
    flg_wndBase_useSelfFont = 0x20,
    flg_wndBase_useBkBuffer = 0x40, // cuts its children at its edges, and may scroll them
    flg_wndBase_fullInParent = 0x80,
    flg_wndBase_autoTop = 0x100, // comes to the top when it or something in it becomes active

    // The bits from 0x100000 on mean something else for each kind of control.
    flg_dlgEdit_textInMid = 0x100000,
    flg_dlgEdit_noBackground = 0x200000,
    flg_dlgEdit_textInCenter = 0x400000,
    flg_dlgEdit_textInRight = 0x800000,
};
enum RichFlgDefine : uint32_t {
    richEdit_flg_noBack = 0x100000,
    richEdit_flg_textInCenter = 0x200000,
    richEdit_flg_textInCenterAll = 0x400000,
};
enum ComboFlgDefine : uint32_t { flg_comboBox_isCanChangeText = 0x100000 };

// Who takes over drags that begin on a window below it.
enum PenetratType : int {
    PenetratNone,
    PenetratTurn,        // a wheel in the lower right corner of the screen: drags that go around that corner
    PenetratPages,       // a view that goes from page to page
    PenetratSkillButton, // no one; marks skill buttons
};

// What animations change about a window.
struct ActionAttr {
    float _scaleX = 1, _scaleY = 1;
    uint8_t _opacity = 255;
    float _rotationZ = 0; // degrees
};

// Runs animations on windows.
class NodeActions {
public:
    virtual ~NodeActions() = default;
    virtual void addAction(const std::shared_ptr<Action>& action, RDWndBase& target) = 0;
    virtual void removeAllActionsFromTarget(RDWndBase& target) = 0;
};

struct ScriptEventItemD {
    std::string ScriptHandle; // a function's name
    std::string ScriptParam;
};
// A function that a script handed over, with its own parameter bound.
using ScriptEventObj = std::function<void(int handle, int64_t lParam, int x, int y)>;

// What the passes look at, in every window and every frame. It fills one cache line together with the pointer to the
// virtual functions, since most of the time goes into fetching windows that have no news.
class WndMarks {
protected:
    RDWndBase* m_ParentItem;
    std::vector<RDWndBase*> m_ChildItemList; // the lowest first
    uint32_t m_Flags;

    bool m_isLive = true, m_Visible = true;
    bool m_isShown = false; // the engine's object is there, and on
    bool m_hasNewChildren = false;
    bool m_bBrinTop = false;
    bool m_EndClose = false, m_MagicEnd = false; // closes when the effect is over; it is
    bool m_hasTicks = false;                     // timers, or a click that may become a double one
    bool m_hasLooks = false;                     // its scale or opacity may be another than 1
    bool m_ActionRuns = false;

    // What the engine's object doesn't have yet.
    bool m_UpdatePosition = true, m_UpdateWndOffset = false, m_UpdateSize = true, m_UpdatePivot = false;
    bool m_RotationUpdate = false, m_ViewParentUpdate = false;
    bool m_CheckOrder = false, m_CheckChildOrder = false, m_hasLayerRequests = false;

    WndMarks(RDWndBase* parent, uint32_t flags) : m_ParentItem(parent), m_Flags(flags) {}
};

class alignas(64) RDWndBase : protected WndMarks {
public:
    static constexpr int RD_INT_INF = 4095; // no point, no size
    static constexpr int WNDDLG_THRESHOLD = 10;
    static constexpr float MOVE_THRESHOLD = 0.1308997f; // radians
    static constexpr int USERDATA_MAX = 10;
    static constexpr int kDefaultTimerID = 1;
    enum TextAlign : int { kHorizontalAlign, kVerticalAlign };

    // A sibling that has the same ID loses it and closes.
    explicit RDWndBase(std::string ID, RDWndBase* parent = nullptr, uint32_t flags = 0);
    virtual ~RDWndBase();
    RDWndBase(const RDWndBase&) = delete;
    RDWndBase& operator=(const RDWndBase&) = delete;

    // ---- The tree. Windows made during a pass join the list of children at its end.

    const std::string& GetIDM() const { return m_ID; }
    void SetIDM(std::string ID);
    int GetGUIID() const { return m_ItemGUID; } // its handle; -1 once it is deleted
    RDWndBase* GetParentM() const { return m_ParentItem; }
    // Only the way up. The lists of both parents are the caller's business.
    RDWndBase* SetParentM(RDWndBase* parent) { return std::exchange(m_ParentItem, parent); }

    RDWndBase* FindChildM(std::string_view ID) const;
    RDWndBase* GetChildM(std::string_view path) const; // IDs with backslashes between them
    RDWndBase* GetChildM(int fromTop) const;
    // The one that code counts on, by its path. None, with a log line, when there isn't one or it is of another class.
    template <class T = RDWndBase>
    T* Child(std::string_view path) const
    {
        T* child = Part<T>(path);
        if (!child)
            MissChild(path, typeid(T));
        return child;
    }
    const std::vector<RDWndBase*>& GetChildLstM() const { return m_ChildItemList; } // lowest first
    int GetChildCount() const { return int(m_ChildItemList.size() + m_AddChildLstTemp.size()); }
    // Those that haven't joined yet come last.
    template <class Call>
    void ForEachChild(Call call) const
    {
        for (const std::vector<RDWndBase*>* list : {&m_ChildItemList, &m_AddChildLstTemp})
            for (size_t i = 0; i < list->size(); ++i)
                call(*(*list)[i]);
    }
    RDWndBase* GetChildByPosVisibleOnly(int x, int y) const;

    // False for a name that is taken, and for a window that this one lies in.
    bool AddChildM(RDWndBase* child);
    bool DelChildFromListM(std::string_view ID); // it lives on
    bool DelChildM(std::string_view ID);
    virtual void MoveTempChildLstToChildLst(); // calls nobody

    bool IsHaveChildM(const RDWndBase& window) const { return window.IsHaveFatherM(*this); }
    bool IsHaveFatherM(const RDWndBase& window) const; // is below it
    RDWndBase* FindParentFlagUseBkBuffer() const;
    RDWndBase* GetParentPenetratCtrl(int type) const;
    static RDWndBase* RDGetWndDeskTop();

    // ---- Parts, by their paths. A layout may leave out any, so nothing happens to a missing one, and nothing is said.

    template <class T = RDWndBase>
    T* Part(std::string_view path) const
    {
        return dynamic_cast<T*>(GetChildM(path));
    }
    const std::string& ChildText(std::string_view path) const; // empty for a missing one
    void SetChildText(std::string_view path, std::string text) const;
    void ShowChild(std::string_view path, bool on) const;
    void EnableChild(std::string_view path, bool on) const;
    // A finger that slid off before it went up doesn't count. Scripts press with the second one, too. The call may
    // leave out the event's data.
    template <class Call>
    void OnChildClick(std::string_view path, Call call) const
    {
        OnChild(path, mouse_lbClick, std::move(call));
    }
    template <class Call>
    void OnChildUp(std::string_view path, Call call) const
    {
        if (RDWndBase* const child = Part(path))
            child->SetOnPress(WithoutData(std::move(call)));
    }
    template <class Call>
    void OnChild(std::string_view path, int event, Call call) const
    {
        if (RDWndBase* const child = Part(path))
            child->SetEventM(event, WithoutData(std::move(call)));
    }
    template <class Call>
    static EventHandler WithoutData(Call call)
    {
        if constexpr (std::is_invocable_v<Call, EventDataD&>)
            return call;
        else
            return [call = std::move(call)](EventDataD&) mutable { call(); };
    }

    // ---- Life

    bool IsLiveM() const { return m_isLive; }
    virtual void CloseM(); // with its effect, when it has one
    virtual void CloseAllChildM();
    void CloseAllChildMExcludeServerSelect();
    void SafeDelete();
    void Relive(); // ends a closing effect: it opens again

    // ---- The effect: it grows and fades in when it opens, and the other way round. 0 is none.

    void SetMagicUI(int type);
    int GetMagicUIType() const { return m_MagicUIType; }
    // In ten thousandths of the full size and opacity, and milliseconds.
    void SetMagicUIWithParam(int initScale, int finalScale, int scaleInterval, int initOpacity, int finalOpacity,
                             int opacityInterval);
    bool IsMagicEnd() const { return m_MagicEnd; }
    bool IsEndClose() const { return m_EndClose; }
    static void DoDialogOpen(); // the sounds
    static void DoDialogClose();

    // ---- Switches

    void SetVisibleM(bool on);
    bool GetVisibleM() const { return m_Visible; }
    void SetEnableM(bool on);
    bool GetEnableM() const { return m_Enable; }
    void SetActiveM(bool on);
    bool GetActiveM() const;
    void SetKeyFocusM(bool on);
    bool GetKeyFocusM() const;
    void SetCanRevMsg(bool on) { m_CanReciveMessage = on; } // off: its parent asks it for nothing
    bool IsCanRevMsg() const { return m_CanReciveMessage; }
    void SetMouseEnableIN(bool on) { m_MouseEnabelIN = on; } // off: it takes no presses and moves
    bool GetMouseEnableIN() const { return m_MouseEnabelIN; }
    void SetDragItemIn(bool on) { m_EnableDragItemIN = on; } // takes releases of other fingers: things dropped on it
    bool GetDragItemIn() const { return m_EnableDragItemIN; }
    void SetMustInRect(bool on) { m_MustInRect = on; } // while pressed, only what happens inside counts
    void SetIsESCClose(bool on) { m_EscClose = on; }
    bool GetIsESCClose() const { return m_EscClose; }
    // For controls with a wheel of their own, which then leave it to those around them.
    virtual bool TakesWheel() const { return false; }
    void SetIgnoreSelfWheel(bool on) { m_IgnoreSelfWheel = on; }
    bool GetIgnoreSelfWheel() const { return m_IgnoreSelfWheel; }
    void SetPenetratType(int type) { m_PenetratType = type; }
    int GetPenetratType() const { return m_PenetratType; }

    virtual void SetFlagsM(uint32_t flags) { StoreFlags(flags); }
    uint32_t GetFlagsM() const { return m_Flags; }
    void AddFlagsM(uint32_t flags) { StoreFlags(m_Flags | flags); }
    void RemoveFlagsM(uint32_t flags) { StoreFlags(m_Flags & ~flags); }
    bool FlagsMask(uint32_t flags) const { return m_Flags & flags; }

    // ---- Geometry

    virtual void SetPosM(int x, int y);
    RDPoint GetPosM() const { return m_Position; }
    virtual void SetSizeM(int width, int height);
    virtual RDSize GetSizeM() const { return m_UISize; }
    virtual RDSize GetContentSize() { return m_UISize; }
    void CalSize();                       // as large as its visible children need
    void CalcSize(int right, int bottom); // grows to that
    void SetPivot(float x, float y);      // y upwards
    static void SetPivot(engine::ui::Box* box, float x, float y);
    void SetRotation(float degrees);
    virtual glm::vec2 GetScaleM() const;
    // What is inside is shown moved by this.
    void SetWndOffset(int x, int y);
    RDPoint GetWndOffset() const { return {m_WndOffsetX, m_WndOffsetY}; }
    // How much of the inside is seen; 0 is all.
    void SetWndViewPortSize(int width, int height);
    virtual RDSize GetMaskSize();
    virtual RDPoint GetMaskPosInScreenM() { return GetPosInScreenM(); }
    RDPoint GetPosInScreenM(int x = 0, int y = 0) const;
    RDPoint ChangeScreenToClientM(int x, int y) const { return RDPoint{x, y} - GetPosInScreenM(); }
    virtual bool PtInWindowM(int x, int y);
    // From the shown size to the window's own while an animation scales it. False when that made it flat.
    bool actionPointTransform(int& x, int& y) const;
    void SetIgnore2dxPos(bool on) { m_Ignore2dxPos = on; } // its object is placed by others
    bool IsIgnore2dxPos() const { return m_Ignore2dxPos; }
    static int GetDeviceWidth(); // of the whole screen
    static int GetDeviceHeight();
    // Its size isn't the one of before, whoever changed it.
    virtual void OnSizeChanged() {}
    virtual bool OnSizeChangeM(RDWndBase* window); // its own size, or that of one above it
    virtual bool OnSizeChangeParentM(RDWndBase*) { return true; }

    // For CalSize: a button that waits for its picture to know its size tells its parent later.
    virtual bool IsParticipateParentCalcSize() const { return true; }
    virtual void ImgUpdatedNtfParent() {}

    // ---- Order. Presses are offered from the last of the list of children to the first. What is drawn above what goes
    // by orders: a higher local one lies above, and within the same, who joined later.

    void SetLocalZOrder(RDWndBase& child, int order, bool custom = true);
    int64_t GetLocalZOrder(const RDWndBase& child) const { return GetLocalZOrderByZOrder(child.m_ZOrder); }
    void RemoveLocalZOrder(RDWndBase& child);
    // Of the window's own pictures.
    void SetLocalZOrder(engine::ui::Box* part, int order, bool custom = false);
    int64_t GetLocalZOrder(const engine::ui::Box* part) const;
    void RemoveLocalZOrder(const engine::ui::Box* part);

    void AscOrder();
    void DescOrder();
    void BringTopM() { m_bBrinTop = true; } // in its parent's next update
    bool OnBringTopM();                     // with those above it that ask for it
    bool IsSought() const;                  // the player presses for it, and one that the back key closes covers it
    void CloseOrBringUp();                  // the latter when it is sought
    // Among all windows: who was opened, shown or brought up later has more.
    uint32_t CameUp() const { return m_cameUp; }
    bool ComesUp() const { return m_bBrinTop; }
    void BringBottomM();
    void BringChildTop(std::string_view ID); // in the next render pass
    void BringChildBottom(std::string_view ID);
    bool ChangeChildWnd(RDWndBase& one, RDWndBase& other); // they swap places
    // Drawn in another window than its parent, which stays its owner.
    void SetViewParent(RDWndBase* viewParent, int order);
    void DelSelfLocalZOrder();

    static int GetLittleOrderByZOrder(int64_t order);
    static int64_t GetLocalZOrderByZOrder(int64_t order);

    // ---- Looks that controls draw with

    virtual void SetTextM(std::string text) { m_StringOnControl = std::move(text); }
    virtual const std::string& GetTextM() const { return m_StringOnControl; }
    virtual void SetTextColorM(uint32_t argb) { m_TextColor = RDColor(argb); }
    uint32_t GetTextColorM() const { return m_TextColor.Color(); }
    const RDColor& GetWndTextColor() const { return m_TextColor; }
    void SetTextOffset(int x, int y);
    void SetTextArrangeType(int xOffset, int yOffset, int distance, int type);
    int GetTextArrangeType() const { return m_StringArrangeType; }
    void SetTextArrangeDistance(int distance) { m_StringArrangeDistance = distance; }
    int GetTextArrangeDistance() const { return m_StringArrangeDistance; }

    // A line around each character.
    virtual void SetUseTextGrow(bool on) { m_bUseTextGrow = on; }
    bool GetUseTextGrow() const { return m_bUseTextGrow; }
    virtual void SetTextGrowColor(uint32_t argb) { m_TextGrowColor = RDColor(argb); }
    uint32_t GetTextGrowColor() const { return m_TextGrowColor.Color(); }
    const RDColor& GetTextGrowColorM() const { return m_TextGrowColor; }
    virtual void SetTextOutlineSize(int size) { m_TextOutlineSize = size < 0 ? m_TextOutlineSize : size; }
    int GetTextOutlineSize() const { return m_TextOutlineSize; }

    virtual void SetFontIDM(std::string font);
    const std::string& GetFontIDM() const { return m_CurFontType; }
    virtual void SetFontSize(int size) { m_FontSize = size < 0 ? m_FontSize : size; } // 0 is the font's own
    int GetFontSize() const { return m_FontSize; }
    const FontInfo* GetFontM() const; // the usual one when it isn't configured
    // The same in the window's own size. Without a font all its measures are 0.
    FontInfo ScopeFontM() const;
    int GetTextHeight() const;

    virtual void SetImageID(int64_t id) { m_ImageID = id; }
    virtual int64_t GetImageID() const { return m_ImageID; }

    // ---- What its owner keeps with it

    void SetWndParam(uint32_t value) { m_EventParam = value; }
    uint32_t GetWndParam() const { return m_EventParam; }
    static constexpr uint32_t kKeepsItsDrags = 999; // as that: no wheel above it takes its drags over
    void SetWndIDParam(uint32_t value) { m_IDParam = value; }
    uint32_t GetWndIDParam() const { return m_IDParam; }
    void SetUserData(int64_t value, int index = 0);
    int64_t GetUserData(int index = 0) const;
    virtual void AddWndProperty(std::string_view key, std::string value);
    virtual void DelWndProperty(std::string_view key);
    const std::string& GetWndProperty(std::string_view key) const;

    // ---- Events. Code has one handler for each, scripts any number. Disabled windows raise none of the buttons'
    // events.

    void RaiseEventM(int id, EventDataD data);
    void RaiseEventM(int id) { RaiseEventM(id, {this, 0, {}}); }
    void SetEventM(int id, EventHandler handler);
    bool IsEventExist(int id) const;
    static bool IsMouseKeyMsgM(int id) { return id >= mouse_lbDown && id <= mouse_rbDbClick; }

    void SetOnLButtonDown(EventHandler handler) { SetEventM(mouse_lbDown, std::move(handler)); }
    void SetOnLButtonUp(EventHandler handler) { SetEventM(mouse_lbUp, std::move(handler)); }
    void SetOnPress(EventHandler handler); // the same, unless the finger has slid off
    void SetOnLButtonClick(EventHandler handler) { SetEventM(mouse_lbClick, std::move(handler)); }
    void SetOnLButtonDbClick(EventHandler handler) { SetEventM(mouse_lbDbClick, std::move(handler)); }
    void SetOnRButtonDown(EventHandler handler) { SetEventM(mouse_rbDown, std::move(handler)); }
    void SetOnRButtonUp(EventHandler handler) { SetEventM(mouse_rbUp, std::move(handler)); }
    void SetOnRButtonClick(EventHandler handler) { SetEventM(mouse_rbClick, std::move(handler)); }
    void SetOnRButtonDbClick(EventHandler handler) { SetEventM(mouse_rbDbClick, std::move(handler)); }
    void SetOnMouseMove(EventHandler handler) { SetEventM(mouse_move, std::move(handler)); }
    void SetOnMouseWheel(EventHandler handler) { SetEventM(mouse_wheel, std::move(handler)); }
    void SetOnMouseIn(EventHandler handler) { SetEventM(mouse_in, std::move(handler)); }
    void SetOnMouseOut(EventHandler handler) { SetEventM(mouse_out, std::move(handler)); }
    void SetOnVisible(EventHandler handler) { SetEventM(wnd_visible, std::move(handler)); }
    void SetOnShow(EventHandler handler) { SetEventM(wnd_show, std::move(handler)); }
    void SetOnEnable(EventHandler handler) { SetEventM(wnd_enable, std::move(handler)); }
    void SetOnActive(EventHandler handler) { SetEventM(wnd_active, std::move(handler)); }
    void SetOnWndMove(EventHandler handler) { SetEventM(wnd_move, std::move(handler)); }
    void SetOnChar(EventHandler handler) { SetEventM(key_char, std::move(handler)); }
    void SetOnKeyDown(EventHandler handler) { SetEventM(key_down, std::move(handler)); }
    void SetOnKeyUp(EventHandler handler) { SetEventM(key_up, std::move(handler)); }
    void SetOnSizeChange(EventHandler handler) { SetEventM(wnd_sizeChange, std::move(handler)); }
    void SetOnWndClose(EventHandler handler) { SetEventM(wnd_close, std::move(handler)); }
    void SetOnWndDestroy(EventHandler handler) { SetEventM(wnd_destroy, std::move(handler)); }
    void SetOnInitTip(EventHandler handler) { SetEventM(wndtips_initilize, std::move(handler)); }
    void SetOnScrollChange(EventHandler handler) { SetEventM(scroll_change, std::move(handler)); }
    virtual void SetOnPosChange(EventHandler handler) { SetEventM(pos_change, std::move(handler)); }

    // Functions by name: any number for each event, each once, in order; and one with a parameter of its own.
    void RegistScriptEvent(int id, std::string_view function);
    void UnRegistScriptEvent(int id, std::string_view function);
    void ClearScriptEvent(int id);
    void NewRegistScriptEvent(int id, std::string function, std::string param);
    void NewClearScriptEvent(int id);
    const std::string& GetRegistScriptEvet(int id) const;
    const std::map<int, ScriptEventItemD>& GetNewScriptEvents() const;
    void RegScriptEvent(int id, ScriptEventObj function);

    // ---- Timers. They fire again and again, at most once in an update. False for an id that is taken, or nothing to
    // call.

    bool AddTimer(int id, int elapse, std::function<void(int id)> call);
    bool AddTimer(int id, int elapse, std::string scriptFunction, std::string param = {});
    bool DelTimer(int id);
    void DelAllTimer();
    std::optional<int> GetAvailableTimerID() const;

    // ---- Animations

    static inline NodeActions* m_ActionMgr = nullptr; // set by who runs them
    std::shared_ptr<Action> runAction(std::shared_ptr<Action> action);
    void stopAllActions();
    // Its values show. They stay when the animation is over; only while one runs is everything drawn in each pass.
    void setActionActive(bool on);
    void SetActionRunning(bool on) { m_ActionRuns = on; }
    bool getActionActive() const { return m_ActionActive; }
    void setScaleX(float scale);
    void setScaleY(float scale);
    void setOpacity(uint8_t opacity);
    void setRotation(float degrees);
    float getScaleX() const { return Attr()._scaleX; }
    float getScaleY() const { return Attr()._scaleY; }
    uint8_t getOpacity() const { return Attr()._opacity; }
    float getRotation() const { return Attr()._rotationZ; }
    void SetCascadeOpacity(bool on); // the next one and an animation's opacity count
    void SetMoveWindowOpacity(float opacity) { m_MoveWindowOpacity = opacity; }

    // ---- Hints, a few lines of text beside the window under the pointer; and tips, windows of their own

    void SetHint(std::string_view text);
    void AddHint(std::string_view text);
    void ClearHint();
    std::string GetHintString() const;
    void SetHintColor(const RDColor& color);
    void SetHintWidth(int width);
    virtual void RenderHintM();

    void SetTipFunction(std::string scriptFunction); // lays it out
    void SetTipInfo(std::string text);
    void SetTipAutoRemove(bool on); // when the pointer leaves; the default
    void CreateTips();
    bool HasTips() const;
    void ClearTips();
    void ClearTips(RDWndBase& tip);
    // One that a control opened itself: it goes with the others.
    void AddTips(RDWndBase& tip);

    // ---- Layouts. Both answer false, with a log line, for what can't be read.

    bool LoadLayOut(std::string_view name);
    bool LoadLayOutString(const std::string& xml);
    virtual UIWndProperty GetUIWndProperty() const;
    virtual void UpdataByProperty(const UIWndProperty& record);

    // ---- Messages. True passes them on, false has taken them.

    virtual bool PostMessageM(int msg, uint32_t flags, float x, float y, int touchID);
    virtual bool MouseMessageM(int msg, uint32_t flags, float x, float y, int touchID);
    bool PostMessageToChildM(int msg, uint32_t flags, float x, float y, int touchID);
    // Whether a further finger is on no window.
    virtual bool TouchOnTheScene(int msg, uint32_t flags, float x, float y, int touchID);
    virtual bool ClipsPresses() const
    {
        return FlagsMask(flg_wndBase_useBkBuffer);
    } // those outside don't reach children

    // Fingers know neither right nor double clicks. For a window that asks for it a tap that lasts is the one, and a
    // second tap in the same place the other.
    enum Touches { LongTap = 1, DoubleTap = 2 };
    void TakeTouches(int kinds = LongTap | DoubleTap);

    int GetTouchID() const { return m_touchID; } // the finger that holds it, -1 for none
    void SetTouchID(int touchID) { m_touchID = touchID; }
    void ResetTouchID() { m_touchID = -1; }
    bool CheckTouchID(int touchID) const { return touchID == m_touchID; }
    bool LButtonDownCheckTouchID(int touchID); // takes hold, unless another finger has
    bool GetIsMouseInClientRectM() const { return m_MouseInClientRect; }

    // What a control does with them, before the event of the same kind is raised. Points are in the window.
    virtual bool LButtonClickM(uint32_t, RDPoint, int) { return false; }
    virtual bool LButtonDbClickM(uint32_t, RDPoint, int) { return false; }
    virtual bool LButtonDownM(uint32_t, RDPoint, int) { return false; }
    virtual bool LButtonUpM(uint32_t, RDPoint, int) { return false; }
    virtual bool RButtonDownM(uint32_t, RDPoint, int) { return false; }
    virtual bool RButtonUpM(uint32_t, RDPoint, int) { return false; }
    virtual bool RButtonClickM(uint32_t, RDPoint, int) { return false; }
    virtual bool RButtonDbClickM(uint32_t, RDPoint, int) { return false; }
    virtual bool FocusInM(uint32_t, RDPoint) { return false; } // the pointer came
    virtual bool FocusOutM(uint32_t, RDPoint) { return false; }
    virtual bool MouseInM(uint32_t, RDPoint); // opens the tip; for controls with their own notion of it
    virtual bool MouseOutM(uint32_t, RDPoint);
    virtual bool MouseMoveM(uint32_t, RDPoint) { return false; }
    virtual bool MouseWheelM(uint32_t, RDPoint, int) { return false; }
    virtual bool OnKeyDownM(uint32_t) { return false; } // true: its children don't get it
    virtual bool OnKeyUpM(uint32_t) { return false; }
    virtual bool OnEnableM(bool) { return false; }
    virtual bool OnVisibleM(bool) { return false; }
    virtual bool OnActiveM(bool) { return false; }
    void ActiveChanged(bool on); // from the manager, whose state it is
    // Whether it is typed into while it is active, and where: none while it isn't shown.
    virtual bool TakesText() const { return false; }
    virtual engine::ui::InputField* TextField() { return nullptr; }
    virtual bool YieldsAt(RDPoint /*screen*/) { return false; } // a dialog: a press there closes it, and goes on
    virtual void SetAllItemVisiable(bool) {}

    // Windows that do one thing on a click and another on a double click call the first two; DBL_DOLBtn is the click.
    void DBL_OnLBtnClick(const EventDataD& data);
    void DBL_OnDBLClick();
    virtual void DBL_DOLBtn(const EventDataD&) {}
    virtual bool GetWaitDBClick() const { return false; }
    virtual void SetWaitDBClick(bool) {}

    // ---- Drags

    void SetMoveWithLBM() { m_MoveWithMouse = 1; }
    void SetNoMoveWithBM() { m_MoveWithMouse = 0; }
    bool GetMoveWithLBM() const { return m_MoveWithMouse == 1; }
    virtual bool DragM(uint32_t, RDPoint, int) { return false; }
    virtual bool DragWheelM(uint32_t, RDPoint, int) { return false; }         // scrolls what is inside
    virtual bool ItemCtrlLButtonUpM(uint32_t, RDPoint, int) { return false; } // another took the drag: no click comes
    virtual void DoViewPageMouseMove(int /*fromX*/, int /*fromY*/, int /*toX*/, int /*toY*/) {}
    virtual bool IsSwiped() const { return false; } // the press that is under way turns its pages
    virtual bool IsPointCanDragWindowM(RDPoint) { return true; }
    virtual bool OnWindowMoveM() { return false; }
    // For window classes that move with the right button.
    virtual void DoMouseMove(int msg, uint32_t flags, float x, float y, int touchID);
    void WindowsMovedM();

    // Windows that take what is dropped on something below them.
    static void RegDragHookWnd(RDWndBase* window);
    static void UnRegDragHookWnd(RDWndBase* window);
    bool CheckCanDrag() const { return m_ItemCtrlCanDrag; }
    virtual bool DoHookDrag(RDWndBase&) { return false; }

    // ---- Passes

    virtual void UpDatedataM();
    virtual void RenderM();
    virtual bool Cull(); // out of its parent's mask; asked only when that has one
    bool IsInvisible() { return !m_Visible || IsCulled(); }
    bool IsObjCreated() const { return transform != nullptr; }
    void SetGoLayer(int layer);
    engine::ui::Box* CreateChildObject(std::string_view name, engine::ui::Box* parent = nullptr);

    // None before it is shown for the first time.
    engine::ui::Box* transform = nullptr;
    engine::ui::Box* ComponentTransform = nullptr; // its own pictures; a root has none
    engine::ui::Box* ChildTransform = nullptr;     // its children
    engine::ui::Mask* RectMaskComponent = nullptr;

    int UIType = ENUM_UITYPE_WND;

protected:
    virtual void OnCreate() {} // the objects are there
    virtual void OnDestroy();
    void CreateObj();
    // For what changes the size: all of it comes here.
    void Resize(RDSize size);

    // Answers whether the children are drawn.
    virtual bool DrawM();
    virtual void HighDrawM(); // in each pass
    virtual void LowDrawM();  // in each third one, unless the window is animated
    // Each is called when its mark is set, and clears it.
    virtual void DrawPos(); // m_UpdatePosition, m_UpdateWndOffset
    // Where its object is in its parent, and how far what is inside is moved in that.
    virtual RDPoint OwnPlace() const { return m_Position; }
    virtual RDPoint ContentShift() const { return FlagsMask(flg_wndBase_useBkBuffer) ? GetWndOffset() : RDPoint{}; }
    virtual void DrawPivot();    // m_UpdatePivot
    virtual void DrawSize();     // m_UpdateSize
    virtual void DrawRotation(); // m_RotationUpdate
    virtual void DrawPostM();    // after the children
    virtual void CreateRectMask();

private:
    struct Rare; // what most windows never need
    Rare& Own();
    const ActionAttr& Attr() const;

    std::vector<WndRef> Children() const;
    bool IsCulled() { return m_ParentItem && m_ParentItem->RectMaskComponent && Cull(); }
    void StoreFlags(uint32_t flags);
    void MissChild(std::string_view path, const std::type_info& type) const;
    void Forget();
    void UpdateChildID(RDWndBase& child, const std::string& oldID, const std::string& newID);
    void RemoveChild(const RDWndBase& child);
    void DestroyM();
    void Unlink();
    void Deactivate();
    bool FinishClosing();
    bool KeepTimer(int id, int elapse, std::function<void(int)> call, std::string function, std::string param);
    void HandleTimer();
    void UpdataTick();
    bool IsMagicPlaying() const { return m_hasLooks && m_MagicUIType != 0 && !m_MagicEnd; }
    void StepMagic();
    void DrawLooks();
    void UpdataBackBuff();
    void CheckOrder();
    void AppendChildLocalZOrder(RDWndBase& child);
    void RegulateChildListOrder();
    std::vector<RDWndBase*> ShownChildren() const;
    void ComeUp();
    RDWndBase* OrderedIn() const; // the window that it is drawn in
    void LeaveViewParent();
    void SendGuestsHome();
    void PutWhereItIsDrawn();
    void PutAside();
    void UpdateChildLayer();
    void MoveInList(RDWndBase& child, bool toTop);

    RDPoint ClientPoint(float x, float y) const { return ChangeScreenToClientM(int(x), int(y)) - GetWndOffset(); }
    void TrackMouseIn(uint32_t flags, RDPoint point);
    void LeftButtonDown(uint32_t flags, RDPoint point, int touchID);
    bool LeftButtonUp(uint32_t flags, RDPoint point, int touchID);
    bool IsLongTap(RDPoint point) const;
    bool IsSecondTap(RDPoint point);
    void RightTap(uint32_t flags, RDPoint point, int touchID);
    void RightButtonDown(uint32_t flags, RDPoint point, int touchID);
    void RightButtonUp(uint32_t flags, RDPoint point, int touchID);
    RDPoint GetMovePosition(float x, float y) const;
    void CheckWindowMove(float x, float y, int touchID);
    bool CheckHookDrag();
    bool DoDrag(uint32_t flags, float x, float y, int touchID);
    void OwnDrag(uint32_t flags, float x, float y, int touchID);
    bool DragScroll(uint32_t flags, float x, float y, int touchID);
    void LetPressGo(uint32_t flags, float x, float y, int touchID);
    enum class Taken { Outside, ByAnother, Yes };
    Taken TakePress(RDPoint pressOnScreen, uint32_t flags, RDPoint point, int touchID);
    void UpdateMoveWindowListAlpha(bool transparent);
    bool LoadControls(const pugi::xml_node& root, const char* who);

    std::vector<RDWndBase*> m_AddChildLstTemp; // these join at the next merge
    int m_MagicUIType = 0;
    float m_UpdateOpacity = 1, m_UpdateScaleX = 1, m_UpdateScaleY = 1; // as the engine's object has them
    std::unique_ptr<Rare> m_rare;

protected:
    glm::vec2 m_Pivot{0, 1};
    RDPoint m_Position;
    RDSize m_UISize;
    int m_WndOffsetX = 0, m_WndOffsetY = 0;
    int m_ViewPortSizeX = 0, m_ViewPortSizeY = 0;
    float m_Angle = 0;

    std::string m_ID;
    int m_ItemGUID = 0;
    int m_touchID = -1;
    RDPoint m_LBDownPos{RD_INT_INF, RD_INT_INF}, m_LBUpPos, m_RBDownPos{RD_INT_INF, RD_INT_INF};
    uint32_t m_EventParam = 0, m_IDParam = 0;
    int64_t m_ImageID = 0;
    int m_PenetratType = PenetratNone;
    int m_MoveWithMouse = 0; // 1 with the left button, 2 with the right one
    uint32_t m_cameUp = 0;

    bool m_Enable = true, m_EscClose = false;
    bool m_CanReciveMessage = true, m_MouseEnabelIN = true, m_EnableDragItemIN = false, m_MustInRect = false;
    bool m_IgnoreSelfWheel = false;
    bool m_MouseInClientRect = false; // as of the last message
    bool m_SizeChanged = false;       // for controls, which clear it
    bool m_bUseTextGrow = true;

    std::string m_StringOnControl, m_CurFontType = "system";
    RDColor m_TextColor{0xffffffff}, m_TextGrowColor{0xff000000};
    int m_FontSize = 0, m_TextOutlineSize = 0;
    int m_StringOnControlOffsetX = 0, m_StringOnControlOffsetY = 0;
    int m_StringArrangeType = kHorizontalAlign, m_StringArrangeDistance = 20;

private:
    bool m_ActionActive = false, m_CascadeOpacity = false;
    bool m_Ignore2dxPos = false, m_ItemCtrlCanDrag = false;
    int m_GoLayer = -1;
    float m_MoveWindowOpacity = 1;
    int64_t m_ZOrder = 0; // in the window that it is drawn in
    bool m_hasZOrder = false, m_isDeleted = false;
    int m_LitterOrderHandle = 0; // of the child that joins next
    WndRef m_ViewParent;         // where it is drawn, when that isn't its parent
    std::map<std::string, RDWndBase*, std::less<>> m_ChildDict;
};
