// Rows of one or more columns, each cell a text with a colour, an id and a key to sort by. It shows whole lines, and
// makes a scroll bar of its own when there are more.
//
//     auto* list = new RDWndListBox("Ranking", window, 20, 40, 300, 200);
//     list->SetColumnNum(2);
//     list->ListAddString("阿澈");
//     list->ListAddString("1280");
//     list->SetOnSelectChange([](EventDataD& data) { Show(data.pos.y); }); // pos: column and row
#pragma once

#include "game/gui/controls/list_item_view.h"
#include "game/gui/controls/wnd_scroll_bar.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

enum ListBox_DefColor : int {
    ListBox_DefColor_Back = 1,
    ListBox_DefColor_Text,
    ListBox_DefColor_SelBack,
    ListBox_DefColor_MouseOnBack,
    ListBox_DefColor_MouseOnText,
    ListBox_DefColor_SelText,
    ListBox_DefColor_Frame,
};

// A row's text beside its picture.
enum IMG_TXT : int { IMG_TXT_V_OLD, IMG_TXT_V_TOP, IMG_TXT_V_CENTER };

struct ListStrItemD {
    std::string String;
    int Key = -1;
    RDColor Color{0xffffffff};
    uint32_t ID = 0;
    int64_t Image = 0;                        // before the text
    RDWndListBoxItemBase* pItemWnd = nullptr; // draws the cell in its place; its owner's
};
struct ListItemD {
    std::vector<ListStrItemD> StrList;
    int64_t ImageBack = 0, ImageMouse = 0, ImageSelect = 0;
};

class RDWndListBox : public RDWndBase {
public:
    // Columns with a format like that show a box to tick: "1" is ticked, "0" isn't. Format 1 is centred.
    static constexpr uint32_t Check_List_Mask = 0xA0000000;
    // A column and a row; -1 is none.
    struct Cell {
        int x = -1, y = -1;
        friend bool operator==(const Cell&, const Cell&) = default;
    };

    RDWndListBox(std::string ID, RDWndBase* parent, int x, int y, int width, int height, uint32_t flags = 0);

    // ---- Rows. What is out of range is ignored, and reads as empty.

    // Fills the next cell of the last row, or begins a new row.
    void ListAddString(std::string text) { ListAddString(std::move(text), m_TextColor); }
    void ListAddString(std::string text, const RDColor& colour);
    void DelString(int row);
    void DelOnlyString(int row); // the same number stays chosen, whoever has it now
    void Clear();
    // All rows come anew. Whichever was chosen stays so wherever it stands now: the row with its id, or with its text
    // where rows have none. Only when it is gone select_change tells so.
    void FillAnew(const std::function<void()>& fill);
    int GetStrNum() const { return int(m_StringList.size()); }

    void SetString(int row, int column, std::string text);
    void SetTextColorByIdx(int row, int column, const RDColor& colour);
    void SetTextColorByIdx(int row, const RDColor& colour); // of the whole row
    void SetTextKey(int row, int column, int key);
    void SetTextID(int row, int column, uint32_t id);
    void SetTextID(int row, uint32_t id);
    void SetImage(int row, int column, int64_t id);
    void SetItemWnd(int row, int column, RDWndListBoxItemBase* painter);
    void SetBackImage(int row, int64_t id);
    void SetMouseImage(int row, int64_t id);
    void SetSelectImage(int row, int64_t id);

    const std::string& GetString(int row, int column = 0) const;
    uint32_t GetTextID(int row, int column = 0) const;
    RDColor GetTextColorByIdx(int row, int column) const;
    RDWndListBoxItemBase* GetItemWnd(int row, int column) const;
    int GetIdx(uint32_t id) const; // the first row whose first cell has it

    void SetHighLightLine(int row, const RDColor& colour);
    void ClearHighLightLines() { m_HightLightLines.clear(); }
    // Upwards, or the other way round.
    void SortByText(bool descending, int column);
    void SortByKey(bool descending, int column);

    // ---- Columns and measures

    void SetColumnNum(int count); // evenly spread, where there is another number of them
    int GetColumnNum() const { return int(m_ColumnPos.size()); }
    void SetColumnPos(int column, int x);
    int GetColumnPos(int column) const;
    void SetColumnFmt(int column, uint32_t format);
    uint32_t GetColumnFmt(int column) const;
    int GetLineHeight() const;
    int GetLineHeight(int row) const;
    int GetShowStrNum() const; // lines that it has room for
    int GetLineWidth() const;
    int GetTopIdx() const { return m_TopPos; }
    void SetOffsetX(int x) { m_OffsetX = x; }
    void SetOffsetY(int y) { m_OffsetY = y; } // added to the font's height
    int GetOffsetY() const { return m_OffsetY; }

    // ---- Looks

    // Makes the list as high as the whole lines on the picture, or as high as its rows where they are fewer.
    void SetBackFillImageID(int64_t id, bool autoScale);
    int64_t GetBackFillImageID() const { return m_FillBackImage; }
    void SetFrameColor(const RDColor& colour) { m_frameColor = colour; }
    void SetBackColor(const RDColor& colour) { m_backColor = colour; }
    void SetTextColor(const RDColor& colour) { m_TextColor = colour; }
    void SetSelTextColor(const RDColor& colour) { m_SelTextColor = colour; }
    void SetSelBackColor(const RDColor& colour) { m_SelBackColor = colour; }
    void SetMouseOnTextColor(const RDColor& colour) { m_MouseOnTextColor = colour; }
    void SetMouseOnBackColor(const RDColor& colour) { m_MouseOnBackColor = colour; }
    void SetDefaultColor(int type, uint32_t argb);
    void SetFillAllLineBack(bool on) { m_FillAllLine = on; } // off: single cells light up
    void SetScrollBarImage(int64_t up, int64_t thumb, int64_t down, int64_t back);
    RDWndScrollBarV::Images GetScrollBarImageData() const { return m_scrollImages; }

    // ---- Selection and scrolling. Raises select_change and pos_change.

    Cell GetCurSelStringPos(int x, int y) const; // the cell there
    void SetCurSel(int row, int column = 0);     // and scrolls to it
    Cell GetCurSel() const { return m_CurSelPos; }
    void SetAlwaysSelectChange(bool on) { m_AlwaysSelectChange = on; } // also for the cell that is chosen already
    void SetOnSelectChange(EventHandler handler) { SetEventM(select_change, std::move(handler)); }
    // Vertical drags scroll it, row by row.
    void SetSlidable(bool on);
    // Another scroll bar beside the list; none ends it. Call it again after the rows changed. Its owner hands its
    // scroll_change on.
    void makeExternalScrollBar(RDWndScrollBarV* bar);
    void msgExternalScroll(const EventDataD& data) { ScrollTo(int(data.lParam) - 1); }

    bool LButtonDownM(uint32_t flags, RDPoint point, int touchID) override;
    bool LButtonUpM(uint32_t flags, RDPoint point, int touchID) override;
    bool LButtonClickM(uint32_t flags, RDPoint point, int touchID) override;
    bool RButtonClickM(uint32_t flags, RDPoint point, int touchID) override;
    bool MouseInM(uint32_t, RDPoint) override { return false; }
    bool MouseOutM(uint32_t, RDPoint) override;
    bool FocusOutM(uint32_t flags, RDPoint point) override { return MouseOutM(flags, point); }
    bool MouseMoveM(uint32_t, RDPoint point) override;
    bool DragM(uint32_t flags, RDPoint point, int) override { return MouseMoveM(flags, point); }
    bool MouseWheelM(uint32_t flags, RDPoint point, int touchID) override;
    bool DragWheelM(uint32_t flags, RDPoint point, int touchID) override;
    bool TakesWheel() const override { return true; }

    // "list_box_images" gives all rows the same pictures: "selected,pointed at,others".
    // "list_box_image_text_align" is "v_top" or "v_center".
    void AddWndProperty(std::string_view key, std::string value) override;
    void DelWndProperty(std::string_view key) override;
    UIWndProperty GetUIWndProperty() const override;

protected:
    void OnCreate() override;
    void HighDrawM() override;
    void LowDrawM() override;
    void OnSizeChanged() override { m_isStale = true; }

    // Tells the line's view what that row shows. The rectangle is the line's.
    virtual void DrawLineM(int line, int row, const RDRect& rect);
    ListRowItem& GetListRowItem(int line);
    const ListItemD* Row(int row) const;

private:
    ListItemD* Row(int row) { return const_cast<ListItemD*>(std::as_const(*this).Row(row)); }
    ListStrItemD* At(int row, int column);
    const ListStrItemD* At(int row, int column) const;
    int FontHeight() const;
    int BarWidth() const;
    int MostTop() const { return GetStrNum() - GetShowStrNum(); }
    void RowsChanged();
    void makeScrollBar();
    template <class Less>
    void Sort(bool descending, int column, Less less);
    void Paint();
    void PaintBackground();
    void DrawPlainBack(ListRowItem& view, int row, const RDRect& rect) const;
    int DrawRowImage(ListRowItem& view, const ListItemD& item, int row, int lineY) const;
    void DrawCell(ListRowItem& view, const ListStrItemD& cell, int row, int column, RDRect rect, int textShift);
    bool ScrollTo(int top);
    void ScrollBy(int rows);
    void Select(Cell cell);
    void MarkRow(Cell cell);

    ImagePart m_background;
    TexturePtr m_Texture;
    RefTo<RDWndScrollBarV> m_ListScrollBar;
    std::vector<ListItemD> m_StringList;
    std::vector<std::unique_ptr<ListRowItem>> m_StringItemList; // one for each line on the screen
    std::vector<int> m_ColumnPos;
    std::vector<uint32_t> m_ColumnFmt;
    std::map<int, RDColor> m_HightLightLines;
    Cell m_CurSelPos, m_MouseOnPos;
    int m_CurListItemColIdx = 0; // of the next text
    int m_OffsetX = 5, m_OffsetY = 6;
    int m_TopPos = 0;
    int m_dragged = 0; // units that don't make a row yet
    bool m_hasSlid = false;

    RDColor m_frameColor{128, 128, 255, 255}, m_backColor{0, 0, 0, 0}, m_SelTextColor{255, 255, 255, 255},
        m_SelBackColor{0, 0, 255, 100}, m_MouseOnTextColor{255, 255, 100, 255}, m_MouseOnBackColor{200, 200, 0, 100},
        m_DrawBackColor{255, 255, 255, 100}, m_ItemBackColor{0, 0, 0, 0};
    RDWndScrollBarV::Images m_scrollImages{1900100104, 1900100108, 1900100100, 0};
    int64_t m_FillBackImage = 0;
    int64_t m_DefaultImageSelect = 0, m_DefaultImageMouse = 0, m_DefaultImageBack = 0;
    int m_ImgTxtAlign = IMG_TXT_V_OLD;
    bool m_FillAllLine = true;
    bool m_AlwaysSelectChange = false;
    bool m_UseExternalScrollBar = false;
    bool m_AutoScaleByBkImg = false;
    bool m_isSlidable = false;
    bool m_isStale = true; // shows in the next pass, whichever that is

    struct MeasuredFont {
        std::string name;
        int size = -1, height = 0;
    };
    mutable MeasuredFont m_font;
};
