// A window of the game: its layout builds its controls, or a window script where the pack has no layout, and its class
// gives them life. Such a class is made by GUIFormManager, one at a time.
//
//     class MailListWnd : public GameWindow {
//     public:
//         explicit MailListWnd(const std::string& ID) : GameWindow(ID)
//         {
//             Build();
//             Centre();
//             OnChildClick("Close", [this] { CloseM(); });
//             if (auto* title = Child<RDWndButton>("Title"))
//                 title->SetTextM(LanguageText(12));
//         }
//     };
#pragma once

#include "game/gui/controls/wnd_dialog.h"
#include "game/gui/window_script.h"

#include <string>
#include <string_view>

class GameWindow : public RDWndDialog {
public:
    // On the desktop unless it has a parent.
    explicit GameWindow(const std::string& ID, RDWndBase* parent = nullptr);

protected:
    // From the layout or script of that name, its own without one. As large as its controls need. False, with a log
    // line, when there is neither.
    bool Build(std::string_view name = {});
    // In the middle of its parent, whatever size that gets.
    void Centre();
    bool OnSizeChangeParentM(RDWndBase* window) override;

private:
    bool m_isCentred = false;
};

// What windows are given once they are built.
enum WndPropertyFlag : unsigned {
    WndPlaced = 1,
    WndClosesByEsc = 2,
    WndMovable = 4,
    WndPopup = 8, // nothing behind it reacts
    WndSized = 16,
};
void ModifyWndProperty(RDWndBase* window, unsigned flags, RDPoint place = {}, RDSize size = {});
