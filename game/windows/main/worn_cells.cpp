// What taps on the cells of worn things do.
#include "game/cells/wnd_item_ctrl.h"
#include "game/data/item_tables.h"
#include "game/gui/mouse_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/protocol/item_messages.h"
#include "game/stores/bag.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/item_owner.h"
#include "game/windows/main/game_wnd_lib_api.h"

namespace {

void Move(ItemOwner& owner, uint64_t item, int site)
{
    protocol::ItemMove request;
    request.item_guid = item;
    request.dest_site = uint16_t(site);
    owner.SendPkg(request);
}

} // namespace

void GameWndLibAPI::RoleEquimentOnLBtnUp(RDWndItemCtrl& cell)
{
    MouseManager& mouse = MouseManager::Instance();
    const ItemGUIData& carried = mouse.GetMouseGUIItemData();
    ItemGUIData* worn = cell.GetItemData();
    if (!worn || !carried.HasData() || !carried.GUIDInvalidata() ||
        GameItemData::Instance().CheckUseItemOnTarg(carried.ItemGUID, worn->ItemGUID))
        return;
    if (ItemOwner::Player && worn->ItemPos != carried.ItemPos)
        Move(*ItemOwner::Player, carried.ItemGUID, worn->GetPosInGUI());
    cell.m_RenderTip = false;
    // The server's answer fills the cell; until then it shows what was dropped there.
    const uint64_t before = worn->HasData() ? worn->ItemGUID : 0;
    if (before == 0) {
        const int place = worn->ItemPos;
        worn->Copy(static_cast<const ItemGUILook&>(carried));
        worn->ItemPos = place;
    } else if (before != carried.ItemGUID) {
        worn->ClearData();
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_OFFEQUIPMENT, before);
    }
    mouse.PutMouseGUIItem(worn);
    const ItemDB* row = before == 0 ? ItemDBMgr::Instance().Get(uint16_t(worn->ItemID)) : nullptr;
    if (row)
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ONEQUIPMENT, row->Name, worn->ItemGUID, worn->ItemID,
                                                     worn->ItemPos);
    cell.UpdateRefineAnimate();
}

void GameWndLibAPI::EquimentOnRBtnUp(const RDWndItemCtrl& cell)
{
    if (const ItemGUIData* const worn = cell.GetItemData())
        BagTools::TakeOff(*worn);
}

void GameWndLibAPI::PutPackageItemToRoleEquipment(int site, int bagCell)
{
    constexpr int kLastSite = 193;
    const auto& bag = GUIDataManager::Instance().m_PackageData.Data;
    if (bagCell >= 0 && size_t(bagCell) < bag.size() && site >= 0 && site <= kLastSite && ItemOwner::Player)
        Move(*ItemOwner::Player, bag[size_t(bagCell)].ItemGUID, site);
}
