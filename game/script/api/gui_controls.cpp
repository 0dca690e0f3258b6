// GUI: buttons, check boxes, images, sliders and windows with a cut-out shape. Scales are ten-thousandths.
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_dialog.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/controls/wnd_slider.h"
#include "game/script/api/window_arguments.h"

#include <cmath>
#include <numbers>

namespace {

constexpr float kUnit = 10000;

// Cut, but what scripts set comes back as it was.
int Whole(float value)
{
    return int(value + std::copysign(0.01f, value));
}

int ToUnits(float value)
{
    return Whole(value * kUnit);
}

float Radians(int degrees)
{
    return float(degrees) * std::numbers::pi_v<float> / 180;
}

void SetScaleAndAngle(Wnd<RDWndImage> image, int x, int y, int degrees)
{
    image->SetImageScale(float(x) / kUnit, float(y) / kUnit, Radians(degrees));
}

void SetFrame(Wnd<RDWndImage> image, uint32_t leftUp, uint32_t rightUp, uint32_t leftDown, uint32_t rightDown,
              uint32_t mid, uint32_t up, uint32_t down, uint32_t left, uint32_t right, bool scale)
{
    image->SetAroundImage(leftUp, rightUp, leftDown, rightDown, mid, up, down, left, right, !scale);
}

const GuiMembers s_buttons = {
    Member("ButtonCreate",
           [](Root0 parent, TextOrNil ID, int64_t image, int x, int y) {
               if (!ID.data())
                   return 0;
               return (new RDWndButton(std::string(ID), parent.window, image, x, y, RDWndBase::RD_INT_INF,
                                       RDWndBase::RD_INT_INF))
                   ->GetGUIID();
           }),
    GuiAndUi<&RDWndButton::SetIsActivePageBtn>("ButtonSetIsActivePageBtn"),
    GuiAndUi<&RDWndButton::GetIsActivePageBtn>("ButtonGetIsActivePageBtn"),
    Gui<&RDWndButton::SetIsActiveBtn>("ButtonSetIsActiveBtn"),
    Gui<&RDWndButton::GetIsActiveBtn>("ButtonGetIsActiveBtn"),
    GuiAndUi<&RDWndButton::SetButtonShine>("ButtonSetShine"),
    Gui<&RDWndButton::GetButtonShine>("ButtonGetShine"),
    Gui<&RDWndButton::SetButtonShineGradient>("ButtonSetShineGradient"),
    Gui<&RDWndButton::SetButtonDownTextPosChange>("ButtonSetDownTextPosChange"),
    Gui<&RDWndButton::GetButtonDownTextPosChange>("ButtonGetDownTextPosChange").Else(true),
    Gui<&RDWndBase::SetFontIDM, RDWndButton>("ButtonSetTextFont"),
    Gui<&RDWndBase::GetFontIDM, RDWndButton>("ButtonGetTextFont").Else("system"),
    Gui<&RDWndButton::SetIsShowDisableBtn>("ButtonSetShowDisable"),
    Gui<&RDWndButton::GetIsShowDisableBtn>("ButtonGetShowDisable"),
    Gui<&RDWndButton::SetDrawPostTexture>("ButtonSetDrawPostTexture"),
    Gui<&RDWndButton::GetDrawPostTexture>("ButtonGetDrawPostTexture"),
    Gui<&RDWndButton::SetDrawPostTextureOffset>("ButtonSetDrawPostTextureOffset"),
    Gui<&RDWndButton::SetDrawPostTextureScale>("ButtonSetDrawPostTextureScale"),
    Gui<&RDWndButton::SetStatusColor>("ButtonSetStateTextColor"),
    Gui<&RDWndButton::SetStatusImageIndex>("ButtonSetImageIndex"),
    Gui<&RDWndButton::SetCheckPointType>("ButtonSetCheckPoint"),
    Gui<&RDWndButton::GetCheckPointType>("ButtonGetCheckPoint"),
    Gui<&RDWndButton::ButtonSetSelectRange>("ButtonSetSelectRange"),
    Gui<&RDWndButton::SetTextCanOverflow>("ButtonSetTextCanOverflow"),
    Gui<&RDWndButton::SetDrawCenter>("ButtonSetDrawCenter"),
    Gui<&RDWndButton::GetDrawCenter>("ButtonGetDrawCenter"),
    Member("ButtonSetScale",
           [](Wnd<RDWndButton> button, int x, int y) { button->ButtonSetScale(float(x) / kUnit, float(y) / kUnit); }),
    Member("ButtonGetScale",
           [](Wnd<RDWndButton> button) {
               return ReturnTable(ToUnits(button->GetScaleM().x), ToUnits(button->GetScaleM().y));
           }),
    Member("ButtonSetRotate",
           [](Wnd<RDWndButton> button, bool on, int degrees) { button->SetRotateImage(on, Radians(degrees)); }),
    Member("ButtonSetMoveToActionTop", [](Wnd<>) {}),
};

const GuiMembers s_checks = {
    Member("CheckBoxCreate",
           [](Root0 parent, TextOrNil ID, int64_t image, std::string title, int x, int y) {
               if (!ID.data())
                   return 0;
               return (new RDWndCheck(std::string(ID), parent.window, image, std::move(title), x, y))->GetGUIID();
           }),
    Gui<&RDWndCheck::SetCheckM>("CheckBoxSetCheck"),
    Gui<&RDWndCheck::GetCheckM>("CheckBoxGetCheck"),
    Gui<&RDWndCheck::SetAutoChange>("CheckBoxSetAutoChange"),
    Gui<&RDWndCheck::GetAutoChange>("CheckBoxGetAutoChange"),
    Gui<&RDWndCheck::SetText>("CheckBoxSetText"),
    Member("CheckBoxSetImageScale",
           [](Wnd<RDWndCheck> check, int x, int y) { check->SetImageScale(float(x) / kUnit, float(y) / kUnit); }),
    Gui<&RDWndCheck::SetCenterTextVertically>("CheckBoxSetCenterTextVertically"),
    Gui<&RDWndBase::SetFontIDM, RDWndCheck>("CheckBoxSetFontM"),
    Gui<&RDWndBase::GetFontIDM, RDWndCheck>("CheckBoxGetFontM"),
};

const GuiMembers s_images = {
    Member("ImageCreate",
           [](Root0 parent, TextOrNil ID, int64_t image, int x, int y) {
               return ID.data() ? (new RDWndImage(std::string(ID), parent.window, image, x, y))->GetGUIID() : 0;
           }),
    GuiAndUi<&RDWndBase::GetImageID, RDWndImage>("ImageGetImageID"),
    GuiAndUi<&RDWndImage::SetImageColor>("ImageSetColor"),
    GuiAndUi<&RDWndImage::GetImageColor>("ImageGetColor"),
    GuiAndUi<&RDWndImage::SetImageAlpha>("ImageSetAlpha"),
    GuiAndUi<&RDWndImage::GetImageAlpha>("ImageGetAlpha"),
    GuiAndUi<&RDWndImage::SetFitSize>("ImageSetFitSize"),
    Gui<&RDWndImage::GetFitSize>("ImageGetFitSize"),
    GuiAndUi<&RDWndImage::SetImageParam>("ImageSetParam"),
    Gui<&RDWndImage::GetImageParam>("ImageGetParam"),
    GuiAndUi<&RDWndImage::SetCheckTexturePoint>("ImageSetCheckPoint"),
    Gui<&RDWndImage::GetCheckTexturePoint>("ImageGetCheckPoint"),
    GuiAndUi<&RDWndImage::SetGrayImage>("ImageSetGray"),
    Gui<&RDWndImage::GetGrayImage>("ImageGetGray"),
    GuiAndUi<&RDWndImage::SetRendrState>("ImageSetRenderState"),
    Gui<&RDWndImage::GetRendrState>("ImageGetRenderState").Else(-1),
    GuiAndUi<&RDWndImage::SetDrawCenter>("ImageSetDrawCenter"),
    Gui<&RDWndImage::GetDrawCenter>("ImageGetDrawCenter"),
    Gui<&RDWndImage::SetFixedDrawCenter>("ImageSetFixedDrawCenter"),
    Member("ImageSetAroundImage",
           [](Wnd<RDWndImage> image, uint32_t leftUp, uint32_t rightUp, uint32_t leftDown, uint32_t rightDown,
              uint32_t mid, uint32_t up, uint32_t down, uint32_t left, uint32_t right) {
               SetFrame(image, leftUp, rightUp, leftDown, rightDown, mid, up, down, left, right, true);
           }),
    Member("ImageSetAroundImageEx", SetFrame),
    Member("ImageSetAnimateEnable",
           [](Wnd<RDWndImage> image, bool on, int speed) { image->SetAnimateEnable(on, speed); }),
    Member("ImageSetAnimate",
           [](Wnd<RDWndImage> image, int speed, int cycles, std::string callback) {
               image->SetAnimateEnable(true, speed, cycles, std::move(callback));
           }),
    Gui<&RDWndImage::SetImageAnim>("ImageSetImageAnim"),
    Member("ImageSetImageRoteAnim",
           [](Wnd<RDWndImage> image, int step, int speed, int type) { image->SetImageRoteAnim(speed, step, type); }),
    Member("ImageSetTransfrom", SetScaleAndAngle),
    Member("ImageSetTransfromplus",
           [](Wnd<RDWndImage> image, int x, int y, int degrees) {
               SetScaleAndAngle(image, x, y, degrees);
               image->SetUseRotate(true);
           }),
    Member("ImageGetTransfrom",
           [](Wnd<RDWndImage> image) {
               return ReturnTable(ToUnits(image->GetScaleM().x), ToUnits(image->GetScaleM().y),
                                  Whole(image->GetImageRotation() * 180 / std::numbers::pi_v<float>));
           }),
    Gui<&RDWndImage::SetDrawRect>("ImageSetDrawRect"),
    Gui<&RDWndImage::SetClipRect>("ImageSetClipRect"),
    Member("ImageSetClipAnim", [](Wnd<RDWndImage> image, float startX, float startY, float endX, float endY,
                                  float speed) { image->SetClipAnim({startX, startY}, {endX, endY}, speed); }),
    Member("ImageSetCenter", [](Wnd<RDWndImage> image, int on, int x, int y) { image->SetCenter(on != 0, x, y); }),
    Gui<&RDWndImage::SetMaskTextureID>("ImageSetMaskTextureID"),
    Gui<&RDWndImage::SetFlip>("ImageSetFlip"),
    Gui<&RDWndImage::SetCenterDisplay>("ImageSetCenterDisplay"),
    Member("ImageSetDrawFlat", [](Wnd<RDWndImage> image) { image->SetImageDrawType(RDWndImage::image_flat); }),
    Gui<&RDWndImage::GenerateQrCode>("ImageGenerateQrcode"),
};

const GuiMembers s_sliders = {
    Member("SlideCreate",
           [](Root0 parent, TextOrNil ID, int64_t back, int64_t slide, int64_t thumb, int x, int y, int width,
              int height) {
               if (!ID.data())
                   return 0;
               return (new RDWndSlider(std::string(ID), parent.window, back, slide, thumb, x, y, width, height))
                   ->GetGUIID();
           }),
    Gui<&RDWndSlider::SetThumbOffset>("SetSlideThumbOffset"),
    Gui<&RDWndSlider::SetPercent>("SlideSetPercent"),
    Gui<&RDWndSlider::GetPercent>("SlideGetPercent"),
};

const GuiMembers s_clippings = {
    Member("ClippingCreate",
           [](Root0 parent, TextOrNil ID, int64_t shape, int x, int y) {
               return ID.data() ? (new RDWndClipping(std::string(ID), parent.window, shape, x, y))->GetGUIID() : 0;
           }),
    Gui<&RDWndClipping::Debug>("ClippingDebug"),
    Member("ClippingSetAlphaThreshold", [](Wnd<>, float) {}),
    Member("ClippingSetInverted", [](Wnd<>, bool) {}),
};

// Named after controls, but for windows of any kind.
const GuiMembers s_any = {
    Gui<&RDWndBase::SetTextColorM>("EditSetTextColor"),
    Gui<&RDWndBase::SetFontIDM>("EditSetFontM"),
    Member("EditSetCurSorHeight", [](int, int) {}),
};

} // namespace
