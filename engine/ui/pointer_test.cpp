/*
 * Feeds presses, moves, releases and scrolling into the input and checks which handlers hear of
 * them, in what order and with what movement. The handlers write into one string; the fixture's
 * Frame empties it, runs the world once and returns it, so an expectation covers a single frame.
 * Two handlers stand side by side on a screen of 200 by 100, where input counts y upward from the
 * lower edge. World and input are shared by the tests, so both are cleared after each one.
 */
#include "engine/ui/pointer.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/mask.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace engine::ui;

namespace {

// Writes down what it gets.
struct Handler : Component, PointerHandler {
    std::string& notes;
    std::string name;
    bool takesPress = true;
    bool takesScroll = true;
    std::function<void()> atPress = [] {};

    Handler(std::string& notes, std::string name) : notes(notes), name(std::move(name)) {}
    void Note(const char* what, const PointerEvent& event)
    {
        notes += fmt::format("{} {} {}; ", name, what, event.finger);
    }
    bool OnPress(const PointerEvent& event) override
    {
        // Read before atPress, which may destroy this handler: no member may be touched after that
        // call.
        const bool takes = takesPress;
        Note("press", event);
        atPress(); // may be the end of this
        return takes;
    }
    void OnDrag(const PointerEvent& event) override
    {
        notes += fmt::format("{} drag {} by {},{}; ", name, event.finger, event.movement.x, event.movement.y);
    }
    void OnRelease(const PointerEvent& event) override { Note(event.isCancelled ? "lost" : "release", event); }
    void OnClick(const PointerEvent& event) override { Note("click", event); }
    bool OnScroll(const PointerEvent& event) override
    {
        Note("scroll", event);
        return takesScroll;
    }
};

struct PointerTest : testing::Test {
    PointerTest()
    {
        Input::Reset();
        Clock::SetStep(20);
        Screen::Report({200, 100}, {200, 100}, 96);
        root = &Create("canvas");
        root->Owner().Add<Canvas>();
        GameObject::Create("input")->Add<InputModule>();
        left = Put("left", *root, 0, 0, 100, 100);
        right = Put("right", *root, 100, 0, 100, 100);
    }
    ~PointerTest() override
    {
        // The handlers hold a reference to notes, so the world has to end here, before the members
        // are destroyed.
        World::End();
        Input::Reset();
    }

    Handler* Put(const char* name, Box& parent, float x, float y, float width, float height)
    {
        Box& box = Create(name, &parent);
        box.SetPosition({x, -y});
        box.SetSize({width, height});
        box.Owner().Add<Image>();
        return box.Owner().Add<Handler>(notes, name);
    }
    std::string Frame()
    {
        notes.clear();
        World::The().Frame();
        return notes;
    }

    std::string notes;
    Box* root;
    Handler* left;
    Handler* right;
};

TEST_F(PointerTest, EachFingerStaysWithWhoTookIt)
{
    Input::Press(0, {50, 50});
    Input::Press(1, {150, 50});
    EXPECT_EQ(Frame(), "left press 0; right press 1; ");
    Input::Move(0, {55, 50}); // too short for a drag
    EXPECT_EQ(Frame(), "");
    Input::Move(0, {160, 50});
    Input::Move(1, {150, 80});
    // Movement counts from the last frame, not from the press: finger 0 went from 55 to 160, which
    // gives 105. It is over right by now, yet left still gets the drag.
    EXPECT_EQ(Frame(), "left drag 0 by 105,0; right drag 1 by 0,30; ");
    Input::Release(1, {150, 80});
    Input::Release(0, {160, 50}); // over the other one: no click
    // Finger 0 is told first although finger 1 was released before it.
    EXPECT_EQ(Frame(), "left release 0; right release 1; right click 1; ");
    Input::Press(0, {50, 50});
    Frame();
    Input::Release(0, {50, 50}, true);
    EXPECT_EQ(Frame(), "left lost 0; ");
}

TEST_F(PointerTest, TheTopmostTargetIsAskedFirstThenItsAncestors)
{
    Handler* inner = Put("inner", *BoxOf(left->Owner()), 0, 0, 200, 50);
    Input::Press(0, {150, 30}); // inner reaches over there, but right lies above it
    EXPECT_EQ(Frame(), "right press 0; ");
    Input::Press(1, {50, 80});
    EXPECT_EQ(Frame(), "inner press 1; ");
    inner->takesPress = false;
    inner->takesScroll = false;
    Input::Press(2, {50, 80});
    EXPECT_EQ(Frame(), "inner press 2; left press 2; ");
    // Right took finger 0 and still gets its drag, while scrolling goes to what lies under the
    // finger now: inner, which refuses, then left.
    Input::Move(0, {50, 80});
    Input::Scroll(1);
    EXPECT_EQ(Frame(), "right drag 0 by -100,50; inner scroll 0; left scroll 0; ");

    right->Owner().Get<Image>()->isPointerTarget = false;
    // Inner is 200 wide and sticks out of left by 100. Left is asked as its ancestor, though the
    // finger is outside left's own box.
    Input::Press(3, {150, 80});
    EXPECT_EQ(Frame(), "inner press 3; left press 3; ");
    left->Owner().Add<BoxMask>();
    Input::Press(4, {150, 80}); // cut away there
    EXPECT_EQ(Frame(), "");
}

TEST_F(PointerTest, WhatIsDrawnAboveIsAskedFirst)
{
    auto* camera = GameObject::Create("camera")->Add<Camera>();
    Box& behind = Create("behind");
    auto* canvas = behind.Owner().Add<Canvas>();
    canvas->SetCamera(camera);
    canvas->SetOrder(7); // among those of its camera only: the others lie over all cameras
    // This covers the whole screen, so it would get the press if its order counted against the
    // other canvas.
    Put("hidden", behind, 0, 0, 200, 100);
    Input::Press(0, {50, 50});
    EXPECT_EQ(Frame(), "left press 0; ");
}

TEST_F(PointerTest, HandlersMayEndThemselvesAndOthers)
{
    // The plain pointers left and right dangle after the destruction, while a Ref turns false.
    const Ref<Handler> leftRef = left, rightRef = right;
    left->atPress = [&] {
        left->Owner().DestroyNow();
        right->Owner().DestroyNow();
    };
    // Right holds finger 1 before it is destroyed, so the later move and release belong to a
    // holder that is gone.
    Input::Press(1, {150, 50});
    Frame();
    Input::Press(0, {50, 50});
    EXPECT_EQ(Frame(), "left press 0; ");
    Input::Move(1, {150, 90});
    EXPECT_EQ(Frame(), "");
    EXPECT_FALSE(leftRef || rightRef);
    Input::Release(0, {50, 50});
    Input::Release(1, {50, 50});
    EXPECT_EQ(Frame(), "");

    int clicks = 0;
    Box& box = Create("button", root);
    box.SetSize({50, 50});
    box.Owner().Add<Image>();
    box.Owner().Add<Button>()->onClick = [&] {
        box.Owner().DestroyNow();
        ++clicks;
    };
    // The first click destroys the button, so the second round finds nothing there and the count
    // stays at 1.
    for (int i = 0; i < 2; ++i) {
        Input::Press(0, {10, 90});
        Frame();
        Input::Release(0, {12, 90});
        Frame();
    }
    EXPECT_EQ(clicks, 1);
}

} // namespace
