#include "game/base/executors.h"
#include "game/data/db_manager.h"
#include "game/data/magic_configs.h"
#include "game/data/map_marks.h"
#include "game/data/name_lists.h"
#include "game/data/prohibited_words.h"
#include "game/data/quest_template.h"
#include "game/data/table_lists.h"
#include "game/framework/global_fsm.h"
#include "game/framework/loading_module.h"
#include "game/framework/managers.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/ui_manager.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_cloud_session.h"
#include "game/net/net_manager.h"
#include "game/platform/urls_manager.h"
#include "game/scene/auto_find_path.h"
#include "game/scene/record_manager.h"
#include "game/scene/sound_help.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"
#include "game/settings/audio_setting.h"
#include "game/settings/basic_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/setting_lists.h"
#include "game/skills/skill_effect_cfg.h"
#include "game/states/launcher_fsm.h"
#include "game/states/preload.h"
#include "game/util/files/path_utility.h"
#include "game/util/tables/config_file_manager.h"
#include "game/util/tables/load_manager.h"

#include "engine/core/device.h"
#include "engine/core/log.h"

#include <chrono>
#include <filesystem>

namespace {

// Reads the game's tables behind the loading screen and goes on to the choice of servers. A table that can't be used
// ends the way here: the screen stays and says what is wrong.
class LoadConfigState : public GlobalState {
public:
    GlobalAction ID() const override { return GlobalAction::LoadConfig; }

protected:
    void OnInitialization() override
    {
        AddTransitions({GameState::QuickLogin, GameState::SelectLoginType, GameState::LoadConfig, GameState::SdkLogin,
                        GameState::SelectServer, GameState::Login, GameState::QueueRank, GameState::ResView,
                        GameState::OfflineMode});
    }
    void OnEnter(GlobalAction) override
    {
        CDebug::Log("LoadConfigState");
        UrlsManager::Instance().SetCustomAPIs(ServerList::Instance().GetSiteValue("m_GameClientAPI"));
        UrlsManager::Instance().RequestAllUrls();
        if (CloudMode::CloudClient)
            NetCloudSession::Instance().Connect();
        LoadPools();
    }

private:
    void LoadPools()
    {
        LoadManager::Instance().SetPercent(0.2f);
        LoadingModule& loading = LoadingModule::Instance();
        for (IDataPool* pool : DBDataPoolsInfo::GetDataPools())
            loading.AddLoadingConfig(*pool);
        for (IDataPool* pool : GameSettingDataPoolsInfo::GetDataPools())
            loading.AddLoadingConfig(*pool);
        loading.SetMapKey("InitLoad");
        loading.OnUpdateProcess = [](int process, int total, const std::string&) {
            LoadManager::Instance().SetPercent(0.2f + 0.8f * float(process) / float(total));
        };
        loading.OnExit = [this](int, int, const std::string&) { LoadPreload(); };
        loading.Ready();
        loading.Begin();
    }

    void LoadPreload()
    {
        if (IsForbidden())
            return;
        LoadManager::Instance().SetInfo("游戏配置");
        Executors::RunOnCoroutineNoReturn(GoOn());
    }

    engine::Routine GoOn()
    {
        co_await InitGame();
        if (IsForbidden())
            co_return;
        Preload preload;
        co_await preload.Run();
        FSM()->Transition(LauncherFSM::FirstState());
    }

    // As many steps in a frame as leave the loading screen its rhythm.
    static engine::Routine InitGame()
    {
        using Clock = std::chrono::steady_clock;
        constexpr std::chrono::milliseconds kShare{10};
        constexpr void (*kSteps[])() = {
            [] { Managers::Net()->CloudReport(10000, "F(LoadConfigState:InitGame) game init start"); },
            [] { ConfigFileManager::Instance().Exit(); },
            [] { QuestTemplate::Instance().Load(); }, // needs items, monsters, people and buffs
            [] { ProhibitWordCfgMgr::Instance().LoadProhibitWord(); },
            [] { MagicCfgMgr::Instance().Load(LuaManager::Instance().GetLuaGlobal("UseExtraMagic", false)); },
            [] { SkillEffectCfgMgr::Instance().Load(); },
            [] { NameManager::Instance().Load(); },
            [] { RegionDataMgr::Instance().Load(); },
            [] { MonsterNPCDataMgr::Instance().Load(); },
            [] { DBManager::Instance().LoadData(); },
            LoadSettings,
            [] { AutoFindPathObject::Instance().Initialize(); },
            InitGameStatus,
            InitSound,
            [] { MouseManager::Instance().SetMouseStatus(MOUSESTATUS_NORMAL); },
            [] { UIManager::The().InitLuaGlobal(); },
            ShowRows,
        };
        Clock::time_point begin = Clock::now();
        for (const auto step : kSteps) {
            if (Clock::now() - begin > kShare) {
                co_await engine::NextFrame();
                begin = Clock::now();
            }
            try {
                step();
            } catch (const std::exception& error) {
                LoadManager::Instance().SetErrorText(error.what());
                LoadManager::Instance().ForbiddenEnter = true;
                co_return;
            }
        }
    }

    // What is stored takes the present form, and from here on it is heard.
    static void LoadSettings()
    {
        const GameSettingParse& settings = GameSettingParse::Instance();
        if (settings.GetGameBasicSetting())
            settings.SaveGameBasicSetting();
        if (settings.GetGameAudioSetting())
            settings.SaveGameAudioSetting();
        GameAudioConfigDataPool::Instance().ApplyStored();
    }

    // For whoever works on the tables: `player … -- row=Item:101` prints what is known of an id.
    static void ShowRows()
    {
        for (const std::string_view word : engine::Device::CommandLine())
            if (const size_t colon = word.find(':'); word.starts_with("row=") && colon != word.npos)
                engine::LogInfo("{}", DBDataPoolsInfo::Describe(word.substr(4, colon - 4), word.substr(colon + 1)));
    }

    // The folders and addresses of sounds that come by file.
    static void InitSound()
    {
        const ServerList& servers = ServerList::Instance();
        SoundHelp::Instance().Init(PathUtility::GetExtraPath("Sound"));
        const std::string voices = PathUtility::GetResource3DPath("Temp/");
        std::error_code error;
        std::filesystem::create_directories(voices, error);
        Managers::Record()->Init(voices, servers.GetSiteValue("m_RecordUpDownloadUrl"),
                                 servers.GetSiteValue("m_AreaID"));
    }

    static void InitGameStatus()
    {
        GameStatus& status = GameStatus::Instance();
        status.firstTimeToLaunchGame = true;
        status.autoLogin = true;
        status.m_OemPlatform = ServerList::Instance().GetSiteValue("m_oemID");
        if (status.m_PlatformName.empty()) // the launcher's counts
            status.m_PlatformName = status.m_OemPlatform;
        Managers::Net()->CloudReport(10006, "F(LoadConfigState:InitGameStatus) game init ok");
    }

    static bool IsForbidden()
    {
        const bool isForbidden = LoadManager::Instance().ForbiddenEnter;
        if (isForbidden)
            CDebug::LogError("The game isn't entered: the files named above can't be used");
        return isForbidden;
    }
};

GAME_CLASS(GlobalState, LoadConfigState)

} // namespace
