// What comes to windows, and what they tell.
#pragma once

#include "game/gui/gui_types.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string_view>

// Messages of fingers and keys. Each has flags, a point of the screen in design units and the finger that it is of.
enum RJEvent : int {
    None,
    MOUSEWHEEL,
    MOUSEMOVE, // while pressed; flags: how far it went up, signed
    LBUTTONDOWN,
    LBUTTONUP,
    LBUTTONDBLCLK,
    RBUTTONDOWN,
    RBUTTONUP,
    RBUTTONDBLCLK,
    MBUTTONDOWN,
    MBUTTONUP,
    MBUTTONDBLCLK,
    TWOTOUCHESBEGIN,
    TWOTOUCHESMOVE,
    TWOTOUCHESEND,
    TWOTOUCHESCANCELLED,
    KEYDOWN, // flags: the key
    KEYUP,
    CHAR,
    TIMER,
    SIZE,
};

// Events that windows raise. Scripts know them by these numbers.
enum EventDefine : int {
    mouse_lbDown = 1001,
    mouse_lbUp, // whoever waits for a button to be pressed listens to this one
    mouse_lbClick,
    mouse_lbDbClick,
    mouse_rbDown,
    mouse_rbUp,
    mouse_rbClick,
    mouse_rbDbClick,
    mouse_move,
    mouse_wheel,
    mouse_in,
    mouse_out,
    wnd_visible,
    wnd_show,
    wnd_enable,
    wnd_active,
    wnd_move,
    key_char,
    key_down,
    key_up,
    wnd_sizeChange,
    wnd_close,
    wnd_destroy,
    wndtips_initilize = 1100,

    // Of single controls and game windows.
    check_change = 1200,
    combo_str_change = 1300,
    key_enter = 1500,
    str_change,
    EDIT_LBTNDOWN,
    Mouse_In,
    Mouse_Out,
    key_downkey,
    key_upkey,
    ctrl_status_normal = 1600,
    Item_MoveIn,
    Item_MoveOut,
    ctrl_status_down,
    select_change = 1700,
    pos_change,
    popupMenu_click = 1800,
    richedit_key_enter = 2000,
    richedit_str_change,
    richedit_pos_change,
    scroll_change = 2100,
    click_item = 2200,
    top_change,
    rbUp_item,
    RDScrollWnd_scroll_change = 2400,
    messageBox_closeOk = 4001,
    messageBox_closeCancel,
    StallPrice_Ok = 5001,
    StallPrice_Cancle,
    rdwnddlg_pos_change = 17000,
    rdwnddlg_pos_top,
    rdwnddlg_pos_bot,
    rdwnddlg_pos_left,
    rdwnddlg_pos_right,
    rdwndview_page_change = 18000,
    SkillBar_WheelRotated = 19000,
    slid_on_percentage_changed = 100001,
};

// The names that forms and scripts know the events of all windows by.
class RDGUIEventDefine {
public:
    struct Event {
        std::string_view name;
        int id;
    };
    static std::span<const Event> DEF_WndEvents();
    static std::optional<int> Find(std::string_view name);
};

class RDWndBase;

// Lives as long as the call. Whoever needs it later keeps a copy, and the sender by its handle.
struct EventDataD {
    RDWndBase* sender = nullptr;
    int64_t lParam = 0; // flags of a press, the key, or 1 and 0 for on and off
    RDPoint pos;        // in the sender
};
using EventHandler = std::function<void(EventDataD&)>;
