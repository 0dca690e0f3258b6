// Stalls: who has one, what it offers and wishes for. A purchase pays and hands over in one go.
#include "sample/server/accounts.h"
#include "sample/server/feature.h"
#include "sample/server/players.h"
#include "sample/server/quests.h"
#include "sample/server/things.h"
#include "sample/server/town.h"

#include "game/protocol/error_codes.h"
#include "game/protocol/global_messages.h"
#include "game/protocol/trade_messages.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>
#include <vector>

namespace sample {
namespace {

using namespace protocol;

struct Stall {
    struct Good {
        u64 thing;
        i64 price;
        u8 type;
        std::vector<u8> mark; // as it was offered
    };
    struct Wish {
        u16 kind, left;
        i64 price;
        u8 type;
    };
    std::string map; // it stands on
    std::vector<Good> goods;
    std::vector<Wish> wishes;
    u32 list = 0; // see NewList
    u64 left = 0; // by this role, who doesn't know yet that it closed
};

// What all see of it is part of its keeper's look, and so is whether there is one.
bool IsOpen(Client& keeper)
{
    return keeper.Get<Visitor>().look.stall == stall_state_ok;
}

// Goods and wishes with their prices: each has a number of its own.
u32 NewList()
{
    static u32 s_last = 0;
    return ++s_last;
}

// The list that a visitor has read; his purchase names no price.
struct Visit {
    u64 owner = 0;
    u32 list = 0;
    int64_t isReadAt = 0; // a list that he didn't ask for takes him a moment
};

role_attr_ext Currency(u8 type)
{
    return type == 1 ? role_ingot : role_gold;
}

// What its owner has changed, or no longer has, leaves the stall.
void PutAwayChanged(Client& owner)
{
    std::erase_if(owner.Get<Stall>().goods, [&](const Stall::Good& good) {
        const ITEM_INFO_64* const thing = Belongings::Tradable(owner, good.thing);
        return !thing || Belongings::Mark(*thing) != good.mark;
    });
}

void GetReady(Client& client)
{
    Visitor& keeper = client.Get<Visitor>();
    keeper.look.stall = stall_state_ready;
    client.Get<Stall>().map = keeper.map;
    client.Server().SendAll(TradeStallReadyNtf{client.session->role});
}

void OnReady(Client& client, const TradeStallReady&)
{
    GetReady(client);
}

void OnArrange(Client& client, const TradeStallArrange&)
{
    if (IsOpen(client))
        GetReady(client);
}

void OnOpen(Client& client, const TradeStall& request)
{
    PlayerAppearNtf64& look = client.Get<Visitor>().look;
    if (look.stall != stall_state_ready)
        return client.Refuse(ERR_TRADE_STALL_NOT_READY);
    std::vector<Stall::Good> goods;
    for (size_t i = 0; i < request.item_guids.size(); ++i) {
        const ITEM_INFO_64* const thing = Belongings::Tradable(client, request.item_guids[i]);
        if (!thing)
            return client.Refuse(ERR_TRADE_STALL_ITEM);
        if (request.item_prices[i] <= 0)
            return client.Refuse(ERR_TRADE_STALL_PRICE_LESS_ZERO);
        goods.push_back(
            {request.item_guids[i], request.item_prices[i], request.price_types[i], Belongings::Mark(*thing)});
    }
    look.stall = stall_state_ok;
    if (!goods.empty())
        Quests::Learned(client, Quests::Stall);
    look.stall_name = request.stall_name;
    Stall& stall = client.Get<Stall>();
    stall.goods = std::move(goods);
    stall.wishes.clear();
    stall.list = NewList();
    client.Server().SendAll(TradeStallNtf{client.session->role, look.stall_name});
    Players::Tell(client, "摊摆开了。要走动先收摊：菜单里点“摆摊”。");
}

void OnWishes(Client& client, const TradeStallSetBuyList& request)
{
    std::vector<Stall::Wish>& wishes = client.Get<Stall>().wishes;
    wishes.clear();
    client.Get<Stall>().list = NewList();
    if (std::ranges::any_of(request.item_prices, [](i64 price) { return price <= 0; }))
        return client.Refuse(ERR_TRADE_STALL_PRICE_LESS_ZERO);
    for (size_t i = 0; i < request.item_ids.size(); ++i)
        wishes.push_back({request.item_ids[i], request.item_nums[i], request.item_prices[i], request.price_types[i]});
}

// False when there was none.
bool Close(Client& client)
{
    if (std::exchange(client.Get<Visitor>().look.stall, stall_state_null) == stall_state_null)
        return false;
    client.Server().SendAll(TradeStallCloseNtf{client.session->role});
    return true;
}

void OnClose(Client& client, const TradeStallClose&)
{
    Close(client);
}

void OnQuery(Client& client, const TradeStallQuery& request)
{
    Client* const owner = Players::Find(client.Server(), request.player_guid);
    if (!owner || !IsOpen(*owner))
        return client.Refuse(ERR_TRADE_STALL_TARGET_NOT_START);
    PutAwayChanged(*owner);
    const Stall& stall = owner->Get<Stall>();
    client.Get<Visit>() = {request.player_guid, stall.list};
    TradeStallQueryNtf64 ntf;
    ntf.player_guid = request.player_guid;
    ntf.stall_name = owner->Get<Visitor>().look.stall_name;
    for (const Stall::Good& good : stall.goods) {
        ntf.item_info.push_back(*Belongings::Tradable(*owner, good.thing));
        ntf.item_prices.push_back(good.price);
        ntf.price_types.push_back(good.type);
    }
    client.Send(ntf);
    TradeStallQueryBuyGoodsNtf wishes;
    wishes.player_guid = request.player_guid;
    for (const Stall::Wish& wish : stall.wishes) {
        wishes.item_ids.push_back(wish.kind);
        wishes.item_nums.push_back(wish.left);
        wishes.price_types.push_back(wish.type);
        wishes.item_prices.push_back(wish.price);
    }
    client.Send(wishes);
}

// False when the owner has asked for other prices meanwhile: the visitor sees them now.
bool HasRead(Client& client, Client& owner)
{
    constexpr int kReads = 1000; // milliseconds: what he says until then is about the old prices
    Visit& visit = client.Get<Visit>();
    if (visit.owner == owner.session->role && visit.list == owner.Get<Stall>().list && Now() >= visit.isReadAt)
        return true;
    client.Refuse(ERR_TRADE_STALL_ITEM_DATA);
    OnQuery(client, TradeStallQuery{owner.session->role});
    visit.isReadAt = Now() + kReads;
    return false;
}

// Pays and hands over. Answers what stands in the way; then nothing has happened.
i32 Exchange(Client& seller, Client& buyer, u64 thing, int amount, i64 price, u8 type)
{
    const ITEM_INFO_64* const has = Belongings::Tradable(seller, thing);
    if (!has || amount <= 0 || has->amount < amount || price > INT64_MAX / amount)
        return ERR_TRADE_STALL_ITEM_NOT_ENOUGH;
    if (!Belongings::CanPay(buyer, Currency(type), price * amount))
        return ERR_TRADE_P2P_NOT_ENOUGH_GOLD;
    if (Belongings::FreeCells(buyer) == 0)
        return ERR_ITEM_SPACE_FULL;
    const std::string what = Belongings::NameOf(has->id, amount),
                      sum = Belongings::SumOf(Currency(type), price * amount);
    Belongings::PutIn(buyer, *Belongings::TakeOut(seller, thing, amount));
    Belongings::GiveMoney(buyer, Currency(type), -price * amount);
    Belongings::GiveMoney(seller, Currency(type), price * amount);
    Players::Tell(buyer, fmt::format("买下{}，付了{}。", what, sum));
    Players::Tell(seller, fmt::format("{}买走{}，付了{}。", Players::NameOf(buyer), what, sum));
    return ERR_OK;
}

void OnBuy(Client& client, const TradeStallBuy& request)
{
    Client* const owner = Players::Find(client.Server(), request.player_guid);
    if (!owner || owner == &client || !IsOpen(*owner))
        return client.Refuse(ERR_TRADE_STALL_TARGET_NOT_START);
    if (!HasRead(client, *owner))
        return;
    PutAwayChanged(*owner);
    std::vector<Stall::Good>& goods = owner->Get<Stall>().goods;
    const auto good = std::ranges::find(goods, request.item_guid, &Stall::Good::thing);
    const ITEM_INFO_64* const thing = Belongings::Tradable(*owner, request.item_guid);
    if (good == goods.end() || !thing) { // somebody was faster
        client.Refuse(ERR_TRADE_STALL_ITEM_NOT_SELL);
        return OnQuery(client, TradeStallQuery{request.player_guid});
    }
    const u16 kind = thing->id;
    if (const i32 fault = Exchange(*owner, client, good->thing, request.item_amount, good->price, good->type)) {
        client.Refuse(fault);
        if (fault == ERR_TRADE_STALL_ITEM_NOT_ENOUGH)
            OnQuery(client, TradeStallQuery{request.player_guid});
        return;
    }
    if (const ITEM_INFO_64* const rest = Belongings::Tradable(*owner, good->thing))
        good->mark = Belongings::Mark(*rest);
    const TradeStallBuyNtf ntf{client.session->role, request.player_guid, request.item_guid, kind,
                               request.item_amount,  good->type,          good->price};
    client.Send(ntf);
    owner->Send(ntf);
}

void OnSell(Client& client, const TradeStallSell& request)
{
    Client* const owner = Players::Find(client.Server(), request.player_guid);
    const ITEM_INFO_64* const thing = Belongings::Tradable(client, request.item_guid);
    if (!owner || owner == &client || !IsOpen(*owner) || !thing)
        return client.Refuse(ERR_TRADE_STALL_TARGET_NOT_START);
    if (!HasRead(client, *owner))
        return;
    const u16 kind = thing->id;
    std::vector<Stall::Wish>& wishes = owner->Get<Stall>().wishes;
    const auto wish = std::ranges::find(wishes, kind, &Stall::Wish::kind);
    if (wish == wishes.end())
        return client.Refuse(ERR_TRADE_STALL_ITEM_NOT_BUY);
    if (wish->left < request.item_amount)
        return client.Refuse(ERR_TRADE_STALL_ITEM_MAX_BUY_AMOUNT);
    if (const i32 fault = Exchange(client, *owner, request.item_guid, request.item_amount, wish->price, wish->type)) {
        const bool isFull = fault == ERR_ITEM_SPACE_FULL;
        return client.Refuse(isFull ? i32(ERR_TRADE_STALL_OWNER_BAG_FULL) : fault, isFull ? request.player_guid : 0);
    }
    wish->left = u16(wish->left - request.item_amount);
    const TradeStallSellNtf ntf{request.player_guid, client.session->role, request.item_guid, kind,
                                request.item_amount, wish->type,           wish->price};
    client.Send(ntf);
    owner->Send(ntf);
}

// Not by its keeper's wish.
void TellOfClosing(Client& client)
{
    Players::Tell(client, "你不在摊位上，摊位收了。");
}

void OnEnters(Client& client)
{
    if (std::exchange(client.Get<Stall>().left, 0) != client.session->role)
        return;
    client.Send(TradeStallCloseNtf{client.session->role});
    TellOfClosing(client);
}

void OnLeaves(Client& client)
{
    if (Close(client))
        client.Get<Stall>().left = client.session->role;
}

// Who has fallen, or was led elsewhere, has left it.
bool IsLeft(Client& client)
{
    const Visitor& keeper = client.Get<Visitor>();
    return keeper.look.status != 0 || keeper.map != client.Get<Stall>().map;
}

void OnLives(GameServer& server)
{
    for (const auto& client : server.Clients())
        if (client->IsInWorld() && IsLeft(*client) && Close(*client))
            TellOfClosing(*client);
}

const Enter s_stalls{{
    .inWorld = {On(OnReady), On(OnArrange), On(OnOpen), On(OnWishes), On(OnClose), On(OnQuery), On(OnBuy), On(OnSell)},
    .enters = OnEnters,
    .leaves = OnLeaves,
    .lives = OnLives,
}};

} // namespace
} // namespace sample
