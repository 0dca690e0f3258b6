// The one store of items: those of the player and his hero, and for a time those of others that a window shows. The
// servers' messages fill it, everything else asks it.
//
// Windows don't read it: they show slots (gui_data_manager.h), which are filled anew at most once a frame, when
// anything has changed. A record stays where it is until its item goes; keep the GUID, not the pointer. Main thread
// only.
#pragma once

#include "game/base/door.h"
#include "game/base/observer.h"
#include "game/base/owner.h"
#include "game/gui/wnd_ref.h"
#include "game/protocol/item_records.h"
#include "game/protocol/shop_messages.h"
#include "game/stores/item_owner.h"
#include "game/stores/item_records.h"
#include "game/stores/slot_collections.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

// Whoever shows the player's things, or follows what becomes of them.
class ItemView : public Observer<ItemView> {
public:
    using Item = protocol::ITEM_INFO_64;

    virtual ~ItemView() = default;
    // The slots (gui_data_manager.h) were filled anew. The bag is told first: the scripts hear of it between the two.
    virtual void OnBagFilled() {}
    virtual void OnSlotsFilled() {}
    virtual void OnNewItem(const Item&) {}      // of anyone
    virtual void OnItemGone(uint64_t) {}        // before the record goes
    virtual void OnItemReplaced(const Item&) {} // by the server's newer record
};

class GameItemData : public OwnedStore<GameItemData, Owner::Role> {
public:
    using Item = protocol::ITEM_INFO_64;

    // ---- What the servers say

    // Anyone's item. Nothing is kept before the player is in the world.
    void AddItem(Item item);
    void AddTempItem(Item item);
    // Of an item that is there.
    void OnUpdataItem(Item item);
    // Throws std::runtime_error for what isn't a field of the record; see protocol::item_attr.
    void ChangeItem(uint64_t guid, uint32_t attribute, int32_t value);
    void ChangeTempItem(uint64_t guid, uint32_t attribute, int32_t value); // of others
    void SetCustom(uint64_t guid, const protocol::CUSTOM_INFO& custom);
    void OnReciveDelItem(uint64_t guid);
    void DelTempItem(uint64_t guid);
    void Forget();

    // ---- Looking up. None when there is no such item.

    const Item* GetItemInfoByID(uint64_t guid) const;
    const Item* GetItemInfoByIDNoTemp(uint64_t guid) const;
    const Item* GetTempItemInfoByID(uint64_t guid) const; // the earliest
    const std::map<uint64_t, Item>& Items() const { return m_ItemDic; }
    // When it came, if it lasts only for a time.
    std::optional<uint32_t> GetItemTime(uint64_t guid) const;
    bool IsItemTimeOut(uint64_t guid) const;

    // The first one of that template in anybody's bag.
    const Item* FindInPackage(uint16_t templateId) const;
    // Its site there.
    std::optional<int> GetPackagePosByGuid(uint64_t guid) const;
    // The player's at a cell of the bag, from 0; 0 for none.
    uint64_t GetItemGUIDByPackagePos(int position) const;
    // All stacks of the player are full.
    bool ReachMaxStackNum(uint16_t templateId) const;
    static bool ItemIsGold(uint32_t templateId) { return templateId >= 65531 && templateId <= 65535; }
    static bool IsInPackage(const Item& item) { return kBagSlots.Has(item.site); }
    static bool IsOf(const Item& item, const ItemOwner* owner) { return owner && item.role == owner->GetID(); }

    int GetPackSiteCount() const; // free cells
    int GetHeroPackSiteCount() const;
    // The items in the bags as of the last refresh.
    int GetCurPackageSize() const { return m_CurPakageSize; }
    int GetCurHeroPackageSize() const { return m_CurHeroPakageSize; }
    const std::vector<EquimentDurabilityNotice>& GetBrokenEquimentList() const { return m_BrokenEquimentItemList; }

    // The mall's goods as they came last.
    std::vector<protocol::MALL_ITEM_INFO> m_MallItemDataList;

    // ---- Doing things with items. All are requests: what becomes of them, the servers say.

    void UseItemByItemGUIID(uint64_t guid); // in its owner's bag
    bool UseItemByItemID(uint16_t templateId);
    // Some things are applied to others: oil to a lamp. False when neither is; nothing happens then.
    bool CheckUseItemOnTarg(uint64_t carried, uint64_t other);
    // Opens a pack that holds such items, at most once a second. True when the player knows what became of it.
    bool UNPackItemByItemID(uint16_t templateId);
    bool HeroUNPackItemByItemID(uint16_t templateId);
    // The player reaches for an item on the ground: when it comes, it joins a stack.
    void AddItemOverlap(uint64_t guid);
    // Drops it on the ground, if it may be, and asks when that should be asked.
    void OnReqItem(uint64_t guid);
    void OnReqHeroItem(uint64_t guid);

    // ---- Views

    void InvalidateGUIData()
    {
        m_UpdataDate = true;
        ++m_Version;
    }
    // Another number after each change: for whoever keeps something worked out of the items.
    uint32_t Version() const { return m_Version; }
    // Another number after each Forget and each cut line: for whoever had asked for more than comes by itself.
    uint32_t Beginning() const { return m_Beginning; }
    void BeginAnew() { ++m_Beginning; }
    // Fills all slots anew and tells the windows, when anything has changed.
    void UpdataItemToUI();

    // A cell that shows the next item that comes, if that is the one it waits for.
    void SetTipsItem(const RDWndBase& cell) { m_TipsItem = &cell; }
    static inline Door<bool(RDWndBase& cell, const Item& item)> ShowsItem{"cells that wait for an item"};

private:
    struct Bag;
    void TellOfNewItem(const Item& item, bool isNew);
    void DoItemOverlap(const Item& item);
    void AutoUnPackItem(const Item& item);
    bool UNPack(const Bag& bag, uint16_t templateId);
    bool MayDrop(const Item& item, const ItemOwner* hero);
    void Drop(const Item& item, const ItemOwner* hero);

    struct Refresh;
    void FillSlots(Refresh& refresh);
    void TellOfEquipment(Refresh& refresh);
    void UpdataSkillBar();
    void UpdateMouseItem();

    std::map<uint64_t, Item> m_ItemDic;
    std::multimap<uint64_t, Item> m_TempItemList; // those of one GUID in the order in which they came
    std::unordered_map<uint64_t, uint32_t> m_AddTime, m_AddTempTime; // of those that last for a time
    std::unordered_map<uint64_t, uint32_t> m_ItemOverlap;            // when they were reached for
    std::unordered_map<uint16_t, uint32_t> m_LastUnpackItemTickMap, m_HeroLastUnpackItemTickMap;

    std::vector<EquimentDurabilityNotice> m_BrokenEquimentItemList;
    int m_CurPakageSize = 0, m_CurHeroPakageSize = 0;
    bool m_UpdataDate = false;
    uint32_t m_Version = 0, m_Beginning = 0;
    WndRef m_TipsItem;
};
extern template class Singleton<GameItemData>;
