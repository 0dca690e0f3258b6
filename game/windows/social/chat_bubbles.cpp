#include "game/windows/social/chat_bubbles.h"

#include "game/gui/color_utility.h"
#include "game/gui/controls/wnd_image.h"
#include "game/lua/lua_manager.h"
#include "game/windows/social/chat_lines.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

struct Sizes {
    int headX, arrowX, headWidth, headHeight;
    int64_t firstHead, headFrame, levelBadge;
    int margin, inset; // of the text in its bubble

    explicit Sizes(const RDWndRichEdit& content)
        : headX(At(content, 1)), arrowX(At(content, 2)), headWidth(At(content, 3)), headHeight(At(content, 4)),
          firstHead(content.GetUserData(5)), headFrame(content.GetUserData(6)), levelBadge(content.GetUserData(7)),
          margin(At(content, 8)), inset(At(content, 9))
    {
    }
    static int At(const RDWndRichEdit& content, int slot) { return int(content.GetUserData(slot)); }
};

constexpr int kArrowWidth = 10, kFarSide = 30;

RDWndRichEdit& MakeLine(RDWndRichEdit& content)
{
    static int s_number = 0;
    auto* line = new RDWndRichEdit(fmt::format("ChatLineTextBox{}", ++s_number), &content, 0, 0, content.GetWidth(), 0);
    PrepareChatBox(*line);
    line->SetFontIDM(content.GetFontIDM());
    line->SetDefaultTextColor(ColorUtility::COLOR_WHITE.Color());
    line->SetCanRevMsg(false); // the content box asks it
    line->SetOffsetHeight(content.GetLineDistance() / 2);
    line->SetComponentOrder(1); // above its bubble
    return *line;
}

void AddHead(RDWndRichEdit& line, const ChatRecord& record, const Sizes& sizes, bool isOwn, HeadPressed onHead)
{
    constexpr int kTop = 5;
    const int x = isOwn ? line.GetWidth() - sizes.headX - sizes.headWidth : sizes.headX;
    ButtonItem* head = line.AddButton(
        "", x, kTop, sizes.headWidth, sizes.headHeight,
        [onHead = std::move(onHead)](ButtonItem& pressed) { onHead(std::string(pressed.m_FullString)); },
        sizes.firstHead + (record.Job <= 3 ? record.Job + 3 * record.Gender - 4 : 5 + record.Gender)); // archers last
    head->m_FullString = record.name;
    head->AddEXImage(sizes.headFrame, -2, -2, 0);
    if (record.level > 0 && ChatDataMgr::Instance().ChatWindowShowLevel()) {
        head->AddEXImage(sizes.levelBadge, 45, 45, 1);
        head->AddEXText(std::to_string(record.level), record.level < 10 ? 53 : record.level < 100 ? 50 : 43, 50, 3);
    }
}

// "[附近] 小棠", or the other way round on the right.
void WriteHeader(RDWndRichEdit& line, const ChatRecord& record, bool isOwn)
{
    const std::string tag = ChatChannels::Tag(record.channel);
    const auto writeTag = [&] {
        if (!tag.empty())
            line.AppendString(tag + "#COLORCOLOR_WHITE#");
    };
    if (!isOwn)
        writeTag();
    if (isOwn && record.VIP > 0)
        line.AppendString(VipBadge(record.VIP));
    WriteChatName(line, record.name, record.type, ColorUtility::COLOR_ORANGE);
    if (!isOwn && record.VIP > 0)
        line.AppendString(VipBadge(record.VIP));
    if (isOwn) {
        writeTag();
        line.SetCurrentLineRightAlign();
    }
    line.ChangeLine(true);
}

// Around a text that has been written from one place to the other.
void AddBubble(RDWndRichEdit& line, const Sizes& sizes, int left, int right, int top, int bottom, bool isOwn)
{
    constexpr int kArrowTop = 8;
    const int64_t base = LuaManager::Instance().GetLuaGlobal("ChatBubbleImageID", int64_t(1855033000));
    auto* arrow = new RDWndImage("BubbleArrow", &line, base + 9, isOwn ? right : left - kArrowWidth,
                                 top + sizes.inset + kArrowTop);
    arrow->SetFlip(!isOwn, false);
    auto* bubble = new RDWndImage("Bubble", &line, 0, left, top);
    bubble->SetAroundImage(base, base + 2, base + 6, base + 8, base + 4, base + 1, base + 7, base + 3, base + 5);
    bubble->SetSizeM(right - left, bottom - top);
    for (RDWndImage* part : {arrow, bubble}) {
        part->SetImageAlpha(LuaManager::Instance().GetLuaGlobal("ChatBubbleAlpha", 255));
        part->SetCanRevMsg(false);
    }
}

void WriteWords(RDWndRichEdit& line, const ChatRecord& record, const Sizes& sizes, bool isOwn)
{
    const int side = sizes.headX + sizes.headWidth + sizes.arrowX + kArrowWidth;
    const int width = line.GetWidth(), left = isOwn ? kFarSide : side, right = width - (isOwn ? side : kFarSide);
    const int top = line.GetCurPosY();
    const int textLeft = left + sizes.margin, textRight = right - sizes.margin;
    line.SetContentRect(0, 0, textRight, 0);
    line.SetTextLeftBorder(textLeft);
    line.SetCurPos(textLeft, top + sizes.inset);
    const int firstLine = line.GetCurLine();
    WriteChatText(line, record.text, true);
    const bool isShort = line.GetCurLine() == firstLine;
    const int textWidth = line.GetCurPosX() - textLeft;
    if (isShort && isOwn)
        line.SetCurrentLineRightAlign();
    line.ChangeLine(true);
    const int bottom = line.GetCurPosY() + sizes.inset;
    const int bubbleWidth = isShort ? textWidth + 2 * sizes.margin : right - left;
    AddBubble(line, sizes, isOwn ? right - bubbleWidth : left, isOwn ? right : left + bubbleWidth, top, bottom, isOwn);
    line.SetContentRect(0, 0, width, 0);
    line.SetCurPos(0, bottom);
}

// It is a bubble itself.
void WriteVoice(RDWndRichEdit& line, const ChatRecord& record, const Sizes& sizes, bool isOwn)
{
    const int width = line.GetWidth(), side = sizes.headX + sizes.headWidth;
    line.SetContentRect(0, 0, width - side, 0);
    line.SetCurPos(side, line.GetCurPosY());
    WriteChatText(line, record.text, true);
    if (isOwn)
        line.SetCurrentLineRightAlign();
    line.ChangeLine(true);
    line.SetContentRect(0, 0, width, 0);
}

} // namespace

void WriteChatBubble(RDWndRichEdit& content, const ChatRecord& record, HeadPressed onHead)
{
    const Sizes sizes(content);
    const bool isOwn = record.type == ECHATTYPE_PLAYERNAME_SEND;
    RDWndRichEdit& line = MakeLine(content);
    const int width = line.GetWidth(), side = sizes.headX + sizes.headWidth + sizes.arrowX;
    AddHead(line, record, sizes, isOwn, std::move(onHead));
    line.SetContentRect(0, 0, isOwn ? width - side : width, 0);
    line.SetCurPos(isOwn ? 0 : side, 0);
    WriteHeader(line, record, isOwn);
    line.SetContentRect(0, 0, width, 0);
    const bool isVoice = record.text.find("#VOICE") != record.text.npos;
    (isVoice ? WriteVoice : WriteWords)(line, record, sizes, isOwn);

    const int height = std::max(line.GetCurPosY(), sizes.headHeight) + 2 * content.GetLineDistance();
    line.SetSizeM(width, height);
    ChatLineItem* item = content.AddChatLine(0, 0);
    item->SetTextBox(&line);
    item->SetSize(width, height);
    content.TidyHeight();
    content.ChangeLine(true);
}

RDWndRichEdit* PressChatBubble(RDWndRichEdit& content, RDPoint point)
{
    for (const auto& piece : content.GetRenderItemList()) {
        RDWndRichEdit* line = piece->GetType() == RICHEDIT_ITEMTYPE_CHATLINE
                                  ? static_cast<const ChatLineItem&>(*piece).GetTextBox()
                                  : nullptr;
        const RDPoint inLine = line ? point - line->GetPosM() : RDPoint();
        if (line && line->GetSizeM().PointInSize(inLine))
            return line->PressAt(inLine) ? line : nullptr;
    }
    return nullptr;
}
