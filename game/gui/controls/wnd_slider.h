// A value from 0 to 100 that is set by dragging: a back, its filled part, and a thumb at the end of that.
#pragma once

#include "game/gui/image_part.h"
#include "game/gui/wnd_base.h"

class RDWndSlider : public RDWndBase {
public:
    // Presses count a little way around it too.
    static constexpr int EXT_SIZE_X = 15;
    static constexpr int EXT_SIZE_Y = 10;

    RDWndSlider(std::string ID, RDWndBase* parent, int64_t backImage, int64_t slideImage, int64_t thumbImage, int x,
                int y, int width, int height, uint32_t flags = 0);

    // Neither clamps nor raises anything.
    void SetPercent(int percent) { m_percent = percent; }
    int GetPercent() const { return m_percent; }
    // y counts upwards. With `useScale` the pictures are stretched to the control's size.
    void SetThumbOffset(int x, int y, bool useScale);
    // Called with the value while it is dragged and at the release.
    void SetOnSlideChange(EventHandler handler);

    bool PtInWindowM(int x, int y) override;
    bool PostMessageM(int msg, uint32_t flags, float x, float y, int touchID) override;

protected:
    void OnCreate() override;
    void HighDrawM() override;

private:
    void SetFromX(int x);

    TexturePtr m_Texture;
    ImagePart m_back, m_slide, m_thumb;
    int64_t m_backImageID, m_slideImageID, m_thumbImageID;
    int m_percent = 0;
    int m_ThumbOffsetX = 0, m_ThumbOffsetY = 0;
    bool m_UseScale = false;
    bool m_lbuttonDown = false;
};
