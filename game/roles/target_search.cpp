// Whom to strike next: the nearest worth it, or one after the other.
#include "game/data/creature_tables.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_effects.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/known_ways.h"
#include "game/skills/magic_manager.h"

#include "common/text.h"

#include <algorithm>

using namespace protocol;

namespace {

constexpr int32_t kMostSteps = 2000; // tiles that a search may look at
constexpr uint8_t kGuard = 5, kCart = 7;

::Map& Town()
{
    return Managers::Scene()->Map;
}

// Tiles on the way from the player; KnownWays::kNone when there is none.
size_t WayTo(Role& from, Role& to)
{
    return Town().Data() ? KnownWays::Instance().Length(from.GetServerPos(), to.GetServerPos(), kMostSteps)
                         : KnownWays::kNone;
}

bool IsWalledIn(Role& role)
{
    const ::Tile here = role.GetServerPos();
    for (int i = 0; i < 8; ++i)
        if (!Town().IsForbid(here + Direction8::GetDirectionOffset(eDirection8(i))))
            return false;
    return true;
}

// The ones with the shortest ways first, equals as they came.
template <class T>
std::vector<RoleRef> ByWay(Role& self, const std::vector<T*>& roles)
{
    std::vector<std::pair<size_t, RoleRef>> ways;
    for (T* const role : roles)
        if (const size_t way = role->GetServerPos().Distance(self.GetServerPos()) == 1 ? 1 : WayTo(self, *role);
            way != KnownWays::kNone)
            ways.emplace_back(way, RoleRef(role));
    std::ranges::stable_sort(ways, {}, [](const auto& entry) { return entry.first; });
    std::vector<RoleRef> sorted;
    for (auto& [way, role] : ways)
        sorted.push_back(std::move(role));
    return sorted;
}

} // namespace

TileArea TileArea::Around(::Tile middle, int32_t reach)
{
    return {middle.x - reach, middle.z - reach, 2 * reach, 2 * reach};
}

bool TileArea::Has(::Tile tile) const
{
    return tile.x >= x && tile.x < x + width && tile.z >= z && tile.z < z + height;
}

TileArea RoleManager::CycleArea() const
{
    constexpr int32_t kAnywhere = 5000;
    return TileArea::Around(m_PlayerSelf->GetServerPos(), m_TargetSelectDistance ? m_TargetSelectDistance : kAnywhere);
}

// ---- Who is worth it

bool RoleManager::IsAttackableMonster(const Monster& monster) const
{
    const MonsterDB* const kind = monster.GetMonsterDB();
    return kind && monster.IsAlive() && !monster.HasMaster() && kind->CanTalk != 1 && kind->CanAtk &&
           !monster.IsBuffWuDiOnRole();
}

bool RoleManager::IsAttackablePlayer(const Player& player) const
{
    const Player& self = *m_PlayerSelf;
    if (&player == &self || player.DBID == m_CurHeroGUID || !player.IsAlive())
        return false;
    const std::string& family = self.m_RoleProperty.family_name;
    switch (self.m_RoleProperty.Property[role_atk_mode]) {
    case atk_mode_peace:
        return false;
    case atk_mode_team:
        return !RoleDataManager::IsInTeam(player.DBID);
    case atk_mode_guild:
    case atk_mode_alliance:
        return family.empty() || player.m_RoleProperty.family_name != family;
    case atk_mode_pk:
        return player.m_RoleProperty.Property[role_pk] > 100;
    case atk_mode_camp:
        return !RoleDataManager::isSameCamp(&self, &player);
    default:
        return true;
    }
}

// ---- The nearest

Role* RoleManager::GetNearestMonster() const
{
    if (!m_PlayerSelf)
        return nullptr;
    Role* nearest = nullptr;
    float best = 10;
    for (Monster* const monster : GetAllMonsters()) {
        const glm::vec3 way = glm::abs(monster->GetPosition() - m_PlayerSelf->GetPosition());
        if (monster->IsAlive() && !monster->IsMyServant() && way.x + way.z < best) {
            best = way.x + way.z;
            nearest = monster;
        }
    }
    return nearest;
}

// The smart search leaves alone what others fight, and only warriors measure by the way.
Monster* RoleManager::GetNearestMonster(const TileArea& area, bool hero) const
{
    constexpr int32_t kWarrior = 1;
    if (!m_PlayerSelf)
        return nullptr;
    const bool isSmart = m_IntelligentAutoFight;
    const bool byWay = !isSmart || m_PlayerSelf->Job() == kWarrior;
    const bool checksCamp =
        isSmart && m_SearchMonsterCheckCamp && m_PlayerSelf->m_RoleProperty.Property[role_atk_mode] == atk_mode_camp;
    const ::Tile here = m_PlayerSelf->GetServerPos();
    const auto fits = [&](const Monster& monster) {
        if (!IsAttackableMonster(monster) || monster.GetMonsterDB()->CanTalk)
            return false;
        const uint8_t type = monster.GetMonsterDB()->Type;
        return !(type >= kGuard && type <= kCart) &&
               (m_UnAttackMonsterSet.empty() || !m_UnAttackMonsterSet.contains(monster.GetMonsterName())) &&
               !(checksCamp && monster.m_RoleProperty.Property[role_camp] == m_PlayerSelf->GetRoleCamp()) &&
               !(isSmart && monster.IsAttackByOtherPlayer());
    };
    std::vector<std::pair<int32_t, Monster*>> around;
    around.reserve(m_MonsterList.size());
    for (Monster* const monster : hero ? m_HeroMonsterList : GetAllMonsters())
        if (const ::Tile tile = monster->GetServerPos(); area.Has(tile) && monster->IsAlive())
            around.emplace_back(tile.Distance(here), monster);
    // A way is never shorter than the distance: the nearest are asked first, and few have to be.
    const auto isFurther = [](const auto& one, const auto& other) { return one.first > other.first; };
    std::ranges::make_heap(around, isFurther);
    Monster* nearest = nullptr;
    size_t best = KnownWays::kNone;
    while (!around.empty() && size_t(around.front().first) < best) {
        const auto [distance, monster] = around.front();
        std::ranges::pop_heap(around, isFurther);
        around.pop_back();
        if (!fits(*monster))
            continue;
        if (distance < 2)
            return monster;
        if (const size_t way = byWay ? WayTo(*m_PlayerSelf, *monster) : size_t(distance); way < best) {
            best = way;
            nearest = monster;
        }
    }
    return nearest;
}

Player* RoleManager::GetNearestAttackablePlayer() const
{
    if (!m_PlayerSelf)
        return nullptr;
    Player* nearest = nullptr;
    int32_t best = m_SearchPlayerDistance;
    for (Player* const player : GetNearbyPlayers())
        if (const int32_t distance = player->Tile.Distance(m_PlayerSelf->Tile);
            distance < best && IsAttackablePlayer(*player)) {
            best = distance;
            nearest = player;
        }
    return nearest;
}

bool RoleManager::CheckCanReachMonster(Role* role, bool force) const
{
    if (!role || !m_PlayerSelf)
        return false;
    if (role->GetServerPos().Distance(m_PlayerSelf->GetServerPos()) < 2 || !force)
        return true;
    return Town().Data() && !IsWalledIn(*m_PlayerSelf) && WayTo(*m_PlayerSelf, *role) != KnownWays::kNone;
}

void RoleManager::SetUnableAttackMonster(std::string_view names)
{
    m_UnAttackMonsterSet.clear();
    for (const std::string_view name : common::Split(names, ','))
        if (!name.empty())
            m_UnAttackMonsterSet.emplace(name);
}

std::string RoleManager::GetUnableAttackMonster() const
{
    return fmt::format("{}", fmt::join(m_UnAttackMonsterSet, ","));
}

// ---- One after the other

// A ring as wide as the search.
void RoleManager::ShowSelectTargetMagic()
{
    constexpr float kSeconds = 1.5f, kOfTile = 0.205f, kLeast = 0.2f;
    if (!m_TargetSelectDistance || !m_PlayerSelf)
        return;
    RoleEffects::Remove(std::exchange(m_TargetSelectMagic, 0));
    MagicManager* const magices = Managers::Magic();
    if (Magic* const ring = magices ? magices->AddMagicToRole(m_TargetSelectMagicID, m_PlayerSelf.Get()) : nullptr) {
        ring->LifeCycle = kSeconds;
        ring->EffectScale = float(m_TargetSelectDistance) * kOfTile + kLeast;
        m_TargetSelectMagic = ring->MagicID;
    }
}

// The next living one of the list, which is made anew when it is empty.
template <class Fill>
bool RoleManager::SelectNext(Cycle& cycle, Fill fill)
{
    if (!m_PlayerSelf)
        return false;
    ShowSelectTargetMagic();
    const bool isNew = cycle.roles.empty();
    if (isNew) {
        cycle.roles = fill();
        cycle.current = 0;
    } else {
        ++cycle.current;
    }
    for (size_t i = 0; i < cycle.roles.size(); ++i) {
        const size_t index = (cycle.current + i) % cycle.roles.size();
        if (Role* const role = cycle.roles[index].Get(); role && role->IsAlive()) {
            cycle.current = index;
            SelectTarget(*role);
            return true;
        }
    }
    cycle = {};
    return false;
}

void RoleManager::SelectTarget(Role& role)
{
    SetCurSelect(&role);
    TargetSwitched(role);
}

bool RoleManager::OnSelectTargetPlayer()
{
    return SelectNext(m_TargetPlayers, [this] {
        std::vector<Player*> found;
        const TileArea area = CycleArea();
        std::ranges::copy_if(GetNearbyPlayers(), std::back_inserter(found), [&](Player* player) {
            return area.Has(player->GetServerPos()) && IsAttackablePlayer(*player) && !player->IsBuffWuDiOnRole();
        });
        return ByWay(*m_PlayerSelf, found);
    });
}

// Bosses first. Who can't move takes the nearest.
bool RoleManager::OnSelectTargetMonster()
{
    if (m_PlayerSelf && Town().Data() && IsWalledIn(*m_PlayerSelf)) {
        Monster* const nearest = GetNearestMonster(CycleArea(), false);
        if (nearest)
            SelectTarget(*nearest);
        return nearest;
    }
    return SelectNext(m_TargetMonsters, [this] {
        std::vector<RoleRef> sorted;
        const TileArea area = CycleArea();
        for (const uint8_t type : {4, 3, 7, 6, 5, 2, 1, 0}) {
            std::vector<Monster*> found;
            std::ranges::copy_if(GetAllMonsters(), std::back_inserter(found), [&](Monster* monster) {
                return area.Has(monster->GetServerPos()) && IsAttackableMonster(*monster) &&
                       monster->GetMonsterDB()->Type == type;
            });
            for (RoleRef& role : ByWay(*m_PlayerSelf, found))
                sorted.push_back(std::move(role));
        }
        return sorted;
    });
}

void RoleManager::ClearSelectTarget()
{
    m_TargetPlayers = m_TargetMonsters = Cycle();
}

// The next one in the order in which they came into view; 1 takes players only, 2 monsters. -1 is any distance.
void RoleManager::ChangeSelect(int32_t kind, int32_t distance)
{
    if (!m_PlayerSelf)
        return;
    Role* const chosen = GetCurSelect();
    const auto after = [&](const auto& list, const Role* last) -> Role* {
        auto from = list.begin();
        if (last && (from = std::ranges::find(list, last)) != list.end())
            ++from;
        for (; from != list.end(); ++from)
            if ((*from)->IsAlive() && !(*from)->IsPlayerSelf() &&
                (distance < 0 || (*from)->Tile.Distance(m_PlayerSelf->Tile) <= distance))
                return *from;
        return nullptr;
    };
    const bool isPlayer = chosen && chosen->IsPlayer(), isMonster = chosen && chosen->IsMonster();
    Role* const nextPlayer = isPlayer ? after(m_PlayerList, chosen) : nullptr;
    Role* const nextMonster = isMonster ? after(m_MonsterList, chosen) : nullptr;
    Role* const player = after(m_PlayerList, nullptr);
    Role* const monster = after(m_MonsterList, nullptr);
    const auto first = [](std::initializer_list<Role*> order) {
        const auto found = std::ranges::find_if(order, [](const Role* role) { return role != nullptr; });
        return found == order.end() ? nullptr : *found;
    };
    Role* const choice = kind == 1   ? first({nextPlayer, player})
                         : kind == 2 ? first({nextMonster, monster})
                         : isMonster ? first({nextMonster, player, monster})
                         : isPlayer  ? first({nextPlayer, monster, player})
                         : chosen    ? monster
                                     : first({monster, player});
    if (choice && chosen && choice != chosen) {
        m_PlayerSelf->ClearAttacObj();
        StopCommand();
    }
    SetCurSelect(choice ? choice : chosen);
}
