// The only clock, for time-outs too. All values stand still within a frame. Any thread may ask for Now, Milliseconds
// and UtcMilliseconds, all else belongs to the main thread.
#pragma once

#include <cstdint>

namespace engine {

class Clock {
public:
    // Seconds since the program started.
    static double Now();
    // Whole milliseconds since the program started.
    static uint64_t Milliseconds();
    // Length of the last frame in seconds, and the same times the time scale.
    static double FrameTime();
    static double GameFrameTime();
    // Sum of the scaled frames.
    static double GameTime();
    static uint64_t FrameCount();

    static double TimeScale();
    static void SetTimeScale(double scale);

    // Milliseconds since 1970 in UTC. Moves with the clock above, so it never jumps back during a run.
    static int64_t UtcMilliseconds();

    // Each frame counts this many milliseconds, however long it takes; 0 goes back to real time.
    static void SetStep(uint32_t milliseconds);
    static uint32_t Step();

    // Called once at the start of each frame by the engine.
    static void BeginFrame();
};

// Something outside the process is under way (a request, a socket). While one lives, counted frames also take their
// time.
class RealTimeWork {
public:
    RealTimeWork();
    ~RealTimeWork();
    RealTimeWork(const RealTimeWork&) = delete;
    RealTimeWork& operator=(const RealTimeWork&) = delete;

    static bool Any();
};

// Threads of this process are at work: they read or decode. Counted frames wait until it is done, so a busy machine
// takes longer but shows the same. It has to end without the main thread.
class OwnWork {
public:
    OwnWork();
    ~OwnWork();
    OwnWork(const OwnWork&) = delete;
    OwnWork& operator=(const OwnWork&) = delete;

    static void Wait();
};

} // namespace engine
