// The windows over a living town, with the sample world's own look and scripts, and whatever the servers say to them.
#pragma once

#include "game/gui/testing/window_test.h"
#include "game/roles/testing/test_town.h"

#include "common/archive.h"
#include "common/cipher_keys.h"
#include "common/file.h"
#include "game/data/growth_tables.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/quest_tables.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/mouse_manager.h"
#include "game/handlers/chat_handlers.h"
#include "game/handlers/dialog_handlers.h"
#include "game/handlers/family_handlers.h"
#include "game/handlers/friend_handlers.h"
#include "game/handlers/item_handlers.h"
#include "game/handlers/quest_handlers.h"
#include "game/handlers/shop_handlers.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/player/player_controls.h"
#include "game/player/player_self.h"
#include "game/player/skill_cool_downs.h"
#include "game/protocol/registry.h"
#include "game/stores/family_data.h"
#include "game/stores/game_item_data.h"
#include "game/windows/forge/forge_window.h"
#include "game/windows/trade/cbg_market.h"
#include "game/windows/trade/dealer_wnd.h"
#include "game/windows/trade/player_trade.h"
#include "game/windows/trade/stalls.h"

#include "engine/core/device.h"
#include "engine/core/log.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>
#include <unistd.h>

// The sample world's own look, with its scripts.
class SampleLook {
public:
    SampleLook()
    {
        engine::Folders::Set(m_folder + "/package", m_folder + "/data");
        Pack("scripts", "GUIScript.zip");
        Pack("layouts", "GUILayout.zip");
    }
    ~SampleLook() { std::filesystem::remove_all(m_folder); }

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
    const std::string m_folder = testing::TempDir() + "halvric_windows_" + std::to_string(getpid());
};

class WindowsInWorld : public testing::Test {
protected:
    // All that may be open there.
    static constexpr const char* kWindows[] = {
        "FriendWindow",    "TeamWnd",          "MailListWnd",      "MailWnd",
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

    WindowsInWorld()
    {
        EXPECT_EQ(common::CipherKeys::Load("sample/content/settings/ciphers.cfg"), "");
        ForgetWindows();
        m_windows.Open();
        protocol::Handlers::Clear(); // what the world does has tests of its own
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
        GameStatus::Instance().m_ServerVersion = 2;
        Enter(kRoles[0]);
    }
    ~WindowsInWorld() override
    {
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

    static std::vector<const protocol::Layout*> Heard()
    {
        using namespace protocol;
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
        using namespace protocol;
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

    static constexpr uint64_t kRoles[] = {TestTown::kSelf, 8};

    static void Enter(uint64_t role)
    {
        using namespace protocol;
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

    const SampleLook m_look;
    const TestTown m_town;
    TestWindows m_windows;
    std::vector<const protocol::Layout*> m_news; // messages that these windows hear
};
