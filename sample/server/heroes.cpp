#include "sample/server/heroes.h"

#include "game/data/creature_tables.h"
#include "game/data/skill_tables.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/global_messages.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/ranking_messages.h"
#include "game/protocol/registry.h"
#include "game/protocol/role_messages.h"
#include "game/protocol/servant_messages.h"
#include "game/util/guid_utility.h"
#include "sample/server/blows.h"
#include "sample/server/growth.h"
#include "sample/server/guard.h"
#include "sample/server/players.h"
#include "sample/server/quests.h"
#include "sample/server/skills.h"
#include "sample/server/things.h"
#include "sample/server/town.h"

#include <algorithm>
#include <cstring>

#include "game/protocol/tables.h" // behind all others

namespace protocol {
RECORD(SampleHero, (u8, isOut)(u8, holdsBack)(u16, num)(u16, off, num))
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;

constexpr int kLeast = 3, kBehind = 4; // his level: so many behind the player's, but not below the least

struct Companion {
    std::shared_ptr<Session> session; // none while he is at home
    u8 state = CLIENT_DUMMY_STATE_FIGHT;
    int guardX = 0, guardY = 0;
    u64 target = 0;
    int64_t actsAt = 0;
    bool isBehind = false;
    bool isComing = false;   // as soon as the player stands on his map
    bool tellsState = false; // to a player who sees him anew
};

PlayerAppearNtf64& LookOf(Companion& hero)
{
    return PartOf<Visitor>(hero.session->parts).look;
}

// ---- Coming and going

// For those on the map where he is, which the player may have left already.
void Vanish(GameServer& server, const Visitor& hero)
{
    ObjDisappearNtf gone;
    gone.obj_guid = hero.look.player_guid;
    TellOn(server, hero.map, gone);
}

// Beside the player, on whatever map that is.
void Place(Client& client, Companion& hero)
{
    const Visitor& player = client.Get<Visitor>();
    Visitor& own = PartOf<Visitor>(hero.session->parts);
    if (own.map != player.map)
        Vanish(client.Server(), own);
    if (hero.state == CLIENT_DUMMY_STATE_PROTECT) // the place lies elsewhere
        hero.state = CLIENT_DUMMY_STATE_FIGHT;
    hero.tellsState = true;
    own.map = player.map;
    own.look.dst_x = player.look.dst_x + 1;
    own.look.dst_y = player.look.dst_y;
    TellHere(client, own.look);
}

u32 LevelBeside(const PlayerAppearNtf64& master)
{
    return u32(std::max(kLeast, int(master.level) - kBehind));
}

PlayerAppearNtf64 Dress(const PlayerAppearNtf64& master)
{
    PlayerAppearNtf64 look;
    look.player_guid = LivingMap::Id(E_OBJ_DUMMY, master.player_guid);
    look.name = "阿苇(" + master.name + "的英雄)";
    look.gender = gender_female;
    look.job = job_warrior;
    look.level = LevelBeside(master);
    look.hair = 1;
    look.hp = 20 * look.level; // the way was long
    look.max_hp = 100 + 20 * look.level;
    look.mp = look.max_mp = 80;
    look.move_speed = 300;
    look.attack_speed = 1200;
    look.reserve_values = {0};
    return look;
}

// Some skills of his class he hasn't learned yet.
void TellSkills(Client& client)
{
    std::vector<u16> known;
    for (const auto& [id, row] : SkillDBMgr::Instance().Data())
        if (row->Job == job_warrior && row->Level == 1 && row->HeroOrMasterPanel >= 2 && known.size() < 3)
            known.push_back(id);
    Skills::Teach(client, known);
}

void TellSwitches(Client& client)
{
    HeroSkillSwitchAck ack;
    ack.hero_guid = LivingMap::Id(E_OBJ_DUMMY, client.session->role);
    ack.skill_id = client.OfRole<SampleHero>().off;
    client.Send(ack);
}

void Summon(Client& client)
{
    Companion& hero = client.Get<Companion>();
    if (hero.session)
        return;
    client.OfRole<SampleHero>().isOut = 1;
    Quests::Learned(client, Quests::Companion);
    const PlayerAppearNtf64 look = Dress(client.Get<Visitor>().look);
    hero.session = std::make_shared<Session>();
    hero.session->account = client.session->account;
    hero.session->role = look.player_guid;
    LookOf(hero) = look;
    hero.state = client.OfRole<SampleHero>().holdsBack ? CLIENT_DUMMY_STATE_FOLLOW : CLIENT_DUMMY_STATE_FIGHT;
    client.Send(HeroCreateNtf{look.player_guid});
    Place(client, hero);
    {
        const AsHero speaks(client, hero.session);
        Belongings::Tell(client);
        TellSkills(client);
    }
    TellSwitches(client);
    hero.actsAt = Now() + 500;
}

void SendHome(Client& client)
{
    Companion& hero = client.Get<Companion>();
    if (!hero.session)
        return;
    Vanish(client.Server(), PartOf<Visitor>(hero.session->parts));
    client.Send(HeroDestroyNtf{std::exchange(hero.session, nullptr)->role});
    client.OfRole<SampleHero>().isOut = 0;
}

void OnEnters(Client& client)
{
    Companion& hero = client.Get<Companion>();
    hero = {};
    hero.isComing = client.OfRole<SampleHero>().isOut;
    hero.actsAt = Now() + 500;
}

void OnLeaves(Client& client)
{
    if (const std::shared_ptr<Session> hero = std::exchange(client.Get<Companion>().session, nullptr))
        Vanish(client.Server(), PartOf<Visitor>(hero->parts));
}

// ---- What he does

void Step(Client& client, PlayerAppearNtf64& look, int x, int y)
{
    const auto towards = [](int from, int to) { return from + (to > from) - (to < from); };
    const LivingMap::Place next{towards(int(look.dst_x), x), towards(int(look.dst_y), y)};
    TellHere(client, LivingMap::Go(look.player_guid, look, next, move_run));
}

// The first one that is on, else a plain blow.
u16 ChooseSkill(Client& client)
{
    const std::vector<u16>& off = client.OfRole<SampleHero>().off;
    for (const auto& [id, row] : SkillDBMgr::Instance().Data())
        if (row->Job == job_warrior && row->Level == 1 && row->HeroOrMasterPanel >= 2)
            return std::ranges::count(off, u16(row->Linkage)) ? Blows::kPlain : id;
    return Blows::kPlain;
}

void Strike(Client& client, LivingMap& life, const PlayerAppearNtf64& look, u64 creature)
{
    const u16 skill = ChooseSkill(client);
    SpellNtf blow;
    blow.actor = look.player_guid;
    blow.id = skill;
    blow.target_x = u16(look.dst_x);
    blow.target_y = u16(look.dst_y);
    blow.targets = {creature};
    TellHere(client, blow);
    TellMap(client.Server(), client.Get<Visitor>().map,
            life.Hit({look.player_guid, client.session->role, look.name}, skill, creature,
                     int(12 + 3 * look.level + 6 * (skill != Blows::kPlain))));
    const AsHero speaks(client, client.Get<Companion>().session);
    Skills::Practise(client, skill);
}

// He was seen to be struck, and is seen to lie there.
void Fall(Client& client, Companion& hero)
{
    constexpr u8 kDead = 1;
    constexpr int kLies = 1500; // milliseconds
    PlayerAppearNtf64& look = LookOf(hero);
    if (std::exchange(look.status, kDead) == kDead) {
        Players::Tell(client, "阿苇倒下了，先回家歇着。菜单里点“英雄”再叫她。");
        return SendHome(client);
    }
    hero.actsAt = Now() + kLies;
    ObjDieNtf death;
    death.die_guid = look.player_guid;
    TellHere(client, death);
}

void Act(Client& client, Companion& hero)
{
    if (LookOf(hero).hp <= 0)
        return Fall(client, hero);
    constexpr int kNear = 2, kSight = 5, kStep = 300, kSwing = 1200; // tiles, and milliseconds
    hero.actsAt += kStep;                                            // he keeps his pace
    if (hero.actsAt <= Now())
        hero.actsAt = Now() + kStep;
    PlayerAppearNtf64& look = LookOf(hero);
    const Visitor& player = client.Get<Visitor>();
    if (PartOf<Visitor>(hero.session->parts).map != player.map)
        return Place(client, hero);
    if (std::exchange(hero.tellsState, false))
        client.Send(DummyStateSwitchAck{.dummy_guid = look.player_guid, .err_code = 0, .state = hero.state});
    if (const u32 level = LevelBeside(player.look); look.level != level) {
        look.level = level;
        const AsHero speaks(client, hero.session);
        Growth::Refresh(client);
    }
    const bool guards = hero.state == CLIENT_DUMMY_STATE_PROTECT;
    const int x = guards ? hero.guardX : int(player.look.dst_x), y = guards ? hero.guardY : int(player.look.dst_y);
    const auto distance = [&look](int toX, int toY) {
        return std::max(std::abs(toX - int(look.dst_x)), std::abs(toY - int(look.dst_y)));
    };
    LivingMap* const life = MapOf(client);
    if (life && (hero.state == CLIENT_DUMMY_STATE_FIGHT || guards) && distance(x, y) <= kSight) {
        const std::vector<u64> near = life->CreaturesAround(int(look.dst_x), int(look.dst_y), 1);
        const bool hasTarget = std::ranges::count(near, hero.target) > 0;
        if (!near.empty()) {
            Strike(client, *life, look, hasTarget ? hero.target : near.front());
            hero.actsAt = Now() + kSwing;
            return;
        }
        for (int sight = 2; sight <= kSight; ++sight)
            if (const auto seen = life->CreaturesAround(int(look.dst_x), int(look.dst_y), sight); !seen.empty())
                if (const auto place = life->PlaceOf(seen.front()))
                    return Step(client, look, place->first, place->second);
    }
    // He lets a player who walks go ahead, in place of stopping after each of his steps.
    hero.isBehind = hero.state != CLIENT_DUMMY_STATE_IDLE && distance(x, y) > (hero.isBehind ? 1 : kNear);
    if (hero.isBehind)
        Step(client, look, x, y);
}

void OnLives(GameServer& server)
{
    for (const auto& client : server.Clients()) {
        if (!client->IsInWorld())
            continue;
        Companion& hero = client->Get<Companion>();
        if (Now() < hero.actsAt)
            continue;
        if (hero.session)
            Act(*client, hero);
        else if (std::exchange(hero.isComing, false))
            Summon(*client);
    }
}

// ---- What the player asks

void OnState(Client& client, const DummyStateSwitchReq& request)
{
    Companion& hero = client.Get<Companion>();
    if (!hero.session)
        return;
    hero.state = request.state;
    client.OfRole<SampleHero>().holdsBack = request.state != CLIENT_DUMMY_STATE_FIGHT;
    hero.guardX = request.x;
    hero.guardY = request.y;
    client.Send(DummyStateSwitchAck{.dummy_guid = request.dummy_guid, .err_code = 0, .state = request.state});
}

void OnTarget(Client& client, const HeroLockTargetCmd& request)
{
    client.Get<Companion>().target = request.target_guid;
    client.Send(HeroLockTargetAck{request.hero_guid, request.target_guid, 0});
}

void OnSwitch(Client& client, const HeroSkillSwitchReq& request)
{
    const SkillDB* const row = SkillDBMgr::Instance().Get(request.skill_id);
    if (!row)
        return;
    std::vector<u16>& off = client.OfRole<SampleHero>().off;
    std::erase(off, u16(row->Linkage));
    if (request.disable)
        off.push_back(u16(row->Linkage));
    TellSwitches(client);
}

// From one bag into the other.
void OnMove(Client& client, const DummyItemMove& request)
{
    const std::shared_ptr<Session> hero = client.Get<Companion>().session;
    if (!hero)
        return;
    const bool isForHero = request.dst_guid == hero->role;
    const auto in = [&](bool heros, auto act) {
        if (!heros)
            return act();
        const AsHero speaks(client, hero);
        return act();
    };
    const auto thing = in(!isForHero, [&] { return Belongings::TakeWhole(client, request.item_guid); });
    if (!thing)
        return client.Refuse(ERR_ITEM_NOT_EXIST, request.item_guid);
    if (in(isForHero, [&] { return Belongings::PutAt(client, *thing, request.dst_site); }))
        return;
    in(!isForHero, [&] { Belongings::PutBack(client, *thing); });
    client.Refuse(ERR_ITEM_SPACE_FULL, isForHero ? hero->role : 0);
}

void OnPackage(Client& client, const DummyPackage& envelope)
{
    const std::shared_ptr<Session> hero = client.Get<Companion>().session;
    u16 numbers[2];
    if (!hero || envelope.dummy_guid != hero->role || envelope.package.size() < sizeof numbers)
        return;
    std::memcpy(numbers, envelope.package.data(), sizeof numbers);
    const Layout* const layout = Registry::Find(numbers[0], numbers[1]);
    const Layout* const his[] = {&ItemMove::kLayout, &ItemSplit::kLayout,  &ItemArrange::kLayout,  &ItemApply::kLayout,
                                 &ItemDrop::kLayout, &TitleApply::kLayout, &PlayerQueryEx::kLayout};
    if (std::ranges::count(his, layout) == 0) // gifts, letters and awards are for players
        return;
    AnyMessage message(*layout);
    std::string fault;
    if (!Decode(*layout, message.Get(), Bytes(envelope.package).subspan(sizeof numbers), &fault))
        return;
    if (Guard::Forbids(client, *layout)) // of the player, whose things he carries
        return;
    const AsHero speaks(client, hero);
    client.Server().Usual(client, message);
}

const Enter s_heroes{{
    .inWorld = {On(OnState), On(OnTarget), On(OnSwitch), On(OnMove), On(OnPackage)},
    .enters = OnEnters,
    .leaves = OnLeaves,
    .lives = OnLives,
}};

} // namespace

AsHero::AsHero(Client& client, std::shared_ptr<Session> hero)
    : m_client(client), m_player(std::exchange(client.session, std::move(hero)))
{
    client.hero = client.session->role;
}

AsHero::~AsHero()
{
    m_client.hero = 0;
    m_client.session = std::move(m_player);
}

const PlayerAppearNtf64* Heroes::Out(Client& client)
{
    Companion& hero = client.Get<Companion>();
    const bool isBeside = hero.session && PartOf<Visitor>(hero.session->parts).map == client.Get<Visitor>().map;
    return isBeside && LookOf(hero).hp > 0 ? &LookOf(hero) : nullptr;
}

// Who falls goes home.
bool Heroes::Bite(GameServer& server, const LivingMap::Bite& bite)
{
    if (!GUIDUtility::IS_DUMMY_GUID(bite.visitor))
        return false;
    for (const auto& client : server.Clients()) {
        Companion& hero = client->Get<Companion>();
        if (!client->IsInWorld() || !hero.session || hero.session->role != bite.visitor || LookOf(hero).hp <= 0)
            continue;
        PlayerAppearNtf64& look = LookOf(hero);
        const Visitor& own = PartOf<Visitor>(hero.session->parts);
        const MonsterDB* const row = MonsterDBMgr::Instance().Get(bite.kind);
        if (!row || Blows::Misses(int(row->Hit), own.dodge)) {
            constexpr u8 kMiss = 1;
            TellHere(*client, MissNtf{bite.creature, look.player_guid, Blows::kPlain, kMiss});
            continue;
        }
        const int force = Blows::Roll({int(row->MinPhyAtk), int(row->MaxPhyAtk)});
        AttrShowNtfEx64 hit;
        hit.actor = bite.creature;
        hit.skill_id = Blows::kPlain;
        hit.target = look.player_guid;
        hit.target_hp_ref = -std::min<i64>(look.hp, Blows::Through(force, own.defence));
        hit.target_hp = look.hp += hit.target_hp_ref;
        hit.target_mp = look.mp;
        TellHere(*client, hit);
        if (look.hp <= 0)
            hero.actsAt = Now() + Blows::LandsAfter(Blows::kPlain);
    }
    return true;
}

std::optional<std::string> Heroes::Answer(Client& client, const std::string& script, const std::string& function)
{
    if (script != "hero" || !client.IsInWorld())
        return std::nullopt;
    function == "summon" ? Summon(client) : SendHome(client);
    return "";
}

} // namespace sample
