// What lies over the world while the player is in it: one window as large as the screen that makes its parts, places
// them, and says which lies above which. It is made anew when the screen has another size.
#pragma once

#include "game/gui/hud.h"

#include <string>

class GameMainInterface : public RDWndBase {
public:
    explicit GameMainInterface(const std::string& ID);

    // The panel of whom the player has chosen. It is there all the time, hidden.
    void ShowOtherRoleHeadInfo();
    void CloseOtherRoleHeadInfo();
    void ResetOtherRoleHeadInfo() { m_pOtherRoleHeadInfo = {}; }
    // With the other look that the settings may have chosen.
    void ReCreateSkillBar();

    void CloseM() override;

protected:
    void OnDestroy() override;

private:
    RDWndBase* Make(const char* ID, const char* kind);

    WndRef m_pOtherRoleHeadInfo; // on the desktop
};
