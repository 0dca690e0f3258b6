// What modules, managers and the kernel have in common: made, started over several frames, updated each frame,
// released. Main thread only.
#pragma once

#include "engine/core/behaviour.h"

#include <memory>
#include <string>
#include <string_view>

// Carries the routines of someone who is no engine object.
class NoneBehaviour : public engine::Behaviour {
public:
    static NoneBehaviour* Create(std::string_view name);
};

class LifeCycle {
public:
    LifeCycle() = default;
    LifeCycle(const LifeCycle&) = delete;
    LifeCycle& operator=(const LifeCycle&) = delete;
    virtual ~LifeCycle();

    bool IsCreated() const { return m_created; }
    bool IsRuning() const { return m_running; }
    bool IsReleasing() const { return m_releasing; }

    void Initialization();
    engine::Routine Start();
    void Update();
    void Stop();
    void Reset() { OnReset(); }
    void Release();

    std::string ClassName() const;

protected:
    // The hooks. What they throw is logged and the others go on.
    virtual bool OnInitialization() { return true; }
    virtual engine::Routine OnStart(); // waits one frame
    virtual void OnUpdate() {}
    virtual void OnStop() {}
    virtual void OnReset() {}
    virtual void OnRelease() {}

    // A host for routines of its own; Behaviour() is none before. It ends with Release.
    void EnableMono();
    void DisableMono();
    NoneBehaviour* Behaviour() const { return m_behaviour.Get(); }

private:
    bool m_created = false;
    bool m_running = false;
    bool m_releasing = false;
    engine::Ref<NoneBehaviour> m_behaviour;
};
