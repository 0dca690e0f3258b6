// A scroll that unrolls with an announcement, and the button that plays the last one again. Parts of the main
// interface.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/controls/wnd_rich_edit.h"

#include <string>

class AnnPlayWnd : public GameWindow {
public:
    AnnPlayWnd(const std::string& ID, RDWndBase* parent);
    bool PtInWindowM(int, int) override { return false; } // only the scroll and links take presses

private:
    enum Timer { Fading = 1, Rolling };
    void DoPlay(int timer);
    bool PlayAnnItem(int timer); // whether it is over
    void Begin();
    void ShowWords(bool on);
    void ShowScroll();
    void AnnPlayReset(bool forget);

    RefTo<RDWndImage> m_scroll;
    WndRef m_title;
    RefTo<RDWndRichEdit> m_text;
    int64_t m_BackImageID = 0;
    int m_BackImageMax = 0;
};

class AnnReplayWnd : public GameWindow {
public:
    AnnReplayWnd(const std::string& ID, RDWndBase* parent);
    void UpDatedataM() override;
};
