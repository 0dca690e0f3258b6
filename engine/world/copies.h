// What differs between the models that one call of the driver draws: where each of them is, or its bones. The vertex
// stage reads it from a texture. For the painter's own use.
#pragma once

#include "engine/world/model_renderer.h"

#include <cstdint>
#include <vector>

namespace engine {

class Copies {
public:
    // For the next picture.
    void Clear();

    // Where the values of a model stand from here on.
    uint32_t Add(const ModelRenderer& renderer);
    uint32_t Add(const FrozenModel& model);
    // The copies are drawn in the order of this list.
    void List(uint32_t place) { m_list.push_back(place); }
    uint32_t Listed() const { return uint32_t(m_list.size()); }

    // Hands all of it to the driver. The list begins at what is answered.
    uint32_t Send();

private:
    std::vector<glm::vec4> m_values, m_bones;
    std::vector<uint32_t> m_list;
    struct Held {
        unsigned texture = 0;
        int rows = 0;
    };
    std::array<Held, 3> m_held; // the driver may still read the last ones
    uint32_t m_surface = 0;
};

} // namespace engine
