// Packed streams. What is unpacked throws std::runtime_error with the reason when it is damaged or cut, and never takes
// more memory than its packed bytes can stand for.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace common {

// zlib streams (RFC 1950). Bytes after the end of the stream are ignored.
std::string ZlibPack(std::string_view bytes);
std::string ZlibUnpack(std::string_view packed);
// Stops after so many bytes, whatever comes behind them.
std::string ZlibUnpack(std::string_view packed, size_t most);

// ".lzma": 5 bytes of coder properties, the unpacked size in 8 bytes, the stream without an end marker.
std::string LzmaPack(std::string_view bytes);
std::string LzmaUnpack(std::string_view packed);
// The form without the size field: properties, then the stream.
std::string LzmaUnpack(std::string_view packed, uint64_t unpackedSize);

} // namespace common
