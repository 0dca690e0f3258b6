// The bag of the player's hero: one page of cells. Things go to and fro between him and the player, who also uses,
// splits and sorts them here. It closes when he goes.
#pragma once

#include "game/cells/item_window.h"
#include "game/stores/game_data_obsever.h"
#include "game/stores/game_item_data.h"

#include <string>

class HeroPackage : public ItemWindow, private ItemView, private RolePropertyObsever {
public:
    explicit HeroPackage(const std::string& ID);

    void UpdateDataTOGUI();
    // From the player's bag, into the first free cell.
    bool MoveItemIn(const ItemGUIData& item) override;
    bool DoHookDrag(RDWndBase& window) override;

protected:
    void UpDatedataM() override;

private:
    void OnSlotsFilled() override { UpdateDataTOGUI(); }
    void UpdataRoleProperty() override {}
    void UpdataHeroProperty() override { m_hasNewProperties = true; }
    void OpenCells() const;
    void UpdateLocks();

    void BeginDrag(int cell);
    void EndDrag(int cell);
    void Drop(const protocol::ITEM_INFO_64& item, ItemGUIDataCL& target);
    void Apply(int cell);    // a right click: uses it, or chooses it for another one
    void GiveBack(int cell); // to the player
    void UseItem(int cell);

    bool m_hasNewProperties = true;
    const ItemGUIDataCL* m_DragSlot = nullptr; // where the drag under way began
    uint32_t m_DragStartTime = 0;
};
