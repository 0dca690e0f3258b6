// The passes through the tree of windows.
#include "game/base/timer_manager.h"
#include "game/gui/wnd_base.h"

#include "engine/core/game_object.h"
#include "game/util/layer_util.h"

#include <algorithm>

void RDWndBase::UpDatedataM()
{
    constexpr uint32_t LongestClosing = 3000;
    if (m_EndClose && (m_magic <= 0 || TimerManager::Instance().g_curTime - m_EndCloseStartTick > LongestClosing)) {
        m_EndClose = false;
        m_MagicUIType = 0;
        CloseM();
        return;
    }
    MoveTempChildLstToChildLst();
    for (size_t i = 0; i < m_ChildItemList.size();) {
        RDWndBase* child = m_ChildItemList[i];
        if (!child->m_isLive) {
            child->SafeDelete(); // leaves the list
            continue;
        }
        if (std::exchange(child->m_bBrinTop, false) && child != m_ChildItemList.back()) {
            std::rotate(m_ChildItemList.begin() + ptrdiff_t(i), m_ChildItemList.begin() + ptrdiff_t(i) + 1,
                        m_ChildItemList.end());
            m_isOrderStale = true;
            return;
        }
        child->UpDatedataM();
        ++i;
    }
    MoveTempChildLstToChildLst();
}

void RDWndBase::RenderM()
{
    if (!m_isLive)
        return;
    const bool isShown = m_Visible && !Cull();
    if (!isShown && !transform)
        return;
    if (!transform)
        CreateObj();
    if (isShown != m_isShown) {
        m_isShown = isShown;
        transform->Owner().SetActive(isShown);
    }
    if (!isShown)
        return;
    MoveTempChildLstToChildLst();
    if (DrawM())
        for (size_t i = 0; i < m_ChildItemList.size(); ++i)
            m_ChildItemList[i]->RenderM();
    if (FlagsMask(flg_wndBase_useBkBuffer) && !RectMaskComponent)
        CreateRectMask();
    if (m_isOrderStale)
        OrderChildren();
}

bool RDWndBase::Cull()
{
    if (!m_ParentItem || !m_ParentItem->RectMaskComponent)
        return false;
    const RDPoint own = GetPosInScreenM(), mask = m_ParentItem->GetMaskPosInScreenM();
    const RDSize size = GetMaskSize(), maskSize = m_ParentItem->GetMaskSize();
    return own.x + size.cx <= mask.x || own.x >= mask.x + maskSize.cx || own.y + size.cy <= mask.y ||
           own.y >= mask.y + maskSize.cy;
}

void RDWndBase::OrderChildren()
{
    m_isOrderStale = false;
    size_t place = 0;
    for (RDWndBase* child : m_ChildItemList)
        if (child->transform)
            child->transform->Owner().SetSiblingIndex(place++);
}

void RDWndBase::CreateObj()
{
    engine::ui::Box* parent = m_ParentItem ? m_ParentItem->ChildTransform : nullptr;
    transform = &engine::ui::Create(m_ID, parent);
    if (!parent)
        transform->Owner().layer = int(eLayer::UI);
    if (m_ParentItem)
        ComponentTransform = &engine::ui::Create("Component", transform);
    ChildTransform = &engine::ui::Create("Child", transform);
    m_UpdatePosition = m_UpdateSize = true;
    OnCreate();
    if (m_ParentItem)
        m_ParentItem->m_isOrderStale = true;
}

bool RDWndBase::DrawM()
{
    HighDrawM();
    LowDrawM();
    return true;
}

// Opens within ten passes.
void RDWndBase::StepMagic()
{
    constexpr float Step = 0.1f;
    m_magic = std::clamp(m_magic + (m_EndClose ? -Step : Step), 0.f, 1.f);
    transform->SetAlpha(m_magic);
    transform->SetPivot({0.5f, 0.5f});
    transform->SetScale(glm::vec2(0.1f + 0.9f * m_magic));
    transform->SetPosition(
        {float(m_Position.x) + float(m_UISize.cx) / 2, -float(m_Position.y) - float(m_UISize.cy) / 2});
    if (m_magic == 1 && !m_EndClose) {
        transform->SetPivot({0, 1});
        m_UpdatePosition = true;
    }
}

void RDWndBase::HighDrawM()
{
    if (m_MagicUIType != 0 && (m_EndClose || m_magic < 1))
        StepMagic();
    if (m_UpdatePosition && (m_MagicUIType == 0 || m_magic == 1))
        DrawPos();
}

void RDWndBase::DrawPos()
{
    if (std::exchange(m_UpdatePosition, false))
        transform->SetPosition({m_Position.x, -m_Position.y});
}

void RDWndBase::LowDrawM()
{
    if (std::exchange(m_UpdateSize, false))
        transform->SetSize({m_UISize.cx, m_UISize.cy});
}

void RDWndBase::CreateRectMask()
{
    RectMaskComponent = transform->Owner().Add<engine::ui::BoxMask>();
}
