// The slots behind the cells of the item windows. A slot stands for one place, and stays the same object for as long as
// the program runs, so that cells can be bound to it.
#pragma once

#include "game/gui/item_gui_data.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/item_records.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// Places in one run.
template <int Start, int Count>
struct SlotRow {
    static constexpr int STARTPOS = Start;
    std::array<ItemGUIDataCL, Count> Data;

    explicit SlotRow(bool isOpen = false)
    {
        for (int i = 0; i < Count; ++i) {
            Data[size_t(i)].ItemPos = Start + i;
            Data[size_t(i)].Invalidate = isOpen;
        }
    }
    // None for a place that is elsewhere.
    ItemGUIDataCL* At(int site)
    {
        return site >= Start && site < Start + Count ? &Data[size_t(site - Start)] : nullptr;
    }
    void ClearData()
    {
        for (ItemGUIDataCL& slot : Data)
            slot.ClearData();
    }
};

// The player's bag.
struct PackData : SlotRow<kBagSlots.first, kBagSlots.count> {
    static constexpr int PAGE_COUNT = 5, SIZE = 40; // cells of a page
};
// What makes its further pages.
struct PackToolData : SlotRow<protocol::site_expand_0, 5> {};
struct WareHouseData : SlotRow<protocol::site_warehouse, 40> {
    static constexpr int SIZE = 40;
    WareHouseData() : SlotRow(true) {}
};
struct AdvWareHouseData : SlotRow<protocol::site_warehouse_adv, 144> {
    static constexpr int SIZE = 144;
    AdvWareHouseData() : SlotRow(true) {}
};
struct HeroPackData : SlotRow<kBagSlots.first, 40> {
    static constexpr int PAGE_COUNT = 1, SIZE = 40;
    HeroPackData()
    {
        for (ItemGUIDataCL& slot : Data)
            slot.Type = HEROGUIITEM_ITEM;
    }
};
struct SkillBarData : SlotRow<kSkillBarSlots.first, kSkillBarSlots.count> {
    static constexpr int SIZE = kSkillBarSlots.count;
    void ClearSkillBarData(); // pictures and counts
    void ClearData();         // what the slots hold
};
struct GameStallData : SlotRow<kStallSlots.first, kStallSlots.count> {
    static constexpr int SIZE = kStallSlots.count;
    static constexpr int GAMESTALL_STARTPOS = kStallSlots.first, VISITSTALL_STARTPOS = kVisitedStallSlots.first;
};

// What a role wears: two runs of sites, with other places between them.
struct RoleEquimentData {
    static constexpr int SIZE = kWornSlots.count + kFurtherWornSlots.count;
    std::array<ItemGUIDataCL, SIZE> Data; // by site

    RoleEquimentData();
    static constexpr int SiteAt(int place)
    {
        return place < kWornSlots.count ? kWornSlots.first + place : kFurtherWornSlots.first + place - kWornSlots.count;
    }
    // None for a site that isn't worn.
    ItemGUIDataCL* At(int site);
    void ClearData();

    // The site of each cell, in the order in which windows show them.
    static const std::array<int, SIZE>& ROLEEQUIMENT_INDEX();
};

// Both sides of a trade.
struct ItemTradeData {
    static constexpr int SIZE = 10;
    std::array<ItemGUIDataCL, SIZE> TarData, SelfData;
    void ClearData();
};

struct SkillHotKeyData {
    static constexpr int SIZE = 16;
    std::array<uint16_t, SIZE> HotKeySkill{}; // 0 is none
};

// A thing with its price, and a wish to buy.
struct StallItemData {
    uint64_t ItemGUID = 0, ItemPrice = 0;
    int32_t PriceType = 0, Status = 0;
};
using StallSellData = StallItemData;
struct StallBuyData {
    uint32_t ID = 0, Count = 0, Type = 0;
    int64_t Price = 0;
    uint32_t CurNum = 0; // bought so far
};

// The stall that was looked at last.
struct StallVisitData {
    static constexpr int SIZE = 25; // of each kind
    struct Sale : StallSellData {
        protocol::ITEM_INFO_64 Item;
    };
    uint64_t PlayerGUID = 0;
    std::string StallName;
    std::vector<Sale> SellData;
    std::vector<StallBuyData> BuyData;
};
