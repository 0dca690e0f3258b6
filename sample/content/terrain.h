// The ground of a map: hills where nobody built, banks and river beds, grass, paving and earth; and its light maps,
// with the shadows of houses and the warm rings of lamps. In the client's space: x and z grow with the world's axes.
#pragma once

#include "sample/content/map_source.h"
#include "sample/content/model_file.h"

#include "engine/gfx/picture.h"

namespace sample {

class Terrain {
public:
    static constexpr int kPieceSize = 100; // tiles

    explicit Terrain(const MapSource& map);

    // At the corner of a tile, and anywhere.
    float HeightAt(int x, int z) const;
    float Height(float x, float z) const;

    glm::ivec2 Pieces() const { return m_pieces; }
    // The piece's model, whose origin is its corner, and the names of the objects that are drawn.
    std::string Model(glm::ivec2 piece, std::vector<std::string>& drawn) const;
    std::string LightMap(glm::ivec2 piece) const; // a PNG

private:
    bool Has(int x, int z, std::initializer_list<MapThing::Kind> kinds) const; // one of them
    float CoverOf(MapThing::Kind kind, int x, int z) const;
    float Outside(glm::vec2 at) const;
    glm::vec3 StonesAt(glm::vec2 at) const;
    Solid Layer(glm::ivec2 piece, float lift, float metres, const std::function<float(int x, int z)>& cover,
                int beyond = 0) const;
    float ShadeAt(glm::vec2 at) const;
    glm::vec3 LampLightAt(glm::vec2 at) const;

    const MapSource& m_map;
    glm::ivec2 m_pieces;
    std::vector<uint16_t> m_kinds; // of things on each tile, one bit for each
    std::vector<float> m_heights;  // of all corners
};

} // namespace sample
