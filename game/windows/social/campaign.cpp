#include "game/windows/social/campaign.h"

#include "game/data/language_texts.h"
#include "game/framework/managers.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/controls/wnd_scroll_bar.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/leave_game.h"
#include "game/roles/role_manager.h"
#include "game/session/game_status.h"
#include "game/settings/basic_setting.h"
#include "game/settings/game_setting_parse.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

constexpr const char *kPerson = "CampaignNPCEdit", *kDescription = "CampaignDescRE", *kAward = "CampaignAwardRE";

const bool s_knowsCampaign = GUIFormManager::Know<Campaign>() && GUIFormManager::Know<CampaignLeft>();
const bool s_asks = LeaveGame::CampaignLeft.Fill([](bool quits) {
    GUIFormManager& windows = GUIFormManager::Instance();
    windows.ShowClass<CampaignLeft>();
    if (CampaignLeft* const window = windows.GetClass<CampaignLeft>()) {
        window->SetQuiteType(quits);
        window->BringTopM();
    }
});

std::string Numbered(const char* name, int number)
{
    return name + std::to_string(number);
}

} // namespace

// ---- CampaignDialog

CampaignDialog::CampaignDialog(const std::string& ID) : GameWindow(ID)
{
    DoDialogOpen();
    Build();
    ModifyWndProperty(this, WndClosesByEsc | WndMovable);
    OnChildUp("CloseBtn", [this] { CloseM(); });
    if (auto* const person = Part<RDWndEdit>(kPerson)) {
        person->AddFlagsM(flg_dlgEdit_textInCenter);
        person->SetEnableM(false);
    }
    for (const char* const text : {kDescription, kAward})
        if (auto* const rich = Part<RDWndRichEdit>(text)) {
            rich->SetFlagsM(flg_wndBase_useBkBuffer);
            rich->SetEditEnable(false);
        }
}

void CampaignDialog::OnDestroy()
{
    DoDialogClose();
    GameWindow::OnDestroy();
}

void CampaignDialog::ShowDetails(const protocol::CampaignDetailAck& detail) const
{
    SetChildText(kPerson, detail.npc);
    for (const auto& [ID, text] : {std::pair(kDescription, &detail.desc), std::pair(kAward, &detail.award)})
        if (auto* const rich = Part<RDWndRichEdit>(ID)) {
            rich->Clear();
            rich->AppendString(*text);
            rich->ChangeLine(true);
        }
}

// ---- Campaign

Campaign::Campaign(const std::string& ID) : CampaignDialog(ID)
{
    if (auto* const tips = Part<RDWndCheck>("AutoPopTipCB")) {
        const GameSettingParse& settings = GameSettingParse::Instance();
        tips->SetCheckM(!settings.GetGameBasicSetting()->m_AutoPopCampaign);
        tips->SetOnCheckChange([tips, &settings](EventDataD&) {
            settings.GetGameBasicSetting()->m_AutoPopCampaign = !tips->GetCheckM();
            settings.SaveGameBasicSetting();
        });
    }
    if (auto* const title = Part<RDWndEdit>("CampaignListTitleEdit")) {
        title->AddFlagsM(flg_dlgEdit_textInCenter | flg_dlgEdit_textInMid);
        title->SetTextColor(RDColor(91, 140, 57, 255));
        title->SetEnableM(false);
    }
    OnChildUp("BtnPageFirst", [this] { ShowPage(0); });
    OnChildUp("BtnPageSecond", [this] { ShowPage(1); });
    ShowPage(std::exchange(GameStatus::Instance().m_PopCampaignSecondPage, false));
    CampaignDataMgr::Instance().Refresh();
}

void Campaign::UpdateUI()
{
    SetChildText("CampaignListTitleEdit", "");
}

// The scripts draw the rows, so those that a look brings along stay hidden.
void Campaign::ShowPage(int page)
{
    constexpr struct {
        const char* name;
        int count;
    } kRows[] = {{"Btn1Join", 10}, {"Btn2Join", 6}, {"Icon", 6}};
    for (const auto& [button, itsPage] : {std::pair("BtnPageFirst", 0), std::pair("BtnPageSecond", 1)})
        if (auto* const found = Part<RDWndButton>(button))
            found->SetIsActivePageBtn(itsPage == page);
    for (const auto& row : kRows)
        for (int i = 0; i < row.count; ++i)
            ShowChild(Numbered(row.name, i), false);
}

// ---- CampaignLeft

CampaignLeft::CampaignLeft(const std::string& ID) : CampaignDialog(ID)
{
    SetFlagsM(flg_wndBase_autoTop);
    SetActiveM(true);
    OnChildUp("ExitGame", [this] { Leave(); });
    OnChildUp("ReturnGame", [this] { CloseM(); });
    auto* const bar = Part<RDWndScrollBarV>("VScrollBar");
    if (auto* const list = Part<RDWndListBox>("CampaignList")) {
        constexpr int kCountColumn = 155, kRowOffset = 15;
        m_pCampaignLeftLB = list;
        list->SetScrollBarImage(0, 0, 0, 0);
        if (list->GetColumnNum() != 2) { // the layout hasn't placed them
            list->SetColumnNum(2);
            list->SetColumnPos(0, 0);
            list->SetColumnPos(1, kCountColumn);
            list->SetOffsetY(kRowOffset);
        }
        list->SetOffsetX(0);
        list->SetOnSelectChange([this](EventDataD& data) { Select(data.pos.y); });
        list->SetOnPosChange([this, list, bar](EventDataD&) {
            list->makeExternalScrollBar(bar);
            UpdateJoinBtns();
        });
    }
    if (bar) {
        bar->SetRangeM(0, 100);
        bar->SetStep(5);
        bar->SetCurPosNoEvent(1);
        bar->SetOnScroll([this](EventDataD& data) {
            if (RDWndListBox* const list = m_pCampaignLeftLB.Get())
                list->msgExternalScroll(data);
            UpdateJoinBtns();
        });
    }
    for (int i = 0; i < kMostButtons; ++i)
        OnChildUp(Numbered("BtnJoin", i), [this, i] { Join(i); });
    SetQuiteType(false);
    UpdateJoinBtns();
    CampaignDataMgr::Instance().Refresh();
}

void CampaignLeft::SetQuiteType(bool quits)
{
    constexpr int kQuits = MultiLanguageManager::U8TEXT + 283, kToLogin = MultiLanguageManager::U8TEXT + 284;
    m_IsQuiteGame = quits;
    SetChildText("ExitGame", MultiLanguageManager::Instance().GetText(quits ? kQuits : kToLogin));
}

void CampaignLeft::Leave()
{
    const bool quits = m_IsQuiteGame;
    CloseM();
    if (quits)
        LeaveGame::DoQuiteGame();
    else
        LeaveGame::DoQuiteToLogin();
}

void CampaignLeft::UpdateUI()
{
    RDWndListBox* const list = m_pCampaignLeftLB.Get();
    const Player* const self = Managers::Role()->GetPlayerSelf();
    if (!list || !self)
        return;
    list->Clear();
    m_CanJoinCampaignByName.clear();
    const CampaignDataMgr& all = CampaignDataMgr::Instance();
    for (const auto* const campaigns :
         {&all.m_CampaignRunningList, &all.m_CampaignWillList, &all.m_CampaignWaitList, &all.m_CampaignOverList})
        AddRows(*campaigns, int(self->m_RoleProperty.Property[protocol::role_level]));
    list->SetVisibleM(true);
    list->makeExternalScrollBar(Part<RDWndScrollBarV>("VScrollBar"));
    UpdateJoinBtns();
}

// One row for all of a name. Its button joins the first of them that can be joined.
void CampaignLeft::AddRows(const CampaignDataMgr::Campaigns& campaigns, int level)
{
    RDWndListBox& list = *m_pCampaignLeftLB.Get();
    for (const CampaignInfoEx& one : campaigns) {
        const protocol::CAMPAIGN_INFO& info = one._Info;
        if (!CampaignDataMgr::IsForLevel(info, level))
            continue;
        const auto [joins, isNew] = m_CanJoinCampaignByName.try_emplace(info.name, 0);
        if (joins->second == 0 && one._CanJoin)
            joins->second = info.id;
        if (!isNew)
            continue;
        list.ListAddString(info.name);
        list.ListAddString(
            fmt::format("{}/{}", info.count, info.max_count ? std::to_string(info.max_count) + " 次" : "无限制"));
        list.SetTextID(list.GetStrNum() - 1, 0, info.id);
    }
}

uint32_t CampaignLeft::CampaignAt(int row) const
{
    const RDWndListBox* const list = m_pCampaignLeftLB.Get();
    const auto found = list && row < list->GetStrNum() ? m_CanJoinCampaignByName.find(list->GetString(row))
                                                       : m_CanJoinCampaignByName.end();
    return found == m_CanJoinCampaignByName.end() ? 0 : found->second;
}

// They stand beside the rows that are in view.
void CampaignLeft::UpdateJoinBtns() const
{
    const RDWndListBox* const list = m_pCampaignLeftLB.Get();
    for (int i = 0; i < kMostButtons; ++i)
        if (auto* const button = Part<RDWndButton>(Numbered("BtnJoin", i))) {
            button->SetVisibleM(list && i < list->GetStrNum());
            button->SetEnableM(list && CampaignAt(list->GetTopIdx() + i) != 0);
        }
}

void CampaignLeft::Join(int button) const
{
    const RDWndListBox* const list = m_pCampaignLeftLB.Get();
    if (const uint32_t campaign = list ? CampaignAt(list->GetTopIdx() + button) : 0)
        CampaignDataMgr::SendCampaignJoinNtf(campaign);
}

void CampaignLeft::Select(int row) const
{
    if (row == -1)
        return;
    ShowDetails({}); // until they come
    CampaignDataMgr::SendCampaignDetailReq(m_pCampaignLeftLB.Get()->GetTextID(row));
}

void CampaignLeft::UpdateUI_Campaign(const protocol::CampaignDetailAck& detail)
{
    const RDWndListBox* const list = m_pCampaignLeftLB.Get();
    const int row = list ? list->GetCurSel().y : -1;
    if (row != -1 && list->GetTextID(row) == detail.id)
        ShowDetails(detail);
}
