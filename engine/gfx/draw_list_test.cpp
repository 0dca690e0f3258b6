/*
 * Draws small lists of coloured boxes offscreen and checks single pixels, call counts and log
 * lines. The fixture owns the surface, the list, the meshes and the collected log; SetUp begins
 * the list, Box makes items, and Shown draws, presents and reads back. Shown leaves the items in
 * place, so several tests change a material, a switch or the list and draw again without beginning
 * anew. Device::drawsNothing and Texture::halfDetail outlast a test, so the tests that set them
 * put them back.
 */
#include "engine/gfx/draw_list.h"

#include "engine/core/device.h"
#include "engine/core/log.h"
#include "engine/gfx/font.h"
#include "engine/gfx/render_target.h"
#include "engine/gfx/surface.h"

#include <gmock/gmock.h>

namespace engine {

// Found by the test library for its messages.
static void PrintTo(const Pixel& pixel, std::ostream* out)
{
    *out << fmt::format("({}, {}, {}, {})", pixel.r, pixel.g, pixel.b, pixel.a);
}

} // namespace engine

using namespace engine;
using testing::HasSubstr;

namespace {

constexpr Pixel kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255}, kBlue{0, 0, 255, 255}, kBlack{0, 0, 0, 255};

// 100 x 100 units on as many pixels, y up.
struct DrawListTest : testing::Test {
    // Stands before the subscription that writes to it, so it is made earlier and destroyed later.
    std::string log;
    Log::Subscription listening = Log::Subscribe([this](const LogLine& line) { (log += line.text) += '\n'; });
    std::unique_ptr<Surface> surface = Surface::Offscreen({100, 100});
    DrawList list;
    // Items keep bare pointers to their meshes. Each mesh has its own allocation, so those
    // pointers hold while the vector grows and an item can still be handed to LeaveMask later.
    std::vector<std::unique_ptr<Mesh>> meshes;

    void SetUp() override
    {
        ASSERT_TRUE(surface);
        Begin();
    }
    void Begin(glm::ivec2 pixels = glm::ivec2(100)) { list.Begin({{0, 0}, {100, 100}}, pixels); }

    // The colour sits in the vertices and tints the texture, so boxes that are to show a picture
    // unchanged are white.
    DrawItem Box(glm::vec2 from, glm::vec2 to, Pixel colour, const Clip& clip = {}, Texture* texture = nullptr)
    {
        Mesh& mesh = *meshes.emplace_back(std::make_unique<Mesh>());
        mesh.AddQuad(from, to, {0, 0}, {1, 1}, colour);
        DrawItem item{&mesh, texture};
        item.clip = clip;
        return item;
    }
    Picture Shown(DrawCounts* counts = nullptr)
    {
        const DrawCounts drawn = list.Draw(surface->Buffer());
        if (counts)
            *counts = drawn;
        surface->Present();
        return surface->ReadPixels();
    }
    // Rows of a picture count from the top, y here from the bottom: of 100 rows, y 5 is row 94.
    static Pixel At(const Picture& picture, int x, int y) { return picture.At(x, picture.Size().y - 1 - y); }
};

// The ten pictures share one call, the ten texts a second. The picture of row 1 starts at y 10 and
// the text of row 0 ends at 8, so that picture may go back past the text into the first call.
TEST_F(DrawListTest, WhatOverlapsNothingJoinsAnEarlierCall)
{
    // Rows of a list: a picture and a text each.
    const std::shared_ptr<Texture> picture = Texture::Create("picture", Picture({4, 4}, kGreen));
    for (int row = 0; row < 10; ++row) {
        const float y = float(row) * 10;
        list.Add(Box({0, y}, {50, y + 10}, {255, 255, 255, 255}, {}, picture.get()));
        list.Add(Box({10, y + 2}, {20, y + 8}, kRed));
    }
    DrawCounts counts;
    Picture shown = Shown(&counts);
    EXPECT_EQ(counts.items, 20);
    EXPECT_EQ(counts.drawCalls, 2);
    EXPECT_EQ(At(shown, 15, 95), kRed);
    EXPECT_EQ(At(shown, 5, 95), kGreen);

    // This one lies over a text, so it must stay after it.
    list.Add(Box({0, 0}, {50, 50}, {255, 255, 255, 255}, {}, picture.get()));
    // The list wasn't begun anew, so this comes on top of the twenty items. It covers a text and
    // needs a third call; the red box added next covers it and needs a fourth.
    shown = Shown(&counts);
    EXPECT_EQ(At(shown, 15, 5), kGreen);
    list.Add(Box({10, 10}, {20, 20}, kRed));
    shown = Shown(&counts);
    EXPECT_EQ(counts.drawCalls, 4);
    EXPECT_EQ(At(shown, 15, 15), kRed);
    EXPECT_EQ(At(shown, 30, 30), kGreen);
}

TEST_F(DrawListTest, DrawnAgainItSendsNothing)
{
    list.Add(Box({0, 0}, {50, 50}, kRed));
    DrawCounts counts;
    const Picture first = Shown(&counts);
    EXPECT_EQ(counts.uploads, 1);
    const Picture second = Shown(&counts);
    EXPECT_EQ(counts.uploads, 0);
    EXPECT_EQ(first.Difference(second, 0), 0);
}

// Of five boxes with four vertices each, the one wholly outside is dropped, which leaves 16. Red
// and green are cut by the same area and share a call. The first blue box lies wholly inside its
// area, so it needs no cut and joins the blue one that has no area.
TEST_F(DrawListTest, AreasCut)
{
    const Clip left{{{0, 0}, {30, 100}}};
    list.Add(Box({0, 0}, {60, 20}, kRed, left));
    list.Add(Box({0, 20}, {60, 40}, kGreen, left));
    list.Add(Box({5, 50}, {10, 60}, kBlue, left)); // cut nowhere
    list.Add(Box({70, 50}, {80, 60}, kBlue));
    list.Add(Box({70, 0}, {80, 10}, kRed, left)); // wholly outside
    DrawCounts counts;
    const Picture shown = Shown(&counts);
    EXPECT_EQ(counts.drawCalls, 2);
    EXPECT_EQ(counts.vertices, 16);
    EXPECT_EQ(At(shown, 29, 10), kRed);
    EXPECT_EQ(At(shown, 30, 10), kBlack);
    EXPECT_EQ(At(shown, 29, 30), kGreen);
    EXPECT_EQ(At(shown, 75, 55), kBlue);
    EXPECT_EQ(At(shown, 75, 5), kBlack);
}

TEST_F(DrawListTest, ShapedMasksWorkInEachOther)
{
    // Only the left half of the mask's picture is there.
    Picture half({2, 1}, {255, 255, 255, 255});
    half.At(1, 0).a = 0;
    const std::shared_ptr<Texture> shape = Texture::Create("mask", half);
    // Smoothed, the alpha would fade across the middle and the mask's edge would move off x 40.
    shape->SetSmooth(false);

    const DrawItem outer = Box({0, 0}, {80, 80}, kRed, {}, shape.get());
    const Clip inOuter = list.EnterMask(outer);
    EXPECT_EQ(inOuter.mask, 1);
    list.Add(Box({0, 0}, {100, 100}, kRed, inOuter));
    const DrawItem inner = Box({20, 20}, {100, 60}, kRed, inOuter);
    const Clip inInner = list.EnterMask(inner);
    EXPECT_EQ(inInner.mask, 3);
    list.Add(Box({0, 0}, {100, 100}, kGreen, inInner));
    list.LeaveMask(inner);
    // A sibling with another shape must not see the first one's.
    const DrawItem sibling = Box({0, 60}, {10, 70}, kRed, inOuter);
    // EnterMask runs while the arguments of Box are made, so the mask is in the list before the
    // box that it cuts. The sibling takes the bit that the inner mask gave back; were the old
    // shape still in it, blue would show at 30, 30.
    list.Add(Box({0, 0}, {100, 100}, kBlue, list.EnterMask(sibling)));
    list.LeaveMask(sibling);
    list.LeaveMask(outer);
    list.Add(Box({90, 90}, {100, 100}, kBlue));

    const Picture shown = Shown();
    // Here 50, 30 is in the inner mask but outside the outer one, 30, 70 is above the inner one,
    // 15, 65 beside the sibling, and 85, 85 outside everything.
    const std::tuple<int, int, Pixel> points[] = {
        {10, 10, kRed}, {50, 10, kBlack}, {30, 30, kGreen}, {50, 30, kBlack}, {30, 70, kRed},
        {5, 65, kBlue}, {15, 65, kRed},   {5, 30, kRed},    {95, 95, kBlue},  {85, 85, kBlack},
    };
    for (const auto& [x, y, colour] : points)
        EXPECT_EQ(At(shown, x, y), colour) << x << ' ' << y;
}

TEST_F(DrawListTest, TheNinthMaskHasNoEffectAndIsTold)
{
    std::vector<DrawItem> masks;
    Clip clip;
    // The masks get narrower by 10: the eighth is 20 wide, the ninth 10. Without the ninth, green
    // reaches pixel 19 and ends before 20.
    for (int i = 0; i < 9; ++i) {
        masks.push_back(Box({0, 0}, {float(90 - i * 10), 100}, kRed, clip));
        clip = list.EnterMask(masks.back());
    }
    EXPECT_THAT(log, HasSubstr("more than eight"));
    list.Add(Box({0, 0}, {100, 100}, kGreen, clip));
    while (!masks.empty()) {
        list.LeaveMask(masks.back());
        masks.pop_back();
    }
    list.Add(Box({0, 50}, {100, 100}, kBlue));
    const Picture shown = Shown();
    EXPECT_EQ(At(shown, 19, 10), kGreen);
    EXPECT_EQ(At(shown, 20, 10), kBlack);
    EXPECT_EQ(At(shown, 50, 60), kBlue);
}

TEST_F(DrawListTest, ATargetLooksTheSameWhenItIsShownAsAPicture)
{
    const DrawItem faint = Box({0, 0}, {100, 100}, {255, 255, 255, 128});
    list.Add(faint);
    const Picture direct = Shown();

    RenderTarget target({50, 50});
    target.Clear();
    list.Draw(target);
    // Reads back as white at half alpha, not as grey. Shown as a picture it must not be faded
    // twice; 1 is left for rounding.
    EXPECT_EQ(target.ReadPixels().At(0, 0), (Pixel{255, 255, 255, 128}));
    Begin();
    list.Add(Box({0, 0}, {100, 100}, {255, 255, 255, 255}, {}, target.AsTexture().get()));
    EXPECT_EQ(direct.Difference(Shown(), 1), 0);
}

TEST_F(DrawListTest, MaterialsUseTheValuesSetLastInsideMasksToo)
{
    ASSERT_GE(Shaders::RegisterFolder("sample/content/shaders"), 4);
    const std::shared_ptr<Material> adjust = Material::Create("UI/ColorAdjustEffect");
    EXPECT_TRUE(adjust->Has("_Brightness"));
    EXPECT_EQ(adjust->Get("_Brightness").x, 1);
    const DrawItem mask = Box({0, 0}, {50, 100}, kRed);
    DrawItem box = Box({0, 0}, {100, 100}, {200, 100, 0, 255}, list.EnterMask(mask));
    box.material = adjust.get();
    list.Add(box);
    EXPECT_EQ(At(Shown(), 10, 10), (Pixel{200, 100, 0, 255}));
    // Set comes after Add and after a draw, so the value has to be read at the next draw: 200 and
    // 100 at half brightness are 100 and 50.
    adjust->Set("_Brightness", 0.5f);
    EXPECT_EQ(At(Shown(), 10, 10), (Pixel{100, 50, 0, 255}));
    EXPECT_EQ(At(Shown(), 60, 10), kBlack);
    adjust->SetShader("UI/SpriteGray");
    const Pixel grey = At(Shown(), 10, 10);
    // At half brightness the channels would be 100, 50 and 0, and no mean of those exceeds 100.
    // More than that shows that the brightness no longer acts.
    EXPECT_TRUE(grey.r == grey.g && grey.g == grey.b && grey.r > 100);
}

TEST_F(DrawListTest, WithoutItsShaderAPictureIsStillSeen)
{
    Shaders::Register("UI/Broken", "void main() { nonsense; }");
    // One name has a body that doesn't compile, the other isn't registered yet. Both boxes must
    // keep their plain look.
    for (const char* name : {"UI/Broken", "UI/Missing"}) {
        const std::shared_ptr<Material> material = Material::Create(name);
        Begin();
        DrawItem box = Box({0, 0}, {100, 100}, kGreen);
        box.material = material.get();
        list.Add(box);
        EXPECT_EQ(At(Shown(), 10, 10), kGreen) << name;
        EXPECT_THAT(log, HasSubstr(name));
    }
    // It comes later, with its bundle.
    Shaders::Register("UI/Missing", "void main() { result = vec4(0, 0, 1, 1); }");
    EXPECT_EQ(At(Shown(), 10, 10), kBlue);
}

TEST_F(DrawListTest, PicturesThatCannotBeShownAsTheyAre)
{
    EXPECT_EQ(Texture::FromFile("icons/1.png", "\x89PNG broken"), Texture::Placeholder());
    EXPECT_THAT(log, HasSubstr("icons/1.png"));
    Device::drawsNothing = true; // then nobody reads more than its size
    EXPECT_EQ(Texture::FromFile("icons/2.png", Picture({7, 3}, kGreen).EncodePng())->Size(), glm::ivec2(7, 3));
    EXPECT_EQ(Texture::FromFile("icons/3.png", "\x89PNG broken"), Texture::Placeholder());
    Device::drawsNothing = false;

    // Two pixels more than the driver takes. The texture still answers the size it was given, so
    // whoever measures by it notices nothing.
    const int side = surface->MaxTextureSide() + 2;
    const std::shared_ptr<Texture> wide = Texture::Create("wide", Picture({side, 4}, kGreen));
    EXPECT_THAT(log, HasSubstr("picture \"wide\""));
    EXPECT_EQ(wide->Size(), glm::ivec2(side, 4));
    list.Add(Box({0, 0}, {100, 100}, {255, 255, 255, 255}, {}, wide.get()));
    EXPECT_EQ(At(Shown(), 99, 50), kGreen);
}

TEST_F(DrawListTest, PartsOfATextureAreReplacedFromItsLowerLeftCorner)
{
    const std::shared_ptr<Texture> texture = Texture::Create("map", Picture({10, 10}, kRed));
    texture->SetSmooth(false);
    Picture part({2, 3}, kGreen);
    part.At(0, 0) = kBlue;
    // A texel is 10 units wide here. The part fills columns 1 and 2, rows 0 to 2 from below. Its
    // own first row is the upper one, so the blue texel lands in column 1, row 2, seen at 15, 25.
    texture->Update({1, 0}, part);
    texture->Update({9, 9}, part);
    EXPECT_THAT(log, HasSubstr("over its edge"));
    list.Add(Box({0, 0}, {100, 100}, {255, 255, 255, 255}, {}, texture.get()));
    const Picture shown = Shown();
    EXPECT_EQ(At(shown, 5, 5), kRed);
    EXPECT_EQ(At(shown, 15, 5), kGreen);
    EXPECT_EQ(At(shown, 15, 25), kBlue);
    EXPECT_EQ(At(shown, 25, 25), kGreen);
    EXPECT_EQ(At(shown, 15, 35), kRed);
}

TEST_F(DrawListTest, WeakPhonesSeeTheSmallerCopies)
{
    // Stripes of one pixel: grey once they are halved.
    Picture stripes({64, 64}, {255, 255, 255, 255});
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; x += 2)
            stripes.At(x, y) = kBlack;
    const std::shared_ptr<Texture> texture = Texture::Create("stripes", stripes);
    texture->SetMipmaps(true);
    texture->SetSmooth(false);
    list.Begin({{0, 0}, {64, 64}}, {64, 64});
    list.Add(Box({0, 0}, {64, 64}, {255, 255, 255, 255}, {}, texture.get()));
    RenderTarget target({64, 64});
    list.Draw(target);
    EXPECT_EQ(target.ReadPixels().At(10, 10), kBlack);
    Texture::halfDetail = true;
    list.Draw(target);
    EXPECT_NEAR(target.ReadPixels().At(10, 10).r, 128, 2);
    Texture::halfDetail = false;
    list.Draw(target);
    EXPECT_EQ(target.ReadPixels().At(10, 10), kBlack);
}

// Between pixels a text would be grey and fuzzy.
TEST_F(DrawListTest, TextsAreCrispAtEachPlaceAndScale)
{
    ASSERT_GE(Shaders::RegisterFolder("sample/content/shaders"), 4);
    const std::shared_ptr<Material> outline = Material::Create("UI/TextOutline");
    for (const int pixels : {100, 150, 225}) {
        const float scale = float(pixels) / 100;
        const Glyph glyph = Font::Default()->GlyphOf(U'国', 40, scale);
        Mesh plain;
        plain.AddQuad(glyph.from, glyph.to, glyph.uvFrom, glyph.uvTo, {255, 255, 255, 255});
        RenderTarget target(glm::ivec2(pixels, pixels));
        const auto show = [&](const Mesh& mesh, glm::vec2 place, Material* material) {
            Begin(glm::ivec2(pixels));
            DrawItem item{&mesh, GlyphAtlas::Sheet().get(), material};
            item.place[2] = place;
            item.isCrisp = true;
            list.Add(item);
            target.Clear({0, 0, 0, 1});
            list.Draw(target);
            return target.ReadPixels();
        };
        const Picture exact = show(plain, {20, 20}, nullptr);
        // At the three scales 20 units are 20, 30 and 45 pixels, all whole. The shift is 0.3
        // pixels right and 0.2 down at any of them, less than half, so rounding gives the same
        // picture.
        EXPECT_EQ(exact.Difference(show(plain, {20 + 0.3f / scale, 20 - 0.2f / scale}, nullptr), 0), 0) << scale;

        // The outline is black on black, so the same must be seen.
        std::vector<Vertex> corners;
        plain.ReadTriangles(corners);
        const glm::vec2 uvPerUnit = (glyph.uvTo - glyph.uvFrom) / (glyph.to - glyph.from);
        const glm::vec2 centre = (glyph.from + glyph.to) * 0.5f;
        // Each corner goes out by one unit both ways and its place on the sheet by as much, so the
        // character keeps its size in a larger quad.
        for (Vertex& corner : corners) {
            const glm::vec2 out = glm::sign(corner.position - centre);
            corner.position += out;
            corner.uv += out * uvPerUnit;
        }
        Mesh outlined;
        outlined.WriteTriangles(
            corners, std::vector<VertexExtra>(corners.size(), {glyph.uvFrom, glyph.uvTo, {1, 1}, {0, 0, 0, 1}}));
        EXPECT_LT(exact.Difference(show(outlined, {20, 20}, outline.get()), 12), 0.001) << scale;
    }
}

} // namespace
