#include "game/overhead/scene_name.h"

#include <algorithm>

template <class Item>
Item& SceneName::In(std::vector<Slot<Item>>& slots, int layer)
{
    auto found = std::ranges::find(slots, layer, &Slot<Item>::layer);
    if (found == slots.end()) {
        found = slots.insert(slots.end(), {layer, std::make_unique<Item>()});
        Add(*found->item);
    }
    found->isUsed = true;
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
    const auto main = std::ranges::find_if(m_NameTexts, [](const auto& slot) {
        return slot.layer == kNameText || slot.layer == kNpcNameText || slot.layer == kMasterNameText;
    });
    if (main == m_NameTexts.end() || !main->item->GetVisibleM())
        return {};
    const RDPoint at = main->item->Offset();
    const RDSize size = main->item->GetSize();
    const int left = main->item->Pivot().x == 0 ? at.x : at.x - size.cx / 2;
    return {left, at.y - size.cy / 2, left + size.cx, at.y + size.cy / 2};
}
