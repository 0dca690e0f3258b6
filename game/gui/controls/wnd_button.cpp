#include "game/gui/controls/wnd_button.h"

#include "game/gui/app_delegate.h"
#include "game/gui/color_utility.h"
#include "game/gui/control_factory.h"
#include "game/gui/gui_calls.h"
#include "game/gui/ui_utility.h"
#include "game/index/resource_index.h"
#include "game/util/values/string_parse.h"

#include <glm/trigonometric.hpp>

#include <cmath>

namespace {

constexpr FormRow<RDWndButton> kButtonRows[] = {
    {"image", [](RDWndButton& b, FormValue v) { b.SetImageID(ConvertUtil::ToInt64(v)); }},
    {"text", [](RDWndButton& b, FormValue v) { b.SetTextM(v); }},
    {"text_color", [](RDWndButton& b, FormValue v) { b.SetTextColorM(FormColor(v)); }},
    {"page_btn", [](RDWndButton& b, FormValue v) { Switch(v, [&](bool on) { b.SetIsActivePageBtn(on); }); }},
    {"shine", [](RDWndButton& b, FormValue v) { Switch(v, [&](bool on) { b.SetButtonShine(on); }); }},
};

} // namespace

GUI_CONTROL(Button){
    .layout = ENUM_UITYPE_BUTTON,
    .fromLayout = [](const UIWndProperty& record, RDWndBase* parent) -> RDWndBase* {
        auto* button = new RDWndButton(record.UIID, parent, record.ImageID, record.PosX, record.PosY, record.SizeX,
                                       record.SizeY, record.AlignType);
        if (!record.Title.empty()) {
            button->SetTextM(record.Title);
            button->SetTextColorM(record.TextColor.Color());
        }
        return button;
    },
    .form = CtrlButton,
    .fromForm = [](const std::string& ID, RDWndBase* parent, const FormValues&) -> RDWndBase* {
        auto* button = new RDWndButton(ID, parent, 0, 0, 0, RDWndBase::RD_INT_INF, RDWndBase::RD_INT_INF);
        button->SetTextColorM(0xffffffff);
        return button;
    },
    .update = [](RDWndBase& window, const FormValues& values) { ApplyForm(window, values, kButtonRows); },
};

RDWndButton::RDWndButton(std::string ID, RDWndBase* parent, int64_t image, int x, int y, int width, int height,
                         uint32_t flags)
    : RDWndBase(std::move(ID), parent, flags), m_BackFillColor(ColorUtility::COLOR_BLACK_CONST)
{
    m_StatusFontColor.fill(ColorUtility::COLOR_WHITE_CONST);
    UIType = ENUM_UITYPE_BUTTON;
    SetPosM(x, y);
    SetSizeM(width, height);
    RDWndButton::SetImageID(image);
}

// ---- Pictures

void RDWndButton::SetImageID(int64_t id)
{
    m_ImageID = id;
    if (id > 0)
        m_Texture.SetImage(id);
    m_ImageUpdata = false;
    UpdataImageData();
}

void RDWndButton::UpdataImageData()
{
    if (m_ImageID == 0 || GUIAtlasDataPool::Instance().Has(m_ImageID))
        InitialAppearance(m_ImageID);
}

void RDWndButton::InitialAppearance(int64_t base)
{
    const GUIAtlasDataPool& atlas = GUIAtlasDataPool::Instance();
    for (size_t i = 0; i < kStatusCount; ++i) {
        const int64_t id = base + m_StatusImageIndex[i];
        m_StatusImage[i] = base != 0 && atlas.Has(id) ? id : 0;
        if (i != status_normal && m_StatusImage[i] != 0)
            m_Texture.AddImage(m_StatusImage[i]);
    }
    if (const int64_t normal = m_StatusImage[status_normal]) {
        if (const auto sprite = m_Texture.GetTexture(normal)) {
            const RDSize size = SizeOf(*sprite);
            SetSizeM(size.cx, size.cy);
        } else if (const GUIAtlas* record = atlas.Get(normal)) {
            SetSizeM(record->Width, record->Height);
        }
    }
    m_ImageUpdata = true;
    if (m_NtfParentCalcSize && IsParticipateParentCalcSize() && GetParentM()) {
        m_NtfParentCalcSize = false;
        GetParentM()->CalcSize(m_Position.x + m_UISize.cx, m_Position.y + m_UISize.cy);
    }
}

void RDWndButton::SetTexture(int status, int64_t id)
{
    if (status >= 0 && status < kStatusCount)
        m_StatusImage[size_t(status)] = id;
}

void RDWndButton::SetStatusImageIndex(int normal, int mouseOn, int down, int disable)
{
    m_StatusImageIndex = {normal, mouseOn, down, disable};
    UpdataImageData();
}

void RDWndButton::SetOneState()
{
    m_StatusImage[status_mouseOn] = m_StatusImage[status_down] = m_StatusImage[status_disable] = 0;
}

void RDWndButton::ButtonSetScale(float x, float y)
{
    m_ButtonScaleX = x;
    m_ButtonScaleY = y;
}

void RDWndButton::SetRotateImage(bool on, float radians)
{
    m_RotateImage = on;
    m_RotateAngle = radians;
}

void RDWndButton::SetDrawPostTextureOffset(int x, int y)
{
    m_DrawPostTextureOffsetX = x;
    m_DrawPostTextureOffsetY = y;
}

void RDWndButton::SetDrawPostTextureScale(float x, float y)
{
    m_DrawPostTextureScaleX = x;
    m_DrawPostTextureScaleY = y;
}

void RDWndButton::SetButtonShine(bool on)
{
    m_ButtonShine = on;
    if (!on)
        m_AddShine = true;
}

void RDWndButton::SetTextColorM(uint32_t argb)
{
    m_StatusFontColor.fill(RDColor(argb));
}

void RDWndButton::SetStatusColor(int status, uint32_t argb)
{
    if (status >= 0 && status < kStatusCount)
        m_StatusFontColor[size_t(status)] = RDColor(argb);
}

// ---- State

void RDWndButton::ChangeStatus(ButtonStatus status)
{
    if (m_ButtonStatus != status_disable)
        m_ButtonStatus = status;
}

bool RDWndButton::OnEnableM(bool enable)
{
    m_ButtonStatus = enable ? status_normal : status_disable;
    return false;
}

bool RDWndButton::LButtonDownM(uint32_t, RDPoint, int)
{
    ChangeStatus(status_down);
    if (m_ButtonStatus != status_disable)
        GuiCalls::Play2D("Sound/UI/anxiaanniu");
    return false;
}

bool RDWndButton::LButtonUpM(uint32_t, RDPoint, int)
{
    ChangeStatus(status_normal);
    return false;
}

bool RDWndButton::FocusOutM(uint32_t flags, RDPoint point)
{
    if (!IsHeld()) // another finger went elsewhere
        ChangeStatus(status_normal);
    return RDWndBase::FocusOutM(flags, point);
}

// A disabled button shows no tips.
bool RDWndButton::MouseInM(uint32_t flags, RDPoint point)
{
    if (m_ButtonStatus == status_disable)
        return false;
    ChangeStatus(IsHeld() ? status_down : status_mouseOn);
    return RDWndBase::MouseInM(flags, point);
}

bool RDWndButton::MouseOutM(uint32_t flags, RDPoint point)
{
    if (m_ButtonStatus == status_disable)
        return false;
    ChangeStatus(status_normal);
    return RDWndBase::MouseOutM(flags, point);
}

bool RDWndButton::MouseMoveM(uint32_t, RDPoint point)
{
    ChangeStatus(PtInWindowM(point.x, point.y) && IsHeld() ? status_down : status_mouseOn);
    return false;
}

// ---- Presses

RDPoint RDWndButton::PtInRotateAngle(RDPoint point) const
{
    const RDPoint middle = m_DrawCenter ? RDPoint{m_UISize.cx / 2, m_UISize.cy / 2} : RDPoint{0, 0};
    const RDPoint from = point - middle;
    const float distance = from.DistanceTo({0, 0}), angle = from.RadPOX() - m_RotateAngle;
    return middle + RDPoint{int(std::lrint(distance * std::cos(angle))), int(std::lrint(distance * std::sin(angle)))};
}

bool RDWndButton::PtInWindowM(int x, int y)
{
    RDPoint point{x, y};
    if (m_RotateImage && m_RotateAngle != 0)
        point = PtInRotateAngle(point);
    RDSize size = m_UISize;
    if (std::abs(m_ButtonScaleX - 1) > 1e-8f || std::abs(m_ButtonScaleY - 1) > 1e-8f) {
        size = {int(m_ButtonScaleX * float(size.cx)), int(m_ButtonScaleY * float(size.cy))};
        if (m_DrawCenter) {
            point.x -= int((1 - m_ButtonScaleX) * float(m_UISize.cx) * 0.5f);
            point.y -= int((1 - m_ButtonScaleY) * float(m_UISize.cy) * 0.5f);
        }
    }
    const RDSize viewPort{m_ViewPortSizeX, m_ViewPortSizeY};
    const bool isInside = (viewPort.cx != 0 && viewPort.cy != 0) || viewPort == size
                              ? viewPort.PointInSize(point.x + m_WndOffsetX, point.y + m_WndOffsetY)
                              : size.PointInSize(point.x - int(AppDelegate::GetVisibleOrigin().x), point.y);
    if (isInside)
        return true;
    return m_SelectRange.cx > size.cx && m_SelectRange.cy > size.cy && m_image.HasSprite() &&
           m_SelectRange.PointInSize(point.x + (m_SelectRange.cx - size.cx) / 2,
                                     point.y + (m_SelectRange.cy - size.cy) / 2);
}

bool RDWndButton::PtInSelectRange(int x, int y) const
{
    return m_SelectRange.cx > m_UISize.cx && m_SelectRange.cy > m_UISize.cy && m_image.HasSprite() &&
           m_SelectRange.PointInSize(x, y);
}

// ---- Layouts

UIWndProperty RDWndButton::GetUIWndProperty() const
{
    UIWndProperty record = RDWndBase::GetUIWndProperty();
    record.UIType = ENUM_UITYPE_BUTTON;
    record.SizeX = m_UISize.cx;
    record.SizeY = m_UISize.cy;
    record.Title = GetTextM();
    record.TextColor = m_StatusFontColor[status_normal];
    record.WndParam = {m_ButtonShine, m_bIsActivePageBtn, m_IsTextPosChange, m_EventParam};
    return record;
}

void RDWndButton::UpdataByProperty(const UIWndProperty& record)
{
    RDWndBase::UpdataByProperty(record);
    if (record.UIType != ENUM_UITYPE_BUTTON)
        return;
    SetTextM(record.Title);
    SetTextColorM(record.TextColor.Color());
}

bool RDWndButton::IsParticipateParentCalcSize() const
{
    return m_UISize.cx != RD_INT_INF && m_UISize.cy != RD_INT_INF;
}

// ---- Drawing

void RDWndButton::OnCreate()
{
    m_image.Create("Image", *ComponentTransform);
    m_caption.Create("Text", *ComponentTransform);
}

void RDWndButton::HighDrawM()
{
    if (m_ButtonShine || m_isShining)
        Shine();
    RDWndBase::HighDrawM();
}

void RDWndButton::LowDrawM()
{
    if (!m_ImageUpdata)
        UpdataImageData();
    UpdateButtonSprite();
    UpdateText();
    UpdateDrawPostTexture();
    RDWndBase::LowDrawM();
}

void RDWndButton::Shine()
{
    if (!m_image.HasSprite())
        return;
    m_isShining = m_ButtonShine;
    if (!m_ButtonShine)
        return m_image.Image().SetMaterial(nullptr);
    m_ShineData += m_AddShine ? m_ShineGradientPerframe : -m_ShineGradientPerframe;
    if (m_ShineData > 255 || m_ShineData < 1) {
        m_AddShine = m_ShineData < 1;
        m_ShineData = m_AddShine ? 0 : 255;
    }
    UIUtility::SetUIColorEffect(m_image.Image(), 1 + float(m_ShineData) / 255, 1, 1, m_ShineGradientPerframe);
}

void RDWndButton::UpdateButtonSprite()
{
    int64_t id = m_ButtonStatus == status_normal ? 0 : ImageOf(m_ButtonStatus);
    if (id == 0)
        id = NormalImage();
    if (id == 0) {
        m_image.Show(m_Texture, 0);
        m_image.Image().SetColour(m_BackFillColor.GetColor());
        m_image.Image().SetEnabled(true);
        m_image.Box().SetSize({m_UISize.cx, m_UISize.cy});
        return;
    }
    if (m_bIsActivePageBtn && ImageOf(status_down))
        id = ImageOf(status_down);
    else if (m_bIsShowDisableBtn && ImageOf(status_disable))
        id = ImageOf(status_disable);
    else if (m_ButtonStatus == status_normal && m_bIsActiveBtn && ImageOf(status_mouseOn))
        id = ImageOf(status_mouseOn);
    ShowImage(id);
}

void RDWndButton::ShowImage(int64_t id)
{
    if (m_image.Show(m_Texture, id))
        m_image.Image().SetColour(glm::vec4(1));
    PlaceImage();
}

void RDWndButton::PlaceImage()
{
    if (!m_image.HasSprite())
        return;
    m_image.UseSpriteSize();
    engine::ui::Box& box = m_image.Box();
    const float middle = m_DrawCenter ? 0.5f : 0;
    box.SetPivot({middle, 1 - middle});
    box.SetScale({m_ButtonScaleX, m_ButtonScaleY});
    m_image.Place(middle * box.Size().x, middle * box.Size().y);
    box.SetAngle(m_RotateImage ? -glm::degrees(m_RotateAngle) : 0);
}

void RDWndButton::UpdateText()
{
    m_caption.SetText(m_StringOnControl); // empty texts draw nothing
    if (m_StringOnControl.empty())
        return;
    m_caption.TakeLook(*this);
    const FontInfo* font = m_caption.Font();
    if (!font)
        return;
    m_caption.SetColour(m_StatusFontColor[m_ButtonStatus]);
    if (m_StringArrangeType != 0) {
        m_caption.SetStacked(m_StringArrangeDistance);
        m_caption.Place(m_StringOnControlOffsetX, m_StringOnControlOffsetY);
        return;
    }

    m_caption.SetStacked(-1);
    const int room = (m_DrawCenter ? m_UISize.cx : int(m_ButtonScaleX * float(m_UISize.cx))) - m_caption.Width();
    const int height = m_DrawCenter ? m_UISize.cy : int(m_ButtonScaleY * float(m_UISize.cy));
    int left = m_StringOnControlOffsetX + room / 2;
    int top = int(float(height - FontCfgDataPool::GetBaseTextHeight(font)) * 0.5f + float(m_StringOnControlOffsetY));
    if (!m_TextCanOverflow) {
        left = std::max(left, 0);
        top = std::max(top, 0);
    }
    const bool isMoved = m_ButtonStatus == status_down && m_IsTextPosChange;
    m_caption.Place(left + isMoved, top + isMoved);
}

void RDWndButton::UpdateDrawPostTexture()
{
    if (m_DrawPostTextureID == 0) {
        m_drawPost.Destroy();
        return;
    }
    if (!m_DrawPostTexture)
        m_DrawPostTexture = std::make_unique<TexturePtr>();
    if (!m_drawPost)
        m_drawPost.Create("DrawPost", *ComponentTransform);
    m_drawPost.Show(*m_DrawPostTexture, m_DrawPostTextureID);
    if (!m_drawPost.HasSprite())
        return;
    m_drawPost.UseSpriteSize();
    engine::ui::Box& box = m_drawPost.Box();
    box.SetPivot({0.5f, 0.5f});
    box.SetScale({m_DrawPostTextureScaleX, m_DrawPostTextureScaleY});
    const float x = m_DrawCenter ? 1 : m_ButtonScaleX, y = m_DrawCenter ? 1 : m_ButtonScaleY;
    m_drawPost.Place(std::trunc(x * float(m_UISize.cx) * 0.5f) + float(m_DrawPostTextureOffsetX),
                     std::trunc(y * float(m_UISize.cy) * 0.5f) - float(m_DrawPostTextureOffsetY));
}

// ---- RDWndAniButton

RDWndAniButton::RDWndAniButton(std::string ID, RDWndBase* parent, int64_t image, int x, int y, int width, int height,
                               uint32_t flags)
    : RDWndButton(std::move(ID), parent, image, x, y, width, height, flags), m_ImageBase(image)
{
}

bool RDWndAniButton::DrawM()
{
    if (IsMoving())
        ++m_ImageIdx;
    const bool drawsChildren = RDWndButton::DrawM();
    if (IsMoving())
        ShowImage(NormalImage());
    return drawsChildren;
}

int64_t RDWndAniButton::NormalImage() const
{
    return IsMoving() ? m_ImageBase + (m_ImageIdx - 1) / m_SkipFramNum % uint32_t(m_ImageCount)
                      : RDWndButton::NormalImage();
}
