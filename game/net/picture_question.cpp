#include "game/net/picture_question.h"

#include "common/cipher_keys.h"
#include "common/compression.h"
#include "common/digest.h"
#include "game/base/debug.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace {

std::string Scrambled(uint16_t seed, std::string_view data)
{
    const std::string key = common::Md5(fmt::format("{}{}", common::CipherKeys::Get("picture_question.key"), seed));
    std::string result(data);
    for (size_t i = 0; i < result.size(); ++i)
        result[i] = char(result[i] ^ key[i % key.size()]);
    return result;
}

} // namespace

std::string PictureQuestion::Pack(uint16_t seed, const Picture& picture)
{
    return Scrambled(seed, common::ZlibPack({reinterpret_cast<const char*>(picture.data()), picture.size()}));
}

std::optional<PictureQuestion::Picture> PictureQuestion::Unpack(uint16_t seed, std::string_view data)
{
    std::string bits;
    try {
        bits = common::ZlibUnpack(Scrambled(seed, data), kBytes);
    } catch (const std::runtime_error& fault) {
        CDebug::LogError("the question's picture: {0}", fault.what());
        return std::nullopt;
    }
    if (bits.size() < kBytes) {
        CDebug::LogError("the question's picture has {0} bytes of {1}", bits.size(), kBytes);
        return std::nullopt;
    }
    Picture picture;
    std::copy_n(bits.begin(), kBytes, picture.begin());
    return picture;
}

int32_t PictureQuestion::OffsetOf(uint16_t seed)
{
    const auto number = [](const char* name) { return std::stoull(common::CipherKeys::Get(name)); };
    return int32_t((seed * number("picture_question.factor") + number("picture_question.addend")) %
                   number("picture_question.modulus"));
}
