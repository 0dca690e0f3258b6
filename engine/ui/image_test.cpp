/*
 * Checks the geometry that images make, by running frames of a real world and reading the drawn
 * mesh. Each test changes the sprite or the image, lets Made size the box and run a frame, then
 * compares single vertices or the area that Covered sums up. Positions are in the box's local
 * space, here with the origin at its upper left, so y runs from minus the height to 0.
 */
#include "engine/ui/image.h"

#include "engine/core/world.h"
#include "engine/ui/canvas.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace engine::ui;

namespace {

struct ImageTest : testing::Test {
    ImageTest()
    {
        box = &Create("image", &canvas);
        image = box->Owner().Add<Image>();
        sprite = Sprite::FromTexture(Texture::Create("picture", Picture({32, 32})));
        image->SetPicture(sprite);
    }
    ~ImageTest() override { World::End(); }

    // The result refers to the image's own mesh, so another call changes what an earlier one
    // returned.
    const Mesh& Made(glm::vec2 size)
    {
        box->SetSize(size);
        // Tests write to the sprite's fields directly, which the image doesn't notice; a box of
        // the same size might not ask for a mesh either.
        image->MeshChanged();
        World::The().Frame();
        return image->DrawnMesh();
    }
    static double Covered(const Mesh& mesh)
    {
        double area = 0;
        for (size_t i = 0; i + 2 < mesh.Indices().size(); i += 3) {
            const glm::vec2 a = mesh.Vertices()[mesh.Indices()[i]].position;
            const glm::vec2 b = mesh.Vertices()[mesh.Indices()[i + 1]].position - a;
            const glm::vec2 c = mesh.Vertices()[mesh.Indices()[i + 2]].position - a;
            // Half the cross product, without its sign, since mirrored fans turn the other way.
            // Overlaps count twice and would show up as too much.
            area += std::abs(b.x * c.y - b.y * c.x) / 2;
        }
        return area;
    }

    // Initialisers run before the constructor's body, in this order, so the canvas stands when the
    // box is made in it.
    Box& canvas = Create("canvas");
    Canvas* plane = canvas.Owner().Add<Canvas>();
    Box* box;
    Image* image;
    std::shared_ptr<Sprite> sprite;
};

TEST_F(ImageTest, ATrimmedPictureKeepsItsPlace)
{
    sprite->pixels = {{4, 8}, {28, 24}}; // 24 x 16 of an untrimmed 32 x 32
    // The box is twice the picture's size, so 2 on the left becomes 4, 10 at the bottom 20, and 6
    // on the other sides 12.
    sprite->padding = {2, 10, 6, 6};
    const Mesh& mesh = Made({64, 64});
    EXPECT_EQ(mesh.Vertices()[0].position, glm::vec2(4, -64 + 20));
    EXPECT_EQ(mesh.Vertices()[2].position, glm::vec2(52, -12));
    EXPECT_EQ(mesh.Vertices()[0].uv, glm::vec2(0.125f, 0.25f));
    EXPECT_EQ(mesh.Vertices()[2].uv, glm::vec2(0.875f, 0.75f));
}

TEST_F(ImageTest, FramesKeepTheirCorners)
{
    sprite->border = {8, 8, 8, 8};
    image->SetKind(ImageKind::Sliced);
    struct Case {
        glm::vec2 size;
        size_t pieces;
        glm::vec2 corner; // the lower left piece's upper right corner, from the lower left
    };
    // At a width of 16 the borders meet and the middle column is gone, which leaves 6 pieces; at 8
    // they are halved to 4. A height of 4 shrinks them to 2 in the same way.
    for (const Case& one :
         {Case{{100, 50}, 9, {8, 8}}, Case{{16, 50}, 6, {8, 8}}, Case{{8, 50}, 6, {4, 8}}, Case{{100, 4}, 6, {8, 2}}}) {
        const Mesh& mesh = Made(one.size);
        EXPECT_EQ(mesh.TriangleCount(), one.pieces * 2) << one.size.x;
        EXPECT_EQ(mesh.Vertices()[2].position, one.corner - glm::vec2(0, one.size.y)) << one.size.x;
        // A shrunken corner still shows its whole part of the picture, 8 / 32.
        EXPECT_EQ(mesh.Vertices()[2].uv, glm::vec2(0.25f, 0.25f));
        EXPECT_NEAR(Covered(mesh), one.size.x * one.size.y, 0.01);
    }
    image->SetFillsCentre(false);
    EXPECT_NEAR(Covered(Made({100, 50})), 100 * 50 - 84 * 34, 0.01);
}

TEST_F(ImageTest, TilesAreCutAtTheEnd)
{
    image->SetKind(ImageKind::Tiled);
    const Mesh& mesh = Made({70, 32});
    EXPECT_EQ(mesh.TriangleCount(), 6u);
    // Quads have four vertices, so number 10 is the upper right one of the third tile, which is 6
    // wide.
    EXPECT_EQ(mesh.Vertices()[10].position.x, 70);
    EXPECT_FLOAT_EQ(mesh.Vertices()[10].uv.x, 6.f / 32);
    EXPECT_LE(Made({1e6f, 1e6f}).TriangleCount(), 40000u); // however large the area is
}

TEST_F(ImageTest, FillsCoverTheirShare)
{
    image->SetKind(ImageKind::Filled);
    // At 0.125 and 0.625 the hand points exactly at a corner, where a point could be missed or
    // doubled.
    for (const ImageFill fill : {ImageFill::FromLeft, ImageFill::FromRight, ImageFill::FromBottom, ImageFill::FromTop,
                                 ImageFill::AroundClockwise, ImageFill::AroundCounterClockwise})
        for (const float amount : {0.f, 0.125f, 0.25f, 0.5f, 0.625f, 0.75f, 1.f}) {
            image->SetFill(fill);
            image->SetFillAmount(amount);
            EXPECT_NEAR(Covered(Made({40, 40})), 1600 * amount, 0.01) << int(fill) << " " << amount;
        }
    // The first eighth lies right of the top, the other way round left of it.
    image->SetFillAmount(0.1f);
    // The loop above ended with AroundCounterClockwise, which still holds here. The middle of the
    // box is at 20.
    for (const Vertex& vertex : Made({40, 40}).Vertices())
        EXPECT_LE(vertex.position.x, 20.001f);
    image->SetFill(ImageFill::AroundClockwise);
    for (const Vertex& vertex : Made({40, 40}).Vertices())
        EXPECT_GE(vertex.position.x, 19.999f);
}

} // namespace
