// Small things that windows draw inside themselves.
#include "game/gui/sprites.h"

#include "engine/core/clock.h"
#include "engine/core/world.h"
#include "engine/ui/button.h"

#include <gtest/gtest.h>

namespace {

struct SpritesTest : testing::Test {
    SpritesTest() { engine::Clock::SetStep(100); }
    ~SpritesTest() override { engine::World::End(); }
};

TEST_F(SpritesTest, TheyGlideFromWhereTheyArePut)
{
    GBase knob("Knob", nullptr);
    knob.RunAction(action::tweenfunc::Linear, 1, 100, -40);
    knob.SetPosition(50, 0); // before the glide begins
    engine::World::The().Frame();
    EXPECT_EQ(knob.GetPosition(), glm::vec2(50, 0));
    for (int i = 0; i < 5; ++i) {
        knob.Render();
        engine::World::The().Frame();
    }
    knob.Render();
    const glm::vec2 half = knob.GetPosition();
    EXPECT_GT(half.x, 60);
    EXPECT_LT(half.x, 90);
    knob.StopAllActions();
    engine::World::The().Frame();
    knob.Render();
    EXPECT_EQ(knob.GetPosition(), half);
}

TEST_F(SpritesTest, ButtonsTellWhoWasClicked)
{
    GButton button("Mode", nullptr);
    GButton* clicked = nullptr;
    button.SetOnClick([&](GButton& one) { clicked = &one; });
    engine::GameObject* const object = engine::World::The().Find("Mode");
    ASSERT_NE(object, nullptr);
    object->Get<engine::ui::Button>()->OnClick({});
    EXPECT_EQ(clicked, &button);
    button.SetVisible(false);
    button.Render();
    EXPECT_FALSE(object->IsActive());
}

} // namespace
