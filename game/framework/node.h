// The update tree: the game client is its root, roles, effects and scene objects hang below it.
//
// Nodes are counted: a parent's list holds one reference, whoever made the node may hold others. Destroy() is the
// logical end, the memory goes with the last reference. Make nodes with Node::Make<T>() or AddChildNode<T>(), so that
// OnEnable reaches the finished object. Anyone may add, remove and destroy nodes in the middle of a walk. Main thread
// only.
#pragma once

#include "game/framework/event_mgr.h"

#include "engine/core/object.h"

#include <fmt/format.h>

#include <concepts>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class Node;

template <class T>
class NodeRef {
public:
    NodeRef() = default;
    NodeRef(std::nullptr_t) {}
    NodeRef(T* node) : m_node(node) { Retain(); }
    NodeRef(const NodeRef& other) : m_node(other.m_node) { Retain(); }
    NodeRef(NodeRef&& other) noexcept : m_node(std::exchange(other.m_node, nullptr)) {}
    template <std::derived_from<T> U>
    NodeRef(const NodeRef<U>& other) : NodeRef(other.Get())
    {
    }
    NodeRef& operator=(NodeRef other) noexcept
    {
        std::swap(m_node, other.m_node);
        return *this;
    }
    ~NodeRef()
    {
        if (m_node)
            m_node->ReleaseReference();
    }

    T* Get() const { return m_node; }
    T* operator->() const { return m_node; }
    T& operator*() const { return *m_node; }
    explicit operator bool() const { return m_node; }
    friend bool operator==(const NodeRef& a, const NodeRef& b) { return a.m_node == b.m_node; }
    friend bool operator==(const NodeRef& a, const T* b) { return a.m_node == b; }

private:
    void Retain()
    {
        if (m_node)
            m_node->AddReference();
    }
    T* m_node = nullptr;
};

class Node : public EventMgr<int>, public engine::Object {
public:
    enum Stage : uint8_t { NotStarted, Running, Ended, Destroyed };

    Node() = default;
    ~Node() override;

    template <std::derived_from<Node> T, class... Args>
    static NodeRef<T> Make(Args&&... args)
    {
        NodeRef<T> node(new T(std::forward<Args>(args)...));
        node->OnEnable();
        return node;
    }

    bool isNotStarted() const { return m_Stage == NotStarted; }
    bool isRunning() const { return m_Stage == Running; }
    bool isEnded() const { return m_Stage == Ended; }
    bool isDestroyed() const { return m_Stage == Destroyed; }

    // Its own switch. Hooks run only when everything above is on.
    bool enabled() const { return m_Enabled; }
    void SetEnabled(bool on);
    bool enabledInHierarchy() const;

    // None once the parent's memory is gone. Setting it doesn't touch any list.
    Node* parentNode() const { return m_parent.Get(); }

    // Called by the parent's walk or, for a root, by its owner. Who overrides one calls the base too: it walks the
    // children and keeps the stage.
    virtual void Start();
    virtual void Update()
    {
        if (m_Stage == NotStarted)
            Start();
        if (!m_children.empty())
            UpdateChildren();
    }
    virtual void FixUpdate();
    virtual void LateUpdate();
    virtual void OnGUI();
    virtual void OnDrawCallUpdated();
    virtual void OnMessage(std::string_view message);
    virtual void OnApplicationFocus(bool focus);
    virtual void OnApplicationPause(bool pause);
    virtual void OnApplicationQuit();

    bool OnEventImpl(const int& eventID, const IArg& arg) override;

    virtual void OnEnable() {}
    virtual void OnDisable() {}
    virtual void OnRestart();
    virtual void OnEnd();
    virtual void OnDestroy();

    void Restart();
    void End();
    void Destroy(bool removeFromParent = true);

    // A node isn't taken out of its former parent's list.
    void AddChildNode(Node* node);
    template <std::derived_from<Node> T>
    T* AddChildNode()
    {
        const NodeRef<T> node = Make<T>();
        AddChildNode(node.Get());
        return node.Get();
    }
    bool RemoveChildNode(Node* node);
    void RemoveChildNodeAt(int index);
    int childNodeCount() const { return int(m_children.size()); }
    Node* GetChildNodeAt(int index) const;
    template <class T>
    T* GetChildNode() const
    {
        for (const NodeRef<Node>& child : m_children)
            if (T* found = dynamic_cast<T*>(child.Get()))
                return found;
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetChildNodes() const
    {
        std::vector<T*> found;
        for (const NodeRef<Node>& child : m_children)
            if (T* one = dynamic_cast<T*>(child.Get()))
                found.push_back(one);
        return found;
    }

    // To the engine's log as "[class]text".
    void Log(std::string_view message) const;
    void LogWaring(std::string_view message) const;
    void LogError(std::string_view message) const;
    void Assert(bool condition, std::string_view message) const
    {
        if (!condition)
            LogError(message);
    }
    template <class First, class... Rest>
    void Log(fmt::format_string<First, Rest...> format, First&& first, Rest&&... rest) const
    {
        Log(std::string_view(fmt::format(format, std::forward<First>(first), std::forward<Rest>(rest)...)));
    }
    template <class First, class... Rest>
    void LogWaring(fmt::format_string<First, Rest...> format, First&& first, Rest&&... rest) const
    {
        LogWaring(std::string_view(fmt::format(format, std::forward<First>(first), std::forward<Rest>(rest)...)));
    }
    template <class First, class... Rest>
    void LogError(fmt::format_string<First, Rest...> format, First&& first, Rest&&... rest) const
    {
        LogError(std::string_view(fmt::format(format, std::forward<First>(first), std::forward<Rest>(rest)...)));
    }

protected:
    Stage m_Stage = NotStarted;
    bool m_Enabled = true;

private:
    template <class T>
    friend class NodeRef;
    void AddReference() { ++m_references; }
    void ReleaseReference()
    {
        if (--m_references == 0)
            delete this;
    }
    void UpdateChildren();
    template <class Test, class Visit>
    void Walk(Test&& test, Visit&& visit);
    template <class Visit>
    void WalkRunning(Visit&& visit);
    static void KeepDuringWalk(NodeRef<Node> removed);

    uint32_t m_references = 0;
    std::vector<NodeRef<Node>> m_children;
    engine::Ref<Node> m_parent;
};

// A node of which there is one. Destroyed, the next use makes another.
template <class T>
class SingletonNode : public Node {
public:
    static T& Instance()
    {
        if (!s_instance)
            s_instance = Node::Make<T>();
        return *s_instance;
    }
    static bool HasInstance() { return bool(s_instance); }
    void OnDestroy() override
    {
        const NodeRef<T> last = std::move(s_instance); // lives until this call is over
        s_instance = nullptr;
        Node::OnDestroy();
    }

private:
    static inline NodeRef<T> s_instance;
};
