// The town that roles come to: who is there, the market's life around them, and their own steps.
#include "sample/server/town.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/map_messages.h"
#include "sample/server/accounts.h"
#include "sample/server/guard.h"
#include "sample/server/loot.h"

namespace sample {
namespace {

using namespace protocol;

bool HasTown(GameServer& server)
{
    return server.Options().crowd >= 0;
}

template <Declared T>
void TellOthers(Client& client, const T& message)
{
    for (const auto& other : client.Server().Clients())
        if (other.get() != &client && other->IsInWorld())
            other->Send(message);
}

PlayerAppearNtf64 Dress(const ROLE_BRIEF_INFO& role)
{
    PlayerAppearNtf64 look;
    look.player_guid = role.guid;
    look.name = role.name;
    look.gender = u8(role.gender);
    look.job = u8(role.job);
    look.level = u32(role.level);
    look.dst_x = u16(57 + role.guid % 6);
    look.dst_y = 53;
    look.dir = DIR_D;
    look.hair = 1;
    look.body = 111;
    look.weapon = 101;
    look.hp = look.max_hp = 200 + 20 * i64(role.level);
    look.mp = look.max_mp = 100;
    look.move_speed = 300;
    look.attack_speed = 1000;
    look.reserve_values = {0, 1};
    return look;
}

void OnEnters(Client& client)
{
    GameServer& server = client.Server();
    if (!HasTown(server))
        return;
    const ROLE_BRIEF_INFO* own = nullptr;
    for (const ROLE_BRIEF_INFO& role : client.OfAccount<SampleAccount>().roles)
        if (role.guid == client.session->role)
            own = &role;
    if (!own)
        return;
    Town& town = server.Get<Town>();
    if (!town.market)
        town.market.emplace(server.Options().crowd, server.Options().crowd * 3 / 2);
    PlayerAppearNtf64& look = client.Get<Visitor>().look;
    if (look.player_guid != own->guid)
        look = Dress(*own);
    look.custom = Guard::Marks(client);

    EnterMapNtf map;
    map.mapcode = 1;
    map.logic = Market::kMap;
    client.Send(map);
    client.Send(look);
    for (const AnyMessage& message : town.market->Show())
        client.Send(message.GetLayout(), message.Get());
    for (const auto& other : server.Clients())
        if (other.get() != &client && other->IsInWorld())
            client.Send(other->Get<Visitor>().look);
    TellOthers(client, look);
}

void OnLeaves(Client& client)
{
    if (!HasTown(client.Server()))
        return;
    ObjDisappearNtf gone;
    gone.obj_guid = client.session->role;
    TellOthers(client, gone);
}

void OnLives(GameServer& server)
{
    Town& town = server.Get<Town>();
    if (!town.market || Now() < town.goesOnAt)
        return;
    town.goesOnAt = Now() + Market::kStep;
    std::vector<Market::Visitor> visitors;
    for (const auto& client : server.Clients())
        if (client->IsInWorld())
            if (const PlayerAppearNtf64& look = client->Get<Visitor>().look; look.hp > 0)
                visitors.push_back({look.player_guid, look.dst_x, look.dst_y});
    std::vector<Market::Bite> bites;
    TellAll(server, town.market->Step(std::move(visitors), &bites));
    for (const Market::Bite& bite : bites)
        OnBite(server, bite);
}

// ---- A role's own steps

void Step(Client& client, u8 type, u16 x, u16 y, u32 number)
{
    PlayerAppearNtf64& look = client.Get<Visitor>().look;
    const int distance = std::max(std::abs(x - look.dst_x), std::abs(y - look.dst_y));
    MoveAck ack;
    ack.ret = distance > 2; // a run covers two tiles
    ack.type = type;
    ack.idx = number;
    if (ack.ret == 0) {
        look.dst_x = x;
        look.dst_y = y;
        MoveNtf move;
        move.guid = look.player_guid;
        move.type = type;
        move.dst_x = x;
        move.dst_y = y;
        TellOthers(client, move);
    }
    ack.dst_x = look.dst_x;
    ack.dst_y = look.dst_y;
    client.Send(ack);
}

template <Declared T>
void OnMove(Client& client, const T& request)
{
    Step(client, request.type, request.dst_x, request.dst_y, request.idx);
}

void OnTurn(Client& client, const TurnReq& request)
{
    PlayerAppearNtf64& look = client.Get<Visitor>().look;
    look.dir = request.dir;
    TurnAck ack;
    ack.dir = request.dir;
    client.Send(ack);
    TurnNtf turn;
    turn.guid = look.player_guid;
    turn.dir = request.dir;
    TellOthers(client, turn);
}

} // namespace

Loot Loot::Take(Client& client)
{
    const PlayerAppearNtf64& look = client.Get<Visitor>().look;
    Town& town = client.Server().Get<Town>();
    const auto thing = town.market ? town.market->Take(look.player_guid, look.dst_x, look.dst_y) : std::nullopt;
    if (!thing)
        return {};
    ObjDisappearNtf gone;
    gone.obj_guid = thing->item_guid;
    client.Server().SendAll(gone);
    return {thing->template_id, thing->template_id == kCoins ? int(thing->skill_id) : 1};
}

namespace {

const Enter s_town{{
    .inWorld = {On(OnMove<MoveReq>), On(OnMove<MoveReqEx>), On(OnMove<MoveReq2>), On(OnTurn)},
    .enters = OnEnters,
    .leaves = OnLeaves,
    .lives = OnLives,
}};

} // namespace

void TellAll(GameServer& server, const std::vector<AnyMessage>& told)
{
    for (const AnyMessage& message : told)
        for (const auto& client : server.Clients())
            if (client->IsInWorld())
                client->Send(message.GetLayout(), message.Get());
}

void TellAttributes(Client& client, const std::map<int, int64_t>& attributes)
{
    RoleAttrNtf64 ntf;
    ntf.role_guid = client.session->role;
    for (const auto& [name, value] : attributes) {
        ntf.attr_name.push_back(u16(name));
        ntf.attr_value.push_back(value);
    }
    client.Send(ntf);
}

} // namespace sample
