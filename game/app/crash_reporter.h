// Leaves a trace of a crash: the error or signal and the callers, on the standard error output and beside the log.
#pragma once

#include <string>

class CrashReporter {
public:
    static void Enable();
    // Where "crash.txt" goes.
    static void SetFolder(const std::string& folder);
};
