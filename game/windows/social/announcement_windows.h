// The texts of announcements over the scene. They are parts of the main interface and take no presses.
#pragma once

#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/text_part.h"
#include "game/gui/wnd_base.h"
#include "game/gui/wnd_ref.h"
#include "game/stores/announcements.h"

#include <array>
#include <deque>
#include <string>
#include <string_view>

// One row in a frame, through which one text after the other runs from right to left.
class SysAnnWindow : public RDWndBase {
public:
    static constexpr int kWidth = 800, kHeight = 40;
    SysAnnWindow(const std::string& ID, RDWndBase* parent);

    void Add(const Announcement& announcement) { m_queue.push_back(announcement); }
    size_t GetSize() const { return m_queue.size(); } // with the one that runs

    void UpDatedataM() override;

protected:
    SysAnnWindow(const std::string& ID, RDWndBase* parent, int width);

private:
    void Begin();

    RefTo<RDWndRichEdit> m_text;
    std::deque<Announcement> m_queue;
    int m_textTop;
    int m_offset = 0, m_textWidth = 0;
    bool m_isRunning = false;
    bool m_UseSettingColor; // the announcements' own, in place of codes
};

// A bare one, as wide as the screen.
class DanmakuWindow : public SysAnnWindow {
public:
    static constexpr int kRows = 8; // "SysAnnWindow0" and so on
    DanmakuWindow(const std::string& ID, RDWndBase* parent) : SysAnnWindow(ID, parent, GetDeviceWidth()) {}
};

// Golden lines that rise slowly, appear at the bottom and fade at the top.
class ActAnnRollWindow : public RDWndBase {
public:
    static constexpr int kWidth = 580, kHeight = 100;
    static constexpr size_t kMostLines = 8;
    ActAnnRollWindow(const std::string& ID, RDWndBase* parent);

    // In two lines at most.
    void AddActAnnString(std::string_view text);
    struct Line {
        std::string text;
        int x, y, alpha = 0;
    };
    const std::deque<Line>& GetLines() const { return m_lines; } // the oldest first

private:
    void Rise();
    void Show();

    std::deque<Line> m_lines;
    std::array<TextPart, kMostLines> m_parts;
};
