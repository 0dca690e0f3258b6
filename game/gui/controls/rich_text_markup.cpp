#include "game/gui/controls/rich_text_markup.h"

#include "game/data/item_tables.h"
#include "game/gui/color_utility.h"
#include "game/lua/game_base_bridge.h"
#include "game/util/values/number_text.h"
#include "game/util/values/utility.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

// The numbers of the colour table that it has no names for.
constexpr std::pair<std::string_view, size_t> kMoreColours[] = {{"BLUE2", 36}, {"PINK2", 26}, {"PINK3", 37}};

} // namespace

// ---- RichEditScripData

const std::string* RichEditScripData::Find(std::string_view key) const
{
    const auto found = std::ranges::find(m_DataMap, key, [](const auto& pair) { return std::string_view(pair.first); });
    return found == m_DataMap.end() ? nullptr : &found->second;
}

std::string RichEditScripData::Get(std::string_view key) const
{
    const std::string* value = Find(key);
    return value ? *value : std::string();
}

void RichEditScripData::Set(std::string_view key, std::string value)
{
    if (const std::string* old = Find(key))
        const_cast<std::string&>(*old) = std::move(value);
    else
        m_DataMap.emplace_back(key, std::move(value));
}

// ---- GUIStringParse

RichCode GUIStringParse::KindOf(std::string_view text)
{
    constexpr std::pair<std::string_view, RichCode> kNames[] = {
        {"COLOR", RichCode::Colour},      {"AUTOCOLOR", RichCode::AutoColour},
        {"_TEXT", RichCode::Underline},   {"TITLE", RichCode::Title},
        {"IMAGE", RichCode::Image},       {"OFFSET", RichCode::Offset},
        {"POS", RichCode::Pos},           {"NAMELINK", RichCode::NameLink},
        {"LINK", RichCode::Link},         {"NPCLINK", RichCode::NPCLink},
        {"ITEMLINK", RichCode::ItemLink}, {"UILINK", RichCode::UILink},
        {"CLOSE", RichCode::Close},       {"FACE", RichCode::Face},
        {"DELLINE", RichCode::DelLine},   {"VOICE", RichCode::Voice},
    };
    bool isSelect;
    if (!text.starts_with('#'))
        return RichCode::None;
    if (IsSelect(text, isSelect))
        return RichCode::Select;
    if (int64_t id; IsImage(text, id))
        return RichCode::Picture;
    const auto found = std::ranges::find_if(kNames, [&](const auto& name) { return IsLinkControl(text, name.first); });
    return found == std::end(kNames) ? RichCode::None : found->second;
}

std::string_view GUIStringParse::InnerText(std::string_view text)
{
    text.remove_prefix(std::min<size_t>(text.size(), 1));
    return text.substr(0, text.find('#'));
}

bool GUIStringParse::IsLinkControl(std::string_view text, std::string_view name)
{
    return text.starts_with('#') && text.substr(1).starts_with(name);
}

size_t GUIStringParse::ParseControlCode(std::string_view text, RichEditScripData& record)
{
    if (!text.starts_with('#'))
        return 0;
    const std::string_view inner = InnerText(text);
    const size_t open = inner.find('<'), close = inner.find('>', std::min(open, inner.size()));
    record.m_ID = inner.substr(0, open);
    if (open == inner.npos) {
        Utility::Erase(record.m_ID, '>');
    } else {
        if (close != inner.npos)
            record.m_ID += inner.substr(close + 1);
        ParseControlDataCode(inner.substr(open + 1, close == inner.npos ? inner.npos : close - open - 1), record);
    }
    return inner.size() + 2;
}

// What has no key goes in front of the next value.
void GUIStringParse::ParseControlDataCode(std::string_view parameters, RichEditScripData& record)
{
    std::string pending;
    while (!parameters.empty()) {
        const std::string_view pair = parameters.substr(0, parameters.find(','));
        parameters.remove_prefix(std::min(pair.size() + 1, parameters.size()));
        const size_t colon = pair.find_first_of(":=");
        const std::string_view key = pair.substr(0, colon);
        pending += colon == pair.npos ? std::string_view() : pair.substr(colon + 1);
        if (!key.empty())
            record.Set(key, std::exchange(pending, {}));
    }
}

std::string GUIStringParse::DeParseScriptData(const RichEditScripData& record)
{
    std::string text = "#" + record.m_ID + "<";
    for (const auto& [key, value] : record.m_DataMap)
        text += fmt::format("{}{}:{}", text.back() == '<' ? "" : ",", key, value);
    return text + ">#";
}

std::string GUIStringParse::GetExtraMoveDataByScript(const RichEditScripData& record, uint32_t questID)
{
    const std::string* move = record.Find("MOVE");
    if (!move || *move == "0")
        return {};
    std::string text = "<STR:传送";
    for (const auto& [key, value] : record.m_DataMap)
        if (key != "STR")
            text += fmt::format(",{}:{}", key, value);
    return text + fmt::format(",QUESTID:{},TRANSFER:1>", questID);
}

size_t GUIStringParse::IsSelect(std::string_view text, bool& on)
{
    const std::string_view inner = InnerText(text);
    if (!text.starts_with('#') || inner.size() + 2 > text.size() || (inner != "SELECT" && inner != "SELECTEND"))
        return 0;
    on = inner == "SELECT";
    return inner.size();
}

size_t GUIStringParse::IsImage(std::string_view text, int64_t& id)
{
    constexpr std::string_view kName = "IMAGE";
    const std::string_view inner = InnerText(text);
    const int64_t read = IsLinkControl(text, kName) ? Utility::Atoll(inner.substr(kName.size())) : 0;
    if (read == 0)
        return 0;
    id = read;
    return inner.size();
}

size_t GUIStringParse::IsColor(std::string_view text, RDColor& colour, RDColor textColour, RDColor defaultColour)
{
    constexpr std::string_view kName = "COLOR";
    if (!IsLinkControl(text, kName))
        return 0;
    if (textColour.Color() == 0)
        textColour = ColorUtility::COLOR_WHITE_CONST;
    if (defaultColour.Color() == 0)
        defaultColour = ColorUtility::COLOR_BLACK_ALPHA;
    const std::string_view inner = InnerText(text);
    RichEditScripData record;
    ParseControlCode(text, record);
    if (record.m_ID != kName || record.m_DataMap.size() != 4) {
        colour = GetColor(inner.substr(kName.size()), textColour, defaultColour);
        return inner.size();
    }
    std::array<uint8_t, 4> parts{};
    constexpr const char* kKeys[] = {"R", "G", "B", "A"};
    bool isWhole = true;
    for (size_t i = 0; i < parts.size(); ++i)
        isWhole &= ParseNumber(record.Get(kKeys[i]), parts[i]);
    if (isWhole)
        colour = RDColor(parts[0], parts[1], parts[2], parts[3]);
    return inner.size();
}

RDColor GUIStringParse::GetColor(std::string_view name, const RDColor& textColour, const RDColor& defaultColour)
{
    constexpr std::string_view kPrefix = "COLOR_";
    if (name == "END")
        return textColour;
    if (name == "SPEAKER_TEXTCOLOR")
        return ColorUtility::COLOR_YELLOW;
    if (!name.starts_with(kPrefix))
        return defaultColour;
    name.remove_prefix(kPrefix.size());
    for (const auto& [more, number] : kMoreColours)
        if (name == more)
            return ColorUtility::COLORTABLE[number];
    // An unknown name is white there.
    const RDColor colour = ColorUtility::GetColor(name);
    return name.starts_with('#') || (colour == ColorUtility::COLOR_WHITE && name != "WHITE") ? defaultColour : colour;
}

// ---- Link colours

LinkColor::LinkColor()
{
    const auto named = [](const char* name) { return ColorUtility::GetColor(name); };
    Select = named("YELLOW");
    Title = named("SKYBLUE");
    Name = named("ORANGE");
    Link = named("GOLD2");
    NPCLink = named("GREENG");
    ItemLink = named("BLUE");
    UILink = CloseLink = named("BGREENG");
    HighLight = named("RED");
}

RDColor* LinkColor::Find(std::string_view key)
{
    constexpr std::pair<std::string_view, RDColor LinkColor::*> kFields[] = {
        {"Select", &LinkColor::Select}, {"Title", &LinkColor::Title},         {"Name", &LinkColor::Name},
        {"Link", &LinkColor::Link},     {"NPCLink", &LinkColor::NPCLink},     {"ItemLink", &LinkColor::ItemLink},
        {"UILink", &LinkColor::UILink}, {"CloseLink", &LinkColor::CloseLink}, {"HighLight", &LinkColor::HighLight},
    };
    const auto found = std::ranges::find(kFields, key, &std::pair<std::string_view, RDColor LinkColor::*>::first);
    return found == std::end(kFields) ? nullptr : &(this->*found->second);
}

RDColor GetItemLinkColorByItemID(int itemID)
{
    if (const uint32_t colour = GameBaseBridge::Hook("GetItemLinkColorByItemID", 0u, itemID))
        return RDColor(colour);
    const ItemDB* item = ItemDBMgr::Instance().Get(uint32_t(itemID));
    return item ? ColorUtility::GetColor(item->Color) : ColorUtility::COLOR_WHITE;
}
