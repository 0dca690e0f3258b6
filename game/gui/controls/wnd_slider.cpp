#include "game/gui/controls/wnd_slider.h"

#include <algorithm>

RDWndSlider::RDWndSlider(std::string ID, RDWndBase* parent, int64_t backImage, int64_t slideImage, int64_t thumbImage,
                         int x, int y, int width, int height, uint32_t flags)
    : RDWndBase(std::move(ID), parent, flags), m_backImageID(backImage), m_slideImageID(slideImage),
      m_thumbImageID(thumbImage)
{
    SetPosM(x, y);
    SetSizeM(width, height);
}

void RDWndSlider::SetThumbOffset(int x, int y, bool useScale)
{
    m_ThumbOffsetX = x;
    m_ThumbOffsetY = y;
    m_UseScale = useScale;
}

void RDWndSlider::SetOnSlideChange(EventHandler handler)
{
    SetEventM(slid_on_percentage_changed, std::move(handler));
}

bool RDWndSlider::PtInWindowM(int x, int y)
{
    return (x >= -EXT_SIZE_X && x <= m_UISize.cx + EXT_SIZE_X && y >= -EXT_SIZE_Y && y <= m_UISize.cy + EXT_SIZE_Y) ||
           RDWndBase::PtInWindowM(x, y);
}

void RDWndSlider::SetFromX(int x)
{
    if (m_UISize.cx > 0)
        m_percent = std::clamp(x, 0, m_UISize.cx) * 100 / m_UISize.cx;
}

bool RDWndSlider::PostMessageM(int msg, uint32_t flags, float x, float y, int touchID)
{
    if (msg == LBUTTONDOWN) {
        const bool isPassedOn = RDWndBase::PostMessageM(msg, flags, x, y, touchID);
        m_lbuttonDown |= !isPassedOn; // another finger may press elsewhere meanwhile
        return isPassedOn;
    }
    if (msg != MOUSEMOVE && msg != LBUTTONUP)
        return RDWndBase::PostMessageM(msg, flags, x, y, touchID);
    if (!m_lbuttonDown || touchID != m_touchID)
        return true;

    const RDPoint point = ChangeScreenToClientM(int(x), int(y));
    const int reach = msg == LBUTTONUP ? EXT_SIZE_X : 0;
    if (point.x >= -reach && point.x <= m_UISize.cx + reach)
        SetFromX(point.x);
    if (msg == LBUTTONUP)
        m_lbuttonDown = false;
    RaiseEventM(slid_on_percentage_changed, {this, m_percent, {point.x, point.y}});
    if (GetGUIID() == -1)
        return false; // the handler deleted it
    return RDWndBase::PostMessageM(msg, flags, x, y, touchID);
}

void RDWndSlider::OnCreate()
{
    m_back.Create("Back", *ComponentTransform);
    m_slide.Create("Slide", *ComponentTransform);
    m_thumb.Create("Thumb", *ComponentTransform);
    m_back.Image().SetKind(engine::ui::ImageKind::Sliced);
    m_slide.Image().SetKind(engine::ui::ImageKind::Filled);
    m_thumb.Image().SetKind(engine::ui::ImageKind::Sliced);
}

void RDWndSlider::HighDrawM()
{
    const auto show = [this](ImagePart& part, int64_t id) {
        part.Show(m_Texture, id);
        return part.HasSprite() ? SizeOf(*part.Image().Picture()) : RDSize{0, 0};
    };
    const RDSize back = show(m_back, m_backImageID), slide = show(m_slide, m_slideImageID),
                 thumb = show(m_thumb, m_thumbImageID);
    glm::vec2 scale(1);
    if (m_UseScale && back.cx > 0 && back.cy > 0)
        scale = glm::vec2(m_UISize.cx, m_UISize.cy) / glm::vec2(back.cx, back.cy);

    m_back.Box().SetSize(scale * glm::vec2(back.cx, back.cy));
    m_slide.Box().SetSize(scale * glm::vec2(slide.cx, slide.cy));
    m_slide.Place(0, scale.y * float((back.cy - slide.cy) / 2));
    m_slide.Image().SetFillAmount(float(m_percent) / 100);
    // Its middle is at the end of the filled part.
    m_thumb.Box().SetSize({thumb.cx, thumb.cy});
    m_thumb.Place(scale.x * float(slide.cx * m_percent / 100 - thumb.cx / 2) + float(m_ThumbOffsetX),
                  scale.y * float((back.cy - thumb.cy) / 2) + float(m_ThumbOffsetY));
    RDWndBase::HighDrawM();
}
