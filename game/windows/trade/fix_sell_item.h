// One of the player's things is sold to a person, or repaired: chosen from a list or from the bag, asked about, and
// given.
#pragma once

#include "game/cells/item_window.h"
#include "game/gui/first_glance.h"
#include "game/protocol/game_codes.h"
#include "game/stores/game_item_data.h"

#include <string>
#include <vector>

class FixSellItemGUI : public ItemWindow, private ItemView {
public:
    explicit FixSellItemGUI(const std::string& ID);

    void SetType(protocol::FIXSELL_TYPE type);
    bool MoveItemIn(const ItemGUIData& item) override;
    void AddHeldItems(std::vector<uint64_t>& guids) const override;
    void UpdateDataTOGUI();         // the list of what may be given
    void SetItemData(int32_t gold); // what the chosen thing brings or costs; below 0 nobody knows

protected:
    void UpDatedataM() override;

private:
    void OnSlotsFilled() override;
    bool IsSale() const { return m_Type == protocol::SELL_TYPE; }
    bool AddRow(int row, const ItemGUIData& item, bool isWorn);
    void RestData();
    void Ok();
    void Give();

    protocol::FIXSELL_TYPE m_Type = protocol::SELL_TYPE;
    ItemGUIDataCL m_MItes; // the chosen one
    FirstGlance m_glance;  // at how many there are now
};
