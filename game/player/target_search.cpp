#include "game/player/target_search.h"

#include "game/data/creature_tables.h"
#include "game/player/around_player.h"
#include "game/player/player_self.h"
#include "game/util/values/utility.h"

#include <fmt/ranges.h>

#include <algorithm>

using namespace around;
using namespace protocol;

bool TargetSearch::IsPrey(const Monster& monster) const
{
    constexpr uint8_t kGuard = 5, kCart = 7; // MonsterDB::Type
    if (!monster.IsAlive() || monster.HasMaster())
        return false;
    const MonsterDB* const kind = monster.GetMonsterDB();
    return kind && !kind->CanTalk && kind->CanAtk && !(kind->Type >= kGuard && kind->Type <= kCart) &&
           (m_UnAttackMonsterSet.empty() || !m_UnAttackMonsterSet.contains(monster.GetMonsterName()));
}

Monster* TargetSearch::GetNearestMonster(const SearchArea& area, bool)
{
    const bool sharesNone = Roles().m_IntelligentAutoFight;
    const bool sparesCamp = Roles().m_SearchMonsterCheckCamp && m_Self.GetProperty(role_atk_mode) == atk_mode_camp;
    const ::Tile here = m_Self.GetServerPos();
    m_Candidates.clear();
    for (Monster* const monster : Roles().GetAllMonsters()) {
        const ::Tile there = monster->GetServerPos();
        if (!area.Has(there) || !IsPrey(*monster) || (sharesNone && monster->IsAttackByOtherPlayer()) ||
            (sparesCamp && monster->m_RoleProperty.Property[role_camp] == m_Self.GetProperty(role_camp)))
            continue;
        const int distance = here.Distance(there);
        if (distance < 2)
            return monster;
        m_Candidates.push_back({distance, monster});
    }
    // A way is never shorter than the distance: the nearest are asked first, and few have to be.
    const auto isFurther = [](const Candidate& one, const Candidate& other) { return one.distance > other.distance; };
    std::ranges::make_heap(m_Candidates, isFurther);
    Monster* nearest = nullptr;
    size_t shortest = KnownWays::None;
    for (auto end = m_Candidates.end(); end != m_Candidates.begin(); --end) {
        std::ranges::pop_heap(m_Candidates.begin(), end, isFurther);
        const Candidate& next = *(end - 1);
        if (nearest && size_t(next.distance) >= shortest)
            break;
        const size_t length = m_Self.Ways.Length(here, next.monster->GetServerPos(), Far);
        if (length < shortest) {
            shortest = length;
            nearest = next.monster;
        }
    }
    return nearest;
}

Role* TargetSearch::GetNearestAttackablePlayer() const
{
    Role* nearest = nullptr;
    int best = m_SearchPlayerDistance;
    for (Player* const player : Roles().GetNearbyPlayers())
        if (const int distance = player->Tile.Distance(m_Self.Tile);
            distance < best && m_Self.Targets.CheckAttackablePlayer(player)) {
            best = distance;
            nearest = player;
        }
    return nearest;
}

bool TargetSearch::CheckCanReachMonster(Role* role) const
{
    if (!role)
        return false;
    const ::Tile here = m_Self.GetServerPos(), there = role->GetServerPos();
    return here.Distance(there) < 2 || (!m_Self.IsArounded() && m_Self.Ways.Exists(here, there, Far));
}

void TargetSearch::SetUnableAttackMonster(std::string_view names)
{
    Utility::Texts parts;
    Utility::SplitStringBy(names, parts, ',');
    m_UnAttackMonsterSet.clear();
    for (const auto& name : parts)
        if (!name.empty())
            m_UnAttackMonsterSet.emplace(name);
}

std::string TargetSearch::GetUnableAttackMonster() const
{
    return fmt::format("{}", fmt::join(m_UnAttackMonsterSet, ","));
}
