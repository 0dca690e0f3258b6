#include "game/gui/controls/wnd_dialog.h"

#include "game/base/timer_manager.h"
#include "game/gui/control_factory.h"
#include "game/gui/controls/rd_scroll_wnd.h"
#include "game/gui/ui_manager.h"

#include "engine/ui/mask.h"

#include <glm/geometric.hpp>

#include <cmath>

namespace {

RDWndBase* FromForm(const std::string& ID, RDWndBase* parent, const FormValues& values)
{
    if (CTRL_DEFINE::FORMVAL_TRUE(FindFormValue(values, "scroll")))
        return new RDScrollWnd(ID, parent, !CTRL_DEFINE::FORMVAL_FALSE(FindFormValue(values, "is_vert")));
    if (!CTRL_DEFINE::FORMVAL_TRUE(FindFormValue(values, "scrolldlg")))
        return new RDWndBase(ID, parent);
    auto* dialog = new RDWndDialog(ID, parent, 0, 0, 0);
    dialog->SetFlagsM(flg_wndBase_useBkBuffer);
    return dialog;
}

} // namespace

GUI_CONTROL(Wnd){
    .layout = ENUM_UITYPE_WND,
    .fromLayout = [](const UIWndProperty& record, RDWndBase* parent) -> RDWndBase* {
        return new RDWndDialog(record.UIID, parent, record.ImageID, record.PosX, record.PosY);
    },
    .form = CtrlWnd,
    .fromForm = FromForm,
};

RDWndDialog::RDWndDialog(std::string ID, RDWndBase* parent, int64_t image, int x, int y)
    : RDWndImage(std::move(ID), parent, image, x, y), m_RDPoint{x, y}, m_UnTrimmedSize(m_UISize)
{
    UIType = ENUM_UITYPE_WND;
    SetFlagsM(flg_wndBase_autoTop);
    m_CheckTexturZoneType = 0;
}

// ---- Content

void RDWndDialog::Clear()
{
    ClearWithoutResetPos();
    if (IsScrolling())
        SetPosBase(m_RDPoint.x, m_RDPoint.y);
}

void RDWndDialog::ClearWithoutResetPos()
{
    CloseAllChildM();
    m_drag = 0;
    m_glide.isOn = false;
    m_UnTrimmedSize = m_UISize;
}

RDSize RDWndDialog::CalculateUntrimmedSize()
{
    if (contentSize)
        return m_UnTrimmedSize = contentSize();
    m_UnTrimmedSize = {};
    ForEachChild([this](RDWndBase& child) {
        if (!child.IsLiveM() || !child.GetVisibleM())
            return;
        const RDSize size = child.GetContentSize();
        const RDPoint place = child.GetPosM();
        const auto end = [](int64_t from, int length) { // forms may place things anywhere
            return int(std::clamp<int64_t>(from + length, 0, std::numeric_limits<int>::max()));
        };
        m_UnTrimmedSize.cx = std::max(m_UnTrimmedSize.cx, end(place.x, size.cx));
        m_UnTrimmedSize.cy = std::max(m_UnTrimmedSize.cy, end(place.y, size.cy));
    });
    return m_UnTrimmedSize;
}

void RDWndDialog::ScrollToTop()
{
    if (CalculateUntrimmedSize().cy > m_UISize.cy)
        SetPosBase(m_Position.x, m_RDPoint.y);
}

void RDWndDialog::ScrolltoBottom()
{
    if (CalculateUntrimmedSize().cy > m_UISize.cy)
        SetPosBase(m_Position.x, m_RDPoint.y + m_UISize.cy - m_UnTrimmedSize.cy);
}

// ---- Places

void RDWndDialog::SetPosM(int x, int y)
{
    if (!IsScrolling())
        return RDWndImage::SetPosM(x, y);
    // Across the scroll's direction the frame moves and takes the content along; along it only the content moves.
    if (IsHorizontalScroll()) {
        SetPosBase(x, y + m_Position.y - m_RDPoint.y);
        m_RDPoint.y = y;
    } else {
        SetPosBase(x + m_Position.x - m_RDPoint.x, y);
        m_RDPoint.x = x;
    }
}

RDPoint RDWndDialog::GetMaskPosInScreenM()
{
    if (!IsScrolling())
        return RDWndImage::GetMaskPosInScreenM();
    const RDWndBase* parent = GetParentM();
    return parent ? parent->GetPosInScreenM(0, 0) + parent->GetWndOffset() + m_RDPoint : m_RDPoint;
}

bool RDWndDialog::PtInWindowM(int x, int y)
{
    if (!IsScrolling())
        return RDWndImage::PtInWindowM(x, y);
    const RDPoint point = RDPoint{x, y} + m_Position - m_RDPoint;
    return m_UISize.PointInSize(point.x, point.y);
}

void RDWndDialog::CreateRectMask()
{
    if (!RectMaskComponent) {
        m_RDPoint = m_Position;
        m_UpdatePosition = true;
    }
    RDWndImage::CreateRectMask();
}

// The frame, its picture and the children have objects of their own: the last two move.
RDPoint RDWndDialog::ContentShift() const
{
    return IsScrolling() ? m_Position - m_RDPoint : RDWndImage::ContentShift();
}

void RDWndDialog::DrawPos()
{
    m_UpdateWndOffset |= m_UpdatePosition && IsScrolling();
    RDWndImage::DrawPos();
}

// ---- Scrolling

bool RDWndDialog::RaiseMoved(int to)
{
    int event = rdwnddlg_pos_change;
    if (to <= LastPlace())
        event = IsHorizontalScroll() ? rdwnddlg_pos_left : rdwnddlg_pos_bot;
    else if (to >= FirstPlace())
        event = IsHorizontalScroll() ? rdwnddlg_pos_right : rdwnddlg_pos_top;
    RaiseEventM(event, {this, event, {0, 0}});
    return event != rdwnddlg_pos_change;
}

// A step that would reach an end is left out as a whole.
void RDWndDialog::Drag(int step)
{
    CalculateUntrimmedSize();
    m_drag += step;
    if (RaiseMoved(Along(m_Position) + m_drag))
        m_drag = 0;
}

bool RDWndDialog::DragWheelM(uint32_t flags, RDPoint point, int touchID)
{
    if (IsScrolling() && !IsHorizontalScroll())
        Drag(-int32_t(flags)); // it counts upwards
    return RDWndImage::DragWheelM(flags, point, touchID);
}

bool RDWndDialog::MouseWheelM(uint32_t flags, RDPoint, int)
{
    constexpr float kLine = 60, kSeconds = 0.15f;
    if (IsScrolling())
        StartAutoScroll(float(int32_t(flags)) * kLine, float(int32_t(flags)) * kLine, kSeconds, true);
    return false;
}

bool RDWndDialog::MouseMessageM(int msg, uint32_t flags, float x, float y, int touchID)
{
    if (!GetMouseEnableIN())
        return true;
    const RDPoint client = ChangeScreenToClientM(int(x), int(y)) - GetWndOffset();
    if (IsScrolling() && PtInWindowM(client.x, client.y)) {
        const RDPoint point{int(x), int(y)};
        if (msg == LBUTTONDOWN && !UIManager::The().IsTouchHeld(m_finger)) {
            m_finger = touchID;
            HandlePressLogic(point);
        }
        if (msg == MOUSEMOVE && touchID == m_finger)
            HandleMoveLogic(point);
        else if (msg == LBUTTONUP && touchID == m_finger)
            HandleReleaseLogic(point);
    }
    return RDWndImage::MouseMessageM(msg, flags, x, y, touchID);
}

void RDWndDialog::HandlePressLogic(RDPoint point)
{
    m_glide.isOn = false;
    m_sampleCount = 0;
    m_TouchMovePreviousTimestamp = TimerManager::Instance().g_curTime;
    m_OldPos = point;
}

void RDWndDialog::HandleMoveLogic(RDPoint point)
{
    const int step = point.x - m_OldPos.x;
    GatherTouchMove(point);
    if (IsHorizontalScroll())
        Drag(step); // vertical steps come through DragWheelM
}

void RDWndDialog::HandleReleaseLogic(RDPoint point)
{
    GatherTouchMove(point);
    const glm::vec2 velocity = CalculateTouchMoveVelocity();
    if (velocity != glm::vec2(0))
        StartInertiaScroll(velocity);
}

void RDWndDialog::GatherTouchMove(RDPoint point)
{
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (m_sampleCount == m_samples.size()) {
        std::shift_left(m_samples.begin(), m_samples.end(), 1);
        --m_sampleCount;
    }
    m_samples[m_sampleCount++] = {glm::vec2(point.x - m_OldPos.x, point.y - m_OldPos.y),
                                  float(now - m_TouchMovePreviousTimestamp) / 1000};
    m_TouchMovePreviousTimestamp = now;
    m_OldPos = point;
}

// Units a second over the last samples; 0 when the finger rested.
glm::vec2 RDWndDialog::CalculateTouchMoveVelocity() const
{
    constexpr float kRest = 0.15f;
    Sample sum;
    for (size_t i = 0; i < m_sampleCount; ++i) {
        sum.way += m_samples[i].way;
        sum.seconds += m_samples[i].seconds;
    }
    return sum.seconds <= 0 || sum.seconds >= kRest ? glm::vec2(0) : sum.way / sum.seconds;
}

void RDWndDialog::StartInertiaScroll(glm::vec2 velocity)
{
    CalculateUntrimmedSize();
    glm::vec2 way = velocity * 0.7f;
    const float length = std::abs(IsHorizontalScroll() ? way.x : way.y);
    const float room = float(FirstPlace() - LastPlace());
    if (room > 0 && length > room) {
        way *= room / length;
        velocity *= room / length;
    }
    StartAutoScroll(way.x, way.y, std::sqrt(std::sqrt(glm::length(velocity) / 5)), true);
}

void RDWndDialog::StartAutoScroll(float dx, float dy, float seconds, bool eased)
{
    m_glide = {.from = float(Along(m_Position)),
               .way = IsHorizontalScroll() ? dx : dy,
               .seconds = seconds,
               .elapsed = 0,
               .eased = eased,
               .isOn = true};
}

void RDWndDialog::ProcessAutoScrolling(float seconds)
{
    m_glide.elapsed += seconds;
    const float time = m_glide.seconds > 0 ? std::min(1.f, m_glide.elapsed / m_glide.seconds) : 1;
    const float part = m_glide.eased ? std::pow(time - 1, 5.f) + 1 : time;
    CalculateUntrimmedSize();
    if (LastPlace() >= FirstPlace()) {
        m_glide.isOn = false;
        return;
    }
    const int to = int(m_glide.from + m_glide.way * part);
    RDPoint place = m_Position;
    Along(place) = std::clamp(to, LastPlace(), FirstPlace());
    SetPosBase(place.x, place.y);
    m_glide.isOn = time < 1 && to > LastPlace() && to < FirstPlace();
    RaiseMoved(to); // may start another one
}

// ---- Passes

void RDWndDialog::HighDrawM()
{
    const uint32_t now = TimerManager::Instance().g_curTime;
    const uint32_t elapsed = m_TickTime ? now - m_TickTime : 0;
    m_TickTime = now;
    if (IsScrolling()) {
        if (const int drag = std::exchange(m_drag, 0)) {
            RDPoint place = m_Position;
            Along(place) += drag;
            SetPosBase(place.x, place.y);
        }
        if (m_glide.isOn)
            ProcessAutoScrolling(float(elapsed) / 1000);
    }
    RDWndImage::HighDrawM();
}

void RDWndDialog::UpDatedataM()
{
    if (m_BindedNpcTemplateID != 0 && IsLiveM() && CheckNpcInTalkDistance &&
        !CheckNpcInTalkDistance(m_BindedNpcTemplateID)) {
        m_BindedNpcTemplateID = 0;
        CloseM();
    }
    RDWndImage::UpDatedataM();
}

// ---- Layouts

UIWndProperty RDWndDialog::GetUIWndProperty() const
{
    UIWndProperty record = RDWndBase::GetUIWndProperty();
    record.WndParam = {GetIsESCClose(), m_MoveWithMouse != 0, 0, GetVisibleM(), m_EventParam, IsCanRevMsg()};
    return record;
}

void RDWndDialog::UpdataByProperty(const UIWndProperty& record)
{
    RDWndImage::UpdataByProperty(record);
    if (record.WndParam[1] != 0)
        SetMoveWithLBM();
    if (record.WndParam[0] != 0)
        SetIsESCClose(true);
    SetMagicUI(int(record.WndParam[2]));
}

// ---- RDWndClipping

RDWndClipping::RDWndClipping(std::string ID, RDWndBase* parent, int64_t image, int x, int y)
    : RDWndBase(std::move(ID), parent, 0)
{
    SetPosM(x, y);
    SetImageID(image);
    if (image > 0)
        m_Texture.SetImage(image);
}

void RDWndClipping::Debug(bool on)
{
    m_Debug = on;
    if (m_shape)
        m_shape->SetShowsGraphic(on);
}

void RDWndClipping::OnCreate()
{
    m_mask.CreateOn(*transform);
    m_shape = transform->Owner().Add<engine::ui::ShapeMask>();
    m_shape->SetShowsGraphic(m_Debug);
}

void RDWndClipping::HighDrawM()
{
    if (m_mask.Show(m_Texture, m_ImageID) && m_UISize == RDSize{0, 0} && m_mask.HasSprite()) {
        const RDSize size = SizeOf(*m_mask.Image().Picture());
        SetSizeM(size.cx, size.cy);
    }
    RDWndBase::HighDrawM();
}
