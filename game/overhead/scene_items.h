// The leaves of what is drawn over heads: a picture, a line of text, and one of each that fade together.
#pragma once

#include "game/gui/color_utility.h"
#include "game/gui/texture_ptr.h"
#include "game/overhead/scene_base.h"

#include "engine/gfx/mesh.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

// By the ids of the interface's pictures. It is seen once it is loaded, and knows its size before.
class SceneImage : public SceneBase {
public:
    void SetImageID(int64_t id);
    int64_t GetImageID() const { return m_id; }
    // Corners from the left upper one on, then middle, upper, lower, left and right edge; they fill the size.
    void SetAroundImage(const std::array<int64_t, 9>& ids);
    void SetColor(const RDColor& colour);
    void SetPercent(float part); // 0 to 1, from the left
    float Percent() const { return m_part; }

protected:
    void DrawOwn(SceneSheet& sheet, const SceneSheet::Place& place, float alpha) override;

private:
    bool TakePictures();
    void MakeMesh();

    int64_t m_id = 0;
    std::array<int64_t, 9> m_around{}; // none when it is one picture
    RDColor m_colour = ColorUtility::COLOR_WHITE_CONST;
    float m_part = 1;

    TexturePtr m_textures;
    std::array<TexturePtr::Sprite, 9> m_sprites; // as drawn; one or all
    engine::Mesh m_mesh;                         // from the lower left corner
    RDSize m_madeSize;
    bool m_isMade = false;
};

// In the fonts that texts know by their names. Fonts of pictures draw digits and signs only, in their own colours.
class SceneText : public SceneBase {
public:
    void SetText(std::string_view text);
    const std::string& GetText() const { return m_text; }
    void SetColor(const RDColor& colour);
    const RDColor& Color() const { return m_colour; }
    void SetCurFont(std::string_view font);
    void SetTextAnchor(int anchor) { Set(m_anchor, anchor); } // in its area: 0 to 8, row by row from the upper left
    void SetUseTextGrow(bool glows);

protected:
    void DrawOwn(SceneSheet& sheet, const SceneSheet::Place& place, float alpha) override;

private:
    void Measure();
    void MakeMesh(float pixelsPerUnit);
    void MakeDigits(int64_t first);

    std::string m_text, m_font = "system";
    RDColor m_colour = ColorUtility::COLOR_WHITE_CONST;
    int m_anchor = 4;
    bool m_glows = true;

    engine::Mesh m_mesh; // from the upper left corner
    glm::vec2 m_extent{0};
    std::shared_ptr<engine::Texture> m_texture; // of digits
    std::unique_ptr<TexturePtr> m_digits;
    float m_madeScale = 0;
    uint32_t m_madeGlyphs = 0;
    bool m_isMade = false;
};

// A number and the label before it.
class SceneImageText : public SceneBase {
public:
    SceneImageText();
    SceneImage m_Hurt;
    SceneText m_Num;
};
