#include "game/windows/trade/fix_sell_item.h"

#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/shop_messages.h"
#include "game/stores/bag.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/npc_shops.h"
#include "game/stores/prompts.h"
#include "game/windows/trade/trade_dialog.h"

#include <fmt/format.h>

using namespace protocol;

namespace {

constexpr uint64_t kFirstOwn = 1000000; // smaller numbers aren't the player's things

FixSellItemGUI* Open()
{
    return GUIFormManager::Instance().GetClass<FixSellItemGUI>();
}

const bool s_fillsShowValue = GUIFormManager::Know<FixSellItemGUI>() && NpcShops::ShowValue.Fill([](int32_t gold) {
    if (FixSellItemGUI* const window = Open())
        window->SetItemData(gold);
}) && NpcShops::OpenFixSell.Fill([](FIXSELL_TYPE type) {
    GUIFormManager::Instance().ShowClass<FixSellItemGUI>();
    if (FixSellItemGUI* const window = Open())
        window->SetType(type);
});

} // namespace

FixSellItemGUI::FixSellItemGUI(const std::string& ID) : ItemWindow(ID, ITEMWINDOW_FIXSELL, "FixSellItemGUI")
{
    CalSize();
    OnChildClick("OK", [this] { Ok(); });
    OnChildClick("Close", [this] { CloseM(); });
    EnableChild("Edit", false);
    if (auto* const cell = Part<RDWndItemCtrl>("Item")) {
        cell->m_RButtonUse = cell->m_LDBButtonUse = false;
        cell->SetItemInfo(&m_MItes);
    }
    RestData();
}

void FixSellItemGUI::UpDatedataM()
{
    GUIFormManager::Instance().CloseByName("NpcTalk");
    ItemWindow::UpDatedataM();
}

void FixSellItemGUI::SetType(FIXSELL_TYPE type)
{
    m_Type = type;
    RestData();
}

void FixSellItemGUI::RestData()
{
    m_MItes.ClearData();
    SetChildText("Edit", "");
    SetChildText("OK", LanguageText(520 + m_Type));
    UpdateDataTOGUI();
}

void FixSellItemGUI::AddHeldItems(std::vector<uint64_t>& guids) const
{
    if (m_MItes.HasData())
        guids.push_back(m_MItes.ItemGUID);
}

// ---- What may be given

void FixSellItemGUI::UpdateDataTOGUI()
{
    const RDWndBase* const list = FindChildM("ItemList");
    const int rows = list ? int(list->GetUserData(0)) : 0;
    for (int row = 0; row < rows; ++row)
        for (const char* const part : {"ItemBack", "Item", "ItemName", "ItemCount", "Equip"})
            list->ShowChild(part + std::to_string(row), false);
    int row = 0;
    const GUIDataManager& slots = GUIDataManager::Instance();
    if (!IsSale())
        for (const ItemGUIDataCL& worn : slots.m_RoleEquiment.Data)
            row += row < rows && AddRow(row, worn, true);
    for (const ItemGUIDataCL& item : slots.m_PackageData.Data)
        row += row < rows && AddRow(row, item, false);
}

bool FixSellItemGUI::AddRow(int row, const ItemGUIData& item, bool isWorn)
{
    const ITEM_INFO_64* const record =
        item.HasData() ? GameItemData::Instance().GetItemInfoByIDNoTemp(item.ItemGUID) : nullptr;
    const ItemDB* const kind = record ? ItemDBMgr::Instance().Get(record->id) : nullptr;
    if (!kind || (IsSale() ? record->is_bound != 0 : !kind->Repairable))
        return false;
    const RDWndBase& list = *FindChildM("ItemList");
    const auto part = [&](const char* name) {
        RDWndBase* const control = list.FindChildM(name + std::to_string(row));
        if (control)
            control->SetVisibleM(true);
        return control;
    };
    if (RDWndBase* const back = part("ItemBack"))
        back->SetOnPress([this, guid = item.ItemGUID](EventDataD&) {
            const auto find = [&](const auto& run) -> const ItemGUIData* {
                for (const ItemGUIDataCL& slot : run.Data)
                    if (slot.ItemGUID == guid)
                        return &slot;
                return nullptr;
            };
            const GUIDataManager& slots = GUIDataManager::Instance();
            const ItemGUIData* const worn = find(slots.m_RoleEquiment);
            if (const ItemGUIData* const slot = worn ? worn : find(slots.m_PackageData))
                MoveItemIn(*slot);
        });
    if (auto* const cell = dynamic_cast<RDWndItemCtrl*>(part("Item")))
        cell->SetItemInfoData(item);
    if (RDWndBase* const name = part("ItemName"))
        name->SetTextM(kind->Name);
    if (RDWndBase* const count = IsSale() ? part("ItemCount") : nullptr)
        count->SetTextM(LanguageText(478) + std::to_string(record->amount));
    if (isWorn)
        part("Equip");
    return true;
}

// ---- The chosen one

// A stack that has grown or shrunk has another price.
void FixSellItemGUI::OnSlotsFilled()
{
    UpdateDataTOGUI();
    const ITEM_INFO_64* const record = GameItemData::Instance().GetItemInfoByIDNoTemp(m_MItes.ItemGUID);
    if (!record || m_MItes.ItemCount == record->amount)
        return;
    m_glance.Begin();
    m_MItes.ItemCount = record->amount;
    MoveItemIn(m_MItes);
}

bool FixSellItemGUI::MoveItemIn(const ItemGUIData& item)
{
    if (!item.HasData() || item.Type != GUIITEM_ITEM || !ItemOwner::Player) {
        RestData();
        return true;
    }
    const ITEM_INFO_64* const record = GameItemData::Instance().GetItemInfoByID(item.ItemGUID);
    const ItemDB* const kind = ItemDBMgr::Instance().Get(uint16_t(item.ItemID));
    if (IsSale() && record && record->is_bound) {
        constexpr int kIsBound = 1607;
        Prompts::Show(kIsBound);
        return false;
    }
    if (!IsSale() && kind && !kind->Repairable) {
        MessageBox::Tell(LanguageText(205));
        return false;
    }
    const int site = m_MItes.ItemPos;
    m_MItes.Copy(item);
    m_MItes.ItemPos = site;
    m_MItes.Invalidate = true;
    SetChildText("name", kind ? kind->Name : "");
    if (auto* const info = Part<RDWndRichEdit>("info")) {
        info->Clear();
        info->AppendString(kind ? kind->Desc : "");
    }
    if (!IsSale())
        ItemOwner::Player->SendPkg(ItemRepairQuery{.item_guid = item.ItemGUID, .type = m_Type});
    else if (record)
        ItemOwner::Player->SendPkg(TradeNpcValueReq{item.ItemGUID});
    return true;
}

void FixSellItemGUI::SetItemData(int32_t gold)
{
    SetChildText("Edit", LanguageText(IsSale() ? 480 : 479) + (gold < 0 ? "????????" : std::to_string(gold)));
}

void FixSellItemGUI::Ok()
{
    if (!m_glance.IsOver())
        return;
    const std::string warning = IsSale() ? BagTools::GetSellInfo(m_MItes.ItemGUID) : "";
    if (warning.empty())
        return Give();
    // The answer counts for this thing only, and for so many.
    MessageBox::Ask(warning,
                    [guid = m_MItes.ItemGUID, count = m_MItes.ItemCount] {
                        FixSellItemGUI* const window = Open();
                        if (!window)
                            return;
                        const bool isSame = window->m_MItes.ItemGUID == guid && window->m_MItes.ItemCount == count;
                        isSame ? window->Give() : TradeDialog::TellChanged();
                    },
                    {});
}

void FixSellItemGUI::Give()
{
    const uint64_t guid = m_MItes.ItemGUID;
    if (guid > kFirstOwn && ItemOwner::Player) {
        if (IsSale())
            ItemOwner::Player->SendPkg(TradeNpcSell{guid});
        else
            ItemOwner::Player->SendPkg(ItemRepair{.item_guid = guid, .type = m_Type});
        SetChildText("name", "");
        if (auto* const info = Part<RDWndRichEdit>("info"))
            info->Clear();
    }
    GameItemData::Instance().InvalidateGUIData();
    RestData();
}
