// UI: the scripts sell things in bulk too. What the button buys is their function.
#include "game/data/item_tables.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/script/runtime/script_api.h"
#include "game/windows/trade/bulk_buy.h"

namespace {

bool ShowBulkBuyWnd(TextOrNil itemKeyName, int priceType, int price, std::string purchase)
{
    constexpr const char* ID = "GameMallBulkBuy";
    const RDCanvas* const desktop = UIManager::The().GetDeskTopM();
    if (!desktop)
        return true;
    auto* window = dynamic_cast<GameMallBulkBuy*>(desktop->FindChildM(ID));
    if (!window || !window->IsLiveM())
        window = new GameMallBulkBuy(ID);
    window->SetUnitPrice(uint32_t(price), protocol::PRICE_TYPE(priceType));
    if (const ItemDB* const row = ItemDBMgr::Instance().GetByKeyName(itemKeyName)) {
        ItemGUILook item;
        item.ItemID = row->Id;
        item.ItemCount = 1;
        window->SetItemInfo(item);
    }
    if (RDWndBase* const button = window->FindChildM("Purchase")) {
        button->ClearScriptEvent(mouse_lbClick); // of what was for sale before
        button->RegistScriptEvent(mouse_lbClick, std::move(purchase));
    }
    return true;
}

const UiMembers s_members = {Member("Lua_ShowBulkBuyWnd", ShowBulkBuyWnd)};

} // namespace
