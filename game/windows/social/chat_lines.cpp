#include "game/windows/social/chat_lines.h"

#include "game/data/chat_faces.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/rich_text_filter.h"

#include <fmt/format.h>

namespace {

void SetColours(RDWndRichEdit& box, const ChatRecord& record, const ChatLook& look)
{
    const ChatChannels::Colours& colours = *look.colours;
    const bool isOwn = record.type == ECHATTYPE_PLAYERNAME_SEND;
    RDColor text = ColorUtility::COLOR_WHITE, fill(0);
    if (record.type == ECHATTYPE_SYSTEM) {
        text = RDColor(record.TextColor);
        if (look.fillsBack)
            fill = RDColor(record.FillColor);
    } else if (record.channel != E_CHAT_PRIVATE) {
        const bool isKnown = record.channel >= 0 && record.channel < E_CHAT_COUT;
        text = isKnown            ? colours.text[size_t(record.channel)]
               : look.isWhiteBack ? ColorUtility::COLOR_BLACK_ALPHA
                                  : ColorUtility::COLOR_WHITE_CONST;
        if (isKnown && look.fillsBack)
            fill = colours.fill[size_t(record.channel)];
    } else if (look.isWhiteBack) {
        text = isOwn ? RDColor(0, 125, 255, 255) : RDColor(0, 0, 255, 255);
    } else {
        const uint32_t own = isOwn ? colours.ownPrivate : colours.otherPrivate;
        text = own ? RDColor(own) : isOwn ? RDColor(37, 206, 255, 255) : RDColor(92, 141, 252, 255);
        fill = RDColor(isOwn ? colours.ownPrivateFill : colours.otherPrivateFill);
    }
    box.SetCurColor(text);
    box.SetFillBackColor(fill);
}

void WriteName(RDWndRichEdit& box, const ChatRecord& record, const ChatLook& look)
{
    const bool isOwn = record.type == ECHATTYPE_PLAYERNAME_SEND, isPrivate = record.channel == E_CHAT_PRIVATE;
    std::string name = isPrivate && isOwn && !record.reciver.empty() ? record.reciver : record.name;
    if (record.level > 0 && ChatDataMgr::Instance().ChatWindowShowLevel())
        name += fmt::format("(Lv{})", record.level);
    if (isPrivate)
        box.AppendString(isOwn ? "=>" : "<=");
    WriteChatName(box, std::move(name), record.type, look.fillsBack ? box.GetCurColor() : ColorUtility::COLOR_ORANGE);
    box.AppendString(look.afterName);
}

void WriteNewName(RDWndRichEdit& box, const ChatRecord& record, const ChatLook& look)
{
    const auto name = [&](const std::string& text) {
        if (!text.empty())
            WriteChatName(box, text, record.type, ColorUtility::COLOR_ORANGE);
    };
    const auto around = [&](std::string_view text) {
        if (!text.empty())
            WriteChatName(box, std::string(text), record.type, look.partnerColour);
    };
    if (record.channel != E_CHAT_PRIVATE) {
        name(record.name);
        if (record.VIP > 0)
            box.AppendString(VipBadge(record.VIP));
    } else if (record.type != ECHATTYPE_PLAYERNAME_SEND) {
        name(record.name);
        around(look.partnerSuffix);
    } else if (look.partnerPrefix.empty()) {
        name(record.name);
    } else {
        const std::string_view words = look.partnerPrefix;
        const size_t gap = std::min(words.find(':'), words.size());
        around(words.substr(0, gap));
        name(record.reciver);
        around(words.substr(std::min(gap + 1, words.size())));
    }
    box.AppendString(":");
}

} // namespace

void WriteChatName(RDWndRichEdit& box, std::string name, int type, const RDColor& colour)
{
    const auto kind = std::make_shared<RichEditScripData>();
    kind->m_Index = type;
    box.AddLinkStrItem({.str = std::move(name),
                        .itemID = 0,
                        .param = kind,
                        .color = colour,
                        .dataType = LINKDATA_TYPENORMAL,
                        .colorTable = nullptr});
}

void WriteChatText(RDWndRichEdit& box, std::string text, bool withColours)
{
    FilterPlayerText(text, {.colours = withColours, .faces = box.IsRegisterLinkControl("FACE")});
    box.SetIsCheckProhibit(true);
    box.AppendString(text);
    box.SetIsCheckProhibit(false);
}

std::string VipBadge(int level)
{
    constexpr int64_t kBadge = 1857010011, kFirstDigit = kBadge + 1;
    std::string badge = ChatDataMgr::Instance().GetVipImageByLevel(level);
    if (badge.empty()) {
        badge = fmt::format("#IMAGE<ID={}>#", kBadge);
        for (const char digit : std::to_string(level))
            badge += fmt::format("#IMAGE<ID={}>#", kFirstDigit + (digit - '0'));
    }
    return badge;
}

void WriteChatLine(RDWndRichEdit& box, const ChatRecord& record, const ChatLook& look)
{
    const RDColor before = box.GetCurColor();
    SetColours(box, record, look);
    const RDColor colour = box.GetCurColor();
    const bool isSystem = record.type == ECHATTYPE_SYSTEM;
    if (look.showsChannel) {
        box.AppendString(isSystem ? ChatChannels::SystemTag() : ChatChannels::Tag(record.channel));
        box.SetCurColor(colour);
    }
    if (isSystem) {
        box.AppendString(record.text);
    } else {
        if (!record.name.empty())
            (look.isNewStyle ? WriteNewName : WriteName)(box, record, look);
        if (look.forcesWhite)
            box.SetCurColor(ColorUtility::COLOR_WHITE);
        WriteChatText(box, record.text, look.isNewStyle);
    }
    box.ChangeLine(true);
    box.SetCurColor(before);
    box.SetFillBackColor(ColorUtility::COLOR_BLACK_CONST);
}

void PrepareChatBox(RDWndRichEdit& box)
{
    const ChatFaceData& faces = ChatFaceData::Instance();
    box.SetEditEnable(false);
    box.SetCenterFormat(true);
    box.ClearChatFaceID();
    if (!faces.EnableUseChatFace())
        return;
    box.RegisterControlString("FACE");
    for (const auto& [key, face] : faces.Data())
        box.RegisterChatFaceID(face->ImageID);
    box.SetMaxFaceInLineCount(faces.GetMaxChatFaceCount());
}

std::string PressedChatName(const RDWndRichEdit& box, int& type)
{
    const RichEditRenderItem* piece = box.GetSelectClickItem();
    type = piece && piece->GetCurSelect() && piece->GetDataType() == LINKDATA_TYPENORMAL && piece->GetParam()
               ? piece->GetParam()->m_Index
               : 0;
    return type ? piece->GetStr().substr(0, piece->GetStr().find('(')) : std::string();
}
