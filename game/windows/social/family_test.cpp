// Families and campaigns: what the player asks for is sent once and only when he may, and the windows show what came.
#include "game/gui/testing/open_box.h"
#include "game/gui/testing/system_font.h"
#include "game/gui/testing/window_looks.h"
#include "game/gui/testing/window_test.h"
#include "game/net/testing/sent_messages.h"
#include "game/roles/testing/test_town.h"
#include "game/script/testing/script_result.h"

#include "game/cells/wnd_item_ctrl.h"
#include "game/data/item_tables.h"
#include "game/data/map_tables.h"
#include "game/data/prohibited_words.h"
#include "game/gui/controls/input_box.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/handlers/family_handlers.h"
#include "game/login/leave_game.h"
#include "game/protocol/room_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/scene/map_regions.h"
#include "game/stores/call_back_mgr.h"
#include "game/stores/campaign_data.h"
#include "game/stores/family_data.h"
#include "game/util/values/custom_map.h"
#include "game/windows/social/campaign.h"
#include "game/windows/social/family_lists.h"
#include "game/windows/social/family_titles.h"
#include "game/windows/social/family_warehouse.h"
#include "game/windows/social/family_window.h"

#include "ClientCS.pb.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <random>

namespace {

using namespace protocol;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The windows have only what the cases press or read.
constexpr const char* kFamilyParts = R"lua(
    local top = LuaGlobal.AttachPartent
    GUI:WndSetSizeM(top, 400, 250)
    local parts = ({
        FamilyWnd = { buttons = "ApplyListBtn FamilyMemberPage", edits = "NameEdit", checks = "ShowOnlineCB" },
        FamilyMain = { buttons = "NoticeEditBtn FamilyDismissBtn", edits = "NoticeRE", texts = "InfoRE" },
        FamilyRelation = { buttons = "AllyAddBtn AllyDelBtn EnemyAddBtn EnemyDelBtn", lists = "AllyLB EnemyLB" },
        FamilyMember = { buttons = "AddMemberBtn DelMemberBtn QuitMemberBtn TitleSetBtn TitleEditBtn TitleResetBtn "
            .. "SearchMemberBtn PrevBtn NextBtn", edits = "SearchStrEdit PageEdit MemberNumEdit", lists = "MembersLB" },
        FamilyChat = { texts = "ChatContentRE" },
        FamilyApplierWnd = { buttons = "ClearList PrevBtn NextBtn", edits = "PageEdit", lists = "ApplierLB" },
        FamilyListWnd = { buttons = "PrevBtn NextBtn", edits = "PageEdit", lists = "FamilyLB" },
        FamilyTitleWnd = { buttons = "SetBtn CreateBtn EditBtn DelBtn CancelBtn", lists = "TitlesLB" },
        FamilyNoticeEditWnd = { buttons = "ConfirmBtn CancelBtn", edits = "NoticeRE" },
        InputBox = { buttons = "ConfirmBtn CancelBtn", edits = "TextEdit" },
        Campaign = { edits = "CampaignNPCEdit", texts = "CampaignDescRE" },
        CampaignLeft = { buttons = "ExitGame ReturnGame BtnJoin0 BtnJoin1 BtnJoin2", lists = "CampaignList",
            edits = "CampaignNPCEdit", texts = "CampaignDescRE" },
        FamilyWnd_Warehouse = { buttons = "donateMoneyBtn exchangeItem warehousePgDownBtn",
            edits = "warehousePgEdit donateMoneyEdit", checks = "showCanExchangeCB showSelfClassCB",
            items = "warehouseItem1 warehouseItem2 myItem1" },
    })[GUI:WndGetIDM(top)] or {}
    Parts(top, parts)
)lua";

constexpr const char* kFamilyLooks[] = {"FamilyWnd",           "FamilyMain",         "FamilyRelation", "FamilyMember",
                                        "FamilyChat",          "FamilyApplierWnd",   "FamilyListWnd",  "FamilyTitleWnd",
                                        "FamilyNoticeEditWnd", "InputBox",           "Campaign",       "CampaignLeft",
                                        "FamilyWnd_Warehouse", "FamilyMemberInfoWnd"};

class FamilyTest : public testing::Test {
protected:
    static constexpr uint64_t kSelf = TestTown::kSelf, kFamily = 5001;

    FamilyTest()
    {
        m_windows.Open();
        HandleFamilyMessages();
        HandleCampaignMessages();
        TestTown::Come(TestTown::Guest(kSelf, 10, 10, "阿澈"));
        sent.Take();
    }
    ~FamilyTest() override
    {
        for (const char* const window : {"FamilyWnd", "FamilyListWnd", "FamilyApplierWnd", "Campaign", "CampaignLeft"})
            GUIFormManager::Instance().CloseByName(window);
        Pass();
        Families().Forget();
        CampaignDataMgr::Instance().Forget();
        GameStatus::Instance().m_ServerVersion = 0;
    }

    static FamilyDataMgr& Families() { return FamilyDataMgr::Instance(); }
    static std::string Info(int type, int start = 0, int count = 0, const char* name = "")
    {
        return fmt::format("GetFamilyInfoReq reqType={} start_index={} req_count={} req_group=0 info=\"{}\"", type,
                           start, count, name);
    }
    void Pass()
    {
        for (int i = 0; i < 3; ++i) {
            TimerManager::Instance().g_curTime += 40;
            m_windows.UpDatedataM();
        }
    }
    void Belong(u8 title, u32 members = 3)
    {
        TestTown::Tell(FamilyBaseInfoAck{kFamily, "守灯人", members, 0, title});
        sent.Take();
    }
    void OpenFamily()
    {
        FamilyDataMgr::OpenFamilyWindow();
        Pass();
        sent.Take();
    }

    // ---- What is open. Pages stand in their window: "FamilyWnd\FamilyMain\NoticeRE".

    RDWndBase* Find(const std::string& path) { return m_windows.GetDeskTopM()->GetChildM(path); }
    RDWndBase& Part(const std::string& path)
    {
        RDWndBase* const found = Find(path);
        EXPECT_TRUE(found) << path;
        static RDWndBase& none = *new RDWndBase("None", nullptr); // outlives the windows' manager
        return found ? *found : none;
    }
    RDWndListBox& Rows(const std::string& path) { return dynamic_cast<RDWndListBox&>(Part(path)); }
    void Press(const std::string& path)
    {
        const auto player = m_windows.HearPlayer();
        Part(path).RaiseEventM(mouse_lbUp);
        Pass();
    }
    // Answers the box that is open.
    void Type(const std::string& text)
    {
        Part("InputBox\\TextEdit").SetTextM(text);
        Press("InputBox\\ConfirmBtn");
    }

    const WindowLooks m_looks{kFamilyParts, kFamilyLooks};
    const TestTown m_town;
    TestWindows m_windows;
    SentMessages sent;
};

// ---- Requests

TEST_F(FamilyTest, WhatIsSentAndWhatIsRefused)
{
    ProhibitWordCfgMgr::Instance().AddAccountWord("坏名");
    struct Case {
        const char* what;
        u8 title;
        std::function<void()> act;
        std::vector<std::string> sent;
    };
    const Case cases[] = {
        {"blanks are no name", 1, [] { Families().FamilyCreateReq(" 　"); }, {}},
        {"a name with blanks around it",
         1,
         [] { Families().FamilyCreateReq(" 灯 "); },
         {"FamilyNameInputAck family_name=\" 灯 \""}},
        {"a forbidden name", 1, [] { Families().FamilyAddAllyOrEnemyReq(FamilyDataMgr::Ally, "坏名"); }, {}},
        {"an ally",
         3,
         [] { Families().FamilyAddAllyOrEnemyReq(FamilyDataMgr::Ally, "晚归船"); },
         {"FamilyAddAllyEnemyReq type=1 family_name=\"晚归船\""}},
        {"only managers invite", 3, [] { Families().FamilyInviteReqSend("小棠"); }, {}},
        {"a deputy invites", 2, [] { Families().FamilyInviteReqSend("小棠"); }, {"FamilyInviteReq name=\"小棠\""}},
        {"the first free title",
         1,
         [] { Families().FamilyTitleCreateReq("掌灯"); },
         {"FamilyTitleModifyReq id=5 title=\"掌灯\""}},
        {"a page of members",
         1,
         [] {
             Families().FamilyInfoReqSend(eFamilyInfoReq_Member, {.start_index = 24, .req_count = 24, .info = "棠"});
         },
         {Info(8, 24, 24, "棠")}},
    };
    for (const Case& one : cases) {
        Belong(one.title);
        TestTown::Tell([] {
            FamilyTitlesAck ack;
            ack.titles = {{1, "族长"}, {4, "船工"}, {6, "歌者"}};
            return ack;
        }());
        one.act();
        EXPECT_EQ(sent.Take(), one.sent) << one.what;
    }
    FamilyTitlesAck full;
    for (u8 id = 1; id < 20; ++id)
        full.titles.push_back({id, std::to_string(id)});
    TestTown::Tell(full);
    EXPECT_TRUE(Families().FamilyTitleCreateReq("掌灯")) << "asking again wouldn't help";
    EXPECT_EQ(Families().GetAvailableTitleID(true), 0);
    EXPECT_THAT(sent.Take(), IsEmpty());
    GameStatus::Instance().m_ServerVersion = 4;
    Families().FamilyInfoReqSend(eFamilyInfoReq_Member);
    EXPECT_THAT(sent.Take(), ElementsAre(HasSubstr("ProtobufClientCS")));
}

TEST_F(FamilyTest, NobodyDissolvesAFamilyAtWar)
{
    const auto dissolves = [&] {
        OpenBox::Close();
        Families().FamilyDismissReq();
        if (OpenBox::Find())
            OpenBox::Ok();
        return !sent.Take().empty();
    };
    Belong(2, 1);
    EXPECT_FALSE(dissolves());
    Belong(1, 2);
    EXPECT_FALSE(dissolves());
    Belong(1, 1);
    CastleNtf castles;
    castles.castles.resize(1);
    castles.castles[0].is_start = 1;
    TestTown::Tell(castles);
    EXPECT_FALSE(dissolves());
    castles.castles[0].is_start = 0;
    TestTown::Tell(castles);
    RunningFamilyWarNtf war;
    war.families = {{"晚归船"}};
    TestTown::Tell(war);
    sent.Take();
    EXPECT_FALSE(dissolves());
    TestTown::Tell(RunningFamilyWarNtf());
    EXPECT_TRUE(dissolves());
}

TEST_F(FamilyTest, QuestionsOfTheServerAreAnsweredOnce)
{
    TestTown::Tell(FamilyInviteVerify{kFamily, "守灯人"});
    OpenBox::Cancel();
    EXPECT_THAT(sent.Take(), ElementsAre(HasSubstr("FamilyInviteAck guid=5001")));
    TestTown::Tell(FamilyAddAllyVerify{"晚归船"});
    OpenBox::Ok();
    EXPECT_THAT(sent.Take(), ElementsAre("FamilyAddAllyAck family_name=\"晚归船\" result=1"));
    LuaState::DoString("function FamilyAddAllyVerify(name) return name == '晚归船' end", "test");
    TestTown::Tell(FamilyAddAllyVerify{"晚归船"});
    EXPECT_FALSE(OpenBox::Find()) << "the scripts ask the player themselves";

    TestTown::Tell(FamilyNameInputReq());
    Type("　");
    EXPECT_TRUE(Find("InputBox")) << "another try";
    Type("桨声");
    EXPECT_FALSE(Find("InputBox"));
    EXPECT_THAT(sent.Take(), ElementsAre("FamilyNameInputAck family_name=\"桨声\""));

    Belong(3);
    TestTown::Tell(FamilyLeaveNtf{"老白", "守灯人"});
    EXPECT_FALSE(Families().HasFamily());
    Type("保重");
    EXPECT_THAT(sent.Take(), ElementsAre("FamilyLeaveOrLastMsgReq byebye=\"保重\""));
    TestTown::Tell(FamilyLeaveNtf{"", "守灯人"});
    EXPECT_FALSE(Find("InputBox")) << "he left by himself";
}

// ---- What comes back

TEST_F(FamilyTest, NobodyIsFriendAndFoeAtOnce)
{
    FamilyEnemyAck enemies;
    enemies.enemy = {{7, "晚归船"}, {8, "夜渡"}};
    TestTown::Tell(enemies);
    FamilyAllyAck allies;
    allies.ally = {{7, "晚归船"}};
    TestTown::Tell(allies);
    EXPECT_TRUE(Families().IsFamilyWarAlly("晚归船"));
    EXPECT_FALSE(Families().GetEnemies().Contains("晚归船"));
    EXPECT_EQ(Families().GetFamilyGUIDByName("夜渡"), 8u);

    sent.Take();
    TestTown::Tell(FamilyInfoNtf{eFamilyInfoChg_Enemy | eFamilyInfoChg_Notice}); // without the window
    EXPECT_THAT(sent.Take(), ElementsAre(Info(16)));
}

TEST_F(FamilyTest, FriendAndFoeChangeAsAlliancesDo)
{
    RegionInfoDB square;
    square.KeyName = "town";
    square.left = square.top = 5;
    square.width = square.height = 20;
    square.type = 1;
    AthleticsRegionConfig& squares = AthleticsRegionConfig::Instance();
    squares.OnItemLoadDone(*squares.New(square));
    TestTown::Town().Regions().Build();
    Player& self = TestTown::Me();
    Player& guest = TestTown::Come(TestTown::Guest(11, 11, 10));
    self.m_RoleProperty.family_name = "守灯人";
    guest.m_RoleProperty.family_name = "晚归船";
    self.m_RoleProperty.Property[role_atk_mode] = atk_mode_alliance;
    CastleNtf castles;
    castles.castles.resize(1);
    castles.castles[0].is_start = 1;
    castles.castles[0].dst_map = "town";
    castles.castles[0].own_family = "守灯人";
    castles.castles[0].attack_families = "晚归船";
    TestTown::Tell(castles);
    const auto ally = [](bool areAllies) {
        FamilyAllyTableNtf table;
        table.type = areAllies ? 1 : 2;
        table.table = {{"守灯人", "晚归船"}};
        TestTown::Tell(table);
        FamilyAllyAck allies;
        if (areAllies)
            allies.ally = {{7, "晚归船"}};
        TestTown::Tell(allies);
    };
    RoleManager& roles = TestTown::Roles();
    const auto colorOf = [&](const Player& player) {
        return roles.GetCastleWarPlayerNameColor(player, ColorUtility::COLOR_WHITE_CONST).Color();
    };
    const uint32_t own = colorOf(self);
    for (const bool areAllies : {false, true, false}) {
        ally(areAllies);
        EXPECT_EQ(colorOf(guest) == own, areAllies);
        EXPECT_EQ(RoleDataManager::Instance().canAttackTargetInCurrentMode(&guest), !areAllies);
    }
    squares.Clear();
}

TEST_F(FamilyTest, ScriptsGetTheAnswersTheyWaitFor)
{
    LuaState::DoString("got = '' function Got() got = got .. tostring(LuaParam[1]) .. '/' .. tostring(LuaParam[2]) .. "
                       "'/' .. (type(LuaParam[4]) == 'table' and #LuaParam[4] or '-') .. ' ' end",
                       "test");
    CheckScripts({
        {"CL:FamilyInfoRequest(8, 'a', 'Got')", "true"},
        {"CL:FamilyInfoRequest(1024, 'a', 'Got')", "false"},
        {"CL:GetFamilyList(10, 10, 'a', 'Got')", "true"},
        {"CL:FamilyJoinDenyOrAccept(1, '')", "false"},
        {"CL:FamilyDismiss('a', 'Got')", "false"},
    });
    EXPECT_TRUE(OpenBox::Find());
    EXPECT_THAT(sent.Take(), ElementsAre(Info(8, 0, 100), Info(256, 10, 10)));
    FamilyMembersAck members;
    members.members.resize(2);
    members.total_num = 30;
    TestTown::Tell(members);
    TestTown::Tell(members); // the function waits no more
    FamilyListNtfAck list;
    list.total_num = 12;
    TestTown::Tell(list); // there is one; its first page is asked for
    EXPECT_THAT(sent.Take(), ElementsAre(Info(256, 0, 10)));
    for (int i = 0; i < 5; ++i)
        list.familys.push_back({u64(100 + i), std::to_string(i), "x", 1, "", 0});
    TestTown::Tell(list);
    EXPECT_EQ(LuaState::GetVar<std::string>("got"), "0/2/2 12/0/5 ");
    std::vector<std::string> names;
    for (const FAMILY_APPLY_INFO& family : Families().GetFamilyList().items)
        names.push_back(family.name);
    EXPECT_THAT(names, testing::UnorderedElementsAre("0", "1", "2", "3", "4"));
}

// ---- Windows

// Whoever leaves may write something, which stands in the family's news.
TEST_F(FamilyTest, FarewellsOpenNothing)
{
    KnowSystemFont();
    Belong(1);
    OpenFamily();
    const std::string news = "阿澈来了\n小棠：#UILINK<STR:领奖,WND:窗口打开网页,PARAM:a.b>#再见";
    FamilyMsgAck ack;
    ack.sysmsgs = news;
    SetCounts(ack);
    TestTown::Tell(ack);
    Pass();
    EXPECT_EQ(Part("FamilyWnd\\FamilyMain\\InfoRE").GetTextM(), "阿澈来了小棠：再见");
}

TEST_F(FamilyTest, ButtonsFollowTheTitle)
{
    Belong(1);
    OpenFamily();
    FamilyWnd::Current()->SelectPage(FamilyWnd::MemberPage);
    const struct {
        u8 title;
        const char* enabled; // of those below
    } cases[] = {
        {0, "quit"}, {1, "notice ally invite title appliers"}, {2, "ally invite title appliers quit"}, {5, "quit"}};
    const std::pair<const char*, const char*> buttons[] = {{"notice", "FamilyMain\\NoticeEditBtn"},
                                                           {"ally", "FamilyRelation\\AllyAddBtn"},
                                                           {"invite", "FamilyMember\\AddMemberBtn"},
                                                           {"title", "FamilyMember\\TitleSetBtn"},
                                                           {"appliers", "ApplyListBtn"},
                                                           {"quit", "FamilyMember\\QuitMemberBtn"}};
    for (const auto& [title, expected] : cases) {
        Belong(title);
        Pass();
        std::string enabled;
        for (const auto& [name, path] : buttons)
            if (Part("FamilyWnd\\" + std::string(path)).GetEnableM())
                enabled += (enabled.empty() ? "" : " ") + std::string(name);
        EXPECT_EQ(enabled, expected) << "title " << int(title);
    }
}

TEST_F(FamilyTest, TheMemberPageFindsAndActsOnMembers)
{
    Belong(1, 30);
    OpenFamily();
    FamilyWnd::Current()->SelectPage(FamilyWnd::MemberPage);
    EXPECT_THAT(sent.Take(), ElementsAre(Info(4), Info(8, 0, 24)));
    const auto members = [](int total, std::vector<MEMBER_INFO> list) {
        FamilyMembersAck ack;
        ack.total_num = total;
        ack.members = std::move(list);
        TestTown::Tell(ack);
    };
    members(30,
            {{.player_guid = kSelf, .player_name = "阿澈", .title_id = 1}, {.player_guid = 9, .player_name = "小棠"}});
    const std::string page = "FamilyWnd\\FamilyMember\\";
    EXPECT_EQ(Part(page + "PageEdit").GetTextM(), "1/2");
    Press(page + "NextBtn");
    EXPECT_THAT(sent.Take(), ElementsAre(Info(8, 24, 24)));
    members(20, {}); // some have left: that page is no more
    EXPECT_THAT(sent.Take(), ElementsAre(Info(8, 0, 24)));

    Part(page + "SearchStrEdit").SetTextM("棠");
    Press(page + "SearchMemberBtn");
    EXPECT_TRUE(OpenBox::Find()) << "one character is too short";
    Part(page + "SearchStrEdit").SetTextM("小棠");
    dynamic_cast<RDWndCheck&>(Part("FamilyWnd\\ShowOnlineCB")).SetCheckM(true);
    Press(page + "SearchMemberBtn");
    EXPECT_THAT(sent.Take(), ElementsAre(Info(512, 0, 24, "小棠")));

    Press(page + "DelMemberBtn"); // nobody is chosen
    members(2, {{.player_guid = kSelf, .player_name = "阿澈"}, {.player_guid = 9, .player_name = "小棠"}});
    GameStatus::Instance().m_PlayerSelfID = kSelf;
    Rows(page + "MembersLB").SetCurSel(0);
    Press(page + "DelMemberBtn"); // himself
    EXPECT_THAT(sent.Take(), IsEmpty());
    Rows(page + "MembersLB").SetCurSel(1);
    Press(page + "DelMemberBtn");
    EXPECT_THAT(sent.Take(), testing::Contains("FamilyExpellReq player_guid=9"));
}

TEST_F(FamilyTest, TitlesAreGivenAndChanged)
{
    Belong(1);
    OpenFamily();
    FamilyTitlesAck titles;
    titles.titles = {{1, "族长"}, {4, "掌灯"}};
    TestTown::Tell(titles);
    FamilyWnd::Current()->SelectPage(FamilyWnd::MemberPage);
    const auto open = [&](std::optional<MEMBER_INFO> member) {
        GUIFormManager::Instance().ShowClass<FamilyTitleWnd>();
        GUIFormManager::Instance().GetClass<FamilyTitleWnd>()->SetInfo(std::move(member));
        Pass();
        sent.Take();
    };
    open(std::nullopt);
    EXPECT_FALSE(Part("FamilyWnd\\FamilyMember\\TitleEditBtn").GetEnableM()) << "while that window is open";
    EXPECT_FALSE(Part("FamilyTitleWnd\\SetBtn").GetVisibleM());
    Press("FamilyTitleWnd\\DelBtn"); // nothing is chosen
    Rows("FamilyTitleWnd\\TitlesLB").SetCurSel(0);
    Press("FamilyTitleWnd\\DelBtn"); // that one stays
    EXPECT_THAT(sent.Take(), IsEmpty());
    Rows("FamilyTitleWnd\\TitlesLB").SetCurSel(1);
    Press("FamilyTitleWnd\\EditBtn");
    EXPECT_EQ(Part("InputBox\\TextEdit").GetTextM(), "掌灯");
    Type("提灯");
    EXPECT_THAT(sent.Take(), ElementsAre("FamilyTitleModifyReq id=4 title=\"提灯\""));
    Press("FamilyTitleWnd\\CancelBtn");

    open(MEMBER_INFO{.player_guid = 9, .player_name = "小棠"});
    Rows("FamilyTitleWnd\\TitlesLB").SetCurSel(0);
    Press("FamilyTitleWnd\\SetBtn");
    EXPECT_THAT(sent.Take(), testing::IsSupersetOf({std::string("FamilyTitleAwardReq guid=9 title_id=1"), Info(132)}));
    EXPECT_FALSE(Find("FamilyTitleWnd"));
}

TEST_F(FamilyTest, WhoeverAppliesIsAnswered)
{
    Belong(1);
    OpenFamily();
    GUIFormManager::Instance().ShowClass<FamilyApplierWnd>();
    EXPECT_THAT(sent.Take(), ElementsAre(Info(64, 0, 10)));
    FamilyJoinListAck appliers;
    appliers.total_num = 25;
    appliers.info = {{21, "小棠", 35, 2}, {22, "老白", 3, 1}, {23, "闻溪", 4, 3}};
    TestTown::Tell(appliers);
    Pass();
    EXPECT_EQ(Part("FamilyApplierWnd\\PageEdit").GetTextM(), "1/3");
    EXPECT_TRUE(Part("FamilyApplierWnd\\AcceptBtn_2").GetVisibleM());
    EXPECT_FALSE(Part("FamilyApplierWnd\\AcceptBtn_3").GetVisibleM());
    Press("FamilyApplierWnd\\AcceptBtn_1");
    EXPECT_THAT(sent.Take(), testing::IsSupersetOf({std::string("FamilyJoinAck guid=22 is_allow=1"), Info(132)}));
    Press("FamilyApplierWnd\\ClearList");
    appliers.info = {{24, "桨声", 9, 1}}; // he has seen nothing of this one
    TestTown::Tell(appliers);
    OpenBox::Ok();
    EXPECT_THAT(sent.Take(), ElementsAre("FamilyJoinAck guid=21 is_allow=0", "FamilyJoinAck guid=22 is_allow=0",
                                         "FamilyJoinAck guid=23 is_allow=0", Info(64)));
    Press("FamilyApplierWnd\\AcceptBtn_0");
    EXPECT_THAT(sent.Take(), testing::IsEmpty()) << "the second of two taps, on who has moved up";
    TestTown::Tell(FamilyInfoNtf{eFamilyInfoChg_Member});
    EXPECT_THAT(sent.Take(), testing::Contains(Info(64, 0, 10)));
}

TEST_F(FamilyTest, WithoutAFamilyThereIsTheListOfThem)
{
    FamilyDataMgr::OpenFamilyWindow();
    EXPECT_FALSE(Find("FamilyWnd"));
    EXPECT_THAT(sent.Take(), ElementsAre(Info(256, 0, 10)));
    FamilyListNtfAck list;
    list.total_num = 11;
    list.familys = {{5, "守灯人", "老白", 3, "", 0}};
    TestTown::Tell(list);
    Pass();
    Press("FamilyListWnd\\ApplyBtn_0");
    EXPECT_THAT(sent.Take(), ElementsAre("FamilyJoinReq guid=5"));
    EXPECT_FALSE(Part("FamilyListWnd\\ApplyBtn_0").GetEnableM());
    Press("FamilyListWnd\\NextBtn");
    EXPECT_THAT(sent.Take(), ElementsAre(Info(256, 10, 10)));
    FamilyDataMgr::OpenFamilyWindow();
    Pass();
    EXPECT_FALSE(Find("FamilyListWnd"));
    EXPECT_THAT(sent.Take(), IsEmpty());
}

// Quick fingers, and a server that says whatever it likes, in any order.
TEST_F(FamilyTest, AnythingMayHappenWhileWindowsAreOpen)
{
    std::mt19937 random(7);
    const auto any = [&](size_t count) { return random() % count; };
    const auto pressAnything = [&] {
        RDWndBase* window = m_windows.GetDeskTopM();
        while (window && window->GetChildCount() > 0 && (window == m_windows.GetDeskTopM() || any(3) > 0))
            window = window->GetChildM(int(any(size_t(window->GetChildCount()))));
        if (!window || window == m_windows.GetDeskTopM())
            return;
        if (auto* const list = dynamic_cast<RDWndListBox*>(window))
            return list->SetCurSel(int(any(4)) - 1);
        window->RaiseEventM(any(4) ? mouse_lbUp : check_change);
    };
    const std::function<void()> deeds[] = {
        pressAnything,
        pressAnything,
        pressAnything,
        [&] { Pass(); },
        [&] {
            if (OpenBox::Find())
                any(2) ? OpenBox::Ok() : OpenBox::Cancel();
        },
        [&] { Belong(u8(any(4)), u32(any(3))); },
        [&] { FamilyDataMgr::OpenFamilyWindow(); },
        [&] {
            if (FamilyWnd* const family = FamilyWnd::Current())
                family->SelectPage(int(any(5)));
        },
        [&] { GUIFormManager::Instance().ShowByName(any(2) ? "FamilyApplierWnd" : "FamilyTitleWnd"); },
        [&] { TestTown::Tell(FamilyLeaveNtf{any(2) ? "x" : "", "y"}); },
        [&] { TestTown::Tell(FamilyInfoNtf{u32(any(256))}); },
        [&] {
            FamilyMembersAck members;
            members.members.resize(any(40));
            members.total_num = i32(any(100));
            TestTown::Tell(members);
        },
        [&] {
            FamilyJoinListAck appliers;
            appliers.info.resize(any(60));
            appliers.total_num = i32(any(60));
            TestTown::Tell(appliers);
        },
        [&] {
            FamilyListNtfAck list;
            list.familys.resize(any(150));
            list.total_num = i32(any(200)) - 20;
            TestTown::Tell(list);
        },
        [&] {
            FamilyTitlesAck titles;
            titles.titles.resize(any(30));
            TestTown::Tell(titles);
        },
        [&] { Families().AddMessage("#COLOR<"); },
        [&] { m_windows.GetDeskTopM()->CloseAllChildM(); },
    };
    for (int i = 0; i < 4000; ++i)
        deeds[any(std::size(deeds))]();
    Pass();
}

TEST_F(FamilyTest, TheWarehouseReadsWhateverTheScriptSends)
{
    ItemDB sword;
    sword.Id = 1;
    sword.Name = sword.KeyName = "sword";
    sword.Job = 2;
    ItemDBMgr::Instance().Add(sword.Id, sword);
    auto* const house = new FamilyWarehouse("FamilyWnd_Warehouse", m_windows.GetDeskTopM());
    Pass();
    sent.Take();
    const std::string item = R"({\"g\": \"1A\", \"i\": 1, \"n\": \"x\", \"s\": 0, \"a\": 1})";
    const auto shown = [&] {
        return dynamic_cast<const RDWndItemCtrl&>(Part("FamilyWnd_Warehouse\\warehouseItem1")).HasItem() +
               dynamic_cast<const RDWndItemCtrl&>(Part("FamilyWnd_Warehouse\\warehouseItem2")).HasItem();
    };
    house->FamilyDataUpdate("['" + item + "', \n '" + item + "', \"{nothing}\"]");
    EXPECT_EQ(shown(), 2);
    EXPECT_EQ(Part("FamilyWnd_Warehouse\\warehousePgEdit").GetTextM(), "1/2") << "one more than full pages need";
    dynamic_cast<RDWndCheck&>(Part("FamilyWnd_Warehouse\\showSelfClassCB")).SetCheckM(true);
    Part("FamilyWnd_Warehouse\\showSelfClassCB").RaiseEventM(check_change);
    EXPECT_EQ(shown(), 0) << "they are for another job";
    house->FamilyDataUpdate("'{" + std::string(200'000, 'x')); // without an end
    EXPECT_EQ(shown(), 0);
    house->PlayerContributionUpdate("1e300");
    house->OnSubmitFormAck2("SUCCESSFULLY CONTRIBUTION");
    EXPECT_EQ(sent.Take().size(), 1u);
    Part("FamilyWnd_Warehouse\\donateMoneyEdit").SetTextM("500");
    Part("FamilyWnd_Warehouse\\donateMoneyBtn").RaiseEventM(mouse_lbUp);
    EXPECT_EQ(Part("FamilyWnd_Warehouse\\donateMoneyEdit").GetTextM(), "") << "for a second tap";
    house->CloseM();
    Pass();
    ItemDBMgr::Instance().Clear();
}

// ---- Campaigns

CAMPAIGN_INFO Listed(u32 id, const char* name, std::string begin, u8 status, u8 count = 0, u8 most = 0)
{
    return {.id = id,
            .name = name,
            .begin = std::move(begin),
            .end = "23:59",
            .minlevel = 1,
            .maxlevel = 30,
            .count = count,
            .max_count = most,
            .status = status};
}

TEST_F(FamilyTest, CampaignsAreSortedByTheServersClock)
{
    const std::pair<const char*, int> times[] = {
        {"2024-05-01 19:30:00", 1170}, {"19:30:00", 1170}, {"19:30", 1170}, {"19", -1}, {"", -1}, {"a:b", -1}};
    for (const auto& [text, minute] : times)
        EXPECT_EQ(int(CampaignDataMgr::CvtTimeStrToTime(text).value_or(-1)), minute) << text;

    constexpr u32 kMorning = 1'700'006'400; // 00:00 UTC of a day, wherever the test runs
    constexpr int now = 8 * 60;
    const auto at = [&](int minute) { return fmt::format("{:02}:{:02}", (now + minute) / 60, (now + minute) % 60); };
    CampaignListAck ack;
    ack.svr_time = kMorning;
    ack.campaigns = {Listed(1, "a", at(5), 1),       Listed(2, "b", at(6), 1), Listed(3, "c", "soon", 2),
                     Listed(4, "d", at(0), 2, 3, 3), Listed(5, "d", at(0), 2), Listed(6, "e", at(0), 3),
                     Listed(7, "f", at(0), 9)};
    LuaState::DoString("rows = '' function OnGameLuaEvent(id) if id == 137 then for _, row in ipairs(LuaParam[1]) do "
                       "rows = rows .. row[1] .. ':' .. row[9] .. ' ' end end end",
                       "test");
    TestTown::Tell(ack);
    const CampaignDataMgr& all = CampaignDataMgr::Instance();
    const auto ids = [](const CampaignDataMgr::Campaigns& list) {
        std::string text;
        for (const CampaignInfoEx& one : list)
            text += std::to_string(one._Info.id) + (one._CanJoin ? "+" : "") + " ";
        return text;
    };
    EXPECT_EQ(ids(all.m_CampaignWillList), "1+ ");
    EXPECT_EQ(ids(all.m_CampaignWaitList), "2 ");
    EXPECT_EQ(ids(all.m_CampaignRunningList), "5+ 4 ") << "the one without a time is left out";
    EXPECT_EQ(ids(all.m_CampaignOverList), "6 ");
    EXPECT_EQ(LuaState::GetVar<std::string>("rows"), "3:2 4:2 5:2 1:0 2:1 6:3 7:9 ");
}

TEST_F(FamilyTest, BeforeHeLeavesThePlayerSeesWhatHeWouldMiss)
{
    LeaveGame::QuiteToLogin();
    EXPECT_THAT(sent.Take(), ElementsAre("CampaignListReq"));
    CampaignListAck ack;
    ack.campaigns = {Listed(1, "灯会", "00:00", 2, 3, 3), Listed(2, "灯会", "00:01", 2), Listed(3, "夜渡", "00:02", 3)};
    TestTown::Tell(ack);
    Pass();
    const std::string left = "CampaignLeft\\";
    EXPECT_EQ(Rows(left + "CampaignList").GetStrNum(), 2) << "one row for a name";
    EXPECT_TRUE(Part(left + "BtnJoin0").GetEnableM());
    EXPECT_FALSE(Part(left + "BtnJoin1").GetEnableM());
    EXPECT_FALSE(Part(left + "BtnJoin2").GetVisibleM());
    Press(left + "BtnJoin0");
    EXPECT_THAT(sent.Take(), ElementsAre("CampaignJoinNtf id=2"));
    Rows(left + "CampaignList").SetCurSel(0);
    EXPECT_THAT(sent.Take(), ElementsAre("CampaignDetailReq id=1"));
    TestTown::Tell(CampaignDetailAck{3, "别人", "", ""}); // of another one
    EXPECT_EQ(Part(left + "CampaignNPCEdit").GetTextM(), "");
    TestTown::Tell(CampaignDetailAck{1, "阿汐", "", ""});
    EXPECT_EQ(Part(left + "CampaignNPCEdit").GetTextM(), "阿汐");
    Press(left + "ReturnGame");
    EXPECT_FALSE(Find("CampaignLeft"));
    EXPECT_THAT(sent.Take(), IsEmpty()) << "he stays";

    TestTown::Tell(CampaignRunNtf{1});
    EXPECT_EQ(CallBackMgr::Instance().GetCallBackCount(CampaignDataMgr::kReminders), 1);
    CallBackMgr::Instance().Forget();
}

} // namespace
