#include "game/overhead/ui_bind_to_role.h"

#include "game/index/font_config.h"

#include <algorithm>

UIRenderItem::UIRenderItem(int64_t frontImage, int64_t backImage)
{
    m_Top.SetImageID(frontImage);
    m_Bot.SetImageID(backImage);
    ShowValue();
}

void UIRenderItem::SetItemFrontImage(int64_t image, const RDColor& color)
{
    m_Top.SetImageID(image);
    m_Top.SetColor(color);
}

void UIRenderItem::SetItemBackImage(int64_t image, const RDColor& color)
{
    m_Bot.SetImageID(image);
    m_Bot.SetColor(color);
    ShowValue();
}

void UIRenderItem::SetItemMaxValue(int value)
{
    m_Total = value;
    ShowValue();
}

void UIRenderItem::SetItemCurValue(int value)
{
    m_Value = std::min(value, m_Total);
    ShowValue();
}

void UIRenderItem::ShowValue()
{
    TextOut(fmt::format("{}/{}", m_Value, m_Total), -(FontCfgDataPool::defaultSize + m_Bot.GetSize().cy) / 2);
    SetPercent(m_Value, m_Total);
}

bool UIBindToRole::CreateUIRenderItem(std::string_view id, int64_t frontImage, int64_t backImage, int offsetX,
                                      int offsetY)
{
    if (Find(id))
        return false;
    auto item = std::make_unique<UIRenderItem>(frontImage, backImage);
    item->SetOffset(offsetX, offsetY);
    m_UIRenderItemMap.emplace(id, std::move(item));
    return true;
}

void UIBindToRole::DeleteUIRenderItem(std::string_view id)
{
    if (const auto found = m_UIRenderItemMap.find(id); found != m_UIRenderItemMap.end())
        m_UIRenderItemMap.erase(found);
}

UIRenderItem* UIBindToRole::Find(std::string_view id) const
{
    const auto found = m_UIRenderItemMap.find(id);
    return found == m_UIRenderItemMap.end() ? nullptr : found->second.get();
}

void UIBindToRole::Render(SceneBase& layer, const glm::vec3& head)
{
    for (const auto& [id, item] : m_UIRenderItemMap) {
        layer.Add(*item);
        item->SetPos(head);
    }
}
