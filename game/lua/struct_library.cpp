// Packs numbers and texts into bytes and back, by a format of letters:
//     < > little or big end first    ! [n] aligned, to at most n
//     b B h H l L T i[n] I[n]        whole numbers of 1, 2, 8, 8 and n bytes; lower case has a sign
//     f d    s text with its zero    c[n] n bytes; c0 all of them, or as many as the number before says
//     x a byte to skip
#include "game/lua/lua_libraries.h"
#include "game/lua/lua_value.h"

#include <lua.hpp>

#include <algorithm>
#include <bit>
#include <cstring>

namespace {

struct Field {
    char kind = 0;
    size_t size = 0;
    size_t padding = 0;
};

class Format {
public:
    explicit Format(std::string_view letters) : m_letters(letters) {}

    // The next field, when the bytes so far are `offset`. False at the end.
    bool Next(size_t offset, Field& field)
    {
        while (!m_letters.empty()) {
            const char letter = m_letters.front();
            m_letters.remove_prefix(1);
            switch (letter) {
            case ' ':
                break;
            case '<':
                m_isBig = false;
                break;
            case '>':
                m_isBig = true;
                break;
            case '=':
                m_isBig = std::endian::native == std::endian::big;
                break;
            case '!':
                m_align = Number().value_or(8);
                if (!std::has_single_bit(m_align))
                    throw ScriptError("an alignment must be a power of 2");
                break;
            default:
                field = Describe(letter, offset);
                return true;
            }
        }
        return false;
    }
    bool IsBig() const { return m_isBig; }

private:
    std::optional<size_t> Number()
    {
        size_t number = 0;
        const size_t digits = std::min(m_letters.find_first_not_of("0123456789"), m_letters.size());
        if (digits == 0)
            return std::nullopt;
        if (digits > 9)
            throw ScriptError("a size in the format is too large");
        for (const char digit : m_letters.substr(0, digits))
            number = number * 10 + size_t(digit - '0');
        m_letters.remove_prefix(digits);
        return number;
    }

    Field Describe(char letter, size_t offset)
    {
        Field field{letter};
        switch (letter) {
        case 'b':
        case 'B':
        case 'x':
            field.size = 1;
            break;
        case 'h':
        case 'H':
            field.size = 2;
            break;
        case 'f':
            field.size = 4;
            break;
        case 'l':
        case 'L':
        case 'T':
        case 'd':
            field.size = 8;
            break;
        case 'i':
        case 'I':
            field.size = Number().value_or(4);
            if (field.size < 1 || field.size > 8)
                throw ScriptError("a whole number has 1 to 8 bytes");
            break;
        case 's':
            return field;
        case 'c':
            field.size = Number().value_or(1);
            return field;
        default:
            throw ScriptError(std::string("unknown letter in the format: ") + letter);
        }
        if (const size_t align = std::min(field.size, m_align); std::has_single_bit(align))
            field.padding = (align - offset % align) % align;
        return field;
    }

    std::string_view m_letters;
    size_t m_align = 1;
    bool m_isBig = std::endian::native == std::endian::big;
};

bool IsSigned(char kind)
{
    return std::islower(static_cast<unsigned char>(kind));
}

void Append(std::string& bytes, uint64_t bits, size_t size, bool isBig)
{
    for (size_t i = 0; i < size; ++i)
        bytes += char(bits >> 8 * (isBig ? size - 1 - i : i));
}

uint64_t Bits(std::string_view bytes, bool isBig)
{
    uint64_t bits = 0;
    for (size_t i = 0; i < bytes.size(); ++i)
        bits = bits << 8 | uint8_t(bytes[isBig ? i : bytes.size() - 1 - i]);
    return bits;
}

std::string_view Text(lua_State* L, int index)
{
    if (!lua_isstring(L, index))
        throw ScriptError("a text is missing");
    return lua::ReadText(L, index);
}

double Number(lua_State* L, int index)
{
    if (!lua_isnumber(L, index))
        throw ScriptError("a number is missing");
    return lua_tonumber(L, index);
}

int Pack(lua_State* L)
{
    Format format(Text(L, 1));
    std::string bytes;
    int argument = 1;
    for (Field field; format.Next(bytes.size(), field);) {
        bytes.append(field.padding, '\0');
        switch (field.kind) {
        case 'x':
            bytes += '\0';
            break;
        case 's':
            bytes.append(Text(L, ++argument)) += '\0';
            break;
        case 'c': {
            const std::string_view text = Text(L, ++argument);
            if (text.size() < field.size)
                throw ScriptError("a text is shorter than the format says");
            bytes += text.substr(0, field.size ? field.size : text.npos);
            break;
        }
        case 'f':
            Append(bytes, std::bit_cast<uint32_t>(float(Number(L, ++argument))), 4, format.IsBig());
            break;
        case 'd':
            Append(bytes, std::bit_cast<uint64_t>(Number(L, ++argument)), 8, format.IsBig());
            break;
        default: {
            const double number = Number(L, ++argument);
            if (!(number >= -0x1p63 && number < 0x1p64))
                lua::OutOfRange(number);
            Append(bytes, number < 0 ? uint64_t(int64_t(number)) : uint64_t(number), field.size, format.IsBig());
        }
        }
    }
    lua::Push(L, std::string_view(bytes));
    return 1;
}

int Unpack(lua_State* L)
{
    Format format(Text(L, 1));
    const std::string_view bytes = Text(L, 2);
    const double start = lua_isnoneornil(L, 3) ? 1 : Number(L, 3);
    if (!(start >= 1 && start <= double(bytes.size()) + 1))
        lua::OutOfRange(start);
    size_t position = size_t(start) - 1;
    int values = 0;
    for (Field field; format.Next(position, field);) {
        position += field.padding;
        if (field.kind == 'c' && field.size == 0) {
            if (values == 0 || !lua_isnumber(L, -1) || lua_tonumber(L, -1) < 0)
                throw ScriptError("c0 needs the size before it");
            field.size = size_t(std::min(lua_tonumber(L, -1), 0x1p53));
            lua_pop(L, 1);
            --values;
        } else if (field.kind == 's') {
            const size_t end = bytes.find('\0', std::min(position, bytes.size()));
            if (end == bytes.npos)
                throw ScriptError("a text has no end");
            field.size = end - position;
        }
        if (position > bytes.size() || field.size > bytes.size() - position)
            throw ScriptError("the data is too short");
        const std::string_view part = bytes.substr(position, field.size);
        position += field.size + (field.kind == 's');
        if (field.kind == 'x')
            continue;
        if (!lua_checkstack(L, 2))
            throw ScriptError("too many values");
        const uint64_t bits = field.size <= 8 ? Bits(part, format.IsBig()) : 0;
        if (field.kind == 's' || field.kind == 'c')
            lua::Push(L, part);
        else if (field.kind == 'f')
            lua::Push(L, double(std::bit_cast<float>(uint32_t(bits))));
        else if (field.kind == 'd')
            lua::Push(L, std::bit_cast<double>(bits));
        else if (IsSigned(field.kind)) // the sign bit moves to the top and back
            lua::Push(L, double(int64_t(bits << (64 - 8 * field.size)) >> (64 - 8 * field.size)));
        else
            lua::Push(L, double(bits));
        ++values;
    }
    lua::Push(L, double(position + 1));
    return values + 1;
}

int Size(lua_State* L)
{
    Format format(Text(L, 1));
    size_t size = 0;
    for (Field field; format.Next(size, field);) {
        if (field.kind == 's' || (field.kind == 'c' && field.size == 0))
            throw ScriptError("the format has no fixed size");
        size += field.padding + field.size;
    }
    lua::Push(L, double(size));
    return 1;
}

} // namespace

int OpenStruct(lua_State* L)
{
    const luaL_Reg functions[] = {
        {"pack", lua::Served<Pack>}, {"unpack", lua::Served<Unpack>}, {"size", lua::Served<Size>}, {nullptr, nullptr}};
    lua_newtable(L);
    luaL_register(L, nullptr, functions);
    return 1;
}
