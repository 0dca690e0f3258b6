// What the server says about one role: name, look, relations, and its attributes by their numbers. Messages that bring
// a role into view fill one, the role keeps it, windows and scripts read it.
#pragma once

#include "game/protocol/game_codes.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <string>

struct CRoleProperty {
    uint64_t RoleID = 0;
    std::string roleName;
    uint8_t Status = 0;          // 1 when it came into view dead
    uint16_t PosX = 0, PosY = 0; // as the servers count tiles
    uint8_t Dir = 0;
    uint8_t RestHP = 0;

    // Items when they arrive; ConvertPropertyByDB makes models of them.
    uint32_t HelmetID = 0, ClothesID = 0, WeaponID = 0, WingsID = 0, ShieldID = 0;
    uint32_t HairStyle = 0; // a number of the hairdresser's, or a hat
    uint32_t HairColor = 0;
    uint32_t WeaponItemID = 0, MountItemID = 0; // stay items
    uint32_t ManWeaponID = 0, WManWeaponID = 0; // the weapon's models for both genders
    uint32_t MountID = 0, MountShadowID = 0, ShadowID = 0;
    uint32_t WeaponEffect = 0, BodyEffect = 0, MountEffect = 0;
    uint32_t MagicWeapID = 0;
    uint32_t Header = 0; // portrait
    uint32_t Level = 0;
    uint8_t UseSameWeapon = 0; // a woman's weapon that looks like a man's
    uint8_t UseXPAttacAction = 0;
    uint8_t WeaponSize = 0, MountSize = 0, WingSize = 0, MagicWeaponSize = 0; // percent
    bool IsLeftWeapon = false;

    std::string family_name, castle_name, family_title, alias;
    std::string master_name; // of servants and hero companions
    std::string lover_name;
    int32_t LoverRelation = 0;
    int32_t Glory = 0; // of the arena
    int32_t WalkSpeed = 0;

    std::array<int64_t, protocol::role_attr_max> Property{};
    std::array<int64_t, protocol::role_attr_ext_max> Property64{};

    // Bytes, whatever a server says.
    int32_t Job() const { return uint8_t(Property[protocol::role_job]); }
    int32_t Gender() const { return uint8_t(Property[protocol::role_gender]); }

    int32_t MoveSpeed() const // milliseconds for a tile
    {
        return int32_t(std::clamp<int64_t>(Property[protocol::role_move_speed], 0, 60'000));
    }

    // The attributes only.
    void Clear();
    // The look of one who comes into view again.
    void UpdataAppearData(const CRoleProperty& other);

    static uint16_t GetHairModel(int gender, uint32_t style);
    // Puts models in the place of the items that a message named.
    static void ConvertPropertyByDB(CRoleProperty& record);
};
