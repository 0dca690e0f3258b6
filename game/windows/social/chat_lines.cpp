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
    const auto kind = std::make_shared<RichEditScripData>();
    kind->m_Index = record.type;
    box.AddLinkStrItem({.str = std::move(name),
                        .itemID = 0,
                        .param = kind,
                        .color = look.fillsBack ? box.GetCurColor() : ColorUtility::GetColor("ORANGE"),
                        .dataType = LINKDATA_TYPENORMAL,
                        .colorTable = nullptr});
    box.AppendString(look.afterName);
}

} // namespace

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
            WriteName(box, record, look);
        if (look.forcesWhite)
            box.SetCurColor(ColorUtility::COLOR_WHITE);
        std::string text = record.text;
        FilterPlayerText(text, {.faces = box.IsRegisterLinkControl("FACE")});
        box.SetIsCheckProhibit(true);
        box.AppendString(text);
        box.SetIsCheckProhibit(false);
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
