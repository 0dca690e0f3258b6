#include "game/base/not_built.h"
#include "game/framework/global_fsm.h"
#include "game/gui/ui_manager.h"

namespace {

// Reads the game's tables behind the loading screen and goes on to the choice of servers.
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
        NotBuilt("loading of the game's tables");
        UIManager::The().InitLuaGlobal();
    }
};

GAME_CLASS(GlobalState, LoadConfigState)

} // namespace
