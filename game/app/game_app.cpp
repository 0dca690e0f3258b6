#include "game/app/game_app.h"

#include "game/app/crash_reporter.h"
#include "game/base/executors.h"
#include "game/base/log_module.h"
#include "game/framework/managers.h"
#include "game/framework/modules.h"
#include "game/protocol/protocol_tools.h"
#include "game/resources/load_screen.h"
#include "game/session/game_status.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/settings_group.h"
#include "game/states/launcher_fsm.h"
#include "game/util/tables/config_file_manager.h"

#include "engine/core/clock.h"

void GameApp::StartUp()
{
    CDebug::Log("GameApp StartUp");
    CrashReporter::Enable();
    CDebug::Log(">>> Initialization");
    protocol::ProtocolTools::AcceptOldForms();
    LauncherFSM::Instance().StartUpGame = [this] { StartUpGame(); };
    LauncherFSM::Instance().Initialization();
}

void GameApp::Update()
{
    if (m_released)
        return;
    Guarded("The loading screen failed: ", [] { LoadScreen::Instance().Update(); });
    Guarded("The launcher failed: ", [] { LauncherFSM::Instance().Update(); });
    CDebug::frameCount = int(engine::Clock::FrameCount());
    LogModule::Instance().Flush();
    if (!m_created)
        return;
    Framework::Instance().Update();
    Client::Instance().Update();
}

void GameApp::StartUpGame()
{
    m_created = true;
    CDebug::Log("Start up game");
    CDebug::Log("Enter...");
    Client::Instance().Start();
}

void GameApp::Release()
{
    if (m_released)
        return;
    m_released = true;
    if (GameStatus::Instance().m_IsEnterGame)
        GameSettingParse::Instance().SaveGameGraphicsQualitySettingData();
    SettingsFile::WriteChanged();
    // Threads first: they use what is released after them.
    ConfigFileManager::Instance().Exit();
    Executors::Destroy();
    CDebug::Log("Game start release...");
    Client::Instance().Release();
    CDebug::Log("Framwrok start release");
    Framework::Instance().Release();
    CDebug::Log("Release End");
    LogModule::Instance().Close();
}
