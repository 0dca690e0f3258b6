// The picture that windows draw with. Beside the plain kinds of engine::ui::Image it shows a part of its sprite, a
// frame made of nine sprites, a bar over its background, or its sprite tiled over the whole area. All sprites of one
// picture lie on one texture, as those of an atlas do.
#pragma once

#include "engine/ui/image.h"

#include <array>
#include <memory>

class RJImage : public engine::ui::Image {
public:
    using SpritePtr = std::shared_ptr<engine::Sprite>;

    // The sides of the drawn part as shares of the sprite, counted from the pivot, y downwards.
    struct DrawRect {
        float x = 0, y = 0, w = 1, h = 1;
        friend bool operator==(const DrawRect&, const DrawRect&) = default;
    };
    // Stays until Clear.
    void SetDrawRect(float startX, float startY, float width, float height);
    void SetDrawWhole();

    // Its left upper corner is the sprite set before. Edges and middle are stretched, or tiled with `repeat`.
    void SetAroundImage(SpritePtr rightUp, SpritePtr leftDown, SpritePtr rightDown, SpritePtr mid, SpritePtr up,
                        SpritePtr down, SpritePtr left, SpritePtr right, bool repeat);
    // The sprite set before is the background; the fill amount says how much of the bar is seen.
    void SetHpImage(SpritePtr fill);
    void SetDrawFlat();
    // Back to the plain picture. Flat stays flat.
    void Clear();
    // The same for flat ones too.
    void SetPlain();

protected:
    void FillMesh(engine::Mesh& mesh) override;

private:
    // Which sides of a sprite stay when its piece is smaller than it.
    enum Keep : uint8_t { KeepNone = 0, KeepLeft = 1, KeepRight = 2, KeepUp = 4, KeepDown = 8 };
    enum Part { RightUp, LeftDown, RightDown, Mid, Up, Down, Left, Right, PartCount };
    struct Piece; // in layout space: from the pivot, y downwards

    bool DrawRectMesh(engine::Mesh& mesh) const;
    bool AroundMesh(engine::Mesh& mesh) const;
    bool HpMesh(engine::Mesh& mesh) const;
    bool DrawFlatMesh(engine::Mesh& mesh) const;
    void AddRectSprite(engine::Mesh& mesh, const Piece& piece) const;
    void AddRectRepeatSprite(engine::Mesh& mesh, const Piece& piece) const;
    void AddFlatSprite(engine::Mesh& mesh, const Piece& piece) const;
    void AddQuad(engine::Mesh& mesh, const engine::Rect& place, const engine::Rect& uv) const;

    bool m_isDrawRect = false;
    bool m_isHp = false;
    bool m_isAround = false;
    bool m_isDrawFlat = false;
    bool m_Repeat = false;
    DrawRect m_FillDrawRect;
    std::array<SpritePtr, PartCount> m_parts; // the bar keeps its fill in Up
};
