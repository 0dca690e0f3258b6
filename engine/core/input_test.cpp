#include "engine/core/input.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

class InputTest : public testing::Test {
protected:
    ~InputTest() override { Input::Reset(); }
};

TEST_F(InputTest, APressAndReleaseThatArriveTogetherAreSeenOneAfterTheOther)
{
    Input::Press(3, {10, 20});
    Input::Move(3, {15, 20});
    Input::Release(3, {15, 20});
    const TouchPhase phases[] = {TouchPhase::Began, TouchPhase::Moved, TouchPhase::Ended};
    for (const TouchPhase phase : phases) {
        Input::BeginFrame();
        ASSERT_EQ(Input::Touches().size(), 1u);
        EXPECT_EQ(Input::Touches()[0].phase, phase);
    }
    Input::BeginFrame();
    EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(InputTest, FingersKeepApart)
{
    Input::Press(0, {1, 1});
    Input::Press(1, {9, 9});
    Input::BeginFrame();
    Input::Move(1, {12, 9});
    Input::BeginFrame();
    ASSERT_EQ(Input::Touches().size(), 2u);
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Stationary);
    EXPECT_EQ(Input::Touches()[1].movement, glm::vec2(3, 0));
}

TEST_F(InputTest, ThePointerIsTheTouchThatBeganLast)
{
    const auto pointer = [] {
        Input::BeginFrame();
        return Input::PointerPosition().x;
    };
    Input::Move(0, {5, 0});
    EXPECT_EQ(pointer(), 5) << "a mouse";
    EXPECT_TRUE(Input::IsHovering());
    Input::Press(0, {1, 0});
    EXPECT_EQ(pointer(), 1);
    Input::Press(1, {9, 0});
    EXPECT_EQ(pointer(), 9);
    Input::Move(0, {2, 0});
    EXPECT_EQ(pointer(), 9);
    Input::Release(1, {8, 0});
    EXPECT_EQ(pointer(), 8) << "it ends there";
    EXPECT_EQ(pointer(), 2);
    Input::Release(0, {2, 0});
    EXPECT_EQ(pointer(), 2);
    EXPECT_EQ(pointer(), 2);
    EXPECT_FALSE(Input::IsHovering()) << "no finger is left";
}

TEST_F(InputTest, TwoFingersThatMoveFasterThanTheFramesAreSeenWhereTheyAre)
{
    Input::Press(0, {0, 0});
    Input::Press(1, {0, 0});
    Input::BeginFrame();
    for (int i = 1; i <= 10; ++i)
        for (const int finger : {0, 1})
            Input::Move(finger, {i, finger});
    Input::BeginFrame();
    for (const Touch& touch : Input::Touches())
        EXPECT_EQ(touch.position, glm::vec2(10, touch.finger));
    EXPECT_TRUE(Input::IsDrained());
}

TEST_F(InputTest, KeysAreHeldUntilTheyGoUp)
{
    Input::Send({KeyEvent::Down, Key::F1});
    Input::Send({KeyEvent::Down, Key::F1}); // repeated by the keyboard
    Input::BeginFrame();
    EXPECT_TRUE(Input::IsKeyPressed(Key::F1));
    Input::BeginFrame();
    EXPECT_TRUE(Input::IsKeyHeld(Key::F1));
    EXPECT_FALSE(Input::IsKeyPressed(Key::F1));
    Input::Send({KeyEvent::Up, Key::F1});
    Input::BeginFrame();
    EXPECT_TRUE(Input::IsKeyReleased(Key::F1));
    EXPECT_TRUE(Input::HeldKeys().empty());
}

TEST_F(InputTest, KeysHaveNames)
{
    EXPECT_EQ(Key::FromName("a"), 97);
    EXPECT_EQ(Key::FromName("F12"), 293);
    EXPECT_EQ(Key::FromName("Escape"), 27);
    EXPECT_EQ(Key::FromName("Shrug"), 0);
}

} // namespace
} // namespace engine
