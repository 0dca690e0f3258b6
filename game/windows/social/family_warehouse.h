// What the family owns together: members give things away and get others for what they have done for it. The server's
// script "行会" does all of it; its answers come in here.
#pragma once

#include "game/gui/item_gui_data.h"
#include "game/protocol/item_records.h"
#include "game/windows/social/family_dialog.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class FamilyWarehouse : public FamilyDialog {
public:
    FamilyWarehouse(const std::string& ID, RDWndBase* parent);

    void FamilyDataUpdate(std::string content); // with the things as quoted JSON objects
    void PlayerContributionUpdate(const std::string& content);
    void OnSubmitFormAck2(const std::string& content);

    void SelfItemDataUpdate(); // the bag has changed

private:
    enum Side { Own, Family };
    struct Stored {
        ItemGUIDataCL slot;
        protocol::ITEM_INFO_64 item;
    };
    struct Grid {
        int page = 1, pages = 1;
        int selectedCell = 0; // from 1; 0 is none
        uint64_t selected = 0;
        std::vector<ItemGUIData*> shown; // on all pages
    };

    void SetUp(Side side);
    void Turn(Side side, int step);
    void Draw(Side side);
    void FilterStored();
    bool IsWanted(const protocol::ITEM_INFO_64& item) const;
    void Select(Side side, int cell);
    void ClearSelectItem();
    uint64_t ThingIn(Side side, int cell) const;
    void Move(Side from, uint64_t thing);
    void Submit(const char* function, const std::vector<std::string>& parameters) const;
    void GetWareHouseItemList() const;

    std::array<Grid, 2> m_grids;
    std::vector<std::unique_ptr<Stored>> m_FamilyItemLst;
    ItemGUIDataCL m_EmptyItem;
    int m_Contribution = 0;
};
