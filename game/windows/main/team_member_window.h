// The heads of the team's other members in a column on two pages. The column slides out of the screen and back.
#pragma once

#include "game/gui/controls/wnd_button.h"
#include "game/stores/team_data.h"
#include "game/windows/main/team_role_head_info.h"

#include <string>
#include <vector>

class TeamMemberWindow : public RDWndBase, private TeamView {
public:
    TeamMemberWindow(const std::string& ID, RDWndBase* parent);
    void UpDatedataM() override;

private:
    static constexpr int kPages = 2;
    void UpdateUI_Members(bool joined) override;
    void MakeHeads();
    void Slide(bool isOut);
    void Move();
    void ShowPage();
    int CountOthers() const;

    RefTo<RDWndBase> m_pEmptyWnd; // what slides
    RefTo<RDWndButton> m_pHideBtn, m_pShowBtn, m_pLeftArrowBtn, m_pRightArrowBtn;
    std::vector<RefTo<TeamRoleHeadInfo>> m_pTeamRoles; // the first page, then the second
    int m_TeamMemberWindowRows;
    int m_TeamRoleWndSizeX = 0, m_TeamRoleWndSizeY = 0; // how far it slides, and from row to row
    int m_AnimMoveSpeed = 0;                            // units in a pass; 0 at rest
    bool m_IsFirstPage = true;
};
