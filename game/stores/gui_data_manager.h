// All slots that item windows share, and the short lists that windows and scripts keep together.
#pragma once

#include "game/base/owner.h"
#include "game/stores/slot_collections.h"

#include <cstdint>
#include <map>
#include <vector>

class GUIDataManager : public OwnedStore<GUIDataManager, Owner::Role> {
public:
    PackData m_PackageData;
    SkillBarData m_SkillBarData;
    RoleEquimentData m_RoleEquiment;
    RoleEquimentData m_TarRoleEquiment; // of the player who is looked at
    uint64_t m_TarRoleGUID = 0;         // 0 while nobody is
    PackToolData m_PackToolData;
    ItemTradeData m_ItemTradeData;
    RoleEquimentData m_HeroEquiment;
    HeroPackData m_HeroPackageData;
    WareHouseData m_WareHouseData;
    AdvWareHouseData m_AdvWareHouseData;
    GameStallData m_GameStallData;
    SkillHotKeyData m_SkillHotKey;
    bool m_HasSkillHotKeys = false; // the role's own have come from the server

    std::vector<StallItemData> m_StallItemData;
    std::vector<StallSellData> m_StallSellData;
    std::vector<StallBuyData> m_StallBuyData;
    StallVisitData m_StallVisitData;
    std::map<uint64_t, bool> m_StallTakeCare; // stalls that the player watches, by their owners
    std::vector<int32_t> m_PlayerTitle, m_HeroTitle;

    static constexpr bool IsItemType(int type) { return ItemGUIData::IsItemType(type); }

    // The player's, or his hero's.
    void AddTitle(int32_t id, bool isHeros = false); // once each
    void DelTitle(int32_t id, bool isHeros = false) { std::erase(isHeros ? m_HeroTitle : m_PlayerTitle, id); }

    // A new entry takes the place of the one for the same thing, and comes last.
    void AddStallSellData(const StallSellData& entry);
    void RemoveStallSellData(uint64_t itemGuid);
    void AddStallBuyData(const StallBuyData& entry);
    void RemoveStallBuyData(uint32_t id);

    // Items that a script holds fast.
    void CustomLockItem(uint64_t guid);
    void CustomUnLockItem(uint64_t guid) { std::erase(m_ItemLockList, guid); }
    bool IsCustomLockItem(uint64_t guid) const;
    const std::vector<uint64_t>& CustomLockedItems() const { return m_ItemLockList; }
    void ClearCustomLockItem() { m_ItemLockList.clear(); }

    // On the server, once it has told them: before, the table may be another role's.
    void SaveSkillHotKeys() const;

private:
    std::vector<uint64_t> m_ItemLockList;
};
extern template class Singleton<GUIDataManager>;
