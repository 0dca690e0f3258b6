// The head of whom the player has chosen: portrait, name, level, health, inner force and the states that he is in.
// Monsters with much health have several bars, one above the other, and the number of those that are left. A right
// click on the portrait opens what one can do with a player.
#pragma once

#include "game/gui/controls/wnd_popup_menu.h"
#include "game/windows/main/buff_info.h"
#include "game/windows/main/hud_window.h"

#include <cstdint>
#include <vector>

class Monster;

class OtherHeaderMenu : public PopupMenu {
public:
    OtherHeaderMenu(const std::string& ID, RDWndBase* parent);
    // The one on the desktop, made when it is first asked for.
    static OtherHeaderMenu& Shared();
    void ShowFor(const Role& role);

private:
    void OnMenuItemClick(int item) const;

    uint64_t m_HeaderGUID = 0;
};

// Which of a monster's bars a value is in, and how much of that bar. The highest one has what is left over too.
struct HealthBars {
    int64_t single = 0, most = 0; // health of a bar, and of the monster

    int Count() const { return most < single ? 1 : int(most / single); }
    int IndexOf(int64_t health) const; // 0 is the last one
    float FillOf(int64_t health) const;
};

class OtherRoleHeadInfo : public HudWindow {
public:
    static constexpr int MAX_BLOOD_NUM = 4;

    OtherRoleHeadInfo(const std::string& ID, RDWndBase* parent);

    void SetRoleGUID(uint64_t id); // 0 for none
    uint64_t GetRoleGUID() const { return m_RoleGUID; }
    void RectifyPos(); // in the middle of the upper edge

    void UpDatedataM() override;
    bool PtInWindowM(int x, int y) override;
    void CloseM() override;

private:
    // What is shown beside the bars.
    struct Head {
        std::string name;
        int64_t level = -1;
        int64_t portrait = 0; // 0 keeps the last one
        int64_t singleBar = 0;
    };
    Head HeadOf(const Role& role) const;
    static Head HeadOfMonster(const Monster& monster, const AvatarDB* look);
    Head HeadOfPlayer(const Player& player, const AvatarDB* look) const;
    int64_t PortraitOf(int job, int gender) const;
    static void TellScripts(uint64_t id);

    void ShowHealth(const Role& role, int64_t singleBar);
    void ShowBars(HealthBars bars, int64_t health);
    void ShowBarCount(int count);
    void PlacePortrait(bool isMonster) const;
    void OnHeaderRBtn();

    uint64_t m_RoleGUID = 0;
    BuffRow m_buffs;
    float m_RealTimeHP = -1, m_RealTimeInnerForce = -1; // as shown, on their way to the real ones; -1 begins there
    bool m_bShowBuff, m_OtherRoleHeadInfoClickUseSize;
    int64_t m_firstDigit;
};
