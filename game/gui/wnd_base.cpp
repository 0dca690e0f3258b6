#include "game/gui/wnd_base.h"

#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/gui/app_delegate.h"
#include "game/gui/ui_manager.h"

#include <algorithm>

namespace {

UIManager& Windows()
{
    return UIManager::The();
}

} // namespace

WndRef::WndRef(const RDWndBase* window) : m_handle(window ? window->GetGUIID() : 0) {}

RDWndBase* WndRef::Get() const
{
    return m_handle > 0 ? Windows().GetWndHandle(m_handle) : nullptr;
}

// ---- The tree

RDWndBase::RDWndBase(std::string ID, RDWndBase* parent, uint32_t flags)
    : m_ParentItem(parent), m_ID(std::move(ID)), m_Flags(flags)
{
    m_ItemGUID = Windows().Register(*this);
    if (!parent)
        return;
    if (RDWndBase* before = parent->FindChildM(m_ID)) {
        Windows().Forget(*before);
        before->SetIDM(m_ID + "_" + std::to_string(m_ItemGUID));
        before->SetMagicUI(0);
        before->CloseM();
    }
    parent->m_AddChildLstTemp.push_back(this);
    parent->m_ChildDict[m_ID] = this;
}

RDWndBase::~RDWndBase() = default;

RDWndBase* RDWndBase::FindChildM(std::string_view ID) const
{
    const auto found = m_ChildDict.find(ID);
    return found == m_ChildDict.end() ? nullptr : found->second;
}

void RDWndBase::SetIDM(std::string ID)
{
    if (m_ParentItem && ID != m_ID) {
        std::map<std::string, RDWndBase*, std::less<>>& names = m_ParentItem->m_ChildDict;
        if (const auto own = names.find(m_ID); own != names.end() && own->second == this)
            names.erase(own);
        if (RDWndBase* holder = m_ParentItem->FindChildM(ID)) {
            if (holder->IsLiveM())
                CDebug::LogError("子控件ID冲突，请修改脚本！父控件：{0}，子控件：{1}", m_ParentItem->GetIDM(), ID);
            else
                holder->SetIDM(ID + "_" + std::to_string(holder->GetGUIID()));
        }
        names[ID] = this;
    }
    m_ID = std::move(ID);
}

bool RDWndBase::IsHaveFatherM(const RDWndBase& window) const
{
    for (const RDWndBase* above = m_ParentItem; above; above = above->m_ParentItem)
        if (above == &window)
            return true;
    return false;
}

void RDWndBase::BringBottomM()
{
    if (!m_ParentItem)
        return;
    m_ParentItem->MoveTempChildLstToChildLst();
    std::vector<RDWndBase*>& siblings = m_ParentItem->m_ChildItemList;
    if (const auto own = std::ranges::find(siblings, this); own != siblings.end())
        std::rotate(siblings.begin(), own, own + 1);
    m_ParentItem->m_isOrderStale = true;
}

void RDWndBase::MoveTempChildLstToChildLst()
{
    if (m_AddChildLstTemp.empty())
        return;
    for (RDWndBase* child : std::exchange(m_AddChildLstTemp, {}))
        if (child->IsLiveM())
            m_ChildItemList.push_back(child);
        else
            child->SafeDelete();
    m_isOrderStale = true;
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
        m_EndClose = true;
        m_EndCloseStartTick = TimerManager::Instance().g_curTime;
        return;
    }
    m_isLive = false;
    if (transform)
        transform->Owner().SetActive(false);
    RaiseEventM(wnd_close);
    m_EventLst.clear();
}

void RDWndBase::CloseAllChildM()
{
    ForEachChild([](RDWndBase& child) { child.CloseM(); });
}

void RDWndBase::Relive()
{
    m_EndClose = false;
}

void RDWndBase::SafeDelete()
{
    if (m_ItemGUID == -1)
        return;
    OnDestroy();
    Windows().UnRegister(*this);
    m_ItemGUID = -1;
}

void RDWndBase::OnDestroy()
{
    m_isLive = false;
    Windows().Forget(*this);
    RaiseEventM(wnd_destroy);
    while (!m_AddChildLstTemp.empty() || !m_ChildItemList.empty()) {
        std::vector<RDWndBase*>& list = m_ChildItemList.empty() ? m_AddChildLstTemp : m_ChildItemList;
        RDWndBase* child = list.back();
        list.pop_back();
        child->SafeDelete();
    }
    if (m_ParentItem) {
        std::erase(m_ParentItem->m_ChildItemList, this);
        std::erase(m_ParentItem->m_AddChildLstTemp, this);
        if (m_ParentItem->FindChildM(m_ID) == this)
            m_ParentItem->m_ChildDict.erase(m_ID);
    }
    m_ParentItem = nullptr;
    if (transform)
        transform->Owner().DestroyNow();
    transform = ComponentTransform = ChildTransform = nullptr;
    RectMaskComponent = nullptr;
}

// ---- Switches

void RDWndBase::SetVisibleM(bool on)
{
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
    if (on == m_bActive)
        return;
    m_bActive = on;
    Windows().SetActiveWndM(on ? this : nullptr);
    for (RDWndBase* above = this; on && above; above = above->m_ParentItem)
        if (above == this || above->FlagsMask(flg_wndBase_autoTop))
            above->BringTopM();
    OnActiveM(on);
    RaiseEventM(wnd_active, {this, on, {}});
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
    if (m_UISize == RDSize{width, height})
        return;
    m_UISize = {width, height};
    m_UpdateSize = true;
}

void RDWndBase::CalcSize(int right, int bottom)
{
    SetSizeM(std::max(m_UISize.cx, right), std::max(m_UISize.cy, bottom));
}

RDPoint RDWndBase::GetPosInScreenM(int x, int y) const
{
    RDPoint point = RDPoint{x, y} + m_Position;
    return m_ParentItem ? point + m_ParentItem->GetPosInScreenM() + m_ParentItem->GetWndOffset() : point;
}

RDSize RDWndBase::GetMaskSize()
{
    return m_ViewPortSizeX != 0 && m_ViewPortSizeY != 0 ? RDSize{m_ViewPortSizeX, m_ViewPortSizeY} : m_UISize;
}

bool RDWndBase::PtInWindowM(int x, int y)
{
    if (m_ViewPortSizeX != 0 && m_ViewPortSizeY != 0)
        return GetMaskSize().PointInSize(x + m_WndOffsetX, y + m_WndOffsetY);
    return m_UISize.PointInSize(x - int(AppDelegate::GetVisibleOrigin().x), y);
}

// ---- Looks

void RDWndBase::SetFontIDM(std::string font)
{
    m_CurFontType = std::move(font);
    AddFlagsM(flg_wndBase_useSelfFont);
}

const std::string& RDWndBase::GetWndProperty(std::string_view key) const
{
    static const std::string none;
    const auto found = m_PropertyLst.find(key);
    return found == m_PropertyLst.end() ? none : found->second;
}

// ---- Events

void RDWndBase::RaiseEventM(int id, EventDataD data)
{
    if (id >= mouse_lbDown && id <= mouse_rbDbClick && !m_Enable)
        return;
    if (const auto found = m_EventLst.find(id); found != m_EventLst.end() && found->second) {
        const EventHandler handler = found->second; // may be replaced while it runs
        Guarded(m_ID + ": ", [&] { handler(data); });
    }
}
