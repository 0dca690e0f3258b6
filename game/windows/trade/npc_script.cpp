#include "game/windows/trade/npc_script.h"

#include "common/text.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <optional>

namespace {

// Between the first "@" and the first blank.
std::string_view FunctionOf(std::string_view content)
{
    const size_t at = content.find('@'), blank = content.find(' ');
    return at == content.npos || blank == content.npos || blank < at ? std::string_view()
                                                                     : content.substr(at + 1, blank - at - 1);
}

template <class Number>
std::optional<Number> Read(std::string_view text)
{
    text = common::Trimmed(text);
    Number number{};
    const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), number);
    return fault == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

// Five numbers between the first star and the last.
NPCButtonInfo ButtonOf(std::string_view content)
{
    const size_t first = content.find('*'), last = content.rfind('*');
    if (first == last)
        return {};
    std::string_view rest = content.substr(first + 1, last - first - 1);
    if (std::ranges::count(rest, '#') != 4)
        return {};
    std::array<std::string_view, 5> fields;
    for (std::string_view& field : fields) {
        field = rest.substr(0, rest.find('#'));
        rest.remove_prefix(std::min(field.size() + 1, rest.size()));
    }
    const auto image = Read<int64_t>(fields[0]);
    std::array<std::optional<int>, 4> places;
    std::ranges::transform(fields.begin() + 1, fields.end(), places.begin(), Read<int>);
    if (!image || !std::ranges::all_of(places, [](const auto& place) { return place.has_value(); }))
        return {};
    return {*image, *places[0], *places[1], *places[2], *places[3]};
}

// "#UNDERLINE:0#" and the like may stand before the text.
void ReadText(std::string_view text, NPCScriptItem& item)
{
    std::optional<std::string> underline;
    std::string rest;
    for (size_t at = 0; at < text.size();) {
        const size_t end = text[at] == '#' ? text.find('#', at + 1) : text.npos;
        if (end == text.npos) {
            rest += common::Trimmed(text.substr(at + (text[at] == '#')));
            break;
        }
        if (end == at + 1) { // two of them are one
            rest += '#';
            at = end;
            continue;
        }
        const std::string_view group = common::Trimmed(text.substr(at + 1, end - at - 1));
        const std::string_view key = group.substr(0, group.find(':'));
        const std::string_view value = group.substr(std::min(key.size() + 1, group.size()));
        if (key == "UNDERLINE")
            underline = value.empty() ? "1" : std::string(value.substr(0, value.find(':')));
        at = end + 1;
    }
    item.Text = underline && !rest.empty() ? rest : std::string(common::Trimmed(text));
    if (underline)
        item.TextParam.emplace_back("UNDERLINE", *underline);
    item.TextParam.emplace_back("TEXT", item.Text);
}

NPCScriptItem Choice(std::string_view content)
{
    NPCScriptItem item;
    item.isFunction = true;
    item.Function = FunctionOf(content);
    item.NpcButton = ButtonOf(content);
    const size_t star = content.rfind('*');
    ReadText(star == content.npos ? std::string_view() : content.substr(star + 1), item);
    return item;
}

} // namespace

std::vector<NPCScriptItem> ParseNPCScript(std::string_view text)
{
    std::vector<NPCScriptItem> items;
    std::string gathered;
    const auto addText = [&] {
        if (!gathered.empty())
            items.push_back({.Text = std::exchange(gathered, {})});
    };
    bool isChoice = false, isCode = false; // codes of the rich text have brackets of their own
    for (const char c : text) {
        isCode ^= c == '#' && !isChoice;
        if (c == '<' && !isCode) {
            addText();
            isChoice = true;
        } else if (c == '>' && !isCode) {
            items.push_back(Choice(std::exchange(gathered, {})));
            isChoice = false;
        } else {
            gathered += c;
        }
    }
    addText();
    return items;
}
