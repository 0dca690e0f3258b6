// The map in the corner: the surroundings of the player, with dots for who is near. A tap on it walks there.
//
// Its picture is the whole map's; the view shows the part around the player, held back at the map's edges. All that
// lies in the view is placed by one point, the picture's corner, so a step of the player only moves it.
#pragma once

#include "game/gui/image_part.h"
#include "game/scene/map_layer.h"
#include "game/scene/tile.h"
#include "game/windows/main/hud_window.h"

#include "engine/core/object.h"
#include "engine/ui/mask.h"

#include <cstdint>
#include <string>
#include <vector>

class LittleMap : public HudWindow {
public:
    LittleMap(const std::string& ID, RDWndBase* parent);

    // The view takes that picture's shape, and shows the other one above all; 0 is none.
    void SetMaskImageID(int64_t id) { m_MaskImageID = id; }
    void SetHighlightImageID(int64_t id, int x, int y);
    static void ShowNpc(bool on) { m_ShowNpc = on; }

    void UpDatedataM() override;
    bool PtInWindowM(int, int) override { return false; } // only its controls are touched

protected:
    void DrawPostM() override;

private:
    void Fold();
    void ShowNetwork();
    void ShowPlace();
    void Walk(RDPoint tapped);

    // ---- The view

    RDWndBase* Host() const;
    bool BuildView();
    bool ReadPicture(); // false until it is there
    void MoveView(ServerTile self);
    void MarkRoles();
    void AddDot(const Role& role, const RDColor& colour, int& count);
    RDPoint PixelOf(ServerTile tile) const; // of the picture

    bool m_LittleMapShow = true;
    int m_UpdataCount = 0;
    uint32_t m_pingTick = 0;
    std::string m_shownName;
    Tile m_PlayerOldTile = Tile::invalid;

    TexturePtr m_Texture;
    int64_t m_MaskImageID = 0, m_HighlightImageID = 0;
    RDPoint m_highlightAt;
    ImagePart m_clip, m_back, m_map, m_self, m_highlight;
    engine::Ref<engine::ui::ShapeMask> m_shape;
    engine::Ref<MapLayer> m_dots;
    std::vector<MapDot> m_drawn, m_next; // the same dots aren't drawn anew

    RDSize m_picture;
    glm::vec2 m_perTile{0}; // pixels
    RDPoint m_margin;       // around the tiles
    RDPoint m_corner;       // of the picture, in the view

    static inline bool m_ShowNpc = false;
};
