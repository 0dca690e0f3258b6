// Flat figures with bones, for windows: a paper crane that flies.
#include "sample/content/commands.h"
#include "sample/content/painter.h"
#include "sample/content/resources.h"

#include <algorithm>

namespace sample {
namespace {

// A folded sheet: light on one side of the fold, shade on the other.
engine::Picture Sheet(glm::ivec2 size, std::vector<vec2> light, std::vector<vec2> shade, uint32_t colour)
{
    Painter to(size);
    to.Fill(Polygon(std::move(light)), Plain(Colour(colour)));
    to.Fill(Polygon(std::move(shade)), Plain(Colour(colour) * vec4(0.78f, 0.76f, 0.84f, 1)));
    return std::move(to.picture);
}

constexpr const char* kCrane = R"({
"bones": [
    {"name": "middle"},
    {"name": "wing", "parent": "middle", "x": 4, "y": 12},
    {"name": "far wing", "parent": "middle", "x": 10, "y": 12},
    {"name": "neck", "parent": "middle", "x": 46, "y": 6, "turn": 8},
    {"name": "tail", "parent": "middle", "x": -44, "y": 6}],
"slots": [
    {"name": "far wing", "bone": "far wing", "picture": "far wing"},
    {"name": "tail", "bone": "tail", "picture": "tail"},
    {"name": "neck", "bone": "neck", "picture": "neck"},
    {"name": "body", "bone": "middle", "picture": "body"},
    {"name": "wing", "bone": "wing", "picture": "wing"}],
"skins": {
    "default": {"body": {}, "neck": {"x": 26, "y": 26}, "tail": {"x": -26, "y": 20}, "wing": {"x": -12, "y": 58},
                "far wing": {"region": "wing", "x": 0, "y": 52, "scale": [0.9, 0.9]}},
    "red": {"wing": {"region": "wing-red", "x": -12, "y": 58},
            "far wing": {"region": "wing-red", "x": 0, "y": 52, "scale": [0.9, 0.9]}}},
"animations": {
    "rest": {"seconds": 2.4, "bones": {"wing": {"scale": [[0, 1, 0.35], [1.2, 1, 0.42], [2.4, 1, 0.35]]},
        "far wing": {"scale": [[0, 1, 0.3], [1.2, 1, 0.38], [2.4, 1, 0.3]]},
        "neck": {"turn": [[0, 0], [1.2, -6], [2.4, 0]]}}},
    "fly": {"seconds": 0.8, "bones": {
        "wing": {"scale": [[0, 1, 1], [0.4, 1, -0.7], [0.8, 1, 1]], "turn": [[0, 6], [0.4, -8], [0.8, 6]]},
        "far wing": {"scale": [[0, 1, 1], [0.4, 1, -0.7], [0.8, 1, 1]]},
        "middle": {"move": [[0, 0, 0], [0.4, 0, 14], [0.8, 0, 0]]},
        "tail": {"turn": [[0, 0], [0.4, 5], [0.8, 0]]}}, "events": [[0.4, "flap"]]}}})";

void AddFigures(const std::string&, const std::string&)
{
    constexpr uint32_t kPaper = 0xfbf1dc, kRed = 0xe2624c;
    const auto wing = [](uint32_t colour) {
        return Sheet({100, 120}, {{-46, -58}, {46, -58}, {-8, 58}}, {{2, -58}, {46, -58}, {-8, 58}}, colour);
    };
    const std::pair<std::string, engine::Picture> parts[] = {
        {"body", Sheet({120, 50}, {{-56, 0}, {0, 22}, {56, 0}, {0, -20}}, {{-56, 0}, {56, 0}, {0, -20}}, kPaper)},
        {"neck", Sheet({64, 64}, {{-30, -28}, {-12, -30}, {18, 28}, {30, 12}, {14, 30}},
                       {{-20, -29}, {-12, -30}, {18, 28}}, kPaper)},
        {"tail", Sheet({64, 56}, {{28, -24}, {10, -26}, {-30, 26}}, {{20, -25}, {10, -26}, {-30, 26}}, kPaper)},
        {"wing", wing(kPaper)},
        {"wing-red", wing(kRed)},
    };
    constexpr int kSide = 256;
    engine::Picture page({kSide, kSide});
    std::string text = "\ncrane.png\nsize 256 256\n";
    glm::ivec2 at(0);
    int row = 0;
    for (const auto& [name, picture] : parts) {
        if (at.x + picture.Size().x > kSide)
            at = {0, at.y + row};
        row = std::max(row, picture.Size().y);
        for (int y = 0; y < picture.Size().y; ++y)
            std::copy_n(picture.Row(y), picture.Size().x, page.Row(at.y + y) + at.x);
        text += name + " " + std::to_string(at.x) + " " + std::to_string(at.y) + " " +
                std::to_string(picture.Size().x) + " " + std::to_string(picture.Size().y) + "\n";
        at.x += picture.Size().x;
    }
    Resources& all = Resources::The();
    all.AddAsset("figures.enc", "figures/crane.png", page.EncodePng());
    all.AddAsset("figures.enc", "figures/crane.json", kCrane);
    all.AddAsset("figures.enc", "figures/crane.pages", text);
    all.Install("figures.enc");
}
const ContentStep s_figures{157, "flat figures", AddFigures};

} // namespace
} // namespace sample
