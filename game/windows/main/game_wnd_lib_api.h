// The commands behind the buttons of the main interface: they open and close windows, and have the player's role do
// things. Scripts call them by the same names.
#pragma once

#include <string_view>

class RDWndItemCtrl;

class GameWndLibAPI {
public:
    // "OnOpenPakage" opens the bag, or closes it. False for a command that there isn't.
    static bool Run(std::string_view command);

    // The page of the player's own window on which skills are put onto the bar.
    static void OpenSkillSet(int page);

    // ---- Cells of what the player or his hero wears

    // Something hangs on the pointer: it is put on, or applied to what is worn there.
    static void RoleEquimentOnLBtnUp(RDWndItemCtrl& cell);
    // Into the first free cell of his bag.
    static void EquimentOnRBtnUp(const RDWndItemCtrl& cell);
    static void PutPackageItemToRoleEquipment(int site, int bagCell);
};
