// The maps that roles come to: who is there, the life around them, and their own steps.
#include "sample/server/town.h"

#include "game/data/creature_tables.h"
#include "game/data/map_tables.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/map_messages.h"
#include "sample/server/accounts.h"
#include "sample/server/families.h"
#include "sample/server/grounds.h"
#include "sample/server/growth.h"
#include "sample/server/guard.h"
#include "sample/server/heroes.h"
#include "sample/server/loot.h"
#include "sample/server/market_scene.h"
#include "sample/server/quests.h"
#include "sample/server/standing.h"

#include <algorithm>

#include "game/protocol/tables.h" // behind all others

namespace protocol {
RECORD(SamplePlace, (str<48>, map)(u16, x)(u16, y)(i64, hp)(i64, mp)) // where a role was last, and how it was
}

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

// ---- What lives there

std::vector<LivingMap::Person> PeopleOf(std::string_view map)
{
    std::vector<LivingMap::Person> people;
    for (const NpcGenDB* const place : NpcGenDBMgr::Instance().Data())
        if (const NpcDB* const person = NpcDBMgr::Instance().GetByKeyName(place->KeyName);
            person && place->map_name == map)
            people.push_back({person->Id, place->x, place->y, place->direction});
    return people;
}

// Foxes and the old turtle keep away from the town. Crabs like the water, foxes the reeds, moths the lamps. What is
// dangerous keeps to the far corners, where nobody has to pass.
void MakeMaps(GameServer& server)
{
    Town& town = server.Get<Town>();
    const int crowd = server.Options().crowd;
    enum Kind : uint16_t { Crab = 1, Moth, Fox, Turtle, IronCrab, MistFox };
    const auto make = [&](const char* map, LivingMap::Plan plan, int guests, int creatures) {
        if (std::vector<LivingMap::Person> people = PeopleOf(map); !people.empty())
            plan.people = std::move(people);
        plan.isOpen = [map](LivingMap::Place place) { return Grounds::IsOpen(map, place.x, place.y); };
        town.maps[map] = std::make_unique<LivingMap>(std::move(plan), guests, creatures);
    };
    LivingMap::Plan market = Market::Usual();
    market.herds.pop_back();
    make(Town::kName, std::move(market), crowd, crowd * 3 / 2);
    town.maps[Town::kName]->ForGuests([&](const PlayerAppearNtf64& guest) { Families::Enlist(server, guest); });

    LivingMap::Plan field;
    field.people = {{8, 30, 60, 2}};
    field.herds = {
        {.kind = Crab, .ground = HuntAt("shore").ground, .count = 9},
        {.kind = Crab, .ground = HuntAt("pools").ground, .count = 9},
        {.kind = Moth, .ground = HuntAt("lamps").ground, .count = 8},
        {.kind = Fox, .ground = HuntAt("reeds").ground, .count = 8},
        {.kind = Fox, .ground = HuntAt("thicket").ground, .count = 8},
        {.kind = Turtle, .ground = HuntAt("bell").ground, .rests = 3000, .firstRests = 950, .count = 1},
        {.kind = IronCrab, .ground = HuntAt("east").ground, .rests = 150, .count = 7},
        {.kind = MistFox, .ground = HuntAt("mist").ground, .rests = 200, .count = 6, .sees = 3},
    };
    make(Town::kField, std::move(field), 0, 0);
}

// ---- Roles come and go

// The role comes onto its map, and sees all that is there: at its first step into the world, from another map and after
// its line was cut alike.
void Arrive(Client& client)
{
    GameServer& server = client.Server();
    const Visitor& visitor = client.Get<Visitor>();
    EnterMapNtf map;
    map.mapcode = 1;
    map.logic = visitor.map;
    client.Send(map);
    const PlayerAppearNtf64 look = LookOf(client);
    client.Send(look);
    if (LivingMap* const life = MapOf(client))
        for (AnyMessage& message : life->Show()) {
            if (auto* const creature = message.As<MonsterAppearNtf64Mobile>()) {
                creature->buffs = MarksOn(server, creature->monster_guid);
                SetCounts(*creature);
            }
            client.Send(message.GetLayout(), message.Get());
        }
    for (const auto& other : server.Clients())
        if (other.get() != &client && other->IsInWorld() && other->Get<Visitor>().map == visitor.map) {
            client.Send(LookOf(*other));
            if (const PlayerAppearNtf64* const hero = Heroes::Out(*other))
                client.Send(*hero);
        }
    TellOthers(client, look);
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
    look.reserve_values.resize(1);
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
    if (server.Get<Town>().maps.empty())
        MakeMaps(server);
    Visitor& visitor = client.Get<Visitor>();
    if (visitor.look.player_guid != own->guid) {
        visitor = {.look = Dress(*own)};
        if (const SamplePlace& last = client.OfRole<SamplePlace>(); !last.map.empty()) {
            visitor.map = last.map;
            visitor.look.dst_x = last.x;
            visitor.look.dst_y = last.y;
            visitor.look.hp = std::max<i64>(last.hp, 1);
            visitor.look.mp = last.mp;
        }
    }
    visitor.look.custom = Guard::Marks(client);
    visitor.look.title = WornTitle(client);
    Growth::Refresh(client);
    Arrive(client);
}

void Remember(Client& client)
{
    const Visitor& visitor = client.Get<Visitor>();
    const PlayerAppearNtf64& look = visitor.look;
    SamplePlace& place = client.OfRole<SamplePlace>();
    place.map = visitor.map;
    place.x = look.dst_x;
    place.y = look.dst_y;
    place.hp = look.hp;
    place.mp = look.mp;
}

void OnLeaves(Client& client)
{
    if (!HasTown(client.Server()))
        return;
    Remember(client);
    Vanish(client);
}

void OnLives(GameServer& server)
{
    Town& town = server.Get<Town>();
    if (Now() < town.goesOnAt)
        return;
    town.goesOnAt = std::max(town.goesOnAt + LivingMap::kStep, Now());
    for (const auto& [name, life] : town.maps) {
        std::vector<LivingMap::Visitor> visitors;
        for (const auto& client : server.Clients()) {
            if (!client->IsInWorld())
                continue;
            const Visitor& visitor = client->Get<Visitor>();
            if (visitor.look.hp <= 0 || visitor.map != name)
                continue;
            visitors.push_back(
                {visitor.look.player_guid, visitor.look.dst_x, visitor.look.dst_y, Now() < visitor.sparedUntil});
            if (const PlayerAppearNtf64* const hero = Heroes::Out(*client))
                visitors.push_back({hero->player_guid, hero->dst_x, hero->dst_y});
        }
        std::vector<LivingMap::Bite> bites;
        TellMap(server, name, life->Step(std::move(visitors), &bites));
        for (const LivingMap::Bite& bite : bites)
            if (!Heroes::Bite(server, bite))
                OnBite(server, bite);
    }
}

// ---- A role's own steps

// Why it can't step there. A step takes its time, but the line may be uneven.
bool MayStep(Visitor& visitor, u8 type, u16 x, u16 y)
{
    constexpr int64_t kAllowance = 900; // milliseconds
    const PlayerAppearNtf64& look = visitor.look;
    const int distance = std::max(std::abs(x - look.dst_x), std::abs(y - look.dst_y));
    if (look.hp <= 0 || distance > (type == move_run ? 2 : 1) || !Grounds::IsOpen(visitor.map, x, y) ||
        (distance == 2 && !Grounds::IsOpen(visitor.map, (x + look.dst_x) / 2, (y + look.dst_y) / 2)))
        return false;
    if (visitor.stepsUntil > Now() + kAllowance)
        return false;
    visitor.stepsUntil = std::max(visitor.stepsUntil, Now()) + 2 * look.move_speed; // also for a run over two tiles
    return true;
}

void Step(Client& client, u8 type, u16 x, u16 y, u32 number)
{
    Visitor& visitor = client.Get<Visitor>();
    PlayerAppearNtf64& look = visitor.look;
    MoveAck ack;
    ack.ret = !MayStep(visitor, type, x, y);
    ack.type = type;
    ack.idx = number;
    if (ack.ret == 0)
        TellOthers(client, LivingMap::Go(look.player_guid, look, {x, y}, type));
    ack.dst_x = look.dst_x;
    ack.dst_y = look.dst_y;
    client.Send(ack);
}

// Whoever stands where a way to another map begins is led there.
void Leave(Client& client)
{
    const Visitor& visitor = client.Get<Visitor>();
    const int x = int(visitor.look.dst_x), y = int(visitor.look.dst_y);
    for (const JumpDB* const way : JumpConfig::Instance().Data()) {
        const int left = x - int(way->from_left), top = y - int(way->from_top);
        if (way->from_map == visitor.map && left >= 0 && left < int(way->from_width) && top >= 0 &&
            top < int(way->from_height))
            return Travel(client, way->to_map, int(way->to_left), int(way->to_top) + top);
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

const Enter s_town{{
    .inWorld = {On(OnMove<MoveReq>), On(OnMove<MoveReqEx>), On(OnMove<MoveReq2>), On(OnTurn)},
    .enters = OnEnters,
    .leaves = OnLeaves,
    .lives = OnLives,
}};

} // namespace

LivingMap* MapOf(Client& client)
{
    const auto& maps = client.Server().Get<Town>().maps;
    const auto life = maps.find(client.Get<Visitor>().map);
    return life == maps.end() ? nullptr : life->second.get();
}

void Travel(Client& client, const std::string& map, int x, int y)
{
    Vanish(client);
    Visitor& visitor = client.Get<Visitor>();
    visitor.map = map;
    visitor.look.dst_x = u16(x);
    visitor.look.dst_y = u16(y);
    visitor.stepsUntil = 0;
    Remember(client);
    Arrive(client);
}

void ReturnToTown(Client& client)
{
    const RegionInfoDB* const area = Grounds::RevivalOn(Town::kName);
    Travel(client, Town::kName, area ? int(area->left + area->width / 2) : 60,
           area ? int(area->top + area->height / 2) : 53);
}

Loot Loot::Take(Client& client, const std::function<bool(uint16_t kind, uint64_t guid)>& hasRoom)
{
    const PlayerAppearNtf64& look = client.Get<Visitor>().look;
    LivingMap* const life = MapOf(client);
    const auto fits = [&](uint16_t kind, uint64_t guid) { return kind == kCoins || hasRoom(kind, guid); };
    const auto thing = life ? life->Take(look.player_guid, look.dst_x, look.dst_y, fits) : std::nullopt;
    if (!thing)
        return {};
    ObjDisappearNtf gone;
    gone.obj_guid = thing->item_guid;
    TellHere(client, gone);
    return {thing->template_id, thing->template_id == kCoins ? int(thing->skill_id) : 1, thing->item_guid};
}

uint64_t Loot::Leave(Client& client, uint64_t thing, uint16_t kind)
{
    const Visitor& visitor = client.Get<Visitor>();
    const PlayerAppearNtf64& look = visitor.look;
    const uint64_t guid = LivingMap::Id(E_OBJ_ITEM, thing);
    int x = look.dst_x, y = look.dst_y; // beside him: where he stands he would take it up again at once
    for (const auto& [east, south] : {std::pair{1, 0}, {0, 1}, {-1, 0}, {0, -1}})
        if (Grounds::IsOpen(visitor.map, x + east, y + south)) {
            x += east;
            y += south;
            break;
        }
    if (LivingMap* const life = MapOf(client))
        TellMap(client.Server(), visitor.map, life->Throw(guid, look.player_guid, kind, x, y));
    return guid;
}

void TellMap(GameServer& server, const std::string& map, const std::vector<AnyMessage>& told)
{
    for (const AnyMessage& message : told)
        for (const auto& client : server.Clients())
            if (client->IsInWorld() && client->Get<Visitor>().map == map)
                client->Send(message.GetLayout(), message.Get());
    const auto& maps = server.Get<Town>().maps;
    const auto life = maps.find(map);
    if (life == maps.end())
        return;
    for (const auto& [hunter, kind] : life->second->TakeKills())
        for (const auto& client : server.Clients())
            if (client->IsInWorld() && client->session->role == hunter) {
                const MonsterDB* const row = MonsterDBMgr::Instance().Get(kind);
                Quests::Killed(*client, kind);
                Deeds::Killed(*client, kind);
                Growth::Hunted(*client, row ? 6 + row->Level * row->Level * 2 + row->Level * 2 : 1);
            }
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

void TellHealth(Client& client)
{
    const PlayerAppearNtf64& look = client.Get<Visitor>().look;
    RoleAttrNtf64 ntf;
    ntf.role_guid = client.session->role;
    ntf.attr_name = {role_hp, role_max_hp, role_mp, role_max_mp};
    ntf.attr_value = {look.hp, look.max_hp, look.mp, look.max_mp};
    TellHere(client, ntf);
}

PlayerAppearNtf64 LookOf(Client& client)
{
    PlayerAppearNtf64 look = client.Get<Visitor>().look;
    look.buffs = MarksOn(client.Server(), look.player_guid);
    return look;
}

const PlayerAppearNtf64* Stroller(Client& client, std::string_view name)
{
    const LivingMap* const life = MapOf(client);
    return life ? life->FindGuest([&](const PlayerAppearNtf64& look) { return look.name == name; }) : nullptr;
}

} // namespace sample
