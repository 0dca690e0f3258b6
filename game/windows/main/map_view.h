// A map's picture, and what is marked on it. The small map and the big one are made of it: they say where the picture
// lies in their window, and give all marks anew whenever something may have changed. Marks that are as they were cost
// no work of the engine, and those that aren't given again are gone.
#pragma once

#include "game/gui/image_part.h"
#include "game/gui/text_part.h"
#include "game/scene/map_layer.h"
#include "game/scene/tile.h"

#include "engine/core/object.h"

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

class MapLogicData;

class MapView {
public:
    void Create(engine::ui::Box& host);
    explicit operator bool() const { return bool(m_dots); }

    // `share` of the picture's sides are covered by tiles, in its middle. False until the picture is there.
    bool ShowMap(int64_t picture, int tilesX, int tilesY, float share);
    // The upper left corner in the host, and the picture's size there.
    void Place(RDPoint corner, RDSize size);
    RDSize PictureSize() const; // its own
    // What lies around the map, as large as its picture for each pixel of the map's.
    RDSize AroundSize() const;

    RDPoint Corner() const { return m_corner; }
    RDPoint PixelOf(ServerTile tile) const; // of the picture
    // None beside the tiles. The point counts from the host's corner.
    std::optional<ServerTile> TileAt(RDPoint point) const;

    // ---- Marks, in pixels of the picture. Later ones lie above, texts above all.

    void BeginMarks();
    void AddDot(RDPoint middle, int before, int behind, const RDColor& colour);
    void AddArea(const RDRect& area, const RDColor& colour, bool isOval);
    // About its middle; its size is the answer, none while it is loading.
    std::optional<RDSize> AddPicture(int64_t id, RDPoint middle, const RDColor& colour = RDColor(0xffffffff),
                                     RDSize size = {});
    struct Words {
        std::string_view text, font;
        float scale = 1; // of the font
        RDColor colour;
    };
    // Above the point, in its middle. The answer is the line's height.
    int AddText(const Words& words, RDPoint foot);
    void EndMarks();

private:
    TexturePtr m_textures;
    engine::Ref<engine::ui::Box> m_root, m_marks, m_words;
    ImagePart m_around, m_map;
    engine::Ref<MapLayer> m_dots;

    RDPoint m_corner;
    RDSize m_size;
    glm::vec2 m_tiles{1}; // in the picture
    float m_share = 1;
    glm::vec2 m_perTile{0}, m_margin{0}; // pixels

    struct Mark {
        MapDot dot;
        bool isOval;
        friend bool operator==(const Mark& a, const Mark& b)
        {
            return a.isOval == b.isOval && a.dot.rect == b.dot.rect && a.dot.color == b.dot.color;
        }
    };
    std::vector<Mark> m_next, m_drawn;
    std::vector<ImagePart> m_pictures;
    std::vector<TextPart> m_texts;
    size_t m_usedPictures = 0, m_usedTexts = 0;
};
