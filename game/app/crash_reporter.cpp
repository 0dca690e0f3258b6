#include "game/app/crash_reporter.h"

#include "game/base/async_result.h"
#include "game/base/debug.h"
#include "game/base/log_module.h"

#include <csignal>
#include <cstring>
#include <execinfo.h>
#include <fcntl.h>
#include <unistd.h>

namespace {

char s_path[512] = "crash.txt";
std::terminate_handler s_terminate = nullptr;

// Only what a signal handler may do.
void WriteCallers(const char* reason)
{
    void* callers[64];
    const int count = backtrace(callers, int(std::size(callers)));
    const int file = open(s_path, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    for (const int out : {STDERR_FILENO, file}) {
        if (out < 0)
            continue;
        if (write(out, reason, std::strlen(reason)) >= 0 && write(out, "\n", 1) >= 0)
            backtrace_symbols_fd(callers, count, out);
    }
    if (file >= 0)
        close(file);
}

void OnSignal(int signal)
{
    std::signal(signal, SIG_DFL);
    switch (signal) {
    case SIGSEGV:
        WriteCallers("The client crashed: invalid memory access");
        break;
    case SIGBUS:
        WriteCallers("The client crashed: bus error");
        break;
    case SIGFPE:
        WriteCallers("The client crashed: invalid arithmetic");
        break;
    case SIGILL:
        WriteCallers("The client crashed: invalid instruction");
        break;
    default:
        WriteCallers("The client was aborted");
        break;
    }
    std::raise(signal);
}

void OnTerminate()
{
    if (const std::exception_ptr error = std::current_exception()) {
        CDebug::LogError("An error was caught by nobody: {0}", ErrorText(error));
        LogModule::Instance().Flush();
    }
    s_terminate();
}

} // namespace

void CrashReporter::SetFolder(const std::string& folder)
{
    const std::string path = folder + "/crash.txt";
    if (path.size() < sizeof s_path)
        std::memcpy(s_path, path.c_str(), path.size() + 1);
}

void CrashReporter::Enable()
{
    if (s_terminate)
        return;
    s_terminate = std::set_terminate(OnTerminate);
    void* warmUp[1];
    backtrace(warmUp, 1); // its first call loads a library, which a signal handler can't
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) {
        struct sigaction present{};
        sigaction(signal, nullptr, &present);
        if (present.sa_handler == SIG_DFL) // else a debugging tool is at work
            std::signal(signal, OnSignal);
    }
}
