/*
 * Runs a real bus inside an engine world and compares what its handlers write into `told` with the
 * expected lists. SetUp starts the bus as a routine of the world, so a sent message waits until
 * Frame() runs the world once; Frame() then hands back what that single frame delivered. Handlers
 * made by Tell() add one word per call, which makes order, repeats and omissions visible.
 */
#include "game/framework/message_module.h"

#include "engine/core/clock.h"
#include "engine/core/world.h"

#include <gtest/gtest.h>

namespace {

using Words = std::vector<std::string>;

class MessageModuleTest : public testing::Test {
protected:
    void SetUp() override
    {
        engine::Clock::SetStep(20);
        bus.Initialization();
        engine::World::The().Host().StartRoutine(bus.Start());
        Frame();
    }
    void TearDown() override
    {
        bus.Release();
        engine::World::End();
    }
    Words Frame()
    {
        told.clear();
        engine::World::The().Frame();
        return told;
    }
    MessageModule::OnMessage Tell(const char* name)
    {
        // Without arguments the message yields an empty text, so `Send(1)` records the bare name.
        // The pointer is kept, not the text: pass literals.
        return [this, name](const BaseMessage& message) { told.push_back(name + message.Get<std::string>(0)); };
    }

    MessageModule bus;
    Words told;
};

} // namespace

TEST_F(MessageModuleTest, DeliversInTheNextFrameInOrder)
{
    bus.Send(FM::Connected, "early"); // nobody registered yet
    bus.Register(FM::Connected, [this](const BaseMessage& message) {
        told.push_back(message.Get<std::string>(0));
        // "two" carries 1, so "again" is sent in the middle of the delivery and must wait for the
        // following frame; its own 0 ends the chain.
        if (message.Get<int>(1) > 0)
            bus.Send(FM::Connected, "again", 0);
    });
    bus.Send(FM::Connected, "one", 0);
    bus.Send(FM::Connected, "two", 1);
    // "no number" reads as 0, so "three" sends nothing further.
    bus.Send(FM::Connected, "three", "no number");
    EXPECT_TRUE(told.empty());
    EXPECT_EQ(Frame(), (Words{"one", "two", "three"}));
    EXPECT_EQ(Frame(), Words{"again"});
    bus.SendImmediate(FM::Connected, "now");
    EXPECT_EQ(told.back(), "now");
}

TEST_F(MessageModuleTest, HandlersMayDoAnythingDuringADelivery)
{
    // Kept in a variable so that unregistering gets the very delegate that was registered.
    const auto later = Tell("later");
    struct Case {
        const char* name;
        std::function<void()> act;
        Words first, second;
    };
    const Case cases[] = {
        {"throws", [] { throw std::runtime_error("a handler failed"); }, {"before", "later"}, {"before", "later"}},
        {"unregisters a later one", [&] { bus.UnRegister(1, later); }, {"before"}, {"before"}},
        {"registers another", [&] { bus.Register(1, Tell("new")); }, {"before", "later"}, {"before", "later", "new"}},
        {"forgets all", [&] { bus.Reset(); }, {"before"}, {}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        bus.Reset();
        // Acts in the first delivery only; otherwise "registers another" would add a second "new"
        // in the next frame.
        bool acted = false;
        bus.Register(1, Tell("before"));
        bus.Register(1, [&](const BaseMessage&) {
            if (!std::exchange(acted, true))
                one.act();
        });
        bus.Register(1, later);
        bus.Send(1);
        EXPECT_EQ(Frame(), one.first);
        bus.Send(1);
        EXPECT_EQ(Frame(), one.second);
    }
}

TEST_F(MessageModuleTest, APauseRefusesNewMessagesOnly)
{
    bus.Register(5, Tell("got"));
    bus.Send(5);
    bus.Pause(false);
    // Dropped, so the frame brings one "got", from the message queued before the pause, and not
    // two.
    bus.Send(5);
    EXPECT_TRUE(bus.IsPause());
    EXPECT_EQ(Frame(), Words{"got"});
    bus.Pause(true);
    bus.Send(5);
    EXPECT_TRUE(bus.IsPause());
    EXPECT_EQ(Frame(), Words{"got"});
    bus.Resume();
    EXPECT_FALSE(bus.IsPause());
}

TEST_F(MessageModuleTest, FindsAHandlerByItsObjectAndMethod)
{
    struct Listener {
        int heard = 0;
        void Hear(const BaseMessage&) { ++heard; }
        void Other(const BaseMessage&) { heard += 100; }
    } one, two;
    bus.Register(3, {&one, &Listener::Hear});
    bus.Register(3, {&two, &Listener::Hear});
    // Right object, wrong method: nothing may go, or `two` would hear 0 messages below instead of
    // 1.
    bus.UnRegister(3, {&two, &Listener::Other});
    bus.UnRegister(3, {&one, &Listener::Hear});
    bus.SendImmediate(3);
    EXPECT_EQ(one.heard, 0);
    EXPECT_EQ(two.heard, 1);
    bus.UnRegister(3, {&two, &Listener::Hear});
    EXPECT_TRUE(bus.IsRegister(3));
}
