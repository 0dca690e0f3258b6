/*
 * Passes calls down the tree and keeps it usable while handlers change it. Per-frame and
 * application calls go through Walk, which picks children by switch and stage, visits them and
 * logs what they throw. `s_walks` counts the walks in progress in all trees; while it isn't 0,
 * removed children are parked in `s_removed`, so a node can be taken out during its own call.
 * Restart, End and Destroy reach the children before the node itself.
 */
#include "game/framework/node.h"

#include "common/type_name.h"
#include "engine/core/log.h"

#include <algorithm>

namespace {

std::string ClassName(const Node& node)
{
    return common::TypeName(typeid(node));
}

int s_walks = 0;
std::vector<NodeRef<Node>> s_removed;

struct Walking {
    Walking() { ++s_walks; }
    ~Walking()
    {
        // The count is already 0 here, so a node removed by these ends is let go at once unless a
        // new walk is running.
        if (--s_walks == 0 && !s_removed.empty())
            const std::vector<NodeRef<Node>> removed = std::move(s_removed); // their ends may remove others
    }
};

} // namespace

Node::~Node() = default;

// What is removed during a walk lasts until the outermost one is over: it may be in the middle of its call.
void Node::KeepDuringWalk(NodeRef<Node> removed)
{
    if (s_walks > 0)
        s_removed.push_back(std::move(removed));
}

// By place, reading the count again each time: a child added meanwhile has its turn too, one that moves into a place
// already passed waits for the next walk.
template <class Test, class Visit>
void Node::Walk(Test&& test, Visit&& visit)
{
    const Walking walking;
    for (size_t i = 0; i < m_children.size(); ++i) {
        // With A, B, C, when A removes itself at place 0, B moves there and place 1 is C: B is
        // left out this time.
        Node* const child = m_children[i].Get();
        if (!test(*child))
            continue;
        try {
            visit(*child);
        } catch (const std::exception& error) {
            child->LogError(error.what());
        }
    }
}

template <class Visit>
void Node::WalkRunning(Visit&& visit)
{
    Walk([](const Node& child) { return child.m_Enabled & (child.m_Stage == Running); }, visit);
}

bool Node::OnEventImpl(const int& eventID, const IArg& arg)
{
    const NodeRef<Node> self(this); // a handler may destroy it
    return EventMgr::OnEventImpl(eventID, arg);
}

void Node::Start()
{
    m_Stage = Running;
}

void Node::UpdateChildren()
{
    // Includes NotStarted, since a child's first Update is what starts it. `<=` relies on the
    // order of Stage: Ended and Destroyed lie above Running.
    Walk([](const Node& child) { return child.m_Enabled & (child.m_Stage <= Running); },
         [](Node& child) { child.Update(); });
}

void Node::FixUpdate()
{
    WalkRunning([](Node& child) { child.FixUpdate(); });
}

void Node::LateUpdate()
{
    WalkRunning([](Node& child) { child.LateUpdate(); });
}

void Node::OnGUI()
{
    WalkRunning([](Node& child) { child.OnGUI(); });
}

void Node::OnDrawCallUpdated()
{
    Walk([](const Node&) { return true; }, [](Node& child) { child.OnDrawCallUpdated(); });
}

void Node::OnMessage(std::string_view message)
{
    WalkRunning([message](Node& child) { child.OnMessage(message); });
}

void Node::OnApplicationFocus(bool focus)
{
    WalkRunning([focus](Node& child) { child.OnApplicationFocus(focus); });
}

void Node::OnApplicationPause(bool pause)
{
    WalkRunning([pause](Node& child) { child.OnApplicationPause(pause); });
}

void Node::OnApplicationQuit()
{
    WalkRunning([](Node& child) { child.OnApplicationQuit(); });
}

bool Node::enabledInHierarchy() const
{
    for (const Node* node = this; node; node = node->parentNode())
        if (!node->m_Enabled)
            return false;
    return true;
}

void Node::SetEnabled(bool on)
{
    if (on == m_Enabled)
        return;
    m_Enabled = on;
    // Under a node that is off only the switch changes; no hook runs.
    if (const Node* parent = parentNode(); parent && !parent->enabledInHierarchy())
        return;
    // Grandchildren aren't told.
    const NodeRef<Node> self(this);
    // Calls the children's hooks directly, so their own switches stay as they are; those switched
    // off are passed over.
    WalkRunning([on](Node& child) { on ? child.OnEnable() : child.OnDisable(); });
    on ? OnEnable() : OnDisable();
}

void Node::OnRestart()
{
    m_Stage = NotStarted;
}

void Node::OnEnd()
{
    m_Stage = Ended;
}

void Node::OnDestroy()
{
    if (m_Stage != Ended)
        OnEnd();
    if (m_Enabled) {
        m_Enabled = false;
        OnDisable();
    }
    m_Stage = Destroyed;
    // May give up the parent's reference; ClearEvents still needs the node, so the caller has to
    // hold one, as Destroy does.
    if (Node* parent = parentNode())
        parent->RemoveChildNode(this);
    ClearEvents();
}

void Node::Restart()
{
    const NodeRef<Node> self(this);
    Walk([](const Node&) { return true; }, [](Node& child) { child.Restart(); });
    if (m_Stage == Ended || m_Stage == Destroyed)
        OnRestart();
}

void Node::End()
{
    const NodeRef<Node> self(this);
    Walk([](const Node&) { return true; }, [](Node& child) { child.End(); });
    // A node that never started stays NotStarted and gets no OnEnd.
    if (m_Stage == Running)
        OnEnd();
}

void Node::Destroy(bool removeFromParent)
{
    const NodeRef<Node> self(this);
    const std::vector<NodeRef<Node>> children = m_children; // the list shrinks meanwhile
    for (const NodeRef<Node>& child : children)
        child->Destroy(false);
    // A second call still destroys children added since, but doesn't repeat the node's own hooks.
    if (m_Stage == Destroyed)
        return;
    // Detached first, the node finds no parent in its hooks. With false it still sees the parent
    // there, and OnDestroy takes it off the list.
    if (Node* parent = parentNode(); parent && removeFromParent) {
        parent->RemoveChildNode(this);
        m_parent = nullptr;
    }
    OnDestroy();
}

void Node::AddChildNode(Node* node)
{
    // `node` must not be null. Adding it twice gives two entries, and it is walked twice.
    node->m_parent = this;
    m_children.emplace_back(node);
}

bool Node::RemoveChildNode(Node* node)
{
    const auto found = std::find(m_children.begin(), m_children.end(), node);
    if (found == m_children.end())
        return false;
    // Moved out before the erase, so that a last reference isn't dropped while the list is being
    // changed.
    NodeRef<Node> removed = std::move(*found);
    m_children.erase(found);
    KeepDuringWalk(std::move(removed));
    return true;
}

void Node::RemoveChildNodeAt(int index)
{
    if (index < 0 || index >= childNodeCount())
        return;
    NodeRef<Node> removed = std::move(m_children[size_t(index)]);
    m_children.erase(m_children.begin() + index);
    KeepDuringWalk(std::move(removed));
}

Node* Node::GetChildNodeAt(int index) const
{
    return index >= 0 && index < childNodeCount() ? m_children[size_t(index)].Get() : nullptr;
}

void Node::Log(std::string_view message) const
{
    engine::LogInfo("[{}]{}", ClassName(*this), message);
}

void Node::LogWaring(std::string_view message) const
{
    engine::LogWarning("[{}]{}", ClassName(*this), message);
}

void Node::LogError(std::string_view message) const
{
    engine::LogError("[{}]{}", ClassName(*this), message);
}
