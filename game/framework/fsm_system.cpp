#include "game/framework/fsm_system.h"

void FSMState::SetCurrent()
{
    fsm->SetCurrentState(this);
}

void FSMSystem::SetCurrentState(FSMState* state)
{
    if (state == m_current)
        return;
    if (m_current)
        m_current->OnLeave();
    m_last = m_current;
    m_current = state;
    if (state)
        state->OnEnter();
}

void FSMSystem::Update()
{
    Node::Update();
    if (m_current)
        m_current->Update();
}

void FSMSystem::FixUpdate()
{
    Node::FixUpdate();
    if (m_current)
        m_current->FixUpdate();
}

void FSMSystem::LateUpdate()
{
    Node::LateUpdate();
    if (m_current)
        m_current->LateUpdate();
}

void FSMSystem::OnGUI()
{
    Node::OnGUI();
    if (m_current)
        m_current->OnGUI();
}

void FSMSystem::OnMessage(std::string_view message)
{
    Node::OnMessage(message);
    if (m_current)
        m_current->OnMessage(message);
}

void FSMSystem::OnApplicationFocus(bool focus)
{
    Node::OnApplicationFocus(focus);
    if (m_current)
        m_current->OnApplicationFocus(focus);
}

void FSMSystem::OnApplicationPause(bool pause)
{
    Node::OnApplicationPause(pause);
    if (m_current)
        m_current->OnApplicationPause(pause);
}

void FSMSystem::OnApplicationQuit()
{
    Node::OnApplicationQuit();
    if (m_current)
        m_current->OnApplicationQuit();
}

void FSMSystem::OnDestroy()
{
    Node::OnDestroy();
    for (size_t i = 0; i < m_states.size(); ++i)
        m_states[i]->Destroy(true);
}
