// Whoever leaves the world, whichever way, takes along what was his.
#include "game/app/testing/windows_in_world.h"
#include "game/gui/testing/open_box.h"
#include "game/roles/testing/test_town.h"
#include "game/settings/battle_setting.h"

#include "game/data/quest_tables.h"
#include "game/gui/mouse_manager.h"
#include "game/handlers/login_handlers.h"
#include "game/handlers/world_handlers.h"
#include "game/login/auto_login_handle.h"
#include "game/login/leave_game.h"
#include "game/player/player_controls.h"
#include "game/player/skill_cool_downs.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/session_messages.h"
#include "game/scene/auto_find_path.h"
#include "game/settings/game_setting_parse.h"
#include "game/stores/achieve_data.h"
#include "game/stores/ann_play_data_mgr.h"
#include "game/stores/call_back_mgr.h"
#include "game/stores/campaign_data.h"
#include "game/stores/family_data.h"
#include "game/stores/friend_data.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/mail_data.h"
#include "game/stores/quest_data.h"
#include "game/stores/rank_data.h"
#include "game/stores/team_data.h"
#include "game/windows/trade/stalls.h"

#include "engine/core/log.h"

#include <gmock/gmock.h>

namespace {

using namespace protocol;

using NextRole = WindowsInWorld;

// What a role gathers in its time: `size` is what a newcomer finds of it.
struct Belonging {
    const char* name;
    void (*gather)();
    int64_t (*size)();
};
constexpr Belonging kBelongings[] = {
    {"things",
     [] {
         ITEM_INFO_64 thing;
         thing.guid = 100'001;
         thing.role = TestTown::Me().DBID;
         GameItemData::Instance().AddItem(thing);
     },
     [] { return int64_t(GameItemData::Instance().Items().size()); }},
    {"the skill bar", [] { GUIDataManager::Instance().m_SkillBarData.Data[3].ItemID = 7; },
     [] { return int64_t(GUIDataManager::Instance().m_SkillBarData.Data[3].ItemID); }},
    {"titles", [] { GUIDataManager::Instance().AddTitle(3); },
     [] { return int64_t(GUIDataManager::Instance().m_PlayerTitle.size()); }},
    {"wishes of the stall", [] { GUIDataManager::Instance().AddStallBuyData({.ID = 1, .Count = 2}); },
     [] { return int64_t(GUIDataManager::Instance().m_StallBuyData.size()); }},
    {"locked things", [] { GUIDataManager::Instance().CustomLockItem(5); },
     [] { return int64_t(GUIDataManager::Instance().CustomLockedItems().size()); }},
    {"the stall's name", [] { OwnStall::m_SelfStallName = "灯铺"; },
     [] { return int64_t(OwnStall::m_SelfStallName.size()); }},
    {"the stall's log", [] { GameStallLog::Instance().AddStallLog("1"); },
     [] { return int64_t(GameStallLog::Instance().GetStallLogList().size()); }},
    {"quests", [] { QuestData::Instance().SetAcceptable({5}); },
     [] { return int64_t(QuestData::Instance().GetEnableAcceptQuestList().size()); }},
    {"friends", [] { FriendDataMgr::Instance().AddFriendData({{.guid = 21, .name = "小棠"}}); },
     [] { return int64_t(FriendDataMgr::Instance().GetFriendDataMap().Size()); }},
    {"letters",
     [] {
         MAIL_HEADER_INFO letter;
         letter.mail_id = 1;
         MailDataMgr::Instance().ReceiveMails({letter});
     },
     [] { return int64_t(MailDataMgr::Instance().GetSysMails().Size()); }},
    {"the wish to join any team",
     [] {
         TestTown::Me().m_RoleProperty.Property[role_team_switch] = 1; // the server's answer
         TeamDataMgr::Instance().SetRoleTeamStatus(1);
     },
     [] { return int64_t(TeamDataMgr::Instance().GetRoleTeamStatus()); }},
    {"the family", [] { FamilyDataMgr::Instance().InitMessage("1"); },
     [] { return int64_t(FamilyDataMgr::Instance().GetFamilyMessage().size()); }},
    {"who asks", [] { CallBackMgr::Instance().AddCallBack("1", {"小棠", {}}); },
     [] { return int64_t(CallBackMgr::Instance().GetCallBackCount("1")); }},
    {"campaigns", [] { CampaignDataMgr::Instance().m_CampaignRunningList.emplace_back(); },
     [] { return int64_t(CampaignDataMgr::Instance().m_CampaignRunningList.size()); }},
    {"rankings", [] { RankDataMgr::Instance().SetLevelRank({.type = 1, .time = 1'000'000}); },
     [] { return int64_t(RankDataMgr::Instance().GetRank(1) != nullptr); }},
    {"notices", [] { AnnPlayDataMgr::Instance().AddActAnnString("1", "2", 3); },
     [] { return int64_t(AnnPlayDataMgr::Instance().m_ActAnnQueue.size()); }},
    {"the way", [] { AutoFindPathObject::Instance().SetTargetPlace("town", 1, {1, 1}); },
     [] { return int64_t(AutoFindPathObject::Instance().GetTargetMapName().size()); }},
    {"achievements",
     [] {
         AchievementDB row;
         row.Id = 3;
         AchievementDBMgr::Instance().Add(row.Id, row);
         GloryStateAck states;
         states.glories.push_back({3, 2});
         AchieveDataMgr::Instance().OnRecv_GloryStateAck(states);
     },
     [] { return int64_t(AchieveDataMgr::Instance().StateByAchieveID(3)); }},
    {"marks over people's heads", [] { TestTown::Roles().SetNPCQuestStatus(TestTown::kSmith, 2); },
     [] {
         NPCAppearNtf smith;
         smith.npc_guid = TestTown::Id(E_OBJ_NPC, 9);
         smith.template_id = TestTown::kSmith;
         TestTown::Tell(smith);
         const int64_t mark = TestTown::Roles().GetNPC(smith.npc_guid)->m_QuestStatus;
         TestTown::Vanish(smith.npc_guid);
         return mark;
     }},
    {"who is hidden", [] { TestTown::Roles().m_HideOtherPlayer = true; },
     [] { return int64_t(TestTown::Roles().m_HideOtherPlayer); }},
    {"what the bag has no room for", [] { TestTown::Roles().m_NeedIgnoreItems.insert(4); },
     [] { return int64_t(TestTown::Roles().m_NeedIgnoreItems.size()); }},
    {"rests of skills", [] { SkillCoolDowns::SetNext(5, 100'000); },
     [] {
         SkillDB skill;
         skill.Id = 5;
         return int64_t(SkillCoolDowns::Length(skill, 0) == 100'000);
     }},
    {"things to split", [] { MouseManager::Instance().SetMouseStatus(MOUSESTATUS_SPLIT); },
     [] { return int64_t(MouseManager::Instance().GetMouseStatus() == MOUSESTATUS_SPLIT); }},
    {"the thing to enhance", [] { MouseManager::Instance().m_MouseEnhanceItemGUID = 7; },
     [] { return int64_t(MouseManager::Instance().m_MouseEnhanceItemGUID); }},
    {"the prepared skill", [] { PlayerControls::m_PrepareSkillID = 5; },
     [] { return int64_t(PlayerControls::m_PrepareSkillID); }},
    {"settings", [] { GameSettingParse::Instance().GetGameBattleSettingData()->SetRedGreenState(3); },
     [] { return int64_t(GameSettingParse::Instance().GetGameBattleSettingData()->GetRedGreenState()); }},
};

std::vector<int64_t> Found()
{
    std::vector<int64_t> found;
    for (const Belonging& one : kBelongings)
        found.push_back(one.size());
    return found;
}

// In place of the windows before the world.
template <GlobalAction State>
class Before : public GlobalState {
public:
    GlobalAction ID() const override { return State; }

protected:
    void OnInitialization() override
    {
        AddTransitions({GameState::InGame, GameState::SelectServer, GameState::SelectRole, GameState::Login});
    }
    void OnEnter(GlobalAction) override {}
};

TEST_F(NextRole, TheNextRoleFindsWhatANewcomerFinds)
{
    GlobalFSM& states = Client::Instance().FSM;
    const auto replace = [&]<GlobalAction State>() {
        states.RemoveState(State);
        states.AddState(std::make_unique<Before<State>>());
    };
    replace.operator()<GlobalAction::SelectServer>();
    replace.operator()<GlobalAction::SelectRole>();
    replace.operator()<GlobalAction::Login>();
    states.Transition(GameState::SelectServer);
    HandleWorldMessages();
    HandleLoginMessages();
    const struct {
        const char* name;
        std::function<void()> leave;
    } ways[] = {
        {"to the roles",
         [] {
             LeaveGame::DoQuiteToLogin();
             TestTown::Tell(ExitGSAck{.exittype = E_EXIT_LOGOUTGS});
         }},
        {"to the servers",
         [] {
             LeaveGame::DoQuiteToServerSelect();
             TestTown::Tell(ExitGSAck{.exittype = E_EXIT_EXITGS});
         }},
        {"the server refuses to let him go", [] { TestTown::Tell(ExitGSAck{.errcode = 1}); }},
        {"kicked by the game server",
         [&] {
             TestTown::Tell(ExitGSAck{.exittype = E_EXIT_GSKICK});
             OpenBox::Ok();
         }},
        {"kicked",
         [&] {
             TestTown::Tell(KickRoleNtf{.errmsg = "1"});
             OpenBox::Ok();
         }},
        {"kicked without a word",
         [] {
             LuaState::DoString("ShowKickRoleTip = false", "test");
             TestTown::Tell(KickRoleNtf{});
         }},
        {"the account is used elsewhere",
         [&] {
             TestTown::Tell(KickUserNtf{});
             OpenBox::Ok();
         }},
        {"the connection isn't taken back",
         [&] {
             TestTown::Tell(ReLoginAck{.errcode = 1});
             OpenBox::Ok();
         }},
        {"a map that isn't there", [] { TestTown::Tell(EnterMapNtf{.logic = "nowhere"}); }},
        {"another role in the middle of the world", [] {}},
    };
    const auto enter = [&](u64 role) {
        TestTown::Tell(EnterGSAck{.roleguid = role});
        ASSERT_EQ(states.CurrentStateID(), GlobalAction::InGame);
        TestTown::Go("town");
        GameStatus::Instance().m_IsEnterMap = true;
    };
    enter(100);
    const std::vector<int64_t> newcomer = Found();
    u64 role = 101;
    for (const auto& [name, leave] : ways) {
        SCOPED_TRACE(name);
        for (const Belonging& one : kBelongings)
            one.gather();
        const std::vector<int64_t> gathered = Found();
        for (size_t i = 0; i < std::size(kBelongings); ++i)
            EXPECT_NE(gathered[i], newcomer[i]) << kBelongings[i].name;
        leave();
        Pass();
        Pass();
        enter(role++);
        const std::vector<int64_t> found = Found();
        for (size_t i = 0; i < std::size(kBelongings); ++i)
            EXPECT_EQ(found[i], newcomer[i]) << kBelongings[i].name;
    }
    // What the servers told holds for one login.
    GameStatus::Instance().SetSwitch("1001", 1);
    GameStatus::Instance().m_SubmitFormCheckBuff[0] = 7;
    TestTown::Tell(LoginAck{.dbobjid = 5});
    EXPECT_FALSE(GameStatus::Instance().m_GeWeiCiShaEnable);
    EXPECT_EQ(GameStatus::Instance().m_SubmitFormCheckBuff[0], 0);

    GameStatus& status = GameStatus::Instance();
    for (const auto& [platform, id] : {std::pair("rj_mobile", "u-1"), {"webrj", ""}}) {
        status.m_UserNameStr = "u-1";
        status.m_UserTockenStr = "token";
        status.m_PlatformName = platform;
        status.m_UnHandleLoginReqCount = 0;
        EXPECT_TRUE(AutoLoginHandle::Instance().TokenLogin());
        TestTown::Tell(LoginAck{.dbobjid = 5});
        EXPECT_EQ(status.m_UnionID, id) << platform;
    }
}

} // namespace
