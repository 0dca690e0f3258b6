#include "game/windows/items/ware_house.h"

#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/gui_tip.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/text_tools.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/lua/lua_gui_manager.h"
#include "game/player/player_self.h"
#include "game/protocol/item_messages.h"
#include "game/session/game_status.h"
#include "game/stores/bag.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/npc_talks.h"
#include "game/util/values/utility.h"

#include <algorithm>

using namespace protocol;

namespace {

constexpr const char* kMoney = "WareHouseMoney";

const bool s_knowsWareHouse = GUIFormManager::Know<WareHouse>() && GUIFormManager::Know<AdvWareHouse>();

} // namespace

// ---- Both

WareHouseBase::WareHouseBase(const std::string& ID, const Place& place)
    : ItemWindow(ID, place.kind, place.script), m_place(place)
{
    m_InvalidateData.ClearData();
    for (int cell = 0; cell < kPageSize; ++cell) {
        RDWndItemCtrl* const control = GetItemCtrl(cell);
        if (!control)
            continue;
        control->SetWndParam(uint32_t(cell));
        control->m_RButtonUse = control->m_LDBButtonUse = false;
        control->SetMustInRect(m_canDrag);
        control->SetDragItemIn(m_canDrag);
        control->SetOnLButtonDown([this, cell](EventDataD&) { BeginDrag(cell); });
        control->SetOnLButtonUp([this, cell](EventDataD&) { EndDrag(cell); });
        control->SetOnRButtonUp([this, cell](EventDataD&) { TakeBack(cell); });
    }
    OnChildClick("Close", [this] { CloseM(); });
    OnChildClick("SortOut", [type = place.arrangeType] {
        ItemArrange arrange;
        arrange.type = type;
        if (ItemOwner::Player)
            ItemOwner::Player->SendPkg(arrange);
    });
    OnChildClick("ToShopMall", [] { GUIFormManager::Instance().ShowByName("GameMall"); });
    AskForThings();
}

// The server tells what lies there only when it is asked.
void WareHouseBase::AskForThings()
{
    m_asked = GameItemData::Instance().Beginning();
    if (!ItemOwner::Player)
        return;
    ItemSeg request;
    request.begin_site = u16(m_place.slots.front().ItemPos);
    request.end_site = u16(m_place.slots.back().ItemPos + 1);
    ItemOwner::Player->SendPkg(request);
}

ItemGUIDataCL& WareHouseBase::SlotOf(int cell)
{
    const size_t index = size_t(cell + m_CurPage * kPageSize);
    return index < m_place.slots.size() ? m_place.slots[index] : m_InvalidateData;
}

void WareHouseBase::UpdateDataTOGUI()
{
    for (size_t i = 0; i < m_place.slots.size(); ++i)
        m_place.slots[i].Invalidate = int(i) < m_size;
    for (int cell = 0; cell < kPageSize; ++cell)
        if (RDWndItemCtrl* const control = GetItemCtrl(cell))
            control->SetItemInfo(&SlotOf(cell));
}

void WareHouseBase::UpDatedataM()
{
    if (!GameStatus::Instance().m_EnableUseRemoteWarehouse && !NpcTalks::CheckShowNPCWndForm())
        return CloseM();
    if (m_asked != GameItemData::Instance().Beginning())
        AskForThings();
    const int page = std::clamp(int(GetWndParam()), 0, 3); // as the script's buttons set it
    const int size = ItemOwner::Player ? int(ItemOwner::Player->GetProperty(m_place.size)) : 0;
    if (page != m_CurPage || size != m_size) {
        m_CurPage = page;
        m_size = size;
        UpdateDataTOGUI();
    }
    ItemWindow::UpDatedataM();
}

int WareHouseBase::NoUseSiteIndex() const
{
    const auto free = std::ranges::find_if(
        m_place.slots, [](const ItemGUIDataCL& slot) { return slot.Invalidate && !slot.HasData(); });
    return free == m_place.slots.end() ? -1 : int(free - m_place.slots.begin());
}

bool WareHouseBase::MoveItemIn(const ItemGUIData& item)
{
    const int index = NoUseSiteIndex();
    if (index < 0 || item.Type != GUIITEM_ITEM || !item.HasData() || !ItemOwner::Player)
        return false;
    ItemMove move;
    move.item_guid = item.ItemGUID;
    move.dest_site = u16(m_place.slots[size_t(index)].ItemPos);
    ItemOwner::Player->SendPkg(move);
    return true;
}

void WareHouseBase::TakeBack(int cell)
{
    if (const ItemGUIDataCL& slot = SlotOf(cell); slot.HasData())
        BagTools::MoveItemToPakage(slot);
}

void WareHouseBase::BeginDrag(int cell)
{
    m_LButtonDownTick = TimerManager::Instance().g_curTime;
    if (RDWndItemCtrl* const control = GetItemCtrl(cell); control && m_canDrag)
        PickUp(*control, SlotOf(cell));
}

void WareHouseBase::EndDrag(int cell)
{
    constexpr uint32_t kTap = 299;
    MouseManager& mouse = MouseManager::Instance();
    RDWndItemCtrl* const control = GetItemCtrl(cell);
    const ItemGUIDataCL* const carried = Dropped();
    if (!control || !carried)
        return;
    ItemGUIDataCL& target = SlotOf(cell);
    const bool isHome = carried->ItemPos == target.ItemPos;
    control->m_RenderTip &= isHome && TimerManager::Instance().g_curTime - m_LButtonDownTick <= kTap;
    if (isHome || !target.Invalidate || (target.HasData() && target.ItemLock) || carried->Type != GUIITEM_ITEM ||
        !ItemOwner::Player) {
        mouse.RestoreDrag();
        return;
    }
    ItemMove move;
    move.item_guid = carried->ItemGUID;
    move.dest_site = u16(target.ItemPos);
    ItemOwner::Player->SendPkg(move);
    PutDown(target, target.ItemID == carried->ItemID);
}

// ---- The small one

WareHouse::WareHouse(const std::string& ID)
    : WareHouseBase(ID, {ITEMWINDOW_WAREHOUSE, "WareHouse", GUIDataManager::Instance().m_WareHouseData.Data,
                         role_warehouse_size, 1})
{
    OnChildClick("OutMoney", [this] { OpenMoney(false); });
    OnChildClick("SaveMoney", [this] { OpenMoney(true); });
    EnableChild("CountEdit", false);
    UpdataRoleProperty();
}

void WareHouse::UpdataRoleProperty()
{
    const PlayerSelf* const player = PlayerSelf::Get();
    SetChildText("CountEdit", std::to_string(player ? player->GetProperty(role_gold_deposit) : 0));
}

void WareHouse::OpenMoney(bool isSave)
{
    new WareHouseMoney(kMoney, isSave); // takes the place of one that is open
}

void WareHouse::OnDestroy()
{
    const RDWndBase* const desktop = RDGetWndDeskTop();
    if (RDWndBase* const money = desktop ? desktop->FindChildM(kMoney) : nullptr)
        money->CloseM();
    WareHouseBase::OnDestroy();
}

// ---- The large one

AdvWareHouse::AdvWareHouse(const std::string& ID)
    : WareHouseBase(ID, {ITEMWINDOW_ADVWAREHOUSE, "AdvWareHouse", GUIDataManager::Instance().m_AdvWareHouseData.Data,
                         role_warehouse_adv_size, 2})
{
    if (RDWndBase* const frame = FindChildM("GUI_2"))
        frame->SetCanRevMsg(false);
    SetMoveWithLBM();
    SetIsESCClose(true);
}

// ---- Gold

WareHouseMoney::WareHouseMoney(const std::string& ID, bool isSave)
    : RDWndBase(ID, UIManager::The().GetDeskTopM(), flg_wndBase_autoTop), m_IsSave(isSave)
{
    if (LuaGUIManager::Instance().RDIsFileExist("WareHouseMoney.lay", false) && LoadLayOut("WareHouseMoney.lay")) {
        CalSize();
        SetMoveWithLBM();
        SetIsESCClose(true);
        SetPosM((GetDeviceWidth() - GetSizeM().cx) / 2, (GetDeviceHeight() - GetSizeM().cy) / 2);
    } else {
        OpenWindowScript(*this, kMoney);
    }
    OnChildClick("Ok", [this] { Ok(); });
    OnChildClick("Cancel", [this] { CloseM(); });
    OnChildClick("Close", [this] { CloseM(); });
    OnChildClick("Max", [this] { SetChildText("Edit2", std::to_string(GetMaxGold())); });
    if (RDWndBase* const typed = FindChildM("Edit2"))
        typed->SetEventM(str_change, [this](EventDataD&) { OnTyped(); });
    if (auto* const edit = Part<RDWndEdit>("Edit2")) {
        edit->SetBNumber(true);
        edit->SetMaxCharNum(GetInputMoneyMaxCharNum());
    }
    UpdateGUI();
}

void WareHouseMoney::UpdateGUI()
{
    SetChildText("Title", LanguageText(m_IsSave ? 80 : 79));
    SetChildText("Info1", LanguageText(m_IsSave ? 78 : 77));
    SetChildText("Info2", LanguageText(m_IsSave ? 76 : 75));
    SetChildText("Edit1", std::to_string(GetMaxGold()));
    SetChildText("Edit2", "");
    if (RDWndBase* const typed = FindChildM("Edit2"))
        typed->SetActiveM(true);
}

uint64_t WareHouseMoney::GetMaxGold() const
{
    const PlayerSelf* const player = PlayerSelf::Get();
    return player ? uint64_t(player->GetProperty(m_IsSave ? role_gold : role_gold_deposit)) : 0;
}

uint64_t WareHouseMoney::TypedGold() const
{
    const RDWndBase* const typed = FindChildM("Edit2");
    return typed ? uint64_t(std::max<int64_t>(Utility::Atoll(typed->GetTextM()), 0)) : 0;
}

void WareHouseMoney::OnTyped()
{
    constexpr uint32_t kWhite = 0xffffffff, kRed = 0xffff0000, kGreen = 0xff00ff00;
    RDWndBase* const typed = FindChildM("Edit2");
    const uint64_t gold = TypedGold();
    if (gold == 0 && !typed->GetTextM().empty() && typed->GetTextM() != "0")
        typed->SetTextM("0");
    typed->SetTextColorM(gold == 0 ? kWhite : gold > GetMaxGold() ? kRed : kGreen);
}

void WareHouseMoney::Ok()
{
    const uint64_t gold = TypedGold();
    if (gold == 0)
        return UpdateGUI();
    if (gold > GetMaxGold())
        return MessageBox::Tell(LanguageText(81));
    if (ItemOwner* const player = ItemOwner::Player) {
        GoldDeposit in;
        GoldTake out;
        in.gold = out.gold = i64(gold);
        m_IsSave ? player->SendPkg(in) : player->SendPkg(out);
    }
    CloseM();
}
