// The two warehouses, as long as the player stands with their keeper: the small one also keeps gold.
#pragma once

#include "game/cells/item_window.h"
#include "game/stores/game_data_obsever.h"
#include "game/stores/game_item_data.h"

#include <span>
#include <string>

class WareHouseBase : public ItemWindow, private ItemView {
public:
    // What makes one warehouse another than the other.
    struct Place {
        ITEMWINDOW kind;
        const char* script;
        std::span<ItemGUIDataCL> slots;
        protocol::role_attr size; // how many of them the player may use
        uint8_t arrangeType;      // for sorting
    };
    WareHouseBase(const std::string& ID, const Place& place);

    bool MoveItemIn(const ItemGUIData& item) override;
    int NoUseSiteIndex() const; // the first free cell; -1 for none
    void UpdateDataTOGUI();
    void TakeBack(int cell); // into the bag

    // Drops that no cell takes stay with the window under the finger.
    bool DoHookDrag(RDWndBase&) override { return false; }

protected:
    static constexpr int kPageSize = 40;
    void UpDatedataM() override;

private:
    void OnSlotsFilled() override { UpdateDataTOGUI(); }
    void AskForThings();
    ItemGUIDataCL& SlotOf(int cell);
    void BeginDrag(int cell);
    void EndDrag(int cell);

    const Place m_place;
    int m_CurPage = 0, m_size = -1;
    ItemGUIDataCL m_InvalidateData;              // behind the last slot
    uint32_t m_LButtonDownTick = 0, m_asked = 0; // the latter GameItemData::Beginning
};

class WareHouse : public WareHouseBase, private RolePropertyObsever {
public:
    explicit WareHouse(const std::string& ID);

protected:
    void OnDestroy() override;

private:
    void UpdataRoleProperty() override;
    void OpenMoney(bool isSave);
};

class AdvWareHouse : public WareHouseBase {
public:
    explicit AdvWareHouse(const std::string& ID);
};

// How much gold goes in or out.
class WareHouseMoney : public RDWndBase {
public:
    WareHouseMoney(const std::string& ID, bool isSave);

private:
    void UpdateGUI();
    uint64_t GetMaxGold() const;
    uint64_t TypedGold() const;
    void OnTyped();
    void Ok();

    const bool m_IsSave;
};
