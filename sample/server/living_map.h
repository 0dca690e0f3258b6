// Life on a map: its people stand at their places, guests stroll, ride and look around, and where the grass is high
// creatures roam, are hunted, fall, vanish and come back. It says what a game server would tell of it. The same every
// time, so that what a client understood can be compared with it.
#pragma once

#include "game/data/skill_tables.h"
#include "game/protocol/appearance_messages.h"
#include "game/protocol/codec.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/map_messages.h"
#include "game/protocol/role_messages.h"
#include "game/scene/tile.h"
#include "game/util/guid_utility.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdint>
#include <functional>
#include <optional>
#include <random>
#include <utility>
#include <vector>

namespace sample {

class LivingMap {
public:
    static constexpr int kStep = 100; // milliseconds

    struct Place {
        int x, y;
        bool operator==(const Place&) const = default;
        int Distance(Place other) const { return std::max(std::abs(x - other.x), std::abs(y - other.y)); }
    };
    struct Ground {
        Place from, size;
    };
    struct Person {
        uint16_t id;
        int x, y, direction;
    };
    // Creatures of one kind that keep to a place.
    struct Herd {
        uint16_t kind;
        Ground ground;
        int rests = 60;     // steps until a fallen one is back
        int firstRests = 0; // until the first ones come
        int count = 0;      // beside those that are dealt out to all herds
        int sees = 0;       // tiles; they go for whoever comes so near. 0: only for who strikes them
        bool hasLeft = false;
    };
    struct Plan {
        std::vector<Person> people;
        Ground square; // for guests who don't hunt
        std::vector<Herd> herds;
        std::function<bool(Place)> isOpen; // everywhere when it is left out
    };

    LivingMap(Plan plan, int guests, int creatures) : m_plan(std::move(plan))
    {
        for (int i = 0; i < guests; ++i)
            m_guests.push_back(NewGuest(i));
        for (size_t herd = 0; herd < m_plan.herds.size(); ++herd) {
            const int dealt = (creatures + int(m_plan.herds.size() - 1 - herd)) / int(m_plan.herds.size());
            for (int i = 0; i < m_plan.herds[herd].count + dealt; ++i)
                m_creatures.push_back(NewCreature(herd));
        }
        for (Creature& creature : m_creatures)
            if (const int rests = m_plan.herds[creature.herd].firstRests) {
                creature.isThere = creature.isAlive = false;
                creature.freeAt = rests;
            }
    }

    // Who is there, for someone who comes.
    std::vector<protocol::AnyMessage> Show()
    {
        m_told.clear();
        for (const Person& person : m_plan.people) {
            protocol::NPCAppearNtf look;
            look.npc_guid = Id(E_OBJ_NPC, person.id);
            look.template_id = person.id;
            look.dst_x = uint16_t(person.x);
            look.dst_y = uint16_t(person.y);
            look.dir = uint8_t(person.direction);
            Tell(look);
        }
        for (const Guest& guest : m_guests)
            Tell(guest.look);
        for (const Creature& creature : m_creatures)
            if (creature.isThere)
                Tell(creature.look);
        for (const Servant& servant : m_servants)
            Tell(servant.look);
        for (const Thing& thing : m_things) {
            protocol::ItemAppearNtf5 look = thing.look;
            look.is_drop = 0; // it lies there already
            Tell(look);
        }
        return std::move(m_told);
    }

    // Someone who isn't the market's own. Creatures that he has struck go for him.
    struct Visitor {
        uint64_t id = 0;
        int x = 0, y = 0;
    };
    struct Bite {
        uint64_t creature, visitor;
        uint16_t kind;
    };

    // What happens next.
    std::vector<protocol::AnyMessage> Step(std::vector<Visitor> visitors = {}, std::vector<Bite>* bites = nullptr)
    {
        m_told.clear();
        m_visitors = std::move(visitors);
        m_bites = bites;
        ++m_now;
        for (Guest& guest : m_guests)
            if (m_now >= guest.freeAt)
                guest.hunts ? Hunt(guest) : Stroll(guest);
        for (Creature& creature : m_creatures)
            if (m_now >= creature.freeAt)
                Roam(creature);
        for (Servant& servant : m_servants)
            if (m_now >= servant.freeAt)
                Serve(servant);
        std::erase_if(m_servants, [](const Servant& servant) { return servant.master == 0; });
        ForgetThings();
        return std::move(m_told);
    }

    // Creatures that come until they are sent away, with all who were invited.
    void Invite(const Herd& herd)
    {
        std::erase_if(m_creatures, [&](const Creature& one) { return m_plan.herds[one.herd].hasLeft; });
        for (Guest& guest : m_guests)
            guest.prey = SIZE_MAX; // what was there has moved up
        m_firstInvited = std::min(m_firstInvited, m_plan.herds.size());
        m_plan.herds.push_back(herd);
        for (int i = 0; i < herd.count; ++i) {
            Creature& creature = m_creatures.emplace_back(NewCreature(m_plan.herds.size() - 1));
            creature.isThere = creature.isAlive = false;
        }
    }

    void SendAway()
    {
        for (size_t i = m_firstInvited; i < m_plan.herds.size(); ++i)
            m_plan.herds[i].hasLeft = true;
    }

    // A companion, who goes for whatever goes for its master, and vanishes with him.
    std::vector<protocol::AnyMessage> Summon(const Visitor& master, const std::string& name, uint16_t kind, int hp)
    {
        m_told.clear();
        for (Servant& servant : m_servants)
            if (servant.master == master.id)
                Dismiss(servant);
        std::erase_if(m_servants, [](const Servant& servant) { return servant.master == 0; });
        Servant& servant = m_servants.emplace_back();
        servant.master = master.id;
        servant.freeAt = m_now + 5;
        servant.look.monster_guid = Id(E_OBJ_MONSTER, ++m_lastCreature);
        servant.look.template_id = kind;
        servant.look.master_name = name;
        servant.look.dst_x = master.x;
        servant.look.dst_y = master.y;
        servant.look.cur_hp = servant.look.max_hp = hp;
        servant.look.move_speed = 300;
        servant.look.attack_speed = 1200;
        Tell(servant.look);
        return std::move(m_told);
    }

    // Who has felled what since the last question.
    struct Kill {
        uint64_t hunter;
        uint16_t kind;
    };
    std::vector<Kill> TakeKills() { return std::exchange(m_kills, {}); }

    // The living ones so near to a place.
    std::vector<uint64_t> CreaturesAround(int x, int y, int distance) const
    {
        std::vector<uint64_t> found;
        for (const Creature& creature : m_creatures)
            if (creature.isThere && creature.isAlive &&
                Place{x, y}.Distance({creature.look.dst_x, creature.look.dst_y}) <= distance)
                found.push_back(creature.look.monster_guid);
        return found;
    }
    // The thing that lies on top of the others there; none when there is none that the role may have, and has room for.
    std::optional<protocol::ItemAppearNtf5> Take(uint64_t role, int x, int y,
                                                 const std::function<bool(uint16_t kind, uint64_t guid)>& hasRoom)
    {
        for (size_t i = m_things.size(); i-- > 0;) {
            const protocol::ItemAppearNtf5 look = m_things[i].look;
            const uint64_t owner = uint64_t(look.reserve_values[0]) << 32 | look.reserve_values[1];
            const bool isProtected = m_now < m_things[i].goneAt - 200;
            if (look.dst_x != x || look.dst_y != y || (isProtected && owner != role) ||
                !hasRoom(look.template_id, look.item_guid))
                continue;
            m_things.erase(m_things.begin() + ptrdiff_t(i));
            return look;
        }
        return std::nullopt;
    }

    // Who throws a thing away may take it back first.
    std::vector<protocol::AnyMessage> Throw(uint64_t thing, uint64_t role, uint16_t kind, int x, int y)
    {
        m_told.clear();
        AddThing(thing, role, kind, 0, x, y);
        return std::move(m_told);
    }

    // Whose hand it is, and whose prey.
    struct Hunter {
        uint64_t actor, owner;
        const std::string& name;
    };
    // A hit by a visitor, whose spell has been told: a miss when it does no damage. Nothing for one that isn't there
    // any more.
    std::vector<protocol::AnyMessage> Hit(const Hunter& hunter, uint16_t skill, uint64_t target, int damage)
    {
        m_told.clear();
        for (Creature& creature : m_creatures)
            if (creature.look.monster_guid == target && creature.isAlive && creature.isThere) {
                creature.enemy = hunter.actor;
                Hurt(hunter, skill, creature, damage, Roll(5) == 0);
            }
        return std::move(m_told);
    }
    // Milliseconds until the players have seen the blow land, or the bolt.
    static int LandsAfter(uint16_t skill)
    {
        constexpr int kBlow = 600, kBolt = 900, kArm = 2; // the last one in tiles
        const SkillDB* const row = SkillDBMgr::Instance().Get(skill);
        return row && row->MaxCastDistance > kArm ? kBolt : kBlow;
    }

    // Its row among the monsters; 0 when it isn't here.
    uint16_t KindOf(uint64_t creature) const
    {
        const auto found =
            std::ranges::find(m_creatures, creature, [](const Creature& one) { return one.look.monster_guid; });
        return found == m_creatures.end() ? uint16_t() : uint16_t(found->look.template_id);
    }

    // Of a living creature.
    std::optional<std::pair<int, int>> PlaceOf(uint64_t creature) const
    {
        for (const Creature& one : m_creatures)
            if (one.look.monster_guid == creature && one.isThere && one.isAlive)
                return std::pair(int(one.look.dst_x), int(one.look.dst_y));
        return std::nullopt;
    }

    // None when there is no such guest.
    template <class Test>
    const protocol::PlayerAppearNtf64* FindGuest(Test test) const
    {
        const auto found = std::ranges::find_if(m_guests, test, &Guest::look);
        return found == m_guests.end() ? nullptr : &found->look;
    }

    template <class Call>
    void ForGuests(Call call) const
    {
        for (const Guest& guest : m_guests)
            call(guest.look);
    }

    // Seconds until one of that kind is back; 0 when one is there, none when this is no place for them.
    std::optional<int> ComesBackIn(uint16_t kind) const
    {
        std::optional<int64_t> steps;
        for (const Creature& creature : m_creatures)
            if (m_plan.herds[creature.herd].kind == kind) {
                const int64_t own = creature.isThere ? 0 : std::max<int64_t>(creature.freeAt - m_now, 0);
                steps = std::min(steps.value_or(own), own);
            }
        return steps ? std::optional(int(*steps * kStep / 1000)) : std::nullopt;
    }

    static uint64_t Id(EObjType kind, uint64_t number) { return uint64_t(kind) << 60 | number; }

    // Whoever looks so stands there now, and faces the way that he has come. Answers what the others hear of it.
    template <class Look>
    static protocol::MoveNtf Go(uint64_t id, Look& look, Place to, uint8_t type)
    {
        const ServerTile from{int32_t(look.dst_x), int32_t(look.dst_y)};
        if (to != Place{from.x, from.y})
            look.dir = Direction8::GetServerDirection(from, {to.x, to.y});
        look.dst_x = decltype(look.dst_x)(to.x);
        look.dst_y = decltype(look.dst_y)(to.y);
        protocol::MoveNtf move;
        move.guid = id;
        move.type = type;
        move.dst_x = uint16_t(to.x);
        move.dst_y = uint16_t(to.y);
        return move;
    }

private:
    static constexpr uint16_t kBlow = 25; // of all who carry nothing better

    struct Guest {
        protocol::PlayerAppearNtf64 look; // as he is now
        Place goal;
        int64_t freeAt = 0; // step
        bool hunts = false;
        size_t prey = SIZE_MAX;
    };
    struct Creature {
        protocol::MonsterAppearNtf64Mobile look;
        Place goal;
        int64_t freeAt = 0;
        size_t herd = 0;
        bool isThere = true, isAlive = true;
        uint64_t enemy = 0; // a visitor who struck it
        int64_t bitesAt = 0;
        std::optional<Kill> fallsTo; // the last blow is under way
        protocol::ObjDieNtf death;
    };

    struct Servant {
        protocol::MonsterAppearNtf64Mobile look;
        uint64_t master = 0; // none any more when it has vanished
        bool isBehind = false;
        int64_t freeAt = 0;
    };

    struct Thing {
        protocol::ItemAppearNtf5 look;
        int64_t goneAt = 0;
    };

    template <class T>
    void Tell(T message)
    {
        protocol::SetCounts(message);
        *m_told.emplace_back(T::kLayout).template As<T>() = std::move(message);
    }
    int Roll(int below) { return int(m_random() % uint32_t(below)); }
    static int64_t Steps(int milliseconds) { return std::max(1, milliseconds / kStep); }

    bool IsOpen(Place place) const { return !m_plan.isOpen || m_plan.isOpen(place); }
    // Nobody stands in a player.
    bool IsTaken(Place place) const
    {
        return std::ranges::any_of(m_visitors, [&](const Visitor& one) { return Place{one.x, one.y} == place; });
    }
    Place Any(const Ground& ground)
    {
        constexpr int kTries = 20;
        Place place{};
        for (int i = 0; i < kTries; ++i)
            if (place = {ground.from.x + Roll(ground.size.x), ground.from.y + Roll(ground.size.y)}; IsOpen(place))
                break;
        return place;
    }

    Guest NewGuest(int i)
    {
        constexpr const char* kNames[] = {"阿澈", "小棠", "老白", "闻溪", "桨声", "夜渡人", "芦花"};
        constexpr const char* kFamilies[] = {"", "守灯人", "晚归船"};
        constexpr uint16_t kWeapons[] = {0, 101, 102, 103}, kClothes[] = {0, 111, 112};
        Guest guest;
        guest.hunts = i % 4 == 0;
        protocol::PlayerAppearNtf64& look = guest.look;
        look.player_guid = Id(E_OBJ_PLAYER, uint64_t(0x10000 + i));
        look.name =
            i < int(std::size(kNames)) ? kNames[i] : fmt::format("{}{}", kNames[size_t(i) % std::size(kNames)], i);
        look.gender = uint8_t(1 + i % 2);
        look.job = uint8_t(1 + i % 3);
        look.level = uint32_t(1 + Roll(40));
        look.family_name = kFamilies[i % 3];
        const Place place = Any(guest.hunts ? m_plan.herds.front().ground : m_plan.square);
        look.dst_x = uint16_t(place.x);
        look.dst_y = uint16_t(place.y);
        look.dir = uint8_t(Roll(8));
        look.body = kClothes[Roll(3)];
        look.weapon = kWeapons[guest.hunts ? 1 + Roll(3) : Roll(4)];
        look.hair = uint16_t(1 + Roll(2));
        look.hp = look.max_hp = 200 + 20 * look.level;
        look.mp = look.max_mp = 100;
        look.move_speed = 400;
        look.attack_speed = 1200;
        look.reserve_values = {0, 1};
        guest.goal = place;
        guest.freeAt = Roll(10);
        return guest;
    }

    Creature NewCreature(size_t herd)
    {
        struct Kind {
            int hp, moveSpeed, attackSpeed;
        };
        constexpr Kind kKinds[] = {{60, 900, 1800},    {30, 500, 1400},  {140, 400, 1200},
                                   {6000, 1400, 2400}, {900, 900, 1800}, {700, 300, 1200}};
        const Kind& kind = kKinds[m_plan.herds[herd].kind - 1]; // as in monster.xml; who moves does so in whole steps
        Creature creature;
        creature.herd = herd;
        protocol::MonsterAppearNtf64Mobile& look = creature.look;
        look.monster_guid = Id(E_OBJ_MONSTER, ++m_lastCreature);
        look.template_id = m_plan.herds[herd].kind;
        creature.goal = Any(m_plan.herds[herd].ground);
        look.dst_x = creature.goal.x;
        look.dst_y = creature.goal.y;
        look.dir = uint8_t(Roll(8));
        look.cur_hp = look.max_hp = kind.hp;
        look.move_speed = uint16_t(kind.moveSpeed);
        look.attack_speed = uint16_t(kind.attackSpeed);
        creature.freeAt = m_now + Roll(30);
        return creature;
    }

    // One tile on the way to `goal`, around a corner when it has to be. Answers whether there is one.
    template <class Look>
    bool Walk(uint64_t id, Look& look, Place goal, bool runs)
    {
        const auto sign = [](int value) { return (value > 0) - (value < 0); };
        const int x = look.dst_x, y = look.dst_y, dx = sign(goal.x - x), dy = sign(goal.y - y);
        const Place steps[] = {{x + dx, y + dy}, {x + dx, y}, {x, y + dy}};
        const auto step = std::ranges::find_if(steps, [&](Place place) {
            return place != Place{x, y} && IsOpen(place) && !IsTaken(place);
        });
        if (step == std::end(steps))
            return false;
        Tell(Go(id, look, *step, runs));
        return true;
    }

    void Stroll(Guest& guest)
    {
        protocol::PlayerAppearNtf64& look = guest.look;
        if (guest.goal != Place{look.dst_x, look.dst_y}) {
            const bool runs = look.mount || look.level % 3 == 0;
            if (!Walk(look.player_guid, look, guest.goal, runs))
                guest.goal = {look.dst_x, look.dst_y};
            guest.freeAt = m_now + Steps(look.move_speed * (runs ? 1 : 2));
            return;
        }
        guest.freeAt = m_now + 5 + Roll(40);
        switch (Roll(5)) {
        case 0: {
            protocol::TurnNtf turn;
            turn.guid = look.player_guid;
            turn.dir = look.dir = uint8_t(Roll(8));
            return Tell(turn);
        }
        case 1: {
            constexpr uint16_t kEgret = 118;
            look.mount = look.mount ? 0 : kEgret;
            protocol::RoleAppNtf2 change;
            change.player_guid = look.player_guid;
            change.hair = look.hair;
            change.body = look.body;
            change.weapon = look.weapon;
            change.mount = look.mount;
            return Tell(change);
        }
        default:
            guest.goal = Any(m_plan.square);
        }
    }

    void Hunt(Guest& hunter)
    {
        protocol::PlayerAppearNtf64& look = hunter.look;
        const Place place{look.dst_x, look.dst_y};
        if (hunter.prey == SIZE_MAX || !m_creatures[hunter.prey].isAlive) {
            hunter.prey = SIZE_MAX;
            int nearest = INT32_MAX;
            for (size_t i = 0; i < m_creatures.size(); ++i) {
                const Creature& creature = m_creatures[i];
                const int distance = place.Distance({creature.look.dst_x, creature.look.dst_y});
                if (creature.isAlive && distance < nearest) {
                    nearest = distance;
                    hunter.prey = i;
                }
            }
            hunter.freeAt = m_now + 5;
            return;
        }
        Creature& prey = m_creatures[hunter.prey];
        const Place there{prey.look.dst_x, prey.look.dst_y};
        if (place.Distance(there) > 1) {
            Walk(look.player_guid, look, there, true);
            hunter.freeAt = m_now + Steps(look.move_speed);
            return;
        }
        hunter.freeAt = m_now + Steps(look.attack_speed);
        Strike({look.player_guid, look.player_guid, look.name}, prey);
    }

    // The blow itself, as all see it.
    void Swing(uint64_t actor, uint64_t target, Place there)
    {
        protocol::SpellNtf spell;
        spell.actor = actor;
        spell.id = kBlow;
        spell.target_x = uint16_t(there.x);
        spell.target_y = uint16_t(there.y);
        spell.targets = {target};
        Tell(spell);
    }

    void Strike(const Hunter& hunter, Creature& prey)
    {
        prey.freeAt = m_now + 10; // it stands and is struck
        Swing(hunter.actor, prey.look.monster_guid, {prey.look.dst_x, prey.look.dst_y});
        const bool isGreat = Roll(5) == 0;
        Hurt(hunter, kBlow, prey, 12 + Roll(20) + 20 * isGreat, isGreat);
    }

    void Hurt(const Hunter& hunter, uint16_t skill, Creature& prey, int damage, bool isGreat)
    {
        protocol::AttrShowNtfEx64 hit;
        hit.actor = hunter.actor;
        hit.skill_id = skill;
        hit.target = prey.look.monster_guid;
        hit.type = isGreat;
        hit.target_hp_ref = -std::min<int64_t>(prey.look.cur_hp, damage);
        hit.target_hp = prey.look.cur_hp += hit.target_hp_ref;
        Tell(hit);
        if (prey.look.cur_hp > 0)
            return;
        prey.isAlive = false;
        prey.freeAt = m_now + Steps(LandsAfter(skill));
        prey.fallsTo = Kill{hunter.owner, uint16_t(prey.look.template_id)};
        prey.death.die_guid = prey.look.monster_guid;
        prey.death.kill_guid = hunter.actor;
        prey.death.kill_name = hunter.name;
    }

    void Fall(Creature& prey)
    {
        const Kill kill = *std::exchange(prey.fallsTo, std::nullopt);
        Tell(prey.death);
        prey.freeAt = m_now + 20;
        m_kills.push_back(kill);
        Drop(kill.hunter, prey);
    }

    void Dismiss(Servant& servant)
    {
        protocol::ObjDisappearNtf gone;
        gone.obj_guid = servant.look.monster_guid;
        Tell(gone);
        servant.master = 0;
    }

    void Serve(Servant& servant)
    {
        constexpr int kSees = 9; // tiles
        protocol::MonsterAppearNtf64Mobile& look = servant.look;
        const auto master = std::ranges::find(m_visitors, servant.master, &Visitor::id);
        if (master == m_visitors.end())
            return Dismiss(servant);
        const Place here{look.dst_x, look.dst_y};
        Creature* prey = nullptr;
        int nearest = kSees;
        for (Creature& creature : m_creatures)
            if (const int distance = here.Distance({creature.look.dst_x, creature.look.dst_y});
                creature.enemy == servant.master && creature.isAlive && distance < nearest) {
                nearest = distance;
                prey = &creature;
            }
        if (prey && nearest <= 1) {
            servant.freeAt = m_now + Steps(look.attack_speed);
            return Strike({look.monster_guid, servant.master, look.master_name}, *prey);
        }
        const Place goal = prey ? Place{prey->look.dst_x, prey->look.dst_y} : Place{master->x, master->y};
        // Faster than a master who walks, it lets him go ahead, in place of stopping after each of his steps.
        servant.isBehind = here.Distance(goal) > (prey || servant.isBehind ? 1 : 2);
        if (servant.isBehind)
            Walk(look.monster_guid, look, goal, true);
        servant.freeAt = m_now + Steps(look.move_speed);
    }

    // Coins, more from those that were harder to fell, and what the creature is hunted for. For a while it is the
    // hunter's; the map's own pick it up soon.
    void Drop(uint64_t actor, const Creature& prey)
    {
        const bool isGuest =
            std::ranges::any_of(m_guests, [&](const Guest& guest) { return guest.look.player_guid == actor; });
        constexpr uint16_t kCoins = 65531, kSpoils[] = {301, 302, 303, 304, 305, 306};
        const int amount = 1 + Roll(int(prey.look.max_hp) / 10);
        for (const auto& [kind, number] :
             {std::pair(kCoins, amount), std::pair(kSpoils[prey.look.template_id - 1], 0)}) {
            if (Roll(3) != 0) {
                AddThing(Id(E_OBJ_ITEM, ++m_lastThing), actor, kind, number, prey.look.dst_x, prey.look.dst_y);
                if (isGuest)
                    m_things.back().goneAt = m_now + 15;
            }
        }
    }

    void AddThing(uint64_t guid, uint64_t owner, uint16_t kind, int number, int x, int y)
    {
        Thing& thing = m_things.emplace_back();
        thing.goneAt = m_now + 300;
        thing.look.item_guid = guid;
        thing.look.template_id = kind;
        thing.look.skill_id = uint16_t(number);
        thing.look.dst_x = uint16_t(x);
        thing.look.dst_y = uint16_t(y);
        thing.look.is_drop = 1;
        thing.look.reserve_values = {uint32_t(owner >> 32), uint32_t(owner), 10};
        Tell(thing.look);
    }

    void ForgetThings()
    {
        std::erase_if(m_things, [this](const Thing& thing) {
            if (m_now < thing.goneAt)
                return false;
            protocol::ObjDisappearNtf gone;
            gone.obj_guid = thing.look.item_guid;
            Tell(gone);
            return true;
        });
    }

    void Vanish(Creature& creature)
    {
        protocol::ObjDisappearNtf gone;
        gone.obj_guid = creature.look.monster_guid;
        Tell(gone);
        creature.isThere = creature.isAlive = false;
    }

    void Roam(Creature& creature)
    {
        protocol::MonsterAppearNtf64Mobile& look = creature.look;
        const Herd& herd = m_plan.herds[creature.herd];
        if (herd.hasLeft && !creature.fallsTo) {
            if (creature.isThere)
                Vanish(creature);
            creature.freeAt = INT64_MAX;
            return;
        }
        if (!creature.isThere) {
            creature = NewCreature(creature.herd);
            return Tell(creature.look);
        }
        if (creature.fallsTo)
            return Fall(creature);
        if (!creature.isAlive) {
            Vanish(creature);
            creature.freeAt = m_now + herd.rests;
            return;
        }
        if (creature.enemy == 0 && herd.sees > 0)
            for (const Visitor& visitor : m_visitors)
                if (Place{look.dst_x, look.dst_y}.Distance({visitor.x, visitor.y}) <= herd.sees)
                    creature.enemy = visitor.id;
        if (creature.enemy != 0 && Chase(creature))
            return;
        if (creature.goal != Place{look.dst_x, look.dst_y}) {
            if (!Walk(look.monster_guid, look, creature.goal, true))
                creature.goal = {look.dst_x, look.dst_y};
            creature.freeAt = m_now + Steps(look.move_speed);
            return;
        }
        const Place goal = Any(herd.ground);
        creature.goal = {std::clamp(goal.x, look.dst_x - 4, look.dst_x + 4),
                         std::clamp(goal.y, look.dst_y - 4, look.dst_y + 4)};
        creature.freeAt = m_now + 10 + Roll(60);
    }

    // After whoever struck it, as long as he is near. Those that go for passers-by don't leave their ground for them.
    bool Chase(Creature& creature)
    {
        constexpr int kGivesUp = 12, kLeaves = 4; // tiles
        protocol::MonsterAppearNtf64Mobile& look = creature.look;
        const auto enemy = std::ranges::find(m_visitors, creature.enemy, &Visitor::id);
        const Place here{look.dst_x, look.dst_y};
        const auto& [from, size] = m_plan.herds[creature.herd].ground;
        const Place home{std::clamp(here.x, from.x, from.x + size.x), std::clamp(here.y, from.y, from.y + size.y)};
        const bool isFar = m_plan.herds[creature.herd].sees > 0 && here.Distance(home) > kLeaves;
        const int distance = enemy == m_visitors.end() || isFar ? kGivesUp : here.Distance({enemy->x, enemy->y});
        if (distance >= kGivesUp) {
            creature.enemy = 0;
            creature.goal = here;
            return false;
        }
        if (distance > 1) {
            Walk(look.monster_guid, look, {enemy->x, enemy->y}, true);
            creature.freeAt = m_now + Steps(look.move_speed);
        } else if (m_now >= creature.bitesAt) {
            creature.bitesAt = m_now + Steps(look.attack_speed);
            Swing(look.monster_guid, enemy->id, {enemy->x, enemy->y});
            if (m_bites)
                m_bites->push_back({look.monster_guid, enemy->id, look.template_id});
        }
        return true;
    }

    Plan m_plan;
    size_t m_firstInvited = SIZE_MAX; // among its herds
    std::mt19937 m_random{2026};
    std::vector<Visitor> m_visitors;
    std::vector<Bite>* m_bites = nullptr; // of this step
    std::vector<Guest> m_guests;
    std::vector<Creature> m_creatures;
    std::vector<Servant> m_servants;
    std::vector<Kill> m_kills;
    uint64_t m_lastCreature = 0x20000;
    std::vector<Thing> m_things; // on the ground
    uint64_t m_lastThing = 0;
    int64_t m_now = 0; // steps since the beginning
    std::vector<protocol::AnyMessage> m_told;
};

} // namespace sample
