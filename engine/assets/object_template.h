// Objects that come from files, to be copied as often as they are needed: binary glTF. A node's `extras` say what glTF
// has no place for: "tag", "layer", "active".
#pragma once

#include "engine/core/game_object.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// The nodes of a file, in our left-handed space.
struct GltfTree {
    struct Node {
        std::string name, tag;
        int layer = 0;
        bool active = true;
        glm::vec3 position{0}, scale{1};
        glm::quat rotation{1, 0, 0, 0};
        std::vector<int> children;
    };
    std::vector<Node> nodes;
    std::vector<int> roots;
    std::string bytes; // of the whole file, for those who read the rest

    // False with a text that says what is wrong.
    bool Read(std::string file, std::string& why);
    GameObject* Make(int node, GameObject* parent) const;

    // Gives an object the parts that its node has: what is drawn, what can be hit. Set by the room that has them.
    static inline std::function<void(const GltfTree& file, int node, GameObject& object)> addParts;
};

class ObjectTemplate {
public:
    // Any thread. None with a text that says what is wrong.
    static std::shared_ptr<ObjectTemplate> FromFile(std::string name, std::string bytes, std::string& why);

    const std::string& Name() const { return m_name; }
    const GltfTree& Tree() const { return m_tree; }

    // A new copy, named like the template. The tree owns it.
    GameObject* Make(GameObject* parent = nullptr) const;

private:
    std::string m_name;
    GltfTree m_tree;
};

// A movement: glTF with one animation, bound to objects by their names.
class AnimationClip {
public:
    static std::shared_ptr<AnimationClip> FromFile(std::string name, std::string bytes, std::string& why);

    const std::string& Name() const { return m_name; }
    const GltfTree& Tree() const { return m_tree; }

private:
    std::string m_name;
    GltfTree m_tree;
};

} // namespace engine
