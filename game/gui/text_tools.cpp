#include "game/gui/text_tools.h"

#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/index/font_config.h"
#include "game/lua/lua_manager.h"
#include "game/util/values/utility.h"

#include "common/text.h"
#include "engine/core/clock.h"
#include "engine/ui/text_layout.h"

#include <fmt/format.h>

#include <algorithm>
#include <ctime>

std::pair<std::string_view, std::string_view> RDCutString(const FontInfo* font, std::string_view text, int width,
                                                          bool useEnter)
{
    if (!font)
        return {};
    size_t line = useEnter ? text.find('\n') : text.npos;
    line = line == text.npos ? text.size() : line + 1;
    const size_t length = font->GetLineLength(text.substr(0, line), width);
    return {text.substr(0, length), text.substr(length)};
}

CutText RDCutU8String(const FontInfo* font, std::string_view text, int width, bool useEnter, bool mayGoOn)
{
    if (!font || width <= 0)
        return {{}, text, 0};
    const size_t line = useEnter ? std::min(text.find('\n'), text.size()) : text.size();
    const size_t length = font->GetLineLength(text.substr(0, line), width, mayGoOn);
    const std::string_view fits = text.substr(0, length);
    const bool dropsFeed = useEnter && length == line && line < text.size();
    return {fits, text.substr(length + dropsFeed), font->GetStrWidth(fits)};
}

// ---- Times

int64_t GetCurTime()
{
    return engine::Clock::UtcMilliseconds() / 1000;
}

std::string GetCurTimeStr()
{
    return GetTimeStr(GetCurTime());
}

std::string GetTimeStr(int64_t time)
{
    return GetTimeStrWithFormat(time, "%Y-%m-%d %H:%M:%S");
}

// Other signs stay as they are.
std::string GetTimeStrWithFormat(int64_t time, const std::string& format)
{
    const std::time_t seconds = time;
    std::tm local{};
    localtime_r(&seconds, &local);
    std::string text;
    for (size_t i = 0; i < format.size(); ++i) {
        const char kind = format[i] == '%' && i + 1 < format.size() ? format[i + 1] : '\0';
        if (kind == '\0' || std::string_view("YymdHMS").find(kind) == std::string_view::npos) {
            text += format[i];
            continue;
        }
        char part[16];
        const char pattern[] = {'%', kind, '\0'};
        text.append(part, std::strftime(part, sizeof part, pattern, &local));
        ++i;
    }
    return text;
}

std::string GetTimeDesc(int64_t seconds)
{
    constexpr int64_t kDay = 86400, kHour = 3600, kMinute = 60;
    constexpr int kDays = 334, kHours = 335, kMinutes = 336;
    const int64_t hours = seconds % kDay / kHour;
    return seconds < kDay
               ? fmt::format("{}{}{}{}", hours, LanguageText(kHours), seconds % kHour / kMinute, LanguageText(kMinutes))
               : fmt::format("{}{}{}{}", seconds / kDay, LanguageText(kDays), hours, LanguageText(kHours));
}

int64_t GetCurFrameIndex(int64_t baseId, uint32_t interval, uint32_t total)
{
    const uint32_t step = interval ? TimerManager::Instance().g_curTime / interval : 0;
    return baseId + (total ? step % total : step);
}

// ---- Numbers

std::string WrapNum(int64_t number)
{
    constexpr int64_t kTenThousand = 10'000, kHundredMillion = 100'000'000;
    if (number < kTenThousand)
        return std::to_string(number);
    const bool isLarge = number >= kHundredMillion;
    const int64_t unit = isLarge ? kHundredMillion : kTenThousand;
    const std::string& word = LanguageText(isLarge ? 544 : 543);
    // As few digits as tell a difference, cut off rather than rounded.
    if (number % unit < unit / (isLarge ? 100 : 10))
        return fmt::format("{}{}", number / unit, word);
    if (!isLarge || number % (unit / 10) < unit / 100)
        return fmt::format("{}{}", double(number / (unit / 10)) / 10, word);
    return fmt::format("{}{}", double(number / (unit / 100)) / 100, word);
}

std::vector<int64_t> SplitImageIDFromStr(std::string_view list, char separator)
{
    std::vector<int64_t> ids;
    for (const std::string_view part : common::Split(list, separator))
        if (!part.empty())
            ids.push_back(Utility::Atoll(std::string(part)));
    return ids;
}

int GetInputMoneyMaxCharNum()
{
    return LuaManager::Instance().GetLuaGlobal("InputMoneyMaxCharNum", 8);
}
