// Trades between two players. Either all that both have agreed on changes hands, or nothing.
#include "sample/server/feature.h"
#include "sample/server/players.h"
#include "sample/server/things.h"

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

// One side, as long as the trade lasts.
struct Side {
    struct Thing {
        u64 guid;
        std::vector<u8> mark; // as it was offered
    };
    u64 partner = 0; // 0 without a trade
    std::vector<Thing> things;
    i64 gold = 0;
    bool isLocked = false, hasAgreed = false;
    u64 left = 0; // by this role, who doesn't know yet that it ended
};

struct Asked {
    u64 whom = 0; // to trade, without an answer yet
};

// None outside a trade.
Client* Partner(Client& client)
{
    const u64 partner = client.Get<Side>().partner;
    return partner ? Players::Find(client.Server(), partner) : nullptr;
}

template <Declared T>
void TellBoth(Client& client, Client& partner, const T& message)
{
    client.Send(message);
    partner.Send(message);
}

void OnRequest(Client& client, const TradeP2PRequest& request)
{
    Client* const other = Players::Find(client.Server(), request.responsor);
    if (other == &client)
        return;
    if (!other) // those who only stroll about have nothing to give
        return client.Refuse(ERR_TRADE_P2P_REFUSE);
    if (client.Get<Side>().partner || other->Get<Side>().partner)
        return client.Refuse(ERR_TRADE_P2P_TRADING);
    client.Get<Asked>().whom = other->session->role;
    other->Send(TradeP2PRequestNtf{client.session->role, Players::NameOf(client)});
}

void OnResponse(Client& client, const TradeP2PResponse& response)
{
    Client* const asker = Players::Find(client.Server(), response.requestor);
    if (!asker || asker == &client || asker->Get<Asked>().whom != client.session->role)
        return client.Refuse(ERR_TRADE_P2P_INVITE_EXPIRE);
    asker->Get<Asked>() = {};
    if (!response.accepted)
        return asker->Refuse(ERR_TRADE_P2P_REFUSE);
    if (client.Get<Side>().partner || asker->Get<Side>().partner)
        return client.Refuse(ERR_TRADE_P2P_TRADING);
    client.Get<Side>() = {.partner = asker->session->role};
    asker->Get<Side>() = {.partner = client.session->role};
    TellBoth(
        client, *asker,
        TradeP2POpenNtf{asker->session->role, client.session->role, Players::NameOf(*asker), Players::NameOf(client)});
}

// Only what isn't locked can be changed.
void OnArrange(Client& client, const TradeP2PArrange& request)
{
    constexpr size_t kMost = 10;
    Side& side = client.Get<Side>();
    Client* const partner = Partner(client);
    if (!partner || side.isLocked)
        return;
    const bool isThere = std::ranges::find(side.things, request.item_guid, &Side::Thing::guid) != side.things.end();
    const ITEM_INFO_64* const thing = Belongings::Tradable(client, request.item_guid);
    if (bool(request.remove) != isThere)
        return;
    if (!request.remove && side.things.size() >= kMost)
        return Players::Tell(client, fmt::format("一次最多交易{}样东西。", kMost));
    if (!request.remove && !thing)
        return client.Refuse(ERR_TRADE_P2P_ITEM_TRADABLE);
    if (request.remove)
        std::erase_if(side.things, [&](const Side::Thing& one) { return one.guid == request.item_guid; });
    else
        side.things.push_back({request.item_guid, Belongings::Mark(*thing)});
    TradeP2PArrangeNtf64 ntf;
    ntf.player_guid = client.session->role;
    ntf.remove = request.remove;
    ntf.item_guid = request.item_guid;
    client.Send(ntf); // who has it knows it
    if (!request.remove)
        ntf.item_info.push_back(*thing);
    partner->Send(ntf);
}

void OnGold(Client& client, const TradeP2PGold& request)
{
    Side& side = client.Get<Side>();
    Client* const partner = Partner(client);
    if (!partner || side.isLocked || request.gold < 0)
        return;
    if (!Belongings::CanPay(client, request.gold))
        return client.Refuse(ERR_TRADE_P2P_NOT_ENOUGH_GOLD);
    side.gold = request.gold;
    TellBoth(client, *partner, TradeP2PGoldNtf{client.session->role, request.gold});
}

// Both look at it anew: who is just agreeing means what lay there before.
void Unlock(Client& client, Client& partner)
{
    for (Client* const side : {&client, &partner}) {
        side->Get<Side>().isLocked = side->Get<Side>().hasAgreed = false;
        TellBoth(client, partner, TradeP2PLockNtf{side->session->role, 0});
    }
}

// What was changed after it had been offered is taken back, and nobody has agreed to the rest. Answers whether there
// was such a thing.
bool TakeBackChanged(Client& client, Client& partner)
{
    std::vector<Side::Thing>& things = client.Get<Side>().things;
    const auto changed = std::ranges::find_if(things, [&](const Side::Thing& one) {
        const ITEM_INFO_64* const now = Belongings::Tradable(client, one.guid);
        return !now || Belongings::Mark(*now) != one.mark;
    });
    if (changed == things.end())
        return false;
    TradeP2PArrangeNtf64 ntf;
    ntf.player_guid = client.session->role;
    ntf.remove = 1;
    ntf.item_guid = changed->guid;
    things.erase(changed);
    TellBoth(client, partner, ntf);
    Unlock(client, partner);
    TakeBackChanged(client, partner); // the others
    return true;
}

void OnLock(Client& client, const TradeP2PLock& request)
{
    Client* const partner = Partner(client);
    if (!partner || (request.locked && (TakeBackChanged(client, *partner) || TakeBackChanged(*partner, client))))
        return;
    if (!request.locked)
        return Unlock(client, *partner);
    client.Get<Side>().isLocked = true;
    TellBoth(client, *partner, TradeP2PLockNtf{client.session->role, request.locked});
}

void End(Client& client, Client* partner)
{
    const TradeP2PCloseNtf ntf{client.session->role};
    client.Get<Side>() = {};
    client.Send(ntf);
    if (!partner)
        return;
    partner->Get<Side>() = {};
    partner->Send(ntf);
}

bool CanKeep(Client& client, const Side& own, const Side& others)
{
    return Belongings::CanPay(client, own.gold) &&
           Belongings::FreeCells(client) + int(own.things.size()) >= int(others.things.size());
}

void OnAgree(Client& client, const TradeP2PConfirme&)
{
    Side& own = client.Get<Side>();
    Client* const partner = Partner(client);
    if (!partner || !own.isLocked || !partner->Get<Side>().isLocked || TakeBackChanged(client, *partner) ||
        TakeBackChanged(*partner, client))
        return;
    own.hasAgreed = true;
    TellBoth(client, *partner, TradeP2PConfirmeNtf{client.session->role, 1});
    Side& others = partner->Get<Side>();
    if (!others.hasAgreed)
        return;
    if (!CanKeep(client, own, others) || !CanKeep(*partner, others, own)) {
        Unlock(client, *partner);
        client.Refuse(ERR_TRADE_P2P_FAILED);
        return partner->Refuse(ERR_TRADE_P2P_FAILED);
    }
    std::vector<ITEM_INFO_64> given, taken;
    for (const Side::Thing& thing : own.things)
        given.push_back(*Belongings::TakeWhole(client, thing.guid));
    for (const Side::Thing& thing : others.things)
        taken.push_back(*Belongings::TakeWhole(*partner, thing.guid));
    for (ITEM_INFO_64& thing : given)
        Belongings::PutIn(*partner, std::move(thing));
    for (ITEM_INFO_64& thing : taken)
        Belongings::PutIn(client, std::move(thing));
    Belongings::GiveGold(client, others.gold - own.gold);
    Belongings::GiveGold(*partner, own.gold - others.gold);
    End(client, partner);
}

void OnClose(Client& client, const TradeP2PClose&)
{
    if (client.Get<Side>().partner)
        End(client, Partner(client));
}

void OnEnters(Client& client)
{
    if (std::exchange(client.Get<Side>().left, 0) == client.session->role)
        client.Send(TradeP2PCloseNtf{client.session->role});
}

void OnLeaves(Client& client)
{
    Client* const partner = Partner(client);
    client.Get<Side>() = {.left = partner ? client.session->role : 0};
    if (partner)
        End(*partner, nullptr);
}

const Enter s_trades{{
    .inWorld = {On(OnRequest), On(OnResponse), On(OnArrange), On(OnGold), On(OnLock), On(OnAgree), On(OnClose)},
    .enters = OnEnters,
    .leaves = OnLeaves,
}};

} // namespace
} // namespace sample
