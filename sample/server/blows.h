// What a blow does, whoever strikes: the rules that roles, their companions, guests and creatures share.
#pragma once

#include <cstdint>
#include <utility>

struct MonsterDB;

namespace sample {

struct Blows {
    static constexpr uint16_t kPlain = 25; // the skill of all who know none better
    // One of so many is great: it does twice the damage to a creature, with a star at its number.
    static constexpr int kOneIsGreat = 5;

    // Milliseconds until the players have seen the blow land, or the bolt.
    static int LandsAfter(uint16_t skill);
    // Whether the other is too quick.
    static bool Misses(int accuracy, int dodge);
    // What the armour lets through: a scratch at least, nothing of a miss.
    static int Through(int damage, std::pair<int, int> armour);
    // Whoever is far below a creature hardly scratches it, and it strikes him so many times as hard.
    static int Outmatches(const MonsterDB& creature, int level);
    static int Roll(std::pair<int, int> range); // at least, at most
};

} // namespace sample
