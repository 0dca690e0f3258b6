// What the windows of the main interface show while the role lives in the world, and what is left when they close.
#include "game/app/testing/windows_in_world.h"
#include "game/gui/testing/system_font.h"
#include "game/net/testing/sent_messages.h"
#include "game/roles/testing/test_town.h"

#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/hud.h"
#include "game/handlers/login_handlers.h"
#include "game/login/cloud_play.h"
#include "game/net/http_client_manager.h"
#include "game/player/player_controls.h"
#include "game/player/player_self.h"
#include "game/protocol/dialog_messages.h"
#include "game/protocol/family_messages.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/session_messages.h"
#include "game/stores/chat_data.h"
#include "game/stores/game_item_data.h"
#include "game/stores/server_notices.h"
#include "game/windows/main/defend_windows.h"

#include "engine/core/device.h"
#include "engine/core/log.h"

#include <gmock/gmock.h>

#include <thread>

namespace {

using namespace protocol;
using testing::HasSubstr;

using InWorld = WindowsInWorld;

TEST_F(InWorld, HeadsOfMonstersShowOnlyWhereScriptsWantThem)
{
    Role& crab = TestTown::Come(TestTown::Creature(1, 12, 10));
    const auto isShown = [&] {
        TestTown::Roles().SetCurSelect(&crab);
        Pass();
        Pass();
        const RDWndBase* const head = m_windows.GetDeskTopM()->FindChildM("OtherRoleHeadInfo");
        return head && head->GetVisibleM();
    };
    EXPECT_TRUE(isShown());
    TestTown::Roles().SetCurSelect(nullptr);
    Pass();
    Pass();
    PlayerSelf::Get()->Settings.SHOWMONSTERHEADERINFO = false;
    EXPECT_FALSE(isShown());
}

TEST_F(InWorld, ThePictureQuestionsButtonSaysWhatItDoes)
{
    CaptchaReq question;
    question.timeout = 10;
    const auto caption = [&] {
        Pass();
        const RDWndBase* const window = m_windows.GetDeskTopM()->FindChildM("QuestionWnd");
        const RDWndBase* const button = window ? window->FindChildM("Change") : nullptr;
        return button ? button->GetTextM() : "no button";
    };
    ServerNotices::AskPicture(question);
    const std::string another = caption();
    Pass(12'000);
    EXPECT_EQ(caption(), "t30");
    ServerNotices::AskPicture(question); // in the same window
    EXPECT_EQ(caption(), another);
    GUIFormManager::Instance().CloseByName("QuestionWnd");
}

TEST_F(InWorld, LinesOfAClosedChannelStayAway)
{
    KnowSystemFont();
    auto* const lines = dynamic_cast<RDWndRichEdit*>(Hud::Find("ChatWindow")->FindChildM("ChatContentRE"));
    ASSERT_TRUE(lines);
    const auto shown = [&] {
        Pass();
        Pass();
        return lines->GetShowText();
    };
    ChatDataMgr& chat = ChatDataMgr::Instance();
    CloudMode::CloudUnRenderImages = false; // else nobody reads it
    for (const auto& [channel, text] : {std::pair(E_CHAT_WORLD, "灯"), {E_CHAT_TEAM, "蟹"}})
        chat.AddChatRecord({.channel = channel, .type = ECHATTYPE_PLAYERNAME_RECV, .sender = "小棠", .text = text},
                           true);
    CloudMode::CloudUnRenderImages = true;
    EXPECT_THAT(shown(), AllOf(HasSubstr("灯"), HasSubstr("蟹")));
    chat.SetChannelOpen(E_CHAT_WORLD, false);
    chat.SetShowChannel(E_CHAT_GUILD, false);
    chat.UpdataRecordFromFile(); // the display is written anew
    EXPECT_THAT(shown(), AllOf(Not(HasSubstr("灯")), HasSubstr("蟹")));
    chat.SetChannelOpen(E_CHAT_WORLD, true);
    chat.SetShowChannel(E_CHAT_GUILD, true);
}

TEST_F(InWorld, AnEmptyCellOfTheSkillBarOpensThePageWhereSkillsArePut)
{
    RDWndBase* const bar = Hud::Find("SkillBar");
    ASSERT_TRUE(bar);
    RDWndBase* const cell = bar->GetChildM("SkillBarWnd\\Skill3");
    cell->RaiseEventM(mouse_lbDown, {cell, 0, {5, 5}});
    cell->RaiseEventM(mouse_lbUp, {cell, 0, {5, 5}});
    Pass();
    const RDWndBase* const role = m_windows.GetDeskTopM()->FindChildM("RoleGUI");
    ASSERT_TRUE(role);
    for (const char* const page : {"RoleEquiment", "RoleSkillSet"}) {
        const RDWndBase* const shown = role->FindChildM(page);
        EXPECT_EQ(shown && shown->GetVisibleM(), page == std::string_view("RoleSkillSet")) << page;
    }
}

TEST_F(InWorld, ATradeEndsWithTheLine)
{
    constexpr const char* kTrade = "ItemExchange";
    HandleLoginMessages();
    GUIFormManager::Instance().ShowByName(kTrade);
    ASSERT_TRUE(GUIFormManager::Instance().GetByName(kTrade));
    SentMessages sent;
    TestTown::Tell(ReLoginAck());
    Pass();
    EXPECT_FALSE(GUIFormManager::Instance().GetByName(kTrade));
    EXPECT_THAT(sent.Take(), testing::Contains("TradeP2PClose"));
}

// Also where scripts don't want everything told anew.
TEST_F(InWorld, NothingWaitsForWhatWasLostWithTheLine)
{
    HandleLoginMessages();
    LuaManager::Instance().SetLuaGlobal("RefreshData", false);
    SentMessages sent;
    const auto part = [&](const char* path) { return m_windows.GetDeskTopM()->GetChildM(path); };
    const auto press = [&](const char* path) {
        for (const int event : {mouse_lbUp, mouse_lbClick})
            part(path)->RaiseEventM(event);
        EXPECT_FALSE(part(path)->GetEnableM()) << path << " sleeps until the answer";
    };
    FamilyDataMgr::OpenFamilyWindow();
    FamilyListNtfAck families;
    families.total_num = 1;
    families.familys = {{5, "守灯人", "老白", 3, "", 0}};
    TestTown::Tell(families);
    Pass();
    press("FamilyListWnd\\ApplyBtn_0");
    ToggleDefendWindow();
    for (const char* const edit : {"DefendSetpsd\\EditPassword", "DefendSetpsd\\EditPasswordC"})
        part(edit)->SetTextM("lantern");
    press("DefendSetpsd\\Ok");
    TestTown::Tell(ProgressStartNtf{.player_guid = kRoles[0], .desc = "点灯", .duration = 2000});
    EXPECT_TRUE(part("ProgressBar"));
    sent.Take();

    TestTown::Tell(ReLoginAck());
    for (int windows = 0; windows < 4; ++windows) // each comes up in a pass of its own
        Pass();
    EXPECT_TRUE(part("DefendSetpsd\\Ok")->GetEnableM());
    EXPECT_FALSE(part("ProgressBar"));
    EXPECT_THAT(sent.Take(), testing::Contains(HasSubstr("GetFamilyInfoReq reqType=256")));
    TestTown::Tell(families);
    EXPECT_TRUE(part("FamilyListWnd\\ApplyBtn_0")->GetEnableM());
    part("DefendSetpsd")->CloseM();
}

TEST_F(InWorld, APieceThatIsSoldDoesntHandTheChoiceOn)
{
    SentMessages sent;
    GUIFormManager::Instance().ShowByName("NpcShop");
    RDWndBase* const shop = GUIFormManager::Instance().GetByName("NpcShop");
    ASSERT_TRUE(shop);
    TradeNpcShopNtf goods;
    goods.shop_id = 3;
    TestTown::Tell(goods);
    const auto show = [](std::initializer_list<u64> guids) {
        TaobaoNpcShopAck64 pieces;
        pieces.shop_id = 3;
        pieces.total_count = u8(guids.size());
        for (const u64 guid : guids) {
            pieces.item_list.emplace_back();
            pieces.item_list.back().item.guid = guid;
            pieces.item_list.back().item.id = 1;
        }
        TestTown::Tell(pieces);
    };
    const auto buy = [&] {
        Pass(600);
        sent.Take();
        const auto player = m_windows.HearPlayer();
        for (int taps = 0; taps < 2; ++taps)
            shop->Part("buyGold_Btn")->RaiseEventM(mouse_lbUp);
        return sent.Take();
    };
    show({5001, 5002, 5003});
    shop->Part("ItemList\\Item1")->RaiseEventM(mouse_lbUp);
    show({5002, 5003}); // somebody else was quicker
    EXPECT_THAT(buy(), testing::Contains("TaobaoNpcBuy shop_id=3 item_guid=5002").Times(1));
    show({5003});
    EXPECT_THAT(buy(), testing::IsEmpty());
    GUIFormManager::Instance().CloseByName("NpcShop");
    Pass();
}

TEST_F(InWorld, AShopsPiecesLeaveNothingBehind)
{
    const auto isKept = [](u64 guid) { return GameItemData::Instance().GetTempItemInfoByID(guid) != nullptr; };
    GUIFormManager::Instance().ShowByName("NpcShop");
    TradeNpcShopNtf goods;
    goods.shop_id = 3;
    TestTown::Tell(goods);
    for (const u64 guid : {5001, 5002}) {
        TaobaoNpcShopAck64 pieces;
        pieces.shop_id = 3;
        pieces.total_count = 1;
        pieces.item_list.emplace_back();
        pieces.item_list[0].item.guid = guid;
        pieces.item_list[0].item.id = 1;
        TestTown::Tell(pieces);
        EXPECT_TRUE(isKept(guid));
    }
    EXPECT_FALSE(isKept(5001));
    GUIFormManager::Instance().CloseByName("NpcShop");
    Pass();
    Pass();
    EXPECT_FALSE(isKept(5002));
}

TEST_F(InWorld, AStackThatGrowsOnTheCounterIsValuedAnewBeforeItIsSold)
{
    ITEM_INFO_64 potions;
    potions.guid = 1000001;
    potions.id = 4;
    potions.role = kRoles[0];
    potions.site = site_bag_0;
    potions.amount = 5;
    TestTown::Tell(ItemAddAck64{potions});
    GUIFormManager::Instance().ShowByName("FixSellItemGUI");
    Pass();
    RDWndBase* const counter = GUIFormManager::Instance().GetByName("FixSellItemGUI");
    ASSERT_TRUE(counter);
    counter->Part("ItemList\\ItemBack0")->RaiseEventM(mouse_lbUp);
    SentMessages sent;
    TestTown::Tell(ItemAttrNtf{potions.guid, item_att_amount, 15});
    Pass();
    EXPECT_THAT(sent.Take(), testing::ElementsAre("TradeNpcValueReq item_guid=1000001"));
    const auto player = m_windows.HearPlayer();
    counter->Part("OK")->RaiseEventM(mouse_lbClick); // he was about to sell five
    EXPECT_THAT(sent.Take(), testing::IsEmpty());
    Pass(600);
    counter->Part("OK")->RaiseEventM(mouse_lbClick);
    EXPECT_THAT(sent.Take(), testing::ElementsAre("TradeNpcSell item_guid=1000001"));
    GUIFormManager::Instance().CloseByName("FixSellItemGUI");
    Pass();
}

TEST_F(InWorld, AStartOfCloudPlayCountsOnlyForWhoAskedForIt)
{
    int answers = 0, failures = 0;
    const engine::Log::Subscription log = engine::Log::Subscribe([&](const engine::LogLine& line) {
        answers += line.text.find("StartCloudGame Data") != line.text.npos;
        failures += line.text.find("response failed") != line.text.npos;
    });
    HandleCloudPlayCalls();
    const auto start = [] { // nobody answers there
        engine::Host::Tell("onStartCloudGame",
                           R"({"cloudId":1,"gameGroupDir":"","rjCookie":"","packageIndex":0,"tid":0})");
        EXPECT_FALSE(HttpClientManager::Instance().CheckRequestTag("startCloudGame"));
    };
    start();
    start(); // the first one is still under way
    Leave();
    Enter(kRoles[1]);
    start(); // this one needn't wait for the other's answer
    for (int i = 0; i < 5000 && failures < 2; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1)); // the workers' turn
        Pass();
    }
    EXPECT_EQ(failures, 2);
    EXPECT_EQ(answers, 1);
}

} // namespace
