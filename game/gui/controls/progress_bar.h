// A timed action of the player: a bar that fills, and how much of it is over.
#pragma once

#include "game/gui/wnd_base.h"

#include <string>

// The script "ProgressBar" builds "RateImage", "Edit" and "ProgressText".
class ProgressBar : public RDWndBase {
public:
    explicit ProgressBar(std::string ID);
    void StartProgess(uint32_t milliseconds);
    void SetProgegressText(std::string text) { SetChildText("ProgressText", std::move(text)); }
    void UpDatedataM() override;

private:
    uint32_t m_ProgressStartTime = 0, m_ProgressTime = 0;
    int m_percent = -1; // as shown
};

// In the middle of the screen, with a text below; nothing behind it reacts.
class ProgressBarBox : public RDWndBase {
public:
    ProgressBarBox(std::string ID, RDWndBase* parent);
    void StartProgress();
    void SetProgressTime(uint32_t milliseconds) { m_ProgressTime = milliseconds; }
    void SetBarText(const std::string& text);

protected:
    void OnDestroy() override;

private:
    uint32_t m_ProgressTime = 0, m_StartProgressTime = 0;
};
