// The player's role and his hero companion, as far as items and skills in slots go. Their rooms are higher: each role
// sets itself here while it is in the world.
#pragma once

#include "game/protocol/codec.h"
#include "game/protocol/game_codes.h"

#include <algorithm>
#include <cstdint>
#include <optional>

struct SkillDB;

enum ITEMSOUNDTYPE : int { ITEMSOUNDTYPE_NAQISOUND = 2, ITEMSOUNDTYPE_FANGXIASOUND, ITEMSOUNDTYPE_SHIYONGSOUND };

class ItemOwner {
public:
    static inline ItemOwner* Player = nullptr;
    static inline ItemOwner* Hero = nullptr;

    int m_PackageItemOpState = 0; // what a tap in the bag does: 1 gives to the hero, 2 takes from him

    virtual ~ItemOwner() = default;
    virtual bool IsInStall() const { return false; }  // sells what lies in his bag
    virtual bool MayUseItems() const { return true; } // not while some states last
    virtual uint64_t GetID() const = 0;
    virtual int64_t GetProperty(protocol::role_attr attribute) const = 0;

    // To the game server, in this role's name.
    template <protocol::Declared T>
    void SendPkg(const T& message)
    {
        SendPkg(T::kLayout, &message);
    }
    virtual void SendPkg(const protocol::Layout& layout, const void* message) = 0;

    // Wears what can be worn, uses what can be used. False when it may not. `tells` says why, to the player.
    virtual bool UseItem(uint64_t guid, bool tells = false) = 0;
    virtual void UseSkill(uint16_t skill) = 0;
    virtual void PlayItemSound(int itemID, ITEMSOUNDTYPE sound) = 0;
    virtual void OnPackageChange() {} // the slots of the bag were filled anew

    struct CoolDown {
        uint32_t start, length; // milliseconds of the game's clock
    };
    virtual std::optional<CoolDown> GetSkillCD(uint16_t skill) const = 0;   // none when it never had one
    virtual uint32_t GetClientSkillCD(const SkillDB& skill) const = 0;      // how long the next one takes
    virtual uint32_t GetClientSkillChainCD(const SkillDB& skill) const = 0; // and that of skills that rest with it

    // The cells of a page of the bag that are open, as far as a server can mean what it says.
    int GetBagPageSize(int page) const
    {
        return int(std::clamp<int64_t>(GetProperty(protocol::role_attr(protocol::role_bag_size_0 + page)), 0, 0xffff));
    }
    int GetPakageSiteCount() const
    {
        int count = 0;
        for (int page = 0; page < 5; ++page)
            count += GetBagPageSize(page);
        return count;
    }
};
