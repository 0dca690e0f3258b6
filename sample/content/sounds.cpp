// Everything that is heard, made of waves and noise: the interface, music, places, steps.
#include "sample/content/commands.h"
#include "sample/content/resources.h"

#include "game/scene/sound_name_table.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <random>
#include <set>
#include <stdexcept>

namespace sample {
namespace {

constexpr int kRate = 44100;

std::string Vorbis(const std::vector<float>& samples)
{
    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, 1, kRate, 0.4f) != 0)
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

using Samples = std::vector<float>;

size_t At(double seconds)
{
    return size_t(seconds * kRate);
}

Samples& Mix(Samples& into, const Samples& other, double at, double loudness = 1)
{
    into.resize(std::max(into.size(), At(at) + other.size()));
    for (size_t i = 0; i < other.size(); ++i)
        into[At(at) + i] += other[i] * float(loudness);
    return into;
}

// A plucked string or bell, which dies away.
Samples Pluck(double pitch, double seconds)
{
    Samples samples(At(seconds * 5));
    for (size_t i = 0; i < samples.size(); ++i) {
        const double time = double(i) / kRate, turn = 2 * M_PI * pitch * time;
        double sum = 0;
        for (int part = 1; part <= 5; ++part)
            sum += std::sin(turn * part * (1 + 0.0004 * part * part)) * std::exp(-time / seconds * part) / part;
        samples[i] = float(sum * std::min(1.0, time * 400));
    }
    return samples;
}

// A bamboo flute: breath before the tone, which trembles when it is held.
Samples Flute(double pitch, double seconds)
{
    Samples samples(At(seconds));
    std::mt19937 random(1);
    double turn = 0, breath = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const double time = double(i) / kRate, left = seconds - time;
        turn += 2 * M_PI * pitch * (1 + 0.006 * std::min(1.0, time) * std::sin(time * 31)) / kRate;
        breath += (std::uniform_real_distribution(-1.0, 1.0)(random) - breath) * 0.2;
        const double tone = std::sin(turn) + 0.28 * std::sin(turn * 2) + 0.1 * std::sin(turn * 3);
        samples[i] = float((tone * 0.7 + breath * 0.12) * std::min({1.0, time * 9, left * 5}));
    }
    return samples;
}

// Noise between two pitches.
class Noise {
public:
    Noise(double low, double high, unsigned seed) : m_low(Step(low)), m_high(Step(high)), m_random(seed) {}

    double Next()
    {
        const double white = std::uniform_real_distribution(-1.0, 1.0)(m_random);
        m_below += (white - m_below) * m_high;
        m_under += (m_below - m_under) * m_low;
        return m_below - m_under;
    }

private:
    static double Step(double pitch) { return 1 - std::exp(-2 * M_PI * pitch / kRate); }

    double m_low, m_high, m_below = 0, m_under = 0;
    std::mt19937 m_random;
};

// Its end runs over into its beginning, so that it can go round.
Samples Round(Samples samples, double overlap)
{
    const size_t length = samples.size() - At(overlap);
    for (size_t i = 0; i < At(overlap); ++i) {
        const float part = float(i) / float(At(overlap));
        samples[i] = samples[i] * std::sqrt(part) + samples[length + i] * std::sqrt(1 - part);
    }
    samples.resize(length);
    return samples;
}

// ---- Music: all on five notes

constexpr double kNotes[] = {293.66, 329.63, 392.00, 440.00, 523.25, 587.33, 659.25, 783.99};

void AddMusic(Resources& all)
{
    Samples press;
    Mix(press, Pluck(1174.7, 0.05), 0, 0.25);
    Mix(press, Pluck(1760, 0.06), 0.03, 0.2);
    all.AddAsset("sound/ui.enc", "Sound/UI/anxiaanniu", Vorbis(press));

    constexpr int kTitle[] = {3, 5, 4, 2, 3, 1, 2, 0, 3, 5, 7, 6, 5, 3, 4, 2, 1, 2, 3, 5, 4, 3, 1, 0};
    Samples title;
    for (size_t i = 0; i < std::size(kTitle); ++i) {
        Mix(title, Pluck(kNotes[kTitle[i]], 0.7), double(i) * 0.62, 0.16);
        if (i % 4 == 0)
            Mix(title, Pluck(kNotes[kTitle[i] % 3] / 2, 1.1), double(i) * 0.62, 0.14);
    }
    all.AddAsset("sound/music.enc", "Sound/Music/BGM_Title", Vorbis(title));
    all.AddName("Sound/Music/BGM_Title", "Sound/Music/BGM_XuanRen");

    // The town: two strings that answer each other, at a walking pace. -1 is a rest.
    constexpr int kTown[] = {0, 2, 3, -1, 5, 3,  2, -1, 3, 5, 6, 5,  3, -1, 2, 0,  2, 3, 5, -1, 7, 6,  5,  -1,
                             3, 2, 3, 5,  2, -1, 0, -1, 5, 6, 7, -1, 5, 3,  5, -1, 3, 2, 0, 2,  3, -1, -1, -1};
    Samples town;
    for (size_t i = 0; i < std::size(kTown); ++i) {
        const double at = double(i) * 0.42;
        if (kTown[i] >= 0)
            Mix(town, Pluck(kNotes[kTown[i]], 0.5), at, 0.15);
        if (i % 4 == 0)
            Mix(town, Pluck(kNotes[i / 4 % 4] / 2, 0.9), at, 0.13);
        if (i % 8 == 6)
            Mix(town, Pluck(kNotes[(i / 8 + 2) % 8] * 2, 0.3), at + 0.21, 0.05);
    }
    all.AddAsset("sound/bgm.enc", "Sound/BGM/town", Vorbis(town));

    // The field in the evening: a flute far off over a few low notes.
    constexpr std::pair<int, double> kField[] = {{3, 2},  {5, 1}, {4, 3}, {-1, 1.5}, {2, 1},   {3, 1}, {1, 1}, {0, 3},
                                                 {-1, 2}, {5, 2}, {7, 1}, {6, 2.5},  {5, 0.5}, {3, 3}, {-1, 3}};
    Samples field;
    double at = 0.5;
    for (const auto& [note, beats] : kField) {
        const double seconds = beats * 0.8;
        if (note >= 0) {
            const Samples tone = Flute(kNotes[note], seconds * 1.05);
            Mix(field, tone, at, 0.12);
            Mix(field, tone, at + 0.27, 0.03); // from the other bank
        }
        at += seconds;
    }
    for (int i = 0; i * 3.2 < at - 3; ++i)
        Mix(field, Pluck(kNotes[i % 3] / 4, 1.2), i * 3.2, 0.12);
    all.AddAsset("sound/bgm.enc", "Sound/BGM/field", Vorbis(field));
}

// ---- Places

Samples River()
{
    Samples samples(At(13));
    Noise deep(90, 500, 1), light(900, 3200, 2);
    for (size_t i = 0; i < samples.size(); ++i) {
        const double time = double(i) / kRate;
        const double gurgle = std::pow(0.5 + 0.5 * std::sin(time * 2.3 + 2 * std::sin(time * 3.7)), 3);
        samples[i] = float(deep.Next() * 0.9 + light.Next() * (0.16 + 0.5 * gurgle));
    }
    return Round(std::move(samples), 1);
}

Samples Market()
{
    Samples samples;
    std::mt19937 random(3);
    const auto any = [&](double from, double to) { return std::uniform_real_distribution(from, to)(random); };
    for (int voice = 0; voice < 90; ++voice) { // nobody can be understood
        const double pitch = any(110, 260), seconds = any(0.5, 1.6), rate = any(3.5, 5.5);
        Samples speech(At(seconds));
        double turn = 0;
        for (size_t i = 0; i < speech.size(); ++i) {
            const double time = double(i) / kRate, syllable = std::sin(time * rate * M_PI);
            turn += 2 * M_PI * pitch * (1 + 0.12 * std::sin(time * rate * 2)) / kRate;
            double sum = 0;
            for (int part = 1; part < 9; ++part)
                sum += std::sin(turn * part) / (1 + std::pow((pitch * part - 520) / 240, 2));
            speech[i] = float(sum * syllable * syllable * std::sin(M_PI * time / seconds));
        }
        Mix(samples, speech, any(0, 12), any(0.01, 0.035));
    }
    for (int blow = 0; blow < 6; ++blow) // the smith
        Mix(samples, Pluck(1860, 0.07), 2 + blow * 0.55 + (blow > 2 ? 3 : 0), 0.03);
    return Round(std::move(samples), 1);
}

Samples Reeds()
{
    Samples samples(At(15));
    Noise wind(150, 700, 4), rustle(2500, 6500, 5);
    for (size_t i = 0; i < samples.size(); ++i) {
        const double time = double(i) / kRate;
        const double gust = 0.35 + 0.65 * std::pow(0.5 + 0.5 * std::sin(time * 0.9 + std::sin(time * 0.37) * 2), 2);
        samples[i] = float((wind.Next() * 0.5 + rustle.Next() * 0.35 * gust) * gust);
    }
    return Round(std::move(samples), 1.5);
}

Samples Bell()
{
    Samples samples;
    for (const auto& [pitch, loudness] : {std::pair{98.0, 0.3}, {147.6, 0.12}, {196.9, 0.16}, {274.0, 0.07}})
        Mix(samples, Pluck(pitch, 1.9), 0, loudness);
    samples.resize(At(11));
    return samples;
}

// ---- Steps

struct Ground {
    double low, high; // of the noise
    double seconds;
    double pitch; // of the thud under it, 0 for none
    double loudness;
};

constexpr Ground kGrounds[] = {
    {900, 4200, 0.035, 160, 0.9}, // stone
    {1200, 5200, 0.09, 0, 0.5},   // grass
    {700, 3000, 0.12, 0, 0.8},    // snow
    {200, 1100, 0.05, 90, 1.0},   // dirt
    {500, 3600, 0.16, 0, 0.9},    // water
    {300, 1600, 0.04, 210, 1.0},  // wood
    {1800, 6000, 0.11, 0, 0.5},   // sand
};

Samples Foot(const Ground& ground, double weight, unsigned seed)
{
    Samples samples(At(ground.seconds * 5 + 0.05));
    Noise noise(ground.low / weight, ground.high / weight, seed);
    const double pitch = ground.pitch / weight * (0.95 + 0.02 * (seed % 6));
    for (size_t i = 0; i < samples.size(); ++i) {
        const double time = double(i) / kRate;
        const double thud = pitch > 0 ? std::sin(2 * M_PI * pitch * time) * std::exp(-time / 0.035) * 0.3 : 0;
        samples[i] = float((noise.Next() * std::exp(-time / ground.seconds) + thud) * std::min(1.0, time * 500) *
                           ground.loudness * 0.7);
    }
    return samples;
}

void AddSteps(Resources& all)
{
    constexpr std::pair<const char*, double> kGaits[] = {{"Sound/Character/FootSteps_Walk", 1},
                                                         {"Sound/Character/FootSteps_Run", 1.2},
                                                         {"Sound/Character/FootSteps_Horse", 1.8}};
    for (const auto& [gait, weight] : kGaits)
        for (int ground = 0; ground < int(std::size(kGrounds)); ++ground) {
            std::set<std::string> names; // the game draws one at random: ask until all have come
            for (int i = 0; i < 300; ++i)
                names.insert(SoundNameTable::FootStep(gait, ground));
            unsigned seed = 0;
            for (const std::string& name : names)
                all.AddAsset("sound/steps.enc", name, Vorbis(Foot(kGrounds[ground], weight, ++seed)));
        }
}

// ---- Skills

// Air that something moves through: noise between two pitches, swelling and gone.
Samples Rush(double low, double high, double seconds, double swell, unsigned seed)
{
    Samples samples(At(seconds));
    Noise noise(low, high, seed);
    for (size_t i = 0; i < samples.size(); ++i) {
        const double part = double(i) / double(samples.size());
        samples[i] = float(noise.Next() * (part < swell ? part / swell : std::pow((1 - part) / (1 - swell), 2)));
    }
    return samples;
}

void AddSkillSounds(Resources& all)
{
    const auto add = [&all](const char* name, const Samples& samples) {
        all.AddAsset("sound/skill.enc", std::string("Sound/Skill/") + name, Vorbis(samples));
    };
    const auto chime = [](std::initializer_list<int> notes, double apart, double seconds) {
        Samples samples;
        double at = 0;
        for (const int note : notes)
            Mix(samples, Pluck(kNotes[note] * 2, seconds), std::exchange(at, at + apart), 0.22);
        return samples;
    };
    add("swing", Rush(700, 3800, 0.28, 0.35, 11));
    Samples flame = Rush(120, 1500, 0.9, 0.15, 12);
    Mix(flame, Rush(700, 3800, 0.3, 0.4, 13), 0, 0.8);
    add("flame", flame);
    Samples bolt = chime({5, 7}, 0.06, 0.25);
    Mix(bolt, Rush(900, 5000, 0.5, 0.2, 14), 0, 0.5);
    add("firefly", bolt);
    add("chain", chime({2, 4, 5, 7, 5, 7}, 0.07, 0.3));
    add("mist", Rush(200, 900, 1.6, 0.4, 15));
    add("water", Rush(400, 2600, 0.7, 0.2, 16));
    add("glow", chime({0, 2, 4, 7}, 0.11, 0.7));
    all.Install("sound/skill.enc");
}

void AddSounds(const std::string&, const std::string&)
{
    Resources& all = Resources::The();
    AddMusic(all);
    AddSteps(all);
    AddSkillSounds(all);
    all.AddAsset("sound/map.enc", "Sound/Map/river", Vorbis(River()));
    all.AddAsset("sound/map.enc", "Sound/Map/market", Vorbis(Market()));
    all.AddAsset("sound/map.enc", "Sound/Map/reeds", Vorbis(Reeds()));
    all.AddAsset("sound/map.enc", "Sound/Map/bell", Vorbis(Bell()));
    for (const char* bundle : {"sound/ui.enc", "sound/bgm.enc", "sound/steps.enc", "sound/map.enc"})
        all.Install(bundle);
}
const ContentStep s_sounds{130, "sounds", AddSounds};

} // namespace
} // namespace sample
