// CL and UI: texts and how wide they are, colours, numbers, times, and pieces of script that run later.
#include "common/base64.h"
#include "common/digest.h"
#include "common/encoding.h"
#include "common/text.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/text_tools.h"
#include "game/index/font_config.h"
#include "game/lua/lua_task.h"
#include "game/script/api/guid_argument.h"
#include "game/script/api/shared_members.h"
#include "game/util/values/utility.h"

#include "engine/core/device.h"

#include <limits>

namespace {

// ---- How wide and high texts are

const FontInfo* Font(std::string_view name)
{
    return FontCfgDataPool::Instance().Get(name);
}

std::optional<int> GetFontStrWidth(TextOrNil font, TextOrNil text)
{
    const FontInfo* info = Font(font);
    return info ? std::optional(info->GetStrWidth(text)) : std::nullopt;
}

std::optional<int> GetFontStrHeight(TextOrNil font)
{
    const FontInfo* info = Font(font);
    return info ? std::optional(info->GetHeight()) : std::nullopt;
}

// With a picture for each "#FACE<...>#".
int GetRichEditFontStrWidth(TextOrNil font, TextOrNil text)
{
    constexpr std::string_view kFace = "#FACE";
    constexpr int kFaceWidth = 34;
    std::string_view rest = text;
    int width = 0;
    for (size_t face; (face = rest.find(kFace)) != rest.npos;) {
        width += GetFontStrWidth(font, {rest.data(), face}).value_or(0) + kFaceWidth;
        const size_t end = rest.find('#', face + 1);
        rest.remove_prefix(end == rest.npos ? rest.size() : end + 1);
    }
    return width + GetFontStrWidth(font, {rest.data(), rest.size()}).value_or(0);
}

// Head and tail; the head is what fits.
bool CutString(TextOrNil font, TextOrNil text, uint32_t width)
{
    const FontInfo* info = Font(font);
    if (!info)
        return false;
    const size_t fits = info->GetFittingLength(text, int(std::min(width, 0x7fffffffu)));
    return ReturnTable(text.substr(0, fits), text.substr(fits));
}

const SharedMembers s_widths = {
    Shared<GetFontStrWidth>("GetFontStrWidth"),
    Shared<GetFontStrHeight>("GetFontStrHeight"),
    Same(Member("CutString", CutString)),
};

const ClMembers s_heights = {
    Member("GetRichEditFontStrWidth", GetRichEditFontStrWidth),
    Member("GetFontRealHeight",
           [](TextOrNil font) {
               const FontInfo* info = Font(font);
               return info ? info->GetRealHeight() : -1;
           }),
};

// ---- Colours

// Of the links in all rich texts, by their numbers.
bool SetSystemColor(int link, TextOrNil colour)
{
    constexpr RDColor LinkColor::* kLinks[] = {&LinkColor::HighLight, &LinkColor::Select, &LinkColor::Title,
                                               &LinkColor::Name,      &LinkColor::Link,   &LinkColor::NPCLink,
                                               &LinkColor::ItemLink,  &LinkColor::UILink, &LinkColor::CloseLink};
    const bool isKnown = link >= 1 && link <= int(std::size(kLinks));
    if (isKnown)
        RDWndRichEdit::LinkColors().*kLinks[link - 1] = ColorUtility::GetColor(colour);
    return isKnown;
}

uint32_t MakeARGB(int a, int r, int g, int b)
{
    return uint32_t(a) << 24 | uint32_t(r) << 16 | uint32_t(g) << 8 | uint32_t(b);
}

const SharedMembers s_colours = {
    {Member("SetSystemColor", [](int link, TextOrNil colour) { SetSystemColor(link, colour); }),
     Member("SetSystemColor", SetSystemColor)},
    Shared<MakeARGB>("MakeARGB"),
    Shared<[](TextOrNil text) { return ColorUtility::GetColor(text).Color(); }>("GetColor"),
};

const ClMembers s_colourTable = {
    Member("SetColorTableData",
           [](int number, int r, int g, int b, int a) { ColorUtility::SetTableColor(number, RDColor(r, g, b, a)); }),
};

// ---- Numbers. Those that are too big for Lua come and go as decimal text.

std::string Plus(ScriptGuid a, ScriptGuid b)
{
    return std::to_string(a + b);
}

std::string Minus(ScriptGuid a, ScriptGuid b)
{
    return std::to_string(a - b);
}

std::string Multiply(ScriptGuid a, ScriptGuid b)
{
    return std::to_string(a * b);
}

std::optional<std::string> Divided(ScriptGuid a, ScriptGuid b)
{
    return b ? std::optional(std::to_string(a / b)) : std::nullopt;
}

// The number that so many hexadecimal digits spell; none when they aren't all there.
std::optional<uint32_t> Hex(std::string_view text, size_t digits)
{
    return text.size() < digits ? std::nullopt : common::WholeNumber<uint32_t>(text.substr(0, digits), 16);
}

bool HexToInt(TextOrNil text)
{
    if (!text.data())
        return Return(0);
    const std::string_view digits = text.starts_with("0x") || text.starts_with("0X") ? text.substr(2) : text;
    const std::optional<uint32_t> number = Hex(digits, digits.size());
    if (digits.empty() || !number)
        throw ScriptError("no hexadecimal number of 32 bits");
    return Return(int32_t(*number));
}

const SharedMembers s_bigNumbers = {
    Shared<Plus>("Plus"),
    Shared<Minus>("Minus"),
    Shared<Multiply>("Multiply"),
    Shared<Divided>("Divided"),
    Same(Member("Less", [](ScriptGuid a, ScriptGuid b) { return a.value < b.value; })),
    {Member("HexToInt", [](TextOrNil text) { return HexToInt(text), 0; }), Member("HexToInt", HexToInt)},
};

// They wrap around, and nothing divided by 0 is 0.
template <class T, char Operation>
T Count(T a, T b)
{
    switch (Operation) {
    case '+':
        return T(uint32_t(a) + uint32_t(b));
    case '-':
        return T(uint32_t(a) - uint32_t(b));
    case '*':
        return T(uint32_t(a) * uint32_t(b));
    default:
        return b ? T(int64_t(a) / int64_t(b)) : 0;
    }
}

const ClMembers s_numbers = {
    Member("Add", Count<int32_t, '+'>),      Member("Sub", Count<int32_t, '-'>),
    Member("Mul", Count<int32_t, '*'>),      Member("Div", Count<int32_t, '/'>),
    Member("UIntAdd", Count<uint32_t, '+'>), Member("UIntSub", Count<uint32_t, '-'>),
    Member("UIntMul", Count<uint32_t, '*'>), Member("UIntDiv", Count<uint32_t, '/'>),
};

// ---- Pieces of script that run later

const SharedMembers s_tasks = {
    Shared<[](std::string script, uint32_t elapse, int count) {
        return LuaTask::Instance().AddTask(std::move(script), elapse, uint32_t(count));
    }>("AddDelayTask"),
    Done<[](uint32_t id) { LuaTask::Instance().DelTask(id); }>("DelDelayTask"),
    Done<[](uint32_t id, uint32_t elapse) { return LuaTask::Instance().SetElapse(id, elapse); }>("TaskSetElapse"),
    Done<[](uint32_t id, uint32_t count) { return LuaTask::Instance().SetCount(id, count); }>("TaskSetCount"),
    Done<[](uint32_t id, std::string script) { return LuaTask::Instance().SetScript(id, std::move(script)); }>(
        "TaskSetScript"),
    Done<[](uint32_t id, std::string key, std::string value) {
        return LuaTask::Instance().SetParam(id, key, std::move(value));
    }>("TaskSetParam"),
    Done<[](uint32_t id, TextOrNil key) { LuaTask::Instance().DelParam(id, key); }>("TaskDelParam"),
    Shared<[] { return LuaTask::Instance().GetCurrentTaskID(); }>("TaskGetCurrentTaskID"),
    Shared<[](uint32_t id) { return LuaTask::Instance().GetElapse(id); }>("TaskGetElapse"),
    Shared<[](uint32_t id) { return LuaTask::Instance().GetCount(id); }>("TaskGetCount"),
    Shared<[](uint32_t id) { return LuaTask::Instance().GetCurrentTimes(id); }>("TaskGetCurrentTimes"),
    Shared<[](uint32_t id, TextOrNil key) { return LuaTask::Instance().GetParam(id, key); }>("TaskGetParam"),
};

// ---- Times and the clipboard

// Of a moment in seconds since 1970, where the device is.
std::string FormatTime(ScriptGuid seconds, std::string format)
{
    constexpr uint64_t kLastMoment = 253'402'300'799; // of the year 9999
    if (seconds > kLastMoment)
        throw ScriptError("no calendar goes that far");
    return GetTimeStrWithFormat(int64_t(seconds.value), format);
}

const ClMembers s_texts = {
    Member("GetTimeStrWithFormat", FormatTime),
    Member("CopyTextToClipBoard", [](TextOrNil text) { engine::Device::SetClipboard(text); }),
    Member("GetTextToClipBoard", [] { return engine::Device::Clipboard(); }),
    Member("SetPasteboardText", [](TextOrNil) {}),
    // All texts are UTF-8 by now.
    Member("GBK2UTF8", [](std::string text) { return text; }),
    Member("UTF82GBK", [](std::string text) { return text; }),
};

// ---- Other spellings of texts

std::string UrlEncode(TextOrNil text)
{
    std::string encoded;
    for (const char c : text)
        if (c >= 33 && c <= 126)
            encoded += c;
        else
            encoded += fmt::format("%{:02x}", uint8_t(c));
    return encoded;
}

// "%xx" is a byte, "%uxxxx" half or all of a character. What is neither stays.
std::string UrlDecode(std::string_view text)
{
    std::string decoded;
    std::u16string wide; // a character beyond 16 bits comes in two escapes
    const auto flush = [&] {
        decoded += common::FromUtf16(wide);
        wide.clear();
    };
    while (!text.empty()) {
        if (const auto unit = text.starts_with("%u") ? Hex(text.substr(2), 4) : std::nullopt) {
            wide += char16_t(*unit);
            text.remove_prefix(6);
            continue;
        }
        flush();
        const auto byte = text.front() == '%' ? Hex(text.substr(1), 2) : std::nullopt;
        decoded += byte ? char(*byte) : text.front() == '+' ? ' ' : text.front();
        text.remove_prefix(byte ? 3 : 1);
    }
    flush();
    return decoded;
}

bool Base64Decode(std::string_view text)
{
    const std::optional<std::string> bytes = common::DecodeBase64(text);
    if (!bytes)
        throw ScriptError("the text is no Base64");
    return Return(*bytes);
}

const UiMembers s_spellings = {
    Member("Lua_UrlEncode", [](TextOrNil text) { return Return(UrlEncode(text)); }),
    Member("Lua_UrlDecode", [](TextOrNil text) { return Return(UrlDecode(text)); }),
    Member("Lua_MD5String", [](TextOrNil text) { return Return(common::Md5HexUpper(text)); }),
    Member("Lua_Str2GUID", [](TextOrNil text) { return Return(std::to_string(Utility::Str2GUID(text))); }),
    Member("Lua_GUID2Str", [](std::string_view guid) { return Return(Utility::GUID2Str(guid)); }),
    Member("Lua_Base64Encode", [](TextOrNil text) { return Return(common::EncodeBase64(text)); }),
    Member("Lua_Base64Decode", Base64Decode),
};

} // namespace
