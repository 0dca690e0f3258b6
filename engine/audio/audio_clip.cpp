/*
 * Turns the bytes of a sound file into 16-bit samples. FromFile picks the reader by the first
 * bytes, Vorbis or WAV, checks the channels and rate it found, and hands the samples to
 * FromSamples. The readers know nothing of clips and only report success, so every failure gets
 * the same text.
 */
#include "engine/audio/audio_clip.h"

#include "engine/audio/audio_source.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>

namespace engine {
namespace {

struct Bytes {
    std::string_view all;
    size_t at = 0;
};

// Works like fread for vorbisfile: it copies at most what is left, moves the position on and
// returns the number of items. At the end that is 0.
size_t ReadBytes(void* to, size_t size, size_t count, void* from)
{
    Bytes& bytes = *static_cast<Bytes*>(from);
    const size_t taken = std::min(size * count, bytes.all.size() - bytes.at);
    std::memcpy(to, bytes.all.data() + bytes.at, taken);
    bytes.at += taken;
    return taken / size;
}

bool ReadVorbis(std::string_view file, int& rate, int& channels, std::vector<int16_t>& samples)
{
    Bytes bytes{file};
    OggVorbis_File vorbis;
    // Without functions to seek and tell, the file is read as a stream from front to back. There
    // is none to close either, since the bytes belong to the caller.
    if (ov_open_callbacks(&bytes, &vorbis, nullptr, 0, {ReadBytes, nullptr, nullptr, nullptr}) != 0)
        return false;
    const vorbis_info* info = ov_info(&vorbis, -1);
    rate = int(info->rate);
    channels = info->channels;
    int16_t block[4096];
    long size = 0;
    // Asks for signed little-endian samples of 2 bytes. The size is in bytes, hence the half of it
    // above the block's start; 0 is the end. A gap in the data is passed over, and any other error
    // ends the loop with a negative size, which makes the result false.
    for (int part = 0; (size = ov_read(&vorbis, reinterpret_cast<char*>(block), sizeof block, 0, 2, 1, &part)) != 0;)
        if (size > 0)
            samples.insert(samples.end(), block, block + size / 2);
        else if (size != OV_HOLE)
            break;
    ov_clear(&vorbis);
    return size == 0;
}

bool ReadWav(std::string_view file, int& rate, int& channels, std::vector<int16_t>& samples)
{
    int bits = 0;
    // The chunks begin after "RIFF", the length and "WAVE", 12 bytes in all.
    for (size_t at = 12; at + 8 <= file.size();) {
        uint32_t size;
        std::memcpy(&size, file.data() + at + 4, 4);
        // substr cuts the part at the end of the file, so a length that claims more reads nothing
        // beyond it.
        const std::string_view name = file.substr(at, 4), part = file.substr(at + 8, size);
        if (name == "fmt " && part.size() >= 16) {
            uint16_t numbers[8];
            std::memcpy(numbers, part.data(), sizeof numbers);
            if (numbers[0] != 1)
                return false;
            channels = numbers[1];
            // The rate lies in two halves, the low one first: 96000 is 30464 and 1.
            rate = numbers[2] | numbers[3] << 16;
            bits = numbers[7];
        } else if (name == "data" && bits == 16) {
            samples.resize(part.size() / 2);
            if (!samples.empty())
                std::memcpy(samples.data(), part.data(), samples.size() * 2);
            return true;
        } else if (name == "data" && bits == 8) {
            // Samples of 8 bits are unsigned with silence at 128: 0 becomes -32768, 128 becomes 0
            // and 255 becomes 32512.
            for (const char one : part)
                samples.push_back(int16_t((int(uint8_t(one)) - 128) * 256));
            return true;
        }
        // Chunks start at even places, so one of 5 bytes takes 8 + 5 + 1 = 14.
        at += 8 + uint64_t(size) + (size & 1);
    }
    return false;
}

} // namespace

std::shared_ptr<AudioClip> AudioClip::FromSamples(std::string name, int rate, int channels,
                                                  std::vector<int16_t> samples)
{
    auto clip = std::make_shared<AudioClip>();
    clip->m_name = std::move(name);
    clip->m_rate = rate;
    clip->m_channels = channels;
    clip->m_samples = std::move(samples);
    return clip;
}

std::shared_ptr<AudioClip> AudioClip::FromFile(std::string name, std::string_view bytes, std::string& why)
{
    int rate = 0, channels = 0;
    std::vector<int16_t> samples;
    bool isRead = false;
    if (bytes.starts_with("OggS"))
        isRead = ReadVorbis(bytes, rate, channels, samples);
    else if (bytes.starts_with("RIFF") && bytes.substr(0, 12).ends_with("WAVE"))
        isRead = ReadWav(bytes, rate, channels, samples);
    if (isRead && channels >= 1 && channels <= 2 && rate >= 1000 && rate <= 192000)
        return FromSamples(std::move(name), rate, channels, std::move(samples));
    why = "it is no whole Ogg Vorbis or WAV sound with one or two channels";
    return nullptr;
}

AudioClip::~AudioClip()
{
    if (m_buffer)
        AudioSource::Forget(m_buffer);
}

} // namespace engine
