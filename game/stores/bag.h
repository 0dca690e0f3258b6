// The player's bag as windows count it, and what is told about his things.
//
// The bag has five pages of 40 cells, of which each may be open in part. Windows show the open cells in one run: a view
// index counts those, a data index all.
#pragma once

#include "game/stores/game_item_data.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

struct BagPages {
    std::array<int, PackData::PAGE_COUNT> open{PackData::SIZE}; // the open cells of each page

    static BagPages Of(const ItemOwner* owner); // of none: the first page
    int Capacity() const;
    int ToData(int viewIndex) const; // -1 for one behind the last open cell
};

struct BagTools {
    // The scripts decide it.
    static bool PackItemCanDrag();
    // Marks the cells that are open.
    static void UpdatePackageValid();
    // Asks for a place in its owner's bag, the player's or the hero's. False, and the player is told, when it is full.
    static bool MoveItemToPakage(const ItemGUIData& item);

    // Between the player and his hero; the player asks for both. The last one takes the hero's first free cell, and is
    // false when he has none.
    static void MoveToHero(uint64_t item, int site);
    static void MoveFromHero(uint64_t item, int site);
    static bool GiveToHero(uint64_t item);

    // What he wears goes into his bag.
    static void TakeOff(const ItemGUIData& worn);

    // Cells whose picture wasn't known yet.
    static void UpdateItemGUIDataIcon(ItemGUIData& slot);

    // The player could wear it, and wears nothing better in its place.
    static bool CompareBetter(uint64_t guid);

    // What the player is asked before it is sold; empty when there is nothing to ask.
    static std::string GetSellInfo(uint64_t guid);

    enum Wear { Fine, Yellow, Red };
    static Wear GetYelloRedStatus(const EquimentDurabilityNotice& notice);
    struct BrokenHintData {
        std::string BrokenHintString;
        uint32_t HintColor;
    };
    static std::vector<BrokenHintData> GetBrokenHintStringList();
};
