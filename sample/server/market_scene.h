// An afternoon on the market of 苇桥镇: its people stand at their stalls, guests stroll, ride and look around, and in
// the meadow by the river some hunt creatures, which fall, vanish and come back. It says what a game server would tell
// of it. The same every time, so that what a client understood can be compared with it.
#pragma once

#include "game/protocol/appearance_messages.h"
#include "game/protocol/codec.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/map_messages.h"
#include "game/protocol/role_messages.h"
#include "game/util/guid_utility.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdint>
#include <optional>
#include <random>
#include <utility>
#include <vector>

namespace sample {

class Market {
public:
    static constexpr int kStep = 100; // milliseconds
    static constexpr const char* kMap = "reed_town";

    Market(int guests, int creatures)
    {
        for (int i = 0; i < guests; ++i)
            m_guests.push_back(NewGuest(i));
        for (int i = 0; i < creatures; ++i)
            m_creatures.push_back(NewCreature());
    }

    // Who is there, for someone who comes.
    std::vector<protocol::AnyMessage> Show()
    {
        m_told.clear();
        for (const protocol::NPCAppearNtf& person : People())
            Tell(person);
        for (const Guest& guest : m_guests)
            Tell(guest.look);
        for (const Creature& creature : m_creatures)
            if (creature.isThere)
                Tell(creature.look);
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
        int damage;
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
        ForgetThings();
        return std::move(m_told);
    }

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
    // The thing that lies on top of the others there; none when there is none that the role may have.
    std::optional<protocol::ItemAppearNtf5> Take(uint64_t role, int x, int y)
    {
        for (size_t i = m_things.size(); i-- > 0;) {
            const protocol::ItemAppearNtf5 look = m_things[i].look;
            const uint64_t owner = uint64_t(look.reserve_values[0]) << 32 | look.reserve_values[1];
            const bool isProtected = m_now < m_things[i].goneAt - 200;
            if (look.dst_x != x || look.dst_y != y || (isProtected && owner != role))
                continue;
            m_things.erase(m_things.begin() + ptrdiff_t(i));
            return look;
        }
        return std::nullopt;
    }

    // A hit by a visitor, whose spell has been told. Nothing for one that isn't there any more.
    std::vector<protocol::AnyMessage> Hit(uint64_t actor, const std::string& name, uint16_t skill, uint64_t target,
                                          int damage)
    {
        m_told.clear();
        for (Creature& creature : m_creatures)
            if (creature.look.monster_guid == target && creature.isAlive && creature.isThere) {
                creature.enemy = actor;
                Hurt(actor, name, skill, creature, damage, Roll(5) == 0);
            }
        return std::move(m_told);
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

    static uint64_t Id(EObjType kind, uint64_t number) { return uint64_t(kind) << 60 | number; }

private:
    struct Place {
        int x, y;
        bool operator==(const Place&) const = default;
        int Distance(Place other) const { return std::max(std::abs(x - other.x), std::abs(y - other.y)); }
    };
    struct Ground {
        Place from, size;
        Place Any(Market& market) const { return {from.x + market.Roll(size.x), from.y + market.Roll(size.y)}; }
    };
    static constexpr Ground kSquare{{46, 41}, {28, 19}}, kMeadow{{18, 62}, {38, 13}};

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
        bool isThere = true, isAlive = true;
        uint64_t enemy = 0; // a visitor who struck it
        int64_t bitesAt = 0;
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

    // They stand as npc_gen.xml has them.
    static std::vector<protocol::NPCAppearNtf> People()
    {
        constexpr uint16_t kPeople[][4] = {{1, 60, 48, 4},  {2, 42, 58, 2},   {3, 76, 58, 6}, {4, 42, 40, 2},
                                           {5, 76, 40, 6},  {6, 60, 78, 0},   {7, 52, 66, 4}, {9, 66, 72, 0},
                                           {10, 88, 50, 6}, {11, 100, 50, 2}, {12, 56, 60, 4}};
        std::vector<protocol::NPCAppearNtf> people;
        for (const auto& [id, x, y, direction] : kPeople) {
            protocol::NPCAppearNtf& person = people.emplace_back();
            person.npc_guid = Id(E_OBJ_NPC, id);
            person.template_id = id;
            person.dst_x = x;
            person.dst_y = y;
            person.dir = uint8_t(direction);
        }
        return people;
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
        const Place place = (guest.hunts ? kMeadow : kSquare).Any(*this);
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

    Creature NewCreature()
    {
        struct Kind {
            uint16_t id;
            int hp, moveSpeed, attackSpeed;
        };
        constexpr Kind kKinds[] = {{1, 60, 900, 1800}, {2, 30, 500, 1400}, {3, 140, 450, 1200}}; // as in monster.xml
        const Kind& kind = kKinds[Roll(3)];
        Creature creature;
        protocol::MonsterAppearNtf64Mobile& look = creature.look;
        look.monster_guid = Id(E_OBJ_MONSTER, ++m_lastCreature);
        look.template_id = kind.id;
        creature.goal = kMeadow.Any(*this);
        look.dst_x = creature.goal.x;
        look.dst_y = creature.goal.y;
        look.dir = uint8_t(Roll(8));
        look.cur_hp = look.max_hp = kind.hp;
        look.move_speed = uint16_t(kind.moveSpeed);
        look.attack_speed = uint16_t(kind.attackSpeed);
        creature.freeAt = m_now + Roll(30);
        return creature;
    }

    // One tile on the way to `goal`.
    template <class Look>
    void Walk(uint64_t id, Look& look, Place goal, bool runs)
    {
        const auto sign = [](int value) { return (value > 0) - (value < 0); };
        look.dst_x = decltype(look.dst_x)(look.dst_x + sign(goal.x - look.dst_x));
        look.dst_y = decltype(look.dst_y)(look.dst_y + sign(goal.y - look.dst_y));
        protocol::MoveNtf move;
        move.guid = id;
        move.type = runs;
        move.dst_x = uint16_t(look.dst_x);
        move.dst_y = uint16_t(look.dst_y);
        Tell(move);
    }

    void Stroll(Guest& guest)
    {
        protocol::PlayerAppearNtf64& look = guest.look;
        if (guest.goal != Place{look.dst_x, look.dst_y}) {
            const bool runs = look.mount || look.level % 3 == 0;
            Walk(look.player_guid, look, guest.goal, runs);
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
            guest.goal = kSquare.Any(*this);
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
        Strike(look.player_guid, look.name, prey);
    }

    void Strike(uint64_t actor, const std::string& name, Creature& prey)
    {
        constexpr uint16_t kBlow = 25;
        const Place there{prey.look.dst_x, prey.look.dst_y};
        prey.freeAt = m_now + 10; // it stands and is struck
        protocol::SpellNtf spell;
        spell.actor = actor;
        spell.id = kBlow;
        spell.target_x = uint16_t(there.x);
        spell.target_y = uint16_t(there.y);
        spell.targets = {prey.look.monster_guid};
        Tell(spell);
        const bool isGreat = Roll(5) == 0;
        Hurt(actor, name, kBlow, prey, 12 + Roll(20) + 20 * isGreat, isGreat);
    }

    void Hurt(uint64_t actor, const std::string& name, uint16_t skill, Creature& prey, int damage, bool isGreat)
    {
        protocol::AttrShowNtfEx64 hit;
        hit.actor = actor;
        hit.skill_id = skill;
        hit.target = prey.look.monster_guid;
        hit.type = isGreat;
        hit.target_hp_ref = -std::min<int64_t>(prey.look.cur_hp, damage);
        hit.target_hp = prey.look.cur_hp += hit.target_hp_ref;
        Tell(hit);
        if (prey.look.cur_hp > 0)
            return;
        protocol::ObjDieNtf death;
        death.die_guid = prey.look.monster_guid;
        death.kill_guid = actor;
        death.kill_name = name;
        Tell(death);
        prey.isAlive = false;
        prey.freeAt = m_now + 20;
        Drop(actor, prey);
    }

    // Coins, and what the creature is hunted for. For a while it is the hunter's.
    void Drop(uint64_t actor, const Creature& prey)
    {
        constexpr uint16_t kCoins = 65531, kSpoils[] = {301, 302, 303};
        const int amount = 5 + Roll(400);
        for (const auto& [kind, number] :
             {std::pair(kCoins, amount), std::pair(kSpoils[prey.look.template_id - 1], 0)}) {
            if (Roll(3) == 0)
                continue;
            Thing& thing = m_things.emplace_back();
            thing.goneAt = m_now + 300;
            thing.look.item_guid = Id(E_OBJ_ITEM, ++m_lastThing);
            thing.look.template_id = kind;
            thing.look.skill_id = uint16_t(number);
            thing.look.dst_x = uint16_t(prey.look.dst_x);
            thing.look.dst_y = uint16_t(prey.look.dst_y);
            thing.look.is_drop = 1;
            thing.look.reserve_values = {uint32_t(actor >> 32), uint32_t(actor), 10};
            Tell(thing.look);
        }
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

    void Roam(Creature& creature)
    {
        protocol::MonsterAppearNtf64Mobile& look = creature.look;
        if (!creature.isThere) {
            creature = NewCreature();
            return Tell(creature.look);
        }
        if (!creature.isAlive) {
            protocol::ObjDisappearNtf gone;
            gone.obj_guid = look.monster_guid;
            Tell(gone);
            creature.isThere = false;
            creature.freeAt = m_now + 60;
            return;
        }
        if (creature.enemy != 0 && Chase(creature))
            return;
        if (creature.goal != Place{look.dst_x, look.dst_y}) {
            Walk(look.monster_guid, look, creature.goal, true);
            creature.freeAt = m_now + Steps(look.move_speed);
            return;
        }
        const Place goal = kMeadow.Any(*this);
        creature.goal = {std::clamp(goal.x, look.dst_x - 4, look.dst_x + 4),
                         std::clamp(goal.y, look.dst_y - 4, look.dst_y + 4)};
        creature.freeAt = m_now + 10 + Roll(60);
    }

    // After whoever struck it, as long as he is near.
    bool Chase(Creature& creature)
    {
        constexpr int kGivesUp = 12; // tiles
        protocol::MonsterAppearNtf64Mobile& look = creature.look;
        const auto enemy = std::ranges::find(m_visitors, creature.enemy, &Visitor::id);
        const Place here{look.dst_x, look.dst_y};
        const int distance = enemy == m_visitors.end() ? kGivesUp : here.Distance({enemy->x, enemy->y});
        if (distance >= kGivesUp) {
            creature.enemy = 0;
            creature.goal = here;
            return false;
        }
        if (distance > 1) {
            Walk(look.monster_guid, look, {enemy->x, enemy->y}, true);
            creature.freeAt = m_now + Steps(look.move_speed);
        } else if (m_now >= creature.bitesAt) {
            constexpr int kLeast[] = {0, 2, 1, 6}, kMore[] = {1, 4, 3, 7}; // by kind
            const size_t kind = std::min<size_t>(look.template_id, 3);
            creature.bitesAt = m_now + Steps(look.attack_speed);
            if (m_bites)
                m_bites->push_back({look.monster_guid, enemy->id, kLeast[kind] + Roll(kMore[kind])});
        }
        return true;
    }

    std::mt19937 m_random{2026};
    std::vector<Visitor> m_visitors;
    std::vector<Bite>* m_bites = nullptr; // of this step
    std::vector<Guest> m_guests;
    std::vector<Creature> m_creatures;
    uint64_t m_lastCreature = 0x20000;
    std::vector<Thing> m_things; // on the ground
    uint64_t m_lastThing = 0;
    int64_t m_now = 0; // steps since the beginning
    std::vector<protocol::AnyMessage> m_told;
};

// The same, recorded with a crowd.
struct MarketScene {
    static constexpr int kPlayers = 200, kMonsters = 300;

    explicit MarketScene(int steps = 60)
    {
        Market market(kPlayers, kMonsters);
        messages = market.Show();
        for (int i = 0; i < steps; ++i)
            for (protocol::AnyMessage& message : market.Step())
                messages.push_back(std::move(message));
    }

    std::vector<protocol::AnyMessage> messages;
};

} // namespace sample
