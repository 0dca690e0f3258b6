// The two passes through the tree of windows, the effect of opening and closing, and what animations change.
//
// Some thousand windows are visited in every frame, and nearly all of them have no news: each step that a mark can rule
// out is behind that mark.
#include "game/base/timer_manager.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_tuning.h"
#include "game/gui/wnd_base.h"
#include "game/gui/wnd_rare.h"
#include "game/gui/wnd_rest.h"
#include "game/util/layer_util.h"

#include "engine/core/game_object.h"

#include <algorithm>
#include <utility>

namespace {

// The memory of the next window is on its way while this one is at work. Always inline: g++ drops the calls of a
// function that does nothing else.
[[gnu::always_inline]] inline void FetchAfter(const std::vector<RDWndBase*>& windows, size_t i)
{
    if (i + 1 < windows.size())
        __builtin_prefetch(static_cast<const void*>(windows[i + 1]));
}

} // namespace

// ---- What is due

void RDWndBase::UpDatedataM()
{
    if (m_EndClose && FinishClosing())
        return;
    if (m_hasNewChildren)
        MoveTempChildLstToChildLst();

    for (size_t i = 0; i < m_ChildItemList.size();) {
        FetchAfter(m_ChildItemList, i);
        RDWndBase* child = m_ChildItemList[i];
        if (child->m_isLive && child->m_bBrinTop) {
            child->m_bBrinTop = false;
            MoveInList(*child, true);
            child->ComeUp();
            if (GuiTuning::SupportWindowMove)
                AppendChildLocalZOrder(*child);
            return; // the rest comes in the next update
        }
        const bool rests = (child->m_Flags & flg_wndBase_rests) && child->m_ChildItemList.empty() &&
                           !(child->m_EndClose | child->m_hasTicks | child->m_hasNewChildren);
        if (child->m_isLive && !rests)
            child->UpDatedataM();
        if (i < m_ChildItemList.size() && m_ChildItemList[i] == child)
            ++i;
    }

    if (!m_hasTicks || m_isDeleted)
        return;
    HandleTimer();
    MoveTempChildLstToChildLst();
    UpdataTick();
    m_hasTicks = !m_rare->timers.empty() || m_rare->click;
}

// A hidden window's effect doesn't play, so it isn't waited for without end.
bool RDWndBase::FinishClosing()
{
    constexpr uint32_t kLongestClosing = 3000;
    if (!m_MagicEnd && TimerManager::Instance().g_curTime - m_rare->endCloseStartTick <= kLongestClosing)
        return false;
    m_EndClose = m_MagicEnd = false;
    SetMagicUI(0);
    CloseM();
    return true;
}

// ---- What is seen

void RDWndBase::RenderM()
{
    if (!m_isLive)
        return;
    if (!m_Visible || IsCulled())
        return Deactivate();
    if (FlagsMask(flg_wndBase_rests) && TimerManager::Instance().m_FrameCount % 3 != 0 && m_isShown &&
        m_ChildItemList.empty() &&
        !(m_hasNewChildren | m_hasLooks | m_ActionRuns | m_UpdatePosition | m_UpdateWndOffset | m_UpdatePivot |
          m_ViewParentUpdate | m_CheckOrder | m_CheckChildOrder | m_hasLayerRequests))
        return;
    const bool isNew = !m_isShown && !transform;
    if (isNew)
        CreateObj();
    else if (!m_isShown)
        transform->Owner().SetActive(m_isShown = true);
    if (m_ViewParentUpdate)
        PutWhereItIsDrawn();
    if (m_hasNewChildren)
        MoveTempChildLstToChildLst();

    const bool drawsChildren = DrawM();
    if (isNew)
        LowDrawM(); // it is whole from its first frame on
    if (drawsChildren)
        for (size_t i = 0; i < m_ChildItemList.size(); ++i) {
            FetchAfter(m_ChildItemList, i);
            m_ChildItemList[i]->RenderM();
        }
    if (!m_isShown)
        return; // closed or deleted meanwhile

    if (FlagsMask(flg_wndBase_useBkBuffer))
        UpdataBackBuff();
    DrawPostM();
    if (m_hasNewChildren)
        MoveTempChildLstToChildLst();
    if (m_hasLayerRequests)
        UpdateChildLayer();
}

bool RDWndBase::DrawM()
{
    HighDrawM();
    if (!m_isLive)
        return false; // a handler closed it
    // Windows in motion are drawn in full each time.
    if (m_ActionRuns || IsMagicPlaying() || TimerManager::Instance().m_FrameCount % 3 == 0)
        LowDrawM();
    return true;
}

void RDWndBase::HighDrawM()
{
    const bool hasNews = m_hasLooks || m_UpdatePosition || m_UpdateWndOffset || m_UpdatePivot;
    if (!hasNews || !transform)
        return;
    if (m_hasLooks) {
        StepMagic();
        DrawLooks();
    }
    if (IsMagicPlaying()) {
        // It grows around its middle.
        SetPivot(0.5f, 0.5f);
        const RDPoint place = OwnPlace();
        transform->SetPosition({float(place.x) + float(m_UISize.cx) / 2, -float(place.y) - float(m_UISize.cy) / 2});
        m_UpdatePosition = true;
    } else if (!m_EndClose) {
        SetPivot(0, 1);
        if (m_UpdatePosition || m_UpdateWndOffset)
            DrawPos();
    }
    if (m_UpdatePivot)
        DrawPivot();
}

void RDWndBase::LowDrawM()
{
    if (m_UpdateSize && transform)
        DrawSize();
    if (m_RotationUpdate && transform)
        DrawRotation();
}

void RDWndBase::DrawPos()
{
    if (m_UpdatePosition && !m_Ignore2dxPos) {
        m_UpdatePosition = false;
        const RDPoint place = OwnPlace();
        transform->SetPosition({place.x, -place.y});
    }
    if (!std::exchange(m_UpdateWndOffset, false))
        return;
    const RDPoint shift = ContentShift();
    for (engine::ui::Box* moved : {ChildTransform, ComponentTransform})
        if (moved)
            moved->SetPosition({shift.x, -shift.y});
}

void RDWndBase::DrawPivot()
{
    m_UpdatePivot = false;
    transform->SetPivot(m_Pivot);
}

void RDWndBase::DrawSize()
{
    m_UpdateSize = false;
    transform->SetSize({m_UISize.cx, m_UISize.cy});
}

void RDWndBase::DrawRotation()
{
    m_RotationUpdate = false;
    transform->SetAngle(m_Angle);
}

void RDWndBase::DrawPostM()
{
    if (m_CheckOrder || m_CheckChildOrder)
        CheckOrder();
}

// ---- The engine's objects

void RDWndBase::CreateObj()
{
    transform = &engine::ui::Create(m_ID, m_ParentItem ? m_ParentItem->ChildTransform : nullptr);
    if (m_GoLayer == -1)
        m_GoLayer = int(eLayer::UI);
    transform->Owner().layer = m_GoLayer;
    if (m_ParentItem)
        ComponentTransform = CreateChildObject("Component", transform);
    ChildTransform = CreateChildObject("Child", transform);
    m_isShown = true;
    OnCreate();
    if (RDWndBase* ordered = OrderedIn())
        ordered->m_CheckChildOrder = true;
}

engine::ui::Box* RDWndBase::CreateChildObject(std::string_view name, engine::ui::Box* parent)
{
    engine::ui::Box& box = engine::ui::Create(name, parent);
    if (!parent)
        box.Owner().layer = int(eLayer::UI);
    return &box;
}

void RDWndBase::SetGoLayer(int layer)
{
    if (transform)
        transform->Owner().layer = layer;
    else
        m_GoLayer = layer;
}

void RDWndBase::CreateRectMask()
{
    if (!RectMaskComponent)
        RectMaskComponent = transform->Owner().Add<engine::ui::BoxMask>();
}

void RDWndBase::UpdataBackBuff()
{
    if (!RectMaskComponent)
        CreateRectMask();
    const RDSize size =
        m_ViewPortSizeX != 0 && m_ViewPortSizeY != 0 ? RDSize{m_ViewPortSizeX, m_ViewPortSizeY} : m_UISize;
    const bool cuts = size.cx >= 1 && size.cy >= 1;
    if (RectMaskComponent && RectMaskComponent->IsEnabled() != cuts)
        RectMaskComponent->SetEnabled(cuts);
}

// Edges that only touch don't count. Nothing above the parent is looked at.
bool RDWndBase::Cull()
{
    const RDPoint own = GetPosInScreenM(), mask = m_ParentItem->GetMaskPosInScreenM();
    const RDSize size = GetMaskSize(), maskSize = m_ParentItem->GetMaskSize();
    return mask.x >= own.x + size.cx || own.x >= mask.x + maskSize.cx || //
           mask.y >= own.y + size.cy || own.y >= mask.y + maskSize.cy;
}

// ---- The effect of opening and closing

void RDWndBase::SetMagicUI(int type)
{
    m_MagicUIType = type;
    if (type != 0)
        Own();
    m_hasLooks = true;
}

void RDWndBase::SetMagicUIWithParam(int initScale, int finalScale, int scaleInterval, int initOpacity, int finalOpacity,
                                    int opacityInterval)
{
    constexpr float kWhole = 10000, kPassMs = 17;
    // Without a duration one step reaches the end.
    const auto step = [](float from, float to, int interval) {
        return interval > 0 ? (to - from) / (float(interval) / kPassMs) : to - from;
    };
    Rare& own = Own();
    own.scale = own.initScale = float(initScale) / kWhole;
    own.finalScale = float(finalScale) / kWhole;
    own.scaleStep = step(own.initScale, own.finalScale, scaleInterval);
    own.opacity = own.initOpacity = float(initOpacity) / kWhole;
    own.finalOpacity = float(finalOpacity) / kWhole;
    own.opacityStep = step(own.initOpacity, own.finalOpacity, opacityInterval);
}

void RDWndBase::StepMagic()
{
    if (m_MagicUIType == 0)
        return;
    // Answers whether the value has arrived.
    const auto move = [](float& value, float step, float end, bool isRising) {
        value += isRising ? step : -step;
        // Something that doesn't move, or moves away, would never arrive.
        const bool hasPassed = step <= 0 || (isRising ? value > end : value < end);
        if (hasPassed)
            value = end;
        return hasPassed;
    };
    Rare& own = *m_rare;
    const bool isRising = own.isOpening;
    const bool isFull = move(own.scale, own.scaleStep, isRising ? own.finalScale : own.initScale, isRising);
    const bool isSeen = move(own.opacity, own.opacityStep, isRising ? own.finalOpacity : own.initOpacity, isRising);
    m_MagicEnd = isFull && isSeen;
}

// Scale and opacity come from the effect, from an animation, and from windows being moved.
void RDWndBase::DrawLooks()
{
    const bool hasMagic = m_MagicUIType != 0;
    const ActionAttr& attr = Attr();

    float opacity = hasMagic ? m_rare->opacity : 1;
    if (m_CascadeOpacity && !IsMagicPlaying() && !m_EndClose)
        opacity = m_MoveWindowOpacity * (m_ActionActive ? float(attr._opacity) / 255 : 1);
    glm::vec2 scale(hasMagic ? m_rare->scale : 1);
    if (m_ActionActive && !IsMagicPlaying())
        scale = {attr._scaleX, attr._scaleY};

    if (scale != glm::vec2(m_UpdateScaleX, m_UpdateScaleY)) {
        m_UpdateScaleX = scale.x;
        m_UpdateScaleY = scale.y;
        transform->SetScale(scale);
    }
    if (opacity != m_UpdateOpacity) {
        m_UpdateOpacity = opacity;
        if (m_ParentItem)
            transform->SetAlpha(opacity);
    }
    m_hasLooks = hasMagic || m_ActionActive || m_CascadeOpacity;
}

void RDWndBase::DoDialogOpen()
{
    GuiCalls::Play2D("Sound/UI/mianbantanchu");
}

void RDWndBase::DoDialogClose()
{
    GuiCalls::Play2D("Sound/UI/guanbi");
}

// ---- Animations

const ActionAttr& RDWndBase::Attr() const
{
    static const ActionAttr none;
    return m_rare ? m_rare->attr : none;
}

std::shared_ptr<Action> RDWndBase::runAction(std::shared_ptr<Action> action)
{
    if (action && m_ActionMgr)
        m_ActionMgr->addAction(action, *this);
    return action;
}

void RDWndBase::stopAllActions()
{
    if (m_ActionMgr)
        m_ActionMgr->removeAllActionsFromTarget(*this);
}

void RDWndBase::setActionActive(bool on)
{
    m_ActionActive = on;
    m_hasLooks = true;
}

void RDWndBase::SetCascadeOpacity(bool on)
{
    m_CascadeOpacity = on;
    m_hasLooks = true;
}

void RDWndBase::setScaleX(float scale)
{
    Own().attr._scaleX = scale;
}

void RDWndBase::setScaleY(float scale)
{
    Own().attr._scaleY = scale;
}

void RDWndBase::setOpacity(uint8_t opacity)
{
    Own().attr._opacity = opacity;
    SetCascadeOpacity(true);
}

void RDWndBase::setRotation(float degrees)
{
    Own().attr._rotationZ = degrees;
    SetRotation(degrees);
}
