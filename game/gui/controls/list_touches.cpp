#include "game/gui/controls/list_touches.h"

#include "game/base/timer_manager.h"
#include "game/gui/controls/wnd_list_box.h"

#include <memory>

void TakeTouches(RDWndListBox& list)
{
    struct Tap {
        uint32_t downAt = 0, lastAt = 0;
        int lastRow = -1;
    };
    const auto tap = std::make_shared<Tap>();
    const auto now = [] { return TimerManager::Instance().g_curTime; };
    list.SetOnLButtonDown([=](EventDataD&) { tap->downAt = now(); });
    list.SetOnLButtonClick([=, list = RefTo<RDWndListBox>(&list)](EventDataD& data) {
        constexpr uint32_t Long = 500, Double = 400; // milliseconds
        RDWndListBox* const touched = list.Get();
        const int row = touched ? touched->GetCurSelStringPos(data.pos.x, data.pos.y).y : -1;
        if (row < 0)
            return;
        if (now() - tap->downAt >= Long) {
            tap->lastRow = -1;
            touched->RaiseEventM(mouse_rbUp, data);
        } else if (row == tap->lastRow && now() - tap->lastAt <= Double) {
            tap->lastRow = -1;
            touched->RaiseEventM(mouse_lbDbClick, data);
        } else {
            tap->lastRow = row;
            tap->lastAt = now();
        }
    });
}
