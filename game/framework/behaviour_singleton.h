// Engine behaviours of which there is one: placed in the scene, or made on first use. Main thread only.
#pragma once

#include "engine/core/game_object.h"
#include "engine/core/world.h"

#include <vector>

// All live ones of a kind, in any scene.
template <class T>
std::vector<T*> FindLiveBehaviours()
{
    std::vector<T*> found;
    const engine::World& world = engine::World::The();
    for (size_t i = 0; i < world.RootCount(); ++i)
        world.Root(i)->template GetAll<T>(found);
    return found;
}

// A second one that wakes removes its own object. After its end the next use finds or makes another.
template <class T>
class MonoSingleton : public engine::Behaviour {
public:
    static T* Instance()
    {
        if (s_instance)
            return s_instance.Get();
        if (const std::vector<T*> found = FindLiveBehaviours<T>(); !found.empty())
            return (s_instance = found.front()).Get();
        engine::GameObject* object = engine::GameObject::Create("Singleton");
        object->KeepAcrossScenes();
        s_instance = object->Add<T>();
        return s_instance.Get();
    }
    static bool HasInstance() { return bool(s_instance); }
    void Destroy()
    {
        if (s_instance)
            s_instance->Owner().Destroy();
        s_instance = nullptr;
    }

    // Who overrides these calls them too.
    void OnWake() override
    {
        if (!s_instance)
            s_instance = static_cast<T*>(this);
        else if (s_instance != static_cast<T*>(this))
            Owner().Destroy();
    }
    void OnDestroy() override { s_instance = nullptr; }
    void OnQuit() override { s_instance = nullptr; }

private:
    static inline engine::Ref<T> s_instance;
};

// Once one was destroyed there is never another: Instance() answers none from then on.
template <class T>
class SingletonBehaviour : public engine::Behaviour {
public:
    static T* Instance()
    {
        if (s_isOver || s_instance)
            return s_instance.Get();
        if (const std::vector<T*> found = FindLiveBehaviours<T>(); !found.empty())
            return (s_instance = found.front()).Get();
        engine::GameObject* object = engine::GameObject::Create("Singleton");
        object->KeepAcrossScenes();
        s_instance = object->Add<T>();
        return s_instance.Get();
    }

    void OnWake() override { s_instance = static_cast<T*>(this); }
    void OnDestroy() override
    {
        if (!s_instance)
            return;
        s_isOver = true;
        s_instance = nullptr;
    }

private:
    static inline engine::Ref<T> s_instance;
    static inline bool s_isOver = false;
};
