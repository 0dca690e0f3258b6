#include "game/framework/managers.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/select_role_scene.h"
#include "game/login/server_select.h"
#include "game/net/net_manager.h"
#include "game/resources/load_screen.h"
#include "game/scene/main_camera.h"
#include "game/session/cloud_mode.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/init_setting.h"
#include "game/states/package_replacement.h"
#include "game/util/tables/load_manager.h"

namespace {

// The player picks a server. The first time it ends the start: the loading screen goes when the scene behind the
// choice is there.
class SelectServerState : public GlobalState {
public:
    GlobalAction ID() const override { return GlobalAction::SelectServer; }

protected:
    void OnInitialization() override
    {
        AddTransitions({GameState::InGame, GameState::Login, GameState::QueueRank, GameState::SelectRole,
                        GameState::SelectServer, GameState::SelectLoginType, GameState::QuickLogin,
                        GameState::ExitClient, GameState::SelectAgency, GameState::LoadConfig, GameState::SdkLogin});
    }
    void OnEnter(GlobalAction) override
    {
        CDebug::Log("SelectServerState OnEnter");
        Managers::Net()->NetInit(); // the choice is among the servers at home, wherever he has been
        if (CloudMode::CloudClient)
            return ShowServers();
        LoadManager::Instance().SetText("正在玩命加载场景界面，请稍等片刻");
        if (!SelectRoleSceneManager::Instance().LoadSelectRoleScene(OnSceneLoaded))
            EnterScene();
    }
    void OnExit() override { GUIFormManager::Instance().CloseClass<ServerSelect>(); }
    void Refresh() override
    {
        if (ServerSelect* const open = GUIFormManager::Instance().GetClass<ServerSelect>())
            open->Offer();
    }

private:
    // The player may have gone on before the scene came.
    static void EnterLate()
    {
        if (Client::Instance().FSM.CurrentStateID() == GlobalAction::SelectServer)
            EnterScene();
    }
    static void OnSceneLoaded(const std::string& name, int flag)
    {
        const auto entered = [] { PackageReplacement::ReInstallApp(EnterLate); };
        if (!SelectRoleSceneManager::EnterScene(name, flag, entered))
            LoadManager::Instance().SetErrorText("场景资源读取失败：" + name);
    }
    // The scripts that say how it looks are there by now.
    static void InitCamera()
    {
        MainCamera* const camera = MainCamera::Current();
        if (camera && !GameSettingParse::Instance().GetGameInitSetting().Camera.empty())
            camera->StartUp();
    }
    static void ShowServers()
    {
        InitCamera();
        LoadScreen::Instance().Destory();
        GUIFormManager::Instance().ShowClass<ServerSelect>();
        CDebug::Log("SelectServerState");
    }
    static void EnterScene()
    {
        ShowServers();
        SelectRoleSceneManager::Instance().Hide();
    }
};

GAME_CLASS(GlobalState, SelectServerState)

} // namespace
