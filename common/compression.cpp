#include "common/compression.h"

#include <algorithm>
#include <climits>
#include <memory>
#include <stdexcept>

#include <lzma.h>
#include <zlib.h>

namespace common {
namespace {

constexpr size_t kLzmaPropertiesSize = 5;
// What one packed byte can stand for at most: matches of 273 bytes that cost next to nothing.
constexpr uint64_t kLzmaBestRatio = 8192;

uint8_t* Bytes(std::string& text)
{
    return reinterpret_cast<uint8_t*>(text.data());
}

const uint8_t* Bytes(std::string_view text)
{
    return reinterpret_cast<const uint8_t*>(text.data());
}

// The decoder reserves the dictionary at once, so one that a file claims must not be larger than what it unpacks to.
void LimitDictionary(lzma_options_lzma& options, uint64_t unpackedSize)
{
    options.dict_size =
        uint32_t(std::max<uint64_t>(LZMA_DICT_SIZE_MIN, std::min<uint64_t>(options.dict_size, unpackedSize)));
}

std::string RunLzmaDecoder(std::string_view properties, std::string_view stream, uint64_t unpackedSize)
{
    if (unpackedSize > (stream.size() + 1) * kLzmaBestRatio)
        throw std::runtime_error("the .lzma data claims more than it can hold");
    lzma_filter filters[2] = {{LZMA_FILTER_LZMA1EXT, nullptr}, {LZMA_VLI_UNKNOWN, nullptr}};
    if (lzma_properties_decode(&filters[0], nullptr, Bytes(properties), properties.size()) != LZMA_OK)
        throw std::runtime_error("the .lzma data has unknown coder properties");
    const std::unique_ptr<void, decltype(&free)> owned(filters[0].options, free);
    auto& options = *static_cast<lzma_options_lzma*>(filters[0].options);
    LimitDictionary(options, unpackedSize);
    options.ext_flags = LZMA_LZMA1EXT_ALLOW_EOPM;
    lzma_set_ext_size(options, unpackedSize);

    std::string output(unpackedSize, '\0');
    size_t from = 0, to = 0;
    const lzma_ret result = lzma_raw_buffer_decode(filters, nullptr, Bytes(stream), &from, stream.size(), Bytes(output),
                                                   &to, output.size());
    if (result != LZMA_OK || to != output.size())
        throw std::runtime_error("the .lzma data is damaged or cut");
    return output;
}

} // namespace

std::string ZlibPack(std::string_view bytes)
{
    uLongf size = compressBound(bytes.size());
    std::string packed(size, '\0');
    if (compress(Bytes(packed), &size, Bytes(bytes), bytes.size()) != Z_OK)
        throw std::runtime_error("zlib can't pack the data");
    packed.resize(size);
    return packed;
}

std::string ZlibUnpack(std::string_view packed)
{
    return ZlibUnpack(packed, SIZE_MAX);
}

std::string ZlibUnpack(std::string_view packed, size_t most)
{
    z_stream stream = {};
    if (packed.size() > UINT_MAX || inflateInit(&stream) != Z_OK)
        throw std::runtime_error("zlib can't unpack the data");
    const std::unique_ptr<z_stream, decltype(&inflateEnd)> open(&stream, inflateEnd);
    stream.next_in = const_cast<Bytef*>(Bytes(packed));
    stream.avail_in = uInt(packed.size());
    std::string output;
    int result = Z_OK;
    while (result == Z_OK && output.size() < most) {
        const size_t done = output.size();
        const size_t step = std::min(std::clamp<size_t>(std::max(done, packed.size() * 3), 256, 1 << 24), most - done);
        output.resize(done + step);
        stream.next_out = Bytes(output) + done;
        stream.avail_out = uInt(step);
        result = inflate(&stream, Z_NO_FLUSH);
        output.resize(output.size() - stream.avail_out);
    }
    if (result != Z_STREAM_END && output.size() < most)
        throw std::runtime_error("the zlib stream is damaged or cut");
    return output;
}

std::string LzmaPack(std::string_view bytes)
{
    lzma_options_lzma options = {};
    lzma_lzma_preset(&options, LZMA_PRESET_DEFAULT);
    options.dict_size = 8 << 20;
    options.lc = 3;
    options.lp = 0;
    options.pb = 2;
    options.mode = LZMA_MODE_NORMAL;
    options.nice_len = 128;
    options.mf = LZMA_MF_BT4;
    options.ext_flags = 0; // no end marker
    const lzma_filter filters[2] = {{LZMA_FILTER_LZMA1EXT, &options}, {LZMA_VLI_UNKNOWN, nullptr}};

    // Incompressible bytes grow by far less than this.
    const size_t head = kLzmaPropertiesSize + 8;
    std::string packed(head + bytes.size() + bytes.size() / 8 + 256, '\0');
    size_t size = head;
    if (lzma_properties_encode(filters, Bytes(packed)) != LZMA_OK ||
        lzma_raw_buffer_encode(filters, nullptr, Bytes(bytes), bytes.size(), Bytes(packed), &size, packed.size()) !=
            LZMA_OK)
        throw std::runtime_error("LZMA can't pack the data");
    for (size_t i = 0; i < 8; ++i)
        packed[kLzmaPropertiesSize + i] = char(uint64_t(bytes.size()) >> 8 * i);
    packed.resize(size);
    return packed;
}

std::string LzmaUnpack(std::string_view packed)
{
    if (packed.size() < kLzmaPropertiesSize)
        throw std::runtime_error("input .lzma is too short");
    if (packed.size() < kLzmaPropertiesSize + 8)
        throw std::runtime_error("Can't Read 1");
    uint64_t size = 0;
    for (size_t i = 0; i < 8; ++i)
        size |= uint64_t(uint8_t(packed[kLzmaPropertiesSize + i])) << 8 * i;
    return RunLzmaDecoder(packed.substr(0, kLzmaPropertiesSize), packed.substr(kLzmaPropertiesSize + 8), size);
}

std::string LzmaUnpack(std::string_view packed, uint64_t unpackedSize)
{
    if (packed.size() < kLzmaPropertiesSize)
        throw std::runtime_error("input .lzma is too short");
    return RunLzmaDecoder(packed.substr(0, kLzmaPropertiesSize), packed.substr(kLzmaPropertiesSize), unpackedSize);
}

} // namespace common
