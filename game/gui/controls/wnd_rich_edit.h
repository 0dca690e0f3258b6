// A text of several lines with colours, links, pictures, buttons and whatever else the codes of rich_text_markup.h say.
//
// What is added is laid out once, piece by piece. The oldest lines go when there are too many. Only pieces in view have
// anything to be drawn with, so a long text costs what is seen of it, and one without news nothing.
//
// It doesn't act on links. It marks the piece that was pressed, and its owner asks for that when the finger lifts:
//
//     text.SetOnLButtonUp([](EventDataD& data) {
//         const RichEditRenderItem* piece = static_cast<RDWndRichEdit*>(data.sender)->GetSelectClickItem();
//         if (piece && piece->GetCurSelect() && piece->GetDataType() == LINKDATA_TYPEITEMLINK) ...
//     });
#pragma once

#include "game/base/door.h"
#include "game/gui/controls/rich_text_items.h"
#include "game/gui/controls/rich_text_markup.h"
#include "game/gui/image_part.h"
#include "game/gui/wnd_base.h"
#include "game/index/font_config.h"

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class RDWndRichEdit : public RDWndBase {
public:
    RDWndRichEdit(std::string ID, RDWndBase* parent, int x, int y, int width, int height, uint32_t flags = 0);
    ~RDWndRichEdit() override;

    // What the pressed link does: walks there, shows the item, opens a window. Owners call it when the finger lifts; it
    // answers whether there was one. `dialog` is what a closing link closes.
    static inline Door<bool(RDWndRichEdit& text, RDWndBase* dialog)> OnRichEditDown{"what links in texts lead to"};

    // ---- Content. Each change raises richedit_str_change, whose handlers may change it again: what these answer is
    // none then. All but the first five are lost when the text is laid out anew.

    // With its codes. The scale is that of pictures named in it.
    void AppendString(std::string_view text, float imageScale = 1, bool postEvent = true);
    TextItem* AddLinkStrItem(LinkStrParam link);
    ImageItem* AddImage(ImageParam image); // none for a picture that there isn't
    ButtonItem* AddButtonItem(ButtonParam button);
    void AddDelLineStrItem(DelLineStrParam text);

    // These leave the place where the next text goes.
    ButtonItem* AddButton(std::string text, int dx, int dy, int width, int height,
                          std::function<void(ButtonItem&)> callBack, int64_t imageID);
    ChatLineItem* AddChatLine(int dx, int dy);
    RDWnd2DImageItem* AddRD2DImage(int dx, int dy);
    BubbleItem* AddBubble(std::string text, int64_t imageID, RichEditRecord record, bool isRecord,
                          std::string voiceFileName, int dy = 0);
    void Clear();

    // ---- Lines. Without `force` one that is still empty stays the current one.

    int ChangeLine(bool force);
    int TidyHeight(); // of the current line, whose pieces it puts on one base
    int GetLineHeight(int line) const;
    int GetLineHeight() const { return m_LineHeight; }
    int GetAllItemHeight() const;
    int ContentBottom() const; // of the last line, finished or not
    int GetLastItemHeight() const { return m_RenderItemList.empty() ? 0 : m_RenderItemList.back()->m_height; }
    void DeleteFirstItem(); // the first line
    void DeleteLastItem();
    void SetCurrentLineRightAlign();
    void SetLineRightAlign(int line);
    void MoveContentLeft(int distance);

    int GetCurLine() const { return m_CurLine - m_firstLine; }
    int GetCurPosX() const { return m_CurPosX; }
    int GetCurPosY() const { return m_CurPosY - m_contentTop; }
    void SetCurPos(int x, int y);
    bool IsFull() const { return GetCurLine() >= m_MaxLineNum; }

    // ---- How it is laid out

    // Lines beyond the first number push out the oldest; beyond the second no plain text is added.
    void SetMaxLineNum(int lines) { m_MaxLineNum = lines; }
    int GetMaxLineNum() const { return m_MaxLineNum; }
    void SetInputTotalLineNum(int lines) { m_InputTotalLine = lines; }
    int GetInputTotalLineNum() const { return m_InputTotalLine; }
    void SetOffSet(int distance); // between lines
    void SetOffsetHeight(int distance) { m_LineDistance = distance; }
    int GetLineDistance() const { return m_LineDistance; }
    void SetTextLeftBorder(int x) { m_TextLeftBorder = x > m_Width ? 0 : x; }
    void SetCenterFormat(bool on) { m_bCenterFormat = on; } // pieces of a line are centred on each other
    void SetIsCanAutoChangeLine(bool on) { m_AutoChangeLine = on; }
    void SetMaxFaceInLineCount(int count) { m_MaxFaceCountInLine = count; }
    void SetIsCheckProhibit(bool on) { m_IsCheckProhibit = on; } // masks words that players may not use
    void SetContentRect(int x, int y, int width, int height);
    void ReSetSize(int width, int height);
    int GetWidth() const { return m_Width; }
    int GetHeight() const { return m_Height; }
    // Lays itself out anew after a change of size, font or flags. Off at first.
    void EnableInvalidateData(bool on) { m_EnableInvalidateData = on; }
    bool IsEnableInvalidateData() const { return m_EnableInvalidateData; }
    void InvalidateData() { m_InvalidateData = true; }

    // Words that codes may use here: "FACE" shows faces, of the pictures registered for it.
    void RegisterControlString(std::string name) { m_ControlString.insert(std::move(name)); }
    void UnRegisterControlString(const std::string& name) { m_ControlString.erase(name); }
    bool IsRegisterLinkControl(const std::string& name) const { return m_ControlString.contains(name); }
    void RegisterChatFaceID(int64_t imageID) { m_ChatFaceImageID.insert(imageID); }
    void ClearChatFaceID() { m_ChatFaceImageID.clear(); }
    bool IsChatFaceID(int64_t imageID) const { return m_ChatFaceImageID.contains(imageID); }

    // ---- Colours

    void SetDefaultTextColor(uint32_t argb);
    const RDColor& GetCurColor() const { return m_CurColor; } // of what is added next
    void SetCurColor(const RDColor& colour) { m_CurColor = colour; }
    const RDColor& GetFillBackColor() const { return m_FillBackColor; }
    void SetFillBackColor(const RDColor& colour) { m_FillBackColor = colour; } // behind it; 0 is none
    static LinkColor& LinkColors();
    RDColor GetLinkColor(std::string_view key) const;
    // 1 highlighted, 2 select, 3 title, 4 name, 5 link, 6 NPC, 7 item, 8 window, 9 close.
    void SetLinkColor(int type, std::string_view colour);
    void ClearAutoColorData();

    // ---- What it says

    void SetTextM(std::string text) override; // in place of all there was
    const std::string& GetTextM() const override;
    std::string GetShowText() const; // in lines
    int GetTextItemCount() const { return int(m_RenderItemList.size()); }
    RDColor GetTextItemColor(int index) const;
    void SetTextItemColor(int index, const RDColor& colour);
    const std::deque<RichEditParam>& GetRawItemList() const { return m_DataCache; }
    const std::deque<std::unique_ptr<RichEditRenderItem>>& GetRenderItemList() const { return m_RenderItemList; }

    // ---- Pieces under the pointer, and pressed. 0 is none.

    void SetSelect(int id);
    void SetBtnClickSelect(int id);
    // As if a finger came down there: marks the piece, and a button does its work. False where there is none.
    bool PressAt(RDPoint point);
    bool HasPieceAt(RDPoint point) const { return PieceAt(point) != nullptr; } // that can be pressed
    int GetSelectID() const;
    RichEditRenderItem* GetSelectItem() const;
    RichEditRenderItem* GetSelectClickItem() const;
    RichEditRenderItem* AutoGetSelectClickItem() const;        // the first link
    void SetIgnoreMouseMsg(bool on) { m_IgnoreMouseMsg = on; } // keeps the chosen piece when the pointer leaves
    // A double click remembers the words of its row.
    void SetUseDBClickString(bool on) { m_UseDBCLickString = on; }
    const std::string& GetDbClickString() const { return m_DbClickString; }
    void SetEditEnable(bool on) { m_EditEnable = on; } // Backspace deletes
    bool GetEditEnable() const { return m_EditEnable; }
    void PlayBubbleAnim(bool on, std::string_view voiceFileName);

    // ---- Scrolling: the row of the content that is at the top

    void SetTopPos(int y);
    int GetTopPos() const { return m_TopPos; }
    int GetMaxTopPos() const;

    // ---- Looks

    // Where its own pictures are among those of its children.
    void SetComponentOrder(int index);
    void SetMultiBackImage(int64_t leftUp, int64_t rightUp, int64_t leftDown, int64_t rightDown, int64_t mid,
                           int64_t up, int64_t down, int64_t left, int64_t right);

    void SetOnStrChange(EventHandler handler) { SetEventM(richedit_str_change, std::move(handler)); }
    void SetOnPosChange(EventHandler handler) override { SetEventM(richedit_pos_change, std::move(handler)); }
    void EmitStrChangeEvent() { RaiseEventM(richedit_str_change); }

    void SetSizeM(int width, int height) override;
    void SetFlagsM(uint32_t flags) override;
    void SetFontIDM(std::string font) override;
    void SetFontSize(int size) override;
    void SetUseTextGrow(bool on) override;
    RDSize GetMaskSize() override;
    RDSize GetContentSize() override;
    UIWndProperty GetUIWndProperty() const override;
    void UpdataByProperty(const UIWndProperty& record) override;

    bool TakesText() const override { return m_Enable && m_EditEnable; }
    bool LButtonDownM(uint32_t flags, RDPoint point, int touchID) override;
    bool LButtonDbClickM(uint32_t flags, RDPoint point, int touchID) override;
    bool FocusOutM(uint32_t flags, RDPoint point) override;
    bool MouseOutM(uint32_t flags, RDPoint point) override;
    bool MouseMoveM(uint32_t flags, RDPoint point) override;
    bool DragM(uint32_t flags, RDPoint point, int touchID) override;
    bool MouseWheelM(uint32_t flags, RDPoint point, int touchID) override;
    bool TakesWheel() const override { return GetCurPosY() > m_Height; }
    bool PostMessageM(int msg, uint32_t flags, float x, float y, int touchID) override;
    void UpDatedataM() override;

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void HighDrawM() override;
    void LowDrawM() override;

private:
    friend class RichEditRenderItem;
    friend class TextItem;
    friend class ImageItem;
    friend class ButtonItem;
    friend class BubbleItem;
    friend class RDWnd2DImageItem;
    friend class ChatLineItem;
    friend class RichTextReader; // of the codes

    // ---- Layout. Places and lines of the pieces count on from the first one ever, so that they stay as they are when
    // lines go at the top.

    void AnalyseStr(std::string_view text, float imageScale);
    void AddStringM(std::string_view text);
    void MakeUnderlined(TextItem& piece);
    TextItem& AddLinkStrItemM(const LinkStrParam& link);
    ImageItem* AddImageM(const ImageParam& image);
    ButtonItem& AddButtonItemM(const ButtonParam& button);
    void AddDelLineStrItemM(const DelLineStrParam& text);

    std::unique_ptr<TextItem> MakeText(int id, const AutoColors* colours);
    void CutIntoLines(std::string_view text, bool wraps, const std::function<void(std::string_view)>& add);
    void ChangeLineBefore(std::string_view next);
    void GiveTextSize(RichEditRenderItem& piece, std::string_view text);
    void PutAtPen(RichEditRenderItem& piece, int dx = 0, int dy = 0);
    // Further, when it doesn't fit there.
    void PutWhereItFits(RichEditRenderItem& piece, bool wraps);
    void MovePen(const RichEditRenderItem& piece);
    template <class Piece>
    Piece& Append(std::unique_ptr<Piece> piece);
    // None when a handler removed it.
    template <class Piece>
    Piece* Tell(Piece& piece);

    void RecalcPosOnCenterAll(int fromLine);
    void ClearData();
    void LayOutAnew();
    void ResetPen();
    void MakeRoom();
    const FontInfo* LayoutFont();
    static int NextId();

    // ---- Interaction and drawing

    RichEditRenderItem* PieceAt(RDPoint point) const;
    RichEditRenderItem* PieceNear(RDPoint point) const;
    void ScrollBy(int distance);
    bool OnKeyDown(int key);
    void DeleteLastCharacter();
    void ForgetLastCharacter();
    void Changed() { m_isStale = true; }
    bool HasNewLooks();
    engine::ui::Box& ContentBox() const { return *m_content; }
    void DrawPieces();
    void DrawBackground();
    std::unique_ptr<TextItem::View> TakeView();
    void GiveView(std::unique_ptr<TextItem::View> view);

    std::deque<std::unique_ptr<RichEditRenderItem>> m_RenderItemList;
    std::deque<RichEditParam> m_DataCache;
    int m_contentTop = 0, m_firstLine = 0; // of the first piece that is left
    int m_CurPosX = 0, m_CurPosY = 0, m_CurLine = 0;
    int m_TempHeight = 0; // of the tallest special piece of the line
    int m_LastLinePosX = 0;
    int m_Width, m_Height;
    int m_LineDistance = 2, m_LineHeight = 20, m_TextLeftBorder = 0;
    int m_MaxLineNum = 100, m_InputTotalLine = 200, m_MaxFaceCountInLine = 3;
    int m_TopPos = 0;

    RDColor m_CurColor{0xffffffff}, m_DefaultTextColor{0xff000000}, m_FillBackColor{0};
    std::map<std::string, RDColor, std::less<>> m_SelfLinkColor;
    std::shared_ptr<const AutoColors> m_AutoColorTable; // none: texts keep their colour
    std::set<std::string> m_ControlString;
    std::set<int64_t> m_ChatFaceImageID;

    // The next text is a link of that kind.
    struct Underline {
        uint64_t itemID = 0;
        std::string mapName;
        float x = 0, y = 0;
    };
    std::unique_ptr<Underline> m_underline;

    std::optional<FontInfo> m_font; // as it lays out
    std::string m_fontName;
    int m_fontSize = -1;

    bool m_bSelect = false; // texts added now can be chosen
    bool m_bUnderLine = false;
    bool m_EditEnable = true;
    bool m_AutoChangeLine = true;
    bool m_IgnoreMouseMsg = false;
    bool m_bCenterFormat = false;
    bool m_IsCheckProhibit = false;
    bool m_UseDBCLickString = false;
    bool m_InvalidateData = false, m_EnableInvalidateData = false;
    bool m_isReading = false, m_hasNews = false; // changes are told at the end
    std::string m_DbClickString;
    mutable std::string m_text;

    // ---- What is drawn

    struct Looks {
        uint32_t flags = 0, outline = 0;
        int outlineSize = 0, fontSize = 0, width = 0, height = 0;
        bool isOutlined = false;
        friend bool operator==(const Looks&, const Looks&) = default;
    } m_looks;
    bool m_isStale = true;
    bool m_isRestless = false; // something moves, or is still being loaded
    engine::ui::Box* m_content = nullptr;
    std::vector<std::unique_ptr<TextItem::View>> m_freeViews;
    int m_CompnentOrder = -1;

    struct Background {
        NineImages images;
        TexturePtr texture;
        ImagePart picture;
    };
    std::unique_ptr<Background> m_background;
};

// Puts a rich text and its scroll bar in step. Each has the other's handle as its parameter, so one of them is enough:
// with the text the bar follows, with only a bar the text does. To the bottom they go both.
class RDWndScrollBarV;
void SetRichEditScrollBarPos(RDWndRichEdit* text, RDWndScrollBarV* bar, bool toBottom = false);

// A text that is only shown.
class RDWndStatic : public RDWndRichEdit {
public:
    RDWndStatic(std::string ID, RDWndBase* parent, std::string_view text, uint32_t colour, int x, int y, int width,
                int height);
    void SetText(std::string_view text);
    void UpdataByProperty(const UIWndProperty& record) override;
};
