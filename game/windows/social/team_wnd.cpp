#include "game/windows/social/team_wnd.h"

#include "common/text.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/input_box.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_list_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/hud.h"
#include "game/net/net_module.h"
#include "game/player/tools.h"
#include "game/protocol/servant_messages.h"
#include "game/stores/chat_data.h"
#include "game/stores/chat_sending.h"
#include "game/stores/prompts.h"

namespace {

TeamDataMgr& Team()
{
    return TeamDataMgr::Instance();
}

const bool s_knowsTeamWnd = GUIFormManager::Know<TeamWnd>() &&
                            InputBox::FillRequest(eInputBoxType_AddTeamPlayer,
                                                  [](InputBox&, const std::string& name) {
                                                      Team().TeamCatchReq(name);
                                                      return true;
                                                  }) &&
                            InputBox::FillRequest(eInputBoxType_DelTeamPlayer, [](InputBox&, const std::string& name) {
                                Team().TeamKickReq(name);
                                return true;
                            });

} // namespace

TeamWnd::TeamWnd(const std::string& ID) : GameWindow(ID)
{
    DoDialogOpen();
    Build();
    ModifyWndProperty(this, WndClosesByEsc | WndMovable);
    OnChildUp("CloseBtn", [this] { CloseM(); });
    for (const char* const button : {"NewBtn", "AddBtn"})
        OnChildUp(button, [] { InputBox::AskForName(eInputBoxType_AddTeamPlayer, "请输入您想添加进队伍的人的名字"); });
    OnChildUp("DelBtn", [this] {
        InputBox::AskForName(eInputBoxType_DelTeamPlayer, "请输入您想从队伍中删除的人的名字", m_SelMemberName);
    });
    OnChildUp("LeaveBtn", [] {
        if (!Team().GetTeamInfo().members.empty())
            Modules::Net()->Send(protocol::TeamLeave());
    });
    // The server turns the switch; its mark follows.
    if (auto* const allows = Child<RDWndCheck>("AllowCB")) {
        allows->SetAutoChange(false);
        allows->SetOnPress([allows](EventDataD&) {
            constexpr protocol::u8 kTeam = 1;
            Modules::Net()->Send(protocol::PlayerSwitch{.id = kTeam, .value = !allows->GetCheckM()});
        });
    }
    if (auto* const leader = Child<RDWndEdit>("LeaderEdit")) {
        leader->SetTextColor(RDColor(255, 156, 0, 255));
        leader->SetEnableM(false);
    }
    if (auto* const list = Child<RDWndListBox>("MemberLB")) {
        list->SetScrollBarImage(0, 0, 0, 0);
        list->SetFillAllLineBack(false);
        list->SetColumnNum(2);
        list->SetColumnPos(0, 0);
        list->SetColumnPos(1, 107);
        list->SetOnSelectChange([this](EventDataD& data) { MemberLB_OnSelectChange(data.pos); });
        if (auto* const bar = Child<RDWndScrollBarV>("VScrollBar")) {
            bar->SetStep(5);
            bar->SetOnScroll([list](EventDataD& data) { list->msgExternalScroll(data); });
            list->SetOnPosChange([list, bar](EventDataD&) { list->makeExternalScrollBar(bar); });
        }
    }
    UpdateUI_Members(false);
}

void TeamWnd::OnDestroy()
{
    DoDialogClose();
    GameWindow::OnDestroy();
}

void TeamWnd::UpdataRoleProperty()
{
    if (auto* const allows = Child<RDWndCheck>("AllowCB"))
        allows->SetCheckM(Tools::GetSelfTeamSwitch());
}

void TeamWnd::UpdateUI_Members(bool joined)
{
    constexpr int64_t PLAYER_TEAM_ROW_BG = 1901101040;
    const protocol::TEAM_INFO& team = Team().GetTeamInfo();
    const bool isIn = !team.members.empty(), isLeader = Team().IsLeader();
    UpdataRoleProperty();
    EnableChild("NewBtn", !isIn);
    EnableChild("AddBtn", isLeader);
    EnableChild("DelBtn", isLeader);
    EnableChild("LeaveBtn", isIn);
    SetChildText("LeaderEdit", isIn ? team.leader_name : "");
    if (isIn && joined)
        TellOfJoining();
    auto* const list = Child<RDWndListBox>("MemberLB");
    if (!list)
        return;
    list->FillAnew([&] {
        for (const protocol::TEAM_MEMBER& member : team.members)
            if (member.name != team.leader_name) {
                list->ListAddString(member.name);
                list->ListAddString(""); // a row each
                list->SetSelectImage(list->GetStrNum() - 1, PLAYER_TEAM_ROW_BG);
            }
    });
    if (auto* const bar = Child<RDWndScrollBarV>("VScrollBar"))
        list->makeExternalScrollBar(bar);
}

void TeamWnd::TellOfJoining() const
{
    constexpr uint32_t kNewMember = 100157;
    constexpr int kJoined = 449;
    if (!Team().ShowTeamMsg())
        return;
    if (Team().IsLeader())
        Prompts::Show(kNewMember);
    else
        ChatDataMgr::Instance().AddSystemInfo(
            common::FillText(MultiLanguageManager::Instance().GetText(kJoined), {Team().GetTeamInfo().leader_name}));
}

// Whoever is pressed can be talked to, or sent away.
void TeamWnd::MemberLB_OnSelectChange(RDPoint cell)
{
    const auto* const list = Child<RDWndListBox>("MemberLB");
    m_SelMemberName = list && cell.y >= 0 ? list->GetString(cell.y, 0) : ""; // wherever in his row
    const RDWndBase* const chat = Hud::Find("ChatWindow");
    if (!m_SelMemberName.empty() && chat && chat->GetVisibleM()) // a folded one would cover the choice
        ChatSending::StartPrivateChat(m_SelMemberName);
}
