// Boxes, graphics and canvases: where things are, what is made anew and what the picture shows.
#include "engine/ui/canvas.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/gfx/surface.h"
#include "engine/ui/image.h"
#include "engine/ui/mask.h"
#include "engine/ui/text.h"

#include <gmock/gmock.h>

#include <random>

namespace engine {

static void PrintTo(const Pixel& pixel, std::ostream* out)
{
    *out << fmt::format("({}, {}, {}, {})", pixel.r, pixel.g, pixel.b, pixel.a);
}

} // namespace engine

using namespace engine;
using namespace engine::ui;

namespace {

constexpr Pixel kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255}, kBlue{0, 0, 255, 255}, kBlack{0, 0, 0, 255};
constexpr glm::vec4 kRedLight(1, 0, 0, 1), kGreenLight(0, 1, 0, 1), kBlueLight(0, 0, 1, 1);

struct CanvasTest : testing::Test {
    CanvasTest()
    {
        Clock::SetStep(20);
        Screen::Report({200, 100}, {200, 100}, 96);
        root = &Create("canvas");
        canvas = root->Owner().Add<Canvas>();
    }
    ~CanvasTest() override { World::End(); }

    // (x, y) from the parent's upper left corner.
    static Box& Put(Box& parent, float x, float y, float width, float height)
    {
        Box& box = Create("box", &parent);
        box.SetPosition({x, -y});
        box.SetSize({width, height});
        return box;
    }
    static Box& Paint(Box& parent, float x, float y, float width, float height, const glm::vec4& colour)
    {
        Box& box = Put(parent, x, y, width, height);
        box.Owner().Add<Image>()->SetColour(colour);
        return box;
    }
    Canvas::Counts Frame()
    {
        canvas->counts = {};
        World::The().Frame();
        return canvas->counts;
    }

    Box* root;
    Canvas* canvas;
};

TEST_F(CanvasTest, BoxesHangOnTheirParents)
{
    Box& parent = Put(*root, 20, 10, 100, 60); // its lower left corner is at (20, 30) of the canvas
    struct Case {
        const char* name;
        std::function<void(Box&)> arrange;
        Rect place;
    };
    const Case cases[] = {
        {"upper left at first", [](Box& box) { box.SetPosition({5, -5}); }, {{25, 65}, {45, 85}}},
        {"a new pivot moves the box", [](Box& box) { box.SetPivot({0.5f, 0.5f}); }, {{10, 80}, {30, 100}}},
        {"anchor in the middle",
         [](Box& box) {
             box.SetPivot({0.5f, 0.5f});
             box.SetAnchor({0.5f, 0.5f});
         },
         {{60, 50}, {80, 70}}},
        {"local position counts from the parent's pivot",
         [](Box& box) { box.SetLocalPosition({10, -10}); },
         {{30, 60}, {50, 80}}},
        {"fills its parent", [](Box& box) { box.FillParent(5); }, {{25, 35}, {115, 85}}},
        {"fills it with another pivot",
         [](Box& box) {
             box.SetPivot({0.5f, 1});
             box.FillParent(5);
         },
         {{25, 35}, {115, 85}}},
        {"scaled about its pivot", [](Box& box) { box.SetScale({2, 0.5f}); }, {{20, 80}, {60, 90}}},
        {"a quarter turned", [](Box& box) { box.SetAngle(90); }, {{20, 90}, {40, 110}}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        Box& box = Put(parent, 0, 0, 20, 20);
        one.arrange(box);
        const Rect place = box.ToCanvas().Around(box.Area());
        EXPECT_LT(glm::length(place.min - one.place.min) + glm::length(place.max - one.place.max), 0.001f)
            << place.min.x << " " << place.min.y << " " << place.max.x << " " << place.max.y;
        glm::vec2 pixel, back;
        ASSERT_TRUE(box.ToScreen({3, -4}, pixel) && box.FromScreen(pixel, back));
        EXPECT_LT(glm::length(back - glm::vec2(3, -4)), 0.001f);
        box.Owner().DestroyNow();
    }
    Box& child = Put(parent, 0, 0, 0, 0);
    child.FillParent();
    parent.SetSize({50, 40});
    EXPECT_EQ(child.Size(), glm::vec2(50, 40));
    EXPECT_EQ(root->Size(), glm::vec2(200, 100));
}

TEST_F(CanvasTest, UnitsFollowTheScreen)
{
    canvas->SetScaling(Canvas::Scaling::Expand, {1280, 720});
    struct Case {
        glm::ivec2 pixels;
        glm::vec2 units;
    };
    for (const Case& one : {Case{{1280, 720}, {1280, 720}}, Case{{2340, 1080}, {1560, 720}},
                            Case{{1024, 768}, {1280, 960}}, Case{{0, 0}, {1280, 960}}}) {
        Screen::Report(one.pixels, one.pixels, 96);
        Frame();
        EXPECT_LT(glm::length(canvas->Size() - one.units), 0.01f) << one.pixels.x;
    }
}

TEST_F(CanvasTest, OnlyWhatChangedIsMadeAnew)
{
    std::vector<Box*> boxes;
    std::vector<Text*> texts;
    for (int i = 0; i < 50; ++i) {
        boxes.push_back(&Paint(*root, float(i) * 2, 0, 2, 2, kRedLight));
        texts.push_back(Put(*boxes.back(), 0, 0, 20, 10).Owner().Add<Text>());
        texts.back()->SetString("国家");
    }
    Canvas::Counts counts = Frame();
    EXPECT_EQ(counts.meshes, 100);
    struct Case {
        const char* name;
        std::function<void()> change;
        int meshes, boxes, orderings, arrangings;
    };
    std::shared_ptr<Material> material = Material::Create("UI/SpriteGray");
    const Case cases[] = {
        {"idle", [] {}, 0, 0, 0, 0},
        {"equal values",
         [&] {
             boxes[3]->SetPosition(boxes[3]->Position());
             boxes[3]->SetSize({2, 2});
             texts[3]->SetString("国家");
             texts[3]->SetFontSize(texts[3]->FontSize());
         },
         0, 0, 0, 0},
        {"the canvas's own size", [&] { root->SetSize({1, 2}); }, 0, 0, 0, 0},
        {"moved", [&] { boxes[3]->SetPosition({50, -50}); }, 0, 2, 0, 1},
        {"faded and turned",
         [&] {
             boxes[3]->SetAlpha(0.5f);
             boxes[3]->SetAngle(10);
         },
         0, 2, 0, 1},
        {"resized", [&] { boxes[3]->SetSize({3, 3}); }, 1, 2, 0, 1},
        {"written", [&] { texts[3]->SetString("国"); }, 1, 0, 0, 1},
        {"coloured twice",
         [&] {
             texts[3]->SetColour(kBlueLight);
             texts[3]->SetColour(kGreenLight);
         },
         1, 0, 0, 1},
        {"another material", [&] { texts[3]->SetMaterial(material); }, 0, 0, 0, 1},
        {"graphic switched off", [&] { texts[3]->SetEnabled(false); }, 0, 0, 0, 1},
        {"written while off", [&] { texts[3]->SetString("家"); }, 0, 0, 0, 1},
        {"and on again", [&] { texts[3]->SetEnabled(true); }, 1, 0, 0, 1},
        {"hidden", [&] { boxes[3]->Owner().SetActive(false); }, 0, 0, 1, 1},
        {"changed while hidden", [&] { texts[3]->SetString("国国"); }, 0, 0, 0, 0},
        {"shown", [&] { boxes[3]->Owner().SetActive(true); }, 1, 2, 1, 1},
        {"to the front", [&] { boxes[3]->Owner().SetSiblingIndex(99); }, 0, 2, 1, 1},
        {"gone", [&] { boxes[3]->Owner().DestroyNow(); }, 0, 0, 1, 1},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        one.change();
        counts = Frame();
        EXPECT_EQ(counts.meshes, one.meshes);
        EXPECT_EQ(counts.placedBoxes, one.boxes);
        EXPECT_EQ(counts.orderings, one.orderings);
        EXPECT_EQ(counts.arrangings, one.arrangings);
        EXPECT_EQ(Frame().arrangings, 0);
    }
}

TEST_F(CanvasTest, TextsFollowTheirCharactersThroughTheTexture)
{
    Text* texts[3]; // seen, hidden and on another canvas
    for (Text*& text : texts) {
        text = Put(*root, 0, 0, 50, 20).Owner().Add<Text>();
        text->SetString("国");
    }
    Frame();
    texts[1]->Owner().SetActive(false);
    Box& otherRoot = Create("other canvas");
    otherRoot.Owner().Add<Canvas>()->SetScaling(Canvas::Scaling::Expand, {100, 50});
    texts[2]->Owner().SetParent(&otherRoot.Owner());
    const uint32_t version = GlyphAtlas::Version();
    for (char32_t character = U'一'; GlyphAtlas::Version() == version; ++character)
        Font::Default()->GlyphOf(character, 300);
    Frame();
    texts[1]->Owner().SetActive(true);
    Frame();
    for (int i = 0; i < 3; ++i) {
        const Glyph glyph = Font::Default()->GlyphOf(U'国', texts[i]->FontSize(), i == 2 ? 2.f : 1.f);
        EXPECT_EQ(texts[i]->DrawnMesh().Vertices()[0].uv, glyph.uvFrom) << i;
    }
}

// Adds one unit to the right of each corner; logs its turn.
struct Widen : MeshEffect {
    std::string& turns;
    char name;
    Widen(std::string& turns, char name) : turns(turns), name(name) {}
    void ChangeMesh(Mesh& mesh) override
    {
        turns += name;
        for (Vertex& vertex : mesh.Vertices())
            vertex.position.x += 1;
    }
};

TEST_F(CanvasTest, MeshEffectsWorkInTheOrderOfAdding)
{
    std::string turns;
    Box& box = Paint(*root, 0, 0, 10, 10, kRedLight);
    Widen* first = box.Owner().Add<Widen>(turns, 'a');
    box.Owner().Add<Widen>(turns, 'b');
    Frame();
    EXPECT_EQ(turns, "ab");
    EXPECT_EQ(box.Graphics()[0]->DrawnMesh().Vertices()[0].position.x, 2);
    first->SetEnabled(false);
    Frame();
    EXPECT_EQ(turns, "abb");
    EXPECT_EQ(box.Graphics()[0]->DrawnMesh().Vertices()[0].position.x, 1);
}

struct PictureTest : CanvasTest {
    Picture Shown()
    {
        World::The().Frame();
        surface->Present();
        return surface->ReadPixels();
    }
    static Pixel At(const Picture& picture, int x, int y) { return picture.At(x, y); } // from the upper left corner

    std::unique_ptr<Surface> surface = Surface::Offscreen({200, 100});
};

TEST_F(PictureTest, LaterSiblingsLieAboveAndChildrenAboveTheirParents)
{
    Box& red = Paint(*root, 0, 0, 50, 50, kRedLight);
    Paint(red, 0, 0, 20, 20, kGreenLight);
    Box& blue = Paint(*root, 10, 10, 50, 50, kBlueLight);
    Picture shown = Shown();
    EXPECT_EQ(At(shown, 5, 5), kGreen);
    EXPECT_EQ(At(shown, 5, 30), kRed);
    EXPECT_EQ(At(shown, 15, 15), kBlue);
    blue.Owner().SetSiblingIndex(0);
    EXPECT_EQ(At(Shown(), 15, 15), kGreen);
    red.SetAlpha(0);
    shown = Shown();
    EXPECT_EQ(At(shown, 15, 15), kBlue);
    EXPECT_EQ(At(shown, 5, 5), kBlack);
}

TEST_F(PictureTest, AnOutlineLeavesAloneWhatItDoesntWorkOn)
{
    struct Plain : Graphic {
        bool TakesEffects() const override { return false; }
    };
    Box& box = Put(*root, 0, 0, 50, 50);
    box.Owner().Add<Plain>()->SetColour(kRedLight);
    box.Owner().Add<Outline>();
    EXPECT_EQ(At(Shown(), 5, 5), kRed);
    box.Owner().SetActive(false);
    box.Owner().SetActive(true);
    EXPECT_EQ(At(Shown(), 5, 5), kRed);
}

TEST_F(PictureTest, MasksCutWhatLiesBelowThem)
{
    // A triangle over the lower left half of the picture.
    Picture half({64, 64});
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x <= y; ++x)
            half.At(x, y) = {255, 255, 255, 255};
    const std::shared_ptr<Sprite> shape = Sprite::FromTexture(Texture::Create("half", half));

    Box& straight = Put(*root, 10, 10, 40, 40);
    straight.Owner().Add<BoxMask>();
    Paint(straight, -10, -10, 100, 100, kRedLight);

    Box& shaped = Paint(*root, 100, 10, 80, 80, kGreenLight);
    static_cast<Image*>(shaped.Graphics()[0])->SetPicture(shape);
    auto* mask = shaped.Owner().Add<ShapeMask>();
    Box& inner = Put(shaped, 0, 0, 80, 60);
    inner.Owner().Add<BoxMask>();
    Paint(inner, 20, 0, 100, 100, kRedLight);

    Picture shown = Shown();
    EXPECT_EQ(At(shown, 5, 5), kBlack);
    EXPECT_EQ(At(shown, 12, 12), kRed);
    EXPECT_EQ(At(shown, 48, 48), kRed);
    EXPECT_EQ(At(shown, 52, 30), kBlack);
    EXPECT_EQ(At(shown, 110, 50), kGreen); // the mask's own picture
    EXPECT_EQ(At(shown, 125, 60), kRed);
    EXPECT_EQ(At(shown, 170, 30), kBlack); // outside the shape
    EXPECT_EQ(At(shown, 130, 85), kGreen); // below the inner box

    mask->SetShowsGraphic(false);
    shown = Shown();
    EXPECT_EQ(At(shown, 110, 50), kBlack);
    EXPECT_EQ(At(shown, 125, 60), kRed);
    EXPECT_EQ(At(shown, 170, 30), kBlack);

    straight.SetAngle(45); // about its upper left corner
    shown = Shown();
    EXPECT_EQ(At(shown, 12, 40), kBlack);
    EXPECT_EQ(At(shown, 30, 12), kRed);
}

// Whatever changes in whatever order, the picture is the one that a fresh start would give.
TEST_F(PictureTest, ChangesAddUpToTheRightPicture)
{
    std::mt19937 random(7);
    const auto pick = [&](int count) { return int(random() % unsigned(count)); };
    std::vector<Box*> boxes{root};
    const auto colour = [&] { return glm::vec4(pick(2), pick(2), 1, 1); };
    const auto forget = [&](Box* gone) {
        std::erase_if(boxes, [&](const Box* box) {
            while (box && box != gone)
                box = box->Parent();
            return box;
        });
    };
    for (int round = 0; round < 60; ++round) {
        for (int change = 0; change < 12; ++change) {
            Box& box = *boxes[size_t(pick(int(boxes.size())))];
            if (boxes.size() < 30 && pick(3) == 0) {
                boxes.push_back(
                    &Paint(box, float(pick(60)), float(pick(30)), float(pick(90)), float(pick(60)), colour()));
                continue;
            }
            if (&box == root)
                continue;
            Graphic& graphic = *box.Owner().Get<Image>();
            Box& other = *boxes[size_t(pick(int(boxes.size())))];
            switch (pick(12)) {
            case 0:
                forget(&box);
                box.Owner().DestroyNow();
                break;
            case 1:
                forget(&box);
                box.Owner().Destroy();
                break;
            case 2:
                if (!other.Owner().Path().starts_with(box.Owner().Path())) // under itself is refused, loudly
                    box.Owner().SetParent(&other.Owner());
                break;
            case 3:
                box.Owner().SetSiblingIndex(size_t(pick(5)));
                break;
            case 4:
                box.Owner().SetActive(!box.Owner().IsActive());
                break;
            case 5:
                graphic.SetEnabled(!graphic.IsEnabled());
                break;
            case 6:
                graphic.SetColour(colour());
                break;
            case 7:
                box.SetPosition({pick(50), -pick(50)});
                break;
            case 8:
                box.SetSize({pick(90), pick(60)});
                break;
            case 9:
                box.SetAlpha(float(pick(3)) / 2);
                break;
            case 10:
                box.FillParent(3);
                break;
            case 11:
                if (auto* mask = box.Owner().Get<BoxMask>())
                    mask->SetEnabled(!mask->IsEnabled());
                else
                    box.Owner().Add<BoxMask>();
                break;
            }
        }
        Shown(); // at its end some go
        const Picture grown = Shown();
        root->Owner().SetActive(false);
        Shown();
        root->Owner().SetActive(true);
        for (Box* box : boxes)
            for (Graphic* graphic : box->Graphics())
                graphic->MeshChanged();
        ASSERT_EQ(grown.Difference(Shown(), 0), 0) << round;
    }
}

TEST_F(PictureTest, CamerasDrawTheCanvasesThatTheySee)
{
    GameObject* eye = GameObject::Create("eye");
    auto* camera = eye->Add<Camera>();
    camera->layers = 1 << 5;
    camera->background = {0, 0, 1, 1};
    canvas->SetCamera(camera);
    Paint(*root, 0, 0, 20, 20, kRedLight);
    EXPECT_EQ(At(Shown(), 5, 5), kBlue); // another layer
    root->Owner().SetLayerOfAll(5);
    EXPECT_EQ(At(Shown(), 5, 5), kRed);

    // Once, into a target of its own size, while the camera is off.
    camera->SetEnabled(false);
    camera->target = RenderTarget::Temporary({40, 30});
    camera->Render();
    const Picture taken = camera->target->ReadPixels();
    EXPECT_EQ(taken.Size(), glm::ivec2(40, 30));
    EXPECT_EQ(taken.At(5, 5), kRed);
    EXPECT_EQ(taken.At(35, 25), kBlue);
    EXPECT_EQ(canvas->Size(), glm::vec2(40, 30));
}

} // namespace
