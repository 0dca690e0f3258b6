/*
 * Reads and writes the loose text form in which round brackets carry no meaning. The vector
 * readers share ReadFloats, which clears its target, strips brackets, splits and then parses
 * number by number, so the target always holds defined values. The writers share Bracketed, which
 * puts the brackets back. The Parse functions report through their result, while GetValue in the
 * header builds on them and on the small number helpers here to answer plain values.
 */
#include "game/util/values/string_ex.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "game/util/values/number_text.h"

#include <cmath>
#include <span>

namespace {

// Removes brackets wherever they stand, not just at the ends, so "(1,(2),3)" becomes "1,2,3". The
// result is a new string, and callers must keep it alive while they use views into it.
std::string WithoutBrackets(std::string_view text)
{
    std::string bare;
    for (char c : Trimmed(text))
        if (c != '(' && c != ')')
            bare += c;
    return bare;
}

// A wrong number of parts is refused quietly with all values at zero; a part that is no number is
// logged as well. Numbers before the faulty part stay: "5,x,7" leaves 5 in the first place.
bool ReadFloats(std::string_view text, std::span<float> values, char separator)
{
    std::fill(values.begin(), values.end(), 0.f);
    std::string bare = WithoutBrackets(text);
    std::vector<std::string_view> parts = common::Split(bare, separator);
    if (parts.size() != values.size())
        return false;
    for (size_t i = 0; i < parts.size(); ++i)
        if (!ParseNumber(parts[i], values[i])) {
            engine::LogError("{} is no number in {}", parts[i], text);
            return false;
        }
    return true;
}

// The exchange gives "(" before the first number and "," before each later one, so a and b become
// "(a,b)".
template <class... Numbers>
std::string Bracketed(Numbers... numbers)
{
    std::string text;
    char before = '(';
    ((text += std::exchange(before, ','), AppendNumber(text, numbers)), ...);
    return text + ')';
}

} // namespace

void StringEx::Complain(std::string_view text)
{
    engine::LogError("can't read {}", text);
    engine::LogWarning("解析失败，返回默认值");
}

bool StringEx::ReadNumber(std::string_view text, double& value)
{
    return ParseNumber(text, value);
}

// In the default rounding mode a half goes to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
double StringEx::RoundHalfToEven(double value)
{
    return std::nearbyint(value);
}

bool StringEx::ParseVector2(std::string_view text, glm::vec2& value, char separator)
{
    // The span covers x and y as two neighbouring floats, so it relies on the components lying
    // side by side in memory.
    return ReadFloats(text, {&value.x, 2}, separator);
}

bool StringEx::ParseVector3(std::string_view text, glm::vec3& value, char separator)
{
    return ReadFloats(text, {&value.x, 3}, separator);
}

bool StringEx::ParseVector4(std::string_view text, glm::vec4& value, char separator)
{
    return ReadFloats(text, {&value.x, 4}, separator);
}

bool StringEx::ParseQuaternion(std::string_view text, glm::quat& value, char separator)
{
    glm::vec4 parts;
    bool read = ParseVector4(text, parts, separator);
    // The text has the order x, y, z, w but the constructor takes w first. After a failed read
    // this can be an all-zero quaternion, which is no rotation.
    value = glm::quat(parts.w, parts.x, parts.y, parts.z);
    return read;
}

bool StringEx::ParseColor(std::string_view text, engine::Color& value, char separator)
{
    value = {};
    std::string bare = WithoutBrackets(text);
    float parts[4];
    std::vector<std::string_view> items = common::Split(bare, separator);
    // The length is measured without brackets: "1,1,1,1" has 7 characters and is refused,
    // "255,0,0,255" has 11 and passes. A refused text leaves the default colour set above.
    if (bare.size() <= 8 || items.size() != 4)
        return false;
    for (size_t i = 0; i < 4; ++i)
        if (!ParseNumber(items[i], parts[i]))
            return false;
    value = {parts[0] / 255, parts[1] / 255, parts[2] / 255, parts[3] / 255};
    return true;
}

// "a:1,b,a:2" gives only a with 1: "b" is no pair, and emplace doesn't replace an existing key.
// Keys and values are not trimmed here.
std::map<std::string, std::string> StringEx::ParseMap(std::string_view text, char keyValue, char entries)
{
    std::map<std::string, std::string> map;
    for (std::string_view entry : common::Split(text, entries))
        if (std::vector<std::string_view> pair = common::Split(entry, keyValue); pair.size() == 2)
            map.emplace(pair[0], pair[1]);
    return map;
}

std::vector<std::string> StringEx::ParseList(std::string_view text, char separator)
{
    std::vector<std::string> list;
    for (std::string_view item : common::Split(Trimmed(text), separator))
        if (!item.empty())
            list.emplace_back(Trimmed(item));
    return list;
}

std::string StringEx::Write(const glm::vec2& value)
{
    return Bracketed(value.x, value.y);
}

std::string StringEx::Write(const glm::vec3& value)
{
    return Bracketed(value.x, value.y, value.z);
}

std::string StringEx::Write(const glm::vec4& value)
{
    return Bracketed(value.x, value.y, value.z, value.w);
}

std::string StringEx::Write(const glm::quat& value)
{
    return Bracketed(value.x, value.y, value.z, value.w);
}

std::string StringEx::Write(const engine::Color& value)
{
    return Bracketed(value.r, value.g, value.b);
}

// The ends may stand in either order, so "3~1" draws between 1 and 3. Parts behind the second are
// ignored.
float StringEx::GetRandom(std::string_view text)
{
    text = Trimmed(text);
    std::vector<std::string_view> ends = common::Split(text, '~');
    if (ends.size() > 1) {
        float a = GetValue<float>(ends[0]), b = GetValue<float>(ends[1]);
        return engine::Random::Float(std::min(a, b), std::max(a, b));
    }
    float value = 0;
    if (!ParseNumber(text, value))
        engine::LogError("解析失败！文本为：{}", text);
    return value;
}

std::string StringEx::ReplaceFirst(std::string_view text, std::string_view old, std::string_view replacement,
                                   size_t start)
{
    std::string result(text);
    // An empty search text would be found at once and the replacement inserted there, so it counts
    // as not found. `start` counts bytes, and one beyond the end finds nothing.
    size_t at = old.empty() ? text.npos : text.find(old, start);
    if (at != text.npos)
        result.replace(at, old.size(), replacement);
    return result;
}

bool StringEx::HasChinese(std::string_view text)
{
    // NextCharacter moves `at` forward itself, which is why the loop has no step of its own.
    for (size_t at = 0; at < text.size();)
        if (char32_t character = common::NextCharacter(text, at); character >= 0x4E00 && character <= 0x9FA5)
            return true;
    return false;
}
