// The settings of the game: tabs, and a page behind each. What is changed there holds at once.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/gui/wnd_ref.h"

#include <array>
#include <string>

class SettingPage;

class GameSettingDlg : public GameWindow {
public:
    enum Page { Basic, Protect, Battle, Item, HotKeys = 5, Chat, Graphics = 8, PageCount };

    explicit GameSettingDlg(const std::string& ID);
    void ChoosePage(int page);

protected:
    void OnDestroy() override;

private:
    std::array<WndRef, PageCount> m_pages; // some tabs have none
    WndRef m_guide;                        // shown by scripts, until a tab is chosen
};
