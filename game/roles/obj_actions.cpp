#include "game/roles/obj_actions.h"

#include <algorithm>

void ObjAction::OnEnd()
{
    Node::OnEnd();
    if (parentNode())
        Destroy();
}

// ---- ObjMoveBy

ObjMoveBy::ObjMoveBy(engine::GameObject* object, float seconds, const glm::vec3& distance)
    : m_Obj(object), m_Duration(seconds), m_Distance(distance), m_Clock(Node::Make<Clock>())
{
    AddChildNode(m_Clock.Get());
}

void ObjMoveBy::Update()
{
    const NodeRef<Node> self(this); // its end may be its last reference
    Node::Update();
    if (!m_Obj)
        return End();
    const auto partAt = [this](double time) { return m_Duration > 0 ? std::min(float(time) / m_Duration, 1.f) : 1.f; };
    const float before = m_Duration > 0 ? partAt(m_Clock->lastTime) : 0, now = partAt(m_Clock->currentTime);
    m_Obj->Place().SetPosition(m_Obj->Place().Position() + m_Distance * (now - before));
    if (now >= 1)
        End();
}

// ---- ObjRepeat

void ObjRepeat::Start()
{
    Node::Start();
    if (!m_Action)
        End();
}

void ObjRepeat::Update()
{
    const NodeRef<Node> self(this);
    Node::Update();
    if (!isRunning())
        return;
    m_Action->Update();
    if (!m_Action->isEnded())
        return;
    if (m_Count > 0 && --m_Count == 0)
        End();
    else
        m_Action->Restart();
}

// ---- ObjSequence

void ObjSequence::Start()
{
    Node::Start();
    if (m_Actions.empty())
        End();
}

void ObjSequence::Update()
{
    const NodeRef<Node> self(this);
    Node::Update();
    if (!isRunning())
        return;
    m_Actions[m_Current]->Update();
    if (m_Actions[m_Current]->isEnded() && ++m_Current == m_Actions.size())
        End();
}

void ObjSequence::OnRestart()
{
    Node::OnRestart();
    m_Current = 0;
    for (const NodeRef<ObjAction>& action : m_Actions)
        action->Restart();
}
