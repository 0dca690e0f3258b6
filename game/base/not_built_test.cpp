#include "game/base/not_built.h"

#include "engine/core/log.h"

#include <gtest/gtest.h>

TEST(NotBuilt, TellsEachThingOnce)
{
    std::vector<std::string> lines;
    const auto subscription =
        engine::Log::Subscribe([&](const engine::LogLine& line) { lines.emplace_back(line.text); });
    NotBuilt("flying mounts");
    NotBuilt("flying mounts");
    NotBuilt("ships");
    EXPECT_EQ(lines, (std::vector<std::string>{"not built yet: flying mounts", "not built yet: ships"}));
}
