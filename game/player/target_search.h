// Whom to fight next: the nearest monster by the way that leads to it, and the nearest player whom the attack mode
// allows.
#pragma once

#include "game/scene/tile.h"

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class Monster;
class PlayerSelf;
class Role;

// In tiles, without its far edges.
struct SearchArea {
    int x = 0, z = 0, width = 0, height = 0;

    static SearchArea Around(Tile tile, int halfWidth, int halfHeight)
    {
        return {tile.x - halfWidth, tile.z - halfHeight, 2 * halfWidth, 2 * halfHeight};
    }
    bool Has(Tile tile) const { return tile.x >= x && tile.x < x + width && tile.z >= z && tile.z < z + height; }
};

class TargetSearch {
public:
    static constexpr int Far = 2000; // tiles that the search for a way looks at

    explicit TargetSearch(PlayerSelf& self) : m_Self(self) {}

    // `hero` looks among those whom only the hero sees.
    Monster* GetNearestMonster(const SearchArea& area, bool hero = false);
    Role* GetNearestAttackablePlayer() const;
    // Without `force` only what can't be reached at all is refused.
    bool CheckCanReachMonster(Role* role) const;

    // Names that nobody attacks by himself, with "," between them.
    void SetUnableAttackMonster(std::string_view names);
    std::string GetUnableAttackMonster() const;

    bool m_SearchPlayer = false; // players are looked for first
    int m_SearchPlayerDistance = 10;

private:
    bool IsPrey(const Monster& monster) const;

    PlayerSelf& m_Self;
    std::set<std::string, std::less<>> m_UnAttackMonsterSet;
    struct Candidate {
        int distance;
        Monster* monster;
    };
    std::vector<Candidate> m_Candidates; // of one search
};
