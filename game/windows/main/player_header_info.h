// The player's own head in the corner of the screen, and the list of the states that he is in.
#pragma once

#include "game/stores/game_data_obsever.h"
#include "game/windows/main/hud_window.h"

#include <array>

class PlayerHeaderInfo : public HudWindow, private RolePropertyObsever {
public:
    PlayerHeaderInfo(const std::string& ID, RDWndBase* parent);

    void UpDatedataM() override;
    // Presses beside its buttons are for what lies below.
    bool PtInWindowM(int, int) override { return false; }

private:
    void UpdataRoleProperty() override { NoteNews(); }
    void ShowRole(const Player& role);
    void ShowBuffCount(const Player& role);

    int m_shownBuffs = -1;
    uint64_t m_shownRole = 0;
};

class MobileBuffPanel : public HudWindow {
public:
    MobileBuffPanel(const std::string& ID, RDWndBase* parent);
    void UpDatedataM() override;

private:
    static constexpr size_t kMost = 20;
    struct Row {
        RefTo<RDWndImage> icon, line;
        WndRef name, time, description;
        void Show(bool on) const;
    };
    void Refresh();

    uint32_t m_LastUpdataTick = 0;
    WndRef m_pBackImage;
    std::array<Row, kMost> m_rows;
};
