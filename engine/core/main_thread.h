// How workers hand their finished values over.
#pragma once

#include <functional>

namespace engine {

class MainThread {
public:
    // Any thread. Runs at the start of the next frame, in the order of posting. What is posted from there waits a
    // frame.
    static void Post(std::function<void()> run);

    // Whether the caller is on the main thread: the one that loaded the engine.
    static bool IsCurrent();

    static void RunPosted();  // by the world
    static void DropPosted(); // at the end: nobody is left to take them
};

} // namespace engine
