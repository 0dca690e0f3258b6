#include "game/overhead/scene_name.h"

#include <algorithm>
#include <utility>

template <class Item>
Item& SceneName::In(std::vector<Slot<Item>>& slots, int layer)
{
    auto found = std::ranges::find(slots, layer, &Slot<Item>::layer);
    if (found == slots.end()) {
        found = slots.insert(slots.end(), {layer, std::make_unique<Item>()});
        Add(*found->item);
    }
    found->isUsed = true;
    m_isMeasured = false;
    found->item->SetVisibleM(true);
    return *found->item;
}

void SceneName::BeginLayout()
{
    for (auto& slot : m_NameTexts)
        slot.isUsed = false;
    for (auto& slot : m_NameImages)
        slot.isUsed = false;
}

void SceneName::EndLayout()
{
    m_isMeasured = false;
    for (auto& slot : m_NameTexts)
        slot.item->SetVisibleM(slot.isUsed);
    for (auto& slot : m_NameImages)
        slot.item->SetVisibleM(slot.isUsed);
}

SceneText& SceneName::WTextOut(int offx, int offy, std::string_view text, const RDColor& color, int layer)
{
    SceneText& item = In(m_NameTexts, layer);
    item.SetText(text);
    item.SetOffset(offx, offy);
    item.SetColor(color);
    item.SetCurFont(m_Font);
    return item;
}

SceneImage& SceneName::DrawSprite(int offx, int offy, int64_t image, int layer, glm::vec2 scale)
{
    SceneImage& item = In(m_NameImages, layer);
    item.SetImageID(image);
    item.SetOffset(offx, offy);
    item.SetScale(scale.x, scale.y);
    return item;
}

std::vector<std::string_view> SceneName::Texts() const
{
    std::vector<std::string_view> texts;
    for (const auto& slot : m_NameTexts)
        if (slot.item->GetVisibleM() && !slot.item->GetText().empty())
            texts.push_back(slot.item->GetText());
    return texts;
}

RDRect SceneName::Words() const
{
    RDRect& all = m_words;
    if (std::exchange(m_isMeasured, true))
        return all;
    all = {};
    for (const auto& slot : m_NameTexts) {
        const SceneText& text = *slot.item;
        if (!text.GetVisibleM() || text.GetText().empty())
            continue;
        const RDSize size = text.GetSize();
        const int left = text.Offset().x - int(text.Pivot().x * float(size.cx)), top = text.Offset().y - size.cy / 2;
        if (all.GetWidth() <= 0)
            all = {left, top, left, top};
        all = {std::min(all.left, left), std::min(all.top, top), std::max(all.right, left + size.cx),
               std::max(all.bottom, top + size.cy)};
    }
    return all;
}
