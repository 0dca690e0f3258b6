// State machines. The table-driven one moves the program as a whole: each state maps transition keys to the states that
// they lead to. The node-based one switches directly between state objects; roles use it. Main thread only.
#pragma once

#include "game/base/debug.h"
#include "game/framework/node.h"

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace Veltor3DFramework {

// Names for log lines; overload it next to the enumeration to get texts.
template <class Enum>
std::string NameOf(Enum value)
{
    return fmt::to_string(int(value));
}

template <class Transition, class StateID>
class FSMSystem;

template <class Transition, class StateID>
class FSMState {
public:
    using System = FSMSystem<Transition, StateID>;
    // Mean "no key" and "no state" in this machine.
    static constexpr Transition Invalid_Transition = Transition::None;
    static constexpr StateID Invalid_State = StateID::None;

    virtual ~FSMState() = default;
    virtual StateID ID() const = 0;
    bool IsRunning() const { return m_running; }
    System* FSM() const { return m_fsm; }

    void Initialization(System* fsm)
    {
        m_fsm = fsm;
        m_running = false;
        OnInitialization();
    }
    void Enter(StateID lastStateID)
    {
        OnEnter(lastStateID);
        m_running = true;
    }
    void Exit()
    {
        m_running = false;
        OnExit();
    }

    void AddTransition(Transition key, StateID id);
    void RemoveTransition(Transition key);
    StateID GetStateToTheTransition(Transition key) const
    {
        const auto found = m_Transitions.find(key);
        return found == m_Transitions.end() ? Invalid_State : found->second;
    }

    virtual bool CanTransition(Transition) const { return true; }
    virtual void OnUpdate() {} // each frame between Enter and Exit
    virtual void Refresh() {}  // a transition led to this very state

protected:
    virtual void OnInitialization() {} // add the transitions here
    virtual void OnEnter(StateID lastStateID) = 0;
    virtual void OnExit() {}

private:
    std::map<Transition, StateID> m_Transitions;
    System* m_fsm = nullptr;
    bool m_running = false;
};

template <class Transition_, class StateID>
class FSMSystem {
public:
    using State = FSMState<Transition_, StateID>;

    virtual ~FSMSystem() = default;

    StateID CurrentStateID() const { return m_CurrentStateID; }
    State* CurrentState() const { return m_CurrentState; }
    template <class T>
    T* GetCurrentState() const
    {
        return dynamic_cast<T*>(m_CurrentState);
    }
    template <class T = State>
    T* GetState(StateID id) const
    {
        const auto found = m_States.find(id);
        return found == m_States.end() ? nullptr : dynamic_cast<T*>(found->second.get());
    }

    // The first one becomes current without being entered: the owner enters it when all is ready.
    void AddState(std::unique_ptr<State> state);
    void RemoveState(StateID id);
    void Transition(Transition_ key);
    void Update()
    {
        if (m_CurrentState && m_CurrentState->IsRunning())
            m_CurrentState->OnUpdate();
    }

private:
    StateID m_CurrentStateID = State::Invalid_State;
    State* m_CurrentState = nullptr;
    std::map<StateID, std::unique_ptr<State>> m_States;
    std::vector<std::unique_ptr<State>> m_removed; // one of them may be at work
};

template <class Transition, class StateID>
void FSMState<Transition, StateID>::AddTransition(Transition key, StateID id)
{
    if (key == Invalid_Transition)
        CDebug::LogError("[FSMState] : Invalid_Transition");
    else if (id == Invalid_State)
        CDebug::LogError("[FSMState] : Invalid_State");
    else if (!m_Transitions.emplace(key, id).second)
        CDebug::LogError("[FSMState] : Transition {0} already exist", NameOf(key));
}

template <class Transition, class StateID>
void FSMState<Transition, StateID>::RemoveTransition(Transition key)
{
    if (key == Invalid_Transition)
        CDebug::LogError("[FSMState] : Invalid_Transition");
    else if (m_Transitions.erase(key) == 0)
        CDebug::LogError("FSMState ERROR: Transition {0} passed to {1}  was not on the state's transition list",
                         NameOf(key), NameOf(ID()));
}

template <class Transition_, class StateID>
void FSMSystem<Transition_, StateID>::AddState(std::unique_ptr<State> state)
{
    if (!state) {
        CDebug::LogError("[FSMSystem] : Add state is null");
        return;
    }
    const StateID id = state->ID();
    if (m_States.contains(id)) {
        CDebug::LogError("[FSMSystem] : State {0} already exist", NameOf(id));
        return;
    }
    state->Initialization(this);
    if (m_States.empty()) {
        m_CurrentState = state.get();
        m_CurrentStateID = id;
    }
    m_States.emplace(id, std::move(state));
}

template <class Transition_, class StateID>
void FSMSystem<Transition_, StateID>::RemoveState(StateID id)
{
    const auto found = m_States.find(id);
    if (found == m_States.end()) {
        CDebug::LogError("[FSMSystem] : Trying to remove the [state : {0}] of non existence", NameOf(id));
        return;
    }
    m_removed.push_back(std::move(found->second));
    m_States.erase(found);
}

template <class Transition_, class StateID>
void FSMSystem<Transition_, StateID>::Transition(Transition_ key)
{
    if (key == State::Invalid_Transition) {
        CDebug::LogError("[FSMSystem] : Invalid_Transition");
        return;
    }
    StateID target = State::Invalid_State;
    if (m_CurrentState && m_CurrentState->CanTransition(key))
        target = m_CurrentState->GetStateToTheTransition(key);
    if (m_CurrentState && target == m_CurrentState->ID()) {
        m_CurrentState->Refresh();
        return;
    }
    const auto found = m_States.find(target);
    if (target == State::Invalid_State || found == m_States.end()) {
        // A machine of one state has nowhere to go, which is no fault.
        if (target != State::Invalid_State || m_States.size() > 1)
            CDebug::LogError("Impossible conversion Transition:  {0}    {1} ",
                             m_CurrentState ? NameOf(m_CurrentStateID) : "none", NameOf(key));
        return;
    }
    const StateID lastID = std::exchange(m_CurrentStateID, target);
    if (m_CurrentState)
        m_CurrentState->Exit();
    m_CurrentState = found->second.get();
    m_CurrentState->Enter(lastID);
}

} // namespace Veltor3DFramework

class FSMSystem;

class FSMState : public Node {
public:
    FSMSystem* fsm = nullptr;
    virtual void OnEnter() {}
    virtual void OnLeave() {}
    void SetCurrent();
};

// Owns its states, which are no children of its own: only the current one has frames.
class FSMSystem : public Node {
public:
    FSMState* currentState() const { return m_current; }
    FSMState* lastState() const { return m_last; }
    template <std::derived_from<FSMState> T>
    T* AddState()
    {
        const NodeRef<T> state = Make<T>();
        state->fsm = this;
        m_states.push_back(state);
        return state.Get();
    }
    void SetCurrentState(FSMState* state);

    void Update() override;
    void FixUpdate() override;
    void LateUpdate() override;
    void OnGUI() override;
    void OnMessage(std::string_view message) override;
    void OnApplicationFocus(bool focus) override;
    void OnApplicationPause(bool pause) override;
    void OnApplicationQuit() override;
    void OnDestroy() override;

private:
    std::vector<NodeRef<FSMState>> m_states;
    FSMState* m_current = nullptr;
    FSMState* m_last = nullptr;
};
