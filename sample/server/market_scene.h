// An afternoon on the market of 苇桥镇, with some hunters in the meadow by the river.
#pragma once

#include "sample/server/living_map.h"

#include <utility>
#include <vector>

namespace sample {

class Market : public LivingMap {
public:
    Market(int guests, int creatures) : LivingMap(Usual(), guests, creatures) {}

    static Plan Usual()
    {
        constexpr Ground kMeadow = HuntAt("meadow").ground;
        Plan plan;
        plan.people = {{1, 60, 48, 4},  {2, 42, 58, 2},   {3, 76, 58, 6}, {4, 42, 40, 2},
                       {5, 76, 40, 6},  {6, 60, 78, 0},   {7, 52, 66, 4}, {9, 66, 72, 0},
                       {10, 88, 50, 6}, {11, 100, 50, 2}, {12, 56, 60, 4}};
        plan.square = {{46, 41}, {28, 19}};
        plan.herds = {{1, kMeadow}, {2, kMeadow}, {3, kMeadow}};
        return plan;
    }
};

// The same, recorded with a crowd.
struct MarketScene {
    static constexpr int kPlayers = 200, kMonsters = 300;

    explicit MarketScene(int steps = 60)
    {
        Market market(kPlayers, kMonsters);
        messages = market.Show();
        for (int i = 0; i < steps; ++i)
            for (protocol::AnyMessage& message : market.Step())
                messages.push_back(std::move(message));
    }

    std::vector<protocol::AnyMessage> messages;
};

} // namespace sample
