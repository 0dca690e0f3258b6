#include "sample/server/shops.h"

#include "game/data/item_tables.h"
#include "game/protocol/dialog_messages.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/global_messages.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/shop_messages.h"
#include "sample/server/feature.h"
#include "sample/server/players.h"
#include "sample/server/things.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <vector>

namespace sample {
namespace {

using namespace protocol;

constexpr u16 kUnlimited = 999;

// By the number behind "OpenShop#".
const std::vector<u16>& GoodsOf(int shop)
{
    static const std::array<std::vector<u16>, 3> goods = {{{201, 202, 203, 204, 305},
                                                           {201, 202, 204, 105, 106},
                                                           {101, 102, 103, 104, 107, 111, 112, 1113, 114, 1204, 108}}};
    static const std::vector<u16> none;
    return shop >= 1 && shop <= int(goods.size()) ? goods[size_t(shop - 1)] : none;
}

void OnBuy(Client& client, const TradeNpcBuy& request)
{
    const std::vector<u16>& goods = GoodsOf(request.shop_id);
    const ItemDB* const row =
        request.item_index < goods.size() ? ItemDBMgr::Instance().Get(goods[request.item_index]) : nullptr;
    if (!row || request.item_amount == 0)
        return;
    const i64 price = i64(row->BuyPrice) * request.item_amount;
    if (!Belongings::CanPay(client, price))
        return client.Refuse(ERR_DEPOSIT_NOT_ENOUGH_GOLD);
    int left = request.item_amount;
    while (left > 0 && Belongings::Give(client, row->Id, std::min<int>(left, std::max<int>(row->Stack, 1))))
        left -= std::min<int>(left, std::max<int>(row->Stack, 1));
    if (left > 0)
        client.Refuse(ERR_ITEM_SPACE_FULL);
    const int bought = request.item_amount - left;
    Belongings::GiveGold(client, -i64(row->BuyPrice) * bought);
    if (bought > 0)
        Players::Tell(client, fmt::format("买下{}，付了{}。", Belongings::NameOf(row->Id, bought),
                                          Belongings::SumOf(role_gold, i64(row->BuyPrice) * bought)));
}

void OnValue(Client& client, const TradeNpcValueReq& request)
{
    client.Send(TradeNpcValueAck{request.item_guid, Belongings::Value(client, request.item_guid)});
}

void OnSell(Client& client, const TradeNpcSell& request)
{
    const int value = Belongings::Value(client, request.item_guid);
    if (value <= 0 || !Belongings::Destroy(client, request.item_guid))
        return client.Refuse(ERR_NPC_NO_ACCEPT, request.item_guid);
    Belongings::GiveGold(client, value);
    Players::Tell(client, fmt::format("卖得{}金币。", value));
}

void OnRepairCost(Client& client, const ItemRepairQuery& request)
{
    client.Send(ItemRepairQueryNtf{Belongings::RepairCost(client, request.item_guid)});
}

void OnRepair(Client& client, const ItemRepair& request)
{
    const int cost = Belongings::RepairCost(client, request.item_guid);
    if (!Belongings::CanPay(client, cost))
        return client.Refuse(ERR_DEPOSIT_NOT_ENOUGH_GOLD);
    const std::string name = Belongings::Repair(client, request.item_guid);
    if (name.empty())
        return;
    Belongings::GiveGold(client, -cost);
    Players::Tell(client, cost > 0 ? fmt::format("{}修好了，付了{}金币。", name, cost)
                                   : fmt::format("{}还好好的，不用修。", name));
}

// Nobody has single pieces to sell.
void OnPieces(Client& client, const TaobaoNpcShopReq& request)
{
    TaobaoNpcShopAck64 none;
    none.shop_id = request.shop_id;
    client.Send(none);
}

const Enter s_shops{{.inWorld = {On(OnBuy), On(OnValue), On(OnSell), On(OnRepairCost), On(OnRepair), On(OnPieces)}}};

} // namespace

bool Shops::Open(Client& client, std::string_view function)
{
    constexpr std::pair<std::string_view, const char*> kForms[] = {{"SellItem#1", "卖出物品表单"},
                                                                   {"ShowRepire#1", "修理表单"}};
    const auto form = std::ranges::find(kForms, function, &std::pair<std::string_view, const char*>::first);
    if (form != std::end(kForms)) {
        ShowFormNtf ntf;
        ntf.form_name = form->second;
        client.Send(ntf);
        return true;
    }
    if (!function.starts_with("OpenShop#"))
        return false;
    TradeNpcShopNtf shop;
    shop.shop_id = u16(function.back() - '0');
    for (const u16 id : GoodsOf(shop.shop_id))
        if (const ItemDB* const row = ItemDBMgr::Instance().Get(id))
            shop.item_list.push_back({u8(shop.item_list.size()), id, kUnlimited, row->BuyPrice});
    client.Send(shop);
    return true;
}

} // namespace sample
