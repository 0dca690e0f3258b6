#include "game/protocol/codec.h"

#include "common/encoding.h"
#include "game/protocol/registry.h"

#include <fmt/format.h>

#include <bit>
#include <charconv>
#include <cstring>

// Numbers are copied to and from the wire as they lie in memory.
static_assert(std::endian::native == std::endian::little);

namespace protocol {
namespace {

u8* At(void* object, const Field& field)
{
    return static_cast<u8*>(object) + field.offset;
}
const u8* At(const void* object, const Field& field)
{
    return static_cast<const u8*>(object) + field.offset;
}

std::string& TextAt(void* at)
{
    return *static_cast<std::string*>(at);
}
const std::string& TextAt(const void* at)
{
    return *static_cast<const std::string*>(at);
}
std::vector<u8>& BytesAt(void* at)
{
    return *static_cast<std::vector<u8>*>(at);
}
const std::vector<u8>& BytesAt(const void* at)
{
    return *static_cast<const std::vector<u8>*>(at);
}

// A number of any width, widened by its sign.
u64 GetNumber(u8 width, bool isSigned, const void* at)
{
    switch (width) {
    case 1: {
        u8 value;
        std::memcpy(&value, at, sizeof value);
        return isSigned ? u64(i64(i8(value))) : value;
    }
    case 2: {
        u16 value;
        std::memcpy(&value, at, sizeof value);
        return isSigned ? u64(i64(i16(value))) : value;
    }
    case 4: {
        u32 value;
        std::memcpy(&value, at, sizeof value);
        return isSigned ? u64(i64(i32(value))) : value;
    }
    default: {
        u64 value;
        std::memcpy(&value, at, sizeof value);
        return value;
    }
    }
}
u64 GetNumber(const Field& field, const void* at)
{
    return GetNumber(field.width, field.isSigned, at);
}

void SetNumber(const Field& field, void* at, u64 value)
{
    std::memcpy(at, &value, field.width);
}

// A copy whose usual sizes the compiler knows.
void CopyNumber(void* to, const void* from, u8 width)
{
    switch (width) {
    case 1:
        std::memcpy(to, from, 1);
        break;
    case 2:
        std::memcpy(to, from, 2);
        break;
    case 4:
        std::memcpy(to, from, 4);
        break;
    default:
        std::memcpy(to, from, 8);
    }
}

// Numbers that lie side by side: mostly 16 bytes at most, for which a call costs more than the copy.
[[gnu::always_inline]] inline void CopyRun(u8* to, const u8* from, size_t size)
{
    const auto copyEnds = [=]<class Half>(Half first) { // they may overlap
        Half last;
        std::memcpy(&first, from, sizeof first);
        std::memcpy(&last, from + size - sizeof last, sizeof last);
        std::memcpy(to, &first, sizeof first);
        std::memcpy(to + size - sizeof last, &last, sizeof last);
    };
    if (size > 16)
        std::memcpy(to, from, size);
    else if (size >= 8)
        copyEnds(u64());
    else if (size >= 4)
        copyEnds(u32());
    else if (size >= 2)
        copyEnds(u16());
    else
        *to = *from;
}

// The elements of an array field.
struct Elements {
    u8* first;
    size_t size;
};
Elements ElementsOf(const Field& field, void* object)
{
    u8* at = At(object, field);
    if (field.amount == Amount::Fixed)
        return {at, field.fixed};
    const Array::Elements found = field.array->elements(at);
    return {static_cast<u8*>(found.first), found.size};
}
struct ConstElements {
    const u8* first;
    size_t size;
};
ConstElements ElementsOf(const Field& field, const void* object)
{
    const Elements found = ElementsOf(field, const_cast<void*>(object));
    return {found.first, found.size};
}

u64 CountOf(const Field& array, const void* object)
{
    return GetNumber(array.countWidth, array.isCountSigned, static_cast<const u8*>(object) + array.countOffset);
}

std::nullptr_t Fail(const Layout& layout, const Field& field, std::string_view what, std::string* fault)
{
    if (fault)
        *fault = fmt::format("{}.{}: {}", layout.name, field.name, what);
    return nullptr;
}

size_t SmallestElement(const Field& field)
{
    switch (field.kind) {
    case Kind::Number:
        return field.width;
    case Kind::Text:
    case Kind::Sized:
        return 2;
    case Kind::Record:
        return field.record->Smallest();
    default:
        return 0;
    }
}

// ---- writing
// Each function gets the place where it begins and answers the one where it has ended, null after a failure. So the
// place stays in a register: through the buffer, each field would wait for the one before.

u8* WriteFields(const Layout& layout, const void* object, Buffer& body, u8* to, std::string* fault);

u8* WriteBytes(const void* bytes, size_t size, Buffer& body, u8* to)
{
    to = body.Room(to, size);
    if (size)
        std::memcpy(to, bytes, size);
    return to + size;
}

u8* WriteElement(const Field& field, const u8* at, Buffer& body, u8* to, std::string* fault)
{
    switch (field.kind) {
    case Kind::Number:
        return WriteBytes(at, field.width, body, to);
    case Kind::Text: {
        std::string_view text = TextAt(at);
        text = field.isSecret ? text.substr(0, field.limit - 1) : common::Utf8Prefix(text, field.limit - 1);
        const u16 size = u16(text.size());
        to = WriteBytes(&size, sizeof size, body, to);
        return WriteBytes(text.data(), size, body, to);
    }
    case Kind::Sized: {
        const std::vector<u8>& bytes = BytesAt(at);
        const u16 none = 0;
        return bytes.empty() ? WriteBytes(&none, sizeof none, body, to)
                             : WriteBytes(bytes.data(), bytes.size(), body, to);
    }
    case Kind::Record:
        return WriteFields(*field.record, at, body, to, fault);
    default:
        return to;
    }
}

u8* WriteArray(const Layout& layout, const Field& field, const void* object, Buffer& body, u8* to, std::string* fault)
{
    const ConstElements elements = ElementsOf(field, object);
    const u64 count = field.amount == Amount::Counted ? CountOf(field, object) : elements.size;
    if (count > elements.size)
        return Fail(layout, field, "has fewer elements than its count says", fault);
    if (count == 0 && elements.size > 0)
        return Fail(layout, field, "has elements, but its count is 0", fault);
    if (field.kind == Kind::Bytes)
        return WriteBytes(elements.first, elements.size, body, to);
    if (field.kind == Kind::Number)
        return WriteBytes(elements.first, count * field.width, body, to);
    for (size_t i = 0; i < count && to; ++i)
        to = WriteElement(field, elements.first + i * field.stride, body, to, fault);
    return to;
}

u8* WriteFields(const Layout& layout, const void* object, Buffer& body, u8* to, std::string* fault)
{
    const Field* field = layout.fields.data();
    for (const Field* const last = field + layout.fields.size(); field != last && to;) {
        if (field->runFields) {
            to = body.Room(to, field->runBytes);
            CopyRun(to, At(object, *field), field->runBytes);
            to += field->runBytes;
            field += field->runFields;
            continue;
        }
        to = field->amount == Amount::One ? WriteElement(*field, At(object, *field), body, to, fault)
                                          : WriteArray(layout, *field, object, body, to, fault);
        ++field;
    }
    return to;
}

// ---- reading
// In the same way, between the place and the end of the body.

const u8* ReadFields(const Layout& layout, void* object, const u8* from, const u8* end, std::string* fault);

// The bytes behind a count of 16 bits, at most what is left. `from` moves behind them; it is null when there is no
// count.
Bytes ReadBlock(const u8*& from, const u8* end)
{
    u16 size;
    if (end - from < ptrdiff_t(sizeof size)) {
        from = nullptr;
        return {};
    }
    std::memcpy(&size, from, sizeof size);
    const Bytes block(from + sizeof size, std::min<size_t>(size, size_t(end - from) - sizeof size));
    from = block.data() + block.size();
    return block;
}

const u8* ReadElement(const Layout& layout, const Field& field, u8* at, const u8* from, const u8* end,
                      std::string* fault)
{
    switch (field.kind) {
    case Kind::Number:
        if (end - from < field.width)
            break;
        CopyNumber(at, from, field.width);
        return from + field.width;
    case Kind::Text: {
        const Bytes block = ReadBlock(from, end);
        if (!from)
            break;
        std::string& target = TextAt(at);
        target.assign(reinterpret_cast<const char*>(block.data()), block.size());
        if (!field.isSecret)
            target = common::CleanUtf8(std::move(target)); // mostly the same memory
        return from;
    }
    case Kind::Sized: {
        const Bytes block = ReadBlock(from, end);
        if (!from)
            break;
        BytesAt(at).assign(block.data() - sizeof(u16), from);
        return from;
    }
    case Kind::Record:
        return ReadFields(*field.record, at, from, end, fault);
    case Kind::Local:
        field.forget(at);
        return from;
    default:
        return from;
    }
    return Fail(layout, field, "lies past the end of the body", fault);
}

const u8* ReadArray(const Layout& layout, const Field& field, void* object, const u8* from, const u8* end,
                    std::string* fault)
{
    const size_t left = size_t(end - from);
    u64 count = field.fixed;
    if (field.amount == Amount::Counted) {
        count = CountOf(field, object);
        if (i64(count) < 0)
            return Fail(layout, field, "has a negative count", fault);
    }
    if (field.kind == Kind::Bytes)
        count = std::min<u64>(count, left);
    else if (count > left || count * SmallestElement(field) > left)
        return Fail(layout, field, "has more elements than the body can hold", fault);

    u8* first = At(object, field);
    if (field.kind == Kind::Number || field.kind == Kind::Bytes) {
        const size_t size = size_t(count) * field.stride;
        if (field.amount == Amount::Counted) {
            field.array->assign(first, from, size_t(count));
        } else {
            std::memcpy(first, from, size);
            std::memset(first + size, 0, field.fixed * field.stride - size);
        }
        return from + size;
    }
    if (field.amount == Amount::Counted)
        first = static_cast<u8*>(field.array->resize(first, size_t(count)));
    for (size_t i = 0; i < count && from; ++i)
        from = ReadElement(layout, field, first + i * field.stride, from, end, fault);
    return from;
}

const u8* ReadFields(const Layout& layout, void* object, const u8* from, const u8* end, std::string* fault)
{
    const Field* field = layout.fields.data();
    for (const Field* const last = field + layout.fields.size(); field != last && from;) {
        if (field->runFields && end - from >= field->runBytes) {
            CopyRun(At(object, *field), from, field->runBytes);
            from += field->runBytes;
            field += field->runFields;
            continue;
        }
        from = field->amount == Amount::One ? ReadElement(layout, *field, At(object, *field), from, end, fault)
                                            : ReadArray(layout, *field, object, from, end, fault);
        ++field;
    }
    return from;
}

// ---- resetting and comparing

void ResetElement(const Field& field, u8* at)
{
    switch (field.kind) {
    case Kind::Number:
        std::memset(at, 0, field.width);
        break;
    case Kind::Text:
        TextAt(at).clear();
        break;
    case Kind::Sized:
        BytesAt(at).clear();
        break;
    case Kind::Bytes:
        *at = 0;
        break;
    case Kind::Record:
        Reset(*field.record, at);
        break;
    case Kind::Local:
        field.forget(at);
        break;
    }
}

bool IsElementEqual(const Field& field, const u8* one, const u8* other)
{
    switch (field.kind) {
    case Kind::Number:
        return std::memcmp(one, other, field.width) == 0;
    case Kind::Text:
        return TextAt(one) == TextAt(other);
    case Kind::Sized:
        return BytesAt(one) == BytesAt(other);
    case Kind::Bytes:
        return *one == *other;
    case Kind::Record:
        return IsEqual(*field.record, one, other);
    case Kind::Local:
        break;
    }
    return true;
}

// ---- showing

void DumpText(std::string_view text, std::string& out)
{
    out += '"';
    for (const char letter : text) {
        if (letter == '"' || letter == '\\')
            (out += '\\') += letter;
        else if (letter == '\n')
            out += "\\n";
        else if (u8(letter) < 0x20 || letter == 0x7F)
            fmt::format_to(std::back_inserter(out), "\\x{:02x}", u8(letter));
        else
            out += letter;
    }
    out += '"';
}

void DumpBytes(Bytes bytes, std::string& out)
{
    out += "0x";
    for (const u8 byte : bytes)
        fmt::format_to(std::back_inserter(out), "{:02x}", byte);
}

void DumpFields(const Layout& layout, const void* object, Secrets secrets, std::string& out);

void DumpElement(const Field& field, const u8* at, Secrets secrets, std::string& out)
{
    switch (field.kind) {
    case Kind::Number:
        if (field.isSigned)
            fmt::format_to(std::back_inserter(out), "{}", i64(GetNumber(field, at)));
        else
            fmt::format_to(std::back_inserter(out), "{}", GetNumber(field, at));
        break;
    case Kind::Text:
        if (field.isSecret) // any bytes
            DumpBytes({reinterpret_cast<const u8*>(TextAt(at).data()), TextAt(at).size()}, out);
        else
            DumpText(TextAt(at), out);
        break;
    case Kind::Sized:
        DumpBytes(BytesAt(at), out);
        break;
    case Kind::Record:
        out += '{';
        DumpFields(*field.record, at, secrets, out);
        out += '}';
        break;
    default:
        break;
    }
}

void DumpValue(const Field& field, const void* object, Secrets secrets, std::string& out)
{
    if (field.isSecret && secrets == Secrets::Hide) {
        out += "***";
        return;
    }
    if (field.amount == Amount::One)
        return DumpElement(field, At(object, field), secrets, out);

    const ConstElements elements = ElementsOf(field, object);
    if (field.kind == Kind::Bytes) {
        DumpBytes({elements.first, elements.size}, out);
    } else if (field.isText) {
        DumpText({reinterpret_cast<const char*>(elements.first), elements.size}, out);
    } else {
        out += '[';
        for (size_t i = 0; i < elements.size; ++i) {
            out += i ? " " : "";
            DumpElement(field, elements.first + i * field.stride, secrets, out);
        }
        out += ']';
    }
}

void DumpFields(const Layout& layout, const void* object, Secrets secrets, std::string& out)
{
    const char* gap = "";
    for (const Field& field : layout.fields) {
        if (field.kind == Kind::Local)
            continue;
        out += gap;
        gap = " ";
        (out += field.name) += '=';
        DumpValue(field, object, secrets, out);
    }
}

// ---- reading text

class Parser {
public:
    explicit Parser(std::string_view text) : m_text(text) {}

    // Up to `end` ('}' of a record, or 0 for the end of the line).
    bool Fields(const Layout& layout, void* object, char end)
    {
        Reset(layout, object);
        std::vector<bool> isGiven(layout.fields.size());
        while (Peek() != end) {
            const std::string_view name = Word();
            const Field* field = layout.Find(name);
            if (!field || field->kind == Kind::Local)
                return Fail(fmt::format("{} has no field '{}'", layout.name, name));
            if (Peek() != '=')
                return Fail(fmt::format("'=' expected after {}.{}", layout.name, name));
            ++m_at;
            if (!Value(*field, object))
                return Fail(fmt::format("{}.{} has a wrong value", layout.name, name));
            isGiven[size_t(field - layout.fields.data())] = true;
        }
        if (end)
            ++m_at;
        for (const Field& field : layout.fields) {
            const Field& count = layout.fields[field.count];
            if (field.amount == Amount::Counted && !isGiven[field.count])
                SetNumber(count, At(object, count),
                          std::max<u64>(GetNumber(count, At(object, count)), ElementsOf(field, object).size));
        }
        return true;
    }

    std::string_view Word()
    {
        Peek();
        const size_t start = m_at;
        while (m_at < m_text.size() && !std::strchr(" \t,=[]{}\"", m_text[m_at]))
            ++m_at;
        return m_text.substr(start, m_at - start);
    }

    const std::string& Fault() const { return m_fault; }

private:
    // The next character that isn't a gap; 0 at the end.
    char Peek()
    {
        while (m_at < m_text.size() && std::strchr(" \t,\r\n", m_text[m_at]))
            ++m_at;
        return m_at < m_text.size() ? m_text[m_at] : '\0';
    }

    bool Fail(std::string text)
    {
        if (m_fault.empty())
            m_fault = std::move(text);
        return false;
    }

    bool Value(const Field& field, void* object)
    {
        u8* at = At(object, field);
        if (field.amount == Amount::One)
            return Element(field, at);

        if (field.kind == Kind::Bytes || (field.isText && Peek() == '"')) {
            std::string bytes;
            if (!Block(bytes) || (field.fixed && bytes.size() > field.fixed))
                return false;
            if (field.amount == Amount::Counted)
                at = static_cast<u8*>(field.array->resize(at, bytes.size()));
            if (!bytes.empty())
                std::memcpy(at, bytes.data(), bytes.size());
            return true;
        }
        if (Peek() != '[')
            return false;
        ++m_at;
        for (size_t i = 0; Peek() != ']'; ++i) {
            u8* first = at;
            if (field.amount == Amount::Counted)
                first = static_cast<u8*>(field.array->resize(at, i + 1));
            else if (i == field.fixed)
                return false;
            if (!Element(field, first + i * field.stride))
                return false;
        }
        ++m_at;
        return true;
    }

    bool Element(const Field& field, u8* at)
    {
        switch (field.kind) {
        case Kind::Number:
            return Number(field, at);
        case Kind::Text:
            return Block(TextAt(at));
        case Kind::Sized: {
            std::string bytes;
            if (!Block(bytes))
                return false;
            BytesAt(at).assign(bytes.begin(), bytes.end());
            return true;
        }
        case Kind::Record:
            if (Peek() != '{')
                return false;
            ++m_at;
            return Fields(*field.record, at, '}');
        default:
            return false;
        }
    }

    bool Number(const Field& field, u8* at)
    {
        std::string_view digits = Word();
        const bool isNegative = digits.starts_with('-');
        if (isNegative)
            digits.remove_prefix(1);
        const int base = digits.starts_with("0x") ? 16 : 10;
        if (base == 16)
            digits.remove_prefix(2);
        u64 value = 0;
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, base);
        if (error != std::errc() || end != digits.data() + digits.size() || digits.empty())
            return false;
        if (isNegative)
            value = 0 - value;
        SetNumber(field, at, value);
        return GetNumber(field, at) == value; // else it doesn't fit
    }

    // A quoted text, or 0x and hexadecimal digits.
    bool Block(std::string& out)
    {
        out.clear();
        if (Peek() != '"') {
            std::string_view digits = Word();
            if (!digits.starts_with("0x") || digits.size() % 2)
                return false;
            for (digits.remove_prefix(2); !digits.empty(); digits.remove_prefix(2))
                if (!HexByte(digits, out))
                    return false;
            return true;
        }
        for (++m_at; m_at < m_text.size(); ++m_at) {
            const char letter = m_text[m_at];
            if (letter == '"') {
                ++m_at;
                return true;
            }
            if (letter != '\\') {
                out += letter;
                continue;
            }
            const char code = ++m_at < m_text.size() ? m_text[m_at] : '\0';
            if (code == 'n') {
                out += '\n';
            } else if (code == 'x') {
                if (!HexByte(m_text.substr(m_at + 1), out))
                    return false;
                m_at += 2;
            } else {
                out += code;
            }
        }
        return Fail("a text has no closing quote");
    }

    static bool HexByte(std::string_view digits, std::string& out)
    {
        u8 byte = 0;
        const bool isByte =
            digits.size() >= 2 && std::from_chars(digits.data(), digits.data() + 2, byte, 16).ptr == digits.data() + 2;
        out += char(byte);
        return isByte;
    }

    std::string_view m_text;
    size_t m_at = 0;
    std::string m_fault;
};

// ---- converting

void ConvertElement(const Field& from, const u8* source, const Field& to, u8* target, ConvertRecord record)
{
    switch (to.kind) {
    case Kind::Number:
        SetNumber(to, target, GetNumber(from, source));
        break;
    case Kind::Text:
        TextAt(target) = TextAt(source);
        break;
    case Kind::Sized:
        BytesAt(target) = BytesAt(source);
        break;
    case Kind::Bytes:
        *target = *source;
        break;
    case Kind::Record:
        if (!record || !record(*from.record, source, *to.record, target))
            Convert(*from.record, source, *to.record, target, record);
        break;
    case Kind::Local:
        break;
    }
}

// ---- random content

void RandomElement(const Field& field, u8* at, std::mt19937& random)
{
    switch (field.kind) {
    case Kind::Number:
        SetNumber(field, at, u64(random()) << 32 | random());
        break;
    case Kind::Text: {
        static constexpr std::string_view kLetters[] = {"a", "Z", "7", " ", "\"", "\\", "\n", "é", "龙", "🐉"};
        std::string& text = TextAt(at);
        text.clear();
        for (size_t left = random() % 20; left > 0; --left) {
            const std::string_view letter = kLetters[random() % std::size(kLetters)];
            if (text.size() + letter.size() < field.limit)
                text += letter;
        }
        break;
    }
    case Kind::Sized: {
        std::vector<u8>& bytes = BytesAt(at);
        bytes.assign(2 + random() % 20, u8(random()));
        const u16 size = u16(bytes.size() - 2);
        std::memcpy(bytes.data(), &size, 2);
        break;
    }
    case Kind::Bytes:
        *at = u8(random());
        break;
    case Kind::Record:
        FillRandom(*field.record, at, random);
        break;
    case Kind::Local:
        break;
    }
}

} // namespace

void Buffer::Append(Bytes bytes)
{
    if (!bytes.empty())
        std::memcpy(Add(bytes.size()), bytes.data(), bytes.size());
}

void Buffer::Grow(size_t size)
{
    const size_t capacity = std::bit_ceil(std::max<size_t>(256, m_size + size));
    std::unique_ptr<u8[]> bytes(new u8[capacity]);
    if (m_size)
        std::memcpy(bytes.get(), m_bytes.get(), m_size);
    m_bytes = std::move(bytes);
    m_capacity = capacity;
}

size_t Layout::Smallest() const
{
    u32 size = smallest.load(std::memory_order_relaxed);
    if (size == 0 && !fields.empty()) {
        for (const Field& field : fields)
            size += u32(SmallestElement(field)) * (field.amount == Amount::One ? 1 : field.fixed);
        smallest.store(size, std::memory_order_relaxed);
    }
    return size;
}

const Field* Layout::Find(std::string_view field) const
{
    for (const Field& candidate : fields)
        if (candidate.name == field)
            return &candidate;
    return nullptr;
}

bool Encode(const Layout& layout, const void* object, Buffer& body, std::string* fault)
{
    const size_t start = body.Size();
    const u8* const end = WriteFields(layout, object, body, body.Room(body.Data() + start, 1), fault);
    body.Cut(end ? size_t(end - body.Data()) : start);
    return end;
}

bool Decode(const Layout& layout, void* object, Bytes body, std::string* fault)
{
    static constexpr u8 kNothing[1] = {};
    const u8* const begin = body.empty() ? kNothing : body.data();
    return ReadFields(layout, object, begin, begin + body.size(), fault);
}

void Reset(const Layout& layout, void* object)
{
    for (const Field& field : layout.fields) {
        u8* at = At(object, field);
        if (field.amount == Amount::One) {
            ResetElement(field, at);
        } else if (field.amount == Amount::Counted) {
            field.array->resize(at, 0);
        } else {
            for (size_t i = 0; i < field.fixed; ++i)
                ResetElement(field, at + i * field.stride);
        }
    }
}

void SetCounts(const Layout& layout, void* object)
{
    for (const Field& field : layout.fields) {
        if (field.kind == Kind::Record) {
            Elements elements{At(object, field), 1};
            if (field.amount != Amount::One)
                elements = ElementsOf(field, object);
            for (size_t i = 0; i < elements.size; ++i)
                SetCounts(*field.record, elements.first + i * field.stride);
        }
        if (field.amount == Amount::Counted) {
            const Field& count = layout.fields[field.count];
            SetNumber(count, At(object, count), ElementsOf(field, object).size);
        }
    }
}

bool IsEqual(const Layout& layout, const void* one, const void* other)
{
    for (const Field& field : layout.fields) {
        if (field.amount == Amount::One) {
            if (!IsElementEqual(field, At(one, field), At(other, field)))
                return false;
            continue;
        }
        const ConstElements first = ElementsOf(field, one), second = ElementsOf(field, other);
        if (first.size != second.size)
            return false;
        for (size_t i = 0; i < first.size; ++i)
            if (!IsElementEqual(field, first.first + i * field.stride, second.first + i * field.stride))
                return false;
    }
    return true;
}

std::string Dump(const Layout& layout, const void* object, Secrets secrets)
{
    std::string out(layout.name);
    if (!layout.fields.empty())
        out += ' ';
    DumpFields(layout, object, secrets, out);
    return out;
}

std::optional<std::string> DumpField(const Layout& layout, const void* object, std::string_view path)
{
    const size_t dot = path.find('.');
    const Field* field = layout.Find(path.substr(0, dot));
    if (!field || field->kind == Kind::Local)
        return {};
    if (dot != path.npos) {
        if (field->kind != Kind::Record || field->amount != Amount::One)
            return {};
        return DumpField(*field->record, At(object, *field), path.substr(dot + 1));
    }
    std::string value;
    DumpValue(*field, object, Secrets::Show, value);
    return value;
}

bool Parse(const Layout& layout, void* object, std::string_view fields, std::string* fault)
{
    Parser parser(fields);
    const bool isParsed = parser.Fields(layout, object, '\0');
    if (!isParsed && fault)
        *fault = parser.Fault();
    return isParsed;
}

AnyMessage ParseMessage(std::string_view line, std::string* fault)
{
    const std::string_view name = Parser(line).Word();
    const Layout* layout = Registry::Find(name);
    if (!layout) {
        if (fault)
            *fault = fmt::format("there is no message '{}'", name);
        return {};
    }
    AnyMessage message(*layout);
    const std::string_view fields = line.substr(size_t(name.data() - line.data()) + name.size());
    return Parse(*layout, message.Get(), fields, fault) ? std::move(message) : AnyMessage();
}

void Convert(const Layout& from, const void* source, const Layout& to, void* target, ConvertRecord record)
{
    for (const Field& field : to.fields) {
        const Field* other = from.Find(field.name);
        if (!other || other->kind != field.kind || (other->amount == Amount::One) != (field.amount == Amount::One))
            continue;
        const u8* read = At(source, *other);
        u8* write = At(target, field);
        if (field.amount == Amount::One) {
            ConvertElement(*other, read, field, write, record);
            continue;
        }
        const ConstElements elements = ElementsOf(*other, source);
        size_t size = elements.size;
        if (field.amount == Amount::Counted)
            write = static_cast<u8*>(field.array->resize(write, size));
        else
            size = std::min<size_t>(size, field.fixed);
        for (size_t i = 0; i < size; ++i)
            ConvertElement(*other, elements.first + i * other->stride, field, write + i * field.stride, record);
    }
}

void FillRandom(const Layout& layout, void* object, std::mt19937& random)
{
    for (const Field& field : layout.fields) {
        u8* at = At(object, field);
        if (field.isCount) {
            SetNumber(field, at, random() % 6);
        } else if (field.amount == Amount::One) {
            RandomElement(field, at, random);
        } else {
            size_t size = field.fixed;
            if (field.amount == Amount::Counted) {
                size = size_t(CountOf(field, object));
                at = static_cast<u8*>(field.array->resize(at, size));
            }
            for (size_t i = 0; i < size; ++i)
                RandomElement(field, at + i * field.stride, random);
        }
    }
}

} // namespace protocol
