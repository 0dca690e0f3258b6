// Writes models, movements and scenes as the engine reads them: binary glTF (see engine/world/gltf_tree.h).
//
//     ModelFile file;
//     const int lamp = file.AddNode("Lamp");
//     file.Draw(lamp, post, {});
//     file.Draw(lamp, paper, {.values = {{"_Emission", 1}}});
//     file.AddComponent(lamp, "Collider", {{"size", {1, 2, 1}}});
//     resources.AddAsset(bundle, "0200000001.prefab", file.Bytes());
#pragma once

#include "common/json.h"
#include "sample/content/solid.h"

#include <glm/gtc/quaternion.hpp>

#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace sample {

using Json = nlohmann::ordered_json;

struct Look {
    std::string shader = "Model/StandardModel";
    Json values = Json::object();
    std::vector<std::string> more; // shaders of further slots
    std::string picture;           // a PNG
};

// At rest no bone is turned, so turns in movements are about the world's axes.
struct Bone {
    const char* name;
    const char* parent;   // empty for the first
    glm::vec3 at, tip;    // in the model's space
    bool carries = false; // parts or effects hang on it
};
using Skeleton = std::span<const Bone>;

// Bends the shape with the bones that are named, the nearest ones most.
void Bend(Solid& shape, Skeleton skeleton, std::initializer_list<std::string_view> names);

// What a movement does to a skeleton at one moment.
struct Pose {
    std::map<std::string, glm::vec3, std::less<>> turns; // degrees
    std::map<std::string, glm::vec3, std::less<>> moves; // away from its place at rest
};

struct Motion {
    const char* name;
    float seconds;
    std::function<void(Pose& pose, float part)> pose; // 0 at its beginning, 1 at its end
    struct Event {
        float part;
        const char* function;
        int number;
    };
    std::vector<Event> events = {};
};

class ModelFile {
public:
    int AddNode(std::string_view name, int parent = -1, glm::vec3 position = glm::vec3(0),
                glm::quat rotation = {1, 0, 0, 0}, glm::vec3 scale = glm::vec3(1));
    Json& Extras(int node); // "tag", "layer", "receivesShadows" …
    void AddComponent(int node, const char* type, Json fields = Json::object());

    // Each call is a mesh of its own.
    void Draw(int node, const Solid& shape, const Look& look);
    // All bones below `root`; afterwards meshes can be bent by them.
    void AddSkeleton(int root, Skeleton skeleton);
    void DrawBent(std::string_view name, int root, const Solid& shape, const Look& look);
    void AddMotion(const Motion& motion, Skeleton skeleton);

    std::string Bytes() const;

private:
    size_t AddValues(const void* values, size_t count, const char* type, int kind, bool isPart = false);
    int AddMesh(const Solid& shape, const Look& look, bool isBent);
    int AddMaterial(const Look& look);

    Json m_nodes = Json::array(), m_meshes = Json::array(), m_materials = Json::array(), m_skins = Json::array(),
         m_motions = Json::array(), m_views = Json::array(), m_accessors = Json::array(), m_images = Json::array();
    std::map<std::string, int> m_materialOf;
    std::vector<int> m_roots;
    std::map<std::string, int, std::less<>> m_bones;
    std::string m_bytes;
};

} // namespace sample
