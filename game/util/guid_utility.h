// The 64-bit ids of everything in the world, and random identifiers. From the highest bit down an id holds its type (4
// bits), zone (12), server (4), time (32) and a running number (12).
#pragma once

#include <cstdint>
#include <string>

enum EObjType : uint8_t {
    E_OBJ_PLAYER,
    E_OBJ_DUMMY,
    E_OBJ_MONSTER,
    E_OBJ_NPC,
    E_OBJ_ITEM,
    E_OBJ_MAP,
    E_OBJ_TEAM,
    E_OBJ_GUILD,
    E_OBJ_EVENT,
    E_OBJ_SCENEMAGIC,
    E_OBJ_SYSTEM,
    E_OBJ_UNUSE1,
    E_OBJ_MAIL,
    E_OBJ_MARKET,
    E_OBJ_UNUSE2,
    E_OBJ_TYPE_NUM
};

class GUIDUtility {
public:
    static EObjType GUID_TYPE_PART(uint64_t guid) { return EObjType(guid >> 60); }
    static uint16_t GUID_ZONE_PART(uint64_t guid) { return guid >> 48 & 0xFFF; }
    static uint8_t GUID_SVR_PART(uint64_t guid) { return guid >> 44 & 0xF; }
    static uint32_t GUID_TIME_PART(uint64_t guid) { return uint32_t(guid >> 12); }
    static uint32_t GUID_INC_PART(uint64_t guid) { return guid & 0xFFF; }

    static bool IS_SYSTEM_GUID(uint64_t guid) { return guid == 0; }
    static bool IS_PLAYER_GUID(uint64_t guid) { return guid != 0 && GUID_TYPE_PART(guid) == E_OBJ_PLAYER; }
    // Players and their stand-ins.
    static bool IS_CLIENT_PLAYER_GUID(uint64_t guid) { return IS_PLAYER_GUID(guid) || IS_DUMMY_GUID(guid); }
    static bool IS_DUMMY_GUID(uint64_t guid) { return GUID_TYPE_PART(guid) == E_OBJ_DUMMY; }
    static bool IS_MONSTER_GUID(uint64_t guid) { return GUID_TYPE_PART(guid) == E_OBJ_MONSTER; }
    static bool IS_NPC_GUID(uint64_t guid) { return GUID_TYPE_PART(guid) == E_OBJ_NPC; }
    static bool IS_ROLE_GUID(uint64_t guid)
    {
        return IS_PLAYER_GUID(guid) || IS_MONSTER_GUID(guid) || IS_NPC_GUID(guid);
    }
    static bool IS_ITEM_GUID(uint64_t guid) { return GUID_TYPE_PART(guid) == E_OBJ_ITEM; }
    static bool IS_MAP_GUID(uint64_t guid) { return GUID_TYPE_PART(guid) == E_OBJ_MAP; }
    static bool IS_TEAM_GUID(uint64_t guid) { return GUID_TYPE_PART(guid) == E_OBJ_TEAM; }
    static bool IS_GUILD_GUID(uint64_t guid) { return GUID_TYPE_PART(guid) == E_OBJ_GUILD; }
    static bool IS_EVENT_GUID(uint64_t guid) { return GUID_TYPE_PART(guid) == E_OBJ_EVENT; }

    // Each from a fresh random UUID.
    static int64_t Generate_Int64() { return int64_t(Generate_uInt64()); }
    static uint64_t Generate_uInt64();
    static int32_t Generate_Int();
    // At most 16 hexadecimal digits.
    static std::string Generate_String_16();
};
