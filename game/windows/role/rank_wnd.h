// The top lists: two groups of buttons that open and close, the list that is chosen, and the player's own place in it.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/gui/controls/wnd_popup_menu.h"

#include <string>

class RankWnd : public GameWindow {
public:
    explicit RankWnd(const std::string& ID);

    void SetSortType(int type) { m_SortType = type; }
    void UpdateUI();
    void UpDatedataM() override;
    void CloseM() override;

private:
    void ReadColumn();
    void ButtonExpand(size_t group);
    void Choose(size_t group, int type);
    void OnMenuItemClick(int item) const;

    struct {
        RDPoint corner{28, 89}; // of the first group's button
        int listX = 31;
        int step = 0; // from button to button; 0 is their height
    } m_column;
    int m_SortType;
    RefTo<RDWndPopupMenu> m_pMenu; // of a row
};
