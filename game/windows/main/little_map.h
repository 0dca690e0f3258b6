// The map in the corner: the surroundings of the player, with dots for who is near. A tap on it walks there.
//
// The view shows the part of the map's picture around the player, held back at the map's edges.
#pragma once

#include "game/windows/main/hud_window.h"
#include "game/windows/main/map_view.h"

#include <cstdint>
#include <string>
#include <tuple>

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
    void MoveView(ServerTile self);
    void MarkRoles();

    bool m_LittleMapShow = true;
    const bool m_ShowPingIP;
    const int64_t m_teammate; // the picture of one; 0 shows them as others
    int m_UpdataCount = 0;
    uint32_t m_pingTick = 0;
    std::tuple<int, std::string, std::string> m_shownLine{-1, {}, {}}; // its delay, address and port
    std::string m_shownName;
    Tile m_PlayerOldTile = Tile::invalid;

    TexturePtr m_Texture;
    int64_t m_MaskImageID = 0, m_HighlightImageID = 0;
    RDPoint m_highlightAt;
    ImagePart m_clip, m_highlight;
    MapView m_view;

    static inline bool m_ShowNpc = false;
};
