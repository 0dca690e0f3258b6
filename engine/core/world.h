// Owns the scene's objects and runs the frame over them. Main thread only.
#pragma once

#include "engine/core/game_object.h"
#include "engine/core/routines.h"

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

namespace engine {

// Places in the frame where other rooms hook in, in this order.
enum class FrameStep {
    Input,   // before anything else: pointer and keys reach the interface
    Rebuild, // after all game code: layouts and meshes that are dirty
    Draw,    // after that
    Present,
};

class World {
public:
    // The one world of the process. Made on first use; End() frees all of it.
    static World& The();
    static void End();

    // One frame: input, starts, fixed steps, frames, routines, late frames, rebuild, draw, end-of-frame routines,
    // present, and last the memory of what was destroyed.
    void Frame();

    // The hook runs each frame as long as the answer lives.
    using Hook = std::shared_ptr<void>;
    [[nodiscard]] Hook OnFrameStep(FrameStep step, std::function<void()> run);

    // Asks everyone who hooked in with OnWantsToQuit; one "no" refuses. Else the current frame is the last.
    void RequestQuit();
    bool HasQuit() const { return m_hasQuit; }
    [[nodiscard]] Hook OnWantsToQuit(std::function<bool()> mayQuit);

    void SetFocus(bool hasFocus);
    void SetPaused(bool isPaused);
    // The device runs short of memory.
    void TellLowMemory();
    [[nodiscard]] Hook OnLowMemory(std::function<void()> run);

    size_t RootCount() const { return m_roots.size(); }
    GameObject* Root(size_t index) const { return m_roots[index].get(); }
    // By path from a root, "Client/Sound"; a single name is also looked for below.
    GameObject* Find(std::string_view path) const;

    // Destroys all roots but those that stay across scenes.
    void ClearScene();

    Routines& AllRoutines() { return m_routines; }
    // A hidden behaviour that lives as long as the world: the owner of routines that have no other.
    Behaviour& Host();

private:
    friend class GameObject;
    friend class Component;

    template <class Function>
    struct Hooked {
        FrameStep step;
        Function run;
    };
    template <class Function>
    using Hooks = std::vector<std::weak_ptr<Hooked<Function>>>;

    World();
    ~World();

    void Enter(Behaviour& behaviour);
    void Leave(Behaviour& behaviour);
    void Walk(Behaviour::Step step, void (Behaviour::*hook)());
    void StartNew();
    void RunHooks(FrameStep step);
    void TellAll(const char* what, const std::function<void(Behaviour&)>& tell);
    void FreeDestroyed();

    RecycledList<std::unique_ptr<GameObject>> m_roots;
    std::vector<Behaviour*> m_lists[Behaviour::StepCount]; // holes are left by those that went
    bool m_hasHoles[Behaviour::StepCount] = {};
    std::vector<Ref<Behaviour>> m_new;
    std::vector<Ref<GameObject>> m_leaving;
    RecycledList<std::unique_ptr<GameObject>> m_deadObjects;
    RecycledList<std::unique_ptr<Component>> m_deadComponents;
    Hooks<std::function<void()>> m_hooks;
    Hooks<std::function<void()>> m_lowMemoryHooks;
    Hooks<std::function<bool()>> m_quitHooks;
    Routines m_routines;
    Behaviour* m_host = nullptr;
    double m_fixedTime = 0;
    int m_walking = 0;
    bool m_hasQuit = false;
    bool m_isEnding = false; // what is made now never wakes
};

} // namespace engine
