#include "game/stores/gui_data_manager.h"

#include "game/net/net_module.h"
#include "game/protocol/skill_messages.h"

#include <algorithm>

template class Singleton<GUIDataManager>;

void GUIDataManager::AddTitle(int32_t id, bool isHeros)
{
    std::vector<int32_t>& titles = isHeros ? m_HeroTitle : m_PlayerTitle;
    if (id != 0 && std::ranges::find(titles, id) == titles.end())
        titles.push_back(id);
}

void GUIDataManager::AddStallSellData(const StallSellData& entry)
{
    RemoveStallSellData(entry.ItemGUID);
    m_StallSellData.push_back(entry);
}

void GUIDataManager::RemoveStallSellData(uint64_t itemGuid)
{
    std::erase_if(m_StallSellData, [&](const StallSellData& entry) { return entry.ItemGUID == itemGuid; });
}

void GUIDataManager::AddStallBuyData(const StallBuyData& entry)
{
    RemoveStallBuyData(entry.ID);
    m_StallBuyData.push_back(entry);
}

void GUIDataManager::RemoveStallBuyData(uint32_t id)
{
    std::erase_if(m_StallBuyData, [&](const StallBuyData& entry) { return entry.ID == id; });
}

void GUIDataManager::CustomLockItem(uint64_t guid)
{
    if (!IsCustomLockItem(guid))
        m_ItemLockList.push_back(guid);
}

bool GUIDataManager::IsCustomLockItem(uint64_t guid) const
{
    return std::ranges::find(m_ItemLockList, guid) != m_ItemLockList.end();
}

void GUIDataManager::SaveSkillHotKeys() const
{
    if (!m_HasSkillHotKeys)
        return;
    protocol::ShortcutSet keys;
    std::ranges::copy(m_SkillHotKey.HotKeySkill, keys.info.begin());
    Modules::Net()->Send(keys);
}
