// What a slot of a window shows: an item or a skill, with what its cell draws.
//
// Slots live where they were made, and each has a handle of its own that never comes back. Whoever keeps a slot beyond
// a call keeps its handle. Main thread only.
#pragma once

#include "game/base/door.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

enum GUIITEM_TYPE : int { GUIITEM_NONE, GUIITEM_ITEM, GUIITEM_SKILL, HEROGUIITEM_ITEM };
// Where a slot belongs.
enum GUIITEM_POS : int { INVALID_POS, PACKAGE_POS, SKILLBAR_POS, EQUIMENT_POS, GAMESTALL_POS, VISITSTALL_POS };

// A run of slot numbers. Those of items are their sites on the server, all others lie far above.
struct SlotRange {
    int first, count;

    constexpr int End() const { return first + count; }
    constexpr bool Has(int64_t position) const { return position >= first && position < End(); }
};
constexpr SlotRange kWornSlots{1, 21}, kBagSlots{22, 200}, kStoreSlots{222, 184}, kFurtherWornSlots{411, 173};
constexpr SlotRange kSkillBarSlots{100000, 30}, kStallSlots{300100, 25}, kVisitedStallSlots{300200, 25};

// What moves with the item when a slot is copied.
struct ItemGUILook {
    uint64_t ItemGUID = 0;
    int64_t ImageID = 0;
    int32_t Type = GUIITEM_ITEM; // GUIITEM_TYPE; scripts may write any number
    int32_t ItemID = 0;          // of the item's or skill's table
    int32_t Param = -1;          // each window's own
    uint32_t ItemCount = 1;
    bool Invalidate = false; // the slot is open: can be used
    bool IsStackItem = false;
    int32_t ItemPos = -1;                 // which slot this is
    uint32_t CDTime = 0, CDStartTick = 0; // milliseconds of the game's clock
    bool InCDState = false;
    bool ItemLock = false; // can't be dragged, used or moved
    int32_t ItemPriceType = -1;
    bool IsShowBind = false; // bound, when the store doesn't know the item
    bool IsRoleIcon = false; // a role's head, whose count is a level
    bool IsNewCBG = false;   // in the treasure house, which says what its numbers are

    friend bool operator==(const ItemGUILook&, const ItemGUILook&) = default;
};

class ItemGUIData : public ItemGUILook {
public:
    ItemGUIData();
    virtual ~ItemGUIData();
    ItemGUIData(const ItemGUIData&) = delete;
    ItemGUIData& operator=(const ItemGUIData& from) // the handle stays
    {
        Copy(from);
        ItemPrice = from.ItemPrice;
        return *this;
    }

    const uint32_t Handle;
    uint64_t ItemPrice = 0; // of what is sold here

    static ItemGUIData* GetItemGUIData(uint32_t handle); // none when it is gone
    static bool IsItemGUIDataExist(uint32_t handle) { return GetItemGUIData(handle) != nullptr; }
    // All that live; the call may neither make nor delete any.
    static void ForEach(const std::function<void(ItemGUIData&)>& call);

    // It ends by the clock, whether its cell is drawn or not.
    bool IsCoolingDown() const;

    // Empties the slot; it stays where it is, open or closed, locked and cooling down.
    void ClearData();
    // Handle and price stay.
    void Copy(const ItemGUILook& from) { static_cast<ItemGUILook&>(*this) = from; }
    virtual std::unique_ptr<ItemGUIData> Copy() const;

    static constexpr uint64_t kLargestSkillGUID = 100000;
    bool GUIDInvalidata() const { return ItemGUID > kLargestSkillGUID; } // a real item's
    static constexpr bool IsItemType(int type) { return type == GUIITEM_ITEM || type == HEROGUIITEM_ITEM; }
    bool IsItem() const { return IsItemType(Type); }
    bool HasData() const;
    int GetPosInGUI() const { return ItemPos % 100000; } // the cell in its window

    virtual GUIITEM_POS GetItemPos() const { return INVALID_POS; }
    virtual void UseItem() {}
    virtual void OnMouseUseItem() {} // tapped: what that does depends on where it lies
    // Of the item's table; empty without a row.
    virtual std::string GetDescribtion() const { return {}; }
    virtual std::string GetBrief() const { return {}; }
};

// A real slot of a window: it knows where it belongs, and its item or skill can be used.
class ItemGUIDataCL : public ItemGUIData {
public:
    std::unique_ptr<ItemGUIData> Copy() const override;
    using ItemGUIData::Copy;
    GUIITEM_POS GetItemPos() const override;
    void UseItem() override;
    void OnMouseUseItem() override;
    std::string GetDescribtion() const override;
    std::string GetBrief() const override;

    static inline Door<void(const ItemGUIDataCL&)> Use{"using items and skills"};
    static inline Door<void(ItemGUIDataCL&)> Tap{"what a tap on an item does"};
};

// A slot that may be gone: none then.
class SlotRef {
public:
    SlotRef() = default;
    explicit SlotRef(ItemGUIData* slot) : m_slot(slot), m_handle(slot ? slot->Handle : 0), m_gone(s_gone) {}
    // For every cell in every frame: looks the slot up only after some slot has gone.
    ItemGUIData* Get() const
    {
        if (m_gone != s_gone) {
            m_gone = s_gone;
            m_slot = ItemGUIData::GetItemGUIData(m_handle);
        }
        return m_slot;
    }

private:
    friend class ItemGUIData;
    static inline uint32_t s_gone = 0; // slots that ended so far
    mutable ItemGUIData* m_slot = nullptr;
    uint32_t m_handle = 0;
    mutable uint32_t m_gone = 0;
};
