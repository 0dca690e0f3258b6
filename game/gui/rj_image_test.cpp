#include "game/gui/rj_image.h"

#include <gtest/gtest.h>

namespace {

using engine::Rect;
using engine::Sprite;
using glm::vec2;

// Sprites side by side on one texture, so that a piece's texture coordinates tell its sprite and part.
std::shared_ptr<Sprite> Make(float x, float w, float h)
{
    static const std::shared_ptr<engine::Texture> texture =
        engine::Texture::Create("sheet", engine::Picture(glm::ivec2(1000, 100)));
    auto sprite = std::make_shared<Sprite>();
    sprite->texture = texture;
    sprite->pixels = {{x, 0}, {x + w, h}};
    return sprite;
}

class Shown : public RJImage {
public:
    // Each quad's corner and size from the upper left, and the pixels of the texture that it shows.
    struct Quad {
        vec2 corner, size, from, to;
    };
    std::vector<Quad> Quads()
    {
        engine::Mesh mesh;
        FillMesh(mesh);
        std::vector<Quad> quads;
        for (size_t i = 0; i + 3 < mesh.VertexCount(); i += 4) {
            const engine::Vertex &a = mesh.Vertices()[i], &c = mesh.Vertices()[i + 2];
            quads.push_back({{a.position.x, -c.position.y},
                             c.position - a.position,
                             a.uv * vec2(1000, 100),
                             c.uv * vec2(1000, 100)});
        }
        return quads;
    }
};

Shown& Place(vec2 size)
{
    engine::ui::Box& box = engine::ui::Create("picture");
    box.SetSize(size);
    return *box.Owner().Add<Shown>();
}

void ExpectNear(vec2 a, vec2 b)
{
    EXPECT_NEAR(a.x, b.x, 0.01f);
    EXPECT_NEAR(a.y, b.y, 0.01f);
}

Shown& Frame(vec2 size, float corner, bool repeat = false)
{
    Shown& image = Place(size);
    image.SetPicture(Make(0, corner, corner));
    image.SetAroundImage(Make(100, corner, corner), Make(200, corner, corner), Make(300, corner, corner),
                         Make(400, 32, 32), Make(500, 32, corner), Make(600, 32, corner), Make(700, corner, 32),
                         Make(800, corner, 32), repeat);
    return image;
}

TEST(RJImage, FramesKeepTheirCornersAsLongAsTheyFit)
{
    const auto whole = Frame({120, 90}, 20).Quads();
    ASSERT_EQ(whole.size(), 9u);
    ExpectNear(whole[1].corner, {20, 0}); // upper edge
    ExpectNear(whole[1].size, {80, 20});
    ExpectNear(whole[8].corner, {100, 70});
    ExpectNear(whole[8].from, {300, 0});

    const auto exact = Frame({40, 90}, 20).Quads(); // no middle column
    ASSERT_EQ(exact.size(), 6u);
    ExpectNear(exact[1].size, {20, 20});

    const auto narrow = Frame({20, 90}, 20).Quads(); // both corners shrink alike and show their outer halves
    ASSERT_EQ(narrow.size(), 6u);
    ExpectNear(narrow[0].size, {10, 20});
    ExpectNear(narrow[0].to, {10, 20});
    ExpectNear(narrow[1].from, {110, 0});
}

TEST(RJImage, TiledEdgesSqueezeTheirLastTile)
{
    const auto quads = Frame({110, 40}, 20, true).Quads(); // an edge of 70 above and one below, no middle row
    ASSERT_EQ(quads.size(), 4u + 3 + 3);
    ExpectNear(quads[3].corner, {20 + 64, 0});
    ExpectNear(quads[3].size, {6, 20});
}

TEST(RJImage, AFrameWithoutACornerIsThePlainPicture)
{
    Shown& image = Place({100, 50});
    image.SetPicture(Make(0, 20, 20));
    image.SetAroundImage(nullptr, Make(0, 20, 20), Make(0, 20, 20), {}, {}, {}, {}, {}, false);
    const auto quads = image.Quads();
    ASSERT_EQ(quads.size(), 1u);
    ExpectNear(quads[0].size, {100, 50});
}

TEST(RJImage, FlatPicturesPutTheRestAboveAndLeft)
{
    Shown& image = Place({100, 50});
    image.SetPicture(Make(0, 32, 32));
    image.SetDrawFlat();
    image.Clear(); // doesn't end it
    const auto quads = image.Quads();
    ASSERT_EQ(quads.size(), 1u + 1 + 3 + 3);
    ExpectNear(quads[0].size, {4, 18});
    ExpectNear(quads[0].from, {0, 14}); // its upper left part
    ExpectNear(quads[0].to, {4, 32});
    ExpectNear(quads[1].size, {4, 32});
    ExpectNear(quads[2].size, {32, 18});
    ExpectNear(quads[7].corner, {68, 18});
}

TEST(RJImage, ADrawnPartShowsItsPartOfTheSprite)
{
    Shown& image = Place({64, 32});
    image.SetPicture(Make(100, 64, 32));
    image.SetDrawRect(0, 0, 0.5f, 1);
    auto quads = image.Quads();
    ASSERT_EQ(quads.size(), 1u);
    ExpectNear(quads[0].size, {32, 32});
    ExpectNear(quads[0].to, {132, 32});
    image.SetDrawRect(2, 0, 1, 1);
    EXPECT_TRUE(image.Quads().empty());
}

TEST(RJImage, ABarIsAsLongAsItsFill)
{
    Shown& image = Place({100, 20});
    image.SetPicture(Make(0, 100, 20));
    image.SetHpImage(Make(200, 80, 10));
    image.SetFillAmount(0.25f);
    const auto quads = image.Quads();
    ASSERT_EQ(quads.size(), 2u);
    ExpectNear(quads[1].corner, {10, 5});
    ExpectNear(quads[1].size, {20, 10});
    ExpectNear(quads[1].to, {220, 10});
}

} // namespace
