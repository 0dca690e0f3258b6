#include "game/windows/quests/npc_task_list.h"

#include "game/gui/color_utility.h"
#include "game/gui/ui_manager.h"
#include "game/index/resource_index.h"

namespace {

const GUIAtlas* Picture(int64_t id)
{
    return id >= 1 ? GUIAtlasDataPool::Instance().Get(uint32_t(id)) : nullptr;
}

} // namespace

NpcTaskList::NpcTaskList(std::string ID, RDWndBase* parent, int x, int y, int width, int height, uint32_t flags)
    : RDWndListBox(std::move(ID), parent, x, y, width, height, flags)
{
    m_TmpRichEdit = new RDWndRichEdit("TmpRichEdit", nullptr, 0, 0, 30, 30);
}

void NpcTaskList::OnDestroy()
{
    if (RDWndRichEdit* const text = m_TmpRichEdit.Get())
        text->SafeDelete();
    RDWndListBox::OnDestroy();
}

bool NpcTaskList::LButtonDownM(uint32_t, RDPoint point, int)
{
    m_pointedAt = GetCurSelStringPos(point.x, point.y);
    if (m_pressed.y == -1)
        m_pressed = m_pointedAt;
    UIManager::The().SetDragDownBox(nullptr, false);
    return false;
}

bool NpcTaskList::LButtonUpM(uint32_t, RDPoint point, int)
{
    if (PtInWindowM(point.x, point.y))
        m_pointedAt = GetCurSelStringPos(point.x, point.y);
    const Cell pressed = std::exchange(m_pressed, {});
    if (pressed.y != -1 && pressed.y == m_pointedAt.y)
        RaiseEventM(select_change, {this, 0, {pressed.x, pressed.y}});
    return false;
}

bool NpcTaskList::RButtonClickM(uint32_t, RDPoint, int)
{
    UIManager::The().SetDragDownBox(nullptr, false);
    return false;
}

void NpcTaskList::DrawLineM(int line, int row, const RDRect& rect)
{
    const ListItemD* const item = std::as_const(*this).Row(row);
    RDWndRichEdit* const text = m_TmpRichEdit.Get();
    if (!item || !text)
        return;
    ListRowItem& view = GetListRowItem(line);
    const bool isPressed = m_pressed.y == row;
    const int64_t back = isPressed                                   ? item->ImageSelect
                         : m_pressed.y == -1 && m_pointedAt.y == row ? item->ImageMouse
                                                                     : 0;
    if (const GUIAtlas* const picture = Picture(back))
        view.DrawBack(0, rect.top + isPressed, picture->Width, picture->Height, back, ColorUtility::COLOR_WHITE);
    text->ReSetSize(rect.GetWidth(), rect.GetHeight());
    for (int column = 0; column < GetColumnNum(); ++column) {
        const ListStrItemD& cell = item->StrList[size_t(column)];
        ListColumnItem& shown = view.GetColumnItem(column);
        int x = GetColumnPos(column);
        if (const GUIAtlas* const icon = Picture(cell.Image)) {
            shown.SetIcon(x, rect.top + isPressed + (rect.GetHeight() - icon->Height) / 2, cell.Image);
            x += icon->Width;
        }
        text->AppendString(cell.String, 1, false);
        std::string plain; // a column has one text
        for (const auto& piece : text->GetRenderItemList())
            if (piece->GetItemType() == 0 && piece->GetType() == RICHEDIT_ITEMTYPE_TEXT)
                plain += piece->GetStr();
        text->Clear();
        shown.TextOut(x, rect.top + (rect.GetHeight() - GetTextHeight()) / 2 + isPressed,
                      {rect.GetWidth(), rect.GetHeight()}, plain, cell.Color, *this, GetColumnFmt(column));
    }
}
