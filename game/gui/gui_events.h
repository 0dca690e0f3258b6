// What comes to windows, and what they tell.
#pragma once

#include "game/gui/gui_types.h"

#include <cstdint>
#include <functional>

// Messages from fingers and keys.
enum RJEvent : int {
    MOUSEWHEEL = 1,
    MOUSEMOVE, // while pressed; flags: how far it went up, signed
    LBUTTONDOWN,
    LBUTTONUP,
    LBUTTONDBLCLK,
    RBUTTONDOWN,
    RBUTTONUP,
    RBUTTONDBLCLK,
    KEYDOWN = 16, // flags: the key
    KEYUP,
    CHAR,
    TIMER,
};

// Events that windows raise. Scripts know them by these numbers.
enum EventDefine : int {
    mouse_lbDown = 1001,
    mouse_lbUp,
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
    check_change = 1200,
    select_change = 1700,
    rdwnddlg_pos_change = 17000,
    rdwnddlg_pos_top,
    rdwnddlg_pos_bot,
    rdwnddlg_pos_left,
    rdwnddlg_pos_right,
    slid_on_percentage_changed = 100001,
};

class RDWndBase;

// Lives as long as the call; keep a copy, and the sender by its handle.
struct EventDataD {
    RDWndBase* sender = nullptr;
    int64_t lParam = 0;
    RDPoint pos;
};
using EventHandler = std::function<void(EventDataD&)>;
