// Where the sounds of roles are, and the voices that scripts may set for each gender.
#pragma once

#include "game/protocol/game_codes.h"

#include <cstdint>
#include <string>
#include <string_view>

class AudioDefine {
public:
    static constexpr uint8_t MAX_PLAYING_SOUND_NUM = 50;
    static constexpr uint32_t SOUNDID_BASE = 100000000;
    static constexpr uint8_t SOUND_DEFAULT_DISTANCE = 100;
    static constexpr uint8_t MAPSOUND_ESE_RADIUS = 16;
    static constexpr uint8_t DEFAULT_LISTENER_POSZ = 15;

    static constexpr const char* ROLESOUND_USEWEAPON_CHAR_SOUNDPATH = "Sound/Character/";
    static constexpr const char* ROLESOUND_USEWEAPON_CLASSIC_SOUNDPATH = "Sound/Classic/";
    static constexpr const char* ROLESOUND_ITEM_SOUNDPATH = "Sound/Item/";
    static constexpr const char* ROLESOUND_EVENT_SOUNDPATH = "Sound/Events/";

    // Other genders than the two have none: setting is ignored, the answer is empty.
    static void SetGongShaSound(int gender, std::string_view name) { m_GongSha.Set(gender, name); }
    static std::string GetGongShaSound(int gender) { return m_GongSha.Get(gender); }
    static void SetHintSound(int gender, std::string_view name) { m_Hint.Set(gender, name); }
    static std::string GetHintSound(int gender) { return m_Hint.Get(gender); }

private:
    struct Voices {
        std::string man, woman;
        void Set(int gender, std::string_view name)
        {
            if (gender == protocol::gender_male || gender == protocol::gender_female)
                (gender == protocol::gender_male ? man : woman) = name;
        }
        std::string Get(int gender) const
        {
            return gender == protocol::gender_male ? man : gender == protocol::gender_female ? woman : std::string();
        }
    };
    static inline Voices m_GongSha, m_Hint;
};
