// The consignment market. What is offered, and what is promised for a wish, waits here. The proceeds come by letter, to
// whoever was away when he is back.
#include "sample/server/accounts.h"
#include "sample/server/feature.h"
#include "sample/server/letters.h"
#include "sample/server/players.h"
#include "sample/server/quests.h"
#include "sample/server/things.h"
#include "sample/server/world_time.h"

#include "game/data/item_tables.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/global_messages.h"
#include "game/protocol/market_messages.h"

#include <fmt/format.h>

#include <algorithm>
#include <vector>

#include "game/protocol/tables.h"

namespace protocol {
// clang-format off
RECORD(SampleOrder, (u64, id)(u64, owner)(str<48>, name)(u8, isSale)(u32, price)(u8, currency)(u32, time)(u16, kind)
      (u16, left)(ITEM_INFO_64, thing))
RECORD(SampleMarket, (u64, last)(u16, num)(SampleOrder, orders, num))
RECORD(SampleProceeds, (i64, gold)(i64, ingots)(u16, num)(ITEM_INFO_64, things, num)(str<256>, news))
// clang-format on
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;

std::vector<SampleOrder>& Orders(Client& client)
{
    return client.Server().Kept().Of<SampleMarket>("").orders;
}

SampleOrder* Find(Client& client, u64 id, bool isSale)
{
    auto& orders = Orders(client);
    const auto found = std::ranges::find(orders, id, &SampleOrder::id);
    return found == orders.end() || found->isSale != isSale ? nullptr : &*found;
}

role_attr_ext Currency(const SampleOrder& order)
{
    return order.currency == 1 ? role_ingot : role_gold;
}

const ItemDB* Row(u16 kind)
{
    return ItemDBMgr::Instance().Get(kind);
}

// ---- Proceeds

SampleProceeds& ProceedsOf(Client& client, u64 role)
{
    return client.Server().Kept().Of<SampleProceeds>(std::to_string(role));
}

// As many letters as it takes.
void PayOut(Client& client)
{
    SampleProceeds& proceeds = client.OfRole<SampleProceeds>();
    const auto some = [](i64& money) {
        const i64 part = std::min<i64>(money, INT32_MAX);
        money -= part;
        return i32(part);
    };
    while (proceeds.gold > 0 || proceeds.ingots > 0 || !proceeds.things.empty()) {
        Letter letter{"寄售行", std::exchange(proceeds.news, ""), some(proceeds.gold), some(proceeds.ingots)};
        while (!proceeds.things.empty() && letter.things.size() < Letter::kMostThings) {
            letter.things.push_back(std::move(proceeds.things.back()));
            proceeds.things.pop_back();
        }
        Letter::Send(client, std::move(letter));
    }
}

// To whom an order belongs, now or when he comes.
void Deliver(Client& client, u64 role, const std::string& news)
{
    constexpr size_t kLongest = 250; // bytes in a letter
    std::string& all = ProceedsOf(client, role).news;
    if (all.size() + news.size() < kLongest)
        all += news + "\n";
    for (GameServer* const server : client.Server().OfWorld())
        if (Client* const owner = Players::Find(*server, role)) {
            Players::Tell(*owner, news + "请到信箱收取。");
            PayOut(*owner);
        }
}

// ---- Lists

// The first category is all of them.
bool IsOf(u16 kind, u16 type)
{
    constexpr u16 kAll = 1, kTypes[] = {0, 2, 5, 7, 3, 7, 7, 7, 1}; // by ItemDB::Type
    const ItemDB* const row = Row(kind);
    return type <= kAll || (row && row->Type < std::size(kTypes) && kTypes[row->Type] == type);
}

template <class Request, class Fill>
void List(Client& client, const Request& request, bool isSale, Fill fill)
{
    std::vector<const SampleOrder*> found;
    for (const SampleOrder& order : Orders(client))
        if (const ItemDB* const row = Row(order.kind); order.isSale == isSale && row &&
                                                       IsOf(order.kind, request.type) &&
                                                       row->Name.find(request.item_name) != std::string::npos)
            found.push_back(&order);
    if (!request.item_name.empty())
        std::ranges::stable_sort(found, {}, &SampleOrder::price);
    if (request.is_reverse)
        std::ranges::reverse(found);
    const size_t start = std::min<size_t>(request.start, found.size()),
                 count = std::min<size_t>(request.count, found.size() - start);
    fill(u32(found.size()), u32(start), std::span(found).subspan(start, count));
}

template <class Ack, class Request>
Ack Begin(const Request& request, u32 total, u32 start)
{
    Ack ack;
    ack.type = request.type;
    ack.subtype = request.subtype;
    ack.total = total;
    ack.start = start;
    return ack;
}

DELEGATE_SELL_ITEM_64 Sale(const SampleOrder& order)
{
    DELEGATE_SELL_ITEM_64 sale;
    sale.id = order.id;
    sale.seller = order.name;
    sale.item_value = order.price;
    sale.item_unit = 1;
    sale.time = UnixTime() - order.time;
    sale.item = order.thing;
    sale.value_type = order.currency;
    return sale;
}

template <class Wish>
Wish WishOf(const SampleOrder& order)
{
    Wish wish;
    wish.id = order.id;
    wish.buyer = order.name;
    wish.time = UnixTime() - order.time;
    wish.item_name = Row(order.kind)->Name;
    wish.item_num = order.left;
    wish.item_value = order.price;
    wish.item_unit = 1;
    wish.value_type = order.currency;
    if constexpr (requires { wish.item_template_id; })
        wish.item_template_id = order.kind;
    return wish;
}

void OnSales(Client& client, const DelegateSellListReq& request)
{
    List(client, request, true, [&](u32 total, u32 start, auto orders) {
        auto ack = Begin<DelegateSellListAck64>(request, total, start);
        for (const SampleOrder* const order : orders)
            ack.items.push_back(Sale(*order));
        client.Send(ack);
    });
}

void OnWishes(Client& client, const DelegateBuyListReq& request)
{
    List(client, request, false, [&](u32 total, u32 start, auto orders) {
        auto ack = Begin<DelegateBuyListAck>(request, total, start);
        auto forScripts = Begin<DelegateBuyListAck2>(request, total, start);
        for (const SampleOrder* const order : orders) {
            ack.items.push_back(WishOf<DELEGATE_BUY_ITEM>(*order));
            forScripts.items.push_back(WishOf<DELEGATE_BUY_ITEM2>(*order));
        }
        client.Send(ack);
        client.Send(forScripts);
    });
}

void OnMine(Client& client, const DelegateMineReq&)
{
    DelegateMineAck ack;
    DelegateMineAck64 forScripts;
    for (const SampleOrder& order : Orders(client)) {
        if (order.owner != client.session->role)
            continue;
        ack.trade.push_back(
            {order.id, order.time, Row(order.kind)->Name, order.left, order.price, 1, order.currency, order.isSale});
        if (order.isSale)
            forScripts.sell_items.push_back(Sale(order));
        else
            forScripts.buy_items.push_back(WishOf<DELEGATE_BUY_ITEM2>(order));
    }
    client.Send(ack);
    client.Send(forScripts);
}

// ---- Orders

void Publish(Client& client, SampleOrder order)
{
    order.id = ++client.Server().Kept().Of<SampleMarket>("").last;
    order.owner = client.session->role;
    for (const ROLE_BRIEF_INFO& role : client.OfAccount<SampleAccount>().roles)
        if (role.guid == order.owner)
            order.name = role.name;
    order.time = UnixTime();
    Orders(client).push_back(std::move(order));
    Quests::Learned(client, Quests::Market);
}

void OnSell(Client& client, const DelegateSellCmd& request)
{
    const ITEM_INFO_64* const thing = Belongings::Tradable(client, request.item_guid);
    if (!thing || request.item_value == 0)
        return client.Refuse(ERR_TRADE_STALL_ITEM_TRADABLE);
    SampleOrder order;
    order.isSale = 1;
    order.price = request.item_value;
    order.currency = request.value_type;
    order.kind = thing->id;
    order.left = thing->amount;
    order.thing = *Belongings::TakeOut(client, request.item_guid, thing->amount);
    Publish(client, std::move(order));
}

void OnWish(Client& client, const DelegateBuyCmd& request)
{
    SampleOrder order;
    order.price = request.item_value;
    order.currency = request.value_type;
    order.kind = request.item_id;
    order.left = u16(std::min<u32>(request.item_count, UINT16_MAX));
    const i64 promised = i64(order.price) * order.left;
    if (!Row(order.kind) || promised == 0 || !Belongings::CanPay(client, Currency(order), promised))
        return client.Refuse(ERR_TRADE_P2P_NOT_ENOUGH_GOLD);
    Belongings::GiveMoney(client, Currency(order), -promised);
    Publish(client, std::move(order));
}

void Drop(Client& client, const SampleOrder& order)
{
    std::erase_if(Orders(client), [id = order.id](const SampleOrder& one) { return one.id == id; });
}

void OnCancel(Client& client, const DelegateCancel& request)
{
    auto& orders = Orders(client);
    const auto found = std::ranges::find(orders, request.trade_id, &SampleOrder::id);
    if (found == orders.end() || found->owner != client.session->role)
        return client.Refuse(ERR_TRADE_STALL_ITEM_DATA);
    if (!found->isSale)
        Belongings::GiveMoney(client, Currency(*found), i64(found->price) * found->left);
    else if (!Belongings::PutIn(client, found->thing))
        return client.Refuse(ERR_ITEM_SPACE_FULL);
    Drop(client, *found);
}

void OnBuy(Client& client, const MarketBuyCmd& request)
{
    SampleOrder* const order = Find(client, request.trade_id, true);
    if (!order || request.count == 0 || request.count > order->left || order->owner == client.session->role)
        return client.Refuse(ERR_TRADE_STALL_ITEM_NOT_ENOUGH);
    const i64 sum = i64(order->price) * request.count;
    if (!Belongings::CanPay(client, Currency(*order), sum))
        return client.Refuse(ERR_TRADE_P2P_NOT_ENOUGH_GOLD);
    ITEM_INFO_64 bought = order->thing;
    bought.amount = u16(request.count);
    if (request.count < order->left)
        bought.guid = 0; // the rest keeps its number
    if (!Belongings::PutIn(client, std::move(bought)))
        return client.Refuse(ERR_ITEM_SPACE_FULL);
    Belongings::GiveMoney(client, Currency(*order), -sum);
    const std::string what = Belongings::NameOf(order->kind, int(request.count)),
                      price = Belongings::SumOf(Currency(*order), sum);
    Players::Tell(client, fmt::format("买下{}，付了{}。", what, price));
    Quests::Learned(client, Quests::Market);
    SampleProceeds& proceeds = ProceedsOf(client, order->owner);
    (order->currency == 1 ? proceeds.ingots : proceeds.gold) += sum;
    Deliver(client, order->owner, fmt::format("寄售的{}卖掉了，得{}。", what, price));
    order->left = order->thing.amount = u16(order->left - request.count);
    if (order->left == 0)
        Drop(client, *order);
}

// As many of the stack as are wished for.
void OnServe(Client& client, const MarketSellCmd& request)
{
    SampleOrder* const order = Find(client, request.trade_id, false);
    const ITEM_INFO_64* const thing = Belongings::Tradable(client, request.item_guid);
    if (!order || !thing || thing->id != order->kind || order->owner == client.session->role)
        return client.Refuse(ERR_TRADE_STALL_ITEM_NOT_BUY);
    const int amount = std::min<int>(thing->amount, order->left);
    ProceedsOf(client, order->owner).things.push_back(*Belongings::TakeOut(client, request.item_guid, amount));
    const i64 sum = i64(order->price) * amount;
    Belongings::GiveMoney(client, Currency(*order), sum);
    const std::string what = Belongings::NameOf(order->kind, amount);
    Players::Tell(client, fmt::format("卖出{}，得{}。", what, Belongings::SumOf(Currency(*order), sum)));
    Deliver(client, order->owner, fmt::format("求购的{}到了。", what));
    order->left = u16(order->left - amount);
    if (order->left == 0)
        Drop(client, *order);
}

const Enter s_market{{
    .inWorld = {On(OnSales), On(OnWishes), On(OnMine), On(OnSell), On(OnWish), On(OnCancel), On(OnBuy), On(OnServe)},
    .enters = PayOut,
}};

} // namespace
} // namespace sample
