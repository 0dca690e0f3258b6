// Fonts, shaders, sounds and a small scene.
#include "sample/content/commands.h"
#include "sample/content/resources.h"

#include "common/file.h"

#include <nlohmann/json.hpp>
#include <vorbis/vorbisenc.h>

#include <cmath>
#include <cstring>
#include <filesystem>
#include <stdexcept>

namespace fs = std::filesystem;

namespace sample {
namespace {

std::string Read(const std::string& path)
{
    std::optional<std::string> bytes = common::ReadFile(path);
    if (!bytes)
        throw std::runtime_error(path + " can't be read");
    return std::move(*bytes);
}

// ---- Shaders: one bundle, each under its path without the ending

void AddShaders(const std::string& sources, const std::string&)
{
    Resources& all = Resources::The();
    const fs::path folder = sources + "/shaders";
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
        if (entry.path().extension() == ".glsl")
            all.AddAsset("shaders.enc",
                         fs::relative(entry.path(), folder).replace_extension(".shader").generic_string(),
                         Read(entry.path()));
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
    constexpr size_t SimplifiedChinese = 2; // in the collection's order
    Resources& all = Resources::The();
    const std::string chinese =
        FontOf(Read("/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc"), SimplifiedChinese);
    // The one that is there before any bundle.
    if (!common::ReplaceFile(out + "/package/fonts/default.otf", chinese))
        throw std::runtime_error("the default font can't be written");
    all.AddAsset("font.enc", "MSyahei.ttf", chinese);
    all.AddName("MSyahei.ttf", "SourceHanSans.ttf");
    all.AddName("MSyahei.ttf", "DroidSans.ttf");
    all.Install("font.enc");
}
const ContentStep s_fonts{120, "fonts", AddFonts};

// ---- Sounds

constexpr int Rate = 44100;

std::string Vorbis(const std::vector<float>& samples)
{
    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, 1, Rate, 0.4f) != 0)
        throw std::runtime_error("the sound encoder refuses its settings");
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);

    std::string file;
    const auto take = [&](bool all) {
        ogg_page page;
        while (all ? ogg_stream_flush(&stream, &page) : ogg_stream_pageout(&stream, &page)) {
            file.append(reinterpret_cast<char*>(page.header), size_t(page.header_len));
            file.append(reinterpret_cast<char*>(page.body), size_t(page.body_len));
        }
    };
    ogg_packet heads[3];
    vorbis_analysis_headerout(&state, &comment, &heads[0], &heads[1], &heads[2]);
    for (ogg_packet& head : heads)
        ogg_stream_packetin(&stream, &head);
    take(true);

    const auto drain = [&] {
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&state, &packet);)
                ogg_stream_packetin(&stream, &packet);
            take(false);
        }
    };
    for (size_t at = 0; at < samples.size(); at += 1024) {
        const size_t count = std::min<size_t>(1024, samples.size() - at);
        std::memcpy(vorbis_analysis_buffer(&state, int(count))[0], samples.data() + at, count * sizeof(float));
        vorbis_analysis_wrote(&state, int(count));
        drain();
    }
    vorbis_analysis_wrote(&state, 0);
    drain();
    take(true);
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return file;
}

// A plucked string or bell: it begins at `at` seconds and dies away.
void Pluck(std::vector<float>& samples, double at, double pitch, double loudness, double seconds)
{
    const size_t from = size_t(at * Rate), length = size_t(seconds * 5 * Rate);
    samples.resize(std::max(samples.size(), from + length));
    for (size_t i = 0; i < length; ++i) {
        const double time = double(i) / Rate, turn = 2 * M_PI * pitch * time;
        double sum = 0;
        for (int part = 1; part <= 5; ++part)
            sum += std::sin(turn * part * (1 + 0.0004 * part * part)) * std::exp(-time / seconds * part) / part;
        samples[from + i] += float(sum * loudness * std::min(1.0, time * 400));
    }
}

void AddSounds(const std::string&, const std::string&)
{
    Resources& all = Resources::The();
    std::vector<float> press;
    Pluck(press, 0, 1174.7, 0.25, 0.05);
    Pluck(press, 0.03, 1760, 0.2, 0.06);
    all.AddAsset("sound/ui.enc", "Sound/UI/anxiaanniu", Vorbis(press));

    // A slow tune on five notes.
    constexpr double Notes[] = {293.66, 329.63, 392.00, 440.00, 523.25, 587.33, 659.25, 783.99};
    constexpr int Tune[] = {3, 5, 4, 2, 3, 1, 2, 0, 3, 5, 7, 6, 5, 3, 4, 2, 1, 2, 3, 5, 4, 3, 1, 0};
    std::vector<float> music;
    for (size_t i = 0; i < std::size(Tune); ++i) {
        Pluck(music, double(i) * 0.62, Notes[Tune[i]], 0.16, 0.7);
        if (i % 4 == 0)
            Pluck(music, double(i) * 0.62, Notes[Tune[i] % 3] / 2, 0.14, 1.1);
    }
    const std::string tune = Vorbis(music);
    all.AddAsset("sound/music.enc", "Sound/Music/BGM_Title", tune);
    all.AddName("Sound/Music/BGM_Title", "Sound/Music/BGM_XuanRen");
    all.Install("sound/ui.enc");
}
const ContentStep s_sounds{130, "sounds", AddSounds};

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
    // The mirrors are asked for this one to see whether they are there.
    all.AddAsset("shadows.enc", "Shadow.prefab",
                 Gltf({{{"name", "Shadow"}, {"scale", {1.2, 1, 1.2}}, {"extras", {{"layer", 28}}}}}, {0}));
    all.Install("shadows.enc");
}
const ContentStep s_scenes{140, "scenes", AddScenes};

} // namespace
} // namespace sample
