#include "game/gui/tip_layout.h"

#include "common/encoding.h"
#include "common/json.h"
#include "game/base/debug.h"
#include "game/gui/color_utility.h"
#include "game/gui/usual_font.h"
#include "game/index/font_config.h"
#include "game/index/resource_index.h"

#include <algorithm>
#include <stdexcept>

using nlohmann::json;

// ---- Reading

namespace {

std::optional<int> IntegerOf(const json& value)
{
    if (!value.is_number_integer())
        return std::nullopt;
    const double number = value.get<double>();
    return number >= INT32_MIN && number <= INT32_MAX ? std::optional(value.get<int>()) : std::nullopt;
}

void Take(const json& element, const char* key, std::optional<int>& to)
{
    if (const auto found = element.find(key); found != element.end())
        to = IntegerOf(*found);
}

void Take(const json& element, const char* key, std::optional<std::string>& to)
{
    if (const auto found = element.find(key); found != element.end() && found->is_string())
        to = found->get<std::string>();
}

bool TakeTruth(const json& element, const char* key, bool numbers = false)
{
    const auto found = element.find(key);
    if (found == element.end())
        return false;
    return found->is_boolean() ? found->get<bool>() : numbers && IntegerOf(*found).value_or(0) != 0;
}

void TakeColor(const json& element, std::optional<uint32_t>& to)
{
    const auto found = element.find("color");
    if (found == element.end())
        return;
    if (found->is_string())
        to = ColorUtility::GetColor(found->get_ref<const std::string&>()).Color();
    else if (found->is_number_integer())
        to = uint32_t(found->get<int64_t>());
}

std::optional<TipEntry> ReadEntry(const json& element)
{
    constexpr std::pair<const char*, TipEntry::Kind> kKinds[] = {{"all", TipEntry::All},
                                                                 {"set", TipEntry::Set},
                                                                 {"line", TipEntry::Line},
                                                                 {"img", TipEntry::Picture},
                                                                 {"text", TipEntry::Text}};
    const auto type = element.is_object() ? element.find("type") : element.end();
    const auto kind = std::ranges::find_if(kKinds, [&](const auto& one) {
        return element.is_object() && type != element.end() && type->is_string() && *type == one.first;
    });
    if (kind == std::end(kKinds))
        return std::nullopt;

    TipEntry entry{kind->second};
    for (const auto& [key, value] : {std::pair("width", &entry.width),
                                     {"height", &entry.height},
                                     {"offx", &entry.offx},
                                     {"offy", &entry.offy},
                                     {"posx", &entry.posx},
                                     {"posy", &entry.posy},
                                     {"left", &entry.left},
                                     {"align", &entry.align}})
        Take(element, key, *value);
    if (entry.align && (*entry.align < 0 || *entry.align > 255))
        throw std::runtime_error("an align is from 0 to 255");
    Take(element, "font", entry.font);
    Take(element, "info", entry.info);
    TakeColor(element, entry.color);
    entry.gray = TakeTruth(element, "gray");
    entry.animate = TakeTruth(element, "animate");
    entry.autoline = TakeTruth(element, "autoline", true);
    if (entry.kind == TipEntry::Picture) {
        const auto image = element.find("imgid");
        if (image == element.end() || !image->is_number_integer())
            return std::nullopt;
        entry.imgid = image->get<int64_t>();
    }
    return entry;
}

} // namespace

std::vector<TipEntry> ParseTipString(std::string_view description)
{
    std::vector<TipEntry> entries;
    if (description.empty() || description == "{}") {
        CDebug::Log("_Info is null");
        return entries;
    }
    try {
        const json elements = json::parse(description);
        if (!elements.is_array())
            CDebug::LogError("[错误]:解析json字符串错误，错误信息：{}", description);
        else
            for (const json& element : elements)
                if (std::optional<TipEntry> entry = ReadEntry(element))
                    entries.push_back(std::move(*entry));
    } catch (const std::exception& error) {
        CDebug::LogError("{}", error.what());
        CDebug::LogError("[异常]:tips解析json字符串有异常产生");
    }
    return entries;
}

// ---- Laying out

namespace {

constexpr int kMargin = 8; // on each side
constexpr int kGap = 2;    // between rows

const GUIAtlas* AtlasOf(const TipEntry& entry)
{
    return GUIAtlasDataPool::Instance().Get(entry.imgid);
}

bool HasSize(const TipEntry& entry)
{
    return entry.width && entry.height;
}

} // namespace

// Where the next thing of the row goes, as seen from the left margin and from the row's top.
struct TipLayout::Row {
    int top;
    int x = 0, y = 0;
    int height = 0;
    int extra = 0; // of the lines that a broken text has put below
    int right;     // edge of the content
};

void TipLayout::SetCurFont(const std::string& name)
{
    if (name == m_font)
        return;
    m_font = name;
    const FontInfo* const font = FontCfgDataPool::Instance().Get(name);
    m_fontHeight = fontSize > 0 ? fontSize : font ? font->FontWidth : FontCfgDataPool::defaultSize;
}

int TipLayout::GetStrWidth(std::string_view text) const
{
    const FontInfo* const font = FontOrUsual(m_font);
    return font ? font->GetStrWidth(text) : 0;
}

// What fits; one character at least, unless all of it may go to the next line.
std::string TipLayout::GetFirstString(std::string_view& text, int limit, bool mayGoOn) const
{
    const FontInfo* const font = FontOrUsual(m_font);
    size_t length = font ? font->GetLineLength(text, limit, mayGoOn) : text.size();
    if (length == 0 && !text.empty() && !mayGoOn)
        common::NextCharacter(text, length);
    const std::string first(text.substr(0, length));
    text.remove_prefix(length);
    return first;
}

void TipLayout::LayOut(std::vector<TipEntry> entries)
{
    draws.clear();
    std::erase_if(entries, [this](const TipEntry& entry) {
        if (entry.kind != TipEntry::All)
            return false;
        width = std::max(width, entry.width.value_or(0));
        height = std::max(height, entry.height.value_or(0));
        return true;
    });
    const Rows rows = CutRows(entries);
    width = std::max(width, CalcWidth(rows));
    Analyze(rows);
}

TipLayout::Rows TipLayout::CutRows(const std::vector<TipEntry>& entries)
{
    Rows rows;
    std::vector<TipEntry> row;
    for (const TipEntry& entry : entries) {
        std::string_view rest = entry.kind == TipEntry::Text && entry.info ? *entry.info : std::string_view();
        if (rest.find('\n') == rest.npos) {
            row.push_back(entry);
            continue;
        }
        TipEntry piece = entry;
        for (size_t end; (end = rest.find('\n')) != rest.npos; rest.remove_prefix(end + 1)) {
            piece.info = rest.substr(0, end);
            row.push_back(piece);
            rows.push_back(std::exchange(row, {}));
        }
        if (!rest.empty()) {
            piece.info = rest;
            row.push_back(piece);
        }
    }
    if (std::ranges::any_of(row, [](const TipEntry& entry) { return entry.kind != TipEntry::Set; }))
        rows.push_back(std::move(row));
    return rows;
}

int TipLayout::CalcWidth(const Rows& rows)
{
    int widest = 0;
    for (const std::vector<TipEntry>& row : rows) {
        int x = 0;
        for (const TipEntry& entry : row) {
            if (entry.kind == TipEntry::Text) {
                if (entry.font)
                    SetCurFont(*entry.font);
                if (entry.autoline && !entry.width)
                    break; // it fills what there is
                if (entry.info)
                    x += entry.autoline ? std::max(*entry.width, 0) : GetStrWidth(*entry.info);
            } else if (entry.kind == TipEntry::Picture) {
                if (HasSize(entry))
                    x += std::max(*entry.width, 0);
                else if (const GUIAtlas* const picture = entry.animate ? nullptr : AtlasOf(entry))
                    x += picture->Width;
            } else if (entry.kind == TipEntry::Set) {
                x = entry.posx ? *entry.posx : x + entry.offx.value_or(0);
            }
            widest = std::max(widest, x);
        }
    }
    return widest + 2 * kMargin;
}

void TipLayout::Analyze(const Rows& rows)
{
    constexpr uint32_t kLineColor = 0x96636363;
    SetCurFont("system");
    m_namesFont = true;
    m_color = 0xffffffff;
    int top = kMargin;
    for (const std::vector<TipEntry>& entries : rows) {
        Row row{.top = top, .right = width - 2 * kMargin};
        for (const TipEntry& entry : entries) {
            switch (entry.kind) {
            case TipEntry::Set:
                row.x = entry.posx ? *entry.posx : row.x + entry.offx.value_or(0);
                row.y = entry.posy ? *entry.posy : row.y + entry.offy.value_or(0);
                break;
            case TipEntry::Line:
                row.height = std::max(row.height, row.y + 1);
                if (row.right > row.x)
                    draws.push_back(
                        {TipEntry::Line, row.x + kMargin, row.top + row.extra + row.y, kLineColor, row.right - row.x});
                row.x = row.right;
                break;
            case TipEntry::Picture:
                PlacePicture(entry, row);
                break;
            case TipEntry::Text:
                PlaceText(entry, row);
                break;
            case TipEntry::All:
                break;
            }
        }
        top += row.extra + row.height + kGap;
    }
    height = std::max(height, rows.empty() ? 2 * kMargin : top + 10 - kGap);
}

void TipLayout::PlacePicture(const TipEntry& entry, Row& row)
{
    const bool isSized = HasSize(entry);
    TipDraw draw{TipEntry::Picture, row.x + kMargin, row.top + row.extra + row.y, entry.color.value_or(0xffffffff)};
    draw.imgid = entry.imgid;
    if (isSized) {
        draw.width = *entry.width;
        draw.height = *entry.height;
    }
    if (entry.imgid != 0) // else it only keeps the place
        draws.push_back(draw);
    const GUIAtlas* const picture = AtlasOf(entry);
    if (entry.animate || (!isSized && !picture))
        return;
    row.height = std::max(row.height, row.y + (isSized ? *entry.height : picture->Height));
    row.x += isSized ? *entry.width : picture->Width;
}

void TipLayout::PlaceText(const TipEntry& entry, Row& row)
{
    if (entry.font) {
        SetCurFont(*entry.font);
        m_namesFont = true;
    }
    m_color = entry.color.value_or(m_color);
    if (!entry.info || entry.info->empty())
        return;
    if (entry.autoline) {
        PlaceBroken(entry, row);
    } else {
        draws.push_back({.kind = TipEntry::Text,
                         .x = row.x + kMargin,
                         .y = row.top + row.extra + row.y,
                         .color = m_color,
                         .info = *entry.info,
                         .font = m_namesFont ? m_font : ""});
        row.height = std::max(row.height, row.y + m_fontHeight);
        row.x += GetStrWidth(*entry.info);
    }
    m_namesFont = false;
}

void TipLayout::PlaceBroken(const TipEntry& entry, Row& row)
{
    const bool hasLeft = entry.left.value_or(-1) >= 0;
    const int left = hasLeft ? *entry.left : row.x;
    const int wrapWidth = entry.width.value_or(row.right - left);
    if (wrapWidth < 1)
        return;
    const int room = hasLeft ? left + wrapWidth - row.x : wrapWidth;
    if (hasLeft && left < row.x)
        PlaceBeside(entry, row, left, wrapWidth, room);
    else
        PlaceBlock(entry, row, left, wrapWidth, room);
    if (entry.width) {
        row.x = left + *entry.width;
        row.y = 0;
    }
}

// The first piece stands behind what is in the row, the others below all of it.
void TipLayout::PlaceBeside(const TipEntry& entry, Row& row, int left, int wrapWidth, int room)
{
    std::string_view rest = *entry.info;
    const std::string font = m_namesFont ? m_font : "";
    const auto put = [&](std::string text, int x, int y) {
        draws.push_back({.kind = TipEntry::Text,
                         .x = x + kMargin,
                         .y = row.top + row.extra + y,
                         .color = m_color,
                         .info = std::move(text),
                         .font = font});
    };
    if (entry.align) {
        const int space = std::max(row.height - m_fontHeight, 0);
        row.y = *entry.align == 0 ? 0 : *entry.align == 1 ? space / 2 : space;
    }
    if (std::string first = room >= 1 ? GetFirstString(rest, room, true) : ""; !first.empty()) {
        const int end = row.x + GetStrWidth(first);
        put(std::move(first), row.x, row.y);
        row.x = end;
    }
    row.height = std::max(row.height, row.y + m_fontHeight);
    for (; !rest.empty(); row.height = m_fontHeight) {
        row.extra += row.height + kGap;
        std::string piece = GetFirstString(rest, wrapWidth);
        row.x = left + GetStrWidth(piece);
        row.y = 0;
        put(std::move(piece), left, 0);
    }
}

// All pieces together are one block of lines.
void TipLayout::PlaceBlock(const TipEntry& entry, Row& row, int left, int wrapWidth, int firstWidth)
{
    std::vector<std::string> pieces;
    for (std::string_view rest = *entry.info; !rest.empty();)
        pieces.push_back(GetFirstString(rest, pieces.empty() ? firstWidth : wrapWidth));
    const int step = m_fontHeight + kGap, block = int(pieces.size()) * step - kGap;
    if (entry.align)
        row.y = *entry.align == 0 ? 0 : *entry.align == 1 ? (row.height - block) / 2 : row.height - block;
    row.height = std::max(row.height, row.y + block);
    for (size_t i = 0; i < pieces.size(); ++i)
        draws.push_back({.kind = TipEntry::Text,
                         .x = (i == 0 ? row.x : left) + kMargin,
                         .y = row.top + row.extra + row.y + int(i) * step,
                         .color = m_color,
                         .info = pieces[i],
                         .font = m_namesFont ? m_font : ""});
    row.x = (pieces.size() > 1 ? left : row.x) + GetStrWidth(pieces.back());
    row.y += int(pieces.size() - 1) * step;
}
