// Whether the work of a thread is still wanted. Whoever owns the thread says which stop it heeds; long loops ask
// between their blocks.
#pragma once

#include <stdexcept>
#include <stop_token>

namespace common {

struct StoppedError : std::runtime_error {
    StoppedError() : runtime_error("the work isn't wanted any more") {}
};

// For all that this thread does from now on. A thread without one is never stopped.
void HeedStop(std::stop_token stop);
const std::stop_token& ThisThreadsStop();

void GoOnOrThrow();

} // namespace common
