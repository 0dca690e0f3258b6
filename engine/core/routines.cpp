#include "engine/core/routines.h"

#include "engine/core/behaviour.h"
#include "engine/core/clock.h"
#include "engine/core/game_object.h"
#include "engine/core/log.h"

namespace engine {

std::suspend_always Routine::promise_type::await_transform(Seconds time)
{
    wait.kind = Wait::GameTime;
    wait.until = Clock::GameTime() + time.span;
    return {};
}

std::suspend_always Routine::promise_type::await_transform(RealSeconds time)
{
    wait.kind = Wait::RealTime;
    wait.until = Clock::Now() + time.span;
    return {};
}

struct Routines::Run {
    RoutineId id = 0;
    Ref<Behaviour> owner;
    Routine routine;
    Routine::Handle leaf; // the innermost routine that is waited for
    uint64_t frame = 0;   // in which it waits since
    bool running = false;
    bool ended = false;
};

Routines::Routines() = default;
Routines::~Routines() = default;

RoutineId Routines::Start(Behaviour& owner, Routine routine)
{
    if (!routine.m_handle || owner.IsDestroyed())
        return 0;
    std::unique_ptr<Run> run;
    if (m_spare.empty()) {
        run = std::make_unique<Run>();
    } else {
        run = std::move(m_spare.back());
        m_spare.pop_back();
    }
    run->id = ++m_last;
    run->owner = Ref<Behaviour>(&owner);
    run->routine = std::move(routine);
    run->leaf = run->routine.m_handle;
    run->ended = false;
    Run& started = *run;
    m_runs.push_back(std::move(run));
    ++m_stepping; // keeps the run in its place whatever its first step does
    Resume(started);
    --m_stepping;
    const RoutineId id = started.ended ? 0 : started.id;
    Sweep();
    return id;
}

void Routines::Resume(Run& run)
{
    run.running = true;
    while (!run.ended) {
        const Routine::Handle leaf = run.leaf;
        leaf.promise().wait.kind = Routine::Wait::None;
        leaf.resume();
        if (leaf.done()) {
            if (leaf.promise().parent) {
                run.leaf = leaf.promise().parent;
                continue;
            }
            if (leaf.promise().error) {
                try {
                    std::rethrow_exception(leaf.promise().error);
                } catch (const std::exception& error) {
                    LogError("a routine of {} failed: {}", run.owner ? run.owner->Describe() : "a lost object",
                             error.what());
                } catch (...) {
                    LogError("a routine failed for an unknown reason");
                }
            }
            run.ended = true;
        } else if (leaf.promise().wait.kind == Routine::Wait::Child) {
            run.leaf = leaf.promise().wait.child;
        } else {
            run.frame = Clock::FrameCount();
            break;
        }
    }
    run.running = false;
    m_anyEnded |= run.ended;
}

void Routines::StepAll(bool endOfFrame)
{
    ++m_stepping;
    const size_t count = m_runs.size();
    const uint64_t frame = Clock::FrameCount();
    for (size_t i = 0; i < count; ++i) {
        Run& run = *m_runs[i];
        if (run.ended || run.running)
            continue;
        if (!run.owner) {
            run.ended = m_anyEnded = true;
            continue;
        }
        const Routine::Wait& wait = run.leaf.promise().wait;
        if ((wait.kind == Routine::Wait::FrameEnd) != endOfFrame)
            continue;
        bool over = false;
        switch (wait.kind) {
        case Routine::Wait::Frame:
            over = run.frame < frame;
            break;
        case Routine::Wait::FrameEnd:
            over = true;
            break;
        case Routine::Wait::GameTime:
            over = Clock::GameTime() >= wait.until && run.frame < frame;
            break;
        case Routine::Wait::RealTime:
            over = Clock::Now() >= wait.until && run.frame < frame;
            break;
        case Routine::Wait::Condition:
            try {
                over = run.frame < frame && wait.isOver(wait.context);
            } catch (const std::exception& error) {
                LogError("what a routine of {} waits for failed: {}", run.owner->Describe(), error.what());
                run.ended = m_anyEnded = true;
            }
            break;
        case Routine::Wait::None:
        case Routine::Wait::Child:
            break;
        }
        if (over && !run.ended)
            Resume(run);
    }
    --m_stepping;
    Sweep();
}

void Routines::Step()
{
    StepAll(false);
}

void Routines::StepEndOfFrame()
{
    StepAll(true);
}

void Routines::Sweep()
{
    if (m_stepping || !m_anyEnded)
        return;
    m_anyEnded = false;
    // Freeing a routine runs the destructors of its locals, which may start or stop others: take the dead out first.
    std::vector<std::unique_ptr<Run>> dead;
    size_t kept = 0;
    for (size_t i = 0; i < m_runs.size(); ++i) {
        if (m_runs[i]->ended && !m_runs[i]->running)
            dead.push_back(std::move(m_runs[i]));
        else if (kept++ != i)
            m_runs[kept - 1] = std::move(m_runs[i]);
    }
    m_runs.resize(kept);
    for (std::unique_ptr<Run>& run : dead) {
        run->routine = Routine();
        run->leaf = nullptr;
        run->owner = nullptr;
        run->id = 0;
        m_spare.push_back(std::move(run));
    }
}

void Routines::DropOrphans()
{
    for (size_t i = 0; i < m_runs.size(); ++i)
        if (!m_runs[i]->owner)
            m_runs[i]->ended = m_anyEnded = true;
    Sweep();
}

Routines::Run* Routines::Find(RoutineId id) const
{
    // Ids grow along the list.
    const auto found =
        std::lower_bound(m_runs.begin(), m_runs.end(), id,
                         [](const std::unique_ptr<Run>& run, RoutineId wanted) { return run->id < wanted; });
    return found != m_runs.end() && (*found)->id == id && !(*found)->ended ? found->get() : nullptr;
}

void Routines::Stop(RoutineId id)
{
    if (Run* run = Find(id)) {
        run->ended = m_anyEnded = true;
        Sweep();
    }
}

void Routines::StopAll(const Behaviour& owner)
{
    for (size_t i = 0; i < m_runs.size(); ++i)
        if (m_runs[i]->owner == &owner)
            m_runs[i]->ended = m_anyEnded = true;
    Sweep();
}

bool Routines::IsRunning(RoutineId id) const
{
    return Find(id) != nullptr;
}

size_t Routines::Count() const
{
    return m_runs.size();
}

} // namespace engine
