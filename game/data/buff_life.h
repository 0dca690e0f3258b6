// How long buffs last.
#pragma once

#include "game/data/skill_tables.h"

// In seconds, whichever unit the server counts this buff in.
inline uint32_t BuffSeconds(uint16_t buff, uint32_t life)
{
    const BuffDB* const row = BuffDBMgr::Instance().Get(buff);
    return row && row->BuffUseMsTime ? life / 1000 : life;
}
