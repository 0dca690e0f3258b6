// Life on a map: its people stand at their places, guests stroll, ride and look around, and where the grass is high
// creatures roam, are hunted, fall, vanish and come back. It says what a game server would tell of it. The same every
// time, so that what a client understood can be compared with it.
#pragma once

#include "game/protocol/appearance_messages.h"
#include "game/protocol/codec.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/map_messages.h"
#include "game/scene/tile.h"
#include "game/util/guid_utility.h"
#include "sample/hunts.h"

#include <algorithm>
#include <cstdint>
#include <functional>
#include <optional>
#include <random>
#include <string>
#include <utility>
#include <vector>

namespace sample {

class LivingMap {
public:
    static constexpr int kStep = 100; // milliseconds

    using Place = HuntingGround::Place;
    using Ground = HuntingGround::Ground;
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

    LivingMap(Plan plan, int guests, int creatures);

    // Who is there, for someone who comes.
    std::vector<protocol::AnyMessage> Show();

    // Someone who isn't the market's own. Creatures that he has struck go for him.
    struct Visitor {
        uint64_t id = 0;
        int x = 0, y = 0;
        bool isSpared = false; // creatures leave him alone, whatever he does
    };
    struct Bite {
        uint64_t creature, visitor;
        uint16_t kind;
    };

    // What happens next.
    std::vector<protocol::AnyMessage> Step(std::vector<Visitor> visitors = {}, std::vector<Bite>* bites = nullptr);

    // Creatures that come until they are sent away, with all who were invited.
    void Invite(const Herd& herd);
    void SendAway();

    // A companion, who goes for whatever goes for its master, and vanishes with him.
    std::vector<protocol::AnyMessage> Summon(const Visitor& master, const std::string& name, uint16_t kind, int hp);

    // Who has felled what since the last question.
    struct Kill {
        uint64_t hunter;
        uint16_t kind;
    };
    std::vector<Kill> TakeKills() { return std::exchange(m_kills, {}); }

    // The living ones so near to a place.
    std::vector<uint64_t> CreaturesAround(int x, int y, int distance) const;
    // The thing that lies on top of the others there; none when there is none that the role may have, and has room for.
    std::optional<protocol::ItemAppearNtf5> Take(uint64_t role, int x, int y,
                                                 const std::function<bool(uint16_t kind, uint64_t guid)>& hasRoom);

    // Who throws a thing away may take it back first.
    std::vector<protocol::AnyMessage> Throw(uint64_t thing, uint64_t role, uint16_t kind, int x, int y);

    // Whose hand it is, and whose prey.
    struct Hunter {
        uint64_t actor, owner;
        const std::string& name;
    };
    // A hit by a visitor, whose spell has been told: a miss when it does no damage. Nothing for one that isn't there
    // any more.
    std::vector<protocol::AnyMessage> Hit(const Hunter& hunter, uint16_t skill, uint64_t target, int damage);

    // Its row among the monsters; 0 when it isn't here.
    uint16_t KindOf(uint64_t creature) const;

    // Of a living creature.
    std::optional<std::pair<int, int>> PlaceOf(uint64_t creature) const;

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
    std::optional<int> ComesBackIn(uint16_t kind) const;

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
    void Tell(T message);
    int Roll(int below) { return int(m_random() % uint32_t(below)); }
    static int64_t Steps(int milliseconds) { return std::max(1, milliseconds / kStep); }

    bool IsOpen(Place place) const { return !m_plan.isOpen || m_plan.isOpen(place); }
    // Nobody stands in a player.
    bool IsTaken(Place place) const;
    Place Any(const Ground& ground);
    Guest NewGuest(int i);
    Creature NewCreature(size_t herd);
    // One tile on the way to `goal`, around a corner when it has to be. Answers whether there is one.
    template <class Look>
    bool Walk(uint64_t id, Look& look, Place goal, bool runs);
    void Stroll(Guest& guest);
    void Hunt(Guest& hunter);
    // The blow itself, as all see it.
    void Swing(uint64_t actor, uint64_t target, Place there);
    void Strike(const Hunter& hunter, Creature& prey);
    void Hurt(const Hunter& hunter, uint16_t skill, Creature& prey, int damage);
    void Fall(Creature& prey);
    void Dismiss(Servant& servant);
    void Serve(Servant& servant);
    // Coins, more from those that were harder to fell, and what the creature is hunted for. For a while it is the
    // hunter's; the map's own pick it up soon.
    void Drop(uint64_t actor, const Creature& prey);
    void AddThing(uint64_t guid, uint64_t owner, uint16_t kind, int number, int x, int y);
    void ForgetThings();
    void Vanish(Creature& creature);
    void Roam(Creature& creature);
    // After whoever struck it, as long as he is near. Those that go for passers-by don't leave their ground for them.
    bool Chase(Creature& creature);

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
