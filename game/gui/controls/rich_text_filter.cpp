#include "game/gui/controls/rich_text_filter.h"

#include "game/gui/controls/rich_text_markup.h"
#include "game/util/values/utility.h"

#include <algorithm>

namespace {

// "…name@…" with a file that lies where voices lie. What the link is to open must not be one of the game's own doings.
bool IsPlainVoice(const RichEditScripData& voice)
{
    constexpr std::string_view kOwnDoings[] = {"成就", "提交表单", "IE打开网页", "窗口打开网页"};
    const std::string param = voice.Get("PARAM"), window = voice.Get("WND");
    const size_t end = param.find('@');
    if (end == param.npos || end < 2 || std::ranges::count(kOwnDoings, window) > 0)
        return false;
    const std::string_view name = std::string_view(param).substr(1, end - 1);
    return name.find_first_of("/\\") == name.npos && name.find("..") == name.npos;
}

bool Stays(std::string_view code, PlayerCodes kept)
{
    RichEditScripData record;
    if (GUIStringParse::ParseControlCode(code, record) > code.size())
        return false; // without its end it would take what the game writes behind it
    switch (GUIStringParse::KindOf(code)) {
    case RichCode::None:
    case RichCode::ItemLink:
        return true;
    case RichCode::Colour:
        return kept.colours;
    case RichCode::Face:
        return kept.faces;
    case RichCode::Voice:
        return IsPlainVoice(record);
    default:
        return false;
    }
}

// Copies the text without the codes that don't stay. Answers whether all did.
template <class Test>
bool DropCodes(std::string& text, Test stays)
{
    std::string left;
    bool isWhole = true;
    for (std::string_view rest = text; !rest.empty();) {
        size_t length = std::min(rest.find('#', 1), rest.size());
        if (rest[0] == '#') {
            const bool keeps = stays(rest, length);
            isWhole &= keeps;
            if (keeps)
                left += rest.substr(0, length);
        } else {
            left += rest.substr(0, length);
        }
        rest.remove_prefix(length);
    }
    text = std::move(left);
    return isWhole;
}

} // namespace

void FilterPlayerText(std::string& text, PlayerCodes kept)
{
    std::erase_if(text, [&](char c) { return (c == '\n' && !kept.lines) || c == '\r' || c == '\0'; });
    // What is taken out may join its neighbours to another code.
    bool isClean = false;
    while (!isClean) {
        isClean = DropCodes(text, [&](std::string_view rest, size_t& length) {
            if (GUIStringParse::KindOf(rest) == RichCode::None) {
                length = 1;
                return true;
            }
            length = std::min(GUIStringParse::InnerText(rest).size() + 2, rest.size());
            return Stays(rest, kept);
        });
        const std::string without = Utility::Replace_all(text, "\\n", kept.lines ? "\n" : "");
        isClean &= without.size() == text.size();
        text = without;
    }
}

// ---- By masks

bool CanAddLinkType(int allowed, int filter, int type)
{
    if (allowed == -1 || allowed == 0)
        return allowed == -1;
    return filter == 0 || (allowed & type) != 0 || (filter != -1 && (filter & type) == 0);
}

void RichEditLinkFilter(std::string& text, int allowed, int filter)
{
    constexpr std::pair<std::string_view, int> kControls[] = {
        {"IMAGE", RichLink_Image},       {"OFFSET", RichLink_Offset}, {"LINK", RichLink_Link},
        {"ITEMLINK", RichLink_ItemLink}, {"UILINK", RichLink_UILink}, {"FONTDISTANCE", RichLink_FontDistance},
    };
    DropCodes(text, [&](std::string_view rest, size_t& length) {
        int type = 0;
        const RichCode kind = GUIStringParse::KindOf(rest);
        if (kind == RichCode::Select)
            type = RichLink_Select;
        else if (kind == RichCode::Colour)
            type = RichLink_Color;
        else if (kind == RichCode::Picture)
            type = RichLink_ImageID;
        for (const auto& [name, one] : kControls)
            if (type == 0 && GUIStringParse::IsLinkControl(rest, name))
                type = one;
        const size_t whole = GUIStringParse::InnerText(rest).size() + 2;
        length = type == 0 ? 1 : std::min(whole, rest.size());
        return type == 0 || (CanAddLinkType(allowed, filter, type) && (type < RichLink_Image || whole <= rest.size()));
    });
    text = Utility::Replace_all(text, "\\n", "");
}
