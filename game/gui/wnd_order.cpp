// Which window lies above which.
//
// An order value is the local order, which callers choose, times 10000, plus a number that counts who joined when. The
// engine's objects are sorted by it after each render pass in which it changed.
#include "game/gui/gui_tuning.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/wnd_base.h"
#include "game/gui/wnd_rare.h"

#include "engine/core/game_object.h"

#include <algorithm>

namespace {

constexpr int64_t kLocalStep = 10000;

int64_t Reordered(int64_t value, bool isKnown, int order, bool custom)
{
    const int64_t local = isKnown ? RDWndBase::GetLocalZOrderByZOrder(value) : 0;
    const int64_t joined = isKnown ? RDWndBase::GetLittleOrderByZOrder(value) : 0;
    return custom ? order * kLocalStep + joined : local * kLocalStep + order;
}

} // namespace

int RDWndBase::GetLittleOrderByZOrder(int64_t order)
{
    return int((order % kLocalStep + kLocalStep) % kLocalStep);
}

int64_t RDWndBase::GetLocalZOrderByZOrder(int64_t order)
{
    return (order - GetLittleOrderByZOrder(order)) / kLocalStep;
}

// ---- Windows

void RDWndBase::SetLocalZOrder(RDWndBase& child, int order, bool custom)
{
    child.m_ZOrder = Reordered(child.m_ZOrder, std::exchange(child.m_hasZOrder, true), order, custom);
    m_CheckChildOrder = true;
}

void RDWndBase::RemoveLocalZOrder(RDWndBase& child)
{
    child.m_ZOrder = 0;
    child.m_hasZOrder = false;
    m_CheckChildOrder = true;
}

RDWndBase* RDWndBase::OrderedIn() const
{
    RDWndBase* viewParent = m_ViewParent.Get();
    return viewParent ? viewParent : m_ParentItem;
}

void RDWndBase::DelSelfLocalZOrder()
{
    if (RDWndBase* place = OrderedIn())
        place->RemoveLocalZOrder(*this);
}

void RDWndBase::AscOrder()
{
    if (RDWndBase* place = OrderedIn())
        place->SetLocalZOrder(*this, int(place->GetLocalZOrder(*this) + 1));
}

void RDWndBase::DescOrder()
{
    if (RDWndBase* place = OrderedIn())
        place->SetLocalZOrder(*this, int(place->GetLocalZOrder(*this) - 1));
}

// One that is drawn elsewhere takes no place here.
void RDWndBase::AppendChildLocalZOrder(RDWndBase& child)
{
    if (child.OrderedIn() != this)
        return;
    if (m_LitterOrderHandle >= kLocalStep)
        RegulateChildListOrder();
    SetLocalZOrder(child, m_LitterOrderHandle++, false);
}

std::vector<RDWndBase*> RDWndBase::ShownChildren() const
{
    std::vector<RDWndBase*> shown;
    shown.reserve(m_ChildItemList.size());
    const auto add = [&](RDWndBase* child) {
        if (child && child->m_hasZOrder && child->OrderedIn() == this)
            shown.push_back(child);
    };
    for (RDWndBase* child : m_ChildItemList)
        add(child);
    if (m_rare)
        for (const WndRef& guest : m_rare->guests)
            add(guest.Get());
    return shown;
}

void RDWndBase::RegulateChildListOrder()
{
    std::vector<RDWndBase*> shown = ShownChildren();
    std::ranges::stable_sort(shown, {}, [](RDWndBase* child) { return GetLittleOrderByZOrder(child->m_ZOrder); });
    m_LitterOrderHandle = 0;
    for (RDWndBase* child : shown)
        SetLocalZOrder(*child, m_LitterOrderHandle++, false);
}

void RDWndBase::CheckOrder()
{
    if (std::exchange(m_CheckOrder, false) && m_rare) {
        auto& parts = m_rare->parts;
        std::erase_if(parts, [](const auto& part) { return !part.first; });
        std::ranges::stable_sort(parts, {}, [](const auto& part) { return part.second; });
        for (size_t i = 0; i < parts.size(); ++i)
            if (engine::GameObject& object = parts[i].first->Owner(); object.SiblingIndex() != i)
                object.SetSiblingIndex(i);
    }
    if (!std::exchange(m_CheckChildOrder, false))
        return;
    std::vector<RDWndBase*> shown = ShownChildren();
    std::erase_if(shown, [](RDWndBase* child) { return !child->m_isLive || !child->transform; });
    if (shown.size() < 2)
        return;
    std::ranges::stable_sort(shown, {}, [](RDWndBase* child) { return child->m_ZOrder; });
    for (size_t i = 0; i < shown.size(); ++i)
        shown[i]->transform->Owner().SetSiblingIndex(i);
}

// ---- The list of children: who is offered presses first

void RDWndBase::MoveInList(RDWndBase& child, bool toTop)
{
    const auto own = std::ranges::find(m_ChildItemList, &child);
    if (own == m_ChildItemList.end())
        return;
    if (toTop)
        std::rotate(own, own + 1, m_ChildItemList.end());
    else
        std::rotate(m_ChildItemList.begin(), own, own + 1);
}

void RDWndBase::ComeUp()
{
    static uint32_t s_count = 0;
    m_cameUp = ++s_count;
}

bool RDWndBase::IsSought() const
{
    if (!m_ParentItem || !m_Visible || !UIManager::The().IsPlayerHeard())
        return false;
    const std::vector<RDWndBase*>& windows = m_ParentItem->m_ChildItemList;
    const auto own = std::ranges::find(windows, this);
    return own != windows.end() && std::any_of(own + 1, windows.end(), [this](const RDWndBase* above) {
               const RDPoint from = above->m_Position - m_Position;
               return above->m_EscClose && above->m_Visible && above->m_isLive && from.x < m_UISize.cx &&
                      from.y < m_UISize.cy && from.x + above->m_UISize.cx > 0 && from.y + above->m_UISize.cy > 0;
           });
}

void RDWndBase::CloseOrBringUp()
{
    IsSought() ? BringTopM() : CloseM();
}

void RDWndBase::BringBottomM()
{
    if (!m_ParentItem)
        return;
    m_ParentItem->MoveTempChildLstToChildLst();
    m_ParentItem->MoveInList(*this, false);
}

void RDWndBase::BringChildTop(std::string_view ID)
{
    Own().childrenToTop.emplace_back(ID);
    m_hasLayerRequests = true;
}

void RDWndBase::BringChildBottom(std::string_view ID)
{
    Own().childrenToBottom.emplace_back(ID);
    m_hasLayerRequests = true;
}

void RDWndBase::UpdateChildLayer()
{
    if (m_ChildItemList.empty())
        return;
    m_hasLayerRequests = false;
    int64_t lowest = 0, highest = 0;
    for (const RDWndBase* child : m_ChildItemList) {
        lowest = std::min(lowest, GetLocalZOrder(*child));
        highest = std::max(highest, GetLocalZOrder(*child));
    }
    const auto serve = [this](std::vector<std::string>& IDs, bool toTop, int64_t& order) {
        for (const std::string& ID : IDs)
            if (RDWndBase* child = FindChildM(ID)) {
                MoveInList(*child, toTop);
                SetLocalZOrder(*child, int(order += toTop ? 1 : -1));
            }
        IDs.clear();
    };
    serve(m_rare->childrenToTop, true, highest);
    serve(m_rare->childrenToBottom, false, lowest);
}

bool RDWndBase::ChangeChildWnd(RDWndBase& one, RDWndBase& other)
{
    MoveTempChildLstToChildLst();
    if (&one == &other)
        return true;
    const auto first = std::ranges::find(m_ChildItemList, &one), second = std::ranges::find(m_ChildItemList, &other);
    if (first == m_ChildItemList.end() || second == m_ChildItemList.end())
        return false;
    if (one.m_hasZOrder && other.m_hasZOrder) {
        std::swap(one.m_ZOrder, other.m_ZOrder);
        m_CheckChildOrder = true;
    }
    std::iter_swap(first, second);
    return true;
}

// ---- Drawn in another window than the parent

void RDWndBase::SetViewParent(RDWndBase* viewParent, int order)
{
    if (viewParent && viewParent->m_isDeleted)
        return;
    DelSelfLocalZOrder();
    if (!viewParent)
        return; // it stays where it is
    LeaveViewParent();
    m_ViewParent = viewParent;
    viewParent->Own().guests.emplace_back(this); // its parent's too: it may move to another one
    viewParent->AppendChildLocalZOrder(*this);
    viewParent->SetLocalZOrder(*this, order);
    m_ViewParentUpdate = true;
    if (transform)
        PutWhereItIsDrawn(); // at once, since the window where it was may be on its way out
}

void RDWndBase::LeaveViewParent()
{
    if (RDWndBase* place = std::exchange(m_ViewParent, {}).Get(); place && place->m_rare)
        std::erase(place->m_rare->guests, WndRef(this));
}

// Until that window is shown itself, it is drawn in its parent. Where that isn't shown either, it waits in the dark.
void RDWndBase::PutWhereItIsDrawn()
{
    const auto shows = [](const RDWndBase* place) { return place && place->ChildTransform && !place->m_isDeleted; };
    const RDWndBase* place = OrderedIn();
    m_ViewParentUpdate = !shows(place);
    if (!shows(place))
        place = m_ParentItem;
    if (!shows(place))
        return PutAside();
    engine::GameObject& parent = place->ChildTransform->Owner();
    if (transform->Owner().Parent() == &parent)
        return;
    transform->Owner().SetParent(&parent);
    if (transform->Owner().Parent() != &parent)
        PutAside(); // that place lies inside this very window
}

void RDWndBase::PutAside()
{
    if (RDCanvas* desktop = UIManager::The().GetDeskTopM(); transform && desktop)
        transform->Owner().SetParent(&desktop->ReleaseTransform().Owner());
}

// Their objects would go down with this window's.
void RDWndBase::SendGuestsHome()
{
    if (!m_rare)
        return;
    for (const WndRef& ref : std::exchange(m_rare->guests, {})) {
        RDWndBase* guest = ref.Get();
        if (!guest || guest->m_isDeleted || guest->OrderedIn() != this)
            continue;
        guest->m_ViewParent = {};
        if (RDWndBase* home = guest->m_ParentItem)
            home->AppendChildLocalZOrder(*guest);
        if (guest->transform)
            guest->PutWhereItIsDrawn();
    }
}

// ---- The window's own pictures

void RDWndBase::SetLocalZOrder(engine::ui::Box* part, int order, bool custom)
{
    if (!part)
        return;
    auto& parts = Own().parts;
    auto found = std::ranges::find_if(parts, [part](const auto& one) { return one.first == part; });
    const bool isKnown = found != parts.end();
    if (!isKnown)
        found = parts.emplace(parts.end(), part, 0);
    found->second = Reordered(found->second, isKnown, order, custom);
    m_CheckOrder = true;
}

int64_t RDWndBase::GetLocalZOrder(const engine::ui::Box* part) const
{
    if (m_rare)
        for (const auto& [box, order] : m_rare->parts)
            if (box == part)
                return order;
    return 0;
}

void RDWndBase::RemoveLocalZOrder(const engine::ui::Box* part)
{
    if (m_rare && std::erase_if(m_rare->parts, [part](const auto& one) { return one.first == part; }) > 0)
        m_CheckOrder = true;
}
