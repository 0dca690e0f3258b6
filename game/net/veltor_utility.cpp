#include "game/net/veltor_utility.h"

#include "common/base64.h"
#include "common/cipher.h"
#include "common/digest.h"
#include "game/base/debug.h"
#include "game/util/values/xml_text.h"

#include <pugixml.hpp>
#include <vorbis/vorbisenc.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>
#include <memory>
#include <random>
#include <stdexcept>

namespace {

constexpr size_t kStart = 16;              // bytes of the cipher's random start value, in front of the rest
constexpr size_t kLargestSound = 64 << 20; // a few bytes from another player could unfold to any length of silence

// Runs a conversion; a failure or an empty result is logged as "… failed".
template <class Convert>
std::optional<std::string> Try(const char* name, Convert convert)
{
    try {
        if (std::string result = convert(); !result.empty())
            return result;
        CDebug::LogError("{0} failed", name);
    } catch (const std::exception& error) {
        CDebug::LogError("{0} failed: {1}", name, error.what());
    }
    return {};
}

// Everything that libvorbis allocates for one encoding, in the order in which it is made.
struct VorbisWriter {
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;
    std::string ogg;

    VorbisWriter(int rate, int channels)
    {
        vorbis_info_init(&info);
        if (channels < 1 || vorbis_encode_init_vbr(&info, channels, rate, 0.1f) != 0) { // speech
            vorbis_info_clear(&info);
            throw std::runtime_error(fmt::format("{} channels at {} Hz can't be encoded", channels, rate));
        }
        vorbis_comment_init(&comment);
        vorbis_analysis_init(&state, &info);
        vorbis_block_init(&state, &block);
        ogg_stream_init(&stream, int(std::random_device()()));

        ogg_packet headers[3];
        vorbis_analysis_headerout(&state, &comment, &headers[0], &headers[1], &headers[2]);
        for (ogg_packet& header : headers)
            ogg_stream_packetin(&stream, &header);
        Pages(ogg_stream_flush);
    }
    ~VorbisWriter()
    {
        ogg_stream_clear(&stream);
        vorbis_block_clear(&block);
        vorbis_dsp_clear(&state);
        vorbis_comment_clear(&comment);
        vorbis_info_clear(&info);
    }

    void Pages(int (*next)(ogg_stream_state*, ogg_page*))
    {
        ogg_page page;
        while (next(&stream, &page) != 0) {
            ogg.append(reinterpret_cast<const char*>(page.header), size_t(page.header_len));
            ogg.append(reinterpret_cast<const char*>(page.body), size_t(page.body_len));
        }
    }

    // None ends the sound.
    void Write(std::string_view samples)
    {
        const size_t channels = size_t(info.channels), count = samples.size() / (2 * channels);
        if (count) {
            float** const target = vorbis_analysis_buffer(&state, int(count));
            for (size_t i = 0; i < count * channels; ++i) {
                int16_t sample;
                std::memcpy(&sample, samples.data() + 2 * i, sizeof sample);
                target[i % channels][i / channels] = float(sample) / 32768;
            }
        }
        vorbis_analysis_wrote(&state, int(count));
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet))
                ogg_stream_packetin(&stream, &packet);
            Pages(ogg_stream_pageout);
        }
    }
};

// What vorbisfile reads from.
size_t ReadText(void* target, size_t size, size_t count, void* source)
{
    std::string_view& text = *static_cast<std::string_view*>(source);
    const size_t taken = std::min(text.size(), size * count) / size * size;
    std::memcpy(target, text.data(), taken);
    text.remove_prefix(taken);
    return taken / size;
}

// Lua stands in forms as people write it: a "<" that compares two values becomes text.
std::string EscapeComparisons(std::string_view markup)
{
    std::string text;
    bool isScript = false;
    for (size_t i = 0; i < markup.size(); ++i) {
        const std::string_view rest = markup.substr(i + 1);
        if (markup[i] != '<') {
            text += markup[i];
        } else if (rest.starts_with("![CDATA[") || rest.starts_with("!--")) { // anything may stand inside
            const size_t end = std::min(markup.find(rest[1] == '-' ? "-->" : "]]>", i), markup.size());
            text += markup.substr(i, end - i);
            i = end - 1;
        } else if (isScript ? rest.starts_with("/script")
                            : !rest.empty() && !std::strchr(" \t\r\n=<0123456789", rest[0])) {
            const size_t end = rest.find('>');
            isScript = rest.starts_with("script") && end != rest.npos && rest[end - 1] != '/';
            text += '<';
        } else {
            text += "&lt;";
        }
    }
    return text;
}

template <class Number>
void Append(std::string& text, Number number)
{
    text.append(reinterpret_cast<const char*>(&number), sizeof number);
}

} // namespace

std::optional<std::string> VeltorUtility::DoRJEncrypt(std::string_view input, std::string_view key)
{
    return Try("RJEncrypt", [&] {
        std::random_device random;
        std::string start(kStart, '\0');
        std::generate(start.begin(), start.end(), [&] { return char(random()); });
        return common::EncodeBase64(start + common::Encipher(common::BlockCipher::Aes, common::Md5(key), start, input));
    });
}

std::optional<std::string> VeltorUtility::DoRJDecrypt(std::string_view input, std::string_view key)
{
    return Try("RJDecrypt", [&] {
        const std::string bytes = common::DecodeBase64(input).value_or("");
        if (bytes.size() <= kStart)
            throw std::runtime_error("the text isn't enciphered");
        const std::string_view view = bytes;
        return common::Decipher(common::BlockCipher::Aes, common::Md5(key), view.substr(0, kStart),
                                view.substr(kStart));
    });
}

std::optional<std::string> VeltorUtility::PcmToOgg(std::string_view samples, int rate, int channels)
{
    return Try("PcmToOgg", [&] {
        if (samples.empty())
            return std::string();
        VorbisWriter writer(rate, channels);
        // An empty part would be the end already, and what the encoder is given behind it becomes noise.
        const size_t frame = 2 * size_t(channels), part = 1024 * frame;
        for (samples = samples.substr(0, samples.size() / frame * frame); !samples.empty();
             samples.remove_prefix(std::min(part, samples.size())))
            writer.Write(samples.substr(0, part));
        writer.Write({});
        writer.Pages(ogg_stream_flush);
        return std::move(writer.ogg);
    });
}

std::optional<std::string> VeltorUtility::OggToWav(std::string_view ogg)
{
    return Try("OggToWav", [&] {
        OggVorbis_File file;
        if (ov_open_callbacks(&ogg, &file, nullptr, 0, {ReadText, nullptr, nullptr, nullptr}) != 0)
            throw std::runtime_error("this is no Ogg sound");
        const std::unique_ptr<OggVorbis_File, int (*)(OggVorbis_File*)> closes(&file, ov_clear);
        const vorbis_info info = *ov_info(&file, -1);

        std::string samples;
        char part[4096];
        int section = 0;
        for (long read; (read = ov_read(&file, part, sizeof part, 0, 2, 1, &section)) != 0;)
            if (samples.size() > kLargestSound)
                throw std::runtime_error("the sound is too long");
            else if (read > 0)
                samples.append(part, size_t(read));
            else if (read != OV_HOLE) // a damaged stretch is skipped
                throw std::runtime_error("the sound is damaged");

        const auto frame = uint16_t(2 * info.channels);
        std::string wav = "RIFF";
        Append(wav, uint32_t(36 + samples.size()));
        wav += "WAVEfmt ";
        Append(wav, uint32_t(16));
        Append(wav, uint16_t(1)); // plain samples
        Append(wav, uint16_t(info.channels));
        Append(wav, uint32_t(info.rate));
        Append(wav, uint32_t(info.rate) * frame);
        Append(wav, frame);
        Append(wav, uint16_t(16));
        wav += "data";
        Append(wav, uint32_t(samples.size()));
        return wav + samples;
    });
}

std::string VeltorUtility::ConvertXmlString(std::string_view markup)
{
    return Try("xmlConvert",
               [&] {
                   // The parser takes a bare "&" and the like, and the printer writes them as they must be.
                   const std::string text = EscapeComparisons(markup);
                   pugi::xml_document document;
                   const pugi::xml_parse_result result = document.load_buffer(
                       text.data(), text.size(), pugi::parse_default | pugi::parse_ws_pcdata, pugi::encoding_utf8);
                   if (!result)
                       throw std::runtime_error(fmt::format("{} at byte {}", result.description(), result.offset));
                   return OuterXml(document);
               })
        .value_or("");
}
