#include "engine/core/log.h"

#include <atomic>
#include <cstdio>
#include <iterator>
#include <mutex>
#include <vector>

namespace engine {
namespace {

struct Entry {
    Log::Subscriber subscriber;
};

std::atomic<LogLevel> s_level{LogLevel::Debug};
std::atomic<bool> s_console{true};
std::atomic<bool> s_keepsEverything{false};

std::recursive_mutex& Lock()
{
    static std::recursive_mutex lock;
    return lock;
}

std::vector<std::weak_ptr<Entry>>& Subscribers()
{
    static std::vector<std::weak_ptr<Entry>> subscribers;
    return subscribers;
}

constexpr const char* kLevelNames[] = {"debug  ", "info   ", "warning", "error  "};

} // namespace

Log::Subscription Log::Subscribe(Subscriber subscriber)
{
    const std::lock_guard guard(Lock());
    auto& all = Subscribers();
    std::erase_if(all, [](const std::weak_ptr<Entry>& one) { return one.expired(); });
    auto entry = std::make_shared<Entry>(Entry{std::move(subscriber)});
    all.push_back(entry);
    return entry;
}

void Log::SetLevel(LogLevel level)
{
    if (!s_keepsEverything)
        s_level = level;
}

void Log::KeepEverything()
{
    s_level = LogLevel::Debug;
    s_keepsEverything = true;
}

bool Log::KeepsEverything()
{
    return s_keepsEverything;
}

LogLevel Log::Level()
{
    return s_level;
}

void Log::SetConsole(bool on)
{
    s_console = on;
}

void Log::Write(LogLevel level, std::string_view text)
{
    if (level < s_level || level >= LogLevel::None)
        return;
    if (s_console)
        std::fprintf(stderr, "%s %.*s\n", kLevelNames[int(level)], int(text.size()), text.data());

    static bool busy = false; // guarded by the lock: a subscriber's own lines don't come back to it
    const std::lock_guard guard(Lock());
    if (busy)
        return;
    busy = true;
    auto& all = Subscribers();
    for (size_t i = 0; i < all.size(); ++i)
        if (const std::shared_ptr<Entry> entry = all[i].lock()) {
            try {
                entry->subscriber({level, text});
            } catch (const std::exception& error) {
                std::fprintf(stderr, "error   a log subscriber failed: %s\n", error.what());
            }
        }
    busy = false;
}

void Log::WritePacked(LogLevel level, fmt::string_view format, fmt::format_args args)
{
    fmt::memory_buffer text; // on the stack up to 500 characters
    fmt::vformat_to(std::back_inserter(text), format, args);
    Write(level, std::string_view(text.data(), text.size()));
}

} // namespace engine
