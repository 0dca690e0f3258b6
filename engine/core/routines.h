// Runs the started routines. Behaviours start theirs through Behaviour::StartRoutine.
#pragma once

#include "engine/core/object.h"
#include "engine/core/routine.h"

#include <memory>
#include <vector>

namespace engine {

class Behaviour;

class Routines {
public:
    Routines();
    ~Routines();

    // The first step runs at once. A routine that ended in it answers 0.
    RoutineId Start(Behaviour& owner, Routine routine);
    void Stop(RoutineId id);
    void StopAll(const Behaviour& owner);
    bool IsRunning(RoutineId id) const;
    size_t Count() const;

    // One step for each routine whose wait is over. Those started meanwhile wait for the next frame.
    void Step();
    void StepEndOfFrame();
    // Frees the routines whose owner is destroyed; call it before the owners' memory goes.
    void DropOrphans();

private:
    struct Run;
    void Resume(Run& run);
    void StepAll(bool endOfFrame);
    void Sweep();
    Run* Find(RoutineId id) const;

    std::vector<std::unique_ptr<Run>> m_runs; // in the order of their start
    std::vector<std::unique_ptr<Run>> m_spare;
    RoutineId m_last = 0;
    int m_stepping = 0;
    bool m_anyEnded = false;
};

} // namespace engine
