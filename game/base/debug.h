// The client's log. A line gets its kind, time and frame, goes to the engine's log and waits for the log file, which is
// written once a frame. Any thread may write; a line of usual length allocates nothing.
//
//     CDebug::Log("create cost time: {0}, {1}", seconds, name);
#pragma once

#include <fmt/format.h>

#include <atomic>
#include <exception>
#include <string>
#include <string_view>

// Whether an error is also shown in the engine's log or only written to the file.
enum class DebugError { No, Yes };

class CDebug {
public:
    enum LogLevel { All, OnlyWarning, OnlyError, OnlyException, Close };

    static inline std::atomic<LogLevel> LogLv = All;
    static inline std::atomic<bool> UseOutPutFile = true;
    static inline std::atomic<bool> IsEditorUse = false;       // the bare message, without kind and time
    static inline std::atomic<bool> IsTestState = false;       // lines of Test are written
    static inline std::atomic<bool> IsForceStackTrace = false; // every line carries the addresses of its callers
    static inline std::atomic<int> frameCount = 0;

    // Start-up shows errors only from some point on. Nothing changes when someone looks for something and has told the
    // engine's log to keep everything.
    static void SetLevel(LogLevel level);

    static void Log(std::string_view text) { Write(Kind::Log, text); }
    static void Test(std::string_view text) { Write(Kind::Test, text); }
    static void LogWarning(std::string_view text) { Write(Kind::Warning, text); }
    static void LogError(std::string_view text, DebugError show = DebugError::Yes)
    {
        Write(show == DebugError::Yes ? Kind::Error : Kind::QuietError, text);
    }
    static void LogException(const std::exception& error) { Write(Kind::Exception, error.what()); }
    // The text, directly followed by the error's message.
    static void LogException(std::string_view text, const std::exception& error);

    template <class First, class... Rest>
    static void Log(fmt::format_string<First, Rest...> format, First&& first, Rest&&... rest)
    {
        Format(Kind::Log, format, std::forward<First>(first), std::forward<Rest>(rest)...);
    }
    template <class First, class... Rest>
    static void Test(fmt::format_string<First, Rest...> format, First&& first, Rest&&... rest)
    {
        Format(Kind::Test, format, std::forward<First>(first), std::forward<Rest>(rest)...);
    }
    template <class First, class... Rest>
    static void LogWarning(fmt::format_string<First, Rest...> format, First&& first, Rest&&... rest)
    {
        Format(Kind::Warning, format, std::forward<First>(first), std::forward<Rest>(rest)...);
    }
    template <class First, class... Rest>
    static void LogError(fmt::format_string<First, Rest...> format, First&& first, Rest&&... rest)
    {
        Format(Kind::Error, format, std::forward<First>(first), std::forward<Rest>(rest)...);
    }

    // Takes what waits for the file. The taker's old capacity is used for the next lines.
    static void Save(std::string& text);

private:
    enum class Kind { Log, Test, Warning, Error, QuietError, Exception };
    static bool Passes(Kind kind);
    static void Write(Kind kind, std::string_view message);

    // Callers only pack their arguments: formatting in each of them would cost every source seconds to compile.
    template <class... Args>
    static void Format(Kind kind, fmt::format_string<Args...> format, Args&&... args)
    {
        if (Passes(kind))
            FormatPacked(kind, format, fmt::make_format_args(args...));
    }
    static void FormatPacked(Kind kind, fmt::string_view format, fmt::format_args args);
};

class DebugView {
public:
    static void Log(std::string_view message) { CDebug::Log(message); }
    static void LogError(std::string_view message, DebugError show = DebugError::Yes)
    {
        CDebug::LogError(message, show);
    }
    // Turns on or off that errors of the engine's log get into this one. Answers whether it is on now.
    static bool AddSysLog();
};

// Runs the step; what it throws becomes a log line that starts with `what`. Answers whether it went through.
template <class Step>
bool Guarded(std::string_view what, Step&& step)
{
    try {
        step();
        return true;
    } catch (const std::exception& error) {
        CDebug::LogException(what, error);
    }
    return false;
}
