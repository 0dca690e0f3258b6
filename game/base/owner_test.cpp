#include "game/base/owner.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace {

struct Friends : OwnedStore<Friends, Owner::Role> {
    std::vector<std::string> names;
};
struct Switches {
    int distance = 9;
    std::string address;
};
Owned<Owner::Account, Switches> s_switches;
Owned<Owner::Map, int> s_goal = -1;

TEST(Owner, TakesAlongWhatIsHisAndWhatBelongsToThoseBeforeHim)
{
    const auto fill = [] {
        Friends::Instance().names = {"小棠"};
        s_switches = Switches{.distance = 3, .address = "一区"};
        s_goal = 7;
    };
    struct {
        Owner who;
        size_t friends;
        int distance, goal;
    } const cases[] = {{Owner::Map, 1, 3, -1}, {Owner::Role, 0, 3, -1}, {Owner::Account, 0, 9, -1}};
    for (const auto& [who, friends, distance, goal] : cases) {
        SCOPED_TRACE(int(who));
        fill();
        Leave(who);
        EXPECT_EQ(Friends::Instance().names.size(), friends);
        EXPECT_EQ(s_switches.distance, distance);
        EXPECT_EQ(s_switches.address.empty(), distance == 9);
        EXPECT_EQ(s_goal, goal);
    }
}

TEST(Owner, LateAnswersCountForTheOneWhoAsked)
{
    const Stay map(Owner::Map), role(Owner::Role);
    EXPECT_TRUE(map && role);
    Leave(Owner::Map);
    EXPECT_TRUE(!map && role);
    Leave(Owner::Account);
    EXPECT_FALSE(role);
    EXPECT_TRUE(Stay(Owner::Role));
}

TEST(Owner, WhatEndsMayEndOthersAndBeginSome)
{
    int calls = 0;
    std::unique_ptr<AtLeaving> second, third;
    const AtLeaving first(Owner::Role, [&] {
        second.reset();
        third = std::make_unique<AtLeaving>(Owner::Account, [&] { ++calls; });
    });
    second = std::make_unique<AtLeaving>(Owner::Role, [&] { calls += 10; });
    Leave(Owner::Role);
    EXPECT_EQ(calls, 0);
    Leave(Owner::Account);
    EXPECT_EQ(calls, 1);
}

} // namespace
