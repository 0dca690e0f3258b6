// Meshes in fewer triangles that stand in for others where nobody sees the difference. Main thread only.
#pragma once

#include "engine/world/model_mesh.h"

#include <memory>
#include <vector>

namespace engine {

struct MeshLevel {
    float size = 0; // metres: what is smaller may be missing
    std::shared_ptr<ModelMesh> mesh;
};

class MeshLevels {
public:
    // The finest first. They last as long as the mesh does.
    static void Know(const std::shared_ptr<ModelMesh>& mesh, const std::vector<MeshLevel>& levels);
    // The coarsest one that lacks nothing larger than `size`, or the mesh itself.
    static ModelMesh& For(ModelMesh& mesh, float size);
};

} // namespace engine
