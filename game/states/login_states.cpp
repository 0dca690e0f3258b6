// From the login to the world: each state opens its window and closes it. The servers' messages and the windows decide
// when to go on.
#include "game/states/login_states.h"

#include "game/framework/global_fsm.h"
#include "game/framework/managers.h"
#include "game/framework/message_module.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/create_role.h"
#include "game/login/login_gui.h"
#include "game/login/queue_rank.h"
#include "game/login/select_role.h"
#include "game/login/select_role_scene.h"
#include "game/net/net_module.h"
#include "game/player/game_manager.h"
#include "game/protocol/session_messages.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"

#include "engine/core/device.h"

namespace {

GUIFormManager& Forms()
{
    return GUIFormManager::Instance();
}

class LoginState : public GlobalState {
public:
    GlobalAction ID() const override { return GlobalAction::Login; }
    void Refresh() override
    {
        if (LoginGUI* const window = Forms().GetClass<LoginGUI>())
            window->showLogin();
        else
            Forms().ShowClass<LoginGUI>();
    }

protected:
    void OnInitialization() override
    {
        AddTransitions({GameState::Login, GameState::SelectLoginType, GameState::SelectServer, GameState::ExitClient,
                        GameState::SelectAgency, GameState::SelectRole, GameState::InGame, GameState::QueueRank});
    }
    void OnEnter(GlobalAction) override { Forms().ShowClass<LoginGUI>(); }
    void OnExit() override
    {
        GameStatus::Instance().m_UnHandleLoginReqCount = 0;
        Forms().CloseClass<LoginGUI>();
    }
};

class QueueRankState : public GlobalState {
public:
    GlobalAction ID() const override { return GlobalAction::QueueRank; }

protected:
    void OnInitialization() override
    {
        AddTransitions({GameState::SelectRole, GameState::CreateRole, GameState::SelectServer, GameState::ExitClient,
                        GameState::Login, GameState::InGame});
    }
    void OnEnter(GlobalAction) override { Forms().ShowClass<QueueRank>(); }
    void OnExit() override { Forms().CloseClass<QueueRank>(); }
};

// A window over the stage on which roles are shown.
template <class Window, GlobalAction State>
class RoleWindowState : public GlobalState {
public:
    GlobalAction ID() const override { return State; }
    // The screen has another size.
    void Reset()
    {
        Forms().CloseClass<Window>();
        OnEnter(State);
    }

protected:
    void OnInitialization() override
    {
        AddTransitions({GameState::CreateRole, GameState::SelectRole, GameState::SelectServer, GameState::Login,
                        GameState::QueueRank, GameState::InGame, GameState::ExitClient});
    }
    void OnEnter(GlobalAction) override
    {
        Forms().ShowClass<Window>();
        const auto show = [](const std::string& scene, int result) {
            SelectRoleSceneManager::EnterScene(scene, result, [] { SelectRoleSceneManager::Instance().Show(); });
        };
        if (!SelectRoleSceneManager::Instance().LoadSelectRoleScene(show))
            SelectRoleSceneManager::Instance().Show();
    }
    void OnExit() override { Forms().CloseClass<Window>(); }
};
using SelectRoleState = RoleWindowState<SelectRole, GlobalAction::SelectRole>;
using CreateRoleState = RoleWindowState<CreateRole, GlobalAction::CreateRole>;

class InGameState : public GlobalState {
public:
    GlobalAction ID() const override { return GlobalAction::InGame; }

protected:
    void OnInitialization() override
    {
        AddTransitions({GameState::SelectRole, GameState::SelectServer, GameState::ExitClient, GameState::QuickLogin,
                        GameState::Login, GameState::QueueRank, GameState::SelectLoginType});
    }
    void OnEnter(GlobalAction) override
    {
        CDebug::Log("EnterGame.");
        MessageModule* const bus = Modules::Message();
        const MessageModule::OnMessage call{this, &InGameState::OnBackToServer};
        bus->UnRegister(NOTIFY::BackToSelectServer, call);
        bus->Register(NOTIFY::BackToSelectServer, call);
        GameStatus::Instance().m_IsEnterGame = true;
        CloudMode::CloudUnRenderImages |= engine::Device::drawsNothing; // nobody sees the world
        Managers::Game()->OnEnterGame();
    }
    void OnExit() override
    {
        CDebug::Log("退出InGameState");
        GameStatus::Instance().m_IsEnterGame = false;
        Managers::Game()->OnExitGame();
        if (!GameStatus::Instance().m_IsSendExitGame)
            return;
        protocol::ExitGSReq request;
        request.exittype = protocol::E_EXIT_EXITGS;
        Modules::Net()->Send(request);
    }

private:
    // With the reason.
    void OnBackToServer(const BaseMessage& message)
    {
        FSM()->Transition(GameState::SelectServer);
        MessageBox::Tell(message.Get<std::string>(0));
    }
};

GAME_CLASS(GlobalState, LoginState)
GAME_CLASS(GlobalState, QueueRankState)
GAME_CLASS(GlobalState, SelectRoleState)
GAME_CLASS(GlobalState, CreateRoleState)
GAME_CLASS(GlobalState, InGameState)

} // namespace

void ReopenRoleWindow()
{
    auto* const state = Client::Instance().FSM.CurrentState();
    if (auto* const choice = dynamic_cast<SelectRoleState*>(state))
        choice->Reset();
    auto* const creation = dynamic_cast<CreateRoleState*>(state);
    const CreateRole* const before = creation ? Forms().GetClass<CreateRole>() : nullptr;
    if (!before)
        return;
    const CreateRole::Choice choice = before->Chosen();
    creation->Reset();
    if (CreateRole* const now = Forms().GetClass<CreateRole>())
        now->Choose(choice);
}
