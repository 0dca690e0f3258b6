/*
 * Takes an object through its phases: each public call runs the matching hook, and flags record
 * how far it came. Routines run on a separate engine object, made on demand and destroyed with the
 * release or the destructor.
 */
#include "game/framework/life_cycle.h"

#include "common/type_name.h"
#include "game/base/debug.h"

#include "engine/core/game_object.h"

NoneBehaviour* NoneBehaviour::Create(std::string_view name)
{
    engine::GameObject* object = engine::GameObject::Create(name);
    object->KeepAcrossScenes();
    return object->Add<NoneBehaviour>();
}

LifeCycle::~LifeCycle()
{
    DisableMono();
}

std::string LifeCycle::ClassName() const
{
    return common::TypeName(typeid(*this));
}

void LifeCycle::Initialization()
{
    m_created = false;
    // The flag takes the hook's answer only when it returns, so a hook that throws leaves it
    // false.
    Guarded(ClassName() + " could not be made: ", [this] { m_created = OnInitialization(); });
}

engine::Routine LifeCycle::Start()
{
    try {
        co_await OnStart();
        // Reached only after the whole start routine; a failed start leaves IsRuning false.
        m_running = true;
    } catch (const std::exception& error) {
        CDebug::LogException(ClassName() + " could not start: ", error);
    }
}

engine::Routine LifeCycle::OnStart()
{
    co_await engine::NextFrame();
}

void LifeCycle::Update()
{
    try {
        OnUpdate();
    } catch (const std::exception& error) {
        CDebug::LogException(ClassName() + ": ", error);
    }
}

void LifeCycle::Stop()
{
    OnStop();
    m_running = false;
}

void LifeCycle::Release()
{
    m_releasing = true;
    Guarded(ClassName() + " failed at its release: ", [this] { OnRelease(); });
    // Comes after the hook, which can therefore still use Behaviour().
    DisableMono();
    m_created = false;
    m_releasing = false;
}

void LifeCycle::EnableMono()
{
    if (!m_behaviour)
        m_behaviour = NoneBehaviour::Create(ClassName());
}

void LifeCycle::DisableMono()
{
    if (m_behaviour) {
        m_behaviour->StopAllRoutines(); // at once: the object lives until the end of the frame
        m_behaviour->Owner().Destroy();
    }
    m_behaviour = nullptr;
}
