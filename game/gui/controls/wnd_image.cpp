#include "game/gui/controls/wnd_image.h"

#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/gui/app_delegate.h"
#include "game/gui/color_utility.h"
#include "game/gui/control_factory.h"
#include "game/gui/ui_utility.h"
#include "game/index/resource_index.h"
#include "game/lua/lua_manager.h"
#include "game/util/values/string_parse.h"
#include "game/util/values/utility.h"

#include "engine/gfx/qr_code.h"
#include "engine/ui/mask.h"

#include <glm/trigonometric.hpp>

#include <cmath>

namespace {

constexpr FormRow<RDWndImage> kImageRows[] = {
    {"image_color", [](RDWndImage& i, FormValue v) { i.SetImageColor(FormColor(v)); }},
    {"check_point", [](RDWndImage& i, FormValue v) { i.SetCheckTexturePoint(Utility::Atoi(v)); }},
    {"gray", [](RDWndImage& i, FormValue v) { Switch(v, [&](bool on) { i.SetGrayImage(on); }); }},
    {"fitsize", [](RDWndImage& i, FormValue v) { Switch(v, [&](bool on) { i.SetFitSize(on); }); }},
};

void UpdateFromForm(RDWndBase& window, const FormValues& values)
{
    ApplyForm(window, values, kImageRows);
    auto* image = dynamic_cast<RDWndImage*>(&window);
    const std::string_view ids = FindFormValue(values, "image"), type = FindFormValue(values, "type");
    if (!image || ids.empty())
        return;
    const int64_t id = ConvertUtil::ToInt64(ids);
    if (type == "around" || (type.empty() && ids.find(',') != ids.npos)) {
        image->SetAroundImage(ids);
    } else if (type == "animate") {
        if (id != 0) {
            image->SetImageID(id);
            image->SetAnimateEnable(true, 100);
        }
    } else {
        const RDSize size = image->GetSizeM();
        image->SetImageID(id);
        if (type == "flat") {
            image->SetImageDrawType(RDWndImage::image_flat);
            image->SetSizeM(size.cx, size.cy);
        }
    }
}

} // namespace

GUI_CONTROL(Image){
    .layout = ENUM_UITYPE_IMAGE,
    .fromLayout = [](const UIWndProperty& record, RDWndBase* parent) -> RDWndBase* {
        return new RDWndImage(record.UIID, parent, record.ImageID, ColorUtility::COLOR_WHITE, record.PosX, record.PosY,
                              record.SizeX, record.SizeY);
    },
    .form = CtrlImage,
    .fromForm = [](const std::string& ID, RDWndBase* parent, const FormValues&) -> RDWndBase* {
        auto* image = new RDWndImage(ID, parent, 0, RDColor(0xffffffff), 0, 0, 0, 0);
        image->SetCheckTexturePoint(0);
        image->SetCanRevMsg(false);
        return image;
    },
    .update = UpdateFromForm,
};

RDWndImage::~RDWndImage() = default;

RDWndImage::RDWndImage(std::string ID, RDWndBase* parent, int64_t imageId, int x, int y)
    : RDWndBase(std::move(ID), parent, 0)
{
    Init(imageId, x, y, 16, 16);
}

RDWndImage::RDWndImage(std::string ID, RDWndBase* parent, int64_t imageId, const RDColor&, int x, int y, int width,
                       int height, uint32_t flags)
    : RDWndBase(std::move(ID), parent, flags)
{
    Init(imageId, x, y, width, height);
}

void RDWndImage::Init(int64_t imageId, int x, int y, int width, int height)
{
    UIType = ENUM_UITYPE_IMAGE;
    SetPosM(x, y);
    m_ImageID = imageId;
    if (const GUIAtlas* picture = GUIAtlasDataPool::Instance().Get(imageId)) {
        width = picture->Width;
        height = picture->Height;
    }
    RDWndImage::SetSizeM(width, height);
    if (imageId > 0)
        m_Texture.SetImage(imageId);
}

// ---- What is shown

void RDWndImage::SetImageID(int64_t id)
{
    m_ImageID = id;
    m_ImageUpdata = false;
    m_ImageType = image_normal;
    m_Texture.SetImage(id);
    if (GUIAtlasDataPool::Instance().Has(id))
        UpdataImageData();
    Changed();
}

void RDWndImage::SetImageDrawType(int type)
{
    m_ImageType = type;
    if (type == image_flat)
        m_CheckTexturZoneType = 0;
    Changed();
}

void RDWndImage::SetAroundImage(std::string_view list)
{
    Utility::Texts ids;
    Utility::SplitStringBy(Utility::Replace_all(list, " ", ""), ids, ',');
    Utility::EraseEmptyStr(ids);
    const auto id = [&](size_t place) { return ConvertUtil::ToInt64(ids[place]); };
    if (ids.size() == 9)
        SetAroundImage(id(0), id(1), id(2), id(3), id(4), id(5), id(6), id(7), id(8));
}

void RDWndImage::SetAroundImage(int64_t leftUp, int64_t rightUp, int64_t leftDown, int64_t rightDown, int64_t mid,
                                int64_t up, int64_t down, int64_t left, int64_t right, bool repeat)
{
    m_around = std::make_unique<NineImages>();
    m_around->ids = {leftUp, rightUp, leftDown, rightDown, mid, up, down, left, right};
    m_around->repeat = repeat;
    m_ImageID = 0;
    m_CheckTexturZoneType = 0;
    m_ImageType = image_around;
    m_Texture.SetImage(0);
    for (int64_t id : m_around->ids)
        m_Texture.AddImage(id);
    Changed();
}

void RDWndImage::SetAroundImage(int64_t first)
{
    SetAroundImage(first, first + 1, first + 2, first + 3, first + 4, first + 5, first + 6, first + 7, first + 8);
}

void RDWndImage::SetMaskTextureID(int64_t id)
{
    if (!m_mask && id == 0)
        return;
    if (!m_mask)
        m_mask = std::make_unique<Mask>();
    m_mask->id = id;
    m_mask->texture.SetImage(id);
    Changed();
}

void RDWndImage::SetDrawData(std::string_view bytes)
{
    std::string error;
    std::optional<engine::Picture> picture = engine::Picture::Decode(bytes, error);
    if (!picture) {
        CDebug::LogError("{} can't show its picture: {}", GetIDM(), error);
        return;
    }
    m_DrawSprite = engine::Sprite::FromTexture(engine::Texture::Create(GetIDM(), std::move(*picture)));
    m_fitsDrawSprite = false;
    m_ImageUpdata = true;
    if (!m_FitSize) {
        const RDSize size = SizeOf(*m_DrawSprite);
        Resize({std::max(m_OldSize.cx, size.cx), std::max(m_OldSize.cy, size.cy)});
    }
    Changed();
}

bool RDWndImage::GenerateQrCode(const std::string& text)
{
    engine::Picture code = engine::QrCode(text);
    if (code.IsEmpty()) {
        CDebug::LogError("GenerateQrCode Exception：the text is too long");
        return false;
    }
    const auto texture = engine::Texture::Create(GetIDM(), std::move(code));
    texture->SetSmooth(false);
    m_DrawSprite = engine::Sprite::FromTexture(texture);
    m_fitsDrawSprite = true;
    Changed();
    return true;
}

void RDWndImage::ClearDrawSprite()
{
    m_DrawSprite = nullptr;
    Changed();
}

void RDWndImage::SetAnimateEnable(bool on, int speed, int cycles, std::string callback)
{
    if (on && m_Texture.IsAminal()) { // from its first frame
        m_Texture.Clear(false);
        m_Texture.SetImage(m_ImageID);
    }
    m_ImageType = on ? image_animi : image_normal;
    m_AnimiSpeed = on ? speed : 0;
    m_AniCycleCount = on ? cycles : 0;
    m_AnimCallBackFunc = on ? std::move(callback) : std::string();
    m_AnimiType = cycles != 0 ? 4 : 1;
    m_CurFrame = m_AnimiCount = m_AnimiUpdataTick = 0;
    Changed();
}

void RDWndImage::SetImageAnim(int speed, int type)
{
    m_AnimiSpeed = speed;
    m_AnimiType = type;
    Changed();
}

void RDWndImage::SetImageRoteAnim(int stepMs, int stepSize, int type)
{
    m_RoteUpdataSpeed = stepMs;
    m_RoteAnimiSpeed = stepSize;
    m_RoteAnimiType = type;
    Changed();
}

// ---- How it looks

void RDWndImage::SetImageColor(uint32_t argb)
{
    Set(m_ImageColor, RDColor(argb));
}

void RDWndImage::SetImageAlpha(int alpha)
{
    const glm::vec4& colour = m_ImageColor.GetColor();
    m_ImageColor.SetColor(colour.r, colour.g, colour.b, float(alpha) / 255);
    Changed();
}

void RDWndImage::SetFlip(bool x, bool y)
{
    Set(m_bFlippedX, x);
    Set(m_bFlippedY, y);
}

void RDWndImage::SetImageScale(float scaleX, float scaleY, float rotation)
{
    m_OriginScale = {scaleX, scaleY};
    Set(m_ScaleX, scaleX);
    Set(m_ScaleY, scaleY);
    Set(m_Rotation, rotation);
}

void RDWndImage::SetFixedDrawCenter(bool on)
{
    m_DrawCenter = m_bFixCenterDraw = on;
    m_ImageUpdata = false;
    Changed();
}

void RDWndImage::SetCenter(bool enable, int x, int y)
{
    m_AnchorEnable = enable;
    m_AnchorPosX = x;
    m_AnchorPosY = y;
    Changed();
}

void RDWndImage::SetDrawRect(float startX, float endX, float startY, float endY)
{
    Set(m_DrawRect, {startX, startY, endX - startX, endY - startY});
}

// ---- Size and presses

void RDWndImage::SetSizeM(int width, int height)
{
    m_OldSize = {width, height};
    RDWndBase::SetSizeM(width, height);
}

RDSize RDWndImage::GetContentSize()
{
    return {int(m_ScaleX * float(m_UISize.cx)), int(m_ScaleY * float(m_UISize.cy))};
}

bool RDWndImage::IsScaled() const
{
    return std::abs(m_ScaleX - 1) > 1e-8f || std::abs(m_ScaleY - 1) > 1e-8f;
}

bool RDWndImage::PtInWindowM(int x, int y)
{
    if (!GetEnableM())
        return false;
    if (m_UseRotate || m_bFixCenterDraw)
        MapWndPos(x, y);
    return ImagePtInWindowM(x, y);
}

// Back to where the point would lie if the picture were neither turned nor scaled.
void RDWndImage::MapWndPos(int& x, int& y) const
{
    const glm::vec2 half = glm::vec2(m_UISize.cx, m_UISize.cy) / 2.f;
    glm::vec2 about(0), offset(0);
    if (m_AnchorEnable) {
        about = glm::vec2(m_AnchorPosX, m_AnchorPosY) / 10000.f * half * 2.f;
        offset = about - half;
    }
    if (m_bFixCenterDraw)
        about = offset = half;
    glm::vec2 way = glm::vec2(x, y) + offset - about;
    if (std::abs(m_Rotation) > 0.01f && glm::length(way) > 0.01f) {
        const float c = std::cos(m_Rotation), s = std::sin(m_Rotation);
        way = {way.x * c + way.y * s, way.y * c - way.x * s};
    }
    if (std::abs(m_ScaleX) > 0.01f)
        way.x /= m_ScaleX;
    if (std::abs(m_ScaleY) > 0.01f)
        way.y /= m_ScaleY;
    x = int(std::lrint(about.x + way.x));
    y = int(std::lrint(about.y + way.y));
}

bool RDWndImage::ImagePtInWindowM(int x, int y) const
{
    RDSize size = m_UISize;
    if (IsScaled()) {
        size = {int(m_ScaleX * float(size.cx)), int(m_ScaleY * float(size.cy))};
        if (m_DrawCenter) {
            x -= int((1 - m_ScaleX) * float(m_UISize.cx) / 2);
            y -= int((1 - m_ScaleY) * float(m_UISize.cy) / 2);
        }
    }
    const RDSize viewPort{m_ViewPortSizeX, m_ViewPortSizeY};
    if ((viewPort.cx != 0 && viewPort.cy != 0) || viewPort == size)
        return viewPort.PointInSize(x + m_WndOffsetX, y + m_WndOffsetY);
    return size.PointInSize(x - int(AppDelegate::GetVisibleOrigin().x), y);
}

// A turned picture may reach beyond its size; what is too much of it is cut off all the same.
bool RDWndImage::Cull()
{
    return m_Rotation == 0 && RDWndBase::Cull();
}

UIWndProperty RDWndImage::GetUIWndProperty() const
{
    UIWndProperty record = RDWndBase::GetUIWndProperty();
    record.UIType = ENUM_UITYPE_IMAGE;
    record.SizeX = m_UISize.cx;
    record.SizeY = m_UISize.cy;
    record.Color = record.ImageColor = m_ImageColor;
    record.Alpha = uint32_t(GetImageAlpha());
    record.Param = m_ImageParam;
    record.FlagType = uint32_t(m_CheckTexturZoneType);
    record.WndParam = {m_FitSize, m_DrawCenter};
    return record;
}

// ---- Movement

void RDWndImage::UpdataImageTweenParam()
{
    const uint32_t frame = m_CurFrame;
    const float turn = m_turn;
    StepFrame();
    StepRotation();
    if (m_CurFrame != frame || m_turn != turn)
        Changed();
}

void RDWndImage::StepFrame()
{
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (m_AnimiSpeed == 0 || m_AnimiType < 1 || m_AnimiType > 4) {
        m_CurFrame = 0;
        return;
    }
    if (m_AnimiUpdataTick == 0) {
        m_CurFrame = 0;
        m_AnimiUpdataTick = now;
    }
    constexpr uint32_t kMostFrames = 99;
    while (m_AnimiCount < kMostFrames && GUIAtlasDataPool::Instance().Has(m_ImageID + m_AnimiCount))
        ++m_AnimiCount;
    if (now - m_AnimiUpdataTick <= uint32_t(m_AnimiSpeed))
        return;
    m_AnimiUpdataTick = now;
    if (++m_CurFrame >= m_AnimiCount)
        EndAnimation();
}

// Past the last frame.
void RDWndImage::EndAnimation()
{
    const uint32_t last = m_AnimiCount > 0 ? m_AnimiCount - 1 : 0;
    m_CurFrame = 0;
    const auto close = [this] {
        m_AnimiSpeed = 0;
        m_ImageID = 0;
        CloseM();
    };
    const auto stop = [&] { // on the last frame; the next pass shows the first one
        m_CurFrame = last;
        m_AnimiSpeed = 0;
    };
    switch (m_AnimiType) {
    case 2:
        return close();
    case 3:
        return stop();
    case 4:
        if (--m_AniCycleCount >= 1)
            return;
        if (m_AnimCallBackFunc.empty())
            return close();
        if (m_AnimCallBackFunc == "0")
            return stop();
        m_AnimiSpeed = 0;
        LuaManager::Instance().RunLuaString(m_AnimCallBackFunc, GetIDM());
        return;
    default:
        return;
    }
}

void RDWndImage::StepRotation()
{
    constexpr int kTurn = 10000;
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (m_RoteAnimiSpeed == 0) {
        m_RoteAnimiData = 0;
    } else if (m_RoteAnimiUpdataTick == 0) {
        m_RoteAnimiUpdataTick = now;
        m_RoteAnimiData = 0;
    } else if (now - m_RoteAnimiUpdataTick > uint32_t(m_RoteUpdataSpeed)) {
        m_RoteAnimiUpdataTick = now;
        m_RoteAnimiData = m_RoteAnimiType == 1 || m_RoteAnimiType == 2 ? m_RoteAnimiData + m_RoteAnimiSpeed : 0;
        if (m_RoteAnimiData >= kTurn) {
            m_RoteAnimiData = 0;
            if (m_RoteAnimiType == 2)
                m_RoteAnimiSpeed = 0;
        }
    }
    m_turn = m_RoteAnimiData == 0 ? m_Rotation : float(m_RoteAnimiData) / kTurn * glm::radians(360.f);
}

// ---- Drawing

void RDWndImage::OnCreate()
{
    m_picture.CreateOn(*ComponentTransform);
    Changed();
}

void RDWndImage::HighDrawM()
{
    if (m_isStale || m_AnimiSpeed != 0 || m_RoteAnimiSpeed != 0 || m_CurFrame != 0)
        UpdataImageTweenParam();
    if (std::exchange(m_isStale, m_Texture.IsAminal()) && IsLiveM())
        Draw(); // is stale again while something is missing
    RDWndBase::HighDrawM();
}

void RDWndImage::DrawPos()
{
    const bool isMoved = m_UpdateWndOffset;
    RDWndBase::DrawPos();
    if (isMoved) // it shares its object with all that is the control's own
        PlacePicture(m_picture.Box().Pivot(), m_place.x, m_place.y);
}

void RDWndImage::Draw()
{
    m_picture.Image().SetColour(m_ImageColor.GetColor());
    const int type = m_ImageType == image_animi ? image_normal : m_ImageType;
    if (std::exchange(m_drawnType, type) != type)
        m_picture.Image().SetPlain();
    switch (m_ImageType) {
    case image_normal:
    case image_animi:
        return DrawNormal();
    case image_around:
        return DrawAround();
    case image_flat:
        return DrawFlat();
    case image_trace:
        return DrawTrace();
    default:
        return;
    }
}

// The control takes the picture's size.
void RDWndImage::UpdataImageData()
{
    if (m_ImageID == 0 || m_FitSize)
        return;
    if (const auto sprite = m_Texture.GetTexture(m_ImageID)) {
        const RDSize size = SizeOf(*sprite);
        SetSizeM(size.cx, size.cy);
        m_ImageUpdata = true;
    } else if (const GUIAtlas* picture = GUIAtlasDataPool::Instance().Get(m_ImageID)) {
        SetSizeM(picture->Width, picture->Height);
    }
}

void RDWndImage::UseSprite(RJImage::SpritePtr sprite)
{
    const RDSize size = sprite ? SizeOf(*sprite) : RDSize();
    m_picture.Box().SetSize({size.cx, size.cy});
    m_picture.ShowSprite(std::move(sprite));
}

void RDWndImage::DrawNormal()
{
    if (!m_ImageUpdata && !IsAnimated())
        UpdataImageData();
    UIUtility::SetUIGray(m_picture.Image(), m_IsGrayImage);
    RJImage::SpritePtr sprite = m_ImageID ? m_Texture.GetTexture(m_ImageID + m_CurFrame) : m_DrawSprite;
    if (!sprite) {
        if (m_ImageID == 0)
            m_picture.ShowSprite(nullptr);
        else
            Changed(); // look again in the next pass
        return;
    }
    UseSprite(std::move(sprite));
    const RDSize size = SizeOf(*m_picture.Image().Picture());
    if (m_FitSize || (m_ImageID == 0 && m_fitsDrawSprite))
        DrawScale();
    else if (m_DrawCenter || m_AnchorEnable)
        PlaceAroundMiddle();
    else
        PlaceAtCorner(size);
    if (m_ImageID != 0 && !m_IsGrayImage)
        DrawMask();
}

void RDWndImage::PlacePicture(glm::vec2 pivot, float x, float y)
{
    m_place = {x, y};
    const RDPoint shift = ContentShift();
    m_picture.Box().SetPivot(pivot);
    m_picture.Place(x + float(shift.x), y + float(shift.y));
}

// For pictures that are made for its size.
void RDWndImage::FillControl()
{
    m_picture.Box().SetSize({m_UISize.cx, m_UISize.cy});
    m_picture.Box().SetScale(glm::vec2(1));
    m_picture.Box().SetAngle(0);
    PlacePicture({0, 1}, 0, 0);
}

void RDWndImage::SetScaleAndAngle(engine::ui::Box& box, float scaleX, float scaleY, float rotation) const
{
    box.SetScale({m_bFlippedX ? -scaleX : scaleX, m_bFlippedY ? -scaleY : scaleY});
    box.SetAngle(std::fmod(360 - glm::degrees(rotation), 360.f));
}

void RDWndImage::PlaceAroundMiddle()
{
    const bool isMoved = std::abs(m_ScaleX - 1) > 0.01f || std::abs(m_ScaleY - 1) > 0.01f || std::abs(m_turn) > 0.01f;
    const glm::vec2 pivot = isMoved && m_AnchorEnable
                                ? glm::vec2(float(m_AnchorPosX) / 10000, 1 - float(m_AnchorPosY) / 10000)
                                : glm::vec2(0.5f);
    SetScaleAndAngle(m_picture.Box(), m_ScaleX, m_ScaleY, m_turn);
    if (m_bFixCenterDraw)
        PlacePicture(pivot, 0, 0);
    else
        PlacePicture(pivot, float(m_UISize.cx) / 2, float(m_UISize.cy) / 2);
    // The part is counted from the pivot.
    if (m_DrawRect == RJImage::DrawRect())
        m_picture.Image().SetDrawWhole();
    else
        m_picture.Image().SetDrawRect(m_DrawRect.x - pivot.x, m_DrawRect.y - (1 - pivot.y), m_DrawRect.w, m_DrawRect.h);
}

void RDWndImage::PlaceAtCorner(RDSize picture)
{
    SetScaleAndAngle(m_picture.Box(), m_ScaleX, m_ScaleY, m_turn);
    RDPoint place;
    if (m_isCentred && !IsAnimated())
        place = {(m_UISize.cx - picture.cx) / 2, (m_UISize.cy - picture.cy) / 2};
    else if (m_ImageID == 0)
        place = {(m_UISize.cx - picture.cx) / 2, 0};
    PlacePicture({0, 1}, float(place.x), float(place.y));
    if (!IsAnimated())
        m_picture.Image().SetDrawRect(m_DrawRect.x, m_DrawRect.y, m_DrawRect.w, m_DrawRect.h);
}

// Stretches the picture to the control.
void RDWndImage::DrawScale()
{
    const glm::vec2 control(m_UISize.cx, m_UISize.cy);
    const glm::vec2 scale = control / glm::max(m_picture.Box().Size(), glm::vec2(1));
    if (GetWndProperty("image_fitsize_draw_scale_and_rect").empty()) {
        SetScaleAndAngle(m_picture.Box(), scale.x, scale.y, 0);
        PlacePicture({0, 1}, 0, 0);
        return;
    }
    const glm::vec2 middle(m_DrawRect.x + m_DrawRect.w / 2, m_DrawRect.y + m_DrawRect.h / 2);
    SetScaleAndAngle(m_picture.Box(), scale.x * m_ScaleX, scale.y * m_ScaleY, m_turn);
    PlacePicture({middle.x, 1 - middle.y}, m_ScaleX * middle.x * control.x, m_ScaleY * middle.y * control.y);
    m_picture.Image().SetDrawRect(m_DrawRect.x - middle.x, m_DrawRect.y - middle.y, m_DrawRect.w, m_DrawRect.h);
}

void RDWndImage::DrawAround()
{
    FillControl();
    if (!m_around)
        return;
    if (!m_around->Show(m_picture, m_Texture))
        Changed();
}

void RDWndImage::DrawFlat()
{
    FillControl();
    m_picture.Image().SetDrawFlat();
    m_picture.Show(m_Texture, m_ImageID);
    if (m_ImageID != 0 && !m_picture.HasSprite())
        Changed();
}

void RDWndImage::DrawMask()
{
    if (!m_mask)
        return;
    ImagePart& mask = m_mask->part;
    engine::GameObject& picture = m_picture.Box().Owner();
    if (m_mask->id == 0) {
        if (mask) {
            const size_t place = mask.Box().Owner().SiblingIndex();
            picture.SetParent(&transform->Owner());
            picture.SetSiblingIndex(place);
            mask.Destroy();
        }
        return;
    }
    const RJImage::SpritePtr sprite = m_mask->texture.GetTexture(m_mask->id);
    if (!sprite)
        return Changed();
    if (!mask) {
        // In the picture's place, below the control's children.
        const size_t place = picture.SiblingIndex();
        mask.Create("Mask", *transform);
        mask.Box().Owner().SetSiblingIndex(place);
        mask.Box().Owner().Add<engine::ui::ShapeMask>()->SetShowsGraphic(false);
        picture.SetParent(&mask.Box().Owner());
    }
    mask.ShowSprite(sprite);
    mask.UseSpriteSize();
}

void EnableAnimate(const RDWndBase& window, std::string_view image, bool on)
{
    auto* picture = window.Part<RDWndImage>(image);
    if (!picture || (!on && !picture->GetVisibleM()))
        return;
    picture->SetAnimateEnable(true);
    picture->SetVisibleM(on);
}

bool CheckAnimateEnd(const RDWndBase& window, std::string_view image, bool hides)
{
    const auto* picture = window.Part<RDWndImage>(image);
    const bool isOver = picture && picture->GetVisibleM() && picture->IsAtLastFrame();
    if (isOver && hides)
        EnableAnimate(window, image, false);
    return isOver;
}
