#include "game/gui/ctrl_define.h"

#include "game/gui/gui_events.h"

#include <algorithm>

namespace {

using Words = std::string_view[];
using Event = CTRL_DEFINE::Event;

constexpr Words Wnd = {"x",       "y",     "w",   "h",     "esc_close", "drag",    "revmsg",   "enable",
                       "visible", "param", "tip", "tipex", "scroll",    "is_vert", "scrolldlg"};
constexpr Words Dialog = {"image",       "color",  "fitsize", "close", "title",
                          "title_color", "center", "savepos", "magic", "npc"};
constexpr Words Button = {"image", "text", "text_color", "page_btn", "shine"};
constexpr Words Check = {"image", "text", "text_color", "checked", "auto_change"};
constexpr Words Radio = {"image", "content", "select"};
constexpr Words Image = {"type", "image", "image_color", "fitsize", "check_point", "gray"};
constexpr Words Edit = {"text", "text_color", "type", "canedit", "limit", "align", "font"};
constexpr Words RichEdit = {"text", "text_color", "canedit", "font", "align"};
constexpr Words Static = {"text", "text_color", "font"};
constexpr Words ItemCtrl = {"auto_manage", "rbtn_use", "invalid", "count", "show_count", "is_bound",
                            "init_item",   "big_icon", "offx",    "offy",  "use_back",   "OnItemMoveIn"};
constexpr Words ComboBox = {"image", "fill_image", "text", "text_color", "length", "content"};

constexpr Event CheckEvents[] = {{"OnCheckChange", check_change}};
constexpr Event RadioEvents[] = {{"OnRadioSelChange", select_change}};
constexpr Event EditEvents[] = {{"OnEditKeyEnter", key_enter},     {"OnEditStrChange", str_change},
                                {"OnEditLBtnDown", EDIT_LBTNDOWN}, {"OnEditMouseIn", Mouse_In},
                                {"OnEditMouseOut", Mouse_Out},     {"OnEditKeyDown", key_downkey},
                                {"OnEditKeyUp", key_upkey}};
constexpr Event RichEditEvents[] = {{"OnRichEditKeyEnter", richedit_key_enter},
                                    {"OnRichEditStrChange", richedit_str_change},
                                    {"OnRichEditPosChange", richedit_pos_change}};
constexpr Event ItemCtrlEvents[] = {
    {"OnItemCtrlDbClick", mouse_lbDbClick}, {"OnItemMoveIn", Item_MoveIn}, {"OnItemMoveOut", Item_MoveOut}};
constexpr Event ComboBoxEvents[] = {{"OnComboStrChange", combo_str_change}};

constexpr CTRL_DEFINE::Kind AllKinds[] = {
    {"wnd", CtrlWnd, {}, {}},
    {"dialog", CtrlDialog, Dialog, {}},
    {"button", CtrlButton, Button, {}},
    {"check", CtrlCheck, Check, CheckEvents},
    {"radio", CtrlRadio, Radio, RadioEvents},
    {"image", CtrlImage, Image, {}},
    {"edit", CtrlEdit, Edit, EditEvents},
    {"richedit", CtrlRichEdit, RichEdit, RichEditEvents},
    {"static", CtrlStatic, Static, {}},
    {"itemctrl", CtrlItemCtrl, ItemCtrl, ItemCtrlEvents},
    {"combobox", CtrlComboBox, ComboBox, ComboBoxEvents},
};

} // namespace

const CTRL_DEFINE::Kind* CTRL_DEFINE::Find(std::string_view name)
{
    const auto found = std::ranges::find(AllKinds, name, &Kind::name);
    return found == std::end(AllKinds) ? nullptr : &*found;
}

std::span<const CTRL_DEFINE::Kind> CTRL_DEFINE::Kinds()
{
    return AllKinds;
}

std::span<const std::string_view> CTRL_DEFINE::WndAttributes()
{
    return Wnd;
}
