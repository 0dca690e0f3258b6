// The push button: a picture and a caption colour for each state. Clicks come as events of the window base.
#pragma once

#include "game/gui/image_part.h"
#include "game/gui/text_part.h"
#include "game/gui/wnd_base.h"

#include <array>
#include <memory>

enum ButtonStatus : int { status_normal, status_mouseOn, status_down, status_disable };

class RDWndButton : public RDWndBase {
public:
    static constexpr int kStatusCount = 4;

    // Takes the size of its normal picture once that is known; one without keeps the given size.
    RDWndButton(std::string ID, RDWndBase* parent, int64_t image, int x, int y, int width, int height,
                uint32_t flags = 0);

    // ---- Pictures: the states have the base id and the ids behind it

    void SetImageID(int64_t id) override;
    void SetTexture(int status, int64_t id);
    // How far behind the base id each state's picture is.
    void SetStatusImageIndex(int normal, int mouseOn, int down, int disable);
    void SetOneState(); // the normal picture for all
    // What is shown without any picture.
    void SetBackFillColor(const RDColor& colour) { m_BackFillColor = colour; }
    void ButtonSetScale(float x, float y);
    void SetRotateImage(bool on, float radians);
    // Off, picture and caption are laid out from the upper left corner.
    void SetDrawCenter(bool on) { m_DrawCenter = on; }
    bool GetDrawCenter() const { return m_DrawCenter; }

    // A picture above all; 0 takes it away. The offset is from the middle, y up.
    void SetDrawPostTexture(int64_t id) { m_DrawPostTextureID = id; }
    int64_t GetDrawPostTexture() const { return m_DrawPostTextureID; }
    void SetDrawPostTextureOffset(int x, int y);
    void SetDrawPostTextureScale(float x, float y);

    // ---- Looks that hold whatever the pointer does

    void SetIsActivePageBtn(bool on) { m_bIsActivePageBtn = on; } // the chosen page: always pressed
    bool GetIsActivePageBtn() const { return m_bIsActivePageBtn; }
    void SetIsActiveBtn(bool on) { m_bIsActiveBtn = on; } // as if the pointer were on it
    bool GetIsActiveBtn() const { return m_bIsActiveBtn; }
    void SetIsShowDisableBtn(bool on) { m_bIsShowDisableBtn = on; }
    bool GetIsShowDisableBtn() const { return m_bIsShowDisableBtn; }
    // Grows brighter and darker, by so much of 255 in each pass.
    void SetButtonShine(bool on);
    bool GetButtonShine() const { return m_ButtonShine; }
    void SetButtonShineGradient(int step) { m_ShineGradientPerframe = step; }

    // ---- Caption

    using RDWndBase::SetTextColorM;
    void SetTextColorM(uint32_t argb) override; // of all states
    void SetStatusColor(int status, uint32_t argb);
    void SetButtonDownTextPosChange(bool on) { m_IsTextPosChange = on; }
    bool GetButtonDownTextPosChange() const { return m_IsTextPosChange; }
    // A caption that is too large may begin outside.
    void SetTextCanOverflow(bool on) { m_TextCanOverflow = on; }

    // ---- State and presses

    ButtonStatus GetButtonStatus() const { return m_ButtonStatus; }
    // A larger area around the button takes presses too.
    void ButtonSetSelectRange(int cx, int cy) { m_SelectRange = {cx, cy}; }
    bool PtInSelectRange(int x, int y) const;
    bool PtInWindowM(int x, int y) override;

    // Kept for scripts.
    void SetCheckPointType(int type) { m_CheckTexturZoneType = type; }
    int GetCheckPointType() const { return m_CheckTexturZoneType; }

    // ---- Layouts

    UIWndProperty GetUIWndProperty() const override;
    void UpdataByProperty(const UIWndProperty& record) override;
    bool IsParticipateParentCalcSize() const override;
    // The parent grows around the button when its size is known.
    void ImgUpdatedNtfParent() override { m_NtfParentCalcSize = true; }

    bool OnEnableM(bool enable) override;
    bool LButtonDownM(uint32_t flags, RDPoint point, int touchID) override;
    bool LButtonUpM(uint32_t flags, RDPoint point, int touchID) override;
    bool FocusOutM(uint32_t flags, RDPoint point) override;
    bool MouseInM(uint32_t flags, RDPoint point) override;
    bool MouseOutM(uint32_t flags, RDPoint point) override;
    bool MouseMoveM(uint32_t flags, RDPoint point) override;
    bool DragM(uint32_t flags, RDPoint point, int) override { return MouseMoveM(flags, point); }
    glm::vec2 GetScaleM() const override { return {m_ButtonScaleX, m_ButtonScaleY}; }

protected:
    void OnCreate() override;
    void HighDrawM() override;
    void LowDrawM() override;

    // What the normal state shows.
    virtual int64_t NormalImage() const { return m_StatusImage[status_normal]; }
    void ShowImage(int64_t id);
    bool HasObjects() const { return bool(m_image); }

private:
    void UpdataImageData();
    void InitialAppearance(int64_t base);
    void UpdateButtonSprite();
    void PlaceImage();
    void UpdateText();
    void UpdateDrawPostTexture();
    void Shine();
    bool IsHeld() const { return m_LBDownPos.x != RD_INT_INF; }
    void ChangeStatus(ButtonStatus status);
    int64_t ImageOf(ButtonStatus status) const { return m_StatusImage[status]; }
    RDPoint PtInRotateAngle(RDPoint point) const;

    TexturePtr m_Texture;
    ImagePart m_image;
    TextPart m_caption;
    ImagePart m_drawPost;
    std::unique_ptr<TexturePtr> m_DrawPostTexture;
    ButtonStatus m_ButtonStatus = status_normal;
    std::array<int64_t, kStatusCount> m_StatusImage{}; // 0 is none
    std::array<int, kStatusCount> m_StatusImageIndex{0, 1, 2, 3};
    std::array<RDColor, kStatusCount> m_StatusFontColor;
    RDSize m_SelectRange;
    RDColor m_BackFillColor;
    float m_ButtonScaleX = 1, m_ButtonScaleY = 1;
    float m_RotateAngle = 0; // radians, clockwise
    bool m_RotateImage = false;
    bool m_DrawCenter = true;
    bool m_ImageUpdata = false; // the states' pictures are known
    bool m_NtfParentCalcSize = false;
    bool m_bIsActivePageBtn = false;
    bool m_bIsActiveBtn = false;
    bool m_bIsShowDisableBtn = false;
    bool m_IsTextPosChange = true;
    bool m_TextCanOverflow = false;
    bool m_ButtonShine = false;
    bool m_isShining = false; // the picture has the shine's material
    bool m_AddShine = true;
    int m_ShineData = 0;
    int m_ShineGradientPerframe = 30;
    int m_CheckTexturZoneType = 0;
    int64_t m_DrawPostTextureID = 0;
    int m_DrawPostTextureOffsetX = 0, m_DrawPostTextureOffsetY = 0;
    float m_DrawPostTextureScaleX = 1, m_DrawPostTextureScaleY = 1;
};

// A button whose normal picture moves: so many ids from the base one, each for so many passes.
class RDWndAniButton : public RDWndButton {
public:
    RDWndAniButton(std::string ID, RDWndBase* parent, int64_t image, int x, int y, int width, int height,
                   uint32_t flags = 0);
    virtual void SetImageCount(int count) { m_ImageCount = count; }

protected:
    bool DrawM() override;
    int64_t NormalImage() const override;

private:
    bool IsMoving() const { return m_ImageCount > 0 && GetButtonStatus() == status_normal && HasObjects(); }

    int64_t m_ImageBase;
    uint32_t m_ImageIdx = 0;
    uint32_t m_SkipFramNum = 10;
    int m_ImageCount = 0;
};
