/*
 * Converts between values and their text or byte forms. The functions in flat_text take
 * comma-separated numbers: fixed-size values go through Numbers, colours through Channels, and
 * curves and gradients, whose length stands in the text, through NumberWalk. Each of those readers
 * works on a local copy and assigns it only when everything was read, so a failure leaves the
 * caller's value alone. StringParseUtility adds fallback values, encoded and hexadecimal bytes and
 * tests on characters. TypeUtility searches one table for both directions between type names and
 * descriptors.
 */
#include "game/util/values/string_parse.h"

#include "game/base/debug.h"
#include "game/util/values/number_text.h"

#include <array>

namespace flat_text {
namespace {

// Treats the characters as a set, not as a word. A text made only of them gives an empty view;
// without that check substr would throw. The result points into the given text.
std::string_view TrimOf(std::string_view text, std::string_view characters)
{
    size_t first = text.find_first_not_of(characters);
    return first == text.npos ? std::string_view{} : text.substr(first, text.find_last_not_of(characters) - first + 1);
}

// Exactly as many numbers as there are places.
template <class T, size_t Count>
bool Numbers(std::string_view text, std::array<T, Count>& numbers)
{
    const std::vector<std::string_view> items = Items(text);
    if (items.size() != Count)
        return false;
    // Numbers before a faulty one are already stored when this gives up, so callers pass a scratch
    // array and not their result.
    for (size_t i = 0; i < Count; ++i)
        if (!ParseNumber(items[i], numbers[i]))
            return false;
    return true;
}

// Three or four numbers; `opaque` stands for a missing fourth.
template <class T>
bool Channels(std::string_view text, std::array<T, 4>& channels, T opaque)
{
    std::vector<T> read;
    // The letters, brackets and blanks are stripped from both ends, so "RGBA(1, 0, 0, 1)" and
    // "1,0,0,1" read alike.
    if (!ReadValue(TrimOf(text, "RGBA() "), read) || read.size() < 3 || read.size() > 4)
        return false;
    // Has to come before the copy: three numbers leave this place untouched, and a fourth
    // overwrites it.
    channels[3] = opaque;
    std::copy(read.begin(), read.end(), channels.begin());
    return true;
}

// Appends "(a,b)" to what the text already holds, which lets the curve and gradient writers nest
// groups.
template <class... Numbers>
void Join(std::string& text, Numbers... numbers)
{
    char before = '(';
    ((text += std::exchange(before, ','), AppendNumber(text, numbers)), ...);
    text += ')';
}

// The numbers of a text one by one, whatever brackets stand around them.
class NumberWalk {
public:
    explicit NumberWalk(std::string_view text)
    {
        // The "<=" lets a text that ends in a comma yield a last, empty part, and an empty text
        // yield one empty part.
        for (size_t from = 0; from <= text.size();) {
            size_t comma = std::min(text.find(',', from), text.size());
            m_parts.push_back(TrimOf(text.substr(from, comma - from), " ()"));
            from = comma + 1;
        }
    }
    // Can't wrap below zero, because Next checks it before it moves m_next.
    size_t Left() const { return m_parts.size() - m_next; }
    template <class T>
    bool Next(T& number)
    {
        // The part is used up even if it is no number, so a walk can't be resumed after a failure;
        // callers stop at the first false.
        return Left() > 0 && ParseNumber(m_parts[m_next++], number);
    }
    // A count of groups of that many numbers each.
    bool Count(size_t numbersEach, size_t& count)
    {
        uint32_t read = 0;
        // Dividing what is left bounds the count before anything is allocated for it, and can't
        // overflow as a product could. With 10 numbers left and 5 in each group, a count of 3 is
        // refused because it exceeds 2.
        if (!Next(read) || read > Left() / numbersEach)
            return false;
        count = read;
        return true;
    }

private:
    // Views into the text given to the constructor, which must outlive the walk.
    std::vector<std::string_view> m_parts;
    size_t m_next = 0;
};

} // namespace

// "(1, 2)" gives "1" and "2", and a text of nothing but blanks and brackets gives no items. Empty
// items in between are kept, so "1,,2" has three and fails a reader that wants two. Brackets are
// stripped only at the ends of the whole text: "(1,2),(3,4)" leaves a bracket on the items "2)"
// and "(3".
std::vector<std::string_view> Items(std::string_view text, char separator)
{
    std::vector<std::string_view> items;
    text = TrimOf(text, " ()");
    for (size_t from = 0; !text.empty() && from <= text.size();) {
        size_t end = std::min(text.find(separator, from), text.size());
        items.push_back(Trimmed(text.substr(from, end - from)));
        from = end + 1;
    }
    return items;
}

bool Read(std::string_view text, glm::vec2& value)
{
    std::array<float, 2> n;
    if (!Numbers(text, n))
        return false;
    value = {n[0], n[1]};
    return true;
}

bool Read(std::string_view text, glm::vec3& value)
{
    std::array<float, 3> n;
    if (!Numbers(text, n))
        return false;
    value = {n[0], n[1], n[2]};
    return true;
}

bool Read(std::string_view text, glm::vec4& value)
{
    std::array<float, 4> n;
    if (!Numbers(text, n))
        return false;
    value = {n[0], n[1], n[2], n[3]};
    return true;
}

bool Read(std::string_view text, glm::quat& value)
{
    std::array<float, 4> n;
    if (!Numbers(text, n))
        return false;
    // The text holds x, y, z, w, while the constructor takes w first.
    value = glm::quat(n[3], n[0], n[1], n[2]);
    return true;
}

bool Read(std::string_view text, engine::Area& value)
{
    std::array<float, 4> n;
    if (!Numbers(text, n))
        return false;
    value = {n[0], n[1], n[2], n[3]};
    return true;
}

bool Read(std::string_view text, engine::Color& value)
{
    std::array<float, 4> n;
    if (!Channels(text, n, 1.f))
        return false;
    value = {n[0], n[1], n[2], n[3]};
    return true;
}

bool Read(std::string_view text, engine::Color32& value)
{
    std::array<uint8_t, 4> n;
    // Here opaque is 255, not 1. The cast is needed because T is deduced from both arguments, and
    // a plain 255 would make it int.
    if (!Channels(text, n, uint8_t(255)))
        return false;
    value = {n[0], n[1], n[2], n[3]};
    return true;
}

// Expects a count and then five numbers for each key: in tangent, out tangent, tangent mode, time,
// value. "(1,(0,0,0,0.5,2))" has six numbers and gives one key at time 0.5 with value 2.
bool Read(std::string_view text, engine::AnimationCurve& value)
{
    NumberWalk numbers(text);
    size_t count = 0;
    // The total must match exactly, so numbers behind the last key are refused too.
    if (!numbers.Count(5, count) || numbers.Left() != 5 * count)
        return false;
    engine::AnimationCurve read;
    read.keys.resize(count);
    // The mode has no place in the key; it is read only to get past it to the time.
    int32_t tangentMode = 0;
    for (engine::Keyframe& key : read.keys)
        if (!numbers.Next(key.inTangent) || !numbers.Next(key.outTangent) || !numbers.Next(tangentMode) ||
            !numbers.Next(key.time) || !numbers.Next(key.value))
            return false;
    value = std::move(read);
    return true;
}

// Two counted lists follow each other: colour keys of time, red, green, blue, then alpha keys of
// time and alpha.
bool Read(std::string_view text, engine::Gradient& value)
{
    NumberWalk numbers(text);
    engine::Gradient read;
    size_t count = 0;
    if (!numbers.Count(4, count))
        return false;
    read.colorKeys.resize(count);
    for (engine::GradientColorKey& key : read.colorKeys)
        if (!numbers.Next(key.time) || !numbers.Next(key.color.r) || !numbers.Next(key.color.g) ||
            !numbers.Next(key.color.b))
            return false;
    // Can only be read after all colour keys, since the second count stands directly behind them.
    if (!numbers.Count(2, count))
        return false;
    read.alphaKeys.resize(count);
    for (engine::GradientAlphaKey& key : read.alphaKeys)
        if (!numbers.Next(key.time) || !numbers.Next(key.alpha))
            return false;
    value = std::move(read);
    return true;
}

// One decimal is kept, so 0.04 is written as "0.0" and reading it back doesn't restore the value.
// The other vector and quaternion writers round the same way.
void Write(const glm::vec2& value, std::string& text)
{
    text += fmt::format("({:.1f}, {:.1f})", value.x, value.y);
}

void Write(const glm::vec3& value, std::string& text)
{
    text += fmt::format("({:.1f}, {:.1f}, {:.1f})", value.x, value.y, value.z);
}

void Write(const glm::vec4& value, std::string& text)
{
    text += fmt::format("({:.1f}, {:.1f}, {:.1f}, {:.1f})", value.x, value.y, value.z, value.w);
}

void Write(const glm::quat& value, std::string& text)
{
    text += fmt::format("({:.1f}, {:.1f}, {:.1f}, {:.1f})", value.x, value.y, value.z, value.w);
}

void Write(const engine::Area& value, std::string& text)
{
    Join(text, value.x, value.y, value.width, value.height);
}

void Write(const engine::Color& value, std::string& text)
{
    Join(text, value.r, value.g, value.b, value.a);
}

void Write(const engine::Color32& value, std::string& text)
{
    Join(text, value.r, value.g, value.b, value.a);
}

void Write(const engine::AnimationCurve& value, std::string& text)
{
    text += '(';
    AppendNumber(text, value.keys.size());
    for (const engine::Keyframe& key : value.keys) {
        text += ',';
        // The 0 fills the place of the tangent mode that Read expects between the tangents and the
        // time; leaving it out would shift the numbers after it.
        Join(text, key.inTangent, key.outTangent, 0, key.time, key.value);
    }
    text += ')';
}

// Both counts are written even when there are no keys, so an empty gradient becomes "(0,0)". The
// alpha inside a colour key is not written, as alpha has keys of its own.
void Write(const engine::Gradient& value, std::string& text)
{
    text += '(';
    AppendNumber(text, value.colorKeys.size());
    for (const engine::GradientColorKey& key : value.colorKeys) {
        text += ',';
        Join(text, key.time, key.color.r, key.color.g, key.color.b);
    }
    text += ',';
    AppendNumber(text, value.alphaKeys.size());
    for (const engine::GradientAlphaKey& key : value.alphaKeys) {
        text += ',';
        Join(text, key.time, key.alpha);
    }
    text += ')';
}

} // namespace flat_text

// ---- Values

bool StringParseUtility::ParseColor(std::string_view text, engine::Color& value)
{
    return ParseOr(text, value, engine::Color::White());
}

bool StringParseUtility::ParseColorByte(std::string_view text, engine::Color& value)
{
    // The channels are read as whole numbers from 0 to 255 and turned into the float colour by the
    // assignment below.
    engine::Color32 bytes;
    bool read = ParseOr(text, bytes, {255, 255, 255, 255});
    value = bytes;
    return read;
}

float StringParseUtility::FloatParse(std::string_view text, float defultValue)
{
    return NumberOr(text, defultValue);
}

int32_t StringParseUtility::IntParse(std::string_view text, int32_t defultValue)
{
    return NumberOr(text, defultValue);
}

int64_t StringParseUtility::LongParse(std::string_view text, int64_t defultValue)
{
    return NumberOr(text, defultValue);
}

uint64_t StringParseUtility::UlongParse(std::string_view text, uint64_t defultValue)
{
    return NumberOr(text, defultValue);
}

float StringParseUtility::FloatParseListString(std::span<const std::string> texts, int index, float defultValue)
{
    // The index is checked from both sides before the element is touched, so a negative or too
    // large one gives the default.
    return index >= 0 && size_t(index) < texts.size() ? NumberOr(texts[size_t(index)], defultValue) : defultValue;
}

int32_t StringParseUtility::IntParseListString(std::span<const std::string> texts, int index, int32_t defultValue)
{
    return index >= 0 && size_t(index) < texts.size() ? NumberOr(texts[size_t(index)], defultValue) : defultValue;
}

uint32_t ConvertUtil::ToUInt32(std::string_view text)
{
    return NumberOr(text, uint32_t(0));
}

// ---- Bytes

std::string StringParseUtility::ReadString(BinaryReader& reader, common::Encoding encoding)
{
    // The length in front counts encoded bytes, not characters, and must be read first.
    return common::Decode(reader.Bytes(reader.Read<uint16_t>()), encoding);
}

// The length is stored in 16 bits, so at most 65535 encoded bytes fit.
void StringParseUtility::WriteString(BinaryWriter& writer, std::string_view text, common::Encoding encoding)
{
    std::string bytes = common::Encode(text, encoding);
    if (bytes.size() > 0xFFFF) {
        CDebug::LogError("a text of {} bytes was cut to 65535", bytes.size());
        bytes.clear();
        // Builds the text again character by character, so the cut never falls inside one. With
        // 30000 characters of 3 bytes each, 21845 are kept, which is exactly 65535 bytes.
        for (size_t at = 0; at < text.size();) {
            size_t from = at;
            common::NextCharacter(text, at);
            std::string character = common::Encode(text.substr(from, at - from), encoding);
            if (bytes.size() + character.size() > 0xFFFF)
                break;
            bytes += character;
        }
    }
    writer.Write(uint16_t(bytes.size()));
    writer.Bytes(bytes);
}

std::string StringParseUtility::BytesToHexStr(std::string_view bytes)
{
    std::string text;
    // High half first, so the byte 0xAB gives "AB". The casts matter where char is signed: a
    // negative byte would give a negative index.
    for (char byte : bytes)
        for (int digit : {uint8_t(byte) >> 4, uint8_t(byte) & 15})
            text += "0123456789ABCDEF"[digit];
    return text;
}

std::string StringParseUtility::HexStrToBytes(std::string_view text)
{
    std::string bytes;
    // Works in pairs; a single digit left at the end is ignored.
    for (size_t at = 0; at + 1 < text.size(); at += 2) {
        uint8_t byte = 0;
        const char* digits = text.data() + at;
        // Both characters must be used up: "1g" stops behind the 1 and throws. Unlike the number
        // parsers above, this one has no fallback value.
        if (std::from_chars(digits, digits + 2, byte, 16).ptr != digits + 2)
            throw std::runtime_error("not hexadecimal: " + std::string(text.substr(at, 2)));
        bytes += char(byte);
    }
    return bytes;
}

std::string StringParseUtility::SbytesToStr(std::span<const int8_t> sbytes, bool gb2312)
{
    std::string_view bytes(reinterpret_cast<const char*>(sbytes.data()), sbytes.size());
    // Cuts padding zeros at the end but keeps zeros in the middle. If all bytes are zero the
    // search gives npos, and adding 1 wraps it to 0, so the text is empty.
    bytes = bytes.substr(0, bytes.find_last_not_of('\0') + 1);
    return common::Decode(bytes, gb2312 ? common::Encoding::Gb2312 : common::Encoding::Utf8);
}

std::vector<int8_t> StringParseUtility::StrToSbytes(std::string_view text, bool gb2312)
{
    std::string bytes = common::Encode(text, gb2312 ? common::Encoding::Gb2312 : common::Encoding::Utf8);
    return {bytes.begin(), bytes.end()};
}

// ---- Texts

namespace {

// Whether the text begins with a double-byte character in these ranges of its encoding.
bool BeginsWithCode(std::string_view text, common::Encoding encoding, uint8_t firstLead, uint8_t lastLead,
                    uint8_t firstTrail)
{
    // Only the first character matters. Plain ASCII encodes to a single byte and fails the size
    // check, which also guards the access to the second byte.
    std::string bytes = common::Encode(text, encoding);
    return bytes.size() >= 2 && uint8_t(bytes[0]) >= firstLead && uint8_t(bytes[0]) <= lastLead &&
           uint8_t(bytes[1]) >= firstTrail && uint8_t(bytes[1]) <= 0xFE;
}

// Calls `test` with each character as a text of its own, until it answers false.
template <class Test>
bool AllCharacters(std::string_view text, Test test)
{
    for (size_t at = 0; at < text.size();) {
        size_t from = at;
        common::NextCharacter(text, at);
        if (!test(text.substr(from, at - from)))
            return false;
    }
    // An empty text passes whatever the test is, and so do the callers that return this directly.
    return true;
}

} // namespace

bool StringParseUtility::StartsWith(std::string_view text, size_t startIndex, std::string_view prefix)
{
    // The check must come first, since substr throws for a start beyond the end. The index counts
    // bytes.
    return startIndex <= text.size() && text.substr(startIndex).starts_with(prefix);
}

// Hashes UTF-16 units, not bytes: "ab" gives 97 * 32 + 98 = 3202. Unsigned arithmetic lets long
// texts wrap without undefined behaviour.
int32_t StringParseUtility::Hash(std::string_view text)
{
    uint32_t hash = 0;
    for (size_t at = 0; at < text.size();) {
        char32_t character = common::NextCharacter(text, at);
        if (character > 0xFFFF) {
            // Characters above 0xFFFF count as two surrogates: 0x1F600 enters as 0xD83D here and
            // as 0xDE00 below.
            hash = hash * 32 + (0xD7C0 + (character >> 10));
            character = 0xDC00 | (character & 0x3FF);
        }
        hash = hash * 32 + character;
    }
    return int32_t(hash);
}

bool StringParseUtility::IsChineseLetter(std::string_view text, size_t index)
{
    // The index counts UTF-16 units, so the byte length of that prefix is where the wanted
    // character begins. Behind the end the character is 0 and the answer false.
    size_t at = common::Utf16Prefix(text, index).size();
    char32_t character = at < text.size() ? common::NextCharacter(text, at) : 0;
    return character >= 0x4E00 && character <= 0x9FFF;
}

// True for any byte outside ASCII, so an accented Latin letter is enough.
bool StringParseUtility::IsChina(std::string_view text)
{
    return std::any_of(text.begin(), text.end(), [](char byte) { return uint8_t(byte) >= 0x80; });
}

bool StringParseUtility::WordsIScn(std::string_view text)
{
    // The two negations together mean that one character with a two-byte encoding suffices; an
    // empty text gives false.
    return !AllCharacters(text, [](std::string_view character) {
        return common::Encode(character, common::Encoding::Gb2312).size() != 2;
    });
}

bool StringParseUtility::IsOnlyContainsChinese(std::string_view text)
{
    return AllCharacters(text, [](std::string_view character) { return IsGBCode(character) || IsGBKCode(character); });
}

bool StringParseUtility::IsGBCode(std::string_view text)
{
    return BeginsWithCode(text, common::Encoding::Gb2312, 0xB0, 0xF7, 0xA0);
}

bool StringParseUtility::IsGBKCode(std::string_view text)
{
    return BeginsWithCode(text, common::Encoding::Gb2312, 0x81, 0xFE, 0x40);
}

bool StringParseUtility::IsBig5Code(std::string_view text)
{
    std::string bytes = common::Encode(text, common::Encoding::Big5);
    // Second bytes from 0x7F to 0xA0 are a gap in this encoding, which the single range in
    // BeginsWithCode can't leave out.
    uint8_t trail = bytes.size() >= 2 ? uint8_t(bytes[1]) : 0;
    return BeginsWithCode(text, common::Encoding::Big5, 0x81, 0xFE, 0x40) && (trail <= 0x7E || trail >= 0xA1);
}

bool StringParseUtility::IsStandardFileName(std::string_view text)
{
    size_t at = 0;
    // Only the first character is tested against 0xFF, so later ones may lie above it. An empty
    // text passes.
    bool foreign = !text.empty() && common::NextCharacter(text, at) > 0xFF;
    return !foreign && text.find_first_of("~!#$%^&*()+=|\\}]{[:;<,>?/\"") == text.npos;
}

std::string StringParseUtility::SpaceToNon_BreakingSpace(std::string_view text)
{
    std::string result;
    // Going byte by byte is fine in UTF-8, where the byte of a blank never occurs inside a longer
    // character. Each replacement takes two bytes, so the text grows.
    for (char c : text)
        result += c == ' ' ? std::string_view("\u00A0") : std::string_view(&c, 1);
    return result;
}

// Collects the values between "[mark]" and "[/]" in order of appearance. Where several marks fit
// at one place, the first in the list that also has an end wins, so their order matters.
std::vector<std::pair<std::string, std::string>> StringParseUtility::ParseSymbol(std::string_view text,
                                                                                 std::span<const std::string> marks)
{
    std::vector<std::pair<std::string, std::string>> found;
    for (size_t at = text.find('['); at < text.size(); at = text.find('[', at + 1)) {
        for (const std::string& mark : marks) {
            if (!StartsWith(text, at + 1, mark))
                continue;
            // For "x[b]hi[/]y" the bracket is at 1, the value begins at 1 + 1 + 2 = 4 and ends at
            // 6, which gives "hi".
            size_t from = at + mark.size() + 2; // behind the "]"
            // The value has a character at least.
            size_t end = from < text.size() ? text.find("[/]", from + 1) : text.npos;
            if (end == text.npos)
                continue;
            found.emplace_back(mark, text.substr(from, end - from));
            // Moves the outer search behind this value, so brackets inside it are not taken for
            // marks.
            at = end;
            break;
        }
    }
    // The result is never empty: a text without marks comes back whole under an empty mark.
    if (found.empty())
        found.emplace_back("", text);
    return found;
}

// ---- Names of types

namespace {

// Holds functions instead of descriptors, so the table can be constant while the descriptors are
// asked for only at a lookup.
struct NamedType {
    std::string_view name;
    const ValueType& (*one)();
    const ValueType& (*array)();
    bool primitive = false;
};

// Arithmetic types count as primitive unless the caller says otherwise.
template <class T, bool Primitive = std::is_arithmetic_v<T>>
constexpr NamedType Named(std::string_view name)
{
    return {name, &TypeOf<T>, &TypeOf<std::vector<T>>, Primitive};
}

// The entry for bool is written out because its array is kept as bytes; std::vector<bool> packs
// bits and has no separate elements. It thus shares its array type with "byte", and since that
// entry stands earlier, GetTypeName answers "byte[]" for both.
constexpr NamedType kNamedTypes[] = {
    Named<int8_t>("sbyte"),
    Named<uint8_t>("byte"),
    Named<int16_t>("short"),
    Named<uint16_t>("ushort"),
    Named<int32_t>("int"),
    Named<uint32_t>("uint"),
    Named<int64_t>("long"),
    Named<uint64_t>("ulong"),
    Named<char>("char"),
    {"bool", &TypeOf<bool>, &TypeOf<std::vector<uint8_t>>, true},
    Named<float>("float"),
    Named<double>("double"),
    Named<std::string>("string"),
    Named<glm::vec2>("Vector2"),
    Named<glm::vec3>("Vector3"),
    Named<glm::vec4>("Vector4"),
    Named<glm::quat>("Quaternion"),
    Named<engine::Area>("Rect"),
    Named<engine::Color>("Color"),
    Named<engine::Color32>("Color32"),
    Named<engine::AnimationCurve>("AnimationCurve"),
    Named<engine::Gradient>("Gradient"),
};

} // namespace

const ValueType* TypeUtility::GetType(std::string_view name)
{
    // One pair of brackets is removed, so "int[]" finds the array of int, while "int[][]" leaves
    // "int[]", which is no name in the table, and gives null.
    bool array = name.ends_with("[]");
    if (array)
        name.remove_suffix(2);
    for (const NamedType& type : kNamedTypes)
        if (type.name == name)
            return array ? &type.array() : &type.one();
    return nullptr;
}

std::string TypeUtility::GetTypeName(const ValueType& type)
{
    for (const NamedType& named : kNamedTypes) {
        // Compares addresses, so it relies on TypeOf answering the same object at each call. Types
        // outside the table answer their own name.
        if (&named.one() == &type)
            return std::string(named.name);
        if (&named.array() == &type)
            return std::string(named.name) + "[]";
    }
    return type.name;
}

// Array names such as "int[]" are not in the table and give false.
bool TypeUtility::IsPrimitive(std::string_view name)
{
    return std::any_of(std::begin(kNamedTypes), std::end(kNamedTypes),
                       [name](const NamedType& type) { return type.name == name && type.primitive; });
}
