#include "sample/server/living_map.h"

#include "game/protocol/role_messages.h"
#include "sample/server/blows.h"

#include <fmt/format.h>

namespace sample {

LivingMap::LivingMap(Plan plan, int guests, int creatures) : m_plan(std::move(plan))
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

std::vector<protocol::AnyMessage> LivingMap::Show()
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

std::vector<protocol::AnyMessage> LivingMap::Step(std::vector<Visitor> visitors, std::vector<Bite>* bites)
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

void LivingMap::Invite(const Herd& herd)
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

void LivingMap::SendAway()
{
    for (size_t i = m_firstInvited; i < m_plan.herds.size(); ++i)
        m_plan.herds[i].hasLeft = true;
}

std::vector<protocol::AnyMessage> LivingMap::Summon(const Visitor& master, const std::string& name, uint16_t kind,
                                                    int hp)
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

std::vector<uint64_t> LivingMap::CreaturesAround(int x, int y, int distance) const
{
    std::vector<uint64_t> found;
    for (const Creature& creature : m_creatures)
        if (creature.isThere && creature.isAlive &&
            Place{x, y}.Distance({creature.look.dst_x, creature.look.dst_y}) <= distance)
            found.push_back(creature.look.monster_guid);
    return found;
}

std::optional<protocol::ItemAppearNtf5>
LivingMap::Take(uint64_t role, int x, int y, const std::function<bool(uint16_t kind, uint64_t guid)>& hasRoom)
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

std::vector<protocol::AnyMessage> LivingMap::Throw(uint64_t thing, uint64_t role, uint16_t kind, int x, int y)
{
    m_told.clear();
    AddThing(thing, role, kind, 0, x, y);
    return std::move(m_told);
}

std::vector<protocol::AnyMessage> LivingMap::Hit(const Hunter& hunter, uint16_t skill, uint64_t target, int damage)
{
    m_told.clear();
    for (Creature& creature : m_creatures)
        if (creature.look.monster_guid == target && creature.isAlive && creature.isThere) {
            creature.enemy = hunter.actor;
            Hurt(hunter, skill, creature, damage);
        }
    return std::move(m_told);
}

uint16_t LivingMap::KindOf(uint64_t creature) const
{
    const auto found =
        std::ranges::find(m_creatures, creature, [](const Creature& one) { return one.look.monster_guid; });
    return found == m_creatures.end() ? uint16_t() : uint16_t(found->look.template_id);
}

std::optional<std::pair<int, int>> LivingMap::PlaceOf(uint64_t creature) const
{
    for (const Creature& one : m_creatures)
        if (one.look.monster_guid == creature && one.isThere && one.isAlive)
            return std::pair(int(one.look.dst_x), int(one.look.dst_y));
    return std::nullopt;
}

std::optional<int> LivingMap::ComesBackIn(uint16_t kind) const
{
    std::optional<int64_t> steps;
    for (const Creature& creature : m_creatures)
        if (m_plan.herds[creature.herd].kind == kind) {
            const int64_t own = creature.isThere ? 0 : std::max<int64_t>(creature.freeAt - m_now, 0);
            steps = std::min(steps.value_or(own), own);
        }
    return steps ? std::optional(int(*steps * kStep / 1000)) : std::nullopt;
}

template <class T>
void LivingMap::Tell(T message)
{
    protocol::SetCounts(message);
    *m_told.emplace_back(T::kLayout).template As<T>() = std::move(message);
}

bool LivingMap::IsTaken(Place place) const
{
    return std::ranges::any_of(m_visitors, [&](const Visitor& one) { return Place{one.x, one.y} == place; });
}

LivingMap::Place LivingMap::Any(const Ground& ground)
{
    constexpr int kTries = 20;
    Place place{};
    for (int i = 0; i < kTries; ++i)
        if (place = {ground.from.x + Roll(ground.size.x), ground.from.y + Roll(ground.size.y)}; IsOpen(place))
            break;
    return place;
}

LivingMap::Guest LivingMap::NewGuest(int i)
{
    constexpr const char* kNames[] = {"阿澈", "小棠", "老白", "闻溪", "桨声", "夜渡人", "芦花"};
    constexpr const char* kFamilies[] = {"", "守灯人", "晚归船"};
    constexpr uint16_t kWeapons[] = {0, 101, 102, 103}, kClothes[] = {0, 111, 112};
    Guest guest;
    guest.hunts = i % 4 == 0;
    protocol::PlayerAppearNtf64& look = guest.look;
    look.player_guid = Id(E_OBJ_PLAYER, uint64_t(0x10000 + i));
    look.name = i < int(std::size(kNames)) ? kNames[i] : fmt::format("{}{}", kNames[size_t(i) % std::size(kNames)], i);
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
    look.reserve_values = {0};
    guest.goal = place;
    guest.freeAt = Roll(10);
    return guest;
}

LivingMap::Creature LivingMap::NewCreature(size_t herd)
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

template <class Look>
bool LivingMap::Walk(uint64_t id, Look& look, Place goal, bool runs)
{
    const auto sign = [](int value) { return (value > 0) - (value < 0); };
    const int x = look.dst_x, y = look.dst_y, dx = sign(goal.x - x), dy = sign(goal.y - y);
    const Place steps[] = {{x + dx, y + dy}, {x + dx, y}, {x, y + dy}};
    const auto step = std::ranges::find_if(
        steps, [&](Place place) { return place != Place{x, y} && IsOpen(place) && !IsTaken(place); });
    if (step == std::end(steps))
        return false;
    Tell(Go(id, look, *step, runs));
    return true;
}

void LivingMap::Stroll(Guest& guest)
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

void LivingMap::Hunt(Guest& hunter)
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

void LivingMap::Swing(uint64_t actor, uint64_t target, Place there)
{
    protocol::SpellNtf spell;
    spell.actor = actor;
    spell.id = Blows::kPlain;
    spell.target_x = uint16_t(there.x);
    spell.target_y = uint16_t(there.y);
    spell.targets = {target};
    Tell(spell);
}

void LivingMap::Strike(const Hunter& hunter, Creature& prey)
{
    prey.freeAt = m_now + 10; // it stands and is struck
    Swing(hunter.actor, prey.look.monster_guid, {prey.look.dst_x, prey.look.dst_y});
    Hurt(hunter, Blows::kPlain, prey, 12 + Roll(20));
}

void LivingMap::Hurt(const Hunter& hunter, uint16_t skill, Creature& prey, int damage)
{
    const bool isGreat = damage > 0 && Roll(Blows::kOneIsGreat) == 0;
    protocol::AttrShowNtfEx64 hit;
    hit.actor = hunter.actor;
    hit.skill_id = skill;
    hit.target = prey.look.monster_guid;
    hit.type = isGreat;
    hit.target_hp_ref = -std::min<int64_t>(prey.look.cur_hp, isGreat ? 2 * damage : damage);
    hit.target_hp = prey.look.cur_hp += hit.target_hp_ref;
    Tell(hit);
    if (prey.look.cur_hp > 0)
        return;
    prey.isAlive = false;
    prey.freeAt = m_now + Steps(Blows::LandsAfter(skill));
    prey.fallsTo = Kill{hunter.owner, uint16_t(prey.look.template_id)};
    prey.death.die_guid = prey.look.monster_guid;
    prey.death.kill_guid = hunter.actor;
    prey.death.kill_name = hunter.name;
}

void LivingMap::Fall(Creature& prey)
{
    const Kill kill = *std::exchange(prey.fallsTo, std::nullopt);
    Tell(prey.death);
    prey.freeAt = m_now + 20;
    m_kills.push_back(kill);
    Drop(kill.hunter, prey);
}

void LivingMap::Dismiss(Servant& servant)
{
    protocol::ObjDisappearNtf gone;
    gone.obj_guid = servant.look.monster_guid;
    Tell(gone);
    servant.master = 0;
}

void LivingMap::Serve(Servant& servant)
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

void LivingMap::Drop(uint64_t actor, const Creature& prey)
{
    const bool isGuest =
        std::ranges::any_of(m_guests, [&](const Guest& guest) { return guest.look.player_guid == actor; });
    constexpr uint16_t kCoins = 65531, kSpoils[] = {301, 302, 303, 304, 305, 306};
    const int amount = 1 + Roll(int(prey.look.max_hp) / 10);
    for (const auto& [kind, number] : {std::pair(kCoins, amount), std::pair(kSpoils[prey.look.template_id - 1], 0)}) {
        if (Roll(3) != 0) {
            AddThing(Id(E_OBJ_ITEM, ++m_lastThing), actor, kind, number, prey.look.dst_x, prey.look.dst_y);
            if (isGuest)
                m_things.back().goneAt = m_now + 15;
        }
    }
}

void LivingMap::AddThing(uint64_t guid, uint64_t owner, uint16_t kind, int number, int x, int y)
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

void LivingMap::ForgetThings()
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

void LivingMap::Vanish(Creature& creature)
{
    protocol::ObjDisappearNtf gone;
    gone.obj_guid = creature.look.monster_guid;
    Tell(gone);
    creature.isThere = creature.isAlive = false;
}

void LivingMap::Roam(Creature& creature)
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
            if (!visitor.isSpared && Place{look.dst_x, look.dst_y}.Distance({visitor.x, visitor.y}) <= herd.sees)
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

bool LivingMap::Chase(Creature& creature)
{
    constexpr int kGivesUp = 12, kLeaves = 4; // tiles
    protocol::MonsterAppearNtf64Mobile& look = creature.look;
    const auto enemy = std::ranges::find(m_visitors, creature.enemy, &Visitor::id);
    const Place here{look.dst_x, look.dst_y};
    const auto& [from, size] = m_plan.herds[creature.herd].ground;
    const Place home{std::clamp(here.x, from.x, from.x + size.x), std::clamp(here.y, from.y, from.y + size.y)};
    const bool isFar = m_plan.herds[creature.herd].sees > 0 && here.Distance(home) > kLeaves;
    const bool isLost = enemy == m_visitors.end() || enemy->isSpared || isFar;
    const int distance = isLost ? kGivesUp : here.Distance({enemy->x, enemy->y});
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

} // namespace sample
