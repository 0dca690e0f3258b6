// Hands models to the driver, and keeps what is set there already. For the painter's own use.
#pragma once

#include "engine/world/model_renderer.h"

#include <glm/vec4.hpp>

#include <array>
#include <cstdint>

namespace engine {

class Program;

// A part of a model, or all of it for a slot beyond the last part.
struct DrawnItem {
    static constexpr uint32_t kAllParts = ~0u;

    ModelRenderer::Slot how;
    uint32_t slot;
    float distance;
    const Material* material;
    ModelMesh* mesh;
    ModelRenderer* renderer; // none for a frozen one
    uint32_t place;          // among the copies
    int layer;
    bool isSkinned;
    bool isHidden = false; // only where others hide it

    bool IsSeenThrough() const { return how.queue >= 2500; }
    // Through what is seen through one sees what is behind it, not its own inside.
    bool IsDrawnTwice() const { return IsSeenThrough() && how.writesDepth; }
    // One call of the driver draws both.
    bool GoesWith(const DrawnItem& other) const
    {
        return material == other.material && mesh == other.mesh && slot == other.slot && layer == other.layer &&
               isHidden == other.isHidden && isSkinned == other.isSkinned && renderer && other.renderer &&
               renderer->receivesShadows == other.renderer->receivesShadows &&
               renderer->lightMap == other.renderer->lightMap && !IsDrawnTwice();
    }
};

// Puts the driver's state back when it ends.
class Pencil {
public:
    Pencil();
    ~Pencil();
    Pencil(const Pencil&) = delete;
    Pencil& operator=(const Pencil&) = delete;

    void Take(const Material& material);
    void SetState(const ModelRenderer::Slot& slot);
    // So many copies, from that one in the list on.
    void Draw(const DrawnItem& item, const Material& look, uint32_t first, uint32_t count);

private:
    struct LayerLight {
        glm::vec4 way{0, -1, 0, 0}, colour{0};
    };
    std::array<LayerLight, 32> m_lights;
    Program* m_program = nullptr;
    const Material* m_material = nullptr;
    uint32_t m_version = 0; // of the material
    int m_placeOfObject = -1;
    int m_stencil = -1, m_cull = -1, m_depthTest = -1, m_writesDepth = -1;
};

} // namespace engine
