#include "game/windows/main/team_member_window.h"

#include "game/gui/hud.h"
#include "game/lua/lua_manager.h"
#include "game/session/game_status.h"

#include <fmt/format.h>

#include <algorithm>

HUD_PART(TeamMemberWindow);

namespace {

void Show(RDWndBase* window, bool on)
{
    if (window && window->GetVisibleM() != on)
        window->SetVisibleM(on);
}

template <class Press>
RDWndButton* MakeButton(const char* name, RDWndBase* owner, int64_t image, int y, Press press)
{
    auto* const button = new RDWndButton(name, owner, image, 0, y, RDWndBase::RD_INT_INF, RDWndBase::RD_INT_INF);
    button->SetOnPress([press](EventDataD&) { press(); });
    return button;
}

} // namespace

TeamMemberWindow::TeamMemberWindow(const std::string& ID, RDWndBase* parent)
    : RDWndBase(ID, parent),
      m_TeamMemberWindowRows(std::max(LuaManager::Instance().GetLuaGlobal("TeamMemberWindowRows", 5), 1))
{
    constexpr int64_t kHide = 1900300100, kShow = 1900300104;
    constexpr int kButton = 28;
    m_pHideBtn = MakeButton("HideBtn", this, kHide, 0, [this] { Slide(true); });
    m_pShowBtn = MakeButton("ShowBtn", this, kShow, 0, [this] { Slide(false); });
    m_pHideBtn.Get()->SetHint("隐藏组队面板");
    m_pShowBtn.Get()->SetHint("显示组队面板");
    Show(m_pHideBtn.Get(), GameStatus::Instance().m_ShowTeamMemberWindow);
    Show(m_pShowBtn.Get(), !GameStatus::Instance().m_ShowTeamMemberWindow);
    m_pEmptyWnd = new RDWndBase("TeamMemberWindow_Empty", this);
    m_pEmptyWnd.Get()->SetPosM(0, kButton);
    UpdateUI_Members(false);
}

// With the first team: most of the time there is none.
void TeamMemberWindow::MakeHeads()
{
    constexpr int64_t kLeft = 1900340074, kRight = 1900340070;
    constexpr int kGapX = 5, kGapY = 16;
    RDWndBase* const column = m_pEmptyWnd.Get();
    for (int i = 0; i < kPages * m_TeamMemberWindowRows; ++i) {
        auto* const head = new TeamRoleHeadInfo(fmt::format("TEAMROLE_{}", i), column);
        m_TeamRoleWndSizeX = head->GetSizeM().cx + kGapX;
        m_TeamRoleWndSizeY = head->GetSizeM().cy + kGapY;
        head->SetPosM(0, i % m_TeamMemberWindowRows * m_TeamRoleWndSizeY);
        m_pTeamRoles.push_back(head);
    }
    const auto turn = [this](bool first) {
        return [this, first] {
            if (m_AnimMoveSpeed != 0)
                return;
            m_IsFirstPage = first;
            ShowPage();
        };
    };
    m_pLeftArrowBtn = MakeButton("LeftBtn", column, kLeft, 0, turn(true));
    m_pRightArrowBtn = MakeButton("RightBtn", column, kRight, 0, turn(false));
    if (!GameStatus::Instance().m_ShowTeamMemberWindow) {
        column->SetPosM(-m_TeamRoleWndSizeX, column->GetPosM().y);
        column->SetVisibleM(false);
    }
}

int TeamMemberWindow::CountOthers() const
{
    return int(TeamDataMgr::Instance().GetTeamInfo().members.size()) - 1;
}

void TeamMemberWindow::UpdateUI_Members(bool)
{
    SetVisibleM(CountOthers() > 0);
    if (GetVisibleM() && m_pTeamRoles.empty() && m_pEmptyWnd) // none while it closes
        MakeHeads();
    m_IsFirstPage |= m_TeamMemberWindowRows >= CountOthers();
    const auto& others = TeamDataMgr::Instance().GetTeamMemberInfos().Entries();
    for (size_t i = 0; i < m_pTeamRoles.size(); ++i)
        if (TeamRoleHeadInfo* const head = m_pTeamRoles[i].Get())
            head->SetRoleGUID(i < others.size() ? others[i].first : 0);
    ShowPage();
}

void TeamMemberWindow::UpDatedataM()
{
    if (m_AnimMoveSpeed != 0 && GetVisibleM())
        Move();
    RDWndBase::UpDatedataM();
}

void TeamMemberWindow::Slide(bool isOut)
{
    constexpr int kStep = 10;
    RDWndBase* const column = m_pEmptyWnd.Get();
    if (m_AnimMoveSpeed != 0 || !column)
        return;
    m_AnimMoveSpeed = isOut ? -kStep : kStep;
    column->SetPosM(isOut ? 0 : -m_TeamRoleWndSizeX, column->GetPosM().y);
    column->SetVisibleM(true);
    GameStatus::Instance().m_ShowTeamMemberWindow = !isOut;
    Show(m_pHideBtn.Get(), !isOut);
    Show(m_pShowBtn.Get(), isOut);
}

void TeamMemberWindow::Move()
{
    RDWndBase* const column = m_pEmptyWnd.Get();
    if (!column)
        return;
    const int x = std::clamp(column->GetPosM().x + m_AnimMoveSpeed, -m_TeamRoleWndSizeX, 0);
    column->SetPosM(x, column->GetPosM().y);
    if (x != 0 && x != -m_TeamRoleWndSizeX)
        return;
    m_AnimMoveSpeed = 0;
    column->SetVisibleM(x == 0);
}

// The arrow stands below the last head.
void TeamMemberWindow::ShowPage()
{
    const int rows = m_TeamMemberWindowRows, others = CountOthers();
    for (size_t i = 0; i < m_pTeamRoles.size(); ++i)
        if (TeamRoleHeadInfo* const head = m_pTeamRoles[i].Get())
            Show(head, head->GetRoleGUID() != 0 && m_IsFirstPage == (i < size_t(rows)));
    const int y = (m_IsFirstPage ? rows : std::min(others - rows, rows)) * m_TeamRoleWndSizeY;
    for (const auto& [arrow, isSeen] : {std::pair(m_pLeftArrowBtn, !m_IsFirstPage), {m_pRightArrowBtn, m_IsFirstPage}})
        if (RDWndButton* const button = arrow.Get()) {
            Show(button, isSeen && others > rows);
            if (others > rows && button->GetPosM().y != y)
                button->SetPosM(0, y);
        }
}
