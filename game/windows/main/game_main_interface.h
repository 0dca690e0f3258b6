// What lies over the world while the player is in it: one window as large as the screen that makes its parts, places
// them, and says which lies above which. It is made anew when the screen has another size.
#pragma once

#include "game/gui/hud.h"
#include "game/windows/main/other_role_head_info.h"

#include <string>

class RoleManager;

class GameMainInterface : public RDWndBase {
public:
    explicit GameMainInterface(const std::string& ID);

    // The panel of whom the player has chosen. It is there all the time, and follows the choice by itself.
    void ShowOtherRoleHeadInfo();
    void CloseOtherRoleHeadInfo();
    // With the other look that the settings may have chosen.
    void ReCreateSkillBar();

    void UpDatedataM() override;
    void CloseM() override;

protected:
    void OnDestroy() override;

private:
    RDWndBase* Make(const char* ID, const char* kind);
    void WatchChoice(const RoleManager& roles);
    void WatchHero(const RoleManager& roles);

    RefTo<OtherRoleHeadInfo> m_pOtherRoleHeadInfo; // on the desktop
    uint64_t m_chosen = 0;                         // as the panel has it
    bool m_hasHero = false;                        // out there
};
