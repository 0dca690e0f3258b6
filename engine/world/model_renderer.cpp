#include "engine/world/model_renderer.h"

#include "engine/world/world_painter.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

std::vector<ModelRenderer*>& Live()
{
    static auto* all = new std::vector<ModelRenderer*>;
    return *all;
}

// Both without perspective.
glm::mat4 Joined(const glm::mat4& outer, const glm::mat4& inner)
{
    glm::mat4 joined;
    for (int c = 0; c < 4; ++c)
        joined[c] = outer[0] * inner[c].x + outer[1] * inner[c].y + outer[2] * inner[c].z;
    joined[3] += outer[3];
    return joined;
}

// As Transform::ToWorld has it for an object without a parent.
glm::mat4 PlaceOf(const Transform& transform)
{
    const glm::mat3 turn = glm::mat3_cast(transform.Rotation());
    const glm::vec3& scale = transform.Scale();
    return {glm::vec4(turn[0] * scale.x, 0), glm::vec4(turn[1] * scale.y, 0), glm::vec4(turn[2] * scale.z, 0),
            glm::vec4(transform.Position(), 1)};
}

} // namespace

const std::vector<ModelRenderer*>& ModelRenderer::All()
{
    return Live();
}

void ModelRenderer::OnEnable()
{
    m_place = Live().size();
    Live().push_back(this);
    m_part = WorldPainter::Part();
    m_seenChanges = ~0u;
}

void ModelRenderer::OnDisable()
{
    Live()[m_place] = Live().back();
    Live()[m_place]->m_place = m_place;
    Live().pop_back();
    m_part.reset();
    Surface::Changed();
}

void ModelRenderer::SetMesh(std::shared_ptr<ModelMesh> mesh)
{
    m_mesh = std::move(mesh);
    ++m_changes;
}

void ModelRenderer::SetBones(std::vector<Ref<GameObject>> bones, std::vector<glm::mat4> toBones)
{
    m_bones = std::move(bones);
    m_toBones = std::move(toBones);
    m_toBones.resize(m_bones.size(), glm::mat4(1));
}

void ModelRenderer::SetMaterials(std::vector<std::shared_ptr<Material>> materials)
{
    m_materials = std::move(materials);
    m_slots.assign(m_materials.size(), {});
    ++m_changes;
}

void ModelRenderer::SetMaterial(size_t slot, std::shared_ptr<Material> material)
{
    if (slot >= m_materials.size())
        return;
    m_materials[slot] = std::move(material);
    ++m_changes;
}

void ModelRenderer::AddMaterial(std::shared_ptr<Material> material)
{
    m_materials.push_back(std::move(material));
    m_slots.emplace_back();
    ++m_changes;
}

bool ModelRenderer::RemoveMaterial(const Material* material)
{
    const auto found = std::ranges::find(m_materials, material, &std::shared_ptr<Material>::get);
    if (found == m_materials.end())
        return false;
    m_slots.erase(m_slots.begin() + (found - m_materials.begin()));
    m_materials.erase(found);
    ++m_changes;
    return true;
}

const ModelRenderer::Slot& ModelRenderer::SlotOf(size_t index)
{
    Slot& slot = m_slots[index];
    const Material& material = *m_materials[index];
    if (slot.version == material.Version())
        return slot;
    const auto number = [&](std::string_view name, float otherwise) {
        return material.Has(name) ? material.Get(name).x : otherwise;
    };
    slot.version = material.Version();
    slot.queue = int16_t(number("_Queue", 2000));
    slot.cull = uint8_t(number("_Cull", 2));
    slot.depthTest = uint8_t(number("_ZTest", 4));
    slot.writesDepth = number("_ZWrite", 1) != 0;
    slot.stencil = uint8_t(number("_Stencil", 0));
    slot.copies = uint8_t(number("_Copies", 1));
    slot.isShadow = material.Shader() == "Game/CastShadow";
    if (material.Has("_OccludeColor") && material.Get("_OccludeColor").a > 0) {
        slot.queue = std::max<int16_t>(slot.queue, 2445); // when what may hide it stands
        slot.stencil = 3;
    }
    return slot;
}

bool ModelRenderer::HasChanged()
{
    uint32_t changes = m_changes;
    for (const std::shared_ptr<Material>& material : m_materials)
        changes += material ? material->Version() : 0;
    const uint32_t version = Owner().Place().Version() + (m_bones.empty() ? 0 : BonesVersion());
    const int layer = Owner().layer;
    const bool has = changes != m_seenChanges || version != m_seenVersion || layer != m_seenLayer;
    m_seenChanges = changes;
    m_seenVersion = version;
    m_seenLayer = layer;
    return has;
}

// Of the first and the last: a movement turns them all.
uint32_t ModelRenderer::BonesVersion() const
{
    const GameObject* last = m_bones.back().Get();
    return last ? last->Place().Version() : 0;
}

Sphere ModelRenderer::Around() const
{
    if (!m_mesh)
        return {};
    const glm::mat4& place = Owner().Place().ToWorld();
    const float scale =
        std::sqrt(std::max({glm::dot(place[0], place[0]), glm::dot(place[1], place[1]), glm::dot(place[2], place[2])}));
    const Sphere& rest = m_mesh->Around();
    return {glm::vec3(place * glm::vec4(rest.middle, 1)), rest.radius * scale * (m_bones.empty() ? 1 : kRoomToMove)};
}

// Bones turn all the time and are mostly asked for here only: so they are followed from the first one down, without the
// places that each object would keep.
void ModelRenderer::ReadBones(std::vector<glm::vec4>& rows) const
{
    static std::vector<const GameObject*> bones;
    static std::vector<glm::mat4> places;
    bones.resize(m_bones.size());
    places.resize(m_bones.size());
    rows.resize(m_bones.size() * 3);
    for (size_t i = 0; i < m_bones.size(); ++i) {
        const GameObject* const bone = bones[i] = m_bones[i].Get();
        size_t above = i; // the one it hangs on, mostly the last
        while (above > 0 && bone && bones[above - 1] != bone->Parent())
            --above;
        if (!bone)
            places[i] = Owner().Place().ToWorld();
        else if (above > 0 && bone->Parent())
            places[i] = Joined(places[above - 1], PlaceOf(bone->Place()));
        else
            places[i] = bone->Place().ToWorld();
        const glm::mat4 columns = Joined(places[i], m_toBones[i]);
        for (int r = 0; r < 3; ++r)
            rows[i * 3 + size_t(r)] = {columns[0][r], columns[1][r], columns[2][r], columns[3][r]};
    }
}

FrozenModel ModelRenderer::Freeze() const
{
    FrozenModel model{m_mesh, Owner().Place().ToWorld(), {}};
    if (IsSkinned())
        ReadBones(model.bones);
    return model;
}

} // namespace engine
