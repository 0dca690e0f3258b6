// Draws a mesh where its object is, or bent by its bones. Main thread only.
//
// Materials stand in slots. Each part of the mesh takes the slot of its number; slots beyond the last part draw the
// whole mesh once more, over what is there: outlines, glows and shadows are such slots. Materials are shared: who wants
// to change one for this renderer only puts a copy into the slot.
#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/game_object.h"
#include "engine/gfx/material.h"
#include "engine/world/model_mesh.h"

#include <glm/mat4x4.hpp>
#include <glm/vec4.hpp>

#include <memory>
#include <vector>

namespace engine {

enum class CastShadows : uint8_t { Off, On, TwoSided, Only };

// A model as it stood at one moment, to be drawn without an object. See Scenery::Draw.
struct FrozenModel {
    std::shared_ptr<ModelMesh> mesh;
    glm::mat4 place{1};
    std::vector<glm::vec4> bones; // three rows for each; none when nothing bends
};

class ModelRenderer final : public Component {
public:
    CastShadows castShadows = CastShadows::On;
    bool receivesShadows = false;
    int lightMap = -1;                   // of Scenery::lightMaps
    glm::vec4 lightMapPlace{1, 1, 0, 0}; // scale and offset in it

    const std::shared_ptr<ModelMesh>& Mesh() const { return m_mesh; }
    void SetMesh(std::shared_ptr<ModelMesh> mesh);
    // With them the mesh is a skinned one. `toBones` lead from the mesh into each bone at rest.
    void SetBones(std::vector<Ref<GameObject>> bones, std::vector<glm::mat4> toBones);
    bool IsSkinned() const { return !m_bones.empty(); }

    const std::vector<std::shared_ptr<Material>>& Materials() const { return m_materials; }
    std::shared_ptr<Material> FirstMaterial() const { return m_materials.empty() ? nullptr : m_materials[0]; }
    void SetMaterials(std::vector<std::shared_ptr<Material>> materials);
    void SetMaterial(size_t slot, std::shared_ptr<Material> material);
    void AddMaterial(std::shared_ptr<Material> material);
    bool RemoveMaterial(const Material* material); // the first slot that has it

    FrozenModel Freeze() const;
    // In the world, with room for bones to bend the mesh beyond its shape at rest.
    Sphere Around() const;
    static constexpr float kRoomToMove = 1.6f;
    void ReadBones(std::vector<glm::vec4>& rows) const;

    void OnEnable() override;
    void OnDisable() override;

    // For the room that draws.
    struct Slot {
        uint32_t version = 0; // of the material that the rest was read from
        int16_t queue = 0;
        uint8_t cull = 2, depthTest = 4, stencil = 0;
        bool writesDepth = true, isShadow = false;
        uint8_t copies = 1;
    };
    static const std::vector<ModelRenderer*>& All();
    const Slot& SlotOf(size_t slot);
    bool HasChanged(); // since it was asked last

private:
    uint32_t BonesVersion() const;

    std::shared_ptr<ModelMesh> m_mesh;
    std::vector<std::shared_ptr<Material>> m_materials;
    std::vector<Slot> m_slots;
    std::vector<Ref<GameObject>> m_bones;
    std::vector<glm::mat4> m_toBones;
    std::shared_ptr<void> m_part;
    size_t m_place = 0; // among all
    uint32_t m_seenVersion = 0;
    uint32_t m_changes = 0, m_seenChanges = ~0u;
    int m_seenLayer = 0;
};

} // namespace engine
