// What the game does with the engine's objects and the trees below them. Every operation takes a missing object. Main
// thread only.
#pragma once

#include "engine/core/game_object.h"

#include <string>
#include <string_view>

class ObjUtil {
public:
    // At the end of the frame, or at once.
    static void Destroy(engine::GameObject* object, bool atOnce = false);

    // The first object for which the test is true: itself if included, then its children, then what is below each.
    template <class Test>
    static engine::GameObject* TravelObj(engine::GameObject* object, const Test& test, bool recursive,
                                         bool includeSelf);

    static engine::GameObject* FindChildByName(engine::GameObject* object, std::string_view name, bool recursive);
    static engine::GameObject* FindChildByNameWithCase(engine::GameObject* object, std::string_view name,
                                                       bool recursive);
    // Only objects with the tag "Bone".
    static engine::GameObject* FindChildByBoneName(engine::GameObject* object, std::string_view name, bool recursive);

    // One level for each piece of the path; any of the characters separates. An empty path is the object itself.
    static engine::GameObject* FindChildByPath(engine::GameObject* object, std::string_view path,
                                               std::string_view separators = "/");
    // The same; makes the levels that are missing.
    static engine::GameObject* AddChildByPath(engine::GameObject* object, std::string_view path,
                                              std::string_view separators = "/");
    // The names from below `parent` down to `child`; from the root when it isn't above it.
    static std::string GetPath(const engine::GameObject* child, const engine::GameObject* parent);

    static void SetLayerRecursive(engine::GameObject* object, int layer);
    static void IdentityTransform(engine::GameObject* object);
    // Puts the first where the second is, under the same parent. Without a second it becomes a root at the origin.
    static void SetTransfrom(engine::GameObject* object, engine::GameObject* place);

    // Of the visual effect below the object: its length in seconds, and whether it goes on for ever.
    static float CalcDuration(engine::GameObject* object);
    static bool CalcLoop(engine::GameObject* object);
};

template <class Test>
engine::GameObject* ObjUtil::TravelObj(engine::GameObject* object, const Test& test, bool recursive, bool includeSelf)
{
    if (!object)
        return nullptr;
    if (includeSelf && test(*object))
        return object;
    for (size_t i = 0; i < object->ChildCount(); ++i)
        if (test(*object->Child(i)))
            return object->Child(i);
    if (recursive)
        for (size_t i = 0; i < object->ChildCount(); ++i)
            if (engine::GameObject* found = TravelObj(object->Child(i), test, true, false))
                return found;
    return nullptr;
}
