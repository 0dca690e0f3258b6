#include "engine/gfx/sprite_atlas.h"

#include "engine/core/log.h"

#include <gmock/gmock.h>

using namespace engine;

namespace {

TEST(SpriteAtlas, PackedPicturesAreFoundWithTheirCutEdges)
{
    Picture sword({20, 10});
    for (int y = 2; y < 7; ++y)
        for (int x = 4; x < 19; ++x)
            sword.At(x, y) = {200, uint8_t(y), uint8_t(x), 255};
    std::vector<LooseSprite> loose = {
        {"sword", sword}, {"frame", Picture({12, 12}), {4, 4, 4, 4}, {0.5f, 1}}, {"nothing", Picture({6, 6})}};
    for (int i = 0; i < 50; ++i)
        loose.push_back({fmt::format("icon {}", i), Picture({17, 9 + i % 7}, {uint8_t(i), 0, 0, 255})});
    const std::optional<PackedSprites> packed = PackSprites(loose, "page.png");
    ASSERT_TRUE(packed);

    const std::shared_ptr<SpriteAtlas> atlas =
        SpriteAtlas::FromText("icons", packed->text, [&](const std::string& page) {
            EXPECT_EQ(page, "page.png");
            return Texture::Create(page, packed->page);
        });
    ASSERT_EQ(atlas->Count(), loose.size());
    for (const LooseSprite& one : loose) {
        const Sprite& sprite = *atlas->Find(one.name);
        EXPECT_EQ(sprite.Size(), glm::vec2(one.picture.Size())) << one.name;
        EXPECT_EQ(sprite.border, one.border);
        EXPECT_EQ(sprite.pivot, one.pivot);
        // Each pixel that shows anything is on the page, at its place.
        for (int y = 0; y < one.picture.Size().y; ++y)
            for (int x = 0; x < one.picture.Size().x; ++x) {
                if (!one.picture.At(x, y).a)
                    continue;
                const int pageX = int(sprite.pixels.min.x - sprite.padding.left) + x;
                const int pageY = packed->page.Size().y - int(sprite.pixels.max.y + sprite.padding.top) + y;
                ASSERT_EQ(packed->page.At(pageX, pageY), one.picture.At(x, y)) << one.name << ' ' << x << ' ' << y;
            }
    }
    EXPECT_EQ(atlas->Find("sword")->padding, (Edges{4, 3, 1, 2}));
    EXPECT_EQ(atlas->Find("shield"), nullptr);
    EXPECT_FALSE(PackSprites(loose, "page.png", 64));
}

TEST(SpriteAtlas, WhatIsWrongInItsTextIsToldAndLeftOut)
{
    std::string log;
    const Log::Subscription listening = Log::Subscribe([&](const LogLine& line) { (log += line.text) += '\n'; });
    const auto open = [](const std::string&) { return Texture::Create("page", Picture({32, 32})); };
    const std::shared_ptr<SpriteAtlas> partly = SpriteAtlas::FromText(
        "icons",
        R"({"page": "p", "sprites": [{"name": "a", "pixels": [0, 0, 32, 32]}, {"name": "b", "pixels": [0, 1, 32, 32]}]})",
        open);
    EXPECT_TRUE(partly->Find("a"));
    EXPECT_FALSE(partly->Find("b"));
    for (const char* text : {"", "{", "[]", "{}", R"({"page": 1, "sprites": []})", R"({"page": "p", "sprites": [1]})",
                             R"({"page": "p", "sprites": [{"name": "a", "pixels": ["x"]}]})"})
        EXPECT_EQ(SpriteAtlas::FromText("broken", text, open)->Count(), 0u) << text;
    EXPECT_THAT(log, testing::HasSubstr("\"b\" reaches over"));
    EXPECT_THAT(log, testing::HasSubstr("atlas \"broken\" can't be read"));
}

} // namespace
