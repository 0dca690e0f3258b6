// CL: the mall, stalls, markets and the treasure house. What moves goods or money is a request; the answers come as
// events.
#include "common/text.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/prohibited_words.h"
#include "game/framework/modules.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/login/id_card_verify.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/guid_argument.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/player/player_self.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/market_messages.h"
#include "game/protocol/trade_messages.h"
#include "game/protocol/treasure_house_messages.h"
#include "game/roles/role_manager.h"
#include "game/session/game_status.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/stalls.h"
#include "game/windows/trade/game_mall.h"
#include "game/windows/trade/game_stall.h"
#include "game/windows/trade/stalls.h"

#include <algorithm>

using namespace protocol;

namespace {

constexpr size_t kMostInStall = 25;

GUIDataManager& Data()
{
    return GUIDataManager::Instance();
}

template <class T>
bool Return(const T& value)
{
    return LuaManager::Instance().SetLuaRet(value);
}

template <class Rows, class Row>
bool ReturnRows(const Rows& rows, Row row)
{
    LuaTable table = LuaTable::New();
    int place = 0;
    for (const auto& one : rows)
        table.Set(++place, row(one));
    return Return(table);
}

template <class Message>
bool Send(const Message& message)
{
    Modules::Net()->Send(message);
    return true;
}

void TellStart(bool hasBegun)
{
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_STARTSTALL, hasBegun);
}

// ---- The mall

const std::vector<MALL_ITEM_INFO>& MallGoods()
{
    return GameItemData::Instance().m_MallItemDataList;
}

const MALL_ITEM_INFO* MallGood(int index)
{
    return index >= 0 && size_t(index) < MallGoods().size() ? &MallGoods()[size_t(index)] : nullptr;
}

GameMall* Mall()
{
    return GUIFormManager::Instance().GetClass<GameMall>();
}

// One at a time: what another one was about isn't bought any more.
GameMallBulkBuy* BulkBuy(const ItemDB* row)
{
    constexpr const char* kName = "GameMallBulkBuy";
    const RDCanvas* const desktop = UIManager::The().GetDeskTopM();
    if (!desktop)
        return nullptr;
    if (RDWndBase* const open = desktop->FindChildM(kName))
        open->CloseM();
    auto* const dialog = new GameMallBulkBuy(kName);
    ItemGUILook look;
    look.Invalidate = true;
    look.ItemGUID = row ? 1 : 0;
    look.ItemID = row ? row->Id : 0;
    look.ImageID = row ? row->Icon : 0;
    dialog->SetItemInfo(look);
    return dialog;
}

bool ShowBulkBuyWnd(TextOrNil keyName, int type, uint32_t price, std::string_view function)
{
    GameMallBulkBuy* const dialog = BulkBuy(ItemDBMgr::Instance().GetByKeyName(std::string_view(keyName)));
    if (!dialog)
        return true;
    dialog->SetUnitPrice(price, PRICE_TYPE(type));
    if (RDWndBase* const button = dialog->FindChildM("Purchase"))
        button->RegistScriptEvent(mouse_lbClick, function);
    return true;
}

const UiMembers s_ui = {Member("Lua_ShowBulkBuyWnd", ShowBulkBuyWnd)};

void ShowMallBulkBuyWnd(int item, int type, uint32_t price, uint32_t most, TextOrNil function)
{
    GameMallBulkBuy* const dialog = BulkBuy(ItemDBMgr::Instance().Get(u16(item)));
    if (!dialog)
        return;
    dialog->SetUnitPrice(price, GameMall::ConvertValueTypeToPriceType(type));
    dialog->SetMaxCount(most);
    if (RDWndBase* const button = dialog->FindChildM("Purchase"); button && !function.empty())
        button->RegistScriptEvent(mouse_lbUp, function);
}

const ClMembers s_mall = {
    Member("GetMallItemInfo",
           [] {
               return !MallGoods().empty() && ReturnRows(MallGoods(), [](const MALL_ITEM_INFO& good) {
                   return LuaTable::Of(int(good.item_id), int(good.is_hot), int(good.num), int(good.value_type),
                                       good.price, good.discount);
               });
           }),
    Member("GetMallItemData",
           [] {
               return !MallGoods().empty() && ReturnRows(MallGoods(), [](const MALL_ITEM_INFO& good) {
                   return LuaTable::Of(good.item_index, int(good.item_id), int(good.is_hot), int(good.num),
                                       int(good.value_type), good.price, good.discount);
               });
           }),
    Member("BuyMallItemByIndex",
           [](int index, int count, bool asks) {
               if (const MALL_ITEM_INFO* const good = MallGood(index); good && Mall() && count > 0)
                   Mall()->BuyItem(*good, uint32_t(count), asks);
           }),
    Member("BuySortMallItemByIndex",
           [](int index, bool useBulkWnd, bool asks) {
               if (Mall())
                   Mall()->BuySortItem(index, useBulkWnd, asks);
           }),
    Member("BuyMallItemUseBulkWnd",
           [](int index) {
               if (const MALL_ITEM_INFO* const good = MallGood(index); good && Mall())
                   Mall()->ShowBulkBuyWnd(*good);
           }),
    Member("MallItemDetailReq",
           [](int index) {
               if (const MALL_ITEM_INFO* const good = MallGood(index))
                   Send(TradeMallItemDetailReq{good->item_index});
           }),
    Member("ResetSortMallSelect",
           [] {
               if (Mall())
                   Mall()->ResetSortMallSelect();
           }),
    Member("ShowBulkBuyWnd", [](TextOrNil keyName, int type, uint32_t price,
                                std::string_view function) { ShowBulkBuyWnd(keyName, type, price, function); }),
    Member("ShowMallBulkBuyWnd", ShowMallBulkBuyWnd),
    Member("WareHouseSetGold",
           [](int type, TextOrNil gold) {
               if (!gold.empty())
                   type ? Send(GoldTake{ScriptGold::Read(gold)}) : Send(GoldDeposit{ScriptGold::Read(gold)});
               return false;
           }),
    Member("GetAdvWareHouseItemGUIDataList",
           [] {
               LuaTable handles = LuaTable::New();
               int count = 0;
               for (const ItemGUIDataCL& slot : Data().m_AdvWareHouseData.Data)
                   if (slot.Invalidate)
                       handles.Set(++count, slot.Handle);
               return Return(handles) && count > 0;
           }),
};

// ---- The player's stall

// The older way goes through its window, the newer one through the lists below.
void ShowStallGUI()
{
    PlayerSelf* const self = PlayerSelf::Get();
    if (!self)
        return;
    if (!self->IsInStall())
        return Send(TradeStallReady()), void();
    GUIFormManager::Instance().ShowByName("Package");
    Stalls::ShowOwn();
}

void AskToGetReady()
{
    PlayerSelf* const self = PlayerSelf::Get();
    if (self && self->m_ReadyToStall)
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_STALLREADYNTF, std::to_string(self->DBID));
    else if (self)
        Send(TradeStallReady());
}

bool StartStallNew(std::string_view name)
{
    const bool hasBegun = OwnStall::StartAs(std::string(name), Data().m_StallSellData);
    TellStart(hasBegun);
    return hasBegun;
}

// Of the bag, and free to be given away.
const ItemGUIDataCL* FreeSlot(uint64_t guid)
{
    const std::optional<int> site = GameItemData::Instance().GetPackagePosByGuid(guid);
    const ItemGUIDataCL* const slot = site ? Data().m_PackageData.At(*site) : nullptr;
    return slot && !slot->ItemLock && slot->HasData() && ItemDBMgr::Instance().Get(u16(slot->ItemID)) ? slot : nullptr;
}

bool AddSale(ScriptGuid guid, uint64_t price, uint32_t type)
{
    if (price == 0 || !FreeSlot(guid) || Data().m_StallSellData.size() >= kMostInStall)
        return false;
    Data().AddStallSellData({guid, price, int32_t(type), 0});
    return true;
}

void AddWish(const StallBuyData& wish)
{
    Data().AddStallBuyData(wish);
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_STALLUPLOAD, 1);
}

bool AddWishFor(uint32_t item, uint32_t count, uint32_t type, int64_t price)
{
    constexpr int kFewCells = 4, kReally = 525;
    if (count == 0 || price <= 0 || !PlayerSelf::Get() || !ItemDBMgr::Instance().Get(u16(item)) ||
        Data().m_StallBuyData.size() >= kMostInStall)
        return false;
    const StallBuyData wish{item, count, type, price, 0};
    if (GameItemData::Instance().GetPackSiteCount() > kFewCells) {
        AddWish(wish);
        return true;
    }
    MessageBox::Ask(LanguageText(kReally), [wish] { AddWish(wish); });
    return false;
}

const bool s_fillsAddStallBuyData =
    MessageBoxDataMgr::AddStallBuyData.Fill([](const MessageBoxDataMgr::StallBuy& wish) {
        Data().AddStallBuyData({wish.itemID, wish.count, wish.type, wish.price, 0});
    });

LuaTable RowOf(const StallBuyData& wish)
{
    return LuaTable::Of(wish.ID, wish.Count, wish.Type, wish.Price, wish.CurNum);
}

const ClMembers s_ownStall = {
    Member("GetStallState", [] { return int(OwnStall::IsSelling()); }),
    Member("GetPlayerSelfDefaultStallName",
           [] {
               const PlayerSelf* const self = PlayerSelf::Get();
               return self ? self->name() + LanguageText(370) : std::string();
           }),
    Member("ShowStallGUI", ShowStallGUI),
    Member("StartStall",
           [] {
               if (GameStall* const window = GUIFormManager::Instance().GetClass<GameStall>())
                   TellStart(window->StartStall());
           }),
    Member("CloseStall",
           [] {
               if (GameStall* const window = GUIFormManager::Instance().GetClass<GameStall>())
                   window->EndStall();
           }),
    Member("StallReadyReq", AskToGetReady),
    Member("StartStallNew", [](TextOrNil name) { return StartStallNew(name); }),
    Member("CloseStallNew", OwnStall::Close),
    Member("AddStallSellData", AddSale),
    Member("RemoveStallSellData", [](ScriptGuid guid) { Data().RemoveStallSellData(guid); }),
    Member("GetStallSellData",
           [] {
               return ReturnRows(Data().m_StallSellData, [](const StallSellData& sale) {
                   return LuaTable::Of(std::to_string(sale.ItemGUID), sale.ItemPrice, sale.PriceType);
               });
           }),
    Member("AddStallBuyData", AddWishFor),
    Member("RemoveStallBuyData", [](uint32_t item) { Data().RemoveStallBuyData(item); }),
    Member("GetStallBuyData", [] { return ReturnRows(Data().m_StallBuyData, RowOf); }),
};

// ---- Other players' stalls

bool IsInStall(ScriptGuid guid)
{
    const Role* const role = Managers::Role()->FindRole(guid);
    return role && role->IsPlayer() && static_cast<const Player*>(role)->GetInStallState();
}

bool SellToVisited(ScriptGuid guid, int count)
{
    const ItemGUIDataCL* const slot = count > 0 ? FreeSlot(guid) : nullptr;
    return slot && slot->ItemCount >= uint32_t(count) &&
           Send(TradeStallSell{Data().m_StallVisitData.PlayerGUID, guid, u16(count)});
}

bool BuyFromVisited(ScriptGuid guid, int count)
{
    const StallVisitData& stall = Data().m_StallVisitData;
    return count > 0 &&
           std::ranges::any_of(
               stall.SellData,
               [&](const StallVisitData::Sale& sale) { return sale.ItemGUID == guid && sale.Item.amount >= count; }) &&
           Send(TradeStallBuy{stall.PlayerGUID, guid, u16(count)});
}

const ClMembers s_stalls = {
    Member("GetPlayerInStallState", IsInStall),
    Member("QueryPlayerStall",
           [](ScriptGuid guid) {
               if (PlayerSelf::Get() && IsInStall(guid))
                   Stalls::Query(guid, false);
           }),
    Member("GetVisitStallSellData",
           [] {
               return ReturnRows(Data().m_StallVisitData.SellData, [](const StallVisitData::Sale& sale) {
                   return LuaTable::Of(std::to_string(sale.Item.guid), int(sale.Item.id), int(sale.Item.amount),
                                       sale.ItemPrice, sale.PriceType);
               });
           }),
    Member("GetVisitStallBuyData", [] { return ReturnRows(Data().m_StallVisitData.BuyData, RowOf); }),
    Member("VisitStallSellItem", SellToVisited),
    Member("VisitStallBuyItem", BuyFromVisited),
};

// ---- The consignment market

template <class Request, LuaScriptCallbackTag Answer>
bool AskForOrders(uint32_t start, uint32_t count, int type, int subtype, TextOrNil name, int isReverse,
                  std::string_view tag, std::string_view function)
{
    LuaManager::Instance().RegisterScript(Answer, tag, function);
    return Send(Request{start, count, u16(type), u16(subtype), std::string(name), u8(isReverse)});
}

const ClMembers s_market = {
    Member("GetDelegateBuyList", AskForOrders<DelegateBuyListReq, LuaScriptCallbackTag::DELEGATE_BUYLIST>),
    Member("GetDelegateSellList", AskForOrders<DelegateSellListReq, LuaScriptCallbackTag::DELEGATE_SELLLIST>),
    Member("GetDelegateMineList",
           [](std::string_view tag, std::string_view function) {
               LuaManager::Instance().RegisterScript(LuaScriptCallbackTag::DELEGATE_MINE, tag, function);
               return Send(DelegateMineReq());
           }),
    Member("DelegateSellItem", [](ScriptGuid guid, uint32_t price, uint32_t /*number*/,
                                  int currency) { return Send(DelegateSellCmd{guid, price, 1, u8(currency)}); }),
    Member("DelegateBuyItem",
           [](int item, uint32_t count, uint32_t price, int /*unit*/, int currency) {
               return Send(DelegateBuyCmd{u16(item), count, price, 1, u8(currency)});
           }),
    Member("DelegateCancelItem", [](ScriptGuid order) { return Send(DelegateCancel{order}); }),
    Member("MarketBuyItem", [](ScriptGuid order, uint32_t count) { return Send(MarketBuyCmd{order, count}); }),
    Member("MarketSellItem", [](ScriptGuid order, ScriptGuid item) { return Send(MarketSellCmd{order, item}); }),
};

// ---- The treasure house

template <class Request>
void AskForSales(uint32_t skip, uint32_t count, uint32_t type, uint32_t subtype, TextOrNil name, uint32_t item,
                 bool isReverse)
{
    Send(Request{skip, count, u16(type), u16(subtype), std::string(name), item, isReverse, {}});
}

const ClMembers s_treasureHouse = {
    Member("CangbaogeSellItem", [](ScriptGuid item, uint32_t price) { Send(CangBaoGeSellItemReq{item, price}); }),
    Member("CangbaogeCancelSell", [](TextOrNil order) { Send(CangBaoGeCancelSellReq{std::string(order)}); }),
    Member("CangbaogeGetSellItemList",
           [](uint32_t start, uint32_t count, uint32_t type, uint32_t subtype, TextOrNil name, uint32_t item,
              bool isReverse) {
               Send(
                   CangBaogeSellItemListReq{start, count, u16(type), u16(subtype), std::string(name), item, isReverse});
           }),
    Member("CangbaogeGetMineTradeInfo",
           [](uint32_t start, uint32_t count, bool isReverse) { Send(CangBaoGeMineReq{start, count, isReverse}); }),
    Member("CangbaogeGetSellRecordInfo", AskForSales<CangBaogeSoldListReq>),
    Member("CangbaogeGetSellRecordInfo2", AskForSales<CangBaogeSoldListReq2>),
    Member("CangbaogeGetRoleSellInfo",
           [](uint32_t skip, uint32_t count, uint32_t job, TextOrNil name, uint32_t order, bool isReverse) {
               Send(CangBaogeSellRoleListReq{skip, count, u16(job), order, std::string(name), isReverse});
           }),
    Member("CangbaogeTicket", [](TextOrNil id) { Send(CBGTicketReq{"CL|" + std::string(id)}); }),
    Member("CangBaoGeCancelSellRole",
           [](ScriptGuid role, std::string_view tag, std::string_view function) {
               LuaManager::Instance().RegisterScript(LuaScriptCallbackTag::CANGBAOGE_CANCELSELLROLE, tag, function);
               const uint32_t account = common::WholeNumber<uint32_t>(IdCardVerify::Instance().m_AccountId).value_or(0);
               Send(CangBaoGeCancelSellRoleReq{account, role, {}});
           }),
    Member("CangbaogeStatus", [] { return GameStatus::Instance().m_CangbaogeStatus; }),
};

} // namespace
