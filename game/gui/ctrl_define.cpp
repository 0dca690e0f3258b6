/*
 * Constant tables that tie the name of each kind of control to its Ctrl value, its attribute words
 * and its events, with lookups over them. The attributes of a plain window are kept apart from the
 * kinds and handed out by WndAttributes. What the lookups return points into these tables, which
 * last as long as the program, so callers neither free nor copy it.
 */
#include "game/gui/ctrl_define.h"

#include "game/gui/gui_events.h"

#include <algorithm>

namespace {

using Words = std::string_view[];
using Event = CTRL_DEFINE::Event;

// Words has no fixed length, so each list takes its size from its initializer and a word can be
// added without changing a count.
constexpr Words kWnd = {"x",       "y",     "w",   "h",     "esc_close", "drag",    "revmsg",   "enable",
                        "visible", "param", "tip", "tipex", "scroll",    "is_vert", "scrolldlg"};
constexpr Words kDialog = {"image",       "color",  "fitsize", "close", "title",
                           "title_color", "center", "savepos", "magic", "npc"};
constexpr Words kButton = {"image", "text", "text_color", "page_btn", "shine"};
constexpr Words kCheck = {"image", "text", "text_color", "checked", "auto_change"};
constexpr Words kRadio = {"image", "content", "select"};
constexpr Words kImage = {"type", "image", "image_color", "fitsize", "check_point", "gray"};
constexpr Words kEdit = {"text", "text_color", "type", "canedit", "limit", "align", "font"};
constexpr Words kRichEdit = {"text", "text_color", "canedit", "font", "align"};
constexpr Words kStatic = {"text", "text_color", "font"};
constexpr Words kItemCtrl = {"auto_manage", "rbtn_use", "invalid", "count", "show_count", "is_bound",
                             "init_item",   "big_icon", "offx",    "offy",  "use_back",   "OnItemMoveIn"};
constexpr Words kComboBox = {"image", "fill_image", "text", "text_color", "length", "content"};

// Each event entry pairs a name with the id of the event it stands for.
constexpr Event kCheckEvents[] = {{"OnCheckChange", check_change}};
constexpr Event kRadioEvents[] = {{"OnRadioSelChange", select_change}};
constexpr Event kEditEvents[] = {{"OnEditKeyEnter", key_enter},     {"OnEditStrChange", str_change},
                                 {"OnEditLBtnDown", EDIT_LBTNDOWN}, {"OnEditMouseIn", Mouse_In},
                                 {"OnEditMouseOut", Mouse_Out},     {"OnEditKeyDown", key_downkey},
                                 {"OnEditKeyUp", key_upkey}};
// The rich edit has ids of its own: its enter key is richedit_key_enter, where the plain edit has
// key_enter.
constexpr Event kRichEditEvents[] = {{"OnRichEditKeyEnter", richedit_key_enter},
                                     {"OnRichEditStrChange", richedit_str_change},
                                     {"OnRichEditPosChange", richedit_pos_change}};
constexpr Event kItemCtrlEvents[] = {
    {"OnItemCtrlDbClick", mouse_lbDbClick}, {"OnItemMoveIn", Item_MoveIn}, {"OnItemMoveOut", Item_MoveOut}};
constexpr Event kComboBoxEvents[] = {{"OnComboStrChange", combo_str_change}};

// A new kind needs a row here to be found by Find and listed by Kinds. The lists in a row must
// belong to its kind; empty braces mean it adds none, as for "wnd", whose words are in kWnd.
constexpr CTRL_DEFINE::Kind kAllKinds[] = {
    {"wnd", CtrlWnd, {}, {}},
    {"dialog", CtrlDialog, kDialog, {}},
    {"button", CtrlButton, kButton, {}},
    {"check", CtrlCheck, kCheck, kCheckEvents},
    {"radio", CtrlRadio, kRadio, kRadioEvents},
    {"image", CtrlImage, kImage, {}},
    {"edit", CtrlEdit, kEdit, kEditEvents},
    {"richedit", CtrlRichEdit, kRichEdit, kRichEditEvents},
    {"static", CtrlStatic, kStatic, {}},
    {"itemctrl", CtrlItemCtrl, kItemCtrl, kItemCtrlEvents},
    {"combobox", CtrlComboBox, kComboBox, kComboBoxEvents},
};

} // namespace

// Compares the whole name, case included: "button" is found, "Button" gives nullptr, so callers
// must check the result. Only kind names are searched, so "image" means the control, though it is
// also an attribute word.
const CTRL_DEFINE::Kind* CTRL_DEFINE::Find(std::string_view name)
{
    const auto found = std::ranges::find(kAllKinds, name, &Kind::name);
    return found == std::end(kAllKinds) ? nullptr : &*found;
}

// In the order of the table, with "wnd" first.
std::span<const CTRL_DEFINE::Kind> CTRL_DEFINE::Kinds()
{
    return kAllKinds;
}

std::span<const std::string_view> CTRL_DEFINE::WndAttributes()
{
    return kWnd;
}
