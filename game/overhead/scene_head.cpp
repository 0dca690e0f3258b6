#include "game/overhead/scene_head.h"

#include "game/gui/text_tools.h"
#include "game/lua/lua_manager.h"

#include <cmath>

SceneHead::SceneHead()
{
    Add(m_Bot);
    Add(m_Top);
    Add(m_text);
}

void SceneHead::DrawBot(int64_t image, int offy)
{
    m_BotOffsetY = offy;
    m_Bot.SetImageID(image);
    m_Bot.SetOffset(0, offy);
}

void SceneHead::DrawTop(int64_t image, int offy)
{
    m_TopOffsetY = offy;
    m_Top.SetImageID(image);
    m_Top.SetOffset(0, offy);
}

void SceneHead::SetDrawOffset(int offy)
{
    m_Top.SetOffset(0, offy + m_TopOffsetY);
    m_Bot.SetOffset(0, offy + m_BotOffsetY);
}

void SceneHead::SetPercent(int64_t value, int64_t total)
{
    const float percent = value && total ? float(value) * 100 / float(total) : 0;
    m_Percent = int(std::floor(percent));
    m_Top.SetPercent(percent / 100);
}

void SceneHead::SetHp(const Words& words, int offy)
{
    if (words == m_words)
        return;
    m_words = words;
    constexpr std::string_view kJobs[] = {"", "Z", "F", "D", "G"};
    fmt::memory_buffer text;
    const auto write = [&](auto... parts) { (fmt::format_to(std::back_inserter(text), "{}", parts), ...); };
    if (words.isPercentage) {
        const float percent = words.total ? float(words.value) * 100 / float(words.total) : 0;
        write(std::nearbyint(double(percent) * 100) / 100, '%');
    } else {
        if (words.wrapsNumbers)
            write(WrapNum(words.value), '/', WrapNum(words.total));
        else
            write(words.value, '/', words.total);
        if (words.showsJobAndLevel) {
            std::string job;
            if (LuaManager::FunctionExist("JobAbbr"))
                job = LuaManager::CallFunctionAndReturn<std::string>("JobAbbr", words.job);
            if (job.empty() && words.job >= 0 && size_t(words.job) < std::size(kJobs))
                job = kJobs[words.job];
            write('/', job, words.level);
        }
    }
    TextOut({text.data(), text.size()}, offy);
}

void SceneHead::TextOut(std::string_view text, int offy)
{
    m_text.SetText(text);
    m_text.SetOffset(0, offy);
}

void SceneHead::ClearText()
{
    m_words = {};
    m_text.SetText({});
}

uint64_t SceneHead::Look() const
{
    const RDPoint at = GetPos();
    return uint64_t(uint16_t(at.x)) << 40 | uint64_t(uint16_t(at.y)) << 24 | uint64_t(uint16_t(m_BotOffsetY)) << 8 |
           uint8_t(m_Percent);
}
