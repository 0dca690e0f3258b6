// Movements of an object of the scene, one after the other. They are nodes: whoever has one as a child updates it, and
// it leaves when it has ended.
//
//     auto jump = Node::Make<ObjSequence>(Node::Make<ObjMoveBy>(card, 0.15f, up), Node::Make<ObjMoveBy>(card, 0.1f,
//     down)); item->AddChildNode(jump.Get());
#pragma once

#include "game/framework/clock.h"

#include "engine/core/game_object.h"

#include <vector>

class ObjAction : public Node {
public:
    void OnEnd() override;
};

// By a distance from where it is, in its parent's space.
class ObjMoveBy : public ObjAction {
public:
    ObjMoveBy(engine::GameObject* object, float seconds, const glm::vec3& distance);
    void Update() override;

private:
    engine::Ref<engine::GameObject> m_Obj;
    float m_Duration;
    glm::vec3 m_Distance;
    NodeRef<Clock> m_Clock;
};

// So many times; 0 is for ever.
class ObjRepeat : public ObjAction {
public:
    ObjRepeat(NodeRef<ObjAction> action, int count) : m_Action(std::move(action)), m_Count(count) {}
    void Start() override;
    void Update() override;

private:
    NodeRef<ObjAction> m_Action;
    int m_Count;
};

class ObjSequence : public ObjAction {
public:
    explicit ObjSequence(std::vector<NodeRef<ObjAction>> actions) : m_Actions(std::move(actions)) {}
    ObjSequence(NodeRef<ObjAction> first, NodeRef<ObjAction> second) : m_Actions{std::move(first), std::move(second)} {}
    void Start() override;
    void Update() override;
    void OnRestart() override;

private:
    std::vector<NodeRef<ObjAction>> m_Actions;
    size_t m_Current = 0;
};
