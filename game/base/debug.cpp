#include "game/base/debug.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"

#include <execinfo.h>

#include <ctime>
#include <iterator>
#include <mutex>

namespace {

std::mutex s_lock; // never held while the engine's log runs: its subscribers may log
thread_local bool s_isWriting = false;

// Never freed: others may log while the program ends.
std::string& Pending()
{
    static std::string* text = [] {
        auto* made = new std::string;
        made->reserve(4096);
        return made;
    }();
    return *text;
}

using Line = fmt::basic_memory_buffer<char, 1000>;

void AppendHeader(Line& line, const char* kind)
{
    const int64_t now = engine::Clock::UtcMilliseconds();
    const time_t seconds = time_t(now / 1000);
    tm local{};
    localtime_r(&seconds, &local);
    fmt::format_to(std::back_inserter(line), "[{} --- {}.{:02}.{:02} - {:02}:{:02}:{:02}.{}-{}] : ", kind,
                   local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min, local.tm_sec,
                   now % 1000, CDebug::frameCount % 999);
}

// Addresses only: finding their names would stall the frame. addr2line tells them.
void AppendCallers(Line& line)
{
    void* callers[24];
    const int count = backtrace(callers, std::size(callers));
    for (int i = 2; i < count; ++i)
        fmt::format_to(std::back_inserter(line), " {}", callers[i]);
    line.push_back('\n');
}

} // namespace

void CDebug::SetLevel(LogLevel level)
{
    if (!engine::Log::KeepsEverything())
        LogLv = level;
}

bool CDebug::Passes(Kind kind)
{
    switch (kind) {
    case Kind::Log:
        return LogLv == All;
    case Kind::Test:
        return IsTestState && LogLv == All;
    case Kind::Warning:
        return LogLv <= OnlyWarning;
    case Kind::Error:
    case Kind::QuietError:
        return LogLv <= OnlyError;
    case Kind::Exception:
        return LogLv <= OnlyException;
    }
    return false;
}

void CDebug::Write(Kind kind, std::string_view message)
{
    if (!Passes(kind))
        return;
    struct Form {
        const char* name;
        engine::LogLevel level;
    };
    static constexpr Form kForms[] = {
        {"Log", engine::LogLevel::Info},    {"Log", engine::LogLevel::Info},    {"Warning", engine::LogLevel::Warning},
        {"Error", engine::LogLevel::Error}, {"Error", engine::LogLevel::Error}, {"Exception", engine::LogLevel::Error},
    };
    const Form& form = kForms[int(kind)];

    Line line;
    if (!IsEditorUse)
        AppendHeader(line, form.name);
    line.append(message);
    if (!IsEditorUse && IsForceStackTrace)
        AppendCallers(line);
    const std::string_view text(line.data(), line.size());

    if (kind != Kind::QuietError) {
        const bool outer = std::exchange(s_isWriting, true);
        engine::Log::Write(form.level, text);
        s_isWriting = outer;
    }
    if (UseOutPutFile) {
        const std::lock_guard guard(s_lock);
        Pending().append(text).push_back('\n');
    }
}

void CDebug::FormatPacked(Kind kind, fmt::string_view format, fmt::format_args args)
{
    fmt::memory_buffer text; // on the stack up to 500 characters
    fmt::vformat_to(std::back_inserter(text), format, args);
    Write(kind, std::string_view(text.data(), text.size()));
}

void CDebug::LogException(std::string_view text, const std::exception& error)
{
    Format(Kind::Exception, "{}{}", text, error.what());
}

void CDebug::Save(std::string& text)
{
    text.clear();
    const std::lock_guard guard(s_lock);
    std::swap(text, Pending());
}

bool DebugView::AddSysLog()
{
    static engine::Log::Subscription subscription;
    if (subscription) {
        subscription = nullptr;
        return false;
    }
    subscription = engine::Log::Subscribe([](const engine::LogLine& line) {
        if (line.level == engine::LogLevel::Error && !s_isWriting) // else it is a line of this log
            CDebug::LogError("OrvexLog:{0}", line.text);
    });
    return true;
}
