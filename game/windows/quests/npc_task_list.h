// A list whose cells have the codes of rich texts. A row is chosen only when the finger lifts where it came down.
#pragma once

#include "game/gui/controls/wnd_list_box.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/wnd_ref.h"

class NpcTaskList : public RDWndListBox {
public:
    NpcTaskList(std::string ID, RDWndBase* parent, int x, int y, int width, int height, uint32_t flags = 0);

    bool LButtonDownM(uint32_t flags, RDPoint point, int touchID) override;
    bool LButtonUpM(uint32_t flags, RDPoint point, int touchID) override;
    bool LButtonClickM(uint32_t, RDPoint, int) override { return false; }
    bool RButtonClickM(uint32_t flags, RDPoint point, int touchID) override;

protected:
    void DrawLineM(int line, int row, const RDRect& rect) override;
    void OnDestroy() override;

private:
    RefTo<RDWndRichEdit> m_TmpRichEdit; // takes the codes out of a cell's text; has no parent
    Cell m_pressed, m_pointedAt;
};
