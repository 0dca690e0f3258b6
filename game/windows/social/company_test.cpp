// Friends, teams and letters: what the servers' messages make of them, and what their windows show and send.
#include "game/gui/testing/open_box.h"
#include "game/gui/testing/window_looks.h"
#include "game/gui/testing/window_test.h"
#include "game/net/testing/sent_messages.h"
#include "game/roles/testing/test_town.h"
#include "game/script/testing/script_result.h"
#include "game/settings/auto_chat_setting.h"

#include "game/gui/controls/wnd_list_box.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/handlers/chat_handlers.h"
#include "game/handlers/friend_handlers.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/player/player_self.h"
#include "game/protocol/chat_messages.h"
#include "game/protocol/friend_messages.h"
#include "game/protocol/notice_messages.h"
#include "game/protocol/team_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/settings/game_setting_parse.h"
#include "game/stores/call_back_mgr.h"
#include "game/stores/chat_data.h"
#include "game/stores/chat_sending.h"
#include "game/stores/friend_chat_records.h"
#include "game/stores/friend_data.h"
#include "game/stores/mail_data.h"
#include "game/stores/team_data.h"
#include "game/windows/main/team_member_window.h"
#include "game/windows/social/friend_chat_min_wnd.h"
#include "game/windows/social/friend_chat_wnd.h"
#include "game/windows/social/mail_list_wnd.h"
#include "game/windows/social/mail_wnd.h"

#include <gmock/gmock.h>

#include <numeric>

namespace {

using namespace protocol;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The windows have only what the cases press or read.
constexpr const char* kCompanyParts = R"lua(
    local top = LuaGlobal.AttachPartent
    GUI:WndSetSizeM(top, 400, 300)
    local parts = ({
        FriendChatWnd = { edits = "FriendChatWndInputEdit", buttons = "ChatSendBtn MinBtn", texts = "ContentRE" },
        FriendWindow = { lists = "FriendLB RecentContactLB BlackListLB" },
        MailListWnd = { edits = "GUI_PAGE", buttons = "GUI_PREV GUI_NEXT GUI_DELALL GUI_OPEN", lists = "GUI_LIST_MAIL" },
        MailWnd = { edits = "GUI_EDT_GOLD GUI_EDT_YUANBAO", buttons = "GETGOLD GETYUANBAO", items = "ITEM0 ITEM1" },
        TEAMROLE = { edits = "Level RoleName", images = "HeaderImage RoleHP Buff0 Buff1" },
    })[GUI:WndGetIDM(top):match("^(%a+)")] or {}
    Parts(top, parts)
)lua";

constexpr const char* kCompanyLooks[] = {"FriendWindow", "FriendChatWnd", "MailListWnd", "MailWnd", "TeamRoleHeadInfo"};

class Company : public testing::Test {
protected:
    static constexpr uint64_t kSelf = TestTown::kSelf, kTang = 21, kBai = 22, kHua = 23;

    Company()
    {
        KnowSystemFont();
        m_windows.Open();
        HandleChatMessages();
        HandleFriendMessages();
        HandleTeamMessages();
        HandleMailMessages();
        Enter(kSelf);
        TestTown::Me().m_RoleProperty.Property[role_team_switch] = 1;
        TestTown::Events();
        sent.Take();
    }
    ~Company() override
    {
        Leave(Owner::Role);
        for (const char* const window : {"MailListWnd", "MailWnd"})
            GUIFormManager::Instance().CloseByName(window);
        Pass();
        Enter(0);
    }

    static void Enter(uint64_t role)
    {
        GameStatus::Instance().m_PlayerSelfID = role;
        GameStatus::Instance().m_PlayerSelfName = role ? "阿澈" : "";
    }
    void Pass(int milliseconds = 40)
    {
        TimerManager::Instance().g_curTime += uint32_t(milliseconds);
        m_windows.UpDatedataM();
        m_windows.RenderM();
    }
    RDWndBase& Part(const std::string& window, const char* part)
    {
        RDWndBase* const open = m_windows.GetDeskTopM()->FindChildM(window);
        RDWndBase* const found = open ? open->GetChildM(part) : nullptr;
        EXPECT_TRUE(found) << window << " " << part;
        static RDWndBase& none = *new RDWndBase("None", nullptr); // outlives the windows' manager
        return found ? *found : none;
    }

    // ---- What servers say

    static void Befriend(uint64_t guid, const char* name, i16 friendship = 1, u8 isOnline = 1, u8 action = 1)
    {
        TestTown::Tell(FriendListChg{action, {guid, name, isOnline, friendship}});
    }
    static void Letter(const char* from, const char* text)
    {
        PrivateChatNtf ntf;
        ntf.type = 5;
        ntf.chat_message = {std::string(from) + ":12:0:1:1", text};
        TestTown::Tell(ntf);
    }
    static TEAM_INFO Team(std::vector<std::pair<uint64_t, const char*>> members)
    {
        TEAM_INFO team;
        team.guid = 1;
        team.leader_guid = members.front().first;
        team.leader_name = members.front().second;
        for (const auto& [guid, name] : members) {
            team.members.emplace_back();
            team.members.back().guid = guid;
            team.members.back().name = name;
        }
        SetCounts(team);
        return team;
    }
    static void Join(std::vector<std::pair<uint64_t, const char*>> members)
    {
        TestTown::Tell(TeamNtf{Team(std::move(members))});
    }
    static void Invite(const std::string& name)
    {
        TeamInviteNtf ntf;
        ntf.inviter_name = name;
        TestTown::Tell(ntf);
    }
    static std::string Answer(const std::string& name, bool accepts)
    {
        return "TeamInviteResponse inviter_name=\"" + name + "\" accepted=" + (accepts ? "1" : "0");
    }
    static bool Heard(int event)
    {
        return (" " + TestTown::Events()).find(" " + std::to_string(event)) != std::string::npos;
    }
    static std::string Names()
    {
        std::string names;
        for (const auto& [name, data] : FriendDataMgr::Instance().GetFriendDataMap())
            names += name + (data.IsBlackListed() ? "- " : " ");
        return names;
    }

    const WindowLooks m_looks{kCompanyParts, kCompanyLooks};
    const TestTown m_town;
    TestWindows m_windows;
    SentMessages sent;
};

// ---- Friends

TEST_F(Company, FriendsKeepTheirPlacesWhateverTheyAreCalled)
{
    Befriend(kTang, "小棠");
    Befriend(kBai, "老白", -1);
    Befriend(kHua, "芦花");
    Befriend(kTang, "棠梨", 1, 1, 3); // has another name now
    EXPECT_EQ(Names(), "棠梨 老白- 芦花 ");
    EXPECT_TRUE(FriendDataMgr::Instance().IsInFriendList("棠梨"));
    EXPECT_TRUE(FriendDataMgr::Instance().IsInBlaskList("老白"));
    TestTown::Tell(FriendList{}); // an empty one changes nothing
    Befriend(kTang, "棠梨", 1, 1, 2);
    EXPECT_EQ(Names(), "老白- 芦花 ");
    TestTown::Events();
    Befriend(kTang, "棠梨", 1, 1, 9);
    EXPECT_EQ(TestTown::Events(), "");

    FriendDataMgr::ReqForAddFriend("芦花"); // is one
    FriendDataMgr::ReqForAddFriend("阿澈"); // the player himself
    EXPECT_THAT(sent.Take(), IsEmpty());
    FriendDataMgr::ReqForAddFriend("老白");
    EXPECT_THAT(sent.Take(), ElementsAre("FriendAddReq player_name=\"老白\""));
}

// The menu's deeds are for whoever is chosen.
TEST_F(Company, TheSameFriendStaysChosenWhoeverComesAndGoes)
{
    Befriend(kTang, "小棠");
    Befriend(kHua, "芦花");
    GUIFormManager::Instance().ShowByName("FriendWindow");
    auto& list = dynamic_cast<RDWndListBox&>(Part("FriendWindow", "FriendLB"));
    const auto chosen = [&] { return list.GetString(list.GetCurSel().y); };
    EXPECT_EQ(chosen(), "小棠");
    list.SetCurSel(1);
    Befriend(kTang, "小棠", 1, 0, 3); // is away now, and stands last
    EXPECT_EQ(chosen(), "芦花");
    Befriend(kBai, "老白");
    EXPECT_EQ(chosen(), "芦花");
    Befriend(kHua, "芦花", 1, 1, 2);
    EXPECT_EQ(chosen(), "");
    Befriend(kTang, "小棠", 1, 1, 3);
    EXPECT_EQ(chosen(), "") << "nobody has chosen her";
    GUIFormManager::Instance().CloseByName("FriendWindow");
}

TEST_F(Company, ALetterToAClosedTalkBlinksUntilItIsOpened)
{
    auto* const bar = new FriendChatMinWnd("Bar", m_windows.GetDeskTopM());
    Befriend(kTang, "小棠");
    EXPECT_FALSE(bar->GetVisibleM());
    Letter("小棠", "在吗");
    Letter("小棠", "河灯放了");
    EXPECT_TRUE(bar->GetVisibleM());
    auto& button = dynamic_cast<RDWndButton&>(Part("Bar", "Btn_0"));
    EXPECT_EQ(button.GetTextM(), "小棠");
    Pass(); // timers begin
    Pass(520);
    EXPECT_TRUE(button.GetIsActivePageBtn());
    button.RaiseEventM(mouse_lbUp);
    EXPECT_FALSE(bar->GetVisibleM());
    auto& lines = dynamic_cast<RDWndRichEdit&>(Part("FriendChatWnd_小棠", "ContentRE"));
    EXPECT_THAT(lines.GetShowText(), testing::AllOf(HasSubstr("在吗"), HasSubstr("河灯放了")));
    Letter("小棠", "#UILINK<STR:x,WND:提交表单>#来"); // he can write nothing that acts
    EXPECT_THAT(lines.GetShowText(), testing::EndsWith("\n来"));
    EXPECT_FALSE(bar->GetVisibleM());

    // Without a line to the server nothing was said.
    Part("FriendChatWnd_小棠", "FriendChatWndInputEdit").SetTextM("来了");
    Part("FriendChatWnd_小棠", "ChatSendBtn").RaiseEventM(mouse_lbUp);
    EXPECT_EQ(Part("FriendChatWnd_小棠", "FriendChatWndInputEdit").GetTextM(), "来了");
    EXPECT_THAT(lines.GetShowText(), testing::Not(HasSubstr("来了")));

    Part("FriendChatWnd_小棠", "MinBtn").RaiseEventM(mouse_lbUp);
    EXPECT_TRUE(bar->GetVisibleM());
    Befriend(kTang, "小棠", 1, 0, 3); // he is gone
    EXPECT_FALSE(bar->GetVisibleM());
    Letter("小棠", "晚点见");
    Befriend(kTang, "小棠", 1, 0, 3);
    EXPECT_TRUE(bar->GetVisibleM()) << "nobody has read his last words";
}

TEST_F(Company, LongLettersEndWhereTheirReaderCanFollow)
{
    const auto rest = [](const std::string& tail) {
        return ChatSending::CutForWire(std::string(250, 'x') + tail).substr(250);
    };
    EXPECT_EQ(rest("abcde"), "abcde");
    EXPECT_EQ(rest("河灯"), "河");               // never inside a character
    EXPECT_EQ(rest("a#ITEMLINK<GUID:1>#"), "a"); // or a code
}

TEST_F(Company, MoreTalksThanButtonsAreScrolled)
{
    new FriendChatMinWnd("Bar", m_windows.GetDeskTopM());
    for (const char* const name : {"1", "2", "3", "4", "5", "6", "7"})
        Letter(name, "x");
    const auto shown = [&] {
        std::string names;
        for (const char* const button : {"Btn_0", "Btn_1", "Btn_2", "Btn_3", "Btn_4"})
            names += Part("Bar", button).GetTextM();
        return names;
    };
    EXPECT_EQ(shown(), "76543");
    for (const char* const after : {"65432", "54321", "54321"}) {
        Part("Bar", "UpBtn").RaiseEventM(mouse_lbUp);
        EXPECT_EQ(shown(), after);
    }
    FriendDataMgr::Instance().MiniWndDelete("7");
    FriendDataMgr::Instance().MiniWndDelete("6");
    EXPECT_EQ(shown(), "12345");
}

TEST_F(Company, EachRoleHasItsOwnRecordOfTalks)
{
    constexpr uint64_t kFirst = 9001, kSecond = 9002;
    FriendChatRecordMgr& records = FriendChatRecordMgr::Instance();
    const auto texts = [&] {
        const auto all = records.GetRecords("阿澈", "小棠");
        return std::accumulate(all.begin(), all.end(), std::string(),
                               [](std::string text, const auto& record) { return text + record.text + " "; });
    };
    const std::string big(300, 'x'); // its length takes two bytes
    Enter(kFirst);
    for (int i = 1; i <= 22; ++i)
        Letter(i == 21 ? "老白" : "小棠", i == 22 ? big.c_str() : std::to_string(i).c_str());
    Enter(kSecond);
    EXPECT_EQ(texts(), "");
    Letter("小棠", "second");
    Enter(kFirst); // the newest twenty were kept
    const std::string kept = texts();
    EXPECT_TRUE(kept.starts_with("3 4 5 ") && kept.ends_with("20 " + big + " ")) << kept;

    std::string path;
    PathUtility::GetRealPath("friend_chat_9001", path, PathType::Config, true);
    std::string bytes = *common::ReadFile(path);
    bytes.resize(bytes.size() - 100);
    common::ReplaceFile(path, bytes + "\xff\xff\xff\xff\x7f");
    EXPECT_TRUE(records.LoadFromFile());
    EXPECT_EQ(texts(), kept.substr(0, kept.size() - big.size() - 1));
}

TEST_F(Company, StrangersAreNotHeardWhenNobodyWantsThem)
{
    Befriend(kTang, "小棠");
    CloudMode::CloudUnRenderImages = false; // who draws nothing reads nothing
    GameSettingParse::Instance().GetGameAutoChatSetting()->m_NoStrangerChat = true;
    for (const char* const name : {"小棠", "夜渡人"}) {
        PrivateChatNtf ntf;
        ntf.type = 6;
        ntf.chat_message = {name, name};
        TestTown::Tell(ntf);
    }
    GameSettingParse::Instance().GetGameAutoChatSetting()->m_NoStrangerChat = false;
    const std::vector<ChatRecordPtr> heard = ChatDataMgr::Instance().GetChatLogRecords(E_CHAT_PRIVATE);
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard.front()->name, "小棠");
}

TEST_F(Company, ScriptsAskWhoIsAFriendAndWhoBelongsTogether)
{
    Befriend(kTang, "小棠");
    Befriend(kBai, "老白", -1, 0);
    TestTown::Come(TestTown::Guest(kHua, 10, 10, "芦花"));
    Join({{kSelf, "阿澈"}, {kHua, "芦花"}});
    CheckScripts({
        {"CL:GetFriendList(0) return LuaRet", "{{小棠 1 1}}"},
        {"CL:GetFriendList(1) return LuaRet", "{{芦花 1 0}}"},
        {"CL:GetFriendList(2) return LuaRet", "{{老白 0 -1}}"},
        {"CL:GetRelationByPlayerGUID('23'), LuaRet", "true {true false false false}"},
        {"CL:GetRelationByPlayerGUID('21')", "false"}, // not around
        {"CL:GetRelationByPlayerGUID('')", "false"},   // nobody is looked at
        {"UI:Lua_LogicAddFriend('阿澈'), UI:Lua_LogicAddFriend('')", "false false"},
    });
}

TEST_F(Company, RoomsForMatchesNeedANameThatCanBeRead)
{
    ScriptResult("CL:CreateMOBARoom('  ', 1, 2, 3, 'pass', '', '') CL:ChangeMOBARoomInfo('', 'pass', '', '')");
    EXPECT_THAT(sent.Take(), IsEmpty());
    ScriptResult("CL:CreateMOBARoom(' 河灯 ', 1, 2, 3, 'pass', '', '')"
                 "CL:EnterMOBARoom(5, ('x'):rep(256), '', '') CL:KickMOBAMember('21', '', '')");
    EXPECT_THAT(sent.Take(),
                ElementsAre("CreateMobaRoomReq room_mode=2 vs_num=3 map_id=1 room_pwd=*** room_name=\"河灯\"",
                            "EnterMobaRoomReq room_id=5 room_pwd=***", "MobaRoomKickReq guid=21"));
}

// ---- Teams

TEST_F(Company, InvitationsAreAnsweredOneByOneOrAllAtOnce)
{
    for (const char* const name : {"1", "2", "2", "3"})
        Invite(name);
    EXPECT_THAT(sent.Take(), IsEmpty());
    ScriptResult("CL:AcceptTeamInvite('2', true)");
    EXPECT_THAT(sent.Take(), ElementsAre(Answer("2", true)));
    EXPECT_TRUE(CallBackMgr::Instance().Has(TeamDataMgr::kRequests, "1")); // the others wait
    EXPECT_TRUE(CallBackMgr::Instance().Has(TeamDataMgr::kRequests, "3"));

    for (const char* const name : {"4", "5", "6"})
        Invite(name);
    Invite("7"); // too many: the oldest goes
    EXPECT_THAT(sent.Take(), ElementsAre(Answer("1", false)));
    ScriptResult("CL:OnDealWithTeamInviteReq()");
    TestTown::Events();
    OpenBox::Ok();
    EXPECT_THAT(sent.Take(), ElementsAre(Answer("3", true), Answer("4", false), Answer("5", false), Answer("6", false),
                                         Answer("7", false)));
    EXPECT_TRUE(Heard(LUA_EVENT_ONTEAMINVITEOVER));

    TeamDataMgr::Instance().SetRoleTeamStatus(1);
    sent.Take();
    Invite("8");
    EXPECT_THAT(sent.Take(), ElementsAre(Answer("8", true)));
    TeamDataMgr::Instance().SetRoleTeamStatus(2);
}

TEST_F(Company, TheTeamFollowsWhoComesAndGoes)
{
    TeamDataMgr& team = TeamDataMgr::Instance();
    Join({{kTang, "小棠"}, {kSelf, "阿澈"}, {kBai, "老白"}});
    EXPECT_TRUE(Heard(LUA_EVENT_ONJOINTEAM));
    EXPECT_THAT(sent.Take(), Contains(HasSubstr("ProtobufClientGS")));
    EXPECT_TRUE(team.IsPlayerInTeam(kBai) && team.IsPlayerInTeam("阿澈") && !team.IsPlayerInTeam(kSelf));
    EXPECT_TRUE(RoleDataManager::IsInTeam(kTang));
    CheckScripts({
        {"CL:GetTeamMemberGUIDList(), LuaRet", "true {21 7 22}"},
        {"CL:GetTeamPropByPlayerGUIDAll('22', 0), LuaRet", "true 老白"},
        {"CL:GetTeamPropByPlayerGUIDAll('22', 14)", "false"},
        {"CL:GetTeamPropByPlayerGUID('99', 0)", "false"},
        {"CL:GetTeamPropByPlayerGUID('7', 0), UI:Lua_GetTeamPropByPlayerGUID('7', 0)", "true false"},
        {"CL:KickOutOfTeam('老白'), CL:DismissTeam(), CL:ApplyForTeam('芦花')", "false false false"},
    });
    team.TeamKickReq("老白");  // only the leader may
    team.TeamCatchReq("芦花"); // and invite
    EXPECT_THAT(sent.Take(), IsEmpty());

    TestTown::Tell(TeamLeaderNtf{kBai});
    TestTown::Tell(TeamLeaveNtf{kTang, 0});
    TestTown::Tell(TeamLeaveNtf{999, 0}); // nobody's loss
    CheckScripts({{"CL:GetTeamMemberGUIDList(), LuaRet", "true {22 7}"}});
    EXPECT_EQ(team.GetTeamInfo().leader_name, "老白");
    EXPECT_EQ(team.GetTeamInfo().member_num, 2);
    TestTown::Tell(TeamLeaveNtf{0, 2});
    EXPECT_FALSE(team.IsInTeam());
    EXPECT_EQ(team.GetTeamInfo().guid, 0u);

    TestTown::Me().m_RoleProperty.Property[role_team_switch] = 0;
    team.TeamCatchReq("芦花"); // asks whether to turn it on
    EXPECT_THAT(sent.Take(), IsEmpty());
    OpenBox::Ok();
    EXPECT_THAT(sent.Take(), ElementsAre("PlayerSwitch id=1 value=1", "PlayerSwitch id=1 value=1",
                                         "TeamInvite invitee_name=\"芦花\""));
}

TEST_F(Company, HeadsOfMembersOutOfSightShowWhatTheTeamKnows)
{
    auto* const column = new TeamMemberWindow("Column", m_windows.GetDeskTopM());
    const auto head = [&](int i) {
        return dynamic_cast<TeamRoleHeadInfo*>(
            column->GetChildM(fmt::format("TeamMemberWindow_Empty\\TEAMROLE_{}", i)));
    };
    EXPECT_FALSE(column->GetVisibleM());
    CloudMode::CloudUnRenderImages = false; // hints too
    Player& tang = TestTown::Come(TestTown::Guest(kTang, 10, 10, "小棠"));
    tang.m_RoleProperty.Property[role_hp] = 30;
    Join({{kSelf, "阿澈"}, {kTang, "小棠"}, {kBai, "老白"}});
    Pass(), Pass();
    EXPECT_TRUE(column->GetVisibleM() && head(0)->GetVisibleM() && head(1)->GetVisibleM() && !head(2)->GetVisibleM());
    EXPECT_EQ(head(1)->FindChildM("RoleName")->GetTextM(), "老白");
    EXPECT_THAT(head(0)->FindChildM("RoleHP")->GetHintString(), HasSubstr("30/100"));
    EXPECT_EQ(head(0)->FindChildM("Level")->GetTextM(), "5");
    TestTown::Tell(TeamLeaveNtf{kTang, 0}); // the next one moves up, and nothing of the first stays
    Pass();
    EXPECT_EQ(head(0)->FindChildM("RoleName")->GetTextM(), "老白");
    EXPECT_THAT(head(0)->FindChildM("RoleHP")->GetHintString(), HasSubstr("0/0"));
    EXPECT_FALSE(head(1)->GetVisibleM());

    std::vector<std::pair<uint64_t, const char*>> seven{{kSelf, "阿澈"}};
    for (uint64_t guid = 31; guid < 37; ++guid)
        seven.emplace_back(guid, "x");
    Join(seven);
    EXPECT_FALSE(head(5)->GetVisibleM());
    column->GetChildM("TeamMemberWindow_Empty\\RightBtn")->RaiseEventM(mouse_lbUp);
    Pass();
    EXPECT_TRUE(head(5)->GetVisibleM() && !head(0)->GetVisibleM());
    Join({{kSelf, "阿澈"}, {kTang, "小棠"}});
    EXPECT_TRUE(head(0)->GetVisibleM());
}

// ---- Letters

MaillistAck Letters(uint64_t first, uint64_t last, u32 status = 1)
{
    MaillistAck ack;
    for (uint64_t id = first; id <= last; ++id) {
        ack.mails.emplace_back();
        ack.mails.back().mail_id = id;
        ack.mails.back().status = status;
    }
    return ack;
}

TEST_F(Company, TheMailboxShowsTheNewestFirst)
{
    GUIFormManager::Instance().ShowClass<MailListWnd>();
    auto& list = dynamic_cast<RDWndListBox&>(Part("MailListWnd", "GUI_LIST_MAIL"));
    const auto page = [&] { return Part("MailListWnd", "GUI_PAGE").GetTextM(); };
    TestTown::Tell(Letters(1, 23));
    EXPECT_EQ(page(), "1/3");
    EXPECT_EQ(list.GetStrNum(), 10);
    EXPECT_THAT(ScriptResult("return #LuaParam[1], LuaParam[1][23][1], LuaParam[1][23][5]"), "23 23 true");
    for (int i = 0; i < 2; ++i)
        Part("MailListWnd", "GUI_NEXT").RaiseEventM(mouse_lbUp);
    EXPECT_THAT(sent.Take(), ElementsAre("MaillistReq type=0 mail_id=23", "MaillistReq type=0 mail_id=23"));
    TestTown::Tell(MaillistAck{});
    EXPECT_EQ(page(), "3/3");
    EXPECT_EQ(list.GetStrNum(), 3);
    TestTown::Tell(NewMailNtf()); // before his eyes
    EXPECT_THAT(sent.Take(), ElementsAre("MaillistReq type=0 mail_id=23"));

    // What is there when he is asked goes, whatever arrives meanwhile.
    Part("MailListWnd", "GUI_DELALL").RaiseEventM(mouse_lbUp);
    TestTown::Tell(Letters(24, 30));
    OpenBox::Ok();
    EXPECT_THAT(sent.Take(), ElementsAre("MailDeleteReq id=3", "MailDeleteReq id=2", "MailDeleteReq id=1",
                                         "MaillistReq type=0 mail_id=30"));
    EXPECT_EQ(MailDataMgr::Instance().GetSysMails().Size(), 27u);
}

TEST_F(Company, OnlyTheSystemsLettersHaveCodes)
{
    const std::string text = "#COLORCOLOR_RED#【系统】\n#UILINK<STR:奖励,WND:窗口打开网页,PARAM:a.b>#请看";
    for (const auto& [type, shown] : {std::pair<u8, std::string>{0, text}, {1, "【系统】\n请看"}}) {
        MaillistAck letter = Letters(7 + type, 7u + type);
        letter.mails[0].type = type;
        TestTown::Tell(letter);
        MailOpenAck64 ack;
        ack.mail_id = 7 + type;
        ack.mail.text = text;
        TestTown::Tell(ack);
        EXPECT_EQ(ScriptResult("return LuaParam[1][2]"), shown);
    }
}

TEST_F(Company, WhatLiesInALetterIsTakenOnce)
{
    constexpr u32 kGoldAndSecondThing = 1 << 1 | 1 << 4;
    TestTown::Tell(Letters(5, 5, kGoldAndSecondThing));
    MailOpenAck64 ack;
    ack.mail_id = 5;
    ack.mail.gold = 500;
    ack.mail.yuanbao = 3;
    ack.mail.items.resize(2);
    for (size_t i = 0; i < 2; ++i) {
        ack.mail.items[i].guid = 100001 + i;
        ack.mail.items[i].amount = 4;
    }
    TestTown::Tell(ack);
    EXPECT_EQ(Part("MailWnd", "GUI_EDT_GOLD").GetTextM(), "500");
    EXPECT_FALSE(Part("MailWnd", "GETYUANBAO").GetEnableM());
    EXPECT_EQ(ScriptResult("local m = LuaParam[1] return m[1], m[3], m[4], m[6][1][4], m[6][2][4]"),
              "5 0 500 false true");
    for (const char* const part : {"ITEM0", "ITEM1", "GETGOLD"})
        Part("MailWnd", part).RaiseEventM(mouse_lbUp);
    EXPECT_THAT(sent.Take(),
                ElementsAre("MailAttachmentGetReq mail_id=5 index=4", "MailAttachmentGetReq mail_id=5 index=1"));
    TestTown::Tell(MailAttachmentGetAck{5, 4, 1002}); // no room
    EXPECT_TRUE(MailDataMgr::Instance().GetMailHeader(5)->status & 1 << 4);
    TestTown::Tell(MailAttachmentGetAck{5, 1, 0});
    EXPECT_EQ(Part("MailWnd", "GUI_EDT_GOLD").GetTextM(), "0");
    EXPECT_FALSE(Part("MailWnd", "GETGOLD").GetEnableM());
}

} // namespace
