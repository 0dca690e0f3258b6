// Binary glTF files: trees of objects with all that hangs on them. Read on any thread, made into objects on the main
// thread, as often as needed; meshes, materials and movements are shared by all copies.
//
// What glTF has no place for stands in `extras`:
//     of nodes       "tag", "layer", "active", "shadows" ("off", "on", "twoSided", "only"), "receivesShadows",
//                    "components": [{"type": "Collider", "fields": {…}}], of any class known to ComponentTypes
//     of materials   "shader" (else "Model/StandardModel"), "values": {"_Emission": 1}, "more": names of shaders whose
//                    slots come after
//     of meshes      "levels": [{"size": 0.01, "indices": […]}], the same in fewer triangles (see MeshLevels):
//                    an accessor for each primitive
//     of movements   "events": [[seconds, "PlaySound", 3]]
// A file with movements has them on the Animation of its first root.
#pragma once

#include "engine/core/game_object.h"
#include "engine/gfx/material.h"
#include "engine/world/animation_clip.h"
#include "engine/world/mesh_levels.h"

#include <glm/mat4x4.hpp>
#include <nlohmann/json_fwd.hpp>

#include <memory>
#include <string>
#include <vector>

namespace engine {

struct ParticleSettings;

// The nodes of a file, in our left-handed space.
struct GltfTree {
    struct Node {
        std::string name, tag;
        int layer = 0;
        bool active = true;
        glm::vec3 position{0}, scale{1};
        glm::quat rotation{1, 0, 0, 0};
        std::vector<int> children;
        int mesh = -1, skin = -1;
        std::shared_ptr<const nlohmann::json> extras; // or none
        // Of its components, as the first copy has read them: effects are copied in every fight.
        mutable std::vector<std::shared_ptr<const ParticleSettings>> particles;
    };
    struct Skin {
        std::vector<int> bones; // nodes
        std::vector<glm::mat4> toBones;
    };
    struct Mesh {
        std::shared_ptr<ModelMesh> mesh;
        std::vector<int> materials; // one for each part
        std::vector<MeshLevel> levels;
    };

    std::vector<Node> nodes;
    std::vector<int> roots;
    std::vector<Mesh> meshes;
    std::vector<Skin> skins;
    std::vector<std::shared_ptr<AnimationClip>> clips;

    // False with a text that says what is wrong.
    bool Read(const std::string& file, std::string& why);
    GameObject* Make(int root, GameObject* parent) const;

private:
    struct Look {
        std::string shader, texture;
        std::vector<std::pair<std::string, glm::vec4>> values;
        std::vector<std::string> more;
        Picture picture;
        std::vector<std::shared_ptr<Material>> made; // by the first copy
    };
    struct Reader;
    using Made = RecycledList<GameObject*>; // by node
    GameObject* Build(int node, GameObject* parent, Made& made) const;
    void Dress(int node, GameObject& object, const Made& made) const;
    const std::vector<std::shared_ptr<Material>>& MaterialsOf(int look) const;

    mutable std::vector<Look> m_looks;
};

} // namespace engine
