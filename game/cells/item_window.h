// The windows that take items from the bag: warehouses, trades, the forge. What is tapped in the bag goes to the one
// that was used last; what such a window holds is locked in the bag meanwhile.
//
//     class WareHouse : public ItemWindow {
//     public:
//         explicit WareHouse(const std::string& ID) : ItemWindow(ID, ITEMWINDOW_WAREHOUSE, "WareHouse") { … }
//         bool MoveItemIn(const ItemGUIData& item) override;
//     };
//
// Its layout or script builds the controls; cells are named "Item0", "Item1" and so on. It makes a sound when it comes
// and goes.
#pragma once

#include "game/cells/wnd_item_ctrl.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

class ItemTaker {
public:
    ITEMWINDOW Kind() const { return m_ItemWindowType; }

    // False when it has no room, or no use for it.
    virtual bool MoveItemIn(const ItemGUIData& item) = 0;
    virtual void AddHeldItems(std::vector<uint64_t>& /*guids*/) const {}

    // None when none of that kind is open.
    static ItemTaker* Find(int kind);

protected:
    // Takes things until it leaves, which a window does when it closes.
    explicit ItemTaker(ITEMWINDOW kind);
    virtual ~ItemTaker() { Leave(); }
    void Leave();

private:
    const ITEMWINDOW m_ItemWindowType;
};

class ItemWindow : public RDWndBase, public ItemTaker {
public:
    ItemWindow(const std::string& ID, ITEMWINDOW kind, std::string_view look, RDWndBase* parent = nullptr);

    // The kind of the window that was used last, whoever built it. 0 when only the bag is open, or what is worn: there
    // things are used.
    static int CurrentTaker();
    // Answers whether there is one, whether it takes the item or not.
    static bool MoveToCurrent(const ItemGUIData& item);
    // Those of all open windows, of the player's stall and of the trade.
    static std::vector<uint64_t> AllHeldItems();

    // ---- Drags, also for pages whose items are dragged from window to window

    // The pointer takes what is in the slot, which shows empty until the server's word. Not for a second finger while
    // one drags.
    static bool PickUp(RDWndItemCtrl& cell, ItemGUIDataCL& slot);
    // What hangs on the finger that is being lifted; none for another finger.
    static ItemGUIDataCL* Dropped();
    // The server is asked to put it there; until its word the slot shows what it will most likely have.
    static void PutDown(ItemGUIDataCL& slot, bool joinsStack = false);

    // With Ctrl held a click puts a link to the thing into the chat, and does nothing else.
    static bool LinkIntoChat(RDWndItemCtrl& cell);

    // Once a frame: where a finger let go, no window took the item. It falls to the ground in the scene, and goes back
    // anywhere else. A window that closes ends the drag too when nobody is left to.
    static void EndLostDrag();
    static void LeaveDrag();

protected:
    virtual RDWndItemCtrl* GetItemCtrl(int cell) const;
    // "PageImage0" and so on beside the view show which of its pages is seen, from 0.
    static void ShowPageMarks(const RDWndBase& view, int current);

    void UpDatedataM() override;
    bool OnActiveM(bool active) override;
    void OnDestroy() override;

    const bool m_canDrag; // items, as the scripts say
};

// The tap on an item of the bag, for those who only know its GUID.
struct PackageMouseRButtonUPCtrl {
    static void MobilePackItem_OnRButtonUp(uint64_t guid);
};
