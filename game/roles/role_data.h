// What the servers send of roles in lists: named values (CustomMap) and attributes by their numbers.
#pragma once

#include "game/base/door.h"
#include "game/protocol/appearance_messages.h"
#include "game/protocol/role_messages.h"
#include "game/util/values/custom_map.h"

#include <cstdint>

class Player;
class Role;

class RoleData {
public:
    // The named values of a player or monster. `hero` looks among those whom only the hero companion sees.
    static void ParseCustomData(const protocol::CUSTOM_INFO& info, uint64_t id, bool hero);
    // The lines over his name and the colours it goes through.
    static void ShowCustomNames(Player& player, const CustomMap& values);
    // Each change is told to the scripts. `atOnce` also shows health that a blow would still hold back.
    static void ConvertData2Client(Role& role, const protocol::RoleAttrNtf64& ntf, bool atOnce);

    // Whoever shows the player's numbers, and the hero's.
    static void PropertyChanged(bool hero);
    static inline Door<void(const protocol::PlayerQueryNtf64& player)> ShowEquipment{
        "another player's equipment window"};
    // Of an item: in the bag or on the ground.
    static inline Door<void(const protocol::CUSTOM_INFO& info, uint64_t item)> ItemCustomData{
        "named values that change on items"};
};
