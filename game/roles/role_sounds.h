// What roles sound like besides their voices: steps on the ground, weapons, and things in their hands.
#pragma once

#include <cstdint>

class Role;
struct ItemDB;

class RoleSounds {
public:
    enum Item { GoldChange, Money, TakeUp, PutDown, Use, Drop, Cut, Fist, Hit }; // by the servers' numbers

    // Where the role is. Hits sound as the attacker's weapon does, and only those of players.
    static void PlayItemSound(const Role& role, Item kind, const ItemDB* item, uint64_t attacker = 0);
    static void PlayPhyAttacSound(const Role& role); // the weapon through the air, or the fist
    static void PlayGongShaSound(const Role& role);  // the strike at the heart
};
