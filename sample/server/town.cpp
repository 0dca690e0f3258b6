// The town that roles come to: who is there, the market's life around them, and their own steps.
#include "sample/server/town.h"

#include "game/data/map_tables.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/map_messages.h"
#include "sample/server/accounts.h"
#include "sample/server/guard.h"
#include "sample/server/heroes.h"
#include "sample/server/loot.h"
#include "sample/server/standing.h"
#include "sample/server/things.h"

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
        if (other.get() != &client && other->IsInWorld() && other->Get<Visitor>().map == client.Get<Visitor>().map)
            other->Send(message);
}

// In the field there is only the old hunter.
NPCAppearNtf Hunter()
{
    NPCAppearNtf person;
    person.template_id = 8;
    person.npc_guid = Market::Id(E_OBJ_NPC, person.template_id);
    person.dst_x = 30;
    person.dst_y = 60;
    person.dir = DIR_R;
    return person;
}

// The role comes onto its map, and sees who is there.
void Arrive(Client& client)
{
    GameServer& server = client.Server();
    const Visitor& visitor = client.Get<Visitor>();
    EnterMapNtf map;
    map.mapcode = 1;
    map.logic = visitor.map;
    client.Send(map);
    client.Send(visitor.look);
    if (visitor.map == Market::kMap)
        for (const AnyMessage& message : server.Get<Town>().market->Show())
            client.Send(message.GetLayout(), message.Get());
    else
        client.Send(Hunter());
    for (const auto& other : server.Clients())
        if (other.get() != &client && other->IsInWorld() && other->Get<Visitor>().map == visitor.map)
            client.Send(other->Get<Visitor>().look);
    TellOthers(client, visitor.look);
}

void Vanish(Client& client)
{
    ObjDisappearNtf gone;
    gone.obj_guid = client.session->role;
    TellOthers(client, gone);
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
    look.title = WornTitle(client);

    Arrive(client);
    TellNumbers(client);
}

void OnLeaves(Client& client)
{
    if (HasTown(client.Server()))
        Vanish(client);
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
            if (const auto& [look, map] = client->Get<Visitor>(); look.hp > 0 && map == Market::kMap) {
                visitors.push_back({look.player_guid, look.dst_x, look.dst_y});
                if (const PlayerAppearNtf64* const hero = Heroes::Out(*client))
                    visitors.push_back({hero->player_guid, hero->dst_x, hero->dst_y});
            }
    std::vector<Market::Bite> bites;
    TellAll(server, town.market->Step(std::move(visitors), &bites));
    for (const Market::Bite& bite : bites)
        if (!Heroes::Bite(server, bite))
            OnBite(server, bite);
}

// ---- A role's own steps

void Step(Client& client, u8 type, u16 x, u16 y, u32 number)
{
    PlayerAppearNtf64& look = client.Get<Visitor>().look;
    const int distance = std::max(std::abs(x - look.dst_x), std::abs(y - look.dst_y));
    MoveAck ack;
    ack.ret = distance > (type == move_run ? 2 : 1);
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

// Whoever stands where a way to another map begins is led there.
void Leave(Client& client)
{
    Visitor& visitor = client.Get<Visitor>();
    const int x = int(visitor.look.dst_x), y = int(visitor.look.dst_y);
    for (const JumpDB* const way : JumpConfig::Instance().Data()) {
        const int left = x - int(way->from_left), top = y - int(way->from_top);
        if (way->from_map != visitor.map || left < 0 || left >= int(way->from_width) || top < 0 ||
            top >= int(way->from_height))
            continue;
        Vanish(client);
        visitor.map = way->to_map;
        visitor.look.dst_x = way->to_left;
        visitor.look.dst_y = way->to_top + uint32_t(top);
        return Arrive(client);
    }
}

template <Declared T>
void OnMove(Client& client, const T& request)
{
    Step(client, request.type, request.dst_x, request.dst_y, request.idx);
    Leave(client);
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
    const bool isInTown = town.market && client.Get<Visitor>().map == Market::kMap;
    const auto thing = isInTown ? town.market->Take(look.player_guid, look.dst_x, look.dst_y) : std::nullopt;
    if (!thing)
        return {};
    ObjDisappearNtf gone;
    gone.obj_guid = thing->item_guid;
    TellHere(client, gone);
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
            if (client->IsInWorld() && client->Get<Visitor>().map == Market::kMap)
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
