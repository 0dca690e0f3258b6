// A picture: still or moving, a frame of nine parts, tiled, tinted, turned, a part of it, or cut out by a mask. Many
// other controls are made of it.
//
// What is set is only noted; the next pass draws it, and passes without news cost nothing.
#pragma once

#include "game/gui/image_part.h"
#include "game/gui/wnd_base.h"

#include <array>
#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

class RDWndImage : public RDWndBase {
public:
    enum ImageType { image_normal, image_animi, image_around, image_flat, image_trace };

    // A known picture gives the size.
    RDWndImage(std::string ID, RDWndBase* parent, int64_t imageId, int x, int y);
    RDWndImage(std::string ID, RDWndBase* parent, int64_t imageId, const RDColor& color, int x, int y, int width,
               int height, uint32_t flags = 0);
    ~RDWndImage() override;

    // ---- What is shown

    void SetImageID(int64_t id) override;
    void SetImageDrawType(int type);
    // Edges and middle are stretched, or tiled with `repeat`.
    void SetAroundImage(int64_t leftUp, int64_t rightUp, int64_t leftDown, int64_t rightDown, int64_t mid, int64_t up,
                        int64_t down, int64_t left, int64_t right, bool repeat = false);
    // The nine as a text with commas. Another number of them changes nothing.
    void SetAroundImage(std::string_view ids);
    // Of nine pictures in that order, the ids from this one on.
    void SetAroundImage(int64_t first);
    // Only what has the mask's shape is seen; 0 ends it.
    void SetMaskTextureID(int64_t id);
    // PNG or JPEG bytes, shown while the image id is 0. The control grows to that size, but for one that stretches its
    // pictures.
    void SetDrawData(std::string_view bytes);
    bool GenerateQrCode(const std::string& text);
    void ClearDrawSprite();

    // Frames are the ids from the image id on. At the end of so many rounds (0: never) the callback says what happens:
    // empty closes the control, "0" stops, anything else is run as a script.
    void SetAnimateEnable(bool on, int speed = 0, int cycles = 0, std::string callback = {});
    bool IsAnimating() const { return m_AnimiSpeed != 0; }
    // Of a moving picture that plays by itself.
    bool IsAtLastFrame() const { return m_Texture.GetFrameNum() == int(m_Texture.GetCurCount()) + 1; }
    // Milliseconds for a frame; 1 goes round, 2 closes the control at the end, 3 stops there, 4 counts its rounds.
    void SetImageAnim(int speed, int type);
    // Turns it by so many ten-thousandths of a turn at each step; 1 goes on, 2 makes one turn.
    void SetImageRoteAnim(int stepMs, int stepSize, int type);

    // ---- On its way along points, in the draw type image_trace. Each is reached after a wait, in so many
    // milliseconds; meanwhile it fades or grows, in or out. Texts on it do the same.

    enum AnimState : int { Standby = 0, Fade = 1, ScaleX = 4, ScaleY = 8 };
    void AddTracePoint(float x, float y, int duration, bool fadeIn, int wait, int states);
    void ResetTracePoint();
    void SetTraceEndDelete(bool on); // it closes at the last one

    // ---- How it looks

    void SetImageColor(uint32_t argb);
    uint32_t GetImageColor() const { return m_ImageColor.Color(); }
    void SetImageAlpha(int alpha); // 0 to 255
    int GetImageAlpha() const { return int(m_ImageColor.GetColor().a * 255); }
    void SetGrayImage(bool gray) { Set(m_IsGrayImage, gray); }
    bool GetGrayImage() const { return m_IsGrayImage; }
    // Stretched to the control, which else takes the picture's size.
    void SetFitSize(bool fit) { Set(m_FitSize, fit); }
    bool GetFitSize() const { return m_FitSize; }
    void SetFlip(bool x, bool y);
    // Radians, clockwise.
    virtual void SetImageScale(float scaleX, float scaleY, float rotation = 0);
    glm::vec2 GetScaleM() const override { return {m_ScaleX, m_ScaleY}; }
    float GetImageRotation() const { return m_Rotation; }

    // Around the control's middle, which scaling and turning keep in place.
    void SetDrawCenter(bool on) { Set(m_DrawCenter, on); }
    bool GetDrawCenter() const { return m_DrawCenter; }
    // The picture's middle lies on the control's upper left corner.
    void SetFixedDrawCenter(bool on);
    // Scales and turns about that point, in ten-thousandths of width and height.
    void SetCenter(bool enable, int x, int y);
    // In the middle of a larger control.
    void SetCenterDisplay(bool on) { Set(m_isCentred, on); }

    // Shares of the picture that are drawn, from its upper left corner.
    void SetDrawRect(float startX, float endX, float startY, float endY);
    void SetClipRect(float startX, float endX, float startY, float endY) { SetDrawRect(startX, endX, startY, endY); }

    // ---- Size and presses

    void SetSizeM(int width, int height) override;
    RDSize GetContentSize() override;
    bool PtInWindowM(int x, int y) override;
    bool Cull() override;
    // Presses follow scale and rotation.
    void SetUseRotate(bool on) { m_UseRotate = on; }

    // ---- Kept for owners and scripts

    void SetImageParam(int value) { m_ImageParam = value; }
    int GetImageParam() const { return m_ImageParam; }
    void SetCheckTexturePoint(int value) { m_CheckTexturZoneType = value; }
    int GetCheckTexturePoint() const { return m_CheckTexturZoneType; }
    void SetClipAnim(glm::vec2 /*start*/, glm::vec2 /*end*/, float /*speed*/) {} // nothing moves by it
    void SetRendrState(int value) { m_RenderState = value; }
    int GetRendrState() const { return m_RenderState; }

    UIWndProperty GetUIWndProperty() const override;

protected:
    void OnCreate() override;
    void HighDrawM() override;
    void DrawPos() override;
    void OnSizeChanged() override { Changed(); }

    // Draw anew in the next pass.
    void Changed() { m_isStale = true; }
    template <class Value>
    void Set(Value& mine, const Value& value)
    {
        if (mine == value)
            return;
        mine = value;
        Changed();
    }
    TexturePtr& GetTexturePtr() { return m_Texture; }
    // The same scale and angle for another part; mirrored as the picture is.
    void SetScaleAndAngle(engine::ui::Box& box, float scaleX, float scaleY, float rotation) const;

    ImagePart m_picture; // on the component object
    int m_CheckTexturZoneType = 1;

private:
    void Init(int64_t imageId, int x, int y, int width, int height);
    bool IsAnimated() const { return m_ImageType == image_animi || m_AnimiSpeed != 0; }
    void UpdataImageData();
    void UpdataImageTweenParam();
    void StepFrame();
    void EndAnimation();
    void StepRotation();

    void Draw();
    void DrawNormal();
    void PlaceAroundMiddle();
    void PlaceAtCorner(RDSize picture);
    void DrawScale();
    void DrawAround();
    void DrawFlat();
    void DrawTrace();
    void SetTraceLook(int states, float part);
    void DrawMask();
    void PlacePicture(glm::vec2 pivot, float x, float y);
    void FillControl();
    void UseSprite(RJImage::SpritePtr sprite);

    bool IsScaled() const;
    void MapWndPos(int& x, int& y) const;
    bool ImagePtInWindowM(int x, int y) const;

    TexturePtr m_Texture;
    RDColor m_ImageColor{0xffffffff};
    int m_ImageType = image_normal;
    bool m_isStale = true;
    bool m_ImageUpdata = false; // has its picture's size
    bool m_FitSize = false;
    bool m_IsGrayImage = false;
    bool m_DrawCenter = false;
    bool m_bFixCenterDraw = false;
    bool m_isCentred = false;
    bool m_AnchorEnable = false;
    int m_AnchorPosX = 0, m_AnchorPosY = 0;
    bool m_bFlippedX = false, m_bFlippedY = false;
    bool m_UseRotate = false;
    float m_ScaleX = 1, m_ScaleY = 1;
    glm::vec2 m_OriginScale{1}; // as set; a way scales between none and it
    float m_Rotation = 0;       // as set
    float m_turn = 0;           // as drawn, with the animation
    RJImage::DrawRect m_DrawRect;
    glm::vec2 m_place{0}; // of the picture in the control
    int m_drawnType = image_normal;

    int m_ImageParam = -1;
    int m_RenderState = 0;

    uint32_t m_CurFrame = 0;
    uint32_t m_AnimiCount = 0; // 0: not counted yet
    uint32_t m_AnimiUpdataTick = 0;
    int m_AnimiSpeed = 0;
    int m_AnimiType = 0;
    int m_AniCycleCount = 0;
    std::string m_AnimCallBackFunc;

    int m_RoteUpdataSpeed = 0, m_RoteAnimiType = 0, m_RoteAnimiSpeed = 0;
    int m_RoteAnimiData = 0; // ten-thousandths of a turn
    uint32_t m_RoteAnimiUpdataTick = 0;

    struct Trace {
        struct Point {
            glm::vec2 goal{0};
            int wait = 0, duration = 0; // milliseconds
            int states = Standby;
            bool fadeIn = false;
        };
        std::deque<Point> points;                // the first one is the next
        glm::vec2 from{0};                       // where the way to it begins
        uint32_t waitsSince = 0, movesSince = 0; // game clock
        bool closesAtEnd = false;
    };
    std::unique_ptr<Trace> m_trace;
    std::unique_ptr<NineImages> m_around;
    struct Mask {
        TexturePtr texture;
        int64_t id = 0;
        ImagePart part;
    };
    std::unique_ptr<Mask> m_mask;
    RJImage::SpritePtr m_DrawSprite; // without an id
    bool m_fitsDrawSprite = false;   // stretched, whatever m_FitSize says
    RDSize m_OldSize;                // as it was set, before it grew to such a picture
};

// A picture among the window's children that plays now and then: starts it anew and shows it, or hides it.
void EnableAnimate(const RDWndBase& window, std::string_view image, bool on);
// Whether it was played to its end. `hides` it then.
bool CheckAnimateEnd(const RDWndBase& window, std::string_view image, bool hides);
