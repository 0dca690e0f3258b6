// Objects that come from files, to be copied as often as they are needed: binary glTF.
#pragma once

#include "engine/world/gltf_tree.h"

#include <memory>
#include <string>

namespace engine {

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

} // namespace engine
