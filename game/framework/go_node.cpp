/*
 * Wraps one engine object, held by reference in m_GO, behind getters and setters. Direct accessors
 * test that reference first, and their getters fall back on a neutral value; searches and
 * transform resets hand the raw pointer to ObjUtil. LookAt and the Euler form of SetRotation go
 * through the virtual GetPosition and SetRotation, so a subclass with its own placement redirects
 * them too.
 */
#include "game/framework/go_node.h"

#include "game/util/obj_util.h"

#include <limits>

void GONode::CreateObj(std::string_view name, engine::GameObject* parent, bool dontDestroyOnLoad)
{
    // The next line overwrites the reference, so without this the former object would stay in the
    // scene with no node to destroy it.
    DestroyObj();
    m_GO = engine::GameObject::Create(name, parent);
    if (dontDestroyOnLoad)
        m_GO->KeepAcrossScenes();
}

void GONode::DestroyObj()
{
    ObjUtil::Destroy(m_GO.Get());
    m_GO = nullptr;
}

void GONode::IdentityTransform()
{
    ObjUtil::IdentityTransform(m_GO.Get());
}

void GONode::OnDestroy()
{
    // The base class cleans up first, while go() still answers the object.
    Node::OnDestroy();
    DestroyObj();
}

std::string GONode::name() const
{
    return m_GO ? m_GO->Name() : std::string();
}

void GONode::SetName(std::string_view name)
{
    if (m_GO)
        m_GO->SetName(name);
}

bool GONode::active() const
{
    return m_GO && m_GO->IsActive();
}

void GONode::SetActive(bool on)
{
    if (m_GO)
        m_GO->SetActive(on);
}

int GONode::layer() const
{
    return m_GO ? m_GO->layer : 0;
}

void GONode::SetLayer(int layer)
{
    if (!m_GO)
        return;
    m_GO->layer = layer;
    // Must follow the assignment: RefreshLayer reads the layer back from the object.
    RefreshLayer();
}

void GONode::RefreshLayer()
{
    ObjUtil::SetLayerRecursive(m_GO.Get(), layer());
}

engine::GameObject* GONode::parentGO() const
{
    return m_GO ? m_GO->Parent() : nullptr;
}

void GONode::SetParentGO(engine::GameObject* parent)
{
    if (m_GO)
        m_GO->SetParent(parent);
}

engine::GameObject* GONode::FindChildByName(std::string_view name, bool recursive) const
{
    return ObjUtil::FindChildByName(m_GO.Get(), name, recursive);
}

engine::GameObject* GONode::FindChildByBoneName(std::string_view name, bool recursive) const
{
    return ObjUtil::FindChildByBoneName(m_GO.Get(), name, recursive);
}

glm::vec3 GONode::Position() const
{
    return m_GO ? m_GO->Place().WorldPosition() : glm::vec3(0);
}

void GONode::SetWorldPosition(const glm::vec3& position)
{
    if (m_GO)
        m_GO->Place().SetWorldPosition(position);
}

glm::vec3 GONode::LocalPosition() const
{
    return m_GO ? m_GO->Place().Position() : glm::vec3(0);
}

void GONode::SetLocalPosition(const glm::vec3& position)
{
    if (m_GO)
        m_GO->Place().SetPosition(position);
}

glm::quat GONode::localRotation() const
{
    return m_GO ? m_GO->Place().Rotation() : glm::quat(1, 0, 0, 0);
}

void GONode::SetLocalRotation(const glm::quat& rotation)
{
    if (m_GO)
        m_GO->Place().SetRotation(rotation);
}

glm::vec3 GONode::localScale() const
{
    return m_GO ? m_GO->Place().Scale() : glm::vec3(1);
}

void GONode::SetLocalScale(const glm::vec3& scale)
{
    if (m_GO)
        m_GO->Place().SetScale(scale);
}

glm::vec3 GONode::forward() const
{
    return m_GO ? m_GO->Place().Forward() : glm::vec3(0, 0, 1);
}

void GONode::SetRotation(const glm::vec3& eulerDegrees)
{
    // As the engine's transform applies them: z, x, y.
    const glm::vec3 angles = glm::radians(eulerDegrees);
    // The argument is a quaternion, so this picks the virtual overload, not this method again.
    // Angles of (0, 90, 0) turn the z axis onto the x axis.
    SetRotation(glm::angleAxis(angles.y, glm::vec3(0, 1, 0)) * glm::angleAxis(angles.x, glm::vec3(1, 0, 0)) *
                glm::angleAxis(angles.z, glm::vec3(0, 0, 1)));
}

void GONode::LookAt(const glm::vec3& position)
{
    const glm::vec3 direction = position - GetPosition();
    // This is the squared length: nearer than about 0.00035 units there is no usable direction to
    // normalize, and the rotation stays as it was.
    if (glm::dot(direction, direction) < std::numeric_limits<float>::epsilon())
        return;
    const glm::vec3 forward = glm::normalize(direction);
    // Within about 0.8 degrees of the vertical, the cross product with the y axis nearly vanishes,
    // so z serves as up.
    const glm::vec3 up = std::abs(forward.y) > 0.9999f ? glm::vec3(0, 0, 1) : glm::vec3(0, 1, 0);
    const glm::vec3 right = glm::normalize(glm::cross(up, forward));
    // The columns are where x, y and z end up. For forward (1, 0, 0), right is (0, 0, -1) and up
    // is (0, 1, 0): a quarter turn about y.
    SetRotation(glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward)));
}
