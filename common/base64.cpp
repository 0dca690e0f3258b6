#include "common/base64.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace common {
namespace {

constexpr std::string_view kAlphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr uint8_t kNoDigit = 0xFF;

constexpr std::array<uint8_t, 256> kDigits = [] {
    std::array<uint8_t, 256> digits;
    digits.fill(kNoDigit);
    for (size_t i = 0; i < kAlphabet.size(); ++i)
        digits[uint8_t(kAlphabet[i])] = uint8_t(i);
    return digits;
}();

// The first `count` bytes that four digits stand for.
void PutGroup(char*& to, const uint8_t (&digits)[4], int count)
{
    const uint32_t bits = uint32_t(digits[0]) << 18 | uint32_t(digits[1]) << 12 | uint32_t(digits[2]) << 6 | digits[3];
    for (int i = 0; i < count; ++i)
        *to++ = char(bits >> (16 - 8 * i));
}

// As long as groups of four plain digits follow each other. Answers how many characters that were.
size_t PutWholeGroups(char*& to, std::string_view text)
{
    size_t i = 0;
    for (; i + 4 <= text.size(); i += 4) {
        const uint8_t a = kDigits[uint8_t(text[i])], b = kDigits[uint8_t(text[i + 1])],
                      c = kDigits[uint8_t(text[i + 2])], d = kDigits[uint8_t(text[i + 3])];
        if ((a | b | c | d) == kNoDigit)
            break;
        *to++ = char(a << 2 | b >> 4);
        *to++ = char(b << 4 | c >> 2);
        *to++ = char(c << 6 | d);
    }
    return i;
}

} // namespace

std::string EncodeBase64(std::string_view bytes)
{
    std::string text;
    text.resize((bytes.size() + 2) / 3 * 4);
    char* to = text.data();
    size_t i = 0;
    for (; i + 3 <= bytes.size(); i += 3) {
        const uint32_t bits =
            uint32_t(uint8_t(bytes[i])) << 16 | uint32_t(uint8_t(bytes[i + 1])) << 8 | uint32_t(uint8_t(bytes[i + 2]));
        *to++ = kAlphabet[bits >> 18];
        *to++ = kAlphabet[bits >> 12 & 63];
        *to++ = kAlphabet[bits >> 6 & 63];
        *to++ = kAlphabet[bits & 63];
    }
    if (const size_t left = bytes.size() - i) {
        const uint32_t bits =
            uint32_t(uint8_t(bytes[i])) << 16 | (left == 2 ? uint32_t(uint8_t(bytes[i + 1])) << 8 : 0u);
        *to++ = kAlphabet[bits >> 18];
        *to++ = kAlphabet[bits >> 12 & 63];
        *to++ = left == 2 ? kAlphabet[bits >> 6 & 63] : '=';
        *to++ = '=';
    }
    return text;
}

std::optional<std::string> DecodeBase64(std::string_view text)
{
    std::string bytes(text.size() / 4 * 3 + 3, '\0');
    char* to = bytes.data();
    uint8_t digits[4] = {};
    int count = 0;
    int padding = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        if (count == 0 && padding == 0)
            i += PutWholeGroups(to, text.substr(i));
        if (i == text.size())
            break;
        const char c = text[i];
        if (c == ' ' || c == '\t' || c == '\r' || c == '\n')
            continue;
        const uint8_t digit = kDigits[uint8_t(c)];
        if (c == '=' && count + padding >= 2 && count + padding < 4)
            digits[count + padding++] = 0;
        else if (digit == kNoDigit || padding)
            return std::nullopt;
        else
            digits[count++] = digit;
        if (count == 4) {
            PutGroup(to, digits, 3);
            count = 0;
        }
    }
    if (count + padding != 0 && count + padding != 4)
        return std::nullopt;
    if (padding)
        PutGroup(to, digits, 3 - padding);
    bytes.resize(size_t(to - bytes.data()));
    return bytes;
}

std::optional<std::string> DecodeBase64Loosely(std::string_view text)
{
    std::string bytes(text.size() / 4 * 3, '\0');
    char* to = bytes.data();
    for (size_t i = 0; i < text.size();) {
        i += PutWholeGroups(to, text.substr(i));
        if (i == text.size())
            break;
        if (text[i] == '\r' || text[i] == '\n') {
            ++i;
            continue;
        }
        if (text.size() - i < 4)
            return std::nullopt;
        uint8_t digits[4];
        for (size_t k = 0; k < 4; ++k) {
            const auto c = uint8_t(text[i + k]);
            if (c > 'z')
                return std::nullopt;
            digits[k] = kDigits[c] == kNoDigit ? 0 : kDigits[c];
        }
        PutGroup(to, digits, text[i + 2] == '=' ? 1 : text[i + 3] == '=' ? 2 : 3);
        i += 4;
    }
    bytes.resize(size_t(to - bytes.data()));
    return bytes;
}

std::string EncodeBase64Url(std::string_view bytes)
{
    std::string text = EncodeBase64(bytes);
    text.resize(std::min(text.find('='), text.size()));
    std::replace(text.begin(), text.end(), '+', '-');
    std::replace(text.begin(), text.end(), '/', '_');
    return text;
}

std::optional<std::string> DecodeBase64Url(std::string_view text)
{
    std::string standard = WithBase64Padding(text);
    std::replace(standard.begin(), standard.end(), '-', '+');
    std::replace(standard.begin(), standard.end(), '_', '/');
    return DecodeBase64(standard);
}

std::string WithBase64Padding(std::string_view text)
{
    std::string padded(text);
    padded.append((4 - text.size() % 4) % 4, '=');
    return padded;
}

} // namespace common
