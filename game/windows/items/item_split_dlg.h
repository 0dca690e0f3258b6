// Asks how many pieces to take off a stack.
#pragma once

#include "game/gui/item_gui_data.h"
#include "game/gui/wnd_base.h"

#include <string>

class ItemSplitDlg : public RDWndBase {
public:
    // Tells the player when the stack is too small, and ends the pointer's splitting.
    static void Open(ItemGUIDataCL& stack, bool isHeros = false);
    ItemSplitDlg(const std::string& ID, RDWndBase* parent);

protected:
    void OnDestroy() override;

private:
    void DOSplit();

    uint64_t m_pSplitItem = 0; // wherever it lies by then
    bool m_IsDummy = false;    // the hero's
};
