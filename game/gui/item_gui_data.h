// What a slot of a window shows: an item or a skill, with what its cell draws.
#pragma once

#include <cstdint>

enum GUIITEM_TYPE : int { GUIITEM_NONE, GUIITEM_ITEM, GUIITEM_SKILL, HEROGUIITEM_ITEM };
enum GUIITEM_POS : int { NONE_POS, PACKAGE_POS, SKILLBAR_POS };

struct ItemGUIData {
    uint64_t ItemGUID = 0;
    int64_t ImageID = 0;
    GUIITEM_TYPE Type = GUIITEM_NONE;
    int32_t ItemID = 0;
    int32_t ItemCount = 0;
    int32_t ItemPos = NONE_POS;
    bool ItemLock = false;

    static constexpr uint64_t LargestSkillGUID = 100000;
    bool GUIDInvalidata() const { return ItemGUID > LargestSkillGUID; } // a real item's
    bool HasData() const
    {
        if (Type == GUIITEM_SKILL)
            return ItemID != 0;
        return ItemGUID != 0 || (ItemPos == SKILLBAR_POS && ItemID != 0 && ItemCount != 0);
    }
    int GetItemPos() const { return ItemPos; }
    void ClearData() { *this = {}; }
};
