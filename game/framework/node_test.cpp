#include "game/framework/go_node.h"
#include "game/framework/node.h"

#include "engine/core/world.h"

#include <gtest/gtest.h>

namespace {

using Words = std::vector<std::string>;
Words s_told;

class Actor : public Node {
public:
    std::string name;
    std::function<void(Actor&)> act;

    void Start() override
    {
        Node::Start();
        s_told.push_back("start " + name);
    }
    void Update() override
    {
        Node::Update();
        s_told.push_back(name);
        if (act)
            act(*this);
    }
    void OnEnable() override { s_told.push_back("on " + name); }
    void OnDisable() override { s_told.push_back("off " + name); }
};

Actor* Add(Node& parent, const char* name)
{
    Actor* actor = parent.AddChildNode<Actor>();
    actor->name = name;
    return actor;
}

class NodeTest : public testing::Test {
protected:
    void SetUp() override
    {
        root->Update();
        a = Add(*root, "a");
        b = Add(*root, "b");
        c = Add(*root, "c");
        root->Update();
        s_told.clear();
    }
    NodeRef<Node> root = Node::Make<Node>();
    Actor* a = nullptr;
    Actor* b = nullptr;
    Actor* c = nullptr;
};

} // namespace

TEST_F(NodeTest, AnyoneMayChangeTheTreeWhileItIsWalked)
{
    struct Case {
        const char* name;
        std::function<void()> act; // done by b
        Words walk;
        Words next;
    };
    const Case cases[] = {
        {"it goes itself", [&] { b->Destroy(); }, {"a", "b", "off b"}, {"a", "c"}},
        {"it removes an earlier one", [&] { a->Destroy(); }, {"a", "b", "off a"}, {"b", "c"}},
        {"it removes a later one", [&] { c->Destroy(); }, {"a", "b", "off c"}, {"a", "b"}},
        {"it destroys its parent", [&] { root->Destroy(); }, {"a", "b", "off a", "off b", "off c"}, {}},
        {"it adds one", [&] { Add(*root, "d"); }, {"a", "b", "on ", "c", "start d", "d"}, {"a", "b", "c", "d"}},
        {"it fails", [] { throw std::runtime_error("no legs"); }, {"a", "b", "c"}, {"a", "b", "c"}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        root = Node::Make<Node>();
        SetUp();
        bool acted = false;
        b->act = [&](Actor&) {
            if (!std::exchange(acted, true))
                one.act();
        };
        root->Update();
        EXPECT_EQ(s_told, one.walk);
        s_told.clear();
        root->Update();
        EXPECT_EQ(s_told, one.next);
    }
}

TEST_F(NodeTest, OnlyEnabledNodesLive)
{
    b->SetEnabled(false);
    Add(*b, "child of b");
    root->Update();
    EXPECT_EQ(s_told, (Words{"off b", "on ", "a", "c"}));
    s_told.clear();
    root->SetEnabled(false);
    b->SetEnabled(true); // under one that is off: no hook
    EXPECT_EQ(s_told, (Words{"off a", "off c"}));
    EXPECT_FALSE(b->enabledInHierarchy());
    s_told.clear();
    root->SetEnabled(true);
    EXPECT_EQ(s_told, (Words{"on a", "on b", "on c"}));
}

TEST_F(NodeTest, EndAndRestartGoThroughTheTree)
{
    Actor* unborn = Add(*root, "d");
    root->End();
    EXPECT_TRUE(a->isEnded());
    EXPECT_TRUE(unborn->isNotStarted());
    root->Restart();
    EXPECT_TRUE(a->isNotStarted());
    s_told.clear();
    root->Update();
    EXPECT_EQ(s_told, (Words{"start a", "a", "start b", "b", "start c", "c", "start d", "d"}));
}

TEST_F(NodeTest, ADestroyedNodeLastsAsLongAsSomeoneHoldsIt)
{
    const NodeRef<Actor> held = a;
    const engine::Ref<Actor> weak = b;
    a->AddEvent(1, [](const IArg&) { return true; });
    EXPECT_TRUE(a->OnEvent(1, 5));
    root->Destroy(true);
    EXPECT_EQ(root->childNodeCount(), 0);
    EXPECT_TRUE(held->isDestroyed());
    EXPECT_FALSE(held->enabled());
    EXPECT_FALSE(held->HasEvent(1));
    EXPECT_FALSE(weak); // nobody held it
    EXPECT_EQ(held->parentNode(), root.Get());
    root = nullptr;
    EXPECT_EQ(held->parentNode(), nullptr);
}

TEST(EventMgr, CallsHandlersByPriorityAndReplacesEqualOnes)
{
    EventMgr<int> events;
    Words told;
    const auto handler = [&](const char* name, bool answer) {
        return EventMgr<int>::EventFunc([&told, name, answer](const IArg& arg) {
            told.push_back(name + std::to_string(arg.Get<int>(0)));
            return answer;
        });
    };
    EXPECT_FALSE(events.OnEvent(7, 1));
    const auto late = handler("late", false);
    events.AddEvent(7, late, "", 5);
    events.AddEvent(7, handler("early", true), "first", 1);
    events.AddEvent(7, handler("middle", false), "", 3);
    EXPECT_TRUE(events.OnEvent(7, 2));
    EXPECT_EQ(told, (Words{"early2", "middle2", "late2"}));

    told.clear();
    events.AddEvent(7, late, "", 0);
    events.AddEvent(7, handler("other", false), "first", 9);
    events.AddLuaEvent(7, "OnSeven");
    EXPECT_FALSE(events.OnEvent(7, 3));
    EXPECT_EQ(told, (Words{"late3", "middle3", "other3"}));
    EXPECT_EQ(events.GetLuaEvent(7), "OnSeven");
    EXPECT_TRUE(events.RemoveEventByTag(7, "first"));
    EXPECT_FALSE(events.RemoveEventByTag(7, "first"));
    EXPECT_TRUE(events.RemoveEvent(7));
    EXPECT_FALSE(events.HasEvent(7));
}

TEST(GONode, AnswersNeutralValuesWithoutAnObject)
{
    const NodeRef<GONode> node = Node::Make<GONode>();
    node->SetPosition(1, 2, 3);
    node->SetActive(true);
    EXPECT_EQ(node->name(), "");
    EXPECT_FALSE(node->active());
    EXPECT_EQ(node->Position(), glm::vec3(0));
    EXPECT_EQ(node->GetScale(), glm::vec3(1));
    EXPECT_EQ(node->forward(), glm::vec3(0, 0, 1));
}

TEST(GONode, PlacesAndOwnsItsObject)
{
    engine::GameObject* parent = engine::GameObject::Create("parent");
    parent->Place().SetPosition({10, 0, 0});
    const NodeRef<GONode> node = Node::Make<GONode>();
    node->CreateObj("one", parent);
    const engine::Ref<engine::GameObject> first = node->go();
    node->CreateObj("two", parent);
    engine::World::The().Frame();
    EXPECT_FALSE(first);

    node->SetPosition(1, 2, 5);
    node->SetPosition(3, 7);
    node->SetHigh(9);
    EXPECT_EQ(node->LocalPosition(), glm::vec3(3, 9, 7));
    EXPECT_EQ(node->Position(), glm::vec3(13, 9, 7));
    node->LookAt(node->GetPosition());
    EXPECT_EQ(node->GetRotation(), glm::quat(1, 0, 0, 0));
    node->LookAt({4, 9, 7});
    EXPECT_NEAR(glm::distance(node->forward(), glm::vec3(1, 0, 0)), 0, 1e-5);
    engine::GameObject* child = engine::GameObject::Create("hand", node->go());
    node->SetLayer(8);
    EXPECT_EQ(child->layer, 8);
    EXPECT_EQ(node->FindChildByName("HAND", false), child);

    node->SetParentGO(nullptr);
    EXPECT_EQ(node->LocalPosition(), glm::vec3(3, 9, 7));
    const engine::Ref<engine::GameObject> last = node->go();
    node->Destroy();
    engine::World::The().Frame();
    EXPECT_FALSE(last);
    engine::World::End();
}

TEST(Node, OneThatDestroysItselfOutsideAWalkFinishesItsCall)
{
    struct Suicidal : Node {
        void OnRestart() override { Destroy(); }
        void OnEnd() override
        {
            Node::OnEnd();
            Destroy();
        }
    };
    const NodeRef<Node> root = Node::Make<Node>();
    const auto add = [&] {
        Suicidal* node = root->AddChildNode<Suicidal>();
        node->Update();
        return node;
    };
    Node* told = add();
    told->AddEvent(1, Node::EventFunc([=](const IArg&) { return told->Destroy(), true; }));
    EXPECT_TRUE(told->OnEvent(1, 0));
    Node* ended = add();
    ended->End();
    EXPECT_EQ(root->childNodeCount(), 0);
}
