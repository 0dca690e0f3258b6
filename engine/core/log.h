// The engine's log: levels, and subscribers that see every line. Any thread may write. A line allocates nothing.
#pragma once

#include <fmt/format.h>

#include <functional>
#include <memory>
#include <string_view>

namespace engine {

enum class LogLevel { Debug, Info, Warning, Error, None };

struct LogLine {
    LogLevel level;
    std::string_view text; // valid during the call only
};

class Log {
public:
    using Subscriber = std::function<void(const LogLine&)>;
    // Lives as long as the subscription is wanted.
    using Subscription = std::shared_ptr<void>;

    // Called on the writing thread, one line at a time. A subscriber may write lines itself; it doesn't see those.
    [[nodiscard]] static Subscription Subscribe(Subscriber subscriber);

    // Lines below the level are dropped before anyone sees them.
    static void SetLevel(LogLevel level);
    static LogLevel Level();
    // SetLevel does nothing from here on: for people who look for something.
    static void KeepEverything();
    static bool KeepsEverything();

    // Whether lines also go to the standard error output. On at start.
    static void SetConsole(bool on);

    static void Write(LogLevel level, std::string_view text);

    template <class... Args>
    static void Write(LogLevel level, fmt::format_string<Args...> format, Args&&... args)
    {
        if (level >= Level())
            WritePacked(level, format, fmt::make_format_args(args...));
    }

private:
    // Callers only pack their arguments: formatting in each of them would cost every source seconds to compile.
    static void WritePacked(LogLevel level, fmt::string_view format, fmt::format_args args);
};

template <class... Args>
void LogDebug(fmt::format_string<Args...> format, Args&&... args)
{
    Log::Write(LogLevel::Debug, format, std::forward<Args>(args)...);
}
template <class... Args>
void LogInfo(fmt::format_string<Args...> format, Args&&... args)
{
    Log::Write(LogLevel::Info, format, std::forward<Args>(args)...);
}
template <class... Args>
void LogWarning(fmt::format_string<Args...> format, Args&&... args)
{
    Log::Write(LogLevel::Warning, format, std::forward<Args>(args)...);
}
template <class... Args>
void LogError(fmt::format_string<Args...> format, Args&&... args)
{
    Log::Write(LogLevel::Error, format, std::forward<Args>(args)...);
}

} // namespace engine
