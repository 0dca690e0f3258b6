// The player's bag: pages of cells that run on over all that is open, his money, how much he carries. From here items
// are moved, used, split, sorted and sent to whatever window takes them.
#pragma once

#include "game/cells/item_window.h"
#include "game/stores/bag.h"
#include "game/stores/game_data_obsever.h"
#include "game/stores/game_item_data.h"

#include <string>
#include <vector>

class ExtPakageDlg;

class Package : public ItemWindow, private ItemView, private RolePropertyObsever {
public:
    explicit Package(const std::string& ID);

    bool DoActivePage(int page); // false when it has no such button
    int GetCurPage() const { return m_CurPage; }
    int ConverUIIndexToDataIndex(int viewIndex) const { return m_pages.ToData(viewIndex); }
    // The slot that a cell of the page shows; the filler behind the last open one.
    ItemGUIDataCL& SlotOf(int cell);
    void UpdateDataTOGUI();
    void RearrangePackage();
    void ReadyToStall();

    // What a right click does: the item goes to the window that was used last, or is used.
    void PackItem_OnRButtonUp(int cell);

    bool MoveItemIn(const ItemGUIData&) override { return false; }
    bool DoHookDrag(RDWndBase& window) override;

protected:
    RDWndItemCtrl* GetItemCtrl(int cell) const override;
    void UpDatedataM() override;
    void OnDestroy() override;

private:
    void OnBagFilled() override { UpdateDataTOGUI(); }
    void UpdataRoleProperty() override { m_hasNewProperties = true; }
    void BindCells();
    void OnActivePage(int page);
    void UpdateProperties();
    void UpdateLocks(bool hasNewItems);
    void DivideItem();

    void BeginDrag(int cell);
    void EndDrag(int cell);
    void UseItem(int cell);
    void Drop(const protocol::ITEM_INFO_64& item, ItemGUIDataCL& target);

    BagPages m_pages;
    int m_CurPage = -1;
    int m_PakagePageSize = PackData::SIZE;
    ItemGUIDataCL m_InvalidataData; // shown where the bag has ended
    bool m_hasNewProperties = true;
    std::vector<uint64_t> m_locked;
    const ItemGUIDataCL* m_DragSlot = nullptr; // where the drag under way began
    uint32_t m_DragStartTime = 0;
};

// The things that give the bag its further pages.
class ExtPakageDlg : public RDWndBase {
public:
    ExtPakageDlg(const std::string& ID, RDWndBase* parent);
    void UpdateDataTOGUI();
};
