// Named objects in a tree. A parent owns its children, the world owns the roots. Main thread only.
#pragma once

#include "engine/core/behaviour.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

#include <memory>
#include <string>
#include <type_traits>
#include <vector>

namespace engine {

// Place of an object, relative to its parent.
class Transform {
public:
    const glm::vec3& Position() const { return m_position; }
    const glm::quat& Rotation() const { return m_rotation; }
    const glm::vec3& Scale() const { return m_scale; }
    void SetPosition(const glm::vec3& position);
    void SetRotation(const glm::quat& rotation);
    void SetScale(const glm::vec3& scale);
    // Degrees, applied as z, x, y.
    glm::vec3 EulerDegrees() const;
    void SetEulerDegrees(const glm::vec3& degrees);

    const glm::mat4& ToWorld() const;
    glm::vec3 WorldPosition() const;
    glm::quat WorldRotation() const;
    glm::vec3 FromWorld(glm::vec3 point) const; // a point in the world as seen from here
    void SetWorldPosition(const glm::vec3& position);
    void SetWorldRotation(const glm::quat& rotation);
    glm::vec3 Forward() const; // +z
    // Turns forward towards the point, with the world's y up.
    void LookAt(const glm::vec3& worldPoint);

    // Changes with every move of the object or of one above it. Compare it to see whether what was derived is stale.
    uint32_t Version() const;

private:
    friend class GameObject;
    explicit Transform(GameObject& owner) : m_owner(owner) {}
    void Touch();

    GameObject& m_owner;
    glm::vec3 m_position{0};
    glm::quat m_rotation{1, 0, 0, 0};
    glm::vec3 m_scale{1};
    mutable glm::mat4 m_toWorld{1};
    mutable bool m_stale = false;
    uint32_t m_version = 0;
};

class GameObject final : public Object {
public:
    // The tree owns what this answers. Without a parent it becomes a root of the scene.
    static GameObject* Create(std::string_view name, GameObject* parent = nullptr);
    ~GameObject() override;

    const std::string& Name() const { return m_name; }
    void SetName(std::string_view name) { m_name = name; }
    std::string Path() const; // "root/child/grandchild"

    // Free for the game: a word to find kinds of objects by, and the layer that cameras select.
    std::string tag;
    int layer = 0;
    void SetLayerOfAll(int value);

    // Its own switch, and whether it and all above it are on.
    bool IsActive() const { return m_active; }
    bool IsActiveInTree() const { return m_activeInTree; }
    void SetActive(bool on);

    // Roots marked so stay when another scene is loaded.
    void KeepAcrossScenes();

    GameObject* Parent() const { return m_parent; }
    // Keeps the values relative to the parent, unless the place in the world shall stay. Comes last among the siblings.
    // An object can't go under itself: refused with a log line. One that is being destroyed stays where it is.
    void SetParent(GameObject* parent, bool keepWorldPlace = false);
    size_t ChildCount() const { return m_children.size(); }
    GameObject* Child(size_t index) const { return m_children[index].get(); }
    size_t SiblingIndex() const;
    void SetSiblingIndex(size_t index); // beyond the end is the end
    // Goes by a path of names below this object, depth first for a single name when `anywhere`.
    GameObject* Find(std::string_view path, bool anywhere = false) const;

    Transform& Place() { return m_transform; }
    const Transform& Place() const { return m_transform; }

    template <class T, class... Args>
    T* Add(Args&&... args);
    // A component whose class is known only at run time.
    Component* Add(std::unique_ptr<Component> component);
    template <class T>
    T* Get() const;
    // All of a kind here and below, inactive objects included.
    template <class T>
    void GetAll(std::vector<T*>& found) const;
    const RecycledList<std::unique_ptr<Component>>& Components() const { return m_components; }

    // At the end of the frame, or at once. Either way the memory lasts until the frame's end, so whoever is at work on
    // the object may return safely.
    void Destroy();
    void DestroyNow();
    static void Destroy(Component* component);

private:
    friend class World;
    friend class Component;
    friend class Transform;

    explicit GameObject(std::string_view name);
    bool MayBeActive() const;
    void Adopt(Component& component);
    void UpdateActivity();
    void TellHierarchyChanged(uint32_t change);
    void MarkEnding();
    void End();
    static void End(Component& component);
    template <class Visit>
    void ForComponents(Visit visit);
    template <class Visit>
    void ForChildren(Visit visit);
    std::unique_ptr<GameObject> Release();

    std::string m_name;
    GameObject* m_parent = nullptr;
    RecycledList<std::unique_ptr<GameObject>> m_children;
    RecycledList<std::unique_ptr<Component>> m_components;
    Transform m_transform;
    bool m_active = true;
    bool m_activeInTree = false;
    bool m_keepAcrossScenes = false;
    bool m_leaving = false; // waits for the end of the frame
    bool m_ending = false;  // it or one above is being destroyed: its place and switch stay as they are
    bool m_hasDeadComponents = false;
    int m_walks = 0;             // over the components: those that go meanwhile stay in their place until it is over
    uint32_t m_childChanges = 0; // of the list
    uint32_t m_toldChange = 0;
};

template <class T, class... Args>
T* GameObject::Add(Args&&... args)
{
    auto made = std::make_unique<T>(std::forward<Args>(args)...);
    T* component = made.get();
    if constexpr (std::is_base_of_v<Behaviour, T>) {
        // A class without a hook of its own costs nothing in that step. One that hides its hook counts as having it.
        component->m_takesPart[Behaviour::Fixed] =
            !requires { requires std::is_same_v<decltype(&T::OnFixedStep), void (Behaviour::*)()>; };
        component->m_takesPart[Behaviour::Frame] =
            !requires { requires std::is_same_v<decltype(&T::OnFrame), void (Behaviour::*)()>; };
        component->m_takesPart[Behaviour::LateFrame] =
            !requires { requires std::is_same_v<decltype(&T::OnLateFrame), void (Behaviour::*)()>; };
    }
    return Add(std::unique_ptr<Component>(std::move(made))) ? component : nullptr;
}

template <class T>
T* GameObject::Get() const
{
    for (const std::unique_ptr<Component>& component : m_components)
        if (T* found = dynamic_cast<T*>(component.get()); found && !found->IsDestroyed())
            return found;
    return nullptr;
}

template <class T>
void GameObject::GetAll(std::vector<T*>& found) const
{
    for (const std::unique_ptr<Component>& component : m_components)
        if (T* one = dynamic_cast<T*>(component.get()); one && !one->IsDestroyed())
            found.push_back(one);
    for (const std::unique_ptr<GameObject>& child : m_children)
        child->GetAll(found);
}

} // namespace engine
