#include "engine/core/game_object.h"

#include "common/json.h"
#include "common/type_name.h"
#include "engine/core/log.h"
#include "engine/core/world.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>

namespace engine {
namespace {

// Runs a hook; what it throws ends only this hook.
template <class Call>
void Guarded(const Component& component, const char* hook, Call call)
{
    try {
        call();
    } catch (const std::exception& error) {
        LogError("{} of {} failed: {}", hook, component.Describe(), error.what());
    } catch (...) {
        LogError("{} of {} failed for an unknown reason", hook, component.Describe());
    }
}

uint32_t NextChange()
{
    static uint32_t last = 0;
    return ++last;
}

} // namespace

// ---- Component

Component::~Component() = default;

bool Component::SetField(std::string_view, const nlohmann::json&)
{
    return false;
}

std::string Component::Describe() const
{
    return fmt::format("{} ({})", m_owner ? m_owner->Path() : "no object", common::TypeName(typeid(*this)));
}

void Component::SetEnabled(bool on)
{
    if (m_enabled == on)
        return;
    m_enabled = on;
    if (m_owner)
        m_owner->Adopt(*this);
}

RoutineId Behaviour::StartRoutine(Routine routine)
{
    return World::The().AllRoutines().Start(*this, std::move(routine));
}

void Behaviour::StopRoutine(RoutineId id)
{
    World::The().AllRoutines().Stop(id);
}

void Behaviour::StopAllRoutines()
{
    World::The().AllRoutines().StopAll(*this);
}

bool Behaviour::IsRoutineRunning(RoutineId id) const
{
    return World::The().AllRoutines().IsRunning(id);
}

// ---- GameObject: tree

GameObject::GameObject(std::string_view name) : m_name(name), m_transform(*this) {}

GameObject::~GameObject() = default;

GameObject* GameObject::Create(std::string_view name, GameObject* parent)
{
    std::unique_ptr<GameObject> made(new GameObject(name));
    GameObject* object = made.get();
    if (parent && parent->IsDestroyed()) {
        LogError("{} was made under a destroyed object: it becomes a root", name);
        parent = nullptr;
    }
    object->m_parent = parent;
    object->m_ending = parent && parent->m_ending; // goes with it and never wakes
    object->m_activeInTree = object->MayBeActive();
    object->layer = parent ? parent->layer : 0;
    (parent ? parent->m_children : World::The().m_roots).push_back(std::move(made));
    if (parent)
        ++parent->m_childChanges;
    object->m_transform.m_stale = true;
    return object;
}

std::string GameObject::Path() const
{
    return m_parent ? m_parent->Path() + "/" + m_name : m_name;
}

void GameObject::SetLayerOfAll(int value)
{
    layer = value;
    for (const std::unique_ptr<GameObject>& child : m_children)
        child->SetLayerOfAll(value);
}

void GameObject::KeepAcrossScenes()
{
    m_keepAcrossScenes = true;
}

std::unique_ptr<GameObject> GameObject::Release()
{
    auto& siblings = m_parent ? m_parent->m_children : World::The().m_roots;
    const auto found =
        std::find_if(siblings.begin(), siblings.end(), [&](const auto& one) { return one.get() == this; });
    if (found == siblings.end())
        return nullptr;
    std::unique_ptr<GameObject> self = std::move(*found);
    siblings.erase(found);
    if (m_parent)
        ++m_parent->m_childChanges;
    return self;
}

void GameObject::SetParent(GameObject* parent, bool keepWorldPlace)
{
    if (m_ending || (parent && parent->m_ending))
        return;
    for (const GameObject* above = parent; above; above = above->m_parent)
        if (above == this) {
            LogError("{} can't become a child of {}, which lies below it", Path(), parent->Path());
            return;
        }
    const glm::vec3 position = m_transform.WorldPosition();
    const glm::quat rotation = m_transform.WorldRotation();
    std::unique_ptr<GameObject> self = Release();
    m_parent = parent;
    (parent ? parent->m_children : World::The().m_roots).push_back(std::move(self));
    if (parent)
        ++parent->m_childChanges;
    m_transform.Touch();
    if (keepWorldPlace) {
        m_transform.SetWorldPosition(position);
        m_transform.SetWorldRotation(rotation);
    }
    UpdateActivity();
    TellHierarchyChanged(NextChange());
}

size_t GameObject::SiblingIndex() const
{
    const auto& siblings = m_parent ? m_parent->m_children : World::The().m_roots;
    return size_t(std::find_if(siblings.begin(), siblings.end(), [&](const auto& one) { return one.get() == this; }) -
                  siblings.begin());
}

void GameObject::SetSiblingIndex(size_t index)
{
    auto& siblings = m_parent ? m_parent->m_children : World::The().m_roots;
    const size_t from = SiblingIndex();
    const size_t to = std::min(index, siblings.size() - 1);
    if (m_ending || from == to || from >= siblings.size())
        return;
    if (m_parent)
        ++m_parent->m_childChanges;
    const auto at = siblings.begin();
    if (from < to)
        std::rotate(at + from, at + from + 1, at + to + 1);
    else
        std::rotate(at + to, at + from, at + from + 1);
    TellHierarchyChanged(NextChange());
}

GameObject* GameObject::Find(std::string_view path, bool anywhere) const
{
    const size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    for (const std::unique_ptr<GameObject>& child : m_children)
        if (child->m_name == name) {
            if (slash == std::string_view::npos)
                return child.get();
            if (GameObject* found = child->Find(path.substr(slash + 1)))
                return found;
        }
    if (anywhere)
        for (const std::unique_ptr<GameObject>& child : m_children)
            if (GameObject* found = child->Find(path, true))
                return found;
    return nullptr;
}

// Hooks may add and remove whatever they like while these walk.
template <class Visit>
void GameObject::ForComponents(Visit visit)
{
    ++m_walks;
    for (size_t i = 0; i < m_components.size(); ++i)
        if (!m_components[i]->IsDestroyed())
            visit(*m_components[i]);
    if (--m_walks > 0 || !m_hasDeadComponents || IsDestroyed())
        return;
    m_hasDeadComponents = false;
    const auto dead = std::stable_partition(m_components.begin(), m_components.end(),
                                            [](const auto& component) { return !component->IsDestroyed(); });
    std::move(dead, m_components.end(), std::back_inserter(World::The().m_deadComponents));
    m_components.erase(dead, m_components.end());
}

// From the start again when the list has changed: a second visit must do nothing.
template <class Visit>
void GameObject::ForChildren(Visit visit)
{
    uint32_t changes = m_childChanges;
    for (size_t i = 0; i < m_children.size(); ++i) {
        visit(*m_children[i]);
        if (changes != m_childChanges) {
            changes = m_childChanges;
            i = size_t(-1);
        }
    }
}

void GameObject::TellHierarchyChanged(uint32_t change)
{
    if (m_toldChange >= change)
        return; // of this change or a later one
    m_toldChange = change;
    ForComponents([](Component& component) {
        if (!component.m_ending)
            Guarded(component, "OnHierarchyChanged", [&] { component.OnHierarchyChanged(); });
    });
    ForChildren([=](GameObject& child) { child.TellHierarchyChanged(change); });
}

// ---- GameObject: activity

void GameObject::SetActive(bool on)
{
    if (m_active == on || m_ending)
        return;
    m_active = on;
    UpdateActivity();
}

bool GameObject::MayBeActive() const
{
    return m_active && !m_ending && (m_parent ? m_parent->m_activeInTree : !World::The().m_isEnding);
}

void GameObject::UpdateActivity()
{
    const bool active = MayBeActive();
    if (active == m_activeInTree)
        return;
    m_activeInTree = active;
    ForComponents([this](Component& component) { Adopt(component); });
    ForChildren([](GameObject& child) { child.UpdateActivity(); });
}

// Brings a component's life in line with its switch and its object's.
void GameObject::Adopt(Component& component)
{
    if (m_activeInTree && !component.m_awake && !component.m_ending) {
        component.m_awake = true;
        Guarded(component, "OnWake", [&] { component.OnWake(); });
    }
    const bool live = m_activeInTree && component.m_enabled && !component.m_ending; // OnWake may have changed it
    if (live == component.m_live)
        return;
    component.m_live = live;
    auto* behaviour = dynamic_cast<Behaviour*>(&component);
    if (live) {
        if (behaviour)
            World::The().Enter(*behaviour);
        Guarded(component, "OnEnable", [&] { component.OnEnable(); });
    } else {
        if (behaviour)
            World::The().Leave(*behaviour);
        Guarded(component, "OnDisable", [&] { component.OnDisable(); });
    }
}

Component* GameObject::Add(std::unique_ptr<Component> component)
{
    if (!component)
        return nullptr;
    if (IsDestroyed()) {
        LogError("a component was added to the destroyed {}", Path());
        World::The().m_deadComponents.push_back(std::move(component));
        return nullptr;
    }
    Component* added = component.get();
    added->m_owner = this;
    m_components.push_back(std::move(component));
    Adopt(*added);
    return added;
}

// ---- GameObject: end

void GameObject::Destroy()
{
    if (m_leaving || m_ending)
        return;
    m_leaving = true;
    World::The().m_leaving.emplace_back(this);
}

void GameObject::MarkEnding()
{
    m_ending = true;
    for (const std::unique_ptr<GameObject>& child : m_children)
        child->MarkEnding();
}

// Nobody leaves the tree below an ending object; what comes anew goes in the second round.
void GameObject::End()
{
    if (IsDestroyed())
        return;
    for (size_t i = m_children.size(); i-- > 0;)
        m_children[i]->End();
    m_activeInTree = false;
    ForComponents([](Component& component) { End(component); });
    for (size_t i = m_children.size(); i-- > 0;)
        m_children[i]->End();
    MarkDestroyed();
}

void GameObject::End(Component& component)
{
    if (component.m_ending)
        return;
    component.m_ending = true;
    component.m_owner->Adopt(component);
    if (component.m_awake)
        Guarded(component, "OnDestroy", [&] { component.OnDestroy(); });
    component.MarkDestroyed();
}

void GameObject::DestroyNow()
{
    if (m_ending)
        return;
    MarkEnding();
    End();
    if (std::unique_ptr<GameObject> self = Release())
        World::The().m_deadObjects.push_back(std::move(self));
}

void GameObject::Destroy(Component* component)
{
    if (!component || component->m_ending || !component->m_owner)
        return;
    GameObject& owner = *component->m_owner;
    End(*component);
    owner.m_hasDeadComponents = true;
    owner.ForComponents([](Component&) {}); // takes it out, unless someone else walks
}

// ---- Transform

void Transform::Touch()
{
    static uint32_t lastVersion = 0;
    m_version = ++lastVersion; // counts for those below too
    struct Tree {
        static void MakeStale(Transform& place)
        {
            place.m_stale = true;
            for (const std::unique_ptr<GameObject>& child : place.m_owner.m_children)
                if (!child->m_transform.m_stale) // else everything below it is, too
                    MakeStale(child->m_transform);
        }
    };
    if (!m_stale)
        Tree::MakeStale(*this);
}

void Transform::SetPosition(const glm::vec3& position)
{
    if (position == m_position)
        return;
    m_position = position;
    Touch();
}

void Transform::SetRotation(const glm::quat& rotation)
{
    if (rotation == m_rotation)
        return;
    m_rotation = rotation;
    Touch();
}

void Transform::SetScale(const glm::vec3& scale)
{
    if (scale == m_scale)
        return;
    m_scale = scale;
    Touch();
}

glm::vec3 Transform::EulerDegrees() const
{
    // Inverse of y * x * z.
    const glm::mat3 m = glm::mat3_cast(m_rotation);
    const float x = std::asin(glm::clamp(-m[2][1], -1.0f, 1.0f));
    float y, z;
    if (std::abs(m[2][1]) < 0.99999f) {
        y = std::atan2(m[2][0], m[2][2]);
        z = std::atan2(m[0][1], m[1][1]);
    } else { // looking straight up or down: all turning is in y
        y = std::atan2(-m[0][2], m[0][0]);
        z = 0;
    }
    return glm::degrees(glm::vec3(x, y, z));
}

void Transform::SetEulerDegrees(const glm::vec3& degrees)
{
    const glm::vec3 angle = glm::radians(degrees);
    SetRotation(glm::angleAxis(angle.y, glm::vec3(0, 1, 0)) * glm::angleAxis(angle.x, glm::vec3(1, 0, 0)) *
                glm::angleAxis(angle.z, glm::vec3(0, 0, 1)));
}

const glm::mat4& Transform::ToWorld() const
{
    if (m_stale) {
        const glm::mat3 turn = glm::mat3_cast(m_rotation);
        const glm::vec3 columns[] = {turn[0] * m_scale.x, turn[1] * m_scale.y, turn[2] * m_scale.z, m_position};
        static const glm::mat4 none(1);
        const GameObject* const parent = m_owner.Parent();
        const glm::mat4& outer = parent ? parent->Place().ToWorld() : none;
        for (int i = 0; i < 4; ++i)
            m_toWorld[i] = outer[0] * columns[i].x + outer[1] * columns[i].y + outer[2] * columns[i].z;
        m_toWorld[3] += outer[3];
        m_stale = false;
    }
    return m_toWorld;
}

glm::vec3 Transform::WorldPosition() const
{
    return glm::vec3(ToWorld()[3]);
}

// An axis that is scaled to nothing has no way back: 0.
glm::vec3 Transform::FromWorld(glm::vec3 point) const
{
    if (const GameObject* parent = m_owner.Parent())
        point = parent->Place().FromWorld(point);
    point = glm::conjugate(m_rotation) * (point - m_position);
    for (int axis = 0; axis < 3; ++axis)
        point[axis] = m_scale[axis] != 0 ? point[axis] / m_scale[axis] : 0;
    return point;
}

glm::quat Transform::WorldRotation() const
{
    const GameObject* parent = m_owner.Parent();
    return parent ? parent->Place().WorldRotation() * m_rotation : m_rotation;
}

void Transform::SetWorldPosition(const glm::vec3& position)
{
    const GameObject* parent = m_owner.Parent();
    SetPosition(parent ? parent->Place().FromWorld(position) : position);
}

void Transform::SetWorldRotation(const glm::quat& rotation)
{
    const GameObject* parent = m_owner.Parent();
    SetRotation(parent ? glm::inverse(parent->Place().WorldRotation()) * rotation : rotation);
}

glm::vec3 Transform::Forward() const
{
    return WorldRotation() * glm::vec3(0, 0, 1);
}

void Transform::LookAt(const glm::vec3& worldPoint)
{
    const glm::vec3 way = worldPoint - WorldPosition();
    if (glm::dot(way, way) < 1e-12f)
        return;
    const glm::vec3 forward = glm::normalize(way);
    const bool straight = std::abs(forward.y) > 0.99999f;
    const glm::vec3 right = glm::normalize(glm::cross(straight ? glm::vec3(0, 0, -1) : glm::vec3(0, 1, 0), forward));
    SetWorldRotation(glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward)));
}

uint32_t Transform::Version() const
{
    const GameObject* parent = m_owner.Parent();
    return parent ? std::max(m_version, parent->Place().Version()) : m_version;
}

} // namespace engine
