// A page that shows everything the interface layer draws and takes. Its pictures are made here, so it needs no files.
#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/scene_file.h"
#include "engine/gfx/material.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/mask.h"
#include "engine/ui/text.h"

#include <fmt/format.h>

#include <cmath>

namespace sample {
namespace {

using namespace engine;
using ui::Box;

constexpr glm::vec4 kWhite(1);
constexpr glm::vec4 kGold(0.99f, 0.86f, 0.45f, 1);
constexpr glm::vec4 kPale(0.78f, 0.82f, 0.9f, 1);
constexpr glm::vec4 kDark(0.05f, 0.06f, 0.1f, 1);

// ---- Pictures

// How much of a pixel lies inside a rounded rectangle around the picture's middle.
float Inside(glm::vec2 point, glm::vec2 halfSize, float radius)
{
    const glm::vec2 beyond = glm::abs(point) - halfSize + radius;
    const float distance = glm::length(glm::max(beyond, 0.f)) + std::min(std::max(beyond.x, beyond.y), 0.f) - radius;
    return glm::clamp(0.5f - distance, 0.f, 1.f);
}

template <class Colour>
std::shared_ptr<Sprite> Paint(const char* name, int side, Colour colour)
{
    Picture picture(glm::ivec2(side, side));
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            picture.At(x, y) = ToPixel(colour(glm::vec2(x, side - 1 - y) + 0.5f - float(side) / 2));
    return Sprite::FromTexture(Texture::Create(name, std::move(picture)));
}

std::shared_ptr<Sprite> PaintFrame()
{
    std::shared_ptr<Sprite> frame = Paint("frame", 48, [](glm::vec2 at) {
        const glm::vec4 edge = glm::mix(glm::vec4(0.45f, 0.33f, 0.16f, 1), kGold, (at.y + 24) / 48);
        const glm::vec4 ground(0.09f, 0.11f, 0.17f, 0.94f);
        const float outer = Inside(at, glm::vec2(23), 12), inner = Inside(at, glm::vec2(21), 10);
        glm::vec4 colour = glm::mix(edge, ground, inner);
        colour.a *= outer;
        return colour;
    });
    frame->border = {16, 16, 16, 16};
    return frame;
}

std::shared_ptr<Sprite> PaintGem()
{
    return Paint("gem", 64, [](glm::vec2 at) {
        const float light = glm::clamp(0.55f + (at.y - at.x) / 90, 0.f, 1.f);
        const float facet = std::fmod(std::atan2(at.y, at.x) + 7, 0.785f) > 0.39f ? 0.08f : 0.f;
        return glm::vec4(0.2f + facet, 0.45f * light + 0.25f + facet, 0.7f + 0.3f * light,
                         Inside(at, glm::vec2(30), 18));
    });
}

std::shared_ptr<Sprite> PaintTile()
{
    return Paint("tile", 24, [](glm::vec2 at) {
        const float line = std::max(Inside({at.x, at.y - 11.5f}, {12, 1}, 0), Inside({at.x - 11.5f, at.y}, {1, 12}, 0));
        return glm::mix(glm::vec4(0.2f, 0.3f, 0.28f, 1), glm::vec4(0.45f, 0.62f, 0.5f, 1), line);
    });
}

std::shared_ptr<Sprite> PaintDisc()
{
    return Paint("disc", 128, [](glm::vec2 at) { return glm::vec4(1, 1, 1, Inside(at, glm::vec2(63), 63)); });
}

// ---- Parts. Places are counted from the parent's upper left corner, downwards.

Box& Place(const char* name, Box& parent, float x, float y, float width, float height)
{
    Box& box = ui::Create(name, &parent);
    box.SetPosition({x, -y});
    box.SetSize({width, height});
    return box;
}

ui::Text& Write(Box& parent, float x, float y, float width, float height, const std::string& words, int size,
                const glm::vec4& colour = kPale, ui::Align align = ui::Align::UpperLeft)
{
    ui::Text& text = *Place("Text", parent, x, y, width, height).Owner().Add<ui::Text>();
    text.SetString(words);
    text.SetFontSize(size);
    text.SetColour(colour);
    text.SetAlign(align);
    text.isPointerTarget = false;
    return text;
}

void Outline(ui::Text& text, const glm::vec4& colour, float width)
{
    auto& outline = *text.Owner().Add<ui::Outline>();
    outline.SetColour(colour);
    outline.SetWidth(width);
}

ui::Image& Show(Box& box, const std::shared_ptr<Sprite>& picture, ui::ImageKind kind = ui::ImageKind::Simple)
{
    ui::Image& image = *box.Owner().Add<ui::Image>();
    image.SetPicture(picture);
    image.SetKind(kind);
    return image;
}

// Moves its object under the finger, within its parent.
class Slide : public Component, public ui::PointerHandler {
public:
    bool OnPress(const ui::PointerEvent&) override { return true; }
    void OnDrag(const ui::PointerEvent& event) override { MoveBy(event.movement.y); }
    bool OnScroll(const ui::PointerEvent& event) override
    {
        MoveBy(event.wheel * -20);
        return true;
    }

private:
    void MoveBy(float way)
    {
        Box& box = *ui::BoxOf(Owner());
        const float most = std::max(box.Size().y - box.Parent()->Size().y, 0.f);
        box.SetPosition({box.Position().x, glm::clamp(box.Position().y + way, 0.f, most)});
    }
};

class InterfaceScene : public Behaviour {
public:
    void OnStart() override
    {
        Shaders::RegisterFolder(Folders::Package() + "/shaders");
        Owner().Add<ui::InputModule>();
        m_frame = PaintFrame();
        m_gem = PaintGem();
        m_disc = PaintDisc();

        Box& root = ui::Create("Canvas");
        auto& canvas = *root.Owner().Add<ui::Canvas>();
        canvas.SetScaling(ui::Canvas::Scaling::Expand);
        canvas.SetCamera(Camera::Main());

        Write(root, 24, 12, 600, 32, "界面演示 · Interface", 24, kGold);
        m_counts = &Write(root, 656, 20, 600, 20, "", 14, kPale, ui::Align::UpperRight);

        ShowFrames(Panel(root, 0, 0, "Frames and tiles"));
        ShowFills(Panel(root, 1, 0, "Filled pictures"));
        ShowTexts(Panel(root, 2, 0, "Texts"));
        ShowMasks(Panel(root, 0, 1, "Masks in each other"));
        ShowFields(Panel(root, 1, 1, "Text fields"));
        ShowTurned(Panel(root, 2, 1, "Turned and cut"));
        ShowButtons(Panel(root, 0, 2, "Buttons and tweens"));
        ShowMaterials(Panel(root, 1, 2, "Materials and broken things"));
        ShowList(Panel(root, 2, 2, "A list to drag"));
        m_canvas = &canvas;
    }

    void OnFrame() override
    {
        const float time = float(std::fmod(Clock::Now() / 4, 1.0));
        for (const Ref<ui::Image>& image : m_filled)
            image->SetFillAmount(time);
        if (Clock::FrameCount() % 30 == 0) {
            const DrawCounts drawn = m_canvas->DrawnCounts();
            m_counts->SetString(fmt::format("{} parts in {} draw calls", drawn.items, drawn.drawCalls));
        }
    }

private:
    Box& Panel(Box& root, int column, int row, const char* title)
    {
        Box& panel = Place(title, root, 24 + float(column) * 414, 52 + float(row) * 220, 404, 210);
        Show(panel, m_frame, ui::ImageKind::Sliced);
        Write(panel, 16, 8, 370, 20, title, 14, kGold);
        return panel;
    }

    void ShowFrames(Box& panel)
    {
        Show(Place("Small", panel, 16, 36, 30, 30), m_frame, ui::ImageKind::Sliced);
        Show(Place("Wide", panel, 56, 36, 150, 30), m_frame, ui::ImageKind::Sliced);
        Show(Place("High", panel, 16, 76, 30, 118), m_frame, ui::ImageKind::Sliced);
        Place("Behind", panel, 72, 92, 118, 30).Owner().Add<ui::Image>()->SetColour({0.5f, 0.2f, 0.2f, 1});
        ui::Image& open = Show(Place("Open", panel, 56, 76, 150, 118), m_frame, ui::ImageKind::Sliced);
        open.SetFillsCentre(false);
        Show(Place("Tiled", panel, 216, 36, 172, 158), PaintTile(), ui::ImageKind::Tiled);
    }

    void ShowFills(Box& panel)
    {
        constexpr ui::ImageFill kFills[] = {ui::ImageFill::FromLeft,        ui::ImageFill::FromRight,
                                            ui::ImageFill::FromBottom,      ui::ImageFill::FromTop,
                                            ui::ImageFill::AroundClockwise, ui::ImageFill::AroundCounterClockwise};
        for (int i = 0; i < 6; ++i) {
            Box& place = Place("Gem", panel, 40 + float(i % 3) * 120, 38 + float(i / 3) * 82, 72, 72);
            Show(place, m_gem).SetColour({0.3f, 0.3f, 0.35f, 1});
            ui::Image& part = Show(Place("Part", place, 0, 0, 72, 72), m_gem, ui::ImageKind::Filled);
            part.SetFill(kFills[i]);
            m_filled.push_back(&part);
        }
    }

    void ShowTexts(Box& panel)
    {
        float y = 34;
        for (const int size : {12, 14, 18, 24, 32}) {
            Outline(Write(panel, 16, y, 200, float(size) * 1.4f, fmt::format("{} 龙腾四海 Aq", size), size, kWhite),
                    {0.55f, 0.1f, 0.05f, 1}, size > 20 ? 2 : 1);
            y += float(size) * 1.45f + 2;
        }
        ui::Text& wrapped =
            Write(panel, 236, 34, 152, 100, "文字在任意两个字符之间换行, and so do words in Latin letters.", 14);
        wrapped.SetWraps(true);
        wrapped.SetLineSpacing(1.1f);
        Write(panel, 236, 150, 152, 44, "right\nand middle", 14, kGold, ui::Align::MiddleRight);
    }

    void ShowMasks(Box& panel)
    {
        Box* inner = &panel;
        const float sides[] = {152, 120, 88};
        const glm::vec4 colours[] = {{0.25f, 0.3f, 0.5f, 1}, {0.3f, 0.45f, 0.4f, 1}, {0.6f, 0.4f, 0.25f, 1}};
        for (int i = 0; i < 3; ++i) {
            Box& disc = i == 0 ? Place("Disc", panel, 36, 42, sides[i], sides[i])
                               : Place("Disc", *inner, 24, 16, sides[i], sides[i]);
            Show(disc, m_disc).SetColour(colours[i]);
            disc.Owner().Add<ui::ShapeMask>();
            inner = &disc;
        }
        Outline(Write(*inner, -30, 30, 300, 40, "三重遮罩 three masks", 20, kWhite), kDark, 1);

        Box& hidden = Place("Hidden", panel, 236, 46, 140, 140);
        Show(hidden, m_disc);
        hidden.Owner().Add<ui::ShapeMask>()->SetShowsGraphic(false);
        Box& tiles = Place("Tiles", hidden, 0, 0, 140, 140);
        Show(tiles, PaintTile(), ui::ImageKind::Tiled);
        Write(tiles, 0, 0, 140, 140, "round", 28, kWhite, ui::Align::MiddleCentre);
    }

    ui::InputField& Field(Box& panel, const char* name, float y, float height, const std::string& words)
    {
        Write(panel, 16, y + 4, 80, 20, name, 14);
        Box& place = Place(name, panel, 96, y, 292, height);
        ui::Image& ground = *place.Owner().Add<ui::Image>();
        ground.SetColour({0.02f, 0.03f, 0.06f, 1});
        auto& field = *place.Owner().Add<ui::InputField>();
        ui::Text& text = Write(place, 6, 3, 280, height - 6, "", 16, kWhite);
        field.SetLabel(&text);
        field.SetString(words);
        return field;
    }

    void ShowFields(Box& panel)
    {
        Field(panel, "Name", 34, 28, "李白 Li Bai, who wrote more than fits into this line");
        Field(panel, "Password", 68, 28, "secret").SetMasked(true);
        Field(panel, "Amount", 102, 28, "1280").allowed = ui::Allowed::Digits;
        ui::InputField& poem = Field(panel, "Poem", 136, 60, "");
        poem.isMultiline = true;
        poem.SetString("床前明月光，疑是地上霜。\n举头望明月，低头思故乡。");
    }

    void ShowTurned(Box& panel)
    {
        Box& window = Place("Window", panel, 202, 116, 200, 100);
        window.SetPivot({0.5f, 0.5f});
        window.SetAngle(14);
        window.Owner().Add<ui::Image>()->SetColour({0.2f, 0.22f, 0.35f, 1});
        window.Owner().Add<ui::BoxMask>();
        for (int i = 0; i < 6; ++i)
            Write(window, -8, -6 + float(i) * 20, 260, 20, fmt::format("第{}行 line {} runs out of the window", i, i),
                  16);
        Show(Place("Gem", window, 160, 60, 64, 64), m_gem);
    }

    void ShowButtons(Box& panel)
    {
        Box& runner = Place("Runner", panel, 20, 140, 48, 48);
        Show(runner, m_gem).isPointerTarget = false;
        constexpr const char* kPlaces[] = {"Left", "Middle", "Right"};
        for (int i = 0; i < 3; ++i) {
            Box& place = Place(kPlaces[i], panel, 16 + float(i) * 126, 40, 116, 36);
            Show(place, m_frame, ui::ImageKind::Sliced);
            Write(place, 0, 0, 116, 36, kPlaces[i], 16, kWhite, ui::Align::MiddleCentre);
            place.Owner().Add<ui::Button>()->onClick = [&runner, i] { runner.SetPosition({20 + i * 155, -140}); };
        }
        Box& gone = Place("Gone", panel, 16, 88, 368, 30);
        Show(gone, m_frame, ui::ImageKind::Sliced);
        Write(gone, 0, 0, 368, 30, "This one goes away when it is pressed", 14, kPale, ui::Align::MiddleCentre);
        gone.Owner().Add<ui::Button>()->onClick = [&gone] { gone.Owner().DestroyNow(); };
    }

    void ShowMaterials(Box& panel)
    {
        const std::shared_ptr<Material> grey = Material::Create("UI/SpriteGray");
        const std::shared_ptr<Material> strong = Material::Create("UI/ColorAdjustEffect");
        strong->Set("_Brightness", 1.3f);
        strong->Set("_Saturation", 1.6f);
        strong->Set("_Contrast", 1.2f);
        Show(Place("Plain", panel, 16, 38, 64, 64), m_gem);
        Show(Place("Grey", panel, 92, 38, 64, 64), m_gem).SetMaterial(grey);
        Show(Place("Strong", panel, 168, 38, 64, 64), m_gem).SetMaterial(strong);
        Box& faded = Place("Faded", panel, 244, 38, 64, 64);
        Show(faded, m_gem);
        faded.SetAlpha(0.35f);

        // What is missing is seen and told, and harms nothing.
        Shaders::Register("Sample/Broken", "this is no shader");
        Show(Place("Broken shader", panel, 320, 38, 64, 64), m_gem).SetMaterial(Material::Create("Sample/Broken"));
        Place("Broken picture", panel, 16, 116, 64, 64)
            .Owner()
            .Add<ui::TextureImage>()
            ->SetTexture(Texture::FromFile("broken.png", "\x89PNG\r\n\x1a\n and then nothing"));
        Write(panel, 92, 116, 290, 64, "A broken picture, and a character\nthat no font has: \xf3\xb0\x80\x80 here.",
              14);
    }

    void ShowList(Box& panel)
    {
        Box& window = Place("Window", panel, 16, 34, 372, 160);
        window.Owner().Add<ui::BoxMask>();
        Box& list = Place("List", window, 0, 0, 372, 40 * 26);
        list.Owner().Add<ui::Image>()->SetColour({0, 0, 0, 0.3f});
        list.Owner().Add<Slide>();
        for (int i = 0; i < 40; ++i) {
            Box& row = Place("Row", list, 0, float(i) * 26, 372, 25);
            row.Owner().Add<ui::Image>()->SetColour({0.2f, 0.24f, 0.34f, i % 2 ? 0.8f : 0.5f});
            Show(Place("Gem", row, 4, 2, 21, 21), m_gem);
            Write(row, 34, 0, 300, 25, fmt::format("物品 {} item", i + 1), 15, kWhite, ui::Align::MiddleLeft);
        }
    }

    std::shared_ptr<Sprite> m_frame, m_gem, m_disc;
    std::vector<Ref<ui::Image>> m_filled;
    ui::Text* m_counts = nullptr;
    ui::Canvas* m_canvas = nullptr;
};
ENGINE_COMPONENT(InterfaceScene)

} // namespace
} // namespace sample
