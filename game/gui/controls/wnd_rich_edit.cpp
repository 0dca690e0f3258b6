#include "game/gui/controls/wnd_rich_edit.h"

#include "game/gui/color_utility.h"
#include "game/gui/control_factory.h"
#include "game/gui/controls/rich_text_view.h"
#include "game/gui/gui_tuning.h"
#include "game/index/resource_index.h"
#include "game/util/values/number_text.h"

#include "common/encoding.h"
#include "engine/ui/text_layout.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kAfterPiece = 2; // units between a link, picture or button and what follows

void SetAlign(RDWndRichEdit& edit, FormValue value)
{
    constexpr std::pair<std::string_view, uint32_t> kWords[] = {
        {"left", 0}, {"center", richEdit_flg_textInCenter}, {"centerall", richEdit_flg_textInCenterAll}};
    for (const auto& [word, flag] : kWords)
        if (value == word)
            edit.SetFlagsM((edit.GetFlagsM() & ~uint32_t(richEdit_flg_textInCenter | richEdit_flg_textInCenterAll)) |
                           flag);
}

constexpr FormRow<RDWndRichEdit> kTextRows[] = {
    {"text_color", [](RDWndRichEdit& e, FormValue v) { e.SetDefaultTextColor(FormColor(v)); }},
    {"font", [](RDWndRichEdit& e, FormValue v) { e.SetFontIDM(v); }},
    {"text", [](RDWndRichEdit& e, FormValue v) { e.SetTextM(v); }},
};

constexpr FormRow<RDWndRichEdit> kEditRows[] = {
    {"canedit", [](RDWndRichEdit& e, FormValue v) { Switch(v, [&](bool on) { e.SetEditEnable(on); }); }},
    {"align", SetAlign},
};

RDWndBase* ForForm(RDWndRichEdit* edit)
{
    edit->SetEditEnable(false);
    edit->SetFontIDM("system");
    edit->SetDefaultTextColor(0xffffffff);
    edit->SetCanRevMsg(false);
    return edit;
}

} // namespace

GUI_CONTROL(RichEdit){
    .layout = ENUM_UITYPE_RICHEIDT,
    .fromLayout = [](const UIWndProperty& record, RDWndBase* parent) -> RDWndBase* {
        return new RDWndRichEdit(record.UIID, parent, record.PosX, record.PosY, record.SizeX, record.SizeY,
                                 record.AlignType);
    },
    .form = CtrlRichEdit,
    .fromForm = [](const std::string& ID, RDWndBase* parent, const FormValues&) -> RDWndBase* {
        return ForForm(new RDWndRichEdit(ID, parent, 0, 0, 30, 30));
    },
    .update =
        [](RDWndBase& window, const FormValues& values) {
            ApplyForm(window, values, kTextRows);
            ApplyForm(window, values, kEditRows);
        },
};

GUI_CONTROL(Static){
    .layout = ENUM_UITYPE_STATIC,
    .fromLayout = [](const UIWndProperty& record, RDWndBase* parent) -> RDWndBase* {
        const RDColor& colour = record.Color.Color() ? record.Color : record.TextColor; // none would be invisible
        return new RDWndStatic(record.UIID, parent, record.Str, colour.Color(), record.PosX, record.PosY, record.SizeX,
                               record.SizeY);
    },
    .form = CtrlStatic,
    .fromForm = [](const std::string& ID, RDWndBase* parent, const FormValues&) -> RDWndBase* {
        return ForForm(new RDWndStatic(ID, parent, {}, 0xffffffff, 0, 0, 0, 0));
    },
    .update = [](RDWndBase& window, const FormValues& values) { ApplyForm(window, values, kTextRows); },
};

RDWndRichEdit::RDWndRichEdit(std::string ID, RDWndBase* parent, int x, int y, int width, int height, uint32_t flags)
    : RDWndBase(std::move(ID), parent, flags), m_Width(width), m_Height(height)
{
    UIType = ENUM_UITYPE_RICHEIDT;
    if (dynamic_cast<RDWndRichEdit*>(parent)) {
        RDWndBase::SetFontSize(parent->GetFontSize());
        SetTextOutlineSize(parent->GetTextOutlineSize());
    }
    if (const FontInfo* font = LayoutFont())
        m_LineHeight = (m_FontSize > 0 ? m_FontSize : font->GetHeight()) + m_LineDistance;
    if (m_LineHeight > 0)
        m_Height -= m_Height % m_LineHeight;
    SetPosM(x, y);
    RDWndBase::SetSizeM(m_Width, m_Height);
}

RDWndRichEdit::~RDWndRichEdit()
{
    m_RenderItemList.clear(); // pieces give back what they are drawn with
}

int RDWndRichEdit::NextId()
{
    static int s_IDCount = 0;
    return ++s_IDCount;
}

const FontInfo* RDWndRichEdit::LayoutFont()
{
    if (m_fontName != m_CurFontType || m_fontSize != m_FontSize || !m_font) {
        m_fontName = m_CurFontType;
        m_fontSize = m_FontSize;
        m_font.reset();
        if (GetFontM())
            m_font = ScopeFontM();
    }
    return m_font ? &*m_font : nullptr;
}

// ---- What is added

void RDWndRichEdit::AppendString(std::string_view text, float imageScale, bool postEvent)
{
    m_DataCache.emplace_back(std::string(text));
    const int line = m_CurLine;
    const bool isOuter = !std::exchange(m_isReading, true);
    AnalyseStr(text, imageScale);
    RecalcPosOnCenterAll(line);
    if (!isOuter)
        return;
    m_isReading = false;
    if (std::exchange(m_hasNews, false) || (postEvent && !text.empty()))
        EmitStrChangeEvent();
}

TextItem* RDWndRichEdit::AddLinkStrItem(LinkStrParam link)
{
    m_DataCache.emplace_back(link);
    return Tell(AddLinkStrItemM(link));
}

ImageItem* RDWndRichEdit::AddImage(ImageParam image)
{
    m_DataCache.emplace_back(image);
    ImageItem* piece = AddImageM(image);
    return piece ? Tell(*piece) : nullptr;
}

ButtonItem* RDWndRichEdit::AddButtonItem(ButtonParam button)
{
    m_DataCache.emplace_back(button);
    return Tell(AddButtonItemM(button));
}

void RDWndRichEdit::AddDelLineStrItem(DelLineStrParam text)
{
    m_DataCache.emplace_back(text);
    AddDelLineStrItemM(text);
    if (!text.str.empty())
        EmitStrChangeEvent();
}

void RDWndRichEdit::Clear()
{
    const bool hadPieces = !m_RenderItemList.empty();
    m_DataCache.clear();
    ClearData();
    if (hadPieces)
        EmitStrChangeEvent();
}

void RDWndRichEdit::ClearData()
{
    // A piece may own a window, whose end is told to others.
    std::exchange(m_RenderItemList, {}).clear();
    ResetPen();
    m_CurPosX = 0;
    Changed();
}

void RDWndRichEdit::ResetPen()
{
    m_CurPosX = m_TextLeftBorder;
    m_CurPosY = m_contentTop = 0;
    m_firstLine = m_CurLine; // they go on being counted: whoever adds text knows what is new by them
    m_TempHeight = 0;
    m_TopPos = 0;
}

template <class Piece>
Piece* RDWndRichEdit::Tell(Piece& piece)
{
    const int id = piece.m_ID;
    EmitStrChangeEvent();
    const auto found = std::find_if(m_RenderItemList.rbegin(), m_RenderItemList.rend(),
                                    [&](const auto& one) { return one->m_ID == id; });
    return found == m_RenderItemList.rend() ? nullptr : static_cast<Piece*>(found->get());
}

// ---- Pieces

template <class Piece>
Piece& RDWndRichEdit::Append(std::unique_ptr<Piece> piece)
{
    Piece& added = *piece;
    added.m_XPos = added.m_x;
    m_RenderItemList.push_back(std::move(piece));
    m_hasNews |= m_isReading;
    Changed();
    return added;
}

void RDWndRichEdit::PutAtPen(RichEditRenderItem& piece, int dx, int dy)
{
    const bool isCentred = FlagsMask(richEdit_flg_textInCenter) && !FlagsMask(richEdit_flg_textInCenterAll);
    piece.m_x = m_CurPosX + dx + (isCentred ? (m_UISize.cx - piece.m_width) / 2 : 0);
    piece.m_y = piece.m_YPos = m_CurPosY + dy;
    piece.m_line = m_CurLine;
}

void RDWndRichEdit::PutWhereItFits(RichEditRenderItem& piece, bool wraps)
{
    if (wraps && m_CurPosX > m_TextLeftBorder && m_Width < m_CurPosX + piece.m_width) {
        ChangeLineBefore(piece.GetStr());
        MakeRoom();
    }
    PutAtPen(piece);
}

void RDWndRichEdit::MovePen(const RichEditRenderItem& piece)
{
    m_CurPosX += piece.m_width + kAfterPiece;
    m_TempHeight = std::max(m_TempHeight, piece.m_height);
}

void RDWndRichEdit::GiveTextSize(RichEditRenderItem& piece, std::string_view text)
{
    if (const FontInfo* font = LayoutFont()) {
        piece.m_width = font->GetStrWidth(text);
        piece.m_height = font->GetHeight();
    }
}

std::unique_ptr<TextItem> RDWndRichEdit::MakeText(int id, const AutoColors* colours)
{
    std::unique_ptr<TextItem> piece;
    if (colours) {
        auto cycling = std::make_unique<AutoColorTextItem>(id, *this);
        cycling->SetColorIndex(*colours);
        piece = std::move(cycling);
    } else {
        piece = std::make_unique<TextItem>(id, *this);
    }
    piece->m_FillBackColor = m_FillBackColor;
    piece->m_ShowUnderline = GuiTuning::RichTextShowUnderline;
    piece->m_bUnderLine = std::exchange(m_bUnderLine, false);
    return piece;
}

// An underlined text stays whole.
void RDWndRichEdit::CutIntoLines(std::string_view text, bool wraps, const std::function<void(std::string_view)>& add)
{
    const FontInfo* font = LayoutFont();
    do {
        const bool isBehind = m_CurPosX > m_TextLeftBorder;
        const int room = m_Width - m_CurPosX;
        size_t length = m_bUnderLine ? text.size()
                        : wraps      ? font->GetLineLength(text, room, isBehind)
                                     : font->GetFittingLength(text, room);
        if (length == 0 && !isBehind)
            common::NextCharacter(text, length); // no line is wide enough for it
        if (length > 0) {
            MakeRoom();
            add(text.substr(0, length));
            text.remove_prefix(length);
        }
        if (text.empty() || !wraps)
            return;
        if (length > 0)
            ChangeLine(false);
        else
            ChangeLineBefore(text);
    } while (GetCurLine() < m_InputTotalLine);
}

// What readers don't expect to be parted from the text that comes next goes along: the end of a text, or a whole link
// or picture.
void RDWndRichEdit::ChangeLineBefore(std::string_view next)
{
    RichEditRenderItem* const last = m_RenderItemList.empty() ? nullptr : m_RenderItemList.back().get();
    const int type = last && last->m_line == m_CurLine ? last->GetType() : RICHEDIT_ITEMTYPE_NULL;
    std::unique_ptr<RichEditRenderItem> moved;
    if (type == RICHEDIT_ITEMTYPE_TEXT || type == RICHEDIT_ITEMTYPE_IMAGE) {
        const std::string before = type == RICHEDIT_ITEMTYPE_TEXT ? last->GetStr() : "\uFFFC";
        const size_t end = engine::ui::FindLineEnd(before + std::string(next), before.size());
        const bool isPlain = typeid(*last) == typeid(TextItem) && !last->m_CanClickSelect;
        if (isPlain && end > 0 && end < before.size()) {
            moved = static_cast<TextItem&>(*last).CutOff(end);
            GiveTextSize(*moved, moved->GetStr());
            last->m_width -= moved->m_width;
        } else if (end < before.size() && last->m_XPos > m_TextLeftBorder) {
            moved = std::move(m_RenderItemList.back());
            m_RenderItemList.pop_back();
            m_TempHeight = 0; // what stays is as high as it is
        }
    }
    ChangeLine(false);
    if (!moved)
        return;
    PutAtPen(*moved);
    m_CurPosX += moved->m_width + (moved->m_CanClickSelect || type == RICHEDIT_ITEMTYPE_IMAGE ? kAfterPiece : 0);
    Append(std::move(moved));
    TidyHeight();
}

void RDWndRichEdit::AddStringM(std::string_view text)
{
    if (text.empty() || m_Width < 1)
        return;
    MakeRoom();
    const FontInfo* font = LayoutFont();
    if (GetCurLine() >= m_InputTotalLine || !font || m_Width < font->FontWidth)
        return;
    const int id = NextId();
    CutIntoLines(text, m_AutoChangeLine, [&](std::string_view part) {
        const bool isUnderlined = m_bUnderLine;
        std::unique_ptr<TextItem> piece = MakeText(id, m_AutoColorTable.get());
        piece->m_TextString = part;
        piece->m_TextColor = m_CurColor;
        piece->m_bSelect = m_bSelect;
        GiveTextSize(*piece, part);
        if (isUnderlined)
            MakeUnderlined(*piece);
        PutWhereItFits(*piece, isUnderlined && m_AutoChangeLine);
        piece->m_x = m_CurPosX;
        m_CurPosX += piece->m_width;
        Append(std::move(piece));
        TidyHeight();
    });
}

// A link to an item's state or to a place, when the code named one.
void RDWndRichEdit::MakeUnderlined(TextItem& piece)
{
    if (!m_underline)
        return;
    const std::unique_ptr<Underline> target = std::move(m_underline);
    const auto record = std::make_shared<RichEditScripData>();
    std::string param = std::to_string(target->itemID);
    if (target->itemID == 0) {
        param = target->mapName;
        for (const float place : {target->x, target->y})
            AppendNumber(param += ' ', place);
    }
    record->Set("WND", target->itemID != 0 ? "SHOWITEMSTATUS" : "AUTOPATH");
    record->Set("PARAM", std::move(param));
    piece.m_Param = record;
    piece.m_TextColor = ColorUtility::GetColor("SKYBLUE");
    piece.m_DataType = LINKDATA_TYPEUILINK;
    piece.m_CanClickSelect = piece.m_bSelect = piece.m_CurClickSelect = true;
}

TextItem& RDWndRichEdit::AddLinkStrItemM(const LinkStrParam& link)
{
    MakeRoom();
    std::unique_ptr<TextItem> piece = MakeText(NextId(), link.colorTable.get());
    piece->m_TextString = link.str;
    piece->m_TextColor = link.color;
    piece->m_Type = link.itemID;
    piece->m_DataType = link.dataType;
    piece->m_Param = link.param;
    piece->m_bSelect = piece->m_CanClickSelect = true;
    piece->m_ShowUnderline |= link.param && link.param->Get("UNDERLINE") > "0";
    GiveTextSize(*piece, link.str);
    PutWhereItFits(*piece, m_AutoChangeLine);
    MovePen(*piece);
    TextItem& added = Append(std::move(piece));
    TidyHeight();
    return added;
}

void RDWndRichEdit::AddDelLineStrItemM(const DelLineStrParam& text)
{
    if (text.str.empty() || !LayoutFont())
        return;
    const int id = NextId();
    RichEditRecord record = text.param;
    CutIntoLines(text.str, true, [&](std::string_view part) {
        std::unique_ptr<TextItem> piece = MakeText(id, nullptr);
        piece->m_TextString = part;
        piece->m_TextColor = text.color;
        piece->m_Type = text.itemID;
        piece->m_DataType = LINKDATA_DELLINE;
        piece->m_Param = std::exchange(record, nullptr);
        GiveTextSize(*piece, part);
        PutAtPen(*piece);
        m_CurPosX += piece->m_width;
        Append(std::move(piece));
        TidyHeight();
    });
}

ImageItem* RDWndRichEdit::AddImageM(const ImageParam& image)
{
    const GUIAtlas* picture = GUIAtlasDataPool::Instance().Get(image.imageID);
    if (!picture)
        return nullptr;
    MakeRoom();
    auto piece = std::make_unique<ImageItem>(NextId(), *this);
    piece->ImageID = image.imageID;
    piece->ImageScale = image.scale;
    piece->ImageOffsetX = image.xOffset;
    piece->ImageOffsetY = image.yOffset;
    piece->m_Type = RICHEDIT_ITEMTYPE_IMAGE;
    piece->m_Param = image.param;
    piece->m_CanClickSelect = image.canSelect;
    piece->m_width = picture->Width;
    PutWhereItFits(*piece, true);
    piece->m_x = m_CurPosX;
    piece->m_width = int(image.scale * float(picture->Width));
    piece->m_height = int(image.scale * float(picture->Height));
    MovePen(*piece);
    ImageItem& added = Append(std::move(piece));
    TidyHeight();
    return &added;
}

ButtonItem& RDWndRichEdit::AddButtonItemM(const ButtonParam& button)
{
    MakeRoom();
    auto piece = std::make_unique<ButtonItem>(NextId(), *this);
    piece->m_TextString = button.str;
    piece->m_TextColor = GetLinkColor("Link");
    piece->m_Param = button.param;
    piece->m_ImageID = button.imageID;
    piece->m_ButtonImageOffsetX = button.xOffset;
    piece->m_ButtonImageOffsetY = button.yOffset;
    piece->m_ButtonWidth = button.buttonWidth;
    piece->m_ButtonHeight = button.buttonHeight;
    if (button.buttonWidth == 0 && button.buttonHeight == 0)
        if (const GUIAtlas* picture = GUIAtlasDataPool::Instance().Get(button.imageID)) {
            piece->m_ButtonWidth = picture->Width;
            piece->m_ButtonHeight = picture->Height;
        }
    GiveTextSize(*piece, button.str);
    PutWhereItFits(*piece, true);
    MovePen(*piece);
    return Append(std::move(piece));
}

ButtonItem* RDWndRichEdit::AddButton(std::string text, int dx, int dy, int width, int height,
                                     std::function<void(ButtonItem&)> callBack, int64_t imageID)
{
    MakeRoom();
    auto piece = std::make_unique<ButtonItem>(NextId(), *this);
    GiveTextSize(*piece, text);
    piece->m_TextString = std::move(text);
    piece->m_TextColor = GetLinkColor("Link");
    piece->m_ImageID = imageID;
    piece->m_ButtonWidth = width;
    piece->m_ButtonHeight = height;
    piece->m_CallBack = std::move(callBack);
    piece->m_CanClickSelect = false;
    const int textWidth = piece->m_width, textHeight = piece->m_height;
    PutAtPen(*piece, dx, dy);
    piece->m_width = std::max(textWidth, width);
    piece->m_height = std::max(textHeight, height);
    piece->m_TextOffsetX = (piece->m_width - textWidth) / 2;
    piece->m_TextOffsetY = (piece->m_height - textHeight) / 2;
    return &Append(std::move(piece));
}

BubbleItem* RDWndRichEdit::AddBubble(std::string text, int64_t imageID, RichEditRecord record, bool isRecord,
                                     std::string voiceFileName, int dy)
{
    constexpr int kFromPen = 20, kRecordWidth = 80, kMiddleWidth = 5;
    MakeRoom();
    auto piece = std::make_unique<BubbleItem>(NextId(), *this);
    GiveTextSize(*piece, text);
    piece->m_height += 5;
    piece->m_TextString = std::move(text);
    piece->m_TextColor = GetLinkColor("Link");
    piece->m_TextOffsetX = kFromPen;
    piece->m_TextOffsetY = 2;
    if (isRecord) {
        piece->m_width = kRecordWidth;
        piece->m_TextOffsetX = 50;
        piece->m_VoiceFileName = std::move(voiceFileName);
    }
    piece->m_ButtonWidth = piece->m_width;
    piece->m_ButtonHeight = piece->m_height;
    piece->m_fScaleX = float(piece->m_width) / kMiddleWidth;
    piece->m_ImageID = imageID;
    piece->m_DataType = LINKDATA_TYPEUILINK;
    piece->m_Param = std::move(record);
    piece->m_bSelect = piece->m_CanClickSelect = true;
    PutAtPen(*piece, 0, dy);
    piece->m_x = m_CurPosX + kFromPen;
    MovePen(*piece);
    return &Append(std::move(piece));
}

ChatLineItem* RDWndRichEdit::AddChatLine(int dx, int dy)
{
    MakeRoom();
    auto piece = std::make_unique<ChatLineItem>(NextId(), *this);
    PutAtPen(*piece, dx, dy);
    ChatLineItem& added = Append(std::move(piece));
    TidyHeight();
    return &added;
}

RDWnd2DImageItem* RDWndRichEdit::AddRD2DImage(int dx, int dy)
{
    MakeRoom();
    auto piece = std::make_unique<RDWnd2DImageItem>(NextId(), *this);
    PutAtPen(*piece, dx, dy);
    return &Append(std::move(piece));
}

// ---- Lines

int RDWndRichEdit::TidyHeight()
{
    const FontInfo* font = LayoutFont();
    int height = std::max(m_FontSize > 0 ? m_FontSize : font ? font->GetHeight() : 0, m_TempHeight);
    const auto eachInLine = [this](auto call) {
        for (size_t i = m_RenderItemList.size(); i-- > 0 && m_RenderItemList[i]->m_line == m_CurLine;) {
            RichEditRenderItem& piece = *m_RenderItemList[i];
            if (piece.GetType() != RICHEDIT_ITEMTYPE_BUTTON && piece.GetType() != RICHEDIT_ITEMTYPE_RD2DIMAGE)
                call(piece);
        }
    };
    eachInLine([&](const RichEditRenderItem& piece) { height = std::max(height, piece.m_height); });
    eachInLine([&](RichEditRenderItem& piece) {
        piece.m_y = piece.m_YPos + (height - piece.m_height) / (m_bCenterFormat ? 2 : 1);
    });
    return height;
}

int RDWndRichEdit::ChangeLine(bool force)
{
    m_LastLinePosX = m_CurPosX;
    if (m_RenderItemList.empty() && !force) {
        ResetPen();
        return 0;
    }
    TidyHeight();
    const int finished = GetCurLine();
    m_CurPosX = m_TextLeftBorder;
    m_TempHeight = 0;
    ++m_CurLine;
    if (m_RenderItemList.empty()) {
        const FontInfo* font = LayoutFont();
        m_CurPosY += (font ? font->GetHeight() : m_FontSize > 0 ? m_FontSize : GetTextHeight()) + m_LineDistance;
        return GetCurPosY();
    }
    const RichEditRenderItem& last = *m_RenderItemList.back();
    if (last.m_y < m_CurPosY) // an empty line
        m_CurPosY += last.m_height + m_LineDistance;
    else if (m_bCenterFormat)
        m_CurPosY = last.m_y + m_LineDistance + (GetLineHeight(finished) + last.m_height) / 2;
    else
        m_CurPosY = last.m_y + last.m_height + m_LineDistance;
    return last.m_y + last.m_height - last.m_YPos;
}

int RDWndRichEdit::GetLineHeight(int line) const
{
    int height = 0;
    for (size_t i = m_RenderItemList.size(); i-- > 0 && m_RenderItemList[i]->m_line >= line + m_firstLine;)
        if (const RichEditRenderItem& piece = *m_RenderItemList[i];
            piece.m_line == line + m_firstLine && piece.GetType() != RICHEDIT_ITEMTYPE_BUTTON)
            height = std::max(height, piece.m_height);
    return height;
}

void RDWndRichEdit::MakeRoom()
{
    while (IsFull() && !m_RenderItemList.empty())
        DeleteFirstItem();
}

// What remains keeps its place; only the top of the content is another one.
void RDWndRichEdit::DeleteFirstItem()
{
    if (m_RenderItemList.empty())
        return;
    const int line = m_RenderItemList.front()->m_line, top = m_RenderItemList.front()->m_YPos;
    std::vector<std::unique_ptr<RichEditRenderItem>> gone;
    while (!m_RenderItemList.empty() && m_RenderItemList.front()->m_line == line) {
        gone.push_back(std::move(m_RenderItemList.front()));
        m_RenderItemList.pop_front();
    }
    Changed();
    if (m_RenderItemList.empty())
        return ResetPen();
    const int height = m_RenderItemList.front()->m_YPos - top;
    m_contentTop += height;
    m_firstLine = m_RenderItemList.front()->m_line;
    m_TopPos = std::max(m_TopPos - height, 0); // shows the same lines as before

    // Places would grow too large for the screen's numbers after some weeks of chat.
    constexpr int kFar = 1 << 20;
    if (m_contentTop < kFar)
        return;
    const int far = std::exchange(m_contentTop, 0);
    m_CurPosY -= far;
    for (const auto& piece : m_RenderItemList) {
        piece->m_y -= far;
        piece->m_YPos -= far;
    }
}

void RDWndRichEdit::DeleteLastItem()
{
    if (m_RenderItemList.empty())
        return;
    const std::unique_ptr<RichEditRenderItem> gone = std::move(m_RenderItemList.back());
    m_RenderItemList.pop_back();
    Changed();
    if (m_RenderItemList.empty())
        return ResetPen();
    const RichEditRenderItem& last = *m_RenderItemList.back();
    m_CurPosX = last.m_x + last.m_width;
    m_CurPosY = last.m_YPos;
    m_CurLine = last.m_line;
    m_TempHeight = 0;
    TidyHeight();
}

void RDWndRichEdit::SetCurPos(int x, int y)
{
    m_CurPosX = x;
    m_CurPosY = y + m_contentTop;
}

// Whole lines in the middle, or back at the left.
void RDWndRichEdit::RecalcPosOnCenterAll(int fromLine)
{
    const bool isCentred = FlagsMask(richEdit_flg_textInCenterAll);
    for (size_t end = m_RenderItemList.size(); end > 0;) {
        const RichEditRenderItem& last = *m_RenderItemList[end - 1];
        if (last.m_line < fromLine)
            break;
        const int offset = isCentred ? (m_UISize.cx - last.m_XPos - last.m_width) / 2 : 0;
        for (const int line = last.m_line; end > 0 && m_RenderItemList[end - 1]->m_line == line; --end)
            m_RenderItemList[end - 1]->m_x = m_RenderItemList[end - 1]->m_XPos + offset;
    }
    Changed();
}

void RDWndRichEdit::SetCurrentLineRightAlign()
{
    constexpr int kBubbleEnd = 30;
    const int distance = m_Width - m_CurPosX;
    for (size_t i = m_RenderItemList.size(); i-- > 0 && m_RenderItemList[i]->m_line == m_CurLine;) {
        RichEditRenderItem& piece = *m_RenderItemList[i];
        if (piece.GetType() == RICHEDIT_ITEMTYPE_BUTTON)
            continue;
        const bool isBubble = piece.GetType() == RICHEDIT_ITEMTYPE_BUBBLE;
        if (isBubble)
            static_cast<BubbleItem&>(piece).SetRight(true);
        piece.m_XPos = piece.m_x += distance - (isBubble ? kBubbleEnd : 0);
    }
    Changed();
}

void RDWndRichEdit::SetLineRightAlign(int line)
{
    for (const auto& piece : m_RenderItemList) {
        if (piece->m_line != line + m_firstLine || piece->GetType() == RICHEDIT_ITEMTYPE_BUTTON)
            continue;
        if (piece->GetType() == RICHEDIT_ITEMTYPE_BUBBLE)
            static_cast<BubbleItem&>(*piece).SetRight(true);
        piece->m_XPos = piece->m_x += m_Width - m_LastLinePosX;
    }
    Changed();
}

void RDWndRichEdit::MoveContentLeft(int distance)
{
    for (const auto& piece : m_RenderItemList)
        if (piece->GetType() != RICHEDIT_ITEMTYPE_BUTTON)
            piece->m_XPos = piece->m_x -= distance;
    Changed();
}

// ---- Sizes

void RDWndRichEdit::SetOffSet(int distance)
{
    if (const FontInfo* font = LayoutFont())
        m_LineHeight = (m_FontSize > 0 ? m_FontSize : font->GetHeight()) + distance;
    SetSizeM(m_Width, m_LineHeight > 0 ? m_Height - m_Height % m_LineHeight : m_Height);
    m_LineDistance = distance;
}

void RDWndRichEdit::SetSizeM(int width, int height)
{
    m_InvalidateData |= width != m_Width || height != m_Height;
    m_Width = width;
    m_Height = height;
    RDWndBase::SetSizeM(width, height);
}

void RDWndRichEdit::ReSetSize(int width, int height)
{
    SetSizeM(width, height);
}

void RDWndRichEdit::SetContentRect(int, int, int width, int height)
{
    m_InvalidateData |= width != m_Width || height != m_Height;
    m_Width = width;
    m_Height = height;
}

RDSize RDWndRichEdit::GetMaskSize()
{
    return {m_UISize.cx, std::max(m_UISize.cy, ContentBottom())};
}

RDSize RDWndRichEdit::GetContentSize()
{
    return {m_UISize.cx, std::max(m_UISize.cy, GetCurPosY())};
}

// Lines with pictures as high as these, the others alike.
int RDWndRichEdit::GetAllItemHeight() const
{
    int height = 0, lines = 0;
    const RichEditRenderItem* before = nullptr;
    for (const auto& piece : m_RenderItemList) {
        if (piece->GetType() != RICHEDIT_ITEMTYPE_IMAGE)
            continue;
        if (!before || before->m_y != piece->m_y) {
            height += piece->m_height + m_LineDistance;
            ++lines;
        }
        before = piece.get();
    }
    return height + m_LineHeight * (GetCurLine() - lines);
}

int RDWndRichEdit::ContentBottom() const
{
    int height = m_TempHeight;
    for (size_t i = m_RenderItemList.size(); i-- > 0 && m_RenderItemList[i]->m_line == m_CurLine;)
        height = std::max(height, m_RenderItemList[i]->m_height);
    return GetCurPosY() + height;
}

// ---- Laid out anew

void RDWndRichEdit::SetFlagsM(uint32_t flags)
{
    m_InvalidateData |= flags != m_Flags;
    RDWndBase::SetFlagsM(flags);
}

void RDWndRichEdit::SetFontIDM(std::string font)
{
    m_InvalidateData |= font != m_CurFontType;
    RDWndBase::SetFontIDM(std::move(font));
}

void RDWndRichEdit::SetFontSize(int size)
{
    m_InvalidateData |= size >= 0 && size != m_FontSize;
    RDWndBase::SetFontSize(size);
}

void RDWndRichEdit::SetUseTextGrow(bool on)
{
    m_InvalidateData |= on != m_bUseTextGrow;
    RDWndBase::SetUseTextGrow(on);
}

void RDWndRichEdit::UpDatedataM()
{
    RDWndBase::UpDatedataM();
    if (m_EnableInvalidateData && std::exchange(m_InvalidateData, false))
        LayOutAnew();
    constexpr int kMaxCache = 100;
    const size_t most = size_t(std::max(kMaxCache, m_MaxLineNum));
    while (m_DataCache.size() > most)
        m_DataCache.pop_front();
}

void RDWndRichEdit::LayOutAnew()
{
    m_isReading = true; // its content is the same
    ClearData();
    for (const RichEditParam& param : m_DataCache) {
        if (const auto* text = std::get_if<std::string>(&param))
            AnalyseStr(*text, 1);
        else if (const auto* image = std::get_if<ImageParam>(&param))
            AddImageM(*image);
        else if (const auto* button = std::get_if<ButtonParam>(&param))
            AddButtonItemM(*button);
        else if (const auto* link = std::get_if<LinkStrParam>(&param))
            AddLinkStrItemM(*link);
        else if (const auto* struck = std::get_if<DelLineStrParam>(&param))
            AddDelLineStrItemM(*struck);
    }
    TidyHeight();
    RecalcPosOnCenterAll(0);
    m_isReading = m_hasNews = false;
}

// ---- Colours

LinkColor& RDWndRichEdit::LinkColors()
{
    static LinkColor colours;
    return colours;
}

RDColor RDWndRichEdit::GetLinkColor(std::string_view key) const
{
    if (const auto own = m_SelfLinkColor.find(key); own != m_SelfLinkColor.end())
        return own->second;
    const RDColor* colour = LinkColors().Find(key);
    return colour ? *colour : RDColor(0);
}

void RDWndRichEdit::SetLinkColor(int type, std::string_view colour)
{
    constexpr const char* kKeys[] = {"HighLight", "Select",   "Title",  "Name",     "Link",
                                     "NPCLink",   "ItemLink", "UILink", "CloseLink"};
    if (type >= 1 && type <= int(std::size(kKeys)))
        m_SelfLinkColor[kKeys[type - 1]] = ColorUtility::GetColor(colour);
}

void RDWndRichEdit::ClearAutoColorData()
{
    m_AutoColorTable = nullptr;
}

void RDWndRichEdit::SetDefaultTextColor(uint32_t argb)
{
    m_DefaultTextColor = m_CurColor = RDColor(argb);
}

// ---- What it says

void RDWndRichEdit::SetTextM(std::string text)
{
    Clear();
    AppendString(text);
}

const std::string& RDWndRichEdit::GetTextM() const
{
    m_text.clear();
    for (const auto& piece : m_RenderItemList)
        m_text += piece->GetStr();
    return m_text;
}

std::string RDWndRichEdit::GetShowText() const
{
    std::string text;
    int line = m_firstLine;
    for (const auto& piece : m_RenderItemList) {
        if (std::exchange(line, piece->m_line) != piece->m_line)
            text += '\n';
        text += piece->GetStr();
    }
    return text;
}

RDColor RDWndRichEdit::GetTextItemColor(int index) const
{
    const bool isText = index >= 0 && index < GetTextItemCount() &&
                        m_RenderItemList[size_t(index)]->GetType() == RICHEDIT_ITEMTYPE_TEXT;
    return isText ? static_cast<const TextItem&>(*m_RenderItemList[size_t(index)]).m_TextColor : RDColor(0);
}

void RDWndRichEdit::SetTextItemColor(int index, const RDColor& colour)
{
    if (index < 0 || index >= GetTextItemCount() ||
        m_RenderItemList[size_t(index)]->GetType() != RICHEDIT_ITEMTYPE_TEXT)
        return;
    static_cast<TextItem&>(*m_RenderItemList[size_t(index)]).m_TextColor = colour;
    Changed();
}

// ---- Layouts

UIWndProperty RDWndRichEdit::GetUIWndProperty() const
{
    UIWndProperty record = RDWndBase::GetUIWndProperty();
    record.UIType = ENUM_UITYPE_RICHEIDT;
    record.Title = GetTextM();
    record.TotalLine = uint32_t(m_MaxLineNum - 1);
    record.WndParam = {!m_EditEnable, m_EventParam};
    return record;
}

void RDWndRichEdit::UpdataByProperty(const UIWndProperty& record)
{
    RDWndBase::UpdataByProperty(record);
    m_EditEnable = record.WndParam[0] == 0;
}

// ---- RDWndStatic

RDWndStatic::RDWndStatic(std::string ID, RDWndBase* parent, std::string_view text, uint32_t colour, int x, int y,
                         int width, int height)
    : RDWndRichEdit(std::move(ID), parent, x, y, width, height)
{
    UIType = ENUM_UITYPE_STATIC;
    SetDefaultTextColor(colour);
    SetEditEnable(false);
    AppendString(text);
}

void RDWndStatic::SetText(std::string_view text)
{
    Clear();
    AppendString(text);
}

void RDWndStatic::UpdataByProperty(const UIWndProperty& record)
{
    RDWndRichEdit::UpdataByProperty(record);
    if (record.UIType != ENUM_UITYPE_STATIC)
        return;
    SetSizeM(record.SizeX, record.SizeY);
    SetText(record.Str);
}
