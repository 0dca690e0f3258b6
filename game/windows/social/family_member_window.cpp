#include "game/windows/social/family_member_window.h"

#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/framework/modules.h"
#include "game/gui/controls/input_box.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/text_tools.h"
#include "game/gui/ui_manager.h"
#include "game/net/net_module.h"
#include "game/protocol/role_messages.h"
#include "game/session/game_status.h"
#include "game/stores/chat_data.h"
#include "game/stores/chat_sending.h"
#include "game/stores/friend_data.h"
#include "game/stores/prompts.h"
#include "game/stores/team_data.h"
#include "game/windows/social/family_lists.h"
#include "game/windows/social/family_titles.h"
#include "game/windows/social/family_window.h"

#include "common/encoding.h"
#include "engine/core/device.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

using protocol::MEMBER_INFO;

namespace {

constexpr const char* kInfoPanel = "FamilyMemberInfoWnd";
const RDColor kAway(140, 140, 150, 255);

// ---- The menu

struct Deed {
    const char* text;
    void (*run)(const std::string& name);
};

constexpr Deed kDeeds[] = {
    {"加为好友", FriendDataMgr::ReqForAddFriend},
    {"邀请入队", [](const std::string& name) { TeamDataMgr::Instance().TeamCatchReq(name); }},
    {"发送密语", [](const std::string& name) { ChatSending::StartPrivateChat(name); }},
    {"复制姓名",
     [](const std::string& name) {
         constexpr int kCopied = 69;
         engine::Device::SetClipboard(name);
         ChatDataMgr::Instance().AddSystemInfo(MultiLanguageManager::Instance().GetText(kCopied));
     }},
    {"加入仇人列表", FriendDataMgr::ReqForAddBlackList},
    {"查看资料",
     [](const std::string& name) {
         if (name != GameStatus::Instance().m_PlayerSelfName)
             Modules::Net()->Send(protocol::PlayerQuery{.player_name = name});
     }},
};

// Of the page that is open now, if there is one.
FamilyMemberWnd* Members()
{
    const FamilyWnd* const family = FamilyWnd::Current();
    return family ? family->GetMemberWnd() : nullptr;
}

// ---- The panel that tells of one member

class FamilyMemberInfoWnd : public FamilyDialog {
public:
    FamilyMemberInfoWnd(const std::string& ID, RDWndBase* parent) : FamilyDialog(ID, parent)
    {
        ModifyWndProperty(this, WndClosesByEsc | WndMovable);
        for (int line = 0; line < kLines; ++line)
            if (auto* const field = Part<RDWndEdit>(NameOf(line)))
                field->SetCanEdit(false);
        OnChildUp("Close", [this] { SetVisibleM(false); });
    }

    void UpdateUI(const MEMBER_INFO& member)
    {
        constexpr int kLevel = 477;
        const std::string lines[kLines] = {member.player_name,
                                           std::to_string(member.level) + LanguageText(kLevel),
                                           Families().GetTitleNameByTitleID(member.title_id),
                                           std::to_string(member.cur_ctrb),
                                           std::to_string(member.totle_ctrb),
                                           std::to_string(member.kills),
                                           GetTimeStrWithFormat(member.join_time, "%Y-%m-%d")};
        for (int line = 0; line < kLines; ++line)
            SetChildText(NameOf(line), lines[line]);
        SetVisibleM(true);
    }

private:
    static constexpr int kLines = 7;
    static std::string NameOf(int line) { return "Edit" + std::to_string(line); }
};

} // namespace

FamilyMemberWndMenu::FamilyMemberWndMenu(std::string ID, RDWndBase* parent) : RDWndPopupMenu(std::move(ID), parent)
{
    int item = 0;
    for (const Deed& deed : kDeeds)
        AddItem(item++, deed.text, 0, -1, kItemPicture);
    SetOnPopupMenuClick([](EventDataD& data) {
        const FamilyMemberWnd* const members = Members();
        if (members && members->GetCurMember() && data.lParam >= 0 && size_t(data.lParam) < std::size(kDeeds))
            kDeeds[data.lParam].run(std::string(members->GetCurMember()->player_name));
    });
}

// ---- FamilyMemberWnd

FamilyMemberWnd::FamilyMemberWnd(const std::string& ID, RDWndBase* parent)
    : FamilyDialog(ID, parent), m_pager(*this, FamilyDataMgr::FAMILY_MEMBER_PAGE_SIZE)
{
    constexpr int kSearch = 146, kLongestSearch = 14;
    if (auto* const label = Part<RDWndStatic>("SearchStatic"))
        label->SetText(LanguageText(kSearch));
    if (auto* const search = Part<RDWndEdit>("SearchStrEdit"))
        search->SetMaxCharNum(kLongestSearch);
    EnableChild("MemberNumEdit", false);
    m_pager.Bind([this] { AskForPage(); });
    BindButtons();
    m_pMenu = new FamilyMemberWndMenu(
        fmt::format("FamilyMemberWndMenu{}{}", GetGUIID(), TimerManager::Instance().m_FrameCount),
        UIManager::The().GetDeskTopM());
    if (auto* const members = Part<RDWndListBox>("MembersLB")) {
        members->SetColumnNum(4);
        members->SetAlwaysSelectChange(true);
        members->SetOnSelectChange([this](EventDataD& data) { Choose(data.pos.y); });
    }
    if (auto* const titles = Part<RDWndListBox>("TitlesLB"))
        titles->SetOnSelectChange([this, titles](EventDataD& data) {
            const uint32_t title = titles->GetTextID(data.pos.y);
            if (std::exchange(m_title, title) != title)
                StartAgain();
        });
    OnFamilyChanged(FamilyPart::BasicInfo);
    ShowTitles();
}

void FamilyMemberWnd::OnDestroy()
{
    if (RDWndBase* const menu = m_pMenu.Get())
        menu->CloseM();
    FamilyDialog::OnDestroy();
}

void FamilyMemberWnd::BindButtons()
{
    OnChildUp("SearchMemberBtn", [this] { Search(); });
    OnChildUp("AddMemberBtn", [] {
        constexpr int kLongestName = 20;
        InputBox::Open(eInputBoxType_MemberAdd, kLongestName, "待加入家族的玩家:");
    });
    OnChildUp("DelMemberBtn", [this] {
        constexpr uint32_t kNobody = 100151, kOneself = 100152;
        if (!m_CurMember)
            return Prompts::Show(kNobody);
        if (m_CurMember->player_guid == GameStatus::Instance().m_PlayerSelfID)
            return Prompts::Show(kOneself);
        Families().FamilyMemberDelReq(m_CurMember->player_guid);
        Forget();
        AskForPage();
    });
    OnChildUp("QuitMemberBtn", [] { Families().FamilyQuitReq(); });
    OnChildUp("TitleSetBtn", [this] {
        constexpr uint32_t kNobody = 100153;
        if (m_CurMember)
            OpenTitles(true);
        else
            Prompts::Show(kNobody);
    });
    OnChildUp("TitleEditBtn", [this] { OpenTitles(false); });
    OnChildUp("TitleResetBtn", [this] {
        constexpr int kNobody = 147;
        if (!m_CurMember)
            return MessageBox::Tell(LanguageText(kNobody));
        if (m_CurMember->title_id > FamilyDataMgr::Leader)
            Families().FamilyTitleRepealReq(m_CurMember->player_guid);
    });
}

void FamilyMemberWnd::OpenTitles(bool forMember)
{
    GUIFormManager& windows = GUIFormManager::Instance();
    windows.ShowClass<FamilyTitleWnd>();
    if (FamilyTitleWnd* const titles = windows.GetClass<FamilyTitleWnd>())
        titles->SetInfo(forMember ? m_CurMember : std::nullopt);
}

// ---- Which members are wanted

void FamilyMemberWnd::Reflesh()
{
    m_pager.Reset();
    if (const auto* const frame = dynamic_cast<const FamilyWnd*>(GetParentM()))
        frame->ShowChild("ApplyListBtn", true);
    Families().FamilyInfoReqSend(eFamilyInfoReq_Title);
    AskForPage();
}

void FamilyMemberWnd::Search()
{
    constexpr int kTooShort = 67;
    constexpr size_t kShortest = 2;
    const auto* const field = Part<RDWndEdit>("SearchStrEdit");
    const std::string text = field ? field->GetTextM() : "";
    if (common::Utf16Length(text) < kShortest)
        return MessageBox::Tell(LanguageText(kTooShort));
    StartAgain(text);
}

void FamilyMemberWnd::StartAgain(std::string search)
{
    m_search = std::move(search);
    Forget();
    m_pager.Restart();
    AskForPage();
}

void FamilyMemberWnd::AskForPage()
{
    const auto* const frame = dynamic_cast<const FamilyWnd*>(GetParentM());
    Families().FamilyInfoReqSend(
        frame && frame->ShowsOnlineOnly() ? eFamilyInfoReq_MemberOL : eFamilyInfoReq_Member,
        {.start_index = m_pager.Start(), .req_count = m_pager.Size(), .title_id = m_title, .info = m_search});
}

// ---- What is shown

void FamilyMemberWnd::OnFamilyChanged(FamilyPart part)
{
    switch (part) {
    case FamilyPart::BasicInfo:
        return SetChildText("MemberNumEdit", std::to_string(Families().GetBasicInfo().members_num));
    case FamilyPart::Titles:
        return ShowTitles();
    case FamilyPart::Members:
        return ShowMembers();
    case FamilyPart::MemberNews:
        if (!GetVisibleM())
            return;
        Families().FamilyInfoReqSend(eFamilyInfoReq_BasicInfo); // how many they are
        return AskForPage();
    default:
        return;
    }
}

void FamilyMemberWnd::ShowTitles()
{
    auto* const titles = Part<RDWndListBox>("TitlesLB");
    if (!titles)
        return;
    titles->Clear();
    titles->ListAddString("全部");
    for (const auto& [id, name] : Families().GetTitles()) {
        titles->ListAddString(name);
        titles->SetTextID(titles->GetStrNum() - 1, id);
    }
    titles->SetCurSel(std::max(titles->GetIdx(m_title), 0));
}

void FamilyMemberWnd::ShowMembers()
{
    m_pager.Update(Families().GetTotalMemberNum());
    auto* const rows = Part<RDWndListBox>("MembersLB");
    if (!rows)
        return;
    rows->Clear();
    for (const MEMBER_INFO& member : Families().GetMembers()) {
        rows->ListAddString(member.player_name);
        rows->ListAddString(std::to_string(member.level));
        rows->ListAddString(Families().GetTitleNameByTitleID(member.title_id));
        rows->ListAddString(std::to_string(member.cur_ctrb));
        if (!member.is_online)
            rows->SetTextColorByIdx(rows->GetStrNum() - 1, kAway);
    }
    // Whoever was chosen is so still, with what is new about him.
    const MEMBER_INFO* const same = m_CurMember ? Families().GetMemberInfoByName(m_CurMember->player_name) : nullptr;
    if (same)
        m_CurMember = *same;
    else
        Forget();
}

// A second press on the same one offers what can be done with him.
void FamilyMemberWnd::Choose(int row)
{
    const auto& members = Families().GetMembers();
    if (row < 0 || size_t(row) >= members.size())
        return;
    const MEMBER_INFO& member = members[size_t(row)];
    const bool isAgain = m_CurMember && m_CurMember->player_guid == member.player_guid;
    m_CurMember = member;
    DisplayPlayerInfo(member);
    if (auto* const menu = static_cast<FamilyMemberWndMenu*>(m_pMenu.Get()); menu && isAgain)
        menu->ShowPopupMenu(true);
}

void FamilyMemberWnd::Forget()
{
    m_CurMember.reset();
    if (const auto* const frame = dynamic_cast<const FamilyWnd*>(GetParentM()))
        frame->ShowChild(kInfoPanel, false);
}

void FamilyMemberWnd::DisplayPlayerInfo(const MEMBER_INFO& member)
{
    RDWndBase* const frame = GetParentM();
    if (!frame)
        return;
    auto* panel = frame->Part<FamilyMemberInfoWnd>(kInfoPanel);
    if (!panel) {
        panel = new FamilyMemberInfoWnd(kInfoPanel, frame);
        const int free = GetDeviceWidth() - frame->GetPosInScreenM().x; // beside it, as far as the screen goes
        panel->SetPosM(std::min(frame->GetSizeM().cx, free - panel->GetSizeM().cx), 0);
    }
    panel->UpdateUI(member);
    panel->BringTopM(); // the page that was just pressed has come there
}

// ---- What the player may do

void FamilyMemberWnd::UpDatedataM()
{
    UpdateButtons();
    FamilyDialog::UpDatedataM();
}

// The windows that these open work on the same things, so one at a time.
void FamilyMemberWnd::UpdateButtons() const
{
    const GUIFormManager& windows = GUIFormManager::Instance();
    const bool isManager = Families().IsManager();
    for (const char* const button : {"AddMemberBtn", "DelMemberBtn"})
        EnableChild(button, isManager);
    const bool canOpenTitles = isManager && !windows.GetClass<FamilyTitleWnd>();
    for (const char* const button : {"TitleSetBtn", "TitleEditBtn", "TitleResetBtn"})
        EnableChild(button, canOpenTitles);
    EnableChild("QuitMemberBtn", Families().HasFamily() && Families().GetSelfTitleID() != FamilyDataMgr::Leader);
    if (const auto* const frame = dynamic_cast<const FamilyWnd*>(GetParentM()))
        frame->EnableChild("ApplyListBtn", isManager && !windows.GetClass<FamilyApplierWnd>());
}
