// Searches below an object of the scene, depth first: a child, all below it, the next child. The object itself doesn't
// count.
#pragma once

#include "engine/core/game_object.h"

#include <string_view>

class SceneObjectEx {
public:
    // To the world's origin, unturned, in its own size, and active.
    static void ResetTransform(engine::GameObject& object)
    {
        object.Place().SetWorldPosition(glm::vec3(0));
        object.Place().SetRotation(object.Parent() ? glm::inverse(object.Parent()->Place().WorldRotation())
                                                   : glm::identity<glm::quat>());
        object.Place().SetScale(glm::vec3(1));
        object.SetActive(true);
    }

    // Where the object stands as seen from the pivot, turned by the angles (in degrees) and its own rotation. Moves
    // nothing.
    static glm::vec3 NewRotateAround(const engine::GameObject& object, const glm::vec3& pivot, const glm::vec3& angles)
    {
        const glm::vec3 turn = glm::radians(angles);
        const glm::quat rotation = glm::angleAxis(turn.y, glm::vec3(0, 1, 0)) *
                                   glm::angleAxis(turn.x, glm::vec3(1, 0, 0)) *
                                   glm::angleAxis(turn.z, glm::vec3(0, 0, 1));
        return rotation * object.Place().Rotation() * (object.Place().WorldPosition() - pivot);
    }

    static engine::GameObject* FindObjectInChild(const engine::GameObject& object, std::string_view name)
    {
        return First<engine::GameObject>(
            object, [name](engine::GameObject& child) { return child.Name() == name ? &child : nullptr; });
    }
    template <class T>
    static T* FindComponentInChild(const engine::GameObject& object, std::string_view name)
    {
        engine::GameObject* found = FindObjectInChild(object, name);
        return found ? found->Get<T>() : nullptr;
    }
    template <class T>
    static T* GetComponentInChild(const engine::GameObject& object)
    {
        return First<T>(object, [](engine::GameObject& child) { return child.Get<T>(); });
    }

private:
    template <class T, class Look>
    static T* First(const engine::GameObject& object, const Look& look)
    {
        for (size_t i = 0; i < object.ChildCount(); ++i) {
            T* found = look(*object.Child(i));
            if (found || (found = First<T>(*object.Child(i), look)))
                return found;
        }
        return nullptr;
    }
};
