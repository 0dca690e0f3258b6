#include "game/windows/role/hero_package.h"

#include "game/base/timer_manager.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/mouse_manager.h"
#include "game/protocol/item_messages.h"
#include "game/stores/bag.h"
#include "game/stores/chat_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/windows/items/item_split_dlg.h"

#include <algorithm>
#include <utility>

using namespace protocol;

namespace {

constexpr int kGivesBack = 2; // ItemOwner::m_PackageItemOpState

auto& Slots()
{
    return GUIDataManager::Instance().m_HeroPackageData.Data;
}

const bool s_knowsHeroPackage = GUIFormManager::Know<HeroPackage>();

} // namespace

HeroPackage::HeroPackage(const std::string& ID) : ItemWindow(ID, ITEMWINDOW_HEROPACKAGE, "HeroPackage")
{
    SetMoveWithLBM();
    SetIsESCClose(true);
    if (RDWndBase* const frame = FindChildM("GUI_2"))
        frame->SetCanRevMsg(false);
    OnChildClick("Close", [this] { CloseM(); });
    OnChildClick("DivideItem", [] {
        constexpr int kFull = 185;
        MouseManager::Instance().ClearMouseGUIItem();
        if (ItemOwner::Hero && GameItemData::Instance().GetCurHeroPackageSize() < ItemOwner::Hero->GetPakageSiteCount())
            MouseManager::Instance().SetMouseStatus(MOUSESTATUS_SPLIT);
        else
            ChatDataMgr::Instance().AddSystemInfo(LanguageText(kFull));
    });
    OnChildClick("SettlePackage", [] {
        if (ItemOwner::Hero)
            ItemOwner::Hero->SendPkg(ItemArrange());
    });
    SetChildText("PageEdit", "1 / 1");
    for (int cell = 0; cell < HeroPackData::SIZE; ++cell) {
        RDWndItemCtrl* const control = GetItemCtrl(cell);
        if (!control)
            continue;
        control->SetItemInfo(&Slots()[size_t(cell)]);
        control->SetWndParam(uint32_t(cell));
        control->m_RButtonUse = false;
        control->m_LDBButtonUse = true;
        control->SetMustInRect(m_canDrag);
        control->SetDragItemIn(m_canDrag);
        control->SetOnLButtonDown([this, cell](EventDataD&) { BeginDrag(cell); });
        control->SetOnLButtonUp([this, cell](EventDataD&) { EndDrag(cell); });
        control->SetOnRButtonUp([this, cell](EventDataD&) { Apply(cell); });
        control->SetOnLButtonDbClick([this, cell](EventDataD&) { UseItem(cell); });
    }
    UpdateDataTOGUI();
}

void HeroPackage::UpdateDataTOGUI()
{
    for (int cell = 0; cell < HeroPackData::SIZE; ++cell) {
        Slots()[size_t(cell)].Type = HEROGUIITEM_ITEM;
        if (RDWndItemCtrl* const control = GetItemCtrl(cell))
            control->UpdateRefineAnimate();
    }
    m_hasNewProperties = true;
}

void HeroPackage::OpenCells() const
{
    const int open = ItemOwner::Hero->GetPakageSiteCount();
    for (int cell = 0; cell < HeroPackData::SIZE; ++cell)
        Slots()[size_t(cell)].Invalidate = cell < open;
}

// What other windows hold can't be used here.
void HeroPackage::UpdateLocks()
{
    const std::vector<uint64_t> held = AllHeldItems();
    for (ItemGUIDataCL& slot : Slots())
        slot.ItemLock = slot.ItemGUID != 0 && (GUIDataManager::Instance().IsCustomLockItem(slot.ItemGUID) ||
                                               std::ranges::count(held, slot.ItemGUID) > 0);
}

void HeroPackage::UpDatedataM()
{
    if (!ItemOwner::Hero)
        return CloseM();
    if (std::exchange(m_hasNewProperties, false))
        OpenCells();
    UpdateLocks();
    ItemWindow::UpDatedataM();
}

// ---- To and fro

bool HeroPackage::MoveItemIn(const ItemGUIData& item)
{
    return item.Type == GUIITEM_ITEM && BagTools::GiveToHero(item.ItemGUID);
}

void HeroPackage::GiveBack(int cell)
{
    const ItemGUIDataCL& slot = Slots()[size_t(cell)];
    BagTools::UpdatePackageValid();
    const auto& bag = GUIDataManager::Instance().m_PackageData.Data;
    const auto free =
        std::ranges::find_if(bag, [](const ItemGUIDataCL& other) { return other.Invalidate && !other.HasData(); });
    if (slot.HasData() && !slot.ItemLock && free != bag.end())
        BagTools::MoveFromHero(slot.ItemGUID, free->ItemPos);
}

// ---- What fingers do with the cells

void HeroPackage::BeginDrag(int cell)
{
    RDWndItemCtrl* const control = GetItemCtrl(cell);
    const bool isTap = MouseManager::Instance().GetMouseStatus() == MOUSESTATUS_SPLIT ||
                       MouseManager::Instance().GetMouseStatus() == MOUSESTATUS_ENHANCE || !ItemOwner::Player ||
                       ItemOwner::Player->m_PackageItemOpState == kGivesBack;
    if (!control || !m_canDrag || !ItemOwner::Hero || isTap || !PickUp(*control, Slots()[size_t(cell)]))
        return;
    m_DragSlot = &Slots()[size_t(cell)];
    m_DragStartTime = TimerManager::Instance().g_curTime;
}

void HeroPackage::EndDrag(int cell)
{
    constexpr uint32_t kTap = 300; // milliseconds
    MouseManager& mouse = MouseManager::Instance();
    RDWndItemCtrl* const control = GetItemCtrl(cell);
    ItemGUIDataCL& target = Slots()[size_t(cell)];
    if (!control || !ItemOwner::Hero || !ItemOwner::Player)
        return;
    if (mouse.GetMouseStatus() == MOUSESTATUS_SPLIT) {
        control->m_RenderTip = false;
        return ItemSplitDlg::Open(target, true);
    }
    if (mouse.GetMouseStatus() == MOUSESTATUS_ENHANCE) {
        const uint64_t material = mouse.m_MouseEnhanceItemGUID;
        if (material && target.HasData() && target.ItemGUID != material)
            ItemOwner::Hero->SendPkg(ItemApplyOnTarget{.item_guid = material, .target = target.ItemGUID});
        return;
    }
    if (ItemOwner::Player->m_PackageItemOpState == kGivesBack)
        return GiveBack(cell);
    const ItemGUIDataCL* const carried = Dropped();
    if (!carried)
        return void(LinkIntoChat(*control));
    const bool isHome = std::exchange(m_DragSlot, nullptr) == &target;
    if (!isHome || TimerManager::Instance().g_curTime - m_DragStartTime >= kTap)
        control->m_RenderTip = false;
    const ITEM_INFO_64* const item = GameItemData::Instance().GetItemInfoByID(carried->ItemGUID);
    if (isHome || !item || !target.Invalidate || (target.HasData() && target.ItemLock))
        mouse.RestoreDrag();
    else
        Drop(*item, target);
}

void HeroPackage::Drop(const ITEM_INFO_64& item, ItemGUIDataCL& target)
{
    constexpr int kBothWillBeBound = 175;
    const bool isHeros = GameItemData::IsOf(item, ItemOwner::Hero);
    const auto move = [guid = item.guid, site = target.ItemPos, isHeros] {
        if (!ItemOwner::Hero || !ItemOwner::Player)
            return;
        if (!isHeros)
            return BagTools::MoveToHero(guid, site);
        ItemOwner::Hero->SendPkg(ItemMove{.item_guid = guid, .dest_site = u16(site)});
    };
    const ITEM_INFO_64* const there = GameItemData::Instance().GetItemInfoByID(target.ItemGUID);
    const ItemDB* const row = ItemDBMgr::Instance().Get(item.id);
    const bool stacks = there && there->id == item.id && row && row->Stack >= 2;
    if (stacks && there->is_bound != item.is_bound) {
        MouseManager::Instance().RestoreDrag();
        return MessageBox::Ask(MultiLanguageManager::Instance().GetText(kBothWillBeBound), move);
    }
    move();
    PutDown(target, stacks);
}

// Beside the cells nothing can lie.
bool HeroPackage::DoHookDrag(RDWndBase& window)
{
    if (!Dropped() || dynamic_cast<RDWndItemCtrl*>(&window))
        return false;
    m_DragSlot = nullptr;
    return window.GetIDM() == "ClickBack" ? MouseManager::Instance().GameSenceOnLBtnUp()
                                          : MouseManager::Instance().RestoreDrag();
}

void HeroPackage::Apply(int cell)
{
    enum : uint8_t { RefinesAtOnce = 14, IdentifiesAtOnce = 15 }; // ItemDB::SubType of materials
    RDWndItemCtrl* const control = GetItemCtrl(cell);
    const ItemGUIDataCL& slot = Slots()[size_t(cell)];
    MouseManager& mouse = MouseManager::Instance();
    if (!control || slot.ItemLock || !slot.HasData() || !ItemOwner::Player ||
        mouse.GetMouseStatus() == MOUSESTATUS_ENHANCE)
        return;
    if (ItemOwner::Player->m_PackageItemOpState == kGivesBack)
        return GiveBack(cell);
    if (CurrentTaker() != ITEMWINDOW_HEROPACKAGE)
        return;
    const ItemDB* const row = ItemDBMgr::Instance().Get(uint16_t(slot.ItemID));
    if (row && row->Type == item_type_material && (row->SubType == RefinesAtOnce || row->SubType == IdentifiesAtOnce))
        mouse.m_MouseEnhanceItemGUID = slot.ItemGUID;
    else
        control->DoRBtnUP();
}

void HeroPackage::UseItem(int cell)
{
    const RDWndItemCtrl* const control = GetItemCtrl(cell);
    if (!control || !control->GetEnableM() || !control->m_LDBButtonUse || !control->IsDBClickUseItem())
        return;
    MouseManager::Instance().RestoreDrag(); // the second tap picked it up
    m_DragSlot = nullptr;
    const ItemGUIDataCL& slot = Slots()[size_t(cell)];
    if (slot.HasData() && !slot.ItemLock)
        GameItemData::Instance().UseItemByItemGUIID(slot.ItemGUID);
}
