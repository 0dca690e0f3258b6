/*
 * Reads a glTF tree once and builds objects from it on each call of Make.
 */
#include "engine/assets/object_template.h"

namespace engine {

std::shared_ptr<ObjectTemplate> ObjectTemplate::FromFile(std::string name, std::string bytes, std::string& why)
{
    auto made = std::make_shared<ObjectTemplate>();
    made->m_name = std::move(name);
    return made->m_tree.Read(bytes, why) ? made : nullptr;
}

GameObject* ObjectTemplate::Make(GameObject* parent) const
{
    // A single root becomes the object itself and takes the template's name; otherwise a new
    // object of that name holds the roots.
    if (m_tree.roots.size() == 1) {
        GameObject* object = m_tree.Make(m_tree.roots[0], parent);
        object->SetName(m_name);
        return object;
    }
    GameObject* object = GameObject::Create(m_name, parent);
    for (const int root : m_tree.roots)
        m_tree.Make(root, object);
    return object;
}

} // namespace engine
