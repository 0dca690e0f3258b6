#include "game/app/game_main.h"

#include "common/json.h"
#include "game/app/crash_reporter.h"
#include "game/app/game_client.h"
#include "game/base/debug.h"
#include "game/base/executors.h"
#include "game/base/log_module.h"
#include "game/platform/urls_manager.h"
#include "game/session/cloud_config.h"
#include "game/session/server_list.h"
#include "game/util/device_utility.h"
#include "game/util/global_config.h"

#include "common/cipher_keys.h"
#include "common/leftovers.h"
#include "engine/core/device.h"
#include "engine/core/log.h"
#include "engine/core/scene_file.h"
#include "engine/core/workers.h"

namespace {

std::string LogFolder()
{
    std::string folder = engine::Folders::Data() + "/Resource3D";
    if (const std::string& own = CloudConfig::Instance().cloud_game_config_dir; CloudMode::CloudClient && !own.empty())
        folder = own;
    std::replace(folder.begin(), folder.end(), '\\', '/');
    return folder;
}

} // namespace

void GameMain::OnWake()
{
    MonoSingleton::OnWake();
    if (Instance() != this)
        return;
    Owner().KeepAcrossScenes(); // the game goes on in every one
    GlobalConfig::USE_TEST_RESOUCE = UseTestResouce;
    Executors::Create();
    if (const std::string error = common::CipherKeys::Load(engine::Folders::Package() + "/ciphers.cfg"); !error.empty())
        CDebug::LogError(error);
    UrlsManager::Instance().LoadDefaults(engine::Folders::Package() + "/services.cfg");
    ServerCfgMgr::Instance().Load();
    // It may name another folder for the log.
    ProcessCmdLine(engine::Device::CommandLine(), ServerList::Instance().GetSiteValue("m_Args"));
    LogModule::Instance().Start(LogFolder(),
                                "\t CLIENT FRAMEWORK VERSION : 1.0.0.0\n\n" + DeviceUtility::GetDeviceInfo());
    CrashReporter::SetFolder(LogFolder());
    engine::Workers::Run([folder = engine::Folders::Data()] {
        if (const int removed = common::RemoveLeftovers(folder))
            CDebug::Log("{} files that the last run was still writing are removed", removed);
    });
    GameClient::Instance().Awake();
    CDebug::Log("the game client wakes");
}

void GameMain::OnFrame()
{
    if (CloudClient || CloudUnRenderImages) {
        engine::Screen::verticalSync = 0;
        engine::Screen::targetFrameRate = 30;
    }
    GameClient::Instance().Update();
}

void GameMain::OnLateFrame()
{
    GameClient::Instance().LateUpdate();
}

void GameMain::OnFocus(bool hasFocus)
{
    GameClient::Instance().OnApplicationFocus(hasFocus);
}

void GameMain::OnQuit()
{
    GameClient::Instance().OnApplicationQuit();
    MonoSingleton::OnQuit();
}

bool GameMain::SetField(std::string_view name, const nlohmann::json& value)
{
    if (name != "UseTestResouce" || !value.is_boolean())
        return false;
    UseTestResouce = value;
    return true;
}

void GameMain::OnMessage(std::string_view text)
{
    engine::LogInfo("OnMessage:{}", text);
}

void GameMode::OnWake()
{
    Owner().KeepAcrossScenes();
    if (engine::GameObject* part = Owner().Find(Mode == UIEditor ? "UIEditor" : "Client"))
        part->SetActive(true);
}

bool GameMode::SetField(std::string_view name, const nlohmann::json& value)
{
    if (name != "m_GameMode" || !value.is_number_integer())
        return false;
    Mode = value == int(UIEditor) ? UIEditor : Client;
    return true;
}

ENGINE_COMPONENT(GameMain)
ENGINE_COMPONENT(GameMode)
