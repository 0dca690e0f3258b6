// Fonts, shaders and a small scene.
#include "common/json.h"
#include "sample/content/commands.h"
#include "sample/content/files.h"
#include "sample/content/model_file.h"
#include "sample/content/resources.h"

#include <cmath>
#include <filesystem>

namespace fs = std::filesystem;

namespace sample {
namespace {

// ---- Shaders: one bundle, each under its path without the ending

void AddShaders(const std::string& sources, const std::string&)
{
    Resources& all = Resources::The();
    const fs::path folder = sources + "/shaders";
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
        if (entry.path().extension() == ".glsl")
            all.AddAsset("shaders.enc",
                         fs::relative(entry.path(), folder).replace_extension(".shader").generic_string(),
                         ReadOrThrow(entry.path()));
    all.Install("shaders.enc");
}
const ContentStep s_shaders{110, "shaders", AddShaders};

// ---- Fonts

uint32_t Big(const std::string& bytes, size_t at, int size = 4)
{
    uint32_t number = 0;
    for (int i = 0; i < size; ++i)
        number = number << 8 | uint8_t(bytes.at(at + size_t(i)));
    return number;
}

void PutBig(std::string& bytes, uint32_t number, int size = 4)
{
    while (size-- > 0)
        bytes += char(number >> 8 * size);
}

// Windows count with characters that fill their line. The font's own lines leave room for taller scripts, so its
// measures become those of the character's square, with a fifth of it between the lines.
void TightenLines(const std::string& tag, std::string& tables, size_t table, uint32_t square)
{
    const size_t measures = tag == "hhea" ? 4 : tag == "OS/2" ? 68 : 0;
    if (measures == 0)
        return;
    std::string tight;
    PutBig(tight, square * 88 / 100, 2);
    PutBig(tight, -(square * 12 / 100), 2);
    PutBig(tight, square / 5, 2);
    tables.replace(table + measures, tight.size(), tight);
}

// One font out of a collection: the file gets only its own tables.
std::string FontOf(const std::string& collection, size_t index)
{
    const size_t head = Big(collection, 12 + 4 * index);
    const uint32_t count = Big(collection, head + 4, 2);
    std::string font = collection.substr(head, 12), tables;
    for (uint32_t i = 0; i < count; ++i) {
        const size_t row = head + 12 + 16 * i, from = Big(collection, row + 8), size = Big(collection, row + 12);
        font += collection.substr(row, 8);
        PutBig(font, uint32_t(12 + 16 * count + tables.size()));
        PutBig(font, uint32_t(size));
        tables += collection.substr(from, size);
        TightenLines(collection.substr(row, 4), tables, tables.size() - size, 1000);
        tables.resize((tables.size() + 3) / 4 * 4);
    }
    return font + tables;
}

void AddFonts(const std::string&, const std::string& out)
{
    constexpr size_t kSimplifiedChinese = 2; // in the collection's order
    Resources& all = Resources::The();
    const std::string chinese =
        FontOf(ReadOrThrow("/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc"), kSimplifiedChinese);
    // The one that is there before any bundle.
    WriteOrThrow(out + "/package/fonts/default.otf", chinese);
    all.AddAsset("font.enc", "MSyahei.ttf", chinese);
    all.AddName("MSyahei.ttf", "SourceHanSans.ttf");
    all.AddName("MSyahei.ttf", "DroidSans.ttf");
    all.Install("font.enc");
}
const ContentStep s_fonts{120, "fonts", AddFonts};

// ---- Scenes and objects: binary glTF, nodes only until there are meshes

std::string Gltf(const nlohmann::ordered_json& nodes, const std::vector<int>& roots)
{
    std::string text = nlohmann::ordered_json{
        {"asset", {{"version", "2.0"}}},
        {"scene", 0},
        {"scenes", {{{"nodes", roots}}}},
        {"nodes", nodes}}.dump();
    text.resize((text.size() + 3) / 4 * 4, ' ');
    std::string file = "glTF";
    const auto put = [&](size_t number) {
        const uint32_t small = uint32_t(number); // the machine's order is the file's
        file.append(reinterpret_cast<const char*>(&small), 4);
    };
    put(2);
    put(20 + text.size());
    put(text.size());
    return file + "JSON" + text;
}

// Below those whose own isn't reckoned. It fades towards its rim.
std::string PlainShadow()
{
    constexpr int kCorners = 24;
    Solid disc;
    for (int i = 0; i <= kCorners; ++i) {
        const float turn = 6.2831853f * float(i) / kCorners;
        engine::ModelVertex& vertex = disc.vertices.emplace_back();
        vertex.position = i == kCorners ? glm::vec3(0) : glm::vec3(std::cos(turn), 0, std::sin(turn)) * 0.55f;
        vertex.normal = {0, 1, 0};
        vertex.colour = {0, 0, 0, uint8_t(i == kCorners ? 150 : 0)};
        if (i < kCorners)
            disc.indices.insert(disc.indices.end(), {uint32_t(kCorners), uint32_t((i + 1) % kCorners), uint32_t(i)});
    }
    ModelFile file;
    const int root = file.AddNode("Shadow");
    file.Extras(root)["layer"] = 28;
    file.Draw(root, disc, {.shader = "Scene/rjGroundCover", .values = {{"_Queue", 2030}}}); // over all paving
    return file.Bytes();
}

void AddScenes(const std::string&, const std::string&)
{
    Resources& all = Resources::The();
    all.AddAsset("00/0000000001.enc", "0000000001.scene",
                 Gltf({{{"name", "Scene"}, {"children", {1, 2}}},
                       {{"name", "Terrain"}, {"extras", {{"layer", 21}}}},
                       {{"name", "Lantern"}, {"translation", {4, 1.5, -6}}, {"extras", {{"layer", 22}}}},
                       {{"name", "ScenePersistent"}, {"extras", {{"active", false}}}}},
                      {0, 3}));
    all.AddDependency("00/0000000001.enc", "shadows.enc");
    // Where clients are that draw nothing.
    all.AddAsset("00/0000000998.enc", "0000000998.scene", Gltf({{{"name", "Scene"}}}, {0}));
    all.Install("00/0000000998.enc");
    // The mirrors are asked for this one to see whether they are there.
    all.AddAsset("shadows.enc", "Shadow.prefab", PlainShadow());
    all.Install("shadows.enc");
}
const ContentStep s_scenes{140, "scenes", AddScenes};

} // namespace
} // namespace sample
