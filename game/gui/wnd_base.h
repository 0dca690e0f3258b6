// The base of everything on the screen. A window has a name among its siblings, a place in its parent, children above
// its own pictures, and events that code and scripts listen to.
//
// The parent owns its windows: make one with `new` and a parent. Closing takes effect at once, its memory lasts until
// the next frame, so any handler may close or delete any window, its own too. Positions count from the parent's upper
// left.
//
// Two passes go through the tree: UpDatedataM deletes what was closed, RenderM brings the engine objects up to date.
// Main thread only.
#pragma once

#include "game/gui/gui_events.h"
#include "game/gui/ui_wnd_property.h"

#include "engine/ui/box.h"
#include "engine/ui/mask.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

enum FlgDefine : uint32_t {
    flg_wndBase_useSelfFont = 0x20,
    flg_wndBase_useBkBuffer = 0x40, // cuts its children at its edges, and may scroll
    flg_wndBase_autoTop = 0x100,    // comes to the top when it or something in it becomes active
};

class RDWndBase {
public:
    static constexpr int RD_INT_INF = 4095; // no point
    static constexpr int WNDDLG_THRESHOLD = 10;

    // A sibling that has the same ID loses it and closes.
    RDWndBase(std::string ID, RDWndBase* parent, uint32_t flags = 0);
    virtual ~RDWndBase();
    RDWndBase(const RDWndBase&) = delete;
    RDWndBase& operator=(const RDWndBase&) = delete;

    // ---- The tree

    const std::string& GetIDM() const { return m_ID; }
    void SetIDM(std::string ID);
    int GetGUIID() const { return m_ItemGUID; } // its handle; -1 once it is deleted
    RDWndBase* GetParentM() const { return m_ParentItem; }
    RDWndBase* FindChildM(std::string_view ID) const;
    // Lowest first. Those made during a pass join at its end.
    const std::vector<RDWndBase*>& GetChildLstM() const { return m_ChildItemList; }
    int GetChildCount() const { return int(m_ChildItemList.size() + m_AddChildLstTemp.size()); }
    template <class Call>
    void ForEachChild(Call call) const
    {
        for (const std::vector<RDWndBase*>* list : {&m_ChildItemList, &m_AddChildLstTemp})
            for (size_t i = 0; i < list->size(); ++i)
                call(*(*list)[i]);
    }
    bool IsHaveFatherM(const RDWndBase& window) const; // is below it
    void BringTopM() { m_bBrinTop = true; }
    void BringBottomM();

    // ---- Life

    bool IsLiveM() const { return m_isLive; }
    virtual void CloseM(); // with its effect, when it has one
    virtual void CloseAllChildM();
    virtual void SetAllItemVisiable(bool) {} // of menus
    void SafeDelete();
    void Relive(); // ends a closing effect: it opens again
    // Grows and fades in when it opens, and the other way round.
    void SetMagicUI(int type) { m_MagicUIType = type; }
    int GetMagicUIType() const { return m_MagicUIType; }

    // ---- Switches

    void SetVisibleM(bool on);
    bool GetVisibleM() const { return m_Visible; }
    void SetEnableM(bool on);
    bool GetEnableM() const { return m_Enable; }
    void SetActiveM(bool on);
    bool GetActiveM() const { return m_bActive; }
    void SetCanRevMsg(bool on) { m_CanReciveMessage = on; }
    bool IsCanRevMsg() const { return m_CanReciveMessage; }
    void SetMouseEnableIN(bool on) { m_MouseEnabelIN = on; }
    bool GetMouseEnableIN() const { return m_MouseEnabelIN; }
    void SetIsESCClose(bool on) { m_EscClose = on; }
    bool GetIsESCClose() const { return m_EscClose; }
    void SetMoveWithLBM() { m_MoveWithMouse = 1; }
    void SetNoMoveWithBM() { m_MoveWithMouse = 0; }
    virtual void SetFlagsM(uint32_t flags) { m_Flags = flags; }
    void AddFlagsM(uint32_t flags) { m_Flags |= flags; }
    void RemoveFlagsM(uint32_t flags) { m_Flags &= ~flags; }
    bool FlagsMask(uint32_t flags) const { return m_Flags & flags; }
    void SetWndParam(uint32_t value) { m_EventParam = value; }
    uint32_t GetWndParam() const { return m_EventParam; }

    // ---- Geometry

    virtual void SetPosM(int x, int y);
    RDPoint GetPosM() const { return m_Position; }
    virtual void SetSizeM(int width, int height);
    RDSize GetSizeM() const { return m_UISize; }
    virtual RDSize GetContentSize() { return m_UISize; }
    void CalcSize(int right, int bottom); // grows to that
    RDPoint GetWndOffset() const { return {m_WndOffsetX, m_WndOffsetY}; }
    RDPoint GetPosInScreenM(int x = 0, int y = 0) const;
    RDPoint ChangeScreenToClientM(int x, int y) const { return RDPoint{x, y} - GetPosInScreenM(); }
    virtual RDPoint GetMaskPosInScreenM() { return GetPosInScreenM(); }
    virtual RDSize GetMaskSize();
    virtual bool PtInWindowM(int x, int y);
    virtual bool IsParticipateParentCalcSize() const { return true; }
    // Presses outside don't reach its children.
    virtual bool ClipsPresses() const { return FlagsMask(flg_wndBase_useBkBuffer); }

    // ---- Looks that controls draw with

    virtual void SetTextM(std::string text) { m_StringOnControl = std::move(text); }
    const std::string& GetTextM() const { return m_StringOnControl; }
    virtual void SetTextColorM(uint32_t argb) { m_TextColor = RDColor(argb); }
    const RDColor& GetWndTextColor() const { return m_TextColor; }
    void SetFontIDM(std::string font);
    const std::string& GetFontIDM() const { return m_CurFontType; }
    void SetFontSize(int size) { m_FontSize = size < 0 ? m_FontSize : size; }
    int GetFontSize() const { return m_FontSize; }
    void SetUseTextGrow(bool on) { m_bUseTextGrow = on; }
    bool GetUseTextGrow() const { return m_bUseTextGrow; }
    void SetTextOutlineSize(int size) { m_TextOutlineSize = size < 0 ? m_TextOutlineSize : size; }
    int GetTextOutlineSize() const { return m_TextOutlineSize; }
    void SetTextGrowColor(uint32_t argb) { m_TextGrowColor = RDColor(argb); }
    const RDColor& GetTextGrowColorM() const { return m_TextGrowColor; }
    virtual void SetImageID(int64_t id) { m_ImageID = id; }
    int64_t GetImageID() const { return m_ImageID; }
    virtual glm::vec2 GetScaleM() const { return glm::vec2(1); }

    void AddWndProperty(const std::string& key, std::string value) { m_PropertyLst[key] = std::move(value); }
    const std::string& GetWndProperty(std::string_view key) const;

    // ---- Events

    void SetEventM(int id, EventHandler handler) { m_EventLst[id] = std::move(handler); }
    void SetOnLButtonClick(EventHandler handler) { SetEventM(mouse_lbClick, std::move(handler)); }
    void SetOnLButtonUp(EventHandler handler) { SetEventM(mouse_lbUp, std::move(handler)); }
    void SetOnWndClose(EventHandler handler) { SetEventM(wnd_close, std::move(handler)); }
    void RaiseEventM(int id, EventDataD data);
    void RaiseEventM(int id) { RaiseEventM(id, {this, 0, {}}); }

    // ---- Layouts. Both answer false, with a log line, for what can't be read.

    bool LoadLayOut(std::string_view name);
    bool LoadLayOutString(const std::string& xml);
    virtual UIWndProperty GetUIWndProperty() const;
    virtual void UpdataByProperty(const UIWndProperty& record);

    // ---- Messages. True passes them on, false has taken them.

    virtual bool PostMessageM(int msg, uint32_t flags, float x, float y, int touchID);
    virtual bool MouseMessageM(int msg, uint32_t flags, float x, float y, int touchID);
    virtual bool TouchOnTheScene(int msg, uint32_t flags, float x, float y, int touchID);
    int GetTouchID() const { return m_touchID; }
    void ResetTouchID() { m_touchID = -1; }

    // Called before the event of the same kind is raised.
    virtual bool LButtonClickM(uint32_t, RDPoint, int) { return false; }
    virtual bool LButtonDownM(uint32_t, RDPoint, int) { return false; }
    virtual bool LButtonUpM(uint32_t, RDPoint, int) { return false; }
    virtual bool FocusInM(uint32_t, RDPoint) { return false; }
    virtual bool FocusOutM(uint32_t, RDPoint) { return false; }
    virtual bool MouseInM(uint32_t, RDPoint) { return false; }
    virtual bool MouseOutM(uint32_t, RDPoint) { return false; }
    virtual bool MouseMoveM(uint32_t, RDPoint) { return false; }
    virtual bool DragM(uint32_t, RDPoint, int) { return false; }
    virtual bool DragWheelM(uint32_t, RDPoint, int) { return false; }
    virtual bool MouseWheelM(uint32_t, RDPoint, int) { return false; }
    // A drag took the press away: there will be no click.
    virtual bool ItemCtrlLButtonUpM(uint32_t, RDPoint, int) { return false; }
    virtual bool OnKeyDownM(uint32_t) { return false; }
    virtual bool OnKeyUpM(uint32_t) { return false; }
    virtual bool OnEnableM(bool) { return false; }
    virtual bool OnVisibleM(bool) { return false; }
    virtual bool OnActiveM(bool) { return false; }

    // ---- Passes

    virtual void UpDatedataM();
    virtual void RenderM();
    virtual bool Cull(); // out of its parent's mask

    engine::ui::Box* transform = nullptr;          // none before it is drawn for the first time
    engine::ui::Box* ComponentTransform = nullptr; // its own pictures
    engine::ui::Box* ChildTransform = nullptr;     // its children
    engine::ui::Mask* RectMaskComponent = nullptr;

    int UIType = ENUM_UITYPE_WND;

protected:
    virtual void OnCreate() {} // the objects are there
    virtual bool DrawM();
    virtual void HighDrawM();
    virtual void LowDrawM();
    virtual void DrawPos();
    virtual void CreateRectMask();
    virtual void OnDestroy();
    void CreateObj();

    RDWndBase* m_ParentItem;
    std::string m_ID;
    int m_ItemGUID = 0;
    int m_touchID = -1;
    uint32_t m_Flags;
    uint32_t m_EventParam = 0;
    int64_t m_ImageID = 0;
    RDPoint m_Position, m_LBDownPos{RD_INT_INF, RD_INT_INF};
    RDSize m_UISize;
    int m_WndOffsetX = 0, m_WndOffsetY = 0;
    int m_ViewPortSizeX = 0, m_ViewPortSizeY = 0;
    int m_MoveWithMouse = 0;

    std::string m_StringOnControl, m_CurFontType = "system";
    RDColor m_TextColor{0xffffffff}, m_TextGrowColor{0xff000000};
    int m_FontSize = 0, m_TextOutlineSize = 0;
    int m_StringOnControlOffsetX = 0, m_StringOnControlOffsetY = 0;
    int m_StringArrangeType = 0, m_StringArrangeDistance = 20;
    bool m_bUseTextGrow = true;

    bool m_Enable = true, m_isLive = true, m_Visible = true, m_bActive = false;
    bool m_CanReciveMessage = true, m_MouseEnabelIN = true, m_EscClose = false;
    bool m_UpdatePosition = true, m_UpdateSize = true, m_bBrinTop = false;

private:
    bool PostMessageToChildM(int msg, uint32_t flags, float x, float y, int touchID);
    bool DoDrag(uint32_t flags, float x, float y, int touchID);
    void HandOver(RDWndBase& scroller, uint32_t flags, RDPoint pointer, int touchID);
    void MoveTempChildLstToChildLst();
    void OrderChildren();
    void StepMagic();
    void Load(const void* root);

    std::vector<RDWndBase*> m_ChildItemList, m_AddChildLstTemp;
    std::map<std::string, RDWndBase*, std::less<>> m_ChildDict;
    std::map<int, EventHandler> m_EventLst;
    std::map<std::string, std::string, std::less<>> m_PropertyLst;
    bool m_isOrderStale = false;
    bool m_isShown = true; // as the engine object has it

    int m_MagicUIType = 0;
    float m_magic = 0; // how far it is open
    bool m_EndClose = false;
    uint32_t m_EndCloseStartTick = 0;
};
