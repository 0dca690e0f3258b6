#include "game/states/launcher_fsm.h"

#include "game/base/executors.h"
#include "game/framework/managers.h"
#include "game/framework/modules.h"
#include "game/lua/lua_manager.h"
#include "game/net/network_utility.h"
#include "game/resources/load_screen.h"
#include "game/states/launcher_states.h"
#include "game/util/tables/load_manager.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"

namespace {

class SetupGameState : public LauncherStateBase {
public:
    SetupGameState(LauncherAction id, bool setsEnvironment) : m_id(id), m_setsEnvironment(setsEnvironment) {}
    LauncherAction ID() const override { return m_id; }

protected:
    void OnInitialization() override
    {
        if (m_setsEnvironment)
            InitLauncherEnvironment();
    }

    void OnEnter(LauncherAction) override
    {
        CDebug::Log(m_id == LauncherAction::OfflineModeSetupGame ? "OfflineModeInitState" : "SetupGameState");
        LoadScreen::Instance().OnInitialization();
        TestNtpTime();
        Executors::RunOnCoroutineNoReturn(SetUp());
    }

private:
    // Beside the frames. Frames that count their own time say nothing of the device's clock.
    static void TestNtpTime()
    {
        if (engine::Clock::Step() == 0)
            Executors::RunAsyncNoReturn([] {
                if (!NetworkUtility::TestNtpTime())
                    Executors::RunOnMainThread([] {
                        LoadManager::Instance().SetWarningText(
                            "检测到本地时间异常，可能使游戏加载发生错误，请检查并修改！");
                    });
            });
    }

    static engine::Routine SetUp()
    {
        Framework::Instance().OnInitialization();
        co_await Framework::Instance().OnCreate();
        LoadManager::Instance().SetPercent(0.11f);

        Client::Instance().OnInitialization();
        co_await Client::Instance().OnCreate();
        LuaManager::Instance().Init();
        const auto global = [](const char* name, int otherwise) {
            return LuaManager::Instance().GetLuaGlobal(name, otherwise);
        };
        LoadScreen::Instance().UpdateBack(global);
        LoadManager::Instance().SetPercent(0.15f);
        LauncherFSM::Instance().StartUpGame();
    }

    LauncherAction m_id;
    bool m_setsEnvironment;
};

} // namespace

void InitLauncherEnvironment()
{
    CDebug::IsEditorUse = false;
    CDebug::IsTestState = false;
    CDebug::SetLevel(CDebug::OnlyError);
    if (LauncherFSM::IsDebugMode)
        CDebug::LogWarning("[警告]=====正在以调试模式运行=====");
    engine::Screen::neverSleeps = true;
    engine::Screen::runsInBackground = true;
    engine::Screen::targetFrameRate = 60;
}

std::unique_ptr<LauncherStateBase> MakeSetupState(LauncherAction id, bool setsEnvironment)
{
    return std::make_unique<SetupGameState>(id, setsEnvironment);
}

void LauncherFSM::Initialization()
{
    if (road.empty() || !AddRoad(*this, road))
        AddState(MakeSetupState(LauncherAction::AndroidSetupGame, true));
    CurrentState()->Enter(CurrentStateID());
}

GameState LauncherFSM::FirstState()
{
    return road == "viewer" ? GameState::ResView : road == "offline" ? GameState::OfflineMode : GameState::SelectServer;
}
