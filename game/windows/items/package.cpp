#include "game/windows/items/package.h"

#include "game/base/timer_manager.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/script_api.h"
#include "game/player/player_self.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/trade_messages.h"
#include "game/stores/chat_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/stalls.h"
#include "game/windows/items/item_split_dlg.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

using namespace protocol;

namespace {

constexpr const char* kExtension = "ExtPackageDlg";

GUIDataManager& Slots()
{
    return GUIDataManager::Instance();
}

// So many cells are one page of the window, whatever the pages of the bag.
int PageSize()
{
    const int size = LuaManager::Instance().GetLuaGlobal("PakagePageSize", PackData::SIZE);
    return size <= 0 ? PackData::SIZE : std::min(size, kBagSlots.count);
}

const ClMembers s_scripts = {
    Member("PackageActivePage",
           [](int page) {
               if (Package* const bag = GUIFormManager::Instance().GetClass<Package>())
                   bag->DoActivePage(page);
           }),
    Member("OnOpenPakage", [] { GUIFormManager::Instance().ToggleByName("Package"); }),
};

const UiMembers s_windowScripts = {
    Member("Lua_PackageActivePage",
           [](int page) {
               Package* const bag = GUIFormManager::Instance().GetClass<Package>();
               if (bag)
                   bag->DoActivePage(page);
               return bag != nullptr;
           }),
};

const bool s_knowsPackage = GUIFormManager::Know<Package>();

} // namespace

Package::Package(const std::string& ID) : ItemWindow(ID, ITEMWINDOW_PACK, "Package"), m_PakagePageSize(PageSize())
{
    m_InvalidataData.ClearData();
    m_pages = BagPages::Of(ItemOwner::Player);
    OnChildClick("Baitan", [] {
        if (PlayerSelf* const player = PlayerSelf::Get()) {
            if (!player->IsInStall())
                return player->SendPkg(TradeStallReady());
            if (Package* const bag = GUIFormManager::Instance().GetClass<Package>())
                bag->ReadyToStall();
        }
    });
    OnChildClick("DivideItem", [this] { DivideItem(); });
    OnChildClick("SettlePackage", [this] { RearrangePackage(); });
    OnChildClick("ExtPackage", [this] {
        if (RDWndBase* const open = FindChildM(kExtension))
            open->CloseM();
        else
            new ExtPakageDlg(kExtension, this);
    });
    for (int page = 0; page < PackData::PAGE_COUNT; ++page)
        OnChildClick("Page" + std::to_string(page), [this, page] { OnActivePage(page); });
    for (int cell = 0; cell < m_PakagePageSize; ++cell) {
        RDWndItemCtrl* const control = GetItemCtrl(cell);
        if (!control)
            continue;
        control->SetWndParam(uint32_t(cell));
        control->m_RButtonUse = false;
        control->m_LDBButtonUse = true;
        control->SetLook(&RDWndItemCtrl::Look::PackageItem, true);
        control->SetMustInRect(m_canDrag);
        control->SetDragItemIn(m_canDrag);
        control->SetOnLButtonDown([this, cell](EventDataD&) { BeginDrag(cell); });
        control->SetOnLButtonUp([this, cell](EventDataD&) { EndDrag(cell); });
        control->SetOnRButtonUp([this, cell](EventDataD&) { PackItem_OnRButtonUp(cell); });
        control->SetOnLButtonDbClick([this, cell](EventDataD&) { UseItem(cell); });
    }
    if (RDWndBase* const view = GetChildM("PakageView")) {
        view->SetEventM(rdwndview_page_change,
                        [view](EventDataD& data) { ShowPageMarks(*view, int(data.lParam) - 1); });
        ShowPageMarks(*view, 0);
    }
    BagTools::UpdatePackageValid();
    UpdateProperties();
    OnActivePage(0);
}

void Package::OnDestroy()
{
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CLOSEPACKAGEGUI);
    ItemWindow::OnDestroy();
}

// ---- Pages and cells

RDWndItemCtrl* Package::GetItemCtrl(int cell) const
{
    const RDWndBase* const view = FindChildM("PakageView");
    const std::string name = "Item" + std::to_string(cell);
    return dynamic_cast<RDWndItemCtrl*>(view ? view->FindChildM(name) : FindChildM(name));
}

ItemGUIDataCL& Package::SlotOf(int cell)
{
    const int index = m_pages.ToData(cell + std::max(m_CurPage, 0) * m_PakagePageSize);
    return index < 0 ? m_InvalidataData : Slots().m_PackageData.Data[size_t(index)];
}

void Package::BindCells()
{
    for (int cell = 0; cell < m_PakagePageSize; ++cell)
        if (RDWndItemCtrl* const control = GetItemCtrl(cell)) {
            control->SetItemInfo(&SlotOf(cell));
            control->UpdateRefineAnimate();
        }
}

void Package::OnActivePage(int page)
{
    if (page < 0 || page >= PackData::PAGE_COUNT)
        return;
    if (std::exchange(m_CurPage, page) != page)
        BindCells();
    for (int i = 0; i < PackData::PAGE_COUNT; ++i)
        if (auto* const button = Part<RDWndButton>("Page" + std::to_string(i)))
            button->SetIsActivePageBtn(i == page);
}

bool Package::DoActivePage(int page)
{
    const RDWndBase* const button = FindChildM("Page" + std::to_string(page));
    if (!button || !button->GetVisibleM())
        return false;
    OnActivePage(page);
    return true;
}

void Package::UpdateDataTOGUI()
{
    for (ItemGUIDataCL& slot : Slots().m_PackageData.Data)
        slot.Type = GUIITEM_ITEM;
    m_pages = BagPages::Of(ItemOwner::Player);
    BindCells();
    if (auto* const extension = Part<ExtPakageDlg>(kExtension))
        extension->UpdateDataTOGUI();
    m_hasNewProperties = true;
}

void Package::UpdateProperties()
{
    const BagPages pages = BagPages::Of(ItemOwner::Player);
    if (pages.open != m_pages.open) {
        m_pages = pages;
        BagTools::UpdatePackageValid();
        BindCells();
    }
    for (int page = 0; page < PackData::PAGE_COUNT; ++page)
        ShowChild("Page" + std::to_string(page), page * m_PakagePageSize < m_pages.Capacity());

    const PlayerSelf* const player = PlayerSelf::Get();
    const auto money = [&](role_attr_ext kind) { return std::to_string(player ? player->GetProperty(kind) : 0); };
    SetChildText("YinLiang", money(role_gold));
    SetChildText("BindYinLiang", money(role_bind_gold));
    SetChildText("YuanBao", money(role_ingot));
    SetChildText("BindYuanBao", money(role_bind_ingot));
    if (auto* const load = Part<RDWndImage>("PackageWeight")) {
        const int64_t most = player ? player->GetProperty(role_max_weight) : 0;
        const float part = most > 0 ? float(player->GetProperty(role_weight)) / float(most) : 0;
        load->SetClipRect(0, std::clamp(part, 0.f, 1.f), 0, 1);
    }
}

// What other windows hold can't be used here.
void Package::UpdateLocks(bool hasNewItems)
{
    std::vector<uint64_t> locked = AllHeldItems();
    const std::vector<uint64_t>& byScripts = Slots().CustomLockedItems();
    locked.insert(locked.end(), byScripts.begin(), byScripts.end());
    if (!hasNewItems && locked == m_locked)
        return;
    m_locked = std::move(locked);
    const std::unordered_set<uint64_t> guids(m_locked.begin(), m_locked.end());
    for (ItemGUIDataCL& slot : Slots().m_PackageData.Data)
        slot.ItemLock = slot.ItemGUID != 0 && guids.contains(slot.ItemGUID);
}

void Package::UpDatedataM()
{
    const bool isNew = std::exchange(m_hasNewProperties, false);
    if (isNew)
        UpdateProperties();
    UpdateLocks(isNew);
    ItemWindow::UpDatedataM();
}

// ---- Buttons

void Package::RearrangePackage()
{
    if (ItemOwner::Player)
        ItemOwner::Player->SendPkg(ItemArrange());
}

void Package::DivideItem()
{
    constexpr int kFull = 186;
    MouseManager::Instance().ClearMouseGUIItem();
    if (GameItemData::Instance().GetCurPackageSize() < m_pages.Capacity())
        MouseManager::Instance().SetMouseStatus(MOUSESTATUS_SPLIT);
    else
        ChatDataMgr::Instance().AddSystemInfo(LanguageText(kFull));
}

void Package::ReadyToStall()
{
    Stalls::ShowOwn();
}

// ---- What fingers do with the cells

void Package::BeginDrag(int cell)
{
    RDWndItemCtrl* const control = GetItemCtrl(cell);
    const bool isSplitting = MouseManager::Instance().GetMouseStatus() == MOUSESTATUS_SPLIT;
    if (!control || !m_canDrag || isSplitting || (ItemOwner::Player && ItemOwner::Player->m_PackageItemOpState == 1))
        return;
    if (!PickUp(*control, SlotOf(cell)))
        return;
    m_DragSlot = &SlotOf(cell);
    m_DragStartTime = TimerManager::Instance().g_curTime;
}

void Package::EndDrag(int cell)
{
    constexpr uint32_t kTap = 300;
    MouseManager& mouse = MouseManager::Instance();
    RDWndItemCtrl* const control = GetItemCtrl(cell);
    if (mouse.GetMouseStatus() == MOUSESTATUS_SPLIT) {
        if (control)
            control->m_RenderTip = false;
        return ItemSplitDlg::Open(SlotOf(cell));
    }
    const ItemGUIDataCL* const carried = Dropped();
    if (!control)
        return;
    if (!carried)
        return void(LinkIntoChat(*control));
    ItemGUIDataCL& target = SlotOf(cell);
    const bool isHome = std::exchange(m_DragSlot, nullptr) == &target;
    if (!isHome || TimerManager::Instance().g_curTime - m_DragStartTime >= kTap)
        control->m_RenderTip = false;
    const ITEM_INFO_64* const item = GameItemData::Instance().GetItemInfoByID(carried->ItemGUID);
    if (isHome || !item || !target.Invalidate || (target.HasData() && target.ItemLock)) {
        mouse.RestoreDrag();
    } else if (ItemOwner::Player && !ItemOwner::Player->MayUseItems()) {
        mouse.RestoreDrag();
        ChatDataMgr::Instance().AddSystemInfo(LanguageText(542));
    } else {
        Drop(*item, target);
    }
}

// An item of the player or his hero comes to another cell.
void Package::Drop(const ITEM_INFO_64& item, ItemGUIDataCL& target)
{
    MouseManager& mouse = MouseManager::Instance();
    const bool isHeros = GameItemData::IsOf(item, ItemOwner::Hero);
    const ITEM_INFO_64* const there = GameItemData::Instance().GetItemInfoByID(target.ItemGUID);
    const auto move = [guid = item.guid, site = u16(target.ItemPos), isHeros] {
        if (isHeros)
            BagTools::MoveFromHero(guid, site);
        else if (ItemOwner::Player)
            ItemOwner::Player->SendPkg(ItemMove{.item_guid = guid, .dest_site = site});
    };
    const ItemDB* const row = ItemDBMgr::Instance().Get(item.id);
    const bool stacks = there && there->id == item.id && row && row->Stack >= 2;
    if (stacks && there->is_bound != item.is_bound) {
        mouse.RestoreDrag();
        return MessageBox::Ask(LanguageText(175), move); // all of it will be bound
    }
    if (there && !isHeros && GameItemData::Instance().CheckUseItemOnTarg(item.guid, there->guid))
        return;
    if (!isHeros && item.site == target.ItemPos) {
        mouse.RestoreDrag();
        return;
    }
    move();
    PutDown(target, stacks);
}

bool Package::DoHookDrag(RDWndBase& window)
{
    MouseManager& mouse = MouseManager::Instance();
    const ItemGUIDataCL* const carried = Dropped();
    if (!carried || dynamic_cast<RDWndItemCtrl*>(&window))
        return false; // cells take it themselves
    m_DragSlot = nullptr;
    if (window.GetIDM() == "PakageWnd")
        return mouse.GameSenceOnLBtnUp();
    return mouse.RestoreDrag();
}

void Package::UseItem(int cell)
{
    const RDWndItemCtrl* const control = GetItemCtrl(cell);
    if (!control || !control->GetEnableM() || !control->m_LDBButtonUse || !control->IsDBClickUseItem())
        return;
    MouseManager::Instance().RestoreDrag(); // the second tap picked it up
    m_DragSlot = nullptr;
    const ItemGUIDataCL& slot = SlotOf(cell);
    if (slot.HasData() && !slot.ItemLock && slot.Type == GUIITEM_ITEM)
        GameItemData::Instance().UseItemByItemGUIID(slot.ItemGUID);
}

void Package::PackItem_OnRButtonUp(int cell)
{
    enum : uint8_t { kRefinesAtOnce = 14, kIdentifiesAtOnce = 15 }; // ItemDB::SubType of materials
    RDWndItemCtrl* const control = GetItemCtrl(cell);
    const ItemGUIDataCL& slot = SlotOf(cell);
    if (!control || slot.ItemLock || !slot.HasData())
        return;
    if (MoveToCurrent(slot))
        return;
    const ItemDB* const row = ItemDBMgr::Instance().Get(uint16_t(slot.ItemID));
    if (row && row->Type == item_type_material && (row->SubType == kRefinesAtOnce || row->SubType == kIdentifiesAtOnce))
        MouseManager::Instance().m_MouseEnhanceItemGUID = slot.ItemGUID;
    else
        control->DoRBtnUP();
}

// ---- The extension

ExtPakageDlg::ExtPakageDlg(const std::string& ID, RDWndBase* parent) : RDWndBase(ID, parent)
{
    OpenWindowScript(*this, "ExtPackageDlg");
    CalSize();
    OnChildClick("Close", [this] { CloseM(); });
    UpdateDataTOGUI();
}

void ExtPakageDlg::UpdateDataTOGUI()
{
    auto& tools = Slots().m_PackToolData.Data;
    for (size_t i = 1; i < tools.size(); ++i) { // the first page needs none
        tools[i].Invalidate = true;
        auto* const cell = Part<RDWndItemCtrl>("Item" + std::to_string(i));
        if (!cell)
            continue;
        cell->SetItemInfo(&tools[i]);
        cell->m_RButtonUse = false;
        cell->SetWndParam(uint32_t(tools[i].ItemPos));
    }
}
