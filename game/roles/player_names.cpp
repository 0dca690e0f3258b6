#include "game/roles/player_names.h"

#include "common/text.h"
#include "game/index/font_config.h"
#include "game/index/resource_index.h"

#include <algorithm>

void PlayerNames::UpdatePlayerCustomNames(std::string_view lines)
{
    constexpr std::string_view kImage = "#IMAGE";
    m_CustomLines.clear();
    const FontInfo* const font = FontCfgDataPool::Instance().Get("system");
    for (std::string_view line : common::Split(lines, '\n')) {
        std::vector<PlayerCustomName> parts;
        std::vector<int> heights;
        const auto add = [&](std::string_view text, int64_t image) {
            const GUIAtlas* const picture = image ? GUIAtlasDataPool::Instance().Get(image) : nullptr;
            if (text.empty() && !image)
                return;
            parts.push_back({std::string(text), image, picture ? picture->Width : font ? font->GetStrWidth(text) : 0});
            heights.push_back(picture ? picture->Height : font ? font->GetHeight() : 0);
        };
        for (size_t at; (at = line.find(kImage)) != line.npos;) {
            const size_t from = at + kImage.size(), end = line.find('#', from);
            if (end == line.npos)
                break;
            add(line.substr(0, at), 0);
            add({}, common::WholeNumber<int64_t>(line.substr(from, end - from)).value_or(0));
            line.remove_prefix(end + 1);
        }
        add(line, 0);
        if (parts.empty())
            continue;
        const int highest = *std::ranges::max_element(heights);
        for (size_t i = 0; i < parts.size(); ++i)
            parts[i].offsetY = (highest - heights[i]) / 2;
        m_CustomLines.push_back(std::move(parts));
    }
}

void PlayerNames::SetCastleName(std::string_view castles)
{
    m_CastleNameShow = castles.empty() ? std::string() : "(" + std::string(castles) + ")";
    std::ranges::replace(m_CastleNameShow, '&', ',');
}

void PlayerNames::SetEventImageParam(int64_t first, int64_t last, uint32_t interval, float scaleX, float scaleY,
                                     uint32_t now)
{
    m_EventImage = {first, first, last, now, interval, scaleX, scaleY};
}

// As many as there are ids without a gap; they begin with the first look at them.
int64_t NameSide::Magic::CurrentImage(uint32_t now)
{
    constexpr uint32_t kMost = 99;
    if (frameCount == 0) {
        startTime = now;
        while (frameCount < kMost && GUIAtlasDataPool::Instance().Has(image + frameCount))
            ++frameCount;
    }
    return image + (frameCount ? (now - startTime) / std::max(interval, 1u) % frameCount : 0);
}
