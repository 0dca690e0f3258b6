// For whoever waits for a server's answer: what was asked before the line was cut gets none.
//
//     if (m_line.WasCut())
//         AskAgain();
#pragma once

#include "game/stores/game_item_data.h"

#include <utility>

class LineWatch {
public:
    // Once after each return into the world.
    bool WasCut()
    {
        const uint32_t beginning = GameItemData::Instance().Beginning();
        return std::exchange(m_known, beginning) != beginning;
    }

private:
    uint32_t m_known = GameItemData::Instance().Beginning();
};
