// How workers hand their finished values over.
#pragma once

#include <functional>

namespace engine {

class MainThread {
public:
    // When posted work runs: at the start of a frame, or in the next fixed step.
    enum When { InFrame, InFixedStep };

    // Any thread. Nothing runs before what was posted earlier, so a value for the frame also waits for the step that
    // one before it waits for. What is posted from there waits for the next frame or step.
    static void Post(std::function<void()> run, When when = InFrame);

    // Whether the caller is on the main thread: the one that loaded the engine.
    static bool IsCurrent();

    static void RunPosted(When when); // by the world
    static void DropPosted();         // at the end: nobody is left to take them
};

} // namespace engine
