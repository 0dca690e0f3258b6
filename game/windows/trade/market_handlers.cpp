// What the servers say of the consignment market, the mall and VIP: to the windows that are open, and to the scripts.
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_manager.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/handlers.h"
#include "game/protocol/market_messages.h"
#include "game/protocol/shop_messages.h"
#include "game/stores/game_item_data.h"
#include "game/stores/item_util.h"
#include "game/windows/trade/dealer_wnd.h"
#include "game/windows/trade/game_mall.h"
#include "game/windows/trade/vip.h"

using namespace protocol;

namespace {

// Only when that window is open.
template <class Window, class Ntf, class Show>
void OnOpen(Show show)
{
    Handlers::On<Ntf>([show](Ntf& ntf) {
        if (Window* const window = GUIFormManager::Instance().GetClass<Window>())
            show(*window, ntf);
    });
}

// ---- Lists for scripts. Ids are decimal text.

template <class Ack>
LuaTable HeaderOf(const Ack& ack)
{
    return LuaTable::Of(int(ack.type), int(ack.subtype), ack.total, ack.start, ack.count);
}

template <class Orders, class Entry>
LuaTable ListOf(Orders& orders, Entry entry)
{
    LuaTable list = LuaTable::New();
    int place = 0;
    for (auto& order : orders)
        list.Set(++place, entry(order));
    return list;
}

LuaTable Wish(const DELEGATE_BUY_ITEM2& order)
{
    return LuaTable::Of(std::to_string(order.id), order.buyer, order.time, order.item_name, int(order.item_template_id),
                        order.item_num, order.item_value, order.item_unit, int(order.value_type));
}

// Its tip shows all of it.
std::string Keep(ITEM_INFO_64& item)
{
    ItemUtil::CheckEquipPropName(item);
    GameItemData::Instance().AddTempItem(item);
    return std::to_string(item.guid);
}

void OnRecv_DelegateSellListAck(DelegateSellListAck64& ack)
{
    LuaTable table = HeaderOf(ack);
    table.Set(6, ListOf(ack.items, [](DELEGATE_SELL_ITEM_64& order) {
                  return LuaTable::Of(std::to_string(order.id), order.seller, order.time, order.item_value,
                                      order.item_unit, int(order.value_type), Keep(order.item));
              }));
    LuaManager::Instance().Call(LuaScriptCallbackTag::DELEGATE_SELLLIST, table);
    if (DealerWnd* const window = GUIFormManager::Instance().GetClass<DealerWnd>())
        window->UpdateUI(ack);
}

void OnRecv_DelegateBuyListAck2(DelegateBuyListAck2& ack)
{
    LuaTable table = HeaderOf(ack);
    table.Set(6, ListOf(ack.items, Wish));
    LuaManager::Instance().Call(LuaScriptCallbackTag::DELEGATE_BUYLIST, table);
}

void OnRecv_DelegateMineAck(DelegateMineAck64& ack)
{
    LuaTable table = LuaTable::New();
    table.Set(1, ListOf(ack.buy_items, Wish));
    table.Set(2, ListOf(ack.sell_items, [](DELEGATE_SELL_ITEM_64& order) {
                  return LuaTable::Of(std::to_string(order.id), order.seller, order.item_value, order.item_unit,
                                      order.time, Keep(order.item), int(order.value_type));
              }));
    LuaManager::Instance().Call(LuaScriptCallbackTag::DELEGATE_MINE, table);
}

void OnRecv_TradeMallListAck(TradeMallListAck& ack)
{
    const int count = int(ack.item_list.size());
    GameItemData::Instance().m_MallItemDataList = std::move(ack.item_list);
    if (GameMall* const window = GUIFormManager::Instance().GetClass<GameMall>())
        window->UpdataItemData();
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_UPDATAMALLITEM, count);
}

// A purchase changed what there is; a refusal says why.
template <class Ack>
void OnVipBought(VipWnd&, const Ack& ack)
{
    constexpr int kBought = 518;
    if (ack.errcode)
        return MessageBox::Tell(std::string(CErrInfo::GetErrDesc(int32_t(ack.errcode))));
    VipWnd::AskForActions();
    MessageBox::Tell(MultiLanguageManager::Instance().GetText(kBought));
}

} // namespace

void HandleMarketMessages()
{
    Handlers::On<DelegateSellListAck64>(OnRecv_DelegateSellListAck);
    Handlers::On<DelegateBuyListAck2>(OnRecv_DelegateBuyListAck2);
    Handlers::On<DelegateMineAck64>(OnRecv_DelegateMineAck);
    OnOpen<DealerWnd, DelegateBuyListAck>([](DealerWnd& window, const auto& ack) { window.UpdateUI(ack); });
    OnOpen<DealerWnd, DelegateMineAck>([](DealerWnd& window, const auto& ack) { window.UpdateUI(ack); });

    Handlers::On<TradeMallListAck>(OnRecv_TradeMallListAck);
    OnOpen<GameMall, TradeMallChartsAck>(
        [](GameMall& window, const auto& ack) { window.SetSortMallItemInfo(ack.item_list); });
    OnOpen<GameMall, TradeMallItemDetailAck>([](GameMall& window, const auto& ack) { window.SetItemDetail(ack.item); });

    OnOpen<VipWnd, VipItemListAck>([](VipWnd& window, const auto& ack) { window.ShowActions(ack); });
    OnOpen<VipWnd, VipLevelListAck>([](VipWnd& window, const auto& ack) { window.ShowLevels(ack); });
    OnOpen<VipWnd, VipItemBuyAck>(OnVipBought<VipItemBuyAck>);
    OnOpen<VipWnd, VipLevelBuyAck>(OnVipBought<VipLevelBuyAck>);
    OnOpen<VipWnd, VipItemApplyAck>([](VipWnd&, const auto& ack) {
        if (ack.errcode)
            MessageBox::Tell(std::string(CErrInfo::GetErrDesc(int32_t(ack.errcode))));
    });
    OnOpen<VipWnd, VipExpireNtf>([](VipWnd&, const auto&) { VipWnd::AskForActions(); });
}
