#include "game/framework/global_fsm.h"

#include "engine/core/log.h"

#include <gtest/gtest.h>

namespace {

using Words = std::vector<std::string>;

class Step : public GlobalState {
public:
    Step(GlobalAction id, std::vector<GameState> keys, Words& told) : m_id(id), m_keys(std::move(keys)), m_told(told) {}
    GlobalAction ID() const override { return m_id; }
    void OnInitialization() override
    {
        for (const GameState key : m_keys)
            AddTransition(key, ActionOf(key));
    }
    void OnEnter(GlobalAction last) override { m_told.push_back("enter " + NameOf(m_id) + " from " + NameOf(last)); }
    void OnExit() override { m_told.push_back("exit " + NameOf(m_id)); }
    void OnUpdate() override { m_told.push_back("update " + NameOf(m_id)); }
    void Refresh() override { m_told.push_back("refresh " + NameOf(m_id)); }

private:
    GlobalAction m_id;
    std::vector<GameState> m_keys;
    Words& m_told;
};

} // namespace

TEST(FSMSystem, MovesAlongTheTablesOfItsStates)
{
    Words told;
    int errors = 0;
    const auto subscription =
        engine::Log::Subscribe([&](const engine::LogLine& line) { errors += line.level == engine::LogLevel::Error; });
    GlobalFSM fsm;
    fsm.AddState(std::make_unique<Step>(
        GlobalAction::LoadConfig, std::vector{GameState::SelectServer, GameState::LoadConfig, GameState::ExitClient},
        told));
    fsm.Update();
    fsm.Transition(GameState::InGame);
    EXPECT_EQ(errors, 0); // alone it has nowhere to go
    EXPECT_TRUE(told.empty());
    fsm.AddState(std::make_unique<Step>(GlobalAction::SelectServer, std::vector{GameState::LoadConfig}, told));
    fsm.AddState(std::make_unique<Step>(GlobalAction::SelectServer, std::vector{GameState::InGame}, told));
    EXPECT_EQ(errors, 1);
    fsm.CurrentState()->Enter(GlobalAction::LoadConfig);

    struct Case {
        GameState key;
        Words expected;
        GlobalAction now;
        int errors;
    };
    const Case cases[] = {
        {GameState::None, {}, GlobalAction::LoadConfig, 1},
        {GameState::InGame, {}, GlobalAction::LoadConfig, 1},     // not in its table
        {GameState::ExitClient, {}, GlobalAction::LoadConfig, 1}, // leads to a state that isn't there
        {GameState::LoadConfig, {"refresh LoadConfig"}, GlobalAction::LoadConfig, 0},
        {GameState::SelectServer,
         {"exit LoadConfig", "enter SelectServer from LoadConfig"},
         GlobalAction::SelectServer,
         0},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(NameOf(one.key));
        told.clear();
        errors = 0;
        fsm.Transition(one.key);
        EXPECT_EQ(told, one.expected);
        EXPECT_EQ(fsm.CurrentStateID(), one.now);
        EXPECT_EQ(fsm.CurrentState()->ID(), one.now);
        EXPECT_EQ(errors, one.errors);
    }
}

TEST(FSMSystem, NodeStatesSwitchDirectly)
{
    struct Mood : FSMState {
        int entered = 0, left = 0;
        void OnEnter() override { ++entered; }
        void OnLeave() override { ++left; }
    };
    const NodeRef<FSMSystem> fsm = Node::Make<FSMSystem>();
    Mood* idle = fsm->AddState<Mood>();
    const NodeRef<Mood> dead = fsm->AddState<Mood>();
    idle->SetCurrent();
    idle->SetCurrent();
    fsm->Update();
    EXPECT_TRUE(idle->isRunning());
    dead->SetCurrent();
    EXPECT_EQ(idle->entered, 1);
    EXPECT_EQ(idle->left, 1);
    EXPECT_EQ(dead->entered, 1);
    EXPECT_EQ(fsm->lastState(), idle);
    fsm->Destroy();
    EXPECT_TRUE(dead->isDestroyed());
}
