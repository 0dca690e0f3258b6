// A small panel beside a skill: which of the keys F1 to F8 uses it, alone or with Ctrl. The keys go to the server when
// the page of skills closes.
#pragma once

#include "game/gui/controls/game_window.h"

#include <cstdint>
#include <functional>

class SkillHotKey : public GameWindow {
public:
    // Opens below the button, or closes the one that is open there. `changed` shows the keys' marks anew.
    static void Toggle(RDWndBase& page, const RDWndBase& button, uint16_t skill, std::function<void()> changed);

private:
    SkillHotKey(RDWndBase& page, uint16_t skill, std::function<void()> changed);
    void Choose(size_t key);

    const uint16_t m_skill;
    std::function<void()> m_changed;
};
