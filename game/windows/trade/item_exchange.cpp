#include "game/windows/trade/item_exchange.h"

#include "common/text.h"
#include "game/base/timer_manager.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/framework/modules.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/text_tools.h"
#include "game/gui/ui_manager.h"
#include "game/index/resource_index.h"
#include "game/net/net_module.h"
#include "game/player/tools.h"
#include "game/roles/role_manager.h"
#include "game/stores/bag.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/prompts.h"
#include "game/windows/trade/player_trade.h"

#include <algorithm>

using namespace protocol;

namespace {

constexpr int kIsLocked = 100149, kNotEnoughGold = 1503, kPartnerGone = 100159;
constexpr int64_t kNoPicture = 1990000000;

ItemTradeData& Slots()
{
    return GUIDataManager::Instance().m_ItemTradeData;
}

template <class Message>
void Send(const Message& message)
{
    Modules::Net()->Send(message);
}

void SendGold(const std::string& text)
{
    const std::optional<int64_t> gold = common::WholeNumber<int64_t>(text);
    if (!gold || *gold < 0)
        return;
    if (Tools::GetPlayerSelfMoney() < *gold)
        return Prompts::Show(kNotEnoughGold);
    Send(TradeP2PGold{*gold});
}

const bool s_knowsItemExchange = GUIFormManager::Know<ItemExchange>();

} // namespace

ItemExchange::ItemExchange(const std::string& ID) : ItemWindow(ID, ITEMWINDOW_TRADE, "ItemExchange")
{
    Slots().ClearData();
    for (const char* const wayOut : {"Close", "ExchangeCancel", "ItemExchangeBG"})
        OnChildClick(wayOut, [] { Send(TradeP2PClose()); }); // the window closes when the server says so
    OnChildClick("InputMoneyWnd\\InputMoneyOK", [this] { OfferGold(); });
    OnChildClick("ExchangeOk", [this] {
        if (m_TradeLock)
            Send(TradeP2PConfirme());
        else
            Prompts::Show(kIsLocked);
    });
    OnChildClick("SelfLock", [this] {
        if (m_glance.IsOver())
            Send(TradeP2PLock{!m_TradeLock});
    });
    if (auto* const lamp = Part<RDWndButton>("TargetLock")) {
        lamp->SetTexture(status_normal, lamp->GetImageID() + 1);
        lamp->SetTexture(status_down, lamp->GetImageID() + 1);
        lamp->SetEnableM(false);
        lamp->SetCanRevMsg(false);
    }
    for (int i = 0; i < ItemTradeData::SIZE; ++i)
        for (const auto& [name, slots] : {std::pair("SelfItem", &Slots().SelfData), {"TargetItem", &Slots().TarData}}) {
            ItemGUIDataCL& slot = (*slots)[size_t(i)];
            slot.Invalidate = true;
            auto* const cell = Part<RDWndItemCtrl>(name + std::to_string(i + 1));
            if (!cell)
                continue;
            cell->SetWndParam(uint32_t(i));
            cell->m_RButtonUse = false;
            cell->SetItemInfo(&slot);
            if (slots == &Slots().SelfData)
                cell->SetOnPress([this, i](EventDataD&) { TakeOut(i); });
        }
    if (auto* const gold = Part<RDWndEdit>("InputMoneyWnd\\WndInputMoney")) {
        gold->SetBNumber(true);
        gold->SetMaxCharNum(GetInputMoneyMaxCharNum());
    }
    if (RDWndBase* const view = GetChildM("PackageItemBg\\PakageView")) {
        view->SetEventM(rdwndview_page_change,
                        [view](EventDataD& data) { ShowPageMarks(*view, int(data.lParam) - 1); });
        ShowPageMarks(*view, 0);
    }
    SetChildText("SelfGold", "0");
    SetChildText("TargetGold", "0");
    CanConfirm(false);
}

void ItemExchange::OnDestroy()
{
    while (!m_TradeTempItems.empty())
        ForgetItem(m_TradeTempItems.back());
    Slots().ClearData();
    GameItemData::Instance().InvalidateGUIData();
    if (const RDWndBase* const desktop = RDGetWndDeskTop())
        if (RDWndBase* const money = desktop->FindChildM("ItemExchangeMoney"))
            money->CloseM();
    ItemWindow::OnDestroy();
}

// ---- The bag

void ItemExchange::ShowBag()
{
    const RDWndBase* const view = GetChildM("PackageItemBg\\PakageView");
    if (!view)
        return;
    BagTools::UpdatePackageValid();
    const BagPages pages = BagPages::Of(ItemOwner::Player);
    auto& bag = GUIDataManager::Instance().m_PackageData.Data;
    for (int i = 0; auto* const cell = view->Part<RDWndItemCtrl>("Item" + std::to_string(i)); ++i) {
        const int index = pages.ToData(i);
        ItemGUIDataCL& slot = index < 0 ? m_InvalidataData : bag[size_t(index)];
        cell->m_RButtonUse = false;
        cell->SetItemInfo(&slot);
        cell->UpdateRefineAnimate();
        cell->SetOnPress([this, &slot](EventDataD&) { LayIn(slot.ItemGUID); });
    }
}

void ItemExchange::UpDatedataM()
{
    if (std::exchange(m_hasNewBag, false))
        ShowBag();
    for (auto* const side : {&Slots().SelfData, &Slots().TarData})
        for (ItemGUIDataCL& slot : *side)
            BagTools::UpdateItemGUIDataIcon(slot);
    const WndRef self = this;
    if (m_TarPlayerGuid != 0 && !TradeP2PDataMgr::MayTradeWith(m_TarPlayerGuid, kPartnerGone))
        TradeP2PDataMgr::Instance().InterruptTradeP2P();
    if (self)
        ItemWindow::UpDatedataM();
}

// ---- What the player does

bool ItemExchange::LayIn(uint64_t guid) const
{
    if (guid == 0)
        return false;
    if (m_TradeLock)
        Prompts::Show(kIsLocked);
    else
        Send(TradeP2PArrange{0, guid});
    return true;
}

bool ItemExchange::MoveItemIn(const ItemGUIData& item)
{
    return item.Type == GUIITEM_ITEM && LayIn(item.ItemGUID);
}

void ItemExchange::TakeOut(int slot) const
{
    const uint64_t guid = Slots().SelfData[size_t(slot)].ItemGUID;
    if (guid == 0)
        return;
    if (m_TradeLock)
        return Prompts::Show(kIsLocked);
    Send(TradeP2PArrange{1, guid});
}

void ItemExchange::OfferGold() const
{
    if (const RDWndBase* const typed = GetChildM("InputMoneyWnd\\WndInputMoney"))
        SendGold(typed->GetTextM());
}

// ---- What the server says

void ItemExchange::SetTarPlayerInfo(uint64_t player, const std::string& name)
{
    m_TarPlayerGuid = player;
    SetChildText("EditTargetName", name);
}

void ItemExchange::SetPlayerGold(uint64_t player, int64_t gold) const
{
    SetChildText(player == Managers::Role()->GetPlayerSelfID() ? "SelfGold" : "TargetGold", std::to_string(gold));
}

void ItemExchange::Lock(uint64_t player, bool locked)
{
    if (player == Managers::Role()->GetPlayerSelfID()) {
        m_TradeLock = locked;
        m_glance.BeginAtFinger(); // the button does the opposite now
        SetChildText("SelfLock", MultiLanguageManager::Instance().GetText(locked ? 155 : 154));
    } else if (RDWndBase* const lamp = GetChildM("TargetLock")) {
        lamp->SetEnableM(locked);
    }
}

void ItemExchange::Confirm(uint64_t player) const
{
    if (player == Managers::Role()->GetPlayerSelfID())
        CanConfirm(false);
}

void ItemExchange::CanConfirm(bool enabled) const
{
    EnableChild("ExchangeOk", enabled);
}

void ItemExchange::Arrange(const TradeP2PArrangeNtf64& change)
{
    GameItemData& store = GameItemData::Instance();
    const bool isSelf = change.player_guid == Managers::Role()->GetPlayerSelfID();
    if (!isSelf && change.player_guid != m_TarPlayerGuid)
        return;
    auto& side = isSelf ? Slots().SelfData : Slots().TarData;
    if (change.remove) {
        ForgetItem(change.item_guid);
        if (const auto slot = std::ranges::find(side, change.item_guid, &ItemGUIDataCL::ItemGUID); slot != side.end())
            slot->ClearData();
        return store.InvalidateGUIData();
    }

    ITEM_INFO_64 item; // a copy: the player's own stays as it is
    if (!change.item_info.empty()) {
        item = change.item_info.front();
        item.site = 1;
    } else if (const ITEM_INFO_64* const own = store.GetItemInfoByID(change.item_guid)) {
        item = *own;
        if (const std::optional<uint32_t> since = store.GetItemTime(own->guid)) {
            const uint32_t gone = (TimerManager::Instance().g_curTime - *since) / 1000;
            item.life -= std::min(item.life, gone);
        }
    } else {
        return;
    }
    const auto slot = std::ranges::find_if(side, [](const ItemGUIDataCL& one) { return !one.HasData(); });
    const ItemDB* const row = ItemDBMgr::Instance().Get(item.id);
    if (!row || slot == side.end())
        return;
    ItemGUILook look;
    look.Invalidate = true;
    look.ImageID = GUIAtlasDataPool::Instance().Get(uint32_t(row->Icon)) ? int64_t(row->Icon) : kNoPicture;
    look.ItemCount = item.amount;
    look.ItemGUID = item.guid;
    look.ItemID = item.id;
    look.ItemPos = item.site;
    slot->Copy(look);
    m_TradeTempItems.push_back(item.guid);
    store.AddTempItem(std::move(item));
    if (isSelf && MouseManager::Instance().GetMouseGUIItemData().ItemGUID == change.item_guid)
        MouseManager::Instance().PutMouseGUIItem(&*slot);
    store.InvalidateGUIData();
}

void ItemExchange::ForgetItem(uint64_t guid)
{
    if (std::erase(m_TradeTempItems, guid) > 0)
        GameItemData::Instance().DelTempItem(guid);
}

// ---- Gold in a dialog of its own

ItemExchangeMoney::ItemExchangeMoney(const std::string& ID) : TradeDialog(ID)
{
    PutInMiddle();
    SetChildText("BackEdit", LanguageText(152));
    SetUpNumber("Edit", GetInputMoneyMaxCharNum(), "");
    OnChildUp("Ok", [this] {
        if (ChildText("Edit").empty())
            return Part("Edit")->SetActiveM(true);
        SendGold(ChildText("Edit"));
        CloseM();
    });
    UIManager::The().PushPopUpDialogM(*this);
}
