// The commands behind the buttons of the main interface: they open and close windows, and have the player's role do
// things. Scripts call them by the same names.
#pragma once

#include <string_view>

class GameWndLibAPI {
public:
    // "OnOpenPakage" opens the bag, or closes it. False for a command that there isn't.
    static bool Run(std::string_view command);

    // The page of the player's own window on which skills are put onto the bar.
    static void OpenSkillSet(int page);
};
