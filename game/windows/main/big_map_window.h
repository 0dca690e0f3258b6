// The big map: one map whole, with the player, his team, his way, people, ways to other maps, regions and great
// monsters. A tap on it, or on a line of its list, walks there. Another map can be looked at; then nobody walks.
//
// A script of its name builds the controls; taps and marks belong to "BigMapCtrl".
#pragma once

#include "game/scene/map_data.h"
#include "game/stores/server_notices.h"
#include "game/windows/main/hud_window.h"
#include "game/windows/main/map_places.h"
#include "game/windows/main/map_view.h"

#include <bitset>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Player;
struct MapRegion;

// The player's mark blinks for a while after he has come from elsewhere.
class MarkTwinkle {
public:
    int64_t image = 0; // of the first frame; 0 never blinks
    uint32_t frame_count = 0, rate = 4, total_time = 1250, width = 0, height = 0;

    // Numbers of the layout; what is none leaves the value.
    void Read(const RDWndBase& control);
    void Start();
    bool IsRunning() const;
    // The next frame.
    struct Frame {
        int64_t image;
        RDColor colour;
    };
    Frame Next(TexturePtr& pictures);

private:
    uint32_t m_start = 0, m_frame = 0;
    bool m_isOn = false;
};

class BigMapWindow : public HudWindow, private BossView {
public:
    static constexpr int kNearbyPlayers = 30;

    explicit BigMapWindow(const std::string& ID);
    // Opens it when it isn't. None on maps that players mustn't see.
    static BigMapWindow* Open();

    // Empty for the one that the player is on.
    void UpdateBigMapUI(std::string_view mapKeyName);
    MapPlaces& Places() { return m_places; }
    const std::string& MapKeyName() const { return m_CurMapKeyName; }

    // For scripts, that have lists of their own.
    std::vector<std::string> GetJumpAndNPCStringList() const;
    void NPCListBox_OnLButtonUp(std::string_view line);
    ServerTile GetCurMouseGridPos() const;

    void UpDatedataM() override;
    void CloseM() override;

protected:
    void DrawPostM() override;
    void OnDestroy() override;

private:
    void OnBossList(const std::string& json) override { m_places.ReadBossList(json); }

    enum Filter { People, Players };
    // The shown map's grid, turned as the client counts it.
    struct Grid {
        MapLogicData tiles;
        float share = 1;
    };

    void BindControls();
    void ShowMonsterPictures();
    bool ReadGrid(const std::string& logic);
    void ShowList(Filter filter);
    void OnLine(int row);
    void OnTap(RDPoint point);
    void WalkTo(ServerTile tile, int person = -1);
    void WatchPlayer();

    void Draw();
    void PlaceMap(RDSize control);
    void DrawWay();
    void DrawPeople();
    void DrawRegions();
    void DrawRegion(const MapRegion& region, const RDColor& colour);
    void DrawTeam();
    void DrawPlayer();
    void DrawNames();
    void DrawBosses();
    void DrawTapped();
    int Write(std::string_view text, RDPoint foot, uint32_t colour = 0);
    bool IsTapped(const RDRect& area) const;

    std::string m_CurMapKeyName;
    int64_t m_BigMapImageID = 0;
    bool m_InSameMap = true;
    std::optional<Grid> m_grid; // none while the map's data is missing
    MapPlaces m_places;
    Filter m_filter = People;
    std::bitset<4> m_regions; // that are shown
    std::optional<ServerTile> m_tapped;

    MapView m_view;
    TexturePtr m_textures;
    ImagePart m_mask;
    MarkTwinkle m_twinkle;
    std::vector<Tile> m_way; // as the player went it last
    Tile m_lastTile = Tile::invalid;
    uint32_t m_passes = 0;

    std::string m_font;
    uint32_t m_nameColour;
    bool m_usesNames, m_onlyWays, m_asksForBosses;
    int64_t m_wayPicture, m_ownPicture, m_matePicture;
};
