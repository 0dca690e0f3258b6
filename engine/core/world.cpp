#include "engine/core/world.h"

#include "engine/core/clock.h"
#include "engine/core/input.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"

#include <algorithm>

namespace engine {
namespace {

World* s_world = nullptr;

constexpr const char* kHookNames[] = {"OnFixedStep", "OnFrame", "OnLateFrame"};
constexpr double kLongestCatchUp = 0.3; // seconds of fixed steps after a stall; the rest is dropped

struct HostBehaviour : Behaviour {};

template <class Hooks, class Function>
std::shared_ptr<void> AddHook(Hooks& hooks, FrameStep step, Function run)
{
    using Hooked = typename Hooks::value_type::element_type;
    std::erase_if(hooks, [](const auto& one) { return one.expired(); });
    auto hook = std::make_shared<Hooked>(Hooked{step, std::move(run)});
    hooks.push_back(hook);
    return hook;
}

} // namespace

World& World::The()
{
    if (!s_world) {
        s_world = new World;
    }
    return *s_world;
}

void World::End()
{
    if (!s_world)
        return;
    World& world = *s_world;
    world.m_isEnding = true;
    while (!world.m_roots.empty())
        world.m_roots.back()->DestroyNow();
    world.FreeDestroyed();
    MainThread::DropPosted();
    delete s_world;
    s_world = nullptr;
}

World::World() = default;
World::~World() = default;

Behaviour& World::Host()
{
    if (!m_host) {
        GameObject* object = GameObject::Create("Host");
        object->KeepAcrossScenes();
        m_host = object->Add<HostBehaviour>();
    }
    return *m_host;
}

void World::Enter(Behaviour& behaviour)
{
    if (!behaviour.m_started) {
        m_new.emplace_back(&behaviour);
        return; // joins the lists once it has started
    }
    for (int step = 0; step < Behaviour::StepCount; ++step)
        if (behaviour.m_takesPart[step] && behaviour.m_place[step] < 0) {
            behaviour.m_place[step] = int(m_lists[step].size());
            m_lists[step].push_back(&behaviour);
        }
}

void World::Leave(Behaviour& behaviour)
{
    for (int step = 0; step < Behaviour::StepCount; ++step)
        if (behaviour.m_place[step] >= 0) {
            m_lists[step][behaviour.m_place[step]] = nullptr;
            behaviour.m_place[step] = -1;
            m_hasHoles[step] = true;
        }
}

void World::StartNew()
{
    const size_t count = m_new.size();
    for (size_t i = 0; i < count; ++i) {
        const Ref<Behaviour> behaviour = m_new[i];
        if (!behaviour || !behaviour->m_live || behaviour->m_started)
            continue;
        behaviour->m_started = true;
        try {
            behaviour->OnStart();
        } catch (const std::exception& error) {
            LogError("OnStart of {} failed: {}", behaviour ? behaviour->Describe() : "a lost object", error.what());
        }
        if (behaviour && behaviour->m_live)
            Enter(*behaviour);
    }
    m_new.erase(m_new.begin(), m_new.begin() + ptrdiff_t(count));
}

void World::Walk(Behaviour::Step step, void (Behaviour::*hook)())
{
    std::vector<Behaviour*>& list = m_lists[step];
    const size_t count = list.size(); // those that come now wait for the next time
    ++m_walking;
    for (size_t i = 0; i < count;) {
        Behaviour* behaviour = nullptr;
        try {
            while (i < count)
                if ((behaviour = list[i++]))
                    (behaviour->*hook)();
        } catch (const std::exception& error) {
            LogError("{} of {} failed: {}", kHookNames[step], behaviour->Describe(), error.what());
        } catch (...) {
            LogError("{} of {} failed for an unknown reason", kHookNames[step], behaviour->Describe());
        }
    }
    --m_walking;
    if (m_hasHoles[step] && !m_walking) {
        m_hasHoles[step] = false;
        size_t kept = 0;
        for (Behaviour* behaviour : list)
            if (behaviour) {
                behaviour->m_place[step] = int(kept);
                list[kept++] = behaviour;
            }
        list.resize(kept);
    }
}

void World::RunHooks(FrameStep step)
{
    for (size_t i = 0; i < m_hooks.size(); ++i) {
        const auto hook = m_hooks[i].lock();
        if (!hook || hook->step != step)
            continue;
        try {
            hook->run();
        } catch (const std::exception& error) {
            LogError("a step of the frame failed: {}", error.what());
        }
    }
}

void World::Frame()
{
    Clock::BeginFrame();
    Input::BeginFrame();
    MainThread::RunPosted(MainThread::InFrame);
    RunHooks(FrameStep::Input);

    StartNew();
    m_fixedTime = std::min(m_fixedTime + Clock::GameFrameTime(), kLongestCatchUp);
    while (m_fixedTime >= Behaviour::kFixedStepSeconds - 1e-9) {
        m_fixedTime -= Behaviour::kFixedStepSeconds;
        MainThread::RunPosted(MainThread::InFixedStep);
        Walk(Behaviour::Fixed, &Behaviour::OnFixedStep);
    }
    Walk(Behaviour::Frame, &Behaviour::OnFrame);
    m_routines.Step();
    Walk(Behaviour::LateFrame, &Behaviour::OnLateFrame);

    RunHooks(FrameStep::Rebuild);
    RunHooks(FrameStep::Draw);
    m_routines.StepEndOfFrame();
    RunHooks(FrameStep::Present);
    FreeDestroyed();
}

void World::FreeDestroyed()
{
    for (size_t i = 0; i < m_leaving.size(); ++i)
        if (const Ref<GameObject> object = m_leaving[i])
            object->DestroyNow();
    m_leaving.clear();
    if (m_deadObjects.empty() && m_deadComponents.empty())
        return;
    m_routines.DropOrphans();
    // Destructors may destroy further objects: take the lists away first.
    const auto objects = std::move(m_deadObjects);
    const auto components = std::move(m_deadComponents);
    m_deadObjects.clear();
    m_deadComponents.clear();
}

World::Hook World::OnFrameStep(FrameStep step, std::function<void()> run)
{
    return AddHook(m_hooks, step, std::move(run));
}

World::Hook World::OnWantsToQuit(std::function<bool()> mayQuit)
{
    return AddHook(m_quitHooks, FrameStep::Input, std::move(mayQuit));
}

World::Hook World::OnLowMemory(std::function<void()> run)
{
    return AddHook(m_lowMemoryHooks, FrameStep::Input, std::move(run));
}

void World::RequestQuit()
{
    if (m_hasQuit)
        return;
    for (size_t i = 0; i < m_quitHooks.size(); ++i)
        if (const auto hook = m_quitHooks[i].lock(); hook && !hook->run())
            return;
    m_hasQuit = true;
    TellAll("OnQuit", [](Behaviour& behaviour) { behaviour.OnQuit(); });
}

void World::TellLowMemory()
{
    for (size_t i = 0; i < m_lowMemoryHooks.size(); ++i)
        if (const auto hook = m_lowMemoryHooks[i].lock())
            hook->run();
}

void World::TellAll(const char* what, const std::function<void(Behaviour&)>& tell)
{
    std::vector<Behaviour*> all;
    for (size_t i = 0; i < m_roots.size(); ++i)
        m_roots[i]->GetAll(all);
    const std::vector<Ref<Behaviour>> told(all.begin(), all.end());
    for (const Ref<Behaviour>& behaviour : told) {
        if (!behaviour || !behaviour->m_live)
            continue;
        try {
            tell(*behaviour);
        } catch (const std::exception& error) {
            LogError("{} failed: {}", what, error.what());
        }
    }
}

void World::SetFocus(bool hasFocus)
{
    TellAll("OnFocus", [=](Behaviour& behaviour) { behaviour.OnFocus(hasFocus); });
}

void World::SetPaused(bool isPaused)
{
    TellAll("OnPause", [=](Behaviour& behaviour) { behaviour.OnPause(isPaused); });
}

GameObject* World::Find(std::string_view path) const
{
    const size_t slash = path.find('/');
    for (const std::unique_ptr<GameObject>& root : m_roots)
        if (root->Name() == path.substr(0, slash)) {
            if (slash == std::string_view::npos)
                return root.get();
            if (GameObject* found = root->Find(path.substr(slash + 1)))
                return found;
        }
    for (const std::unique_ptr<GameObject>& root : m_roots)
        if (GameObject* found = root->Find(path, true))
            return found;
    return nullptr;
}

void World::ClearScene()
{
    for (size_t i = m_roots.size(); i-- > 0;)
        if (i < m_roots.size() && !m_roots[i]->m_keepAcrossScenes)
            m_roots[i]->DestroyNow();
}

} // namespace engine
