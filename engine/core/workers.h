// Threads for work that would hold up the frame: reading, decoding.
//
//     Workers::Run([path] {
//         auto picture = std::make_shared<Picture>(Read(path));
//         MainThread::Post([picture] { Show(*picture); });
//     });
//
// Work that hasn't begun when the program ends is dropped.
#pragma once

#include <functional>

namespace engine {

class Workers {
public:
    // Any thread. In the order of the calls, a few at once. What it throws is told. It mustn't wait for the main
    // thread: counted frames wait for it.
    static void Run(std::function<void()> work);
};

} // namespace engine
