#include "engine/world/mesh_levels.h"

#include <unordered_map>

namespace engine {
namespace {

struct Known {
    std::weak_ptr<ModelMesh> mesh;
    std::vector<MeshLevel> levels;
};

std::unordered_map<const ModelMesh*, Known>& All()
{
    static std::unordered_map<const ModelMesh*, Known> all;
    return all;
}

} // namespace

void MeshLevels::Know(const std::shared_ptr<ModelMesh>& mesh, const std::vector<MeshLevel>& levels)
{
    if (levels.empty())
        return;
    const auto known = All().find(mesh.get());
    if (known != All().end() && !known->second.mesh.expired())
        return;
    std::erase_if(All(), [](const auto& one) { return one.second.mesh.expired(); });
    All()[mesh.get()] = {mesh, levels};
}

ModelMesh& MeshLevels::For(ModelMesh& mesh, float size)
{
    const auto known = All().find(&mesh);
    if (known == All().end() || known->second.mesh.expired()) // another one may have had its place
        return mesh;
    ModelMesh* found = &mesh;
    for (const MeshLevel& level : known->second.levels)
        if (level.size <= size)
            found = level.mesh.get();
    return *found;
}

} // namespace engine
