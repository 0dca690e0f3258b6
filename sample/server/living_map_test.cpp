#include "sample/server/living_map.h"

#include "sample/server/blows.h"

#include <gtest/gtest.h>

#include <map>

using namespace sample;

TEST(LivingMap, AGreatBlowDoesTwiceTheDamage)
{
    constexpr uint16_t kTurtle = 4; // bears many
    LivingMap map({.herds = {{.kind = kTurtle, .ground = {{0, 0}, {1, 1}}, .count = 1}}}, 0, 0);
    const uint64_t turtle = map.CreaturesAround(0, 0, 0).at(0);
    std::map<int, int64_t> changes; // of its health, by whether the blow was great
    for (int i = 0; i < 50; ++i)
        for (protocol::AnyMessage& message : map.Hit({1, 1, "Lin"}, Blows::kPlain, turtle, 10))
            if (const auto* const hit = message.As<protocol::AttrShowNtfEx64>())
                changes[hit->type] = hit->target_hp_ref;
    EXPECT_EQ(changes, (std::map<int, int64_t>{{0, -10}, {1, -20}}));
}

TEST(LivingMap, WhoIsSparedIsLeftAloneUntilHeIsNot)
{
    for (const int sees : {0, 3}) { // the one waits for a blow, the other doesn't
        SCOPED_TRACE(sees);
        LivingMap map({.herds = {{.kind = 1, .ground = {{0, 0}, {1, 1}}, .count = 1, .sees = sees}}}, 0, 0);
        const auto bites = [&](bool isSpared) {
            std::vector<LivingMap::Bite> all;
            map.Hit({1, 1, "Lin"}, Blows::kPlain, map.CreaturesAround(0, 0, 9).at(0), 1);
            for (int i = 0; i < 100; ++i)
                map.Step({{1, 1, 0, isSpared}}, &all);
            return all.size();
        };
        EXPECT_EQ(bites(true), 0u);
        EXPECT_GT(bites(false), 0u);
    }
}
