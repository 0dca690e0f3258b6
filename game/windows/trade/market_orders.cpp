#include "game/windows/trade/market_orders.h"

#include "common/text.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/framework/modules.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_combo_box.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_list_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/text_tools.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/stores/game_item_data.h"
#include "game/windows/trade/bulk_buy.h"
#include "game/windows/trade/dealer_wnd.h"

#include <algorithm>
#include <span>

using namespace protocol;

namespace {

const bool s_knowsMarketBuy = GUIFormManager::Know<MarketBuy>() && GUIFormManager::Know<MarketSell>() &&
                              GUIFormManager::Know<DelegateBuy>() && GUIFormManager::Know<DelegateSell>();

constexpr const char* kPriceTooHigh = "单价太高了，市场最多收 4294967295。";

template <class Message>
void SendOrder(const Message& message)
{
    Modules::Net()->Send(message);
    DealerWnd::UpdateOpenPage();
}

// Of two boxes the pressed one is ticked.
void SetUpCurrency(const RDWndBase& dialog)
{
    const auto box = [&](const char* name) { return dialog.Part<RDWndCheck>(name); };
    RDWndCheck *const gold = box("RADIO_GOLD"), *const ingots = box("RADIO_YB");
    if (!gold || !ingots)
        return;
    for (RDWndCheck* const one : {gold, ingots}) {
        one->SetAutoChange(false);
        one->SetCheckM(one == gold);
        one->SetOnPress([=](EventDataD&) {
            gold->SetCheckM(one == gold);
            ingots->SetCheckM(one == ingots);
        });
    }
}

u8 ChosenCurrency(const RDWndBase& dialog)
{
    const auto* const ingots = dialog.Part<RDWndCheck>("RADIO_YB");
    return ingots && ingots->GetCheckM();
}

} // namespace

void CloseMarketDialogs()
{
    for (const char* const dialog : {"DelegateBuy", "DelegateSell", "MarketSell", "MarketBuy"})
        GUIFormManager::Instance().CloseByName(dialog);
}

// ---- Buying what somebody sells

MarketBuy::MarketBuy(const std::string& ID) : TradeDialog(ID)
{
    constexpr int kLongest = 3;
    OnChildUp("OK", [this] { Buy(); });
    for (const char* const shown : {"VALUE", "TOTAL_VALUE", "NAME"})
        EnableChild(shown, false);
    SetUpNumber("COUNT", kLongest, "1");
    if (RDWndBase* const count = Part("COUNT"))
        count->SetEventM(str_change, [this](EventDataD&) { OnCountChange(); });
    if (auto* const cell = Part<RDWndItemCtrl>("ITEM")) {
        cell->m_RButtonUse = false;
        cell->SetItemInfo(&m_MItes);
    }
}

uint64_t MarketBuy::Portions() const
{
    return m_item.item_unit ? m_item.item.amount / m_item.item_unit : 0;
}

void MarketBuy::UpdateUI(const DELEGATE_SELL_ITEM_64& order)
{
    m_item = order;
    SetChildText("NAME", order.item.name);
    SetChildText("VALUE",
                 common::FillText(LanguageText(453), {order.item_unit, order.item_value, Currency(order.value_type)}));
    m_MItes.ClearData();
    Fill(m_MItes, order.item);
    SetChildText("COUNT", std::to_string(Portions()));
    OnCountChange();
}

void MarketBuy::OnCountChange()
{
    const uint64_t count = NumberOf("COUNT"), most = Portions();
    if (count > most)
        return SetChildText("COUNT", std::to_string(most)); // comes back here
    SetChildText("TOTAL_VALUE", std::to_string(count * m_item.item_value));
}

void MarketBuy::Buy()
{
    constexpr int kNoCount = 130;
    const uint64_t count = NumberOf("COUNT");
    if (count == 0 || count > Portions())
        return MessageBox::Tell(LanguageText(kNoCount));
    if (!GameMallBulkBuy::MayPay())
        return;
    SendOrder(MarketBuyCmd{m_item.id, u32(count)});
    CloseM();
}

// ---- Things from the bag

ItemDialog::ItemDialog(const std::string& ID) : TradeDialog(ID)
{
    auto* const cell = Part<RDWndItemCtrl>("ITEM");
    if (!cell)
        return;
    m_MItes.Invalidate = true;
    cell->m_RButtonUse = cell->m_LDBButtonUse = false;
    cell->SetItemInfo(&m_MItes);
    cell->SetDragItemIn(true);
    RegDragHookWnd(this); // else what is dropped here goes back first
    cell->SetOnLButtonUp([this](EventDataD&) {
        ItemGUIDataCL& carried = MouseManager::Instance().GetMouseGUIItemData();
        if (!carried.HasData())
            return;
        ItemGUIData item;
        item.Copy(carried);
        MouseManager::Instance().RestoreDrag(); // it stays in the bag
        Take(item);
    });
    cell->SetOnRButtonUp([this](EventDataD&) { Empty(); });
}

void ItemDialog::PutIn(const ItemGUIData& item)
{
    m_MItes.Copy(item);
    m_MItes.ItemLock = false;
    GameItemData::Instance().InvalidateGUIData();
}

void ItemDialog::Empty()
{
    m_MItes.ClearData();
    GameItemData::Instance().InvalidateGUIData();
}

// ---- Selling what somebody wants

MarketSell::MarketSell(const std::string& ID) : ItemDialog(ID)
{
    for (const char* const shown : {"VALUE", "TOTAL_VALUE", "NAME"})
        EnableChild(shown, false);
    OnChildUp("OK", [this] { Sell(); });
}

void MarketSell::UpdateUI(const DELEGATE_BUY_ITEM& order)
{
    m_item = order;
    m_MItes.ClearData();
    SetChildText("NAME", order.item_name);
    SetChildText("VALUE",
                 common::FillText(LanguageText(453), {order.item_unit, order.item_value, Currency(order.value_type)}));
    SetChildText("TOTAL_VALUE", "0");
}

bool MarketSell::Take(const ItemGUIData& item)
{
    constexpr int kNotWanted = 128;
    const ItemDB* const row = ItemDBMgr::Instance().Get(u16(item.ItemID));
    if (item.Type != GUIITEM_ITEM || !row || (row->Name != m_item.item_name && row->KeyName != m_item.item_name)) {
        MessageBox::Tell(m_item.buyer + LanguageText(kNotWanted));
        return false;
    }
    PutIn(item);
    const uint64_t count = std::min(item.ItemCount, m_item.item_num); // he buys no more than he wants
    const uint64_t portions = m_item.item_unit ? count / m_item.item_unit : 0;
    SetChildText("TOTAL_VALUE", std::to_string(portions * m_item.item_value));
    return true;
}

void MarketSell::Sell()
{
    constexpr int kNothing = 129;
    if (!m_MItes.HasData())
        return MessageBox::Tell(LanguageText(kNothing));
    const ITEM_INFO_64* const item = GameItemData::Instance().GetItemInfoByIDNoTemp(m_MItes.ItemGUID);
    if (item && item->amount != m_MItes.ItemCount) { // it has grown while it lay here: he sees the new sum first
        ItemGUIData now;
        now.Copy(m_MItes);
        now.ItemCount = item->amount;
        Take(now);
        return;
    }
    SendOrder(MarketSellCmd{m_item.id, m_MItes.ItemGUID});
    CloseM();
}

// ---- Selling to whoever comes

DelegateSell::DelegateSell(const std::string& ID) : ItemDialog(ID), ItemTaker(ITEMWINDOW_DELEGATESELL)
{
    SetUpCurrency(*this);
    SetUpNumber("EDT_UNIT", 3, "1");
    SetUpNumber("EDT_PRICE", GetInputMoneyMaxCharNum(), "0");
    SetChildText("Desc", LuaManager::Instance().GetLuaGlobal("DelegateSellDesc", LanguageText(36)));
    OnChildUp("OK", [this] { Publish(); });
}

void DelegateSell::AddHeldItems(std::vector<uint64_t>& guids) const
{
    if (m_MItes.HasData())
        guids.push_back(m_MItes.ItemGUID);
}

bool DelegateSell::OnActiveM(bool active)
{
    if (active)
        GUIFormManager::Instance().ActiveItemWindow(Kind());
    return ItemDialog::OnActiveM(active);
}

void DelegateSell::OnDestroy()
{
    Leave();
    ItemDialog::OnDestroy();
}

bool DelegateSell::Take(const ItemGUIData& item)
{
    constexpr int kNotOfBag = 37;
    if (item.Type != GUIITEM_ITEM || !kBagSlots.Has(item.ItemPos)) {
        MessageBox::Tell(LanguageText(kNotOfBag));
        return false;
    }
    PutIn(item);
    if (RDWndBase* const price = Part("EDT_PRICE"); price && NumberOf("EDT_PRICE") == 0)
        price->SetActiveM(true); // the bag has taken the keys, and the price comes next
    return true;
}

void DelegateSell::Publish()
{
    const auto amount = [this] { // it may grow while it lies here
        const ITEM_INFO_64* const item = GameItemData::Instance().GetItemInfoByIDNoTemp(m_MItes.ItemGUID);
        return uint64_t(item ? item->amount : 0);
    };
    const uint64_t price = NumberOf("EDT_PRICE"), count = amount();
    const u8 currency = ChosenCurrency(*this);
    if (!m_MItes.HasData())
        return MessageBox::Tell(LanguageText(35));
    if (count == 0)
        return MessageBox::Tell(LanguageText(33));
    if (price == 0)
        return MessageBox::Tell(LanguageText(32));
    if (price > UINT32_MAX)
        return MessageBox::Tell(kPriceTooHigh);
    const std::string& word = LanguageText(currency ? 438 : 437);
    Ask(common::FillText(LanguageText(481),
                         {1, price, word, count * price, word,
                          LuaManager::Instance().GetLuaGlobal("DelegateChargeInfo", LanguageText(482))}),
        [this, guid = m_MItes.ItemGUID, price, currency, count, amount] {
            if (m_MItes.ItemGUID != guid || amount() != count)
                return TellChanged();
            SendOrder(DelegateSellCmd{guid, u32(price), 1, currency});
            CloseM();
        });
}

// ---- Buying from whoever comes

namespace {

// What may be wished for, the newest first.
std::vector<GoodsNames::Good> Purchasable()
{
    std::vector<GoodsNames::Good> goods;
    for (const auto& [id, row] : ItemDBMgr::Instance().Data())
        if (row->CanPurchase)
            goods.push_back({row->Name, id});
    std::ranges::reverse(goods);
    return goods;
}

} // namespace

DelegateBuy::DelegateBuy(const std::string& ID) : TradeDialog(ID), m_names(Purchasable())
{
    MakeItemField();
    SetUpCurrency(*this);
    SetUpNumber("EDT_UNIT", 8, "1");
    SetUpNumber("EDT_COUNT", 3, "1");
    SetUpNumber("EDT_PRICE", GetInputMoneyMaxCharNum(), "0");
    for (const char* const number : {"EDT_COUNT", "EDT_PRICE"})
        if (RDWndBase* const edit = Part(number))
            edit->SetEventM(str_change, [this](EventDataD&) { UpdateTotal(); });
    EnableChild("EDT_TOTAL_PRICE", false);
    UpdateTotal();
    OnChildUp("OK", [this] { Publish(); });
}

// A field to type into, with all goods behind its button and those that match below it.
void DelegateBuy::MakeItemField()
{
    constexpr int64_t kBack = 1901900039;
    const auto* const given = Part<RDWndComboBox>("COMBO_ITEM");
    if (!given)
        return;
    const RDPoint place = given->GetPosM();
    auto* const combo =
        new RDWndComboBox("COMBO_ITEM", this, given->GetImageID(), place.x, place.y, given->GetComboxWidth(),
                          given->GetComboxHeight(), given->GetListLength(), flg_comboBox_isCanChangeText);
    m_pcbItem = combo;
    for (const GoodsNames::Good& good : m_names.Goods())
        combo->AddString(std::string(good.name), good.id);
    combo->SetListFillImage(kBack, false);
    combo->SetCurSelect(0);

    RDWndEdit& edit = *combo->GetEditM();
    auto* const list = new RDWndListBox("ItemList", this, place.x, place.y + combo->GetComboxHeight(),
                                        combo->GetComboxWidth(), combo->GetListLength());
    m_pAutoCompleteList = list;
    list->SetBackColor(RDColor(20, 26, 36, 255));
    list->SetSlidable(true);
    list->SetVisibleM(false);
    SetLocalZOrder(*list, 2);
    list->SetOnSelectChange([this](EventDataD&) {
        RDWndComboBox* const field = m_pcbItem.Get();
        RDWndListBox* const shown = m_pAutoCompleteList.Get();
        const uint32_t id = shown->GetTextID(shown->GetCurSel().y);
        const auto good = std::ranges::find(m_names.Goods(), id, &GoodsNames::Good::id);
        if (good == m_names.Goods().end())
            return;
        field->SetCurSelect(int(good - m_names.Goods().begin()));
        m_ItemNameInput = field->GetTextM();
        shown->SetVisibleM(false);
    });
    edit.SetEventM(str_change, [this](EventDataD&) {
        if (m_pcbItem.Get()->GetTextM() != m_ItemNameInput)
            ShowMatches();
    });
    edit.SetOnActive([this](EventDataD& data) {
        if (data.lParam)
            ShowMatches();
        else if (RDWndListBox* const shown = m_pAutoCompleteList.Get())
            shown->SetVisibleM(shown->GetIsMouseInClientRectM()); // the press may be on it
    });
}

void DelegateBuy::ShowMatches()
{
    RDWndListBox* const list = m_pAutoCompleteList.Get();
    m_ItemNameInput = m_pcbItem.Get()->GetTextM();
    m_listed = 0;
    list->Clear();
    list->SetVisibleM(true);
}

void DelegateBuy::UpDatedataM()
{
    constexpr size_t kAtOnce = 100;
    if (RDWndListBox* const list = m_pAutoCompleteList.Get(); list && list->GetVisibleM()) {
        const std::span<const uint32_t> found = m_names.Matching(m_ItemNameInput);
        for (const size_t end = std::min(m_listed + kAtOnce, found.size()); m_listed < end; ++m_listed) {
            const GoodsNames::Good& good = m_names.Goods()[found[m_listed]];
            list->ListAddString(std::string(good.name));
            list->SetTextID(int(m_listed), good.id);
        }
    }
    TradeDialog::UpDatedataM();
}

// The chosen one if it has the typed name, else the first of that name.
std::optional<uint16_t> DelegateBuy::ChosenItem() const
{
    const RDWndComboBox* const field = m_pcbItem.Get();
    if (!field)
        return std::nullopt;
    const auto& goods = m_names.Goods();
    const std::string& name = field->GetTextM();
    const size_t chosen = size_t(field->GetCurSelect());
    if (chosen < goods.size() && goods[chosen].name == name)
        return goods[chosen].id;
    const auto first = std::ranges::find(goods, std::string_view(name), &GoodsNames::Good::name);
    return first == goods.end() ? std::nullopt : std::optional(first->id);
}

void DelegateBuy::UpdateTotal()
{
    SetChildText("EDT_TOTAL_PRICE",
                 std::to_string(NumberOf("EDT_COUNT") * std::min<uint64_t>(NumberOf("EDT_PRICE"), 1e12)));
}

void DelegateBuy::Publish()
{
    const std::optional<uint16_t> item = ChosenItem();
    const uint64_t count = NumberOf("EDT_COUNT"), price = NumberOf("EDT_PRICE");
    const u8 currency = ChosenCurrency(*this);
    if (!item)
        return MessageBox::Tell(LanguageText(39));
    if (count == 0)
        return MessageBox::Tell(LanguageText(38));
    if (price > UINT32_MAX)
        return MessageBox::Tell(kPriceTooHigh);
    const std::string& word = LanguageText(currency ? 438 : 437);
    Ask(common::FillText(LanguageText(483), {1, price, word, count * price, word}),
        [this, item, count, price, currency] {
            if (!GameMallBulkBuy::MayPay())
                return;
            SendOrder(DelegateBuyCmd{*item, u32(count), u32(price), 1, currency});
            CloseM();
        });
}
