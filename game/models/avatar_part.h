// The parts of an avatar: what they are called by number, where they hang.
#pragma once

#include "game/protocol/game_codes.h"

enum AVATARTYPE : int {
    AVATAR_BODY,
    AVATAR_ARMET, // helmet or hair
    AVATAR_WING,
    AVATAR_WEAP,
    AVATAR_HORSE,
    AVATAR_SHIELD,
    AVATAR_LEFTHAND,
    AVATAR_MOUNTPOST,
    AVATAR_HAT_HAIR,
    AVATAR_NUM
};

class AvatarCfg {
public:
    // Empty for those that don't hang on a bone.
    static constexpr const char* GetAttachBone(int part)
    {
        switch (part) {
        case AVATAR_ARMET:
            return "Hair";
        case AVATAR_WING:
            return "Wing";
        case AVATAR_WEAP:
            return "Rhand";
        case AVATAR_SHIELD:
        case AVATAR_LEFTHAND:
            return "Lhand";
        default:
            return "";
        }
    }
    // Hats and hair share a part.
    static constexpr bool IsHatID(uint32_t id) { return id < 7000 || (id >= 7501 && id < 7700); }
    static constexpr int GetSiteByComponent(int part)
    {
        return part == AVATAR_BODY    ? protocol::site_armor
               : part == AVATAR_ARMET ? protocol::site_helmet
                                      : protocol::site_nullptr;
    }
};
