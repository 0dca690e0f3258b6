#include "game/util/obj_util.h"

#include "engine/world/animation.h"
#include "engine/world/particles.h"

#include <algorithm>
#include <cctype>

using engine::GameObject;

namespace {

bool SameLetters(std::string_view a, std::string_view b)
{
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

// Calls `step` with each piece, without the blanks around it, until it answers none.
template <class Step>
GameObject* Follow(GameObject* object, std::string_view path, std::string_view separators, const Step& step)
{
    while (object && !path.empty()) {
        const size_t end = std::min(path.find_first_of(separators), path.size());
        std::string_view piece = path.substr(0, end);
        path.remove_prefix(std::min(end + 1, path.size()));
        piece.remove_prefix(std::min(piece.find_first_not_of(" \t"), piece.size()));
        piece = piece.substr(0, piece.find_last_not_of(" \t") + 1);
        object = step(object, piece);
    }
    return object;
}

} // namespace

void ObjUtil::Destroy(GameObject* object, bool atOnce)
{
    if (!object || object->IsDestroyed())
        return;
    if (atOnce)
        object->DestroyNow();
    else
        object->Destroy();
}

GameObject* ObjUtil::FindChildByName(GameObject* object, std::string_view name, bool recursive)
{
    return TravelObj(object, [name](const GameObject& one) { return SameLetters(one.Name(), name); }, recursive, false);
}

GameObject* ObjUtil::FindChildByNameWithCase(GameObject* object, std::string_view name, bool recursive)
{
    return TravelObj(object, [name](const GameObject& one) { return one.Name() == name; }, recursive, false);
}

GameObject* ObjUtil::FindChildByBoneName(GameObject* object, std::string_view name, bool recursive)
{
    return TravelObj(
        object, [name](const GameObject& one) { return one.tag == "Bone" && SameLetters(one.Name(), name); }, recursive,
        false);
}

GameObject* ObjUtil::FindChildByPath(GameObject* object, std::string_view path, std::string_view separators)
{
    return Follow(object, path, separators, [](GameObject* parent, std::string_view name) {
        return FindChildByNameWithCase(parent, name, false);
    });
}

GameObject* ObjUtil::AddChildByPath(GameObject* object, std::string_view path, std::string_view separators)
{
    return Follow(object, path, separators, [](GameObject* parent, std::string_view name) {
        GameObject* child = FindChildByName(parent, name, false);
        return child ? child : GameObject::Create(name, parent);
    });
}

std::string ObjUtil::GetPath(const GameObject* child, const GameObject* parent)
{
    std::string path;
    for (; child && child != parent; child = child->Parent())
        path = path.empty() ? child->Name() : child->Name() + "/" + path;
    return path;
}

void ObjUtil::SetLayerRecursive(GameObject* object, int layer)
{
    if (object)
        object->SetLayerOfAll(layer);
}

void ObjUtil::IdentityTransform(GameObject* object)
{
    if (!object)
        return;
    object->Place().SetPosition(glm::vec3(0));
    object->Place().SetRotation(glm::quat(1, 0, 0, 0));
    object->Place().SetScale(glm::vec3(1));
}

void ObjUtil::SetTransfrom(GameObject* object, GameObject* place)
{
    if (!object)
        return;
    object->SetParent(place ? place->Parent() : nullptr);
    IdentityTransform(object);
    if (!place)
        return;
    object->Place().SetPosition(place->Place().Position());
    object->Place().SetRotation(place->Place().Rotation());
    object->Place().SetScale(place->Place().Scale());
}

float ObjUtil::CalcDuration(GameObject* object)
{
    if (!object)
        return 0;
    float longest = 0;
    std::vector<engine::ParticleSystem*> systems;
    object->GetAll(systems);
    for (const engine::ParticleSystem* system : systems)
        longest = std::max(longest, system->delay + (system->rate > 0 ? std::max(system->duration, system->lifetime)
                                                                      : system->lifetime));
    if (longest > 0)
        return longest;
    std::vector<engine::Animation*> animations;
    object->GetAll(animations);
    for (const engine::Animation* animation : animations)
        for (const engine::Animation::State& state : animation->States())
            longest = std::max(longest, state->Length());
    return longest;
}

bool ObjUtil::CalcLoop(GameObject* object)
{
    std::vector<engine::ParticleSystem*> systems;
    if (object)
        object->GetAll(systems);
    return object && (systems.empty() || std::ranges::any_of(systems, &engine::ParticleSystem::loop));
}
