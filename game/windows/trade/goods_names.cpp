#include "game/windows/trade/goods_names.h"

std::span<const uint32_t> GoodsNames::Matching(std::string_view text)
{
    while (!m_steps.empty() && !text.starts_with(m_steps.back().text))
        m_steps.pop_back();
    if (!m_steps.empty() && m_steps.back().text == text)
        return m_steps.back().found;
    Step step{std::string(text), {}};
    const auto look = [&](uint32_t place) {
        if (m_goods[place].name.find(text) != std::string_view::npos)
            step.found.push_back(place);
    };
    if (m_steps.empty())
        for (uint32_t place = 0; place < m_goods.size(); ++place)
            look(place);
    else
        for (const uint32_t place : m_steps.back().found)
            look(place);
    m_steps.push_back(std::move(step));
    return m_steps.back().found;
}
