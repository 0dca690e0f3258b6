// The game's own states, from loading the configuration to being in the game. Each state registers itself with
// GAME_CLASS(GlobalState, LoginState) and adds its transitions in OnInitialization.
#pragma once

#include "game/framework/class_table.h"
#include "game/framework/fsm_system.h"

enum class GameState : int {
    None,
    Setup,
    LoadConfig,
    SelectAgency,
    QuickLogin,
    SelectServer,
    SelectLoginType,
    MobileLogin,
    SdkLogin,
    Login,
    SelectRole,
    CreateRole,
    InGame,
    ExitClient,
    DownloadClient,
    ResView,
    QueueRank,
    OfflineMode
};
enum class GlobalAction : int {
    None,
    Setup,
    DownloadClient,
    ExitClient,
    LoadConfig,
    SelectAgency,
    QuickLogin,
    SelectServer,
    SelectLoginType,
    MobileLogin,
    SdkLogin,
    Login,
    SelectRole,
    CreateRole,
    InGame,
    ResView,
    QueueRank,
    OfflineMode
};
std::string NameOf(GameState key);
std::string NameOf(GlobalAction id);
// The state that a key leads to: the one of the same name.
GlobalAction ActionOf(GameState key);

class GlobalState : public Veltor3DFramework::FSMState<GameState, GlobalAction> {
protected:
    void AddTransitions(std::initializer_list<GameState> keys)
    {
        for (const GameState key : keys)
            AddTransition(key, ActionOf(key));
    }
};

class GlobalFSM : public Veltor3DFramework::FSMSystem<GameState, GlobalAction> {
public:
    void Initialization();
};
