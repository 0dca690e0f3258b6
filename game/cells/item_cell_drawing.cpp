// What a cell is drawn of.
#include "game/base/timer_manager.h"
#include "game/cells/quality_colors.h"
#include "game/cells/wnd_item_ctrl.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/gui/color_utility.h"
#include "game/gui/convert_image_id.h"
#include "game/gui/gui_tuning.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/wnd_rest.h"
#include "game/index/font_config.h"
#include "game/stores/bag.h"
#include "game/stores/item_util.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int64_t kBetter = 1850400045, kLock = 1850400046, kCoolDown = 1850510000, kQuestionMark = 1990199999;
const RDColor kGreen(23, 226, 171, 255);

constexpr const char* kNames[] = {"Back",      "Lock",   "ColorRect",     "ColorBack",   "Icon",
                                  "Arrow",     "Bind",   "HighLight",     "RefineLevel", "CountText",
                                  "StateText", "Effect", "PrepareEffect", "DrawPost",    "CD"};

} // namespace

// ---- Parts

RDWndItemCtrl::Sprite RDWndItemCtrl::ShowImage(PartOrder part, int64_t id)
{
    if (id == 0) {
        HideImage(part);
        return nullptr;
    }
    TexturePtr& pictures = part == PartEffect                                     ? m_EffectTexture
                           : part == PartIcon && id == m_IconTexture.GetImageID() ? m_IconTexture
                                                                                  : m_ItemTexture;
    const TexturePtr::Sprite sprite = pictures.GetTexture(id);
    if (!sprite) { // the picture before stays until then
        m_waitsForPictures |= TexturePtr::CheckImageID(id);
        return nullptr;
    }
    ImagePart& image = m_images[part];
    if (!image) {
        image.Create(kNames[part], *ComponentTransform);
        SetLocalZOrder(&image.Box(), part);
    }
    image.ShowSprite(sprite);
    image.UseSpriteSize();
    return sprite.get();
}

void RDWndItemCtrl::HideImage(PartOrder part)
{
    if (m_images[part].HasSprite())
        m_images[part].ShowSprite(nullptr);
}

void RDWndItemCtrl::PutInMiddle(PartOrder part, glm::vec2 scale, float degrees)
{
    engine::ui::Box& box = m_images[part].Box();
    box.SetPivot(glm::vec2(0.5f));
    box.SetScale(scale);
    box.SetAngle(degrees);
    m_images[part].Place(float(m_UISize.cx) / 2, float(m_UISize.cy) / 2);
}

glm::vec2 RDWndItemCtrl::Fit(Sprite sprite) const
{
    const RDSize size = SizeOf(*sprite);
    return glm::vec2(m_UISize.cx, m_UISize.cy) / glm::max(glm::vec2(size.cx, size.cy), glm::vec2(1));
}

void RDWndItemCtrl::ShowText(PartOrder part, std::string_view text, const RDColor& color, int x, int y)
{
    std::unique_ptr<TextPart>& shown = m_texts[part];
    if (!shown) {
        if (text.empty())
            return;
        shown = std::make_unique<TextPart>();
        shown->Create(kNames[part], *ComponentTransform);
        SetLocalZOrder(&shown->Text().Box(), part);
    }
    shown->SetText(text);
    if (text.empty())
        return;
    shown->TakeLook(*this);
    shown->SetColour(color);
    shown->Place(x, y);
}

// ---- Passes

bool RDWndItemCtrl::HasNews(const ItemGUIData* slot) const
{
    return m_isChanged || m_waitsForPictures || m_shownSize != m_UISize || m_shownTint != GetImageColor() ||
           (slot ? m_shownVersion != GameItemData::Instance().Version() || !(*slot == m_shown)
                 : m_shown.Type != GUIITEM_NONE); // whoever owned the slot is gone
}

// Most cells of an open bag are as they were, and so many of them are open.
bool RDWndItemCtrl::DrawM()
{
    const bool isMarked = m_hasLooks || m_ActionRuns || m_UpdatePosition || m_UpdateWndOffset || m_UpdatePivot;
    if (m_rests && !isMarked && IsAsShown() && GetTexturePtr().GetImageID() == 0)
        return true;
    return RDWndImage::DrawM();
}

bool RDWndItemCtrl::IsAsShown() const
{
    return !m_UpdateSize && !m_RotationUpdate && !m_RenderTip && m_JsonGUID == 0 && !HasNews(GetItemData());
}

void RDWndItemCtrl::LowDrawM()
{
    KeepJsonItem();
    TellOfMoves(); // whoever hears of it may empty or close the cell
    if (m_RenderTip && !CheckDelayTip()) {
        m_RenderTip = false;
        const bool isDragging = MouseManager::Instance().HasMouseGUIItemData(); // another thing by now
        if (const ItemGUIData* const slot = GetItemData(); slot && !HasTips() && !isDragging)
            slot->IsItem() ? InitItemTip() : InitSkillTip();
    }
    const ItemGUIData* const slot = GetItemData();
    const bool isItemNew = m_shownVersion != GameItemData::Instance().Version();
    if (ComponentTransform && HasNews(slot)) {
        m_isChanged = m_waitsForPictures = false;
        DrawParts(slot);
        m_shownSize = m_UISize;
        m_shownTint = GetImageColor();
        m_shownVersion = GameItemData::Instance().Version();
        m_shown = {.Type = GUIITEM_NONE};
        if (slot)
            m_shown = *slot;
        m_waitsForPictures |= m_IconTexture.IsAminal() || m_EffectTexture.IsAminal(); // each pass has another one
    }
    m_rests = !m_isChanged && !m_waitsForPictures && !m_wear && !(slot && slot->InCDState) &&
              GetTexturePtr().GetImageID() == 0; // a picture of its own may move
    m_Flags = m_rests ? m_Flags | flg_wndBase_rests : m_Flags & ~flg_wndBase_rests;
    RDWndImage::LowDrawM();
    if (isItemNew)
        UpdateTips();
}

void RDWndItemCtrl::DrawParts(const ItemGUIData* slot)
{
    if (!slot) {
        for (int part = PartBack; part < PartEnd; ++part)
            HideImage(PartOrder(part));
        for (const PartOrder part : {PartState, PartCount, PartRefineLevel})
            ShowText(part, "", kGreen, 0, 0);
        m_wear.reset();
        return;
    }
    const ItemDB* const row =
        slot->IsItem() && slot->ItemID != 0 ? ItemDBMgr::Instance().Get(uint16_t(slot->ItemID)) : nullptr;
    m_ShowNum = row && row->Stack > 1;
    const QualityColorImageData* const quality = DrawQuality(*slot, row);
    DrawBack();
    DrawQualityImage(PartColorBack, quality ? &quality->bg_image : nullptr);
    if (!slot->Invalidate) {
        HideContent();
        HideImage(PartFront);
        HideImage(PartHighLight);
        if (ShowImage(PartLock, kLock))
            PutInMiddle(PartLock, glm::vec2(1));
    } else {
        HideImage(PartLock);
        DrawIcon(*slot);
        DrawFront();
        DrawHighlight();
    }
    DrawRefineLevel(*slot, row);
    DrawBindMark(*slot, row);
    DrawTint(*slot);
}

void RDWndItemCtrl::HideContent()
{
    for (const PartOrder part : {PartIcon, PartPrepareEffect, PartEffect})
        HideImage(part);
    ShowText(PartState, "", kGreen, 0, 0);
    ShowText(PartCount, "", kGreen, 0, 0);
}

// ---- Around the item

const QualityColorImageData* RDWndItemCtrl::DrawQuality(const ItemGUIData& slot, const ItemDB* row)
{
    if (!m_look.ShowQuality)
        return nullptr;
    const QualityColorImageData* const quality = row && m_look.ShowQualityBG ? QualityColors::Get(row->Color) : nullptr;
    DrawQualityImage(PartColorRect, quality ? &quality->rect_image : nullptr);

    const bool isBetter = row && m_look.ShowQualityArrow && BagTools::CompareBetter(slot.ItemGUID);
    const bool isShared = s_QualityArrow.ImageID != 0;
    const Sprite sprite = ShowImage(PartArrow, !isBetter ? 0 : isShared ? s_QualityArrow.ImageID : kBetter);
    if (!sprite)
        return quality;
    const RDSize size = SizeOf(*sprite);
    const RDPoint corner{m_UISize.cx - size.cx, m_UISize.cy - size.cy};
    m_images[PartArrow].Box().SetScale(isShared ? glm::vec2(s_QualityArrow.ScaleX, s_QualityArrow.ScaleY)
                                                : glm::vec2(1));
    const RDPoint offset = isShared ? RDPoint{s_QualityArrow.OffsetX, s_QualityArrow.OffsetY} : RDPoint{-2, -3};
    m_images[PartArrow].Place(float(corner.x + offset.x), float(corner.y + offset.y));
    return quality;
}

void RDWndItemCtrl::DrawQualityImage(PartOrder part, const QualityColorData* image)
{
    const Sprite sprite = ShowImage(part, image ? image->image : 0);
    if (!sprite)
        return;
    const glm::vec2 factors(image->width, image->height);
    const glm::vec2 fit = Fit(sprite);
    PutInMiddle(part, image->type == QualityColorType::ctrl_scale_factor ? factors * fit
                      : image->type == QualityColorType::image_scale_factor
                          ? factors
                          : factors * fit / glm::vec2(m_UISize.cx, m_UISize.cy));
}

void RDWndItemCtrl::DrawBack()
{
    const Sprite sprite = ShowImage(PartBack, m_look.BackImage);
    if (!sprite)
        return;
    const RDSize size = SizeOf(*sprite);
    const bool isAdapted = m_look.BackImageIsAdapt;
    if (m_look.Zoom != 1)
        return PutInMiddle(PartBack, m_look.Zoom * (isAdapted ? Fit(sprite) : glm::vec2(1)));
    m_images[PartBack].Box().SetPivot({0, 1});
    m_images[PartBack].Box().SetScale(isAdapted ? Fit(sprite) : glm::vec2(1));
    m_images[PartBack].Place(isAdapted ? 0 : float((m_UISize.cx - size.cx) / 2),
                             isAdapted ? 0 : float((m_UISize.cy - size.cy) / 2));
}

void RDWndItemCtrl::DrawFront()
{
    if (const Sprite sprite = ShowImage(PartFront, m_look.FrontImage)) {
        m_images[PartFront].Box().SetScale(Fit(sprite));
        m_images[PartFront].Place(float(m_look.FrontOffset.x), float(m_look.FrontOffset.y));
    }
}

void RDWndItemCtrl::DrawHighlight()
{
    const bool isLit = (m_MouseIn || m_bSelect) && m_look.BigIconType == 0 && m_look.DrawSelectImage;
    if (const Sprite sprite = ShowImage(PartHighLight, isLit ? m_look.HighlightImage : 0))
        PutInMiddle(PartHighLight, Fit(sprite));
}

void RDWndItemCtrl::DrawBindMark(const ItemGUIData& slot, const ItemDB* row)
{
    const protocol::ITEM_INFO_64* const item = row ? GameItemData::Instance().GetItemInfoByID(slot.ItemGUID) : nullptr;
    const bool isBound = row && (item ? item->is_bound != 0 : slot.IsShowBind);
    const Sprite sprite = ShowImage(PartBind, isBound && m_look.ShowLockImage ? s_ItemCtrlLock.ImageID : 0);
    if (!sprite)
        return;
    m_images[PartBind].Box().SetScale({s_ItemCtrlLock.ScaleX, s_ItemCtrlLock.ScaleY});
    m_images[PartBind].Place(float(s_ItemCtrlLock.OffsetX + 5),
                             float(m_UISize.cy + s_ItemCtrlLock.OffsetY - SizeOf(*sprite).cy));
}

// ---- The item

// Moving icons may have a scale of their own.
glm::vec2 RDWndItemCtrl::IconScale(int64_t id, Sprite sprite) const
{
    constexpr float kUsual = 64; // the size of moving icons
    if (!GetFitSize())
        return glm::vec2(1);
    const RDSize size = SizeOf(*sprite);
    const glm::vec2 picture = glm::max(glm::vec2(size.cx, size.cy), glm::vec2(1));
    const bool isFixed = m_look.IconSize.cx != -1 && m_look.IconSize.cy != -1;
    const glm::vec2 wanted(m_look.IconSize.cx, m_look.IconSize.cy);
    const bool canMove = id >= 1500000000 && id <= 1599999999;
    const auto own = canMove ? m_AnimIconScaleData.find(id / 10000) : m_AnimIconScaleData.end();
    if (own == m_AnimIconScaleData.end())
        return isFixed ? wanted / picture : Fit(sprite);
    if (!own->second.AutoAdapt)
        return glm::vec2(own->second.Scale);
    return isFixed ? own->second.Scale * wanted / kUsual : Fit(sprite) * picture / kUsual;
}

void RDWndItemCtrl::DrawIcon(const ItemGUIData& slot)
{
    int64_t id = ConvertImageId::GetSkillIconImageID(slot.ImageID);
    if (id != m_IconTexture.GetImageID()) {
        m_IconTexture.Clear(); // another cell may still show it
        m_IconTexture.SetImage(id);
    }
    if (id != 0 && GuiTuning::ItemCtrlIsShowQuestionMark && !m_IconTexture.GetTexture(id)) {
        m_waitsForPictures |= TexturePtr::CheckImageID(id);
        id = kQuestionMark;
    }
    if (id == 0)
        return HideContent();
    if (const Sprite sprite = ShowImage(PartIcon, id))
        PutInMiddle(PartIcon, m_look.Zoom * IconScale(id, sprite));
    else if (TexturePtr::CheckImageID(id))
        return HideContent(); // until it is there

    const bool isPrepared = slot.Type == GUIITEM_SKILL && m_PareparedState;
    if (ShowImage(PartPrepareEffect, isPrepared ? m_look.PreparedImage : 0))
        PutInMiddle(PartPrepareEffect, glm::vec2(m_look.Zoom));
    if (m_EffectTexture.GetImageID() != m_look.EffectImage)
        m_EffectTexture.SetImage(m_look.EffectImage);
    if (ShowImage(PartEffect, m_look.EffectImage))
        PutInMiddle(PartEffect, glm::vec2(m_look.EffectScale * m_look.Zoom));
    DrawStateText(slot);
    DrawCount(slot);
}

void RDWndItemCtrl::DrawStateText(const ItemGUIData& slot)
{
    std::string text;
    RDPoint place{6, 10};
    if (slot.IsItem()) {
        const GUIITEM_POS position = slot.GetItemPos();
        const bool isInStall = position == GAMESTALL_POS || position == VISITSTALL_POS;
        if (slot.ItemLock)
            text = "锁定";
        if (isInStall && (slot.ItemCount == 0 || slot.ItemLock))
            text = MultiLanguageManager::Instance().GetText(44);
        if (m_look.ItemType == 1 && m_look.InStall) {
            text = MultiLanguageManager::Instance().GetText(43);
            place.y = 30;
        }
    }
    if (const FontInfo font = ScopeFontM(); GuiTuning::ItemCtrlTextAutoFit)
        place = {(m_UISize.cx - font.GetStrWidth(text)) / 2, (m_UISize.cy - font.GetHeight()) / 2};
    ShowText(PartState, text, kGreen, place.x, place.y);
}

void RDWndItemCtrl::DrawCount(const ItemGUIData& slot)
{
    constexpr uint32_t kUnknown = 0xffff;
    const bool isShown = (slot.IsItem() && m_ShowNum && m_look.ShowItemCount) || slot.IsRoleIcon;
    if (!isShown || slot.ItemCount == 0 || slot.ItemCount == kUnknown)
        return ShowText(PartCount, "", kGreen, 0, 0);
    std::string text = std::to_string(slot.ItemCount);
    int x = m_UISize.cx - 6 - 9 * int(std::min<size_t>(text.size(), 5));
    RDColor color = ColorUtility::COLOR_GOLD;
    if (slot.IsNewCBG) {
        text = (slot.IsRoleIcon ? "等级" : "数量") + text;
        x += 15 - ScopeFontM().GetStrWidth(text);
        if (m_look.CountColor != 0)
            color = RDColor(m_look.CountColor);
    }
    ShowText(PartCount, text, color, x + m_look.Number.offsetX, m_UISize.cy - 20 + m_look.Number.offsetY);
    if (!m_look.Number.font.empty())
        m_texts[PartCount]->SetFont(m_look.Number.font, 0);
}

void RDWndItemCtrl::DrawRefineLevel(const ItemGUIData& slot, const ItemDB* row)
{
    const protocol::ITEM_INFO_64* const item = row && row->CanRefine && GuiTuning::ItemCtrlShowRefineLevel
                                                   ? GameItemData::Instance().GetItemInfoByID(slot.ItemGUID)
                                                   : nullptr;
    const int level = item ? ItemUtil::GetItemExt(item).RefineLevel : 0;
    const std::string text = level ? "+" + std::to_string(level) : "";
    ShowText(PartRefineLevel, text, kGreen, m_look.RefineLevelPos.x - ScopeFontM().GetStrWidth(text),
             m_look.RefineLevelPos.y);
}

// ---- Tint and cool-down

// Used up and locked things are dim; worn things that need repair pulse in yellow or red.
void RDWndItemCtrl::DrawTint(const ItemGUIData& slot)
{
    m_wear.reset();
    if (!m_images[PartIcon].HasSprite())
        return;
    const glm::vec4 tint = RDColor(GetImageColor()).GetColor();
    const bool isDim = m_look.IsDim || (slot.IsItem() && (slot.ItemCount == 0 || slot.ItemLock));
    m_images[PartIcon].Image().SetColour(isDim ? tint * glm::vec4(1, 1, 1, 100.f / 255) : tint);
    if (isDim || !slot.IsItem() || GetGrayImage())
        return;
    for (const EquimentDurabilityNotice& notice : GameItemData::Instance().GetBrokenEquimentList())
        if (notice.ItemGUID == slot.ItemGUID)
            m_wear = BagTools::GetYelloRedStatus(notice) == BagTools::Red ? RDColor(255, 0, 0, 255)
                                                                          : ColorUtility::COLOR_YELLOW;
}

void RDWndItemCtrl::HighDrawM()
{
    constexpr int kStep = 4, kMost = 100;
    if (m_wear && m_images[PartIcon].HasSprite()) {
        const float white = float(m_ShineData) / kMost;
        glm::vec4 color = m_wear->GetColor();
        for (int channel = 0; channel < 3; ++channel)
            color[channel] = white + color[channel] * (1 - white);
        m_images[PartIcon].Image().SetColour(color * RDColor(GetImageColor()).GetColor());
        m_ShineData = std::clamp(m_ShineData + (m_AddShine ? kStep : -kStep), 0, kMost);
        m_AddShine = m_ShineData == 0 || (m_AddShine && m_ShineData != kMost);
    }
    RDWndImage::HighDrawM();
}

void RDWndItemCtrl::DrawPostM()
{
    if (m_rests)
        return RDWndImage::DrawPostM();
    ItemGUIData* const slot = GetItemData();
    if (slot && slot->InCDState && slot->Invalidate && slot->ItemID != 0 && m_look.EnableCD)
        DrawCoolDown(*slot);
    else
        HideImage(PartCD);
    RDWndImage::DrawPostM();
}

void RDWndItemCtrl::DrawCoolDown(ItemGUIData& slot)
{
    if (!slot.IsCoolingDown()) {
        slot.InCDState = false;
        return HideImage(PartCD);
    }
    const Sprite sprite = ShowImage(PartCD, kCoolDown + m_look.PackageItem);
    if (!sprite)
        return;
    const uint32_t gone = TimerManager::Instance().g_curTime - slot.CDStartTick;
    RJImage& image = m_images[PartCD].Image();
    image.SetKind(engine::ui::ImageKind::Filled);
    image.SetFill(engine::ui::ImageFill::AroundCounterClockwise);
    image.SetFillAmount(1 - float(gone) / float(slot.CDTime));
    PutInMiddle(PartCD, Fit(sprite));
}
