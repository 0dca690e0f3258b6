#include "game/gui/controls/wnd_list_box.h"

#include "game/gui/control_factory.h"
#include "game/gui/controls/rich_text_markup.h"
#include "game/gui/ui_manager.h"
#include "game/index/resource_index.h"
#include "game/util/values/string_parse.h"
#include "game/util/values/utility.h"

#include <algorithm>
#include <numeric>

namespace {

constexpr int64_t kSelectedLine = 1900010073, kHoveredLine = 1900010074, kEmptyBox = 1900112013,
                  kTickedBox = 1900112014;

const GUIAtlas* Picture(int64_t id)
{
    return id > 0 ? GUIAtlasDataPool::Instance().Get(id) : nullptr;
}

} // namespace

GUI_CONTROL(List){
    .layout = ENUM_UITYPE_LIST,
    .fromLayout = [](const UIWndProperty& record, RDWndBase* parent) -> RDWndBase* {
        return new RDWndListBox(record.UIID, parent, record.PosX, record.PosY, record.SizeX, record.SizeY,
                                record.AlignType);
    },
};

RDWndListBox::RDWndListBox(std::string ID, RDWndBase* parent, int x, int y, int width, int height, uint32_t flags)
    : RDWndBase(std::move(ID), parent, flags)
{
    UIType = ENUM_UITYPE_LIST;
    SetPosM(x, y);
    SetSizeM(width, height);
    SetColumnNum(1);
}

// ---- Rows

const ListItemD* RDWndListBox::Row(int row) const
{
    return row >= 0 && row < GetStrNum() ? &m_StringList[size_t(row)] : nullptr;
}

const ListStrItemD* RDWndListBox::At(int row, int column) const
{
    const ListItemD* item = Row(row);
    return item && column >= 0 && column < GetColumnNum() ? &item->StrList[size_t(column)] : nullptr;
}

ListStrItemD* RDWndListBox::At(int row, int column)
{
    return const_cast<ListStrItemD*>(std::as_const(*this).At(row, column));
}

void RDWndListBox::ListAddString(std::string text, const RDColor& colour)
{
    if (m_CurListItemColIdx >= GetColumnNum())
        m_CurListItemColIdx = 0;
    if (m_CurListItemColIdx == 0) {
        ListItemD& row = m_StringList.emplace_back();
        row.StrList.resize(size_t(GetColumnNum()));
        for (ListStrItemD& cell : row.StrList)
            cell.Color = colour;
    }
    ListStrItemD& cell = m_StringList.back().StrList[size_t(m_CurListItemColIdx++)];
    cell.String = std::move(text);
    cell.Color = colour;
    RowsChanged();
}

void RDWndListBox::DelString(int row)
{
    if (!Row(row))
        return;
    m_MouseOnPos = {};
    if (m_CurSelPos.y == row)
        m_CurSelPos = {}; // not whoever comes after it
    else if (m_CurSelPos.y > row)
        --m_CurSelPos.y;
    DelOnlyString(row);
}

// A half-filled last row takes its place in the filling along.
void RDWndListBox::DelOnlyString(int row)
{
    if (!Row(row))
        return;
    if (row == GetStrNum() - 1)
        m_CurListItemColIdx = 0;
    m_StringList.erase(m_StringList.begin() + row);
    m_TopPos = std::clamp(m_TopPos, 0, std::max(MostTop(), 0));
    RowsChanged();
}

// What is seen stays until the next pass, which isn't in each frame: a list that is filled anew would blink.
void RDWndListBox::Clear()
{
    m_StringList.clear();
    m_CurListItemColIdx = m_TopPos = 0;
    m_CurSelPos = m_MouseOnPos = {};
    RowsChanged();
}

void RDWndListBox::FillAnew(const std::function<void()>& fill)
{
    const Cell chosen = m_CurSelPos;
    const uint32_t id = GetTextID(chosen.y);
    const std::string text = GetString(chosen.y);
    const int top = m_TopPos;
    Clear();
    fill();
    ScrollTo(top);
    makeScrollBar();
    if (chosen.y < 0)
        return;
    const auto same = std::ranges::find_if(m_StringList, [&](const ListItemD& row) {
        return id ? row.StrList[0].ID == id : row.StrList[0].String == text;
    });
    if (same == m_StringList.end())
        return Select({});
    m_CurSelPos = {chosen.x, int(same - m_StringList.begin())};
}

void RDWndListBox::RowsChanged()
{
    m_isStale = true;
    if (m_AutoScaleByBkImg)
        SetBackFillImageID(m_FillBackImage, true);
    makeScrollBar();
}

void RDWndListBox::SetString(int row, int column, std::string text)
{
    if (ListStrItemD* cell = At(row, column)) {
        cell->String = std::move(text);
        m_isStale = true;
    }
}

void RDWndListBox::SetTextColorByIdx(int row, int column, const RDColor& colour)
{
    if (ListStrItemD* cell = At(row, column))
        cell->Color = colour;
}

void RDWndListBox::SetTextColorByIdx(int row, const RDColor& colour)
{
    if (ListItemD* item = Row(row))
        for (ListStrItemD& cell : item->StrList)
            cell.Color = colour;
}

void RDWndListBox::SetTextKey(int row, int column, int key)
{
    if (ListStrItemD* cell = At(row, column))
        cell->Key = key;
}

void RDWndListBox::SetTextID(int row, int column, uint32_t id)
{
    if (ListStrItemD* cell = At(row, column))
        cell->ID = id;
}

void RDWndListBox::SetTextID(int row, uint32_t id)
{
    if (ListItemD* item = Row(row))
        for (ListStrItemD& cell : item->StrList)
            cell.ID = id;
}

void RDWndListBox::SetImage(int row, int column, int64_t id)
{
    if (ListStrItemD* cell = At(row, column))
        cell->Image = id;
}

void RDWndListBox::SetItemWnd(int row, int column, RDWndListBoxItemBase* painter)
{
    if (ListStrItemD* cell = At(row, column))
        cell->pItemWnd = painter;
}

void RDWndListBox::SetBackImage(int row, int64_t id)
{
    if (ListItemD* item = Row(row))
        item->ImageBack = id;
}

void RDWndListBox::SetMouseImage(int row, int64_t id)
{
    if (ListItemD* item = Row(row))
        item->ImageMouse = id;
}

void RDWndListBox::SetSelectImage(int row, int64_t id)
{
    if (ListItemD* item = Row(row))
        item->ImageSelect = id;
}

const std::string& RDWndListBox::GetString(int row, int column) const
{
    static const std::string none;
    const ListStrItemD* cell = At(row, column);
    return cell ? cell->String : none;
}

uint32_t RDWndListBox::GetTextID(int row, int column) const
{
    const ListStrItemD* cell = At(row, column);
    return cell ? cell->ID : 0;
}

RDColor RDWndListBox::GetTextColorByIdx(int row, int column) const
{
    const ListStrItemD* cell = At(row, column);
    return cell ? cell->Color : m_TextColor;
}

RDWndListBoxItemBase* RDWndListBox::GetItemWnd(int row, int column) const
{
    const ListStrItemD* cell = At(row, column);
    return cell ? cell->pItemWnd : nullptr;
}

int RDWndListBox::GetIdx(uint32_t id) const
{
    for (int row = 0; row < GetStrNum(); ++row)
        if (GetTextID(row) == id)
            return row;
    return -1;
}

void RDWndListBox::SetHighLightLine(int row, const RDColor& colour)
{
    if (row < GetStrNum())
        m_HightLightLines[row] = colour;
}

template <class Less>
void RDWndListBox::Sort(bool descending, int column, Less less)
{
    if (column < 0 || column >= GetColumnNum())
        return;
    std::ranges::stable_sort(m_StringList, [&](const ListItemD& a, const ListItemD& b) {
        const ListStrItemD &first = a.StrList[size_t(column)], &second = b.StrList[size_t(column)];
        return descending ? less(second, first) : less(first, second);
    });
    m_isStale = true;
}

void RDWndListBox::SortByText(bool descending, int column)
{
    Sort(descending, column, [](const ListStrItemD& a, const ListStrItemD& b) { return a.String < b.String; });
}

void RDWndListBox::SortByKey(bool descending, int column)
{
    Sort(descending, column, [](const ListStrItemD& a, const ListStrItemD& b) { return a.Key < b.Key; });
}

// ---- Columns and measures

void RDWndListBox::SetColumnNum(int count)
{
    count = std::max(count, 1);
    if (count == GetColumnNum())
        return;
    m_ColumnPos.resize(size_t(count));
    const float room = float(GetLineWidth());
    for (int i = 0; i < count; ++i)
        m_ColumnPos[size_t(i)] = int(float(i) * room / float(count));
    m_ColumnFmt.assign(size_t(count), 0);
    for (ListItemD& row : m_StringList)
        if (row.StrList.size() < size_t(count))
            row.StrList.resize(size_t(count));
    m_isStale = true;
}

void RDWndListBox::SetColumnPos(int column, int x)
{
    if (column >= 0 && column < GetColumnNum())
        m_ColumnPos[size_t(column)] = x;
}

int RDWndListBox::GetColumnPos(int column) const
{
    return column >= 0 && column < GetColumnNum() ? m_ColumnPos[size_t(column)] : 0;
}

void RDWndListBox::SetColumnFmt(int column, uint32_t format)
{
    if (column >= 0 && column < GetColumnNum())
        m_ColumnFmt[size_t(column)] = format;
}

uint32_t RDWndListBox::GetColumnFmt(int column) const
{
    return column >= 0 && column < GetColumnNum() ? m_ColumnFmt[size_t(column)] : 0;
}

// Asked for many times in each pass, while the font hardly ever changes.
int RDWndListBox::FontHeight() const
{
    if (m_font.size != m_FontSize || m_font.name != m_CurFontType)
        m_font = {m_CurFontType, m_FontSize, ScopeFontM().GetHeight()};
    return m_font.height;
}

int RDWndListBox::GetLineHeight() const
{
    if (const ListStrItemD* first = At(0, 0)) {
        if (first->pItemWnd)
            return first->pItemWnd->GetHeight();
        if (const GUIAtlas* picture = Picture(m_StringList[0].ImageMouse))
            return picture->Height + 1;
    }
    return FontHeight() + m_OffsetY;
}

int RDWndListBox::GetLineHeight(int row) const
{
    const ListStrItemD* first = At(row, 0);
    if (!first)
        return 0;
    return first->pItemWnd ? first->pItemWnd->GetHeight() : GetLineHeight();
}

int RDWndListBox::GetShowStrNum() const
{
    const int height = GetLineHeight();
    return height > 0 ? m_UISize.cy / height : 0;
}

int RDWndListBox::BarWidth() const
{
    const RDWndScrollBarV* bar = m_ListScrollBar.Get();
    return bar ? bar->GetSizeM().cx : 0;
}

int RDWndListBox::GetLineWidth() const
{
    return m_UISize.cx - m_OffsetX - BarWidth();
}

// ---- The scroll bar. It counts from 1.

void RDWndListBox::makeScrollBar()
{
    const int height = GetLineHeight();
    RDWndScrollBarV* bar = m_ListScrollBar.Get();
    if (height <= 0 || m_UISize.cy >= GetStrNum() * height) {
        if (bar)
            bar->SafeDelete();
        m_ListScrollBar = {};
        return;
    }
    const auto& [up, down, thumb, back] = m_scrollImages;
    if (!bar && up != 0 && down != 0 && thumb != 0) {
        bar = new RDWndScrollBarV("scrollV", this, up, down, thumb, back, 0, 0, m_UISize.cy, 0, true);
        bar->SetPosM(m_UISize.cx - bar->GetSizeM().cx, 0);
        bar->SetOnScroll([this](EventDataD& data) { ScrollTo(int(data.lParam) - 1); });
        bar->SetBackImage(back);
        m_ListScrollBar = bar;
    }
    if (!bar)
        return;
    bar->SetRangeM(1, std::max(MostTop(), 0) + 1);
    bar->SetCurPosNoEvent(m_TopPos + 1);
}

void RDWndListBox::SetScrollBarImage(int64_t up, int64_t thumb, int64_t down, int64_t back)
{
    m_scrollImages = {up, down, thumb, back};
    if (RDWndScrollBarV* bar = m_ListScrollBar.Get()) {
        bar->InitialDataM(up, down, thumb, back);
        bar->SetPosM(m_UISize.cx - bar->GetSizeM().cx, 0);
    }
}

void RDWndListBox::makeExternalScrollBar(RDWndScrollBarV* bar)
{
    m_UseExternalScrollBar = bar;
    if (!bar)
        return;
    bar->SetRangeM(1, std::max(MostTop() + 1, 1));
    bar->SetCurPosNoEvent(m_TopPos + 1);
}

// Answers whether other rows are shown now.
bool RDWndListBox::ScrollTo(int top)
{
    if (MostTop() < 1)
        return false;
    top = std::clamp(top, 0, MostTop());
    if (top == m_TopPos)
        return false;
    m_TopPos = top;
    m_isStale = true;
    return true;
}

void RDWndListBox::ScrollBy(int rows)
{
    if (!ScrollTo(m_TopPos + rows))
        return;
    const WndRef self = this;
    RaiseEventM(pos_change);
    if (RDWndScrollBarV* bar = self ? m_ListScrollBar.Get() : nullptr)
        bar->SetCurPos(m_TopPos + bar->GetRengeM().min);
}

// ---- Presses and the wheel

RDWndListBox::Cell RDWndListBox::GetCurSelStringPos(int x, int y) const
{
    if (x < 0 || y < 0 || x > m_UISize.cx || y > m_UISize.cy)
        return {};
    Cell cell;
    for (int row = m_TopPos, bottom = 0; row < GetStrNum() && cell.y < 0; ++row)
        if (y <= (bottom += GetLineHeight(row)))
            cell.y = row;
    for (int column = 0; column < GetColumnNum() && cell.x < 0; ++column)
        if (GetColumnPos(column) <= x && (column + 1 == GetColumnNum() || GetColumnPos(column + 1) > x))
            cell.x = column;
    return cell;
}

void RDWndListBox::Select(Cell cell)
{
    m_CurSelPos = cell;
    m_isStale = true;
    RaiseEventM(select_change, {this, 0, {cell.x, cell.y}});
}

bool RDWndListBox::LButtonDownM(uint32_t, RDPoint, int)
{
    m_dragged = 0;
    m_hasSlid = false;
    return false;
}

bool RDWndListBox::LButtonUpM(uint32_t, RDPoint point, int)
{
    if (!PtInWindowM(point.x, point.y))
        MarkRow({});
    return false;
}

bool RDWndListBox::LButtonClickM(uint32_t, RDPoint point, int)
{
    if (m_hasSlid) // a scroll is no choice
        return false;
    m_MouseOnPos = GetCurSelStringPos(point.x, point.y);
    if (m_MouseOnPos != m_CurSelPos || m_AlwaysSelectChange)
        Select(m_MouseOnPos);
    UIManager& windows = UIManager::The();
    if (RDWndBase* open = windows.GetDragDownBox()) {
        open->SetVisibleM(false);
        windows.SetDragDownBox(nullptr, false);
    }
    return false;
}

bool RDWndListBox::RButtonClickM(uint32_t, RDPoint point, int)
{
    m_MouseOnPos = GetCurSelStringPos(point.x, point.y);
    if (m_MouseOnPos != m_CurSelPos)
        Select(m_MouseOnPos);
    UIManager::The().SetDragDownBox(nullptr, false);
    return false;
}

bool RDWndListBox::MouseMoveM(uint32_t, RDPoint point)
{
    const Cell cell = GetCurSelStringPos(point.x, point.y);
    if (cell.x >= 0 && cell.y >= 0 && !m_hasSlid)
        MarkRow(cell);
    return false;
}

bool RDWndListBox::MouseOutM(uint32_t, RDPoint)
{
    MarkRow({});
    return false;
}

void RDWndListBox::MarkRow(Cell cell)
{
    m_isStale |= cell != m_MouseOnPos;
    m_MouseOnPos = cell;
}

bool RDWndListBox::MouseWheelM(uint32_t flags, RDPoint, int)
{
    if (!m_ListScrollBar && !m_UseExternalScrollBar) {
        m_TopPos = 0;
        m_isStale = true;
    } else {
        ScrollBy(int32_t(flags) < 0 ? 1 : -1);
    }
    return false;
}

// The row under the finger stays under it.
bool RDWndListBox::DragWheelM(uint32_t flags, RDPoint, int)
{
    const int height = GetLineHeight();
    if (!m_isSlidable || height <= 0)
        return false;
    m_dragged += int32_t(flags);
    if (const int rows = m_dragged / height) {
        m_hasSlid = true;
        MarkRow({}); // it points at none of them
        m_dragged -= rows * height;
        ScrollBy(rows);
    }
    return false;
}

void RDWndListBox::SetSlidable(bool on)
{
    m_isSlidable = on;
    if (on)
        AddFlagsM(flg_wndBase_useBkBuffer); // who has it gets such drags
}

void RDWndListBox::SetCurSel(int row, int column)
{
    const int shown = GetShowStrNum(), before = m_TopPos;
    m_TopPos = row < shown || shown >= GetStrNum() ? 0 : std::min(row, MostTop());
    m_isStale = true;
    const Cell cell{column, std::min(row, GetStrNum() - 1)};
    if (cell == m_CurSelPos && !m_AlwaysSelectChange)
        return;
    m_CurSelPos = cell;
    const WndRef self = this;
    if (m_TopPos != before)
        RaiseEventM(pos_change);
    if (!self)
        return;
    if (RDWndScrollBarV* bar = m_ListScrollBar.Get())
        bar->SetCurPosNoEvent(m_TopPos + bar->GetRengeM().min);
    RaiseEventM(select_change, {this, 0, {m_CurSelPos.x, m_CurSelPos.y}});
}

// ---- Looks

void RDWndListBox::SetDefaultColor(int type, uint32_t argb)
{
    const RDColor colour(argb);
    switch (type) {
    case ListBox_DefColor_Back:
        return SetBackColor(colour);
    case ListBox_DefColor_Text:
        return SetTextColor(colour);
    case ListBox_DefColor_SelBack:
        return SetSelBackColor(colour);
    case ListBox_DefColor_MouseOnBack:
        return SetMouseOnBackColor(colour);
    default:
        return;
    }
}

void RDWndListBox::SetBackFillImageID(int64_t id, bool autoScale)
{
    m_FillBackImage = id;
    m_AutoScaleByBkImg = autoScale;
    const GUIAtlas* picture = Picture(id);
    const int height = GetLineHeight();
    if (!picture || height <= 0)
        return;
    int lines = picture->Height / height;
    if (autoScale)
        lines = std::min(lines, GetStrNum());
    SetSizeM(m_UISize.cx, lines * height);
    if (RDWndScrollBarV* bar = m_ListScrollBar.Get()) {
        bar->SetHeight(m_UISize.cy);
        bar->SetRangeM(1, std::max(MostTop(), 0) + 1);
    }
}

void RDWndListBox::AddWndProperty(std::string_view key, std::string value)
{
    if (key == "list_box_images") {
        Utility::Texts parts;
        Utility::SplitStringBy(value, parts, ',');
        if (parts.size() >= 3) {
            m_DefaultImageSelect = ConvertUtil::ToInt64(parts[0]);
            m_DefaultImageMouse = ConvertUtil::ToInt64(parts[1]);
            m_DefaultImageBack = ConvertUtil::ToInt64(parts[2]);
            const auto take = [](int64_t& image, int64_t common) { image = image == 0 && common > 0 ? common : image; };
            for (ListItemD& row : m_StringList) {
                take(row.ImageSelect, m_DefaultImageSelect);
                take(row.ImageMouse, m_DefaultImageMouse);
                take(row.ImageBack, m_DefaultImageBack);
            }
        }
    } else if (key == "list_box_image_text_align") {
        m_ImgTxtAlign = value == "v_top" ? IMG_TXT_V_TOP : value == "v_center" ? IMG_TXT_V_CENTER : m_ImgTxtAlign;
    }
    m_isStale = true;
    RDWndBase::AddWndProperty(key, std::move(value));
}

void RDWndListBox::DelWndProperty(std::string_view key)
{
    RDWndBase::DelWndProperty(key);
    m_isStale = true;
    if (key == "list_box_image_text_align")
        m_ImgTxtAlign = IMG_TXT_V_OLD;
    if (key != "list_box_images")
        return;
    const auto drop = [](int64_t& image, int64_t common) { image = image > 0 && image == common ? 0 : image; };
    for (ListItemD& row : m_StringList) {
        drop(row.ImageSelect, m_DefaultImageSelect);
        drop(row.ImageMouse, m_DefaultImageMouse);
        drop(row.ImageBack, m_DefaultImageBack);
    }
    m_DefaultImageSelect = m_DefaultImageMouse = m_DefaultImageBack = 0;
}

UIWndProperty RDWndListBox::GetUIWndProperty() const
{
    UIWndProperty record = RDWndBase::GetUIWndProperty();
    record.UIType = ENUM_UITYPE_LIST;
    record.SizeX = m_UISize.cx;
    record.SizeY = m_UISize.cy;
    record.WndParam[0] = m_EventParam;
    return record;
}

// ---- Drawing

void RDWndListBox::OnCreate()
{
    m_background.Create("Back", *ComponentTransform);
}

void RDWndListBox::HighDrawM()
{
    if (m_isStale)
        Paint();
    RDWndBase::HighDrawM();
}

void RDWndListBox::LowDrawM()
{
    Paint(); // painters and pictures on their way have news of their own
    RDWndBase::LowDrawM();
}

ListRowItem& RDWndListBox::GetListRowItem(int line)
{
    while (m_StringItemList.size() <= size_t(line))
        m_StringItemList.push_back(std::make_unique<ListRowItem>(int(m_StringItemList.size()), *ComponentTransform));
    return *m_StringItemList[size_t(line)];
}

void RDWndListBox::Paint()
{
    m_isStale = false;
    PaintBackground();
    for (const auto& view : m_StringItemList)
        view->Clear();
    RDRect rect(0, 0, GetLineWidth(), 0);
    const int end = std::min(GetStrNum(), m_TopPos + GetShowStrNum());
    for (int row = m_TopPos; row < end; ++row) {
        rect.top = rect.bottom;
        rect.bottom += GetLineHeight(row);
        if (rect.bottom > m_UISize.cy)
            break;
        DrawLineM(row - m_TopPos, row, rect);
    }
    for (const auto& view : m_StringItemList)
        view->Draw(m_Texture);
}

void RDWndListBox::PaintBackground()
{
    engine::ui::Box& box = m_background.Box();
    m_background.Show(m_Texture, m_FillBackImage);
    if (m_FillBackImage == 0) {
        m_background.Image().SetColour(m_backColor.GetColor());
        m_background.Image().SetEnabled(m_backColor.GetColor().a > 0);
        box.SetSize({m_UISize.cx, m_UISize.cy});
        return;
    }
    m_background.Image().SetColour(glm::vec4(1));
    const int height = GetLineHeight();
    if (!m_background.HasSprite() || height <= 0)
        return;
    const int lines = SizeOf(*m_background.Image().Picture()).cy / height;
    if (GetStrNum() * height != m_UISize.cy && lines != m_UISize.cy / height)
        SetBackFillImageID(m_FillBackImage, m_AutoScaleByBkImg); // another picture than the table says
    box.SetSize({m_UISize.cx, height * (m_AutoScaleByBkImg ? std::min(GetStrNum(), lines) : lines)});
}

void RDWndListBox::DrawLineM(int line, int row, const RDRect& rect)
{
    const ListItemD* item = Row(row);
    if (!item)
        return;
    ListRowItem& view = GetListRowItem(line);
    int textShift = 0;
    if (item->ImageBack > 0 || item->ImageMouse > 0 || item->ImageSelect > 0)
        textShift = DrawRowImage(view, *item, row, int(float(m_OffsetY) * 0.5f + float(rect.top) - 1));
    else if (m_FillAllLine)
        DrawPlainBack(view, row, rect);
    for (int column = 0; column < GetColumnNum(); ++column) {
        const int right = column + 1 < GetColumnNum() ? GetColumnPos(column + 1) : rect.right;
        DrawCell(view, item->StrList[size_t(column)], row, column, {GetColumnPos(column), rect.top, right, rect.bottom},
                 textShift);
    }
}

// The pointer wins over the choice, and a highlight over both.
void RDWndListBox::DrawPlainBack(ListRowItem& view, int row, const RDRect& rect) const
{
    RDColor colour = m_ItemBackColor;
    int64_t image = 0;
    if (m_CurSelPos.y == row) {
        colour = m_SelBackColor;
        image = kSelectedLine;
    }
    if (m_MouseOnPos.y == row) {
        colour = m_MouseOnBackColor;
        image = kHoveredLine;
    }
    if (const auto light = m_HightLightLines.find(row); light != m_HightLightLines.end()) {
        colour = light->second;
        image = 0;
    }
    if (Picture(image))
        view.DrawBack(2, rect.top, rect.right + m_OffsetX - 2, rect.GetHeight(), image, m_DrawBackColor);
    else if (colour.Color() != 0)
        view.FillBackRect(2, rect.top, rect.right + m_OffsetX, rect.bottom, colour);
}

// Answers how far down the row's texts go for it.
int RDWndListBox::DrawRowImage(ListRowItem& view, const ListItemD& item, int row, int lineY) const
{
    const auto shift = [&](const GUIAtlas& picture) { return (picture.Height - FontHeight()) / 2; };
    int64_t image = item.ImageBack;
    bool shifts = m_ImgTxtAlign == IMG_TXT_V_CENTER;
    if (m_CurSelPos.y == row || m_MouseOnPos.y == row) {
        image = m_CurSelPos.y == row ? item.ImageSelect : item.ImageMouse;
        shifts |= m_ImgTxtAlign == IMG_TXT_V_OLD;
    } else if (image <= 0) {
        const GUIAtlas* measure = Picture(item.ImageSelect > 0 ? item.ImageSelect : item.ImageMouse);
        return shifts && measure ? shift(*measure) : 0;
    }
    const GUIAtlas* picture = Picture(image);
    if (!picture)
        return 0;
    view.DrawBack(m_OffsetX, lineY, picture->Width, picture->Height, image, m_SelTextColor);
    return shifts ? shift(*picture) : 0;
}

void RDWndListBox::DrawCell(ListRowItem& view, const ListStrItemD& cell, int row, int column, RDRect rect,
                            int textShift)
{
    ListColumnItem& shown = view.GetColumnItem(column);
    if (!m_FillAllLine) {
        const Cell own{column, row};
        const RDColor& colour = m_MouseOnPos == own  ? m_MouseOnBackColor
                                : m_CurSelPos == own ? m_SelBackColor
                                                     : m_ItemBackColor;
        if (colour.Color() != 0)
            shown.FillBackRect(rect.left, rect.top, rect.right, rect.bottom, colour);
    }
    if (cell.pItemWnd)
        return cell.pItemWnd->Draw(m_MouseOnPos.y == row);

    int x = rect.left + m_OffsetX;
    const int lineY = int(float(m_OffsetY) * 0.5f + float(rect.top) - 1);
    if (const GUIAtlas* icon = Picture(cell.Image)) {
        shown.SetIcon(x, lineY, cell.Image);
        x += icon->Width;
    }
    if (cell.String.empty())
        return;
    if (GetColumnFmt(column) & Check_List_Mask) {
        const int value = Utility::Atoi(cell.String);
        const int64_t image = value == 0 ? kEmptyBox : value == 1 ? kTickedBox : 0;
        if (const GUIAtlas* box = Picture(image))
            shown.SetImage(rect.left + (rect.GetWidth() - box->Width) / 2, lineY - 2 + textShift, image);
        return;
    }
    if (GUIStringParse::IsLinkControl(cell.String, "IMAGE")) {
        RichEditScripData code;
        GUIStringParse::ParseControlCodeZ(cell.String, code);
        if (const std::string* id = code.Find("ID"))
            if (const int64_t image = ConvertUtil::ToInt64(*id); Picture(image))
                shown.SetImage(x, lineY + textShift, image);
        return;
    }
    shown.TextOut(x, lineY + textShift, {rect.GetWidth(), rect.GetHeight()}, cell.String, cell.Color, *this,
                  GetColumnFmt(column));
}
