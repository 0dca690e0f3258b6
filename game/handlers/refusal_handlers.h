#pragma once

#include "game/base/door.h"
#include "game/protocol/error_codes.h"

#include <array>
#include <cstdint>

void HandleRefusals();

// What some refusals change beside the words that the player reads. Set by the rooms that know the player.
struct Refusals {
    struct Effect {
        int code;
        Door<void(uint64_t guid)> act;
        bool isSilent;
    };
    using Act = Door<void(uint64_t guid)>;
    static inline std::array<Effect, 7> Effects{{
        {protocol::ERR_ITEM_PICKUP, Act{"leaving an item that can't be picked up"}, false},
        {protocol::ERR_SKILL_FIRE_ACTIVE, Act{"fire skills that are ready"}, true},
        {protocol::ERR_SKILL_FIRE_EXPIRE, Act{"fire skills that are over"}, true},
        {protocol::ERR_SKILL_POWER_HIT_ACTIVE, Act{"heavy strikes that are ready"}, false},
        {protocol::ERR_SKILL_POWER_HIT_DONE, Act{"heavy strikes that are done"}, false},
        {protocol::ERR_SKILL_POWER_DISABLE, Act{"heavy strikes that are off"}, false},
        {protocol::ERR_SKILL_REPEL_COLLIDE, Act{"a rush that was stopped"}, false},
    }};
};
