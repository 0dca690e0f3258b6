#include "portal/codec/gbk.h"

#include <unicode/ucnv.h>

#include <memory>
#include <numeric>
#include <stdexcept>

namespace portal {
namespace {

constexpr unsigned firstCode = 0x8140;
constexpr unsigned lastCode = 0xFE9F;

// What later editions of the standard moved.
constexpr struct {
    unsigned code;
    int count;
    char16_t point;
} movedLater[] = {
    {0xA3A0, 1, 0xE5E5}, {0xA6D9, 7, 0xE78D}, {0xA6EC, 2, 0xE794}, {0xA6F3, 1, 0xE796},
    {0xA8BC, 1, 0xE7C7}, {0xFE59, 1, 0xE81E}, {0xFE61, 1, 0xE826}, {0xFE66, 2, 0xE82B},
    {0xFE6D, 1, 0xE832}, {0xFE7E, 1, 0xE843}, {0xFE90, 1, 0xE854},
};

std::vector<char16_t> makeTable()
{
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<UConverter, void (*)(UConverter*)> converter(ucnv_open("gb18030", &error), ucnv_close);
    if (U_FAILURE(error))
        throw std::runtime_error("this system knows no GB 18030");
    std::vector<char16_t> table(lastCode - firstCode + 1);
    for (unsigned code = firstCode; code <= lastCode; ++code) {
        const unsigned trail = code & 0xFF;
        if (trail < 0x40 || trail == 0x7F || trail == 0xFF)
            continue;
        const char bytes[] = {char(code >> 8), char(trail)};
        error = U_ZERO_ERROR;
        ucnv_toUChars(converter.get(), &table[code - firstCode], 1, bytes, 2, &error);
    }
    for (const auto& [code, count, point] : movedLater)
        std::iota(&table[code - firstCode], &table[code - firstCode] + count, point);
    return table;
}

} // namespace

std::span<const char16_t> gbkCodeTable()
{
    static const std::vector<char16_t> table = makeTable();
    return table;
}

std::vector<char16_t> gbkToCodePoints(std::string_view bytes)
{
    std::vector<char16_t> points;
    points.reserve(bytes.size());
    for (size_t k = 0; k < bytes.size(); ++k) {
        const unsigned lead = uint8_t(bytes[k]);
        if (lead <= 0x80) {
            points.push_back(char16_t(lead));
            continue;
        }
        if (++k == bytes.size())
            throw std::out_of_range("the GBK text ends inside a character");
        const unsigned code = lead << 8 | uint8_t(bytes[k]);
        if (code >= firstCode && code <= lastCode)
            points.push_back(gbkCodeTable()[code - firstCode]);
    }
    return points;
}

std::string codePointsToUtf8(std::span<const char16_t> points)
{
    std::string text;
    text.reserve(points.size() * 3);
    for (const char16_t point : points) {
        if (point <= 0x7F) {
            text += char(point);
        } else if (point <= 0x7FF) {
            text += char(0xC0 | point >> 6);
            text += char(0x80 | (point & 0x3F));
        } else {
            text += char(0xE0 | point >> 12);
            text += char(0x80 | (point >> 6 & 0x3F));
            text += char(0x80 | (point & 0x3F));
        }
    }
    return text;
}

std::string gbkToUtf8(std::string_view bytes)
{
    return codePointsToUtf8(gbkToCodePoints(bytes));
}

} // namespace portal
