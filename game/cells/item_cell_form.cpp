// Item cells in the forms of scripts and servers.
#include "game/cells/wnd_item_ctrl.h"
#include "game/data/item_tables.h"
#include "game/gui/control_factory.h"
#include "game/util/values/number_text.h"
#include "game/util/values/utility.h"

#include <algorithm>

namespace {

using Cell = RDWndItemCtrl;

constexpr int64_t kBack = 1904500013;

// Sets a mark of the cell's slot, if it has one.
template <bool ItemGUILook::* Mark>
void SetMark(Cell& cell, FormValue value)
{
    Switch(value, [&](bool on) {
        if (ItemGUIData* const slot = cell.GetItemData())
            slot->*Mark = on;
    });
}

// By its number, or by the name that the table knows it by.
void ShowItem(Cell& cell, FormValue value)
{
    uint16_t number = 0;
    const ItemDBMgr& table = ItemDBMgr::Instance();
    const ItemDB* const row = ParseNumber(value, number) ? table.Get(number) : table.GetByKeyName(value);
    if (row)
        cell.SetItemInfoByID(0, 0, row->Id);
}

constexpr FormRow<Cell> kRows[] = {
    {"auto_manage", [](Cell& c, FormValue v) { Switch(v, [&](bool on) { c.SetItemDataAutoManager(on); }); }},
    {"init_item", ShowItem},
    {"big_icon",
     [](Cell& c, FormValue v) { Switch(v, [&](bool on) { c.SetLook(&Cell::Look::BigIconType, on ? 10 : 0); }); }},
    {"offx", [](Cell& c, FormValue v) { c.m_BigIconOffset.x = Utility::Atoi(v); }},
    {"offy", [](Cell& c, FormValue v) { c.m_BigIconOffset.y = Utility::Atoi(v); }},
    {"count",
     [](Cell& c, FormValue v) {
         if (ItemGUIData* const slot = c.GetItemData())
             slot->ItemCount = uint32_t(std::max(Utility::Atoi(v), 0));
     }},
    {"invalid", SetMark<&ItemGUILook::Invalidate>},
    {"is_bound", SetMark<&ItemGUILook::IsShowBind>},
    {"rbtn_use", [](Cell& c, FormValue v) { Switch(v, [&](bool on) { c.m_RButtonUse = on; }); }},
    {"show_count",
     [](Cell& c, FormValue v) { Switch(v, [&](bool on) { c.SetLook(&Cell::Look::ShowItemCount, on); }); }},
    {"use_back",
     [](Cell& c, FormValue v) { Switch(v, [&](bool on) { c.SetLook(&Cell::Look::BackImage, on ? kBack : 0); }); }},
};

} // namespace

GUI_CONTROL(ItemCellInForms){
    .form = CtrlItemCtrl,
    .fromForm = [](const std::string& ID, RDWndBase* parent, const FormValues&) -> RDWndBase* {
        constexpr int kSize = 32;
        auto* const cell = new Cell(ID, parent, 0, 0xffffffff, 0, 0, kSize, kSize);
        cell->SetItemDataAutoManager(true);
        cell->GetItemData()->Invalidate = true; // open
        cell->SetLook(&Cell::Look::DrawSelectImage, false);
        cell->m_RButtonUse = false;
        return cell;
    },
    .update = [](RDWndBase& window, const FormValues& values) { ApplyForm(window, values, kRows); },
};
