// The player's team: its leader, the others, and what he may do about them.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/stores/game_data_obsever.h"
#include "game/stores/team_data.h"

#include <string>

class TeamWnd : public GameWindow, private TeamView, private RolePropertyObsever {
public:
    explicit TeamWnd(const std::string& ID);

protected:
    void OnDestroy() override;

private:
    void UpdateUI_Members(bool joined) override;
    void UpdataRoleProperty() override;
    void TellOfJoining() const;
    void MemberLB_OnSelectChange(RDPoint cell);

    std::string m_SelMemberName;
};
