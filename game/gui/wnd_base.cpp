// Windows as such: their tree, their life, their places and what is kept with them.
#include "game/gui/wnd_base.h"

#include "common/type_name.h"
#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/gui/app_delegate.h"
#include "game/gui/ui_manager.h"
#include "game/gui/usual_font.h"
#include "game/gui/wnd_rare.h"
#include "game/gui/wnd_rest.h"
#include "game/index/font_config.h"

#include <algorithm>

namespace {

UIManager& Windows()
{
    return UIManager::The();
}

} // namespace

WndRef::WndRef(const RDWndBase* window) : m_handle(window ? window->GetGUIID() : 0) {}

RDWndBase::RDWndBase(std::string ID, RDWndBase* parent, uint32_t flags) : WndMarks(parent, flags), m_ID(std::move(ID))
{
    m_ItemGUID = Windows().Register(*this);
    if (!parent)
        return;
    // The name changes hands before anyone hears of it.
    const WndRef older = parent->FindChildM(m_ID);
    if (RDWndBase* window = older.Get())
        window->SetIDM(m_ID + "_" + std::to_string(m_ItemGUID));
    if (!parent->AddChildM(this)) { // the parent is being deleted, and nobody would ever delete this one
        m_ParentItem = nullptr;
        SafeDelete();
    }
    if (RDWndBase* window = older.Get()) {
        window->Forget();
        window->SetMagicUI(0);
        window->CloseM();
    }
}

// Its engine objects lasted until now, so nobody who was at work on the window when it was deleted had to notice.
RDWndBase::~RDWndBase()
{
    if (!m_isDeleted) { // its constructor threw
        m_isDeleted = true;
        Unlink();
    }
    Windows().Release(*this);
    if (transform)
        transform->Owner().DestroyNow();
}

// Nobody who decides where input goes means this window any more.
void RDWndBase::Forget()
{
    if (Windows().GetActiveWndM() == this)
        Windows().SetActiveWndM(nullptr);
    Windows().Forget(*this);
}

RDWndBase::Rare& RDWndBase::Own()
{
    if (!m_rare)
        m_rare = std::make_unique<Rare>();
    return *m_rare;
}

// ---- The tree

RDWndBase* RDWndBase::RDGetWndDeskTop()
{
    return Windows().GetWindow(nullptr, {});
}

void RDWndBase::SetIDM(std::string ID)
{
    if (m_ParentItem && ID != m_ID)
        m_ParentItem->UpdateChildID(*this, m_ID, ID);
    m_ID = std::move(ID);
}

void RDWndBase::UpdateChildID(RDWndBase& child, const std::string& oldID, const std::string& newID)
{
    if (const auto own = m_ChildDict.find(oldID); own != m_ChildDict.end() && own->second == &child)
        m_ChildDict.erase(own);
    if (RDWndBase* holder = FindChildM(newID)) {
        if (holder->m_isLive)
            CDebug::LogError("子控件ID冲突，请修改脚本！父控件：{0}，子控件：{1}", m_ID, newID);
        else
            holder->SetIDM(newID + "_" + std::to_string(holder->m_ItemGUID));
    }
    m_ChildDict[newID] = &child;
}

RDWndBase* RDWndBase::FindChildM(std::string_view ID) const
{
    const auto found = m_ChildDict.find(ID);
    return found == m_ChildDict.end() ? nullptr : found->second;
}

RDWndBase* RDWndBase::GetChildM(std::string_view path) const
{
    const size_t end = path.find('\\');
    RDWndBase* child = FindChildM(path.substr(0, end));
    return child && end != path.npos ? child->GetChildM(path.substr(end + 1)) : child;
}

RDWndBase* RDWndBase::GetChildM(int fromTop) const
{
    if (fromTop < 0 || size_t(fromTop) >= m_ChildItemList.size())
        return nullptr;
    return m_ChildItemList[m_ChildItemList.size() - 1 - size_t(fromTop)];
}

void RDWndBase::MissChild(std::string_view path, const std::type_info& type) const
{
    if (!m_isLive) // an answer has found it closed, without its parts
        return;
    const RDWndBase* child = GetChildM(path);
    CDebug::LogError("{0} has no {1} of the class {2}{3}", m_ID, path, common::ShortTypeName(type),
                     child ? ", but one of the class " + common::ShortTypeName(typeid(*child)) : "");
}

const std::string& RDWndBase::ChildText(std::string_view path) const
{
    static const std::string none;
    const RDWndBase* const child = Part(path);
    return child ? child->GetTextM() : none;
}

void RDWndBase::SetChildText(std::string_view path, std::string text) const
{
    if (RDWndBase* const child = Part(path); child && child->GetTextM() != text)
        child->SetTextM(std::move(text));
}

void RDWndBase::ShowChild(std::string_view path, bool on) const
{
    if (RDWndBase* const child = Part(path); child && child->GetVisibleM() != on)
        child->SetVisibleM(on);
}

void RDWndBase::EnableChild(std::string_view path, bool on) const
{
    if (RDWndBase* const child = Part(path); child && child->GetEnableM() != on)
        child->SetEnableM(on);
}

RDWndBase* RDWndBase::GetChildByPosVisibleOnly(int x, int y) const
{
    RDWndBase* found = nullptr;
    ForEachChild([&](RDWndBase& child) {
        if (!found && child.m_Visible && child.PtInWindowM(x - child.m_Position.x, y - child.m_Position.y))
            found = &child;
    });
    return found;
}

bool RDWndBase::AddChildM(RDWndBase* child)
{
    if (child && Windows().IsDeskTop(*child)) {
        CDebug::Log("DeskTop is not Child"); // the passes would go round in circles
        return false;
    }
    if (!child || m_isDeleted || child == this || (child->GetChildCount() > 0 && IsHaveFatherM(*child)) ||
        !m_ChildDict.emplace(child->m_ID, child).second)
        return false;
    m_AddChildLstTemp.push_back(child);
    m_hasNewChildren = true;
    // What a press opens lies above the window that was pressed, which may still have to come up itself.
    const RDWndBase* pressed = Windows().GetActiveWndM();
    bool comesUp = false;
    for (; pressed && pressed->m_ParentItem != this; pressed = pressed->m_ParentItem)
        comesUp |= pressed->m_bBrinTop;
    if (pressed && (comesUp || pressed->m_bBrinTop))
        child->BringTopM();
    if (child->transform && !child->m_ViewParent)
        child->PutWhereItIsDrawn();
    return true;
}

void RDWndBase::MoveTempChildLstToChildLst()
{
    m_hasNewChildren = false;
    for (RDWndBase* child : m_AddChildLstTemp) {
        m_ChildItemList.push_back(child);
        AppendChildLocalZOrder(*child);
        child->ComeUp();
    }
    m_AddChildLstTemp.clear();
}

bool RDWndBase::DelChildFromListM(std::string_view ID)
{
    RDWndBase* child = FindChildM(ID);
    if (!child)
        return false;
    RemoveChild(*child);
    child->PutAside();
    return true;
}

bool RDWndBase::DelChildM(std::string_view ID)
{
    RDWndBase* child = FindChildM(ID);
    if (child)
        child->SafeDelete();
    return child;
}

// A window that lost its name to another one leaves that one's entry alone.
void RDWndBase::RemoveChild(const RDWndBase& child)
{
    for (std::vector<RDWndBase*>* list : {&m_ChildItemList, &m_AddChildLstTemp})
        if (const auto own = std::find(list->rbegin(), list->rend(), &child); own != list->rend())
            list->erase(std::next(own).base());
    if (const auto own = m_ChildDict.find(child.m_ID); own != m_ChildDict.end() && own->second == &child)
        m_ChildDict.erase(own);
}

bool RDWndBase::IsHaveFatherM(const RDWndBase& window) const
{
    for (const RDWndBase* above = m_ParentItem; above; above = above->m_ParentItem)
        if (above == &window)
            return true;
    return false;
}

RDWndBase* RDWndBase::FindParentFlagUseBkBuffer() const
{
    RDWndBase* above = m_ParentItem;
    while (above && !above->FlagsMask(flg_wndBase_useBkBuffer))
        above = above->m_ParentItem;
    return above;
}

RDWndBase* RDWndBase::GetParentPenetratCtrl(int type) const
{
    RDWndBase* above = m_ParentItem;
    while (above && above->m_PenetratType != type)
        above = above->m_ParentItem;
    return above;
}

// ---- Life

void RDWndBase::CloseM()
{
    if (!m_isLive)
        return;
    if (Windows().GetPopupMenu() == this)
        Windows().ClosePopupMenu();
    if (Windows().GetMobilePopupMenu() == this)
        Windows().CloseMobilePopupMenu();
    if (m_MagicUIType != 0) {
        Rare& own = Own();
        own.isOpening = false;
        own.endCloseStartTick = TimerManager::Instance().g_curTime;
        m_EndClose = true;
        m_MagicEnd = false;
        return;
    }
    m_isLive = false;
    Deactivate();
    if (m_ParentItem) // roots go with their owner
        Windows().DeleteLater(*this);
    RaiseEventM(wnd_close);
    if (m_rare)
        m_rare->code.clear();
}

void RDWndBase::Deactivate()
{
    if (transform && std::exchange(m_isShown, false))
        transform->Owner().SetActive(false);
}

void RDWndBase::Relive()
{
    m_EndClose = m_MagicEnd = false;
    if (m_rare)
        m_rare->isOpening = true;
}

void RDWndBase::CloseAllChildM()
{
    for (const WndRef& child : Children())
        if (RDWndBase* window = child.Get())
            window->CloseM();
}

void RDWndBase::CloseAllChildMExcludeServerSelect()
{
    for (const WndRef& child : Children())
        if (RDWndBase* window = child.Get(); window && window != FindChildM("ServerSelect"))
            window->CloseM();
}

// As they are now, those too that haven't joined yet.
std::vector<WndRef> RDWndBase::Children() const
{
    std::vector<WndRef> children;
    children.reserve(size_t(GetChildCount()));
    ForEachChild([&](RDWndBase& child) { children.emplace_back(&child); });
    return children;
}

void RDWndBase::SafeDelete()
{
    if (std::exchange(m_isDeleted, true))
        return;
    OnDestroy();
    stopAllActions(); // those too that somebody began when he heard of its end
    Windows().UnRegister(*this);
    m_ItemGUID = -1;
}

void RDWndBase::OnDestroy()
{
    stopAllActions();
    ClearTips();
    if (Windows().GetPopupMenu() == this)
        Windows().ClosePopupMenu();
    if (Windows().GetMobilePopupMenu() == this)
        Windows().CloseMobilePopupMenu();
    Forget();
    if (m_ItemCtrlCanDrag)
        UnRegDragHookWnd(this);
    RaiseEventM(wnd_destroy);
    Unlink();
    if (m_rare)
        m_rare->click.reset();
}

// Out of the tree, with all that is below it.
void RDWndBase::Unlink()
{
    m_isLive = false;
    Deactivate();
    DestroyM();
    SendGuestsHome();
    if (m_ParentItem) {
        DelSelfLocalZOrder();
        m_ParentItem->RemoveChild(*this);
    }
    LeaveViewParent();
    m_ParentItem = nullptr;
}

// Handlers may reorder those that are left.
void RDWndBase::DestroyM()
{
    for (;;) {
        const std::vector<RDWndBase*>& list = m_ChildItemList.empty() ? m_AddChildLstTemp : m_ChildItemList;
        if (list.empty())
            break;
        RDWndBase* child = list.back();
        child->SafeDelete();
        RemoveChild(*child); // it may be on its way out already
    }
    m_ChildDict.clear();
}

// ---- Switches

void RDWndBase::SetVisibleM(bool on)
{
    if (on && !m_Visible)
        ComeUp();
    m_Visible = on;
    OnVisibleM(on);
    RaiseEventM(wnd_visible, {this, on, {}});
}

void RDWndBase::SetEnableM(bool on)
{
    m_Enable = on;
    OnEnableM(on);
    RaiseEventM(wnd_enable, {this, on, {}});
}

void RDWndBase::SetActiveM(bool on)
{
    if (on != GetActiveM())
        Windows().SetActiveWndM(on ? this : nullptr);
}

bool RDWndBase::GetActiveM() const
{
    return Windows().GetActiveWndM() == this;
}

void RDWndBase::ActiveChanged(bool on)
{
    if (on)
        OnBringTopM();
    OnActiveM(on);
    RaiseEventM(wnd_active, {this, on, {}});
}

bool RDWndBase::OnBringTopM()
{
    for (RDWndBase* above = this; above; above = above->m_ParentItem)
        if (above->FlagsMask(flg_wndBase_autoTop))
            above->BringTopM();
    return false;
}

void RDWndBase::SetKeyFocusM(bool on)
{
    if (on != GetKeyFocusM())
        Windows().m_CurKeyFocus = on ? this : nullptr;
}

bool RDWndBase::GetKeyFocusM() const
{
    return Windows().m_CurKeyFocus == this;
}

void RDWndBase::StoreFlags(uint32_t flags)
{
    // From now on what is inside is moved.
    if (flags & ~m_Flags & flg_wndBase_useBkBuffer)
        m_UpdateWndOffset = GetWndOffset() != RDPoint{};
    m_Flags = flags & ~flg_wndBase_rests;
}

// ---- Geometry

void RDWndBase::SetPosM(int x, int y)
{
    if (m_Position == RDPoint{x, y})
        return;
    m_Position = {x, y};
    m_UpdatePosition = true;
}

void RDWndBase::SetSizeM(int width, int height)
{
    Resize({width, height});
    OnSizeChangeM(this);
}

void RDWndBase::Resize(RDSize size)
{
    if (m_UISize == size)
        return;
    m_UISize = size;
    m_SizeChanged = m_UpdateSize = true;
    OnSizeChanged();
}

bool RDWndBase::OnSizeChangeM(RDWndBase* window)
{
    for (size_t i = 0; i < m_ChildItemList.size(); ++i)
        if (!m_ChildItemList[i]->OnSizeChangeParentM(window))
            return false;
    return true;
}

void RDWndBase::CalSize()
{
    RDSize needed;
    ForEachChild([&](RDWndBase& child) {
        if (!child.m_Visible || !child.m_isLive)
            return;
        if (!child.IsParticipateParentCalcSize())
            return child.ImgUpdatedNtfParent();
        const RDSize size = child.GetSizeM();
        needed = {std::max(needed.cx, child.m_Position.x + size.cx), std::max(needed.cy, child.m_Position.y + size.cy)};
    });
    Resize(needed);
}

void RDWndBase::CalcSize(int right, int bottom)
{
    Resize({std::max(m_UISize.cx, right), std::max(m_UISize.cy, bottom)});
}

void RDWndBase::SetPivot(float x, float y)
{
    if (m_Pivot == glm::vec2(x, y))
        return;
    m_Pivot = {x, y};
    m_UpdatePivot = true;
}

void RDWndBase::SetPivot(engine::ui::Box* box, float x, float y)
{
    if (box)
        box->SetPivot({x, y});
}

void RDWndBase::SetRotation(float degrees)
{
    m_Angle = degrees;
    m_RotationUpdate = true;
}

void RDWndBase::SetWndOffset(int x, int y)
{
    if (GetWndOffset() == RDPoint{x, y})
        return;
    m_WndOffsetX = x;
    m_WndOffsetY = y;
    m_UpdateWndOffset = FlagsMask(flg_wndBase_useBkBuffer);
}

void RDWndBase::SetWndViewPortSize(int width, int height)
{
    m_ViewPortSizeX = width;
    m_ViewPortSizeY = height;
}

RDSize RDWndBase::GetMaskSize()
{
    return m_ViewPortSizeX != 0 && m_ViewPortSizeY != 0 ? RDSize{m_ViewPortSizeX, m_ViewPortSizeY} : GetSizeM();
}

RDPoint RDWndBase::GetPosInScreenM(int x, int y) const
{
    RDPoint point = RDPoint{x, y} + m_Position;
    for (const RDWndBase* above = m_ParentItem; above; above = above->m_ParentItem)
        point = point + above->m_Position + above->GetWndOffset();
    return point;
}

bool RDWndBase::PtInWindowM(int x, int y)
{
    if (!actionPointTransform(x, y))
        return false;
    if (m_ViewPortSizeX != 0 && m_ViewPortSizeY != 0)
        return RDSize{m_ViewPortSizeX, m_ViewPortSizeY}.PointInSize(x + m_WndOffsetX, y + m_WndOffsetY);
    return m_UISize.PointInSize(x - int(AppDelegate::GetVisibleOrigin().x), y);
}

bool RDWndBase::actionPointTransform(int& x, int& y) const
{
    if (!m_ActionActive)
        return true;
    const ActionAttr& attr = Attr();
    if (attr._scaleX == 0 || attr._scaleY == 0)
        return false;
    x = int(float(x) / attr._scaleX);
    y = int(float(y) / attr._scaleY);
    return true;
}

glm::vec2 RDWndBase::GetScaleM() const
{
    return {getScaleX(), getScaleY()};
}

int RDWndBase::GetDeviceWidth()
{
    return int(AppDelegate::GetWinSize().x);
}

int RDWndBase::GetDeviceHeight()
{
    return int(AppDelegate::GetWinSize().y);
}

// ---- Texts

void RDWndBase::SetTextOffset(int x, int y)
{
    m_StringOnControlOffsetX = x;
    m_StringOnControlOffsetY = y;
}

void RDWndBase::SetTextArrangeType(int xOffset, int yOffset, int distance, int type)
{
    SetTextOffset(xOffset, yOffset);
    m_StringArrangeDistance = distance;
    m_StringArrangeType = type;
}

void RDWndBase::SetFontIDM(std::string font)
{
    m_CurFontType = std::move(font);
    AddFlagsM(flg_wndBase_useSelfFont);
}

const FontInfo* RDWndBase::GetFontM() const
{
    return FontOrUsual(m_CurFontType);
}

FontInfo RDWndBase::ScopeFontM() const
{
    FontInfo font;
    if (const FontInfo* configured = GetFontM())
        font = *configured;
    if (m_FontSize > 0 && font.FontWidth > 0 && m_FontSize != font.FontWidth)
        font.SetFontSize(m_FontSize);
    return font;
}

int RDWndBase::GetTextHeight() const
{
    return FontCfgDataPool::GetBaseTextHeight(GetFontM());
}

// ---- What its owner keeps with it

void RDWndBase::SetUserData(int64_t value, int index)
{
    if (index >= 0 && index < USERDATA_MAX)
        Own().userData[size_t(index)] = value;
}

int64_t RDWndBase::GetUserData(int index) const
{
    return m_rare && index >= 0 && index < USERDATA_MAX ? m_rare->userData[size_t(index)] : 0;
}

void RDWndBase::AddWndProperty(std::string_view key, std::string value)
{
    Own().properties[std::string(key)] = std::move(value);
}

void RDWndBase::DelWndProperty(std::string_view key)
{
    if (m_rare)
        if (const auto found = m_rare->properties.find(key); found != m_rare->properties.end())
            m_rare->properties.erase(found);
}

const std::string& RDWndBase::GetWndProperty(std::string_view key) const
{
    static const std::string none;
    if (!m_rare)
        return none;
    const auto found = m_rare->properties.find(key);
    return found == m_rare->properties.end() ? none : found->second;
}
