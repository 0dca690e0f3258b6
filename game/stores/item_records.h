// Small records about items that several rooms keep.
#pragma once

#include <cstdint>
#include <string>

// The windows that take items, by their kinds. Those above ITEMWINDOW_LUA_MIN are built by scripts.
enum ITEMWINDOW : int {
    ITEMWINDOW_NULL,
    ITEMWINDOW_WAREHOUSE,
    ITEMWINDOW_ADVWAREHOUSE,
    ITEMWINDOW_FIXSELL,
    ITEMWINDOW_SELFSTALL,
    ITEMWINDOW_TRADE,
    ITEMWINDOW_PACK,
    ITEMWINDOW_EHANCE,
    ITEMWINDOW_IDENTIFY,
    ITEMWINDOW_ENHANCETRANSFER,
    ITEMWINDOW_HORSEIDENTIFY,
    ITEMWINDOW_HORSERESTORE,
    ITEMWINDOW_ENHANCECHANGE,
    ITEMWINDOW_DELEGATESELL,
    ITEMWINDOW_EHANCE2,
    ITEMWINDOW_HEROPACKAGE,
    ITEMWINDOW_ROLEEQUIPMENT,
    ITEMWINDOW_HEROEQUIPMENT,
    ITEMWINDOW_MAX = 100,
    ITEMWINDOW_LUA_MIN = ITEMWINDOW_MAX
};

// An item in a chat line that is being typed: what is seen, and what is sent.
struct ItemLinkMapData {
    std::string ItemName, ItemLinkString;
};

// Where a cell draws its count, beside the usual place, and in which font.
struct ItemNumberConfig {
    int32_t offsetX = 0, offsetY = 0;
    std::string font;
    friend bool operator==(const ItemNumberConfig&, const ItemNumberConfig&) = default;
};

// A worn thing that needs repair.
struct EquimentDurabilityNotice {
    uint64_t ItemGUID = 0;
    int32_t CurDrab = 0, MaxDrab = 0;
    std::string EquimentName;
    bool IsHorse = false; // which is fed
};
