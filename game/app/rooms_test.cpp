// The windows of friends, families, heroes, the forge and the market, in quick fingers: whatever is pressed, said by a
// server, closed by a script or left for another role, in any order. What is left dangling shows under the sanitizers.
#include "game/base/testing/own_process.h"
#include "game/gui/testing/open_box.h"
#include "game/gui/testing/system_font.h"
#include "game/gui/testing/window_test.h"
#include "game/net/testing/sent_messages.h"
#include "game/roles/testing/test_town.h"

#include "common/archive.h"
#include "common/cipher_keys.h"
#include "common/file.h"
#include "game/base/scope_guard.h"
#include "game/data/growth_tables.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/quest_tables.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/hud.h"
#include "game/gui/mouse_manager.h"
#include "game/handlers/chat_handlers.h"
#include "game/handlers/dialog_handlers.h"
#include "game/handlers/family_handlers.h"
#include "game/handlers/friend_handlers.h"
#include "game/handlers/item_handlers.h"
#include "game/handlers/login_handlers.h"
#include "game/handlers/quest_handlers.h"
#include "game/handlers/shop_handlers.h"
#include "game/handlers/world_handlers.h"
#include "game/login/cloud_play.h"
#include "game/login/leave_game.h"
#include "game/net/http_client_manager.h"
#include "game/player/player_controls.h"
#include "game/player/player_self.h"
#include "game/player/skill_cool_downs.h"
#include "game/protocol/item_extension.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/registry.h"
#include "game/protocol/servant_messages.h"
#include "game/protocol/session_messages.h"
#include "game/scene/auto_find_path.h"
#include "game/script/runtime/game_gui_data_bridge.h"
#include "game/settings/game_setting_parse.h"
#include "game/stores/achieve_data.h"
#include "game/stores/ann_play_data_mgr.h"
#include "game/stores/call_back_mgr.h"
#include "game/stores/campaign_data.h"
#include "game/stores/chat_data.h"
#include "game/stores/family_data.h"
#include "game/stores/forge_forms.h"
#include "game/stores/friend_data.h"
#include "game/stores/game_data_obsever.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/mail_data.h"
#include "game/stores/quest_data.h"
#include "game/stores/rank_data.h"
#include "game/stores/server_notices.h"
#include "game/stores/team_data.h"
#include "game/windows/forge/forge_window.h"
#include "game/windows/trade/cbg_market.h"
#include "game/windows/trade/dealer_wnd.h"
#include "game/windows/trade/player_trade.h"
#include "game/windows/trade/stalls.h"

#include "engine/core/device.h"
#include "engine/core/log.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <map>
#include <random>
#include <stdexcept>
#include <thread>
#include <unistd.h>

namespace {

using namespace protocol;
using testing::HasSubstr;

// The sample world's own look, with its scripts.
class Looks {
public:
    Looks()
    {
        engine::Folders::Set(m_folder + "/package", m_folder + "/data");
        Pack("scripts", "GUIScript.zip");
        Pack("layouts", "GUILayout.zip");
    }
    ~Looks() { std::filesystem::remove_all(m_folder); }

private:
    void Pack(const char* folder, const char* name)
    {
        common::ZipWriter pack;
        for (const auto& entry : std::filesystem::directory_iterator(std::string("sample/content/") + folder))
            if (entry.path().extension() == ".lua")
                pack.Add(entry.path().filename().string(), *common::ReadFile(entry.path().string()));
        const std::string file = PathUtility::GetResource3DPath(std::string("Lua/") + name);
        std::filesystem::create_directories(std::filesystem::path(file).parent_path());
        common::ReplaceFile(file, pack.Finish());
    }
    const std::string m_folder = testing::TempDir() + "halvric_rooms_" + std::to_string(getpid());
};

// Scripts close windows whenever they hear of something.
constexpr const char* kMeddler = R"lua(
    local heard, calls = OnGameLuaEvent, 0
    function OnGameLuaEvent(event)
        heard(event)
        calls = calls + 1
        local window = calls % 17 == 0 and GUI:WndFindWindow(0, Meddled[calls % #Meddled + 1]) or 0
        if window ~= 0 then
            GUI:WndClose(window)
        end
    end
)lua";

constexpr const char* kWindows[] = {"FriendWindow",    "TeamWnd",          "MailListWnd",      "MailWnd",
                                    "FamilyWnd",       "FamilyListWnd",    "FamilyApplierWnd", "FamilyTitleWnd",
                                    "RoleGUI",         "HeroGUI",          "HeroPackage",      "OtherRoleEquiment",
                                    "RankWnd",         "AchieveWnd",       "EquimentEnhance",  "EquimentIdentify",
                                    "EnhanceTransfer", "EnhanceProperty",  "HorseIdentify",    "HorseRestore",
                                    "EnhanceChange",   "EquimentEnhance2", "CBGDealerWnd",     "PaymentWnd",
                                    "Package",         "Campaign",         "CampaignLeft",     "FamilyNoticeEditWnd",
                                    "VipWnd",          "GameMall",         "DealerWnd",        "DelegateSell",
                                    "DelegateBuy",     "NpcShop",          "GameStall",        "VisitStallNew",
                                    "ItemExchange",    "FixSellItemGUI",   "TaskOperationDlg", "QuestDlg",
                                    "NpcTalk"};
constexpr const char* kForms[] = {"精炼表单", "精炼表单2", "精炼改变表单", "精炼转移表单", "鉴定表单",
                                  "开光表单", "归元表单",  "开光成功表单", "精炼表单Ex",   "行会战申请表单"};

class Rooms : public testing::Test {
protected:
    Rooms()
    {
        EXPECT_EQ(common::CipherKeys::Load("sample/content/settings/ciphers.cfg"), "");
        ForgetWindows();
        m_windows.Open();
        Handlers::Clear(); // what the world does has tests of its own
        HandleChatMessages();
        HandleFriendMessages();
        HandleTeamMessages();
        HandleMailMessages();
        HandleFamilyMessages();
        HandleCampaignMessages();
        HandleSkillMessages();
        HandleItemMessages();
        HandleDialogMessages();
        HandleRoleDataMessages();
        HandleTreasureHouseMessages();
        HandleMarketMessages();
        HandlePlayerTradeMessages();
        HandleShopMessages();
        HandleStallMessages();
        HandleQuestMessages();
        m_news = Heard();
        HandleAppearanceMessages();
        FillTables();
        LuaManager::Instance().LoadAllLuaFiles();
        std::string names = "Meddled = {";
        for (const char* const window : kWindows)
            names += fmt::format("'{}', ", window);
        LuaState::DoString(names + "}", "test");
        LuaState::DoString(kMeddler, "test");
        GameStatus::Instance().m_ServerVersion = 2;
        Enter(kRoles[0]);
    }
    ~Rooms() override
    {
        SentWatch::See = nullptr;
        Leave();
        Pass();
        ForgetWindows();
        MouseManager::Instance().ClearMouseGUIItem();
        GameStatus& status = GameStatus::Instance();
        status.m_ServerVersion = status.m_PlayerSelfID = 0;
        status.m_PlayerSelfName.clear();
        status.m_IsEnterMap = false;
        ItemDBMgr::Instance().Clear();
        TitleDBMgr::Instance().Clear();
        RoleDBMgr::Instance().Clear();
        MultiLanguageManager::Instance().Clear();
    }

    static std::vector<const Layout*> Heard()
    {
        std::vector<const Layout*> heard;
        std::ranges::copy_if(Registry::Messages(), std::back_inserter(heard),
                             [](const Layout* layout) { return Handlers::HasAny(*layout); });
        return heard;
    }

    // Another desktop counts its windows from the first again.
    static void ForgetWindows()
    {
        for (const char* const window : kWindows)
            GUIFormManager::Instance().CloseByName(window);
    }

    static void FillTables()
    {
        for (int i = 0; i < MultiLanguageManager::TextCount; ++i)
            MultiLanguageManager::Instance().Add({"t" + std::to_string(i)});
        // A sword, stones and so on: each kind that the forge takes.
        constexpr std::pair<u8, u8> kKinds[] = {{1, 1},  {1, 2},  {1, 14}, {2, 1},  {4, 10}, {4, 21},
                                                {4, 22}, {4, 13}, {4, 3},  {4, 16}, {4, 17}, {5, 0}};
        for (u16 id = 1; const auto& [type, subType] : kKinds) {
            ItemDB row;
            row.Id = id;
            row.Type = type;
            row.SubType = subType;
            row.Name = row.KeyName = "thing" + std::to_string(id);
            row.Stack = type == 1 ? 1 : 99;
            row.Icon = 1000;
            row.CanRefine = row.Identify = type == 1;
            ItemDBMgr::Instance().Add(id++, row);
        }
        for (u16 id = 1; id < 6; ++id) {
            SkillDB skill;
            skill.Id = id;
            skill.Linkage = id;
            skill.Job = 1;
            skill.Site = u8(id);
            skill.Level = 1;
            skill.HeroOrMasterPanel = 3;
            SkillDBMgr::Instance().Add(id, skill);
            TitleDB title;
            title.Id = id;
            title.Name = "title" + std::to_string(id);
            title.TetelShow = id % 2;
            TitleDBMgr::Instance().Add(id, title);
            RoleDB level;
            level.Level = id;
            level.Job = job_warrior;
            RoleDBMgr::Instance().Add(level.Level, level.Job, level);
        }
    }

    // ---- The player's stay in the world

    static constexpr u64 kRoles[] = {TestTown::kSelf, 8};

    void Enter(u64 role)
    {
        GameStatus& status = GameStatus::Instance();
        status.m_PlayerSelfID = role;
        status.m_PlayerSelfName = role == kRoles[0] ? "阿澈" : "闻溪";
        status.m_IsEnterMap = true;
        TestTown::Roles().ReCreatePlayerInstance(role);
        TestTown::Tell(TestTown::Guest(role, 10, 10, status.m_PlayerSelfName));
        TestTown::Me().m_RoleProperty.Property[role_bag_size_0] = 40;
        TestTown::Me().m_RoleProperty.Property[role_level] = 12;
        TestTown::Me().m_RoleProperty.Property64[role_gold] = 100'000;
        GuiCalls::OpenMainInterface();
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ONLOGIN, false); // the openers
    }
    static void Leave()
    {
        GUIFormManager::Instance().CloseAllSenceGUI();
        TestTown::Roles().RemoveAllRolesExceptMe();
        ::Leave(Owner::Role);
    }
    void Pass(uint32_t milliseconds = 40)
    {
        TestTown::Frame();
        GameItemData::Instance().UpdataItemToUI();
        TimerManager::Instance().g_curTime += milliseconds;
        m_windows.UpDatedataM();
        m_windows.RenderM();
    }

    // ---- Chance

    size_t Any(size_t count) { return m_random() % count; }
    template <class List>
    const auto& OneOf(const List& list)
    {
        return list[Any(std::size(list))];
    }

    // Who and what there is, the edges of numbers, and nonsense.
    u64 Number()
    {
        const u64 known[] = {kRoles[0],
                             kRoles[1],
                             TestTown::Id(E_OBJ_DUMMY, 5),
                             21 + Any(4),
                             TestTown::Id(EObjType(Any(8)), Any(4)),
                             100'000 + Any(20),
                             u64(kBagSlots.first) + Any(20),
                             5001,
                             u64(-1),
                             u64(INT32_MIN),
                             u64(m_random()) << 32 | m_random()};
        return Any(2) ? Any(24) : OneOf(known);
    }
    std::string Text()
    {
        static const std::string texts[] = {"",
                                            "小棠",
                                            "阿澈",
                                            "1",
                                            "12:30",
                                            "守灯人",
                                            "x,1|2,",
                                            "#COLOR<A:1,R#",
                                            "{0}{1}%",
                                            "\xe5\xb0",
                                            "thing1",
                                            "{\"a\":1}",
                                            "0.5",
                                            "精炼表单",
                                            "\n\n",
                                            "#IMAGE<ID=1>#",
                                            "99999999999999999999",
                                            std::string(250, '#')};
        return OneOf(texts);
    }
    void Fill(const Field& field, void* at)
    {
        if (field.kind == Kind::Record) {
            Fill(*field.record, at);
        } else if (field.kind == Kind::Number && !field.isText) {
            const u64 number = Number();
            std::memcpy(at, &number, field.width);
        } else if (field.kind == Kind::Text) {
            std::string& text = *static_cast<std::string*>(at);
            text = Text().substr(0, field.limit ? field.limit - 1 : 0);
        }
    }
    // Arrays are as long as a decoder lets them be, which isn't always what the layouts of windows have room for.
    void Fill(const Layout& layout, void* message)
    {
        std::map<u16, size_t> sizes; // by the field that rules them
        for (const Field& field : layout.fields) {
            u8* at = static_cast<u8*>(message) + field.offset;
            if (field.isCount)
                continue;
            size_t size = field.amount == Amount::Fixed ? field.fixed : 1;
            if (field.amount == Amount::Counted) {
                const auto [known, isNew] = sizes.try_emplace(field.count);
                if (isNew)
                    known->second = Any(12) ? Any(7) : Any(field.countWidth == 1 ? 127 : 160);
                size = known->second;
                at = static_cast<u8*>(field.array->resize(at, size));
            }
            for (size_t i = 0; i < size; ++i)
                Fill(field, at + i * field.stride);
        }
        SetCounts(layout, message);
    }
    void Say()
    {
        const AnyMessage message(*OneOf(m_news));
        Fill(message.GetLayout(), message.Get());
        m_last = message.GetLayout().name;
        try {
            TestTown::Tell(message);
        } catch (const std::runtime_error&) {
            // An item has no such attribute, say. The connection takes that.
        }
    }

    // ---- Fingers

    RDWndBase* AnyControl()
    {
        RDWndBase* at = m_windows.GetDeskTopM();
        while (at && at->GetChildCount() > 0 && (at == m_windows.GetDeskTopM() || Any(4)))
            at = at->GetChildM(int(Any(size_t(at->GetChildCount()))));
        return at == m_windows.GetDeskTopM() ? nullptr : at;
    }
    void Touch()
    {
        RDWndBase* const at = AnyControl();
        if (!at)
            return;
        m_last = at->GetIDM();
        if (auto* const edit = dynamic_cast<RDWndEdit*>(at); edit && Any(2))
            return edit->SetTextM(Text());
        if (Any(2)) { // as a finger does it, perhaps from one control to another
            const auto middle = [](const RDWndBase& control) {
                return control.GetPosInScreenM(control.GetSizeM().cx / 2, control.GetSizeM().cy / 2);
            };
            const RDPoint from = middle(*at);
            const RDWndBase* const other = Any(3) ? at : AnyControl();
            const RDPoint to = other ? middle(*other) : from;
            const bool isRight = Any(5) == 0;
            m_windows.PostMessageM(isRight ? RBUTTONDOWN : LBUTTONDOWN, 0, float(from.x), float(from.y), 0);
            if (from != to)
                m_windows.PostMessageM(MOUSEMOVE, 0, float(to.x), float(to.y), 0);
            if (Any(8) == 0)
                Pass();
            m_windows.PostMessageM(isRight ? RBUTTONUP : LBUTTONUP, 0, float(to.x), float(to.y), 0);
            return;
        }
        constexpr int kEvents[] = {
            mouse_lbDown,  mouse_lbUp,    mouse_lbClick,   mouse_rbUp,         mouse_lbDbClick,
            check_change,  select_change, popupMenu_click, messageBox_closeOk, messageBox_closeCancel,
            mouse_rbClick, key_enter};
        at->RaiseEventM(OneOf(kEvents), {at, int64_t(Any(9)), {int(Any(40)), int(Any(40))}});
    }

    void CloseAny()
    {
        if (RDWndBase* const window = m_windows.GetDeskTopM()->FindChildM(OneOf(kWindows)))
            window->CloseM();
    }

    const Looks m_looks;
    const TestTown m_town;
    TestWindows m_windows;
    std::mt19937 m_random;
    std::vector<const Layout*> m_news;
    std::string m_last; // what was done, for whoever looks for a fault
    std::string m_thrown;
    const engine::Log::Subscription m_log = engine::Log::Subscribe([this](const engine::LogLine& line) {
        if (line.text.find("Exception") != line.text.npos)
            m_thrown += m_last + ": " + std::string(line.text) + "\n";
    });
};

TEST_F(Rooms, AnythingMayHappenInAnyOrder)
{
    if (!InOwnProcess())
        return;
    static unsigned seed = 7; // with --gtest_repeat each round is another one
    m_random.seed(seed++);
    bool isMeddling = false;
    SentWatch::See = [&](const Layout&, const void*) { // while somebody is at work
        if (isMeddling || Any(9))
            return;
        isMeddling = true;
        const ScopeGuard end([&] { isMeddling = false; });
        Any(4) ? CloseAny() : Say();
    };
    size_t role = 0;
    const std::function<void()> deeds[] = {
        [&] { Pass(uint32_t(Any(400))); },
        [&] { GUIFormManager::Instance().ShowByName(OneOf(kWindows)); },
        [&] { CloseAny(); },
        [&] { ForgeForms::Show(OneOf(kForms), Text()); },
        [&] {
            const u64 hero = TestTown::Id(E_OBJ_DUMMY, 5);
            if (Any(3) == 0)
                return TestTown::Tell(HeroDestroyNtf{hero});
            TestTown::Tell(HeroCreateNtf{hero});
            TestTown::Tell(TestTown::Guest(hero, 11, 10, "灯灵"));
        },
        [&] { Any(3) ? TestTown::Tell(TestTown::Guest(21 + Any(4), 12, 12)) : TestTown::Vanish(21 + Any(4)); },
        [&] {
            ITEM_INFO_64 thing;
            Fill(ITEM_INFO_64::kLayout, &thing);
            thing.guid = 100'000 + Any(20);
            thing.id = u16(1 + Any(12));
            thing.role = Any(4) ? kRoles[role] : TestTown::Id(E_OBJ_DUMMY, 5);
            thing.site = u16(Any(60));
            if (Any(4)) { // else its extension is broken
                Equip64 equip;
                equip.RefineLevel = u8(Any(6));
                equip.RefineData = {10, 1};
                WriteExtension(thing, equip);
            }
            GameItemData::Instance().AddItem(thing);
        },
        [&] {
            if (Any(8))
                return;
            Leave();
            role = Any(2);
            EXPECT_TRUE(FriendDataMgr::Instance().GetFriendDataMap().IsEmpty() &&
                        FriendDataMgr::Instance().GetMinimized().empty() && !TeamDataMgr::Instance().IsInTeam() &&
                        MailDataMgr::Instance().GetSysMails().IsEmpty() && !FamilyDataMgr::Instance().HasFamily())
                << "something of the former role is left";
            Enter(kRoles[role]);
        },
    };
    for (int i = 0; i < 1500; ++i)
        switch (Any(4)) {
        case 0:
            Say();
            break;
        case 1:
            OneOf(deeds)();
            break;
        default:
            Touch();
        }
    SentWatch::See = nullptr;
    Leave();
    Pass(4000); // some fade first
    Pass();
    for (const ForgeWindow* const window : ForgeWindow::Open())
        ADD_FAILURE() << window->GetIDM() << " is still open";
    EXPECT_TRUE(ItemWindow::AllHeldItems().empty());
    EXPECT_EQ(m_thrown, "");
}

TEST_F(Rooms, TheWorldBearsAnyNews)
{
    if (!InOwnProcess())
        return;
    static unsigned seed = 7;
    m_random.seed(seed++);
    HandleMovementMessages();
    HandleCombatMessages();
    m_news = Heard();
    for (int i = 0; i < 6000; ++i) {
        if (Any(6) == 0)
            Pass(uint32_t(Any(400)));
        else if (Any(8) == 0)
            TestTown::Tell(TestTown::Guest(21 + Any(4), u16(Any(30)), u16(Any(30))));
        else
            Say();
    }
    EXPECT_EQ(m_thrown, "");
}

// ---- What the main interface shows

TEST_F(Rooms, HeadsOfMonstersShowOnlyWhereScriptsWantThem)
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

TEST_F(Rooms, ThePictureQuestionsButtonSaysWhatItDoes)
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

TEST_F(Rooms, LinesOfAClosedChannelStayAway)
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

TEST_F(Rooms, AnEmptyCellOfTheSkillBarOpensThePageWhereSkillsArePut)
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

TEST_F(Rooms, ATradeEndsWithTheLine)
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

TEST_F(Rooms, AShopsPiecesLeaveNothingBehind)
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

TEST_F(Rooms, AStartOfCloudPlayCountsOnlyForWhoAskedForIt)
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

// ---- Whoever leaves takes along what was his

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
    {"who asks",
     [] {
         CallBackMgr::Instance().AddCallBack("1", {"小棠", {}});
     },
     [] { return int64_t(CallBackMgr::Instance().GetCallBackCount("1")); }},
    {"campaigns", [] { CampaignDataMgr::Instance().m_CampaignRunningList.emplace_back(); },
     [] { return int64_t(CampaignDataMgr::Instance().m_CampaignRunningList.size()); }},
    {"rankings", [] { RankDataMgr::Instance().SetLevelRank({.type = 1, .time = 1'000'000}); },
     [] { return int64_t(RankDataMgr::Instance().GetRank(1) != nullptr); }},
    {"notices", [] { AnnPlayDataMgr::Instance().AddActAnnString("1", "2", 3); },
     [] { return int64_t(AnnPlayDataMgr::Instance().m_ActAnnQueue.size()); }},
    {"the way",
     [] {
         AutoFindPathObject::Instance().SetTargetPlace("town", 1, {1, 1});
     },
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

TEST_F(Rooms, TheNextRoleFindsWhatANewcomerFinds)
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
}

} // namespace
