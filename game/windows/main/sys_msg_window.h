// Short notices over the scene: each comes in at the bottom of a few lines, pushes them up, and fades after some
// seconds.
#pragma once

#include "game/gui/text_part.h"
#include "game/gui/wnd_base.h"

#include <array>
#include <deque>
#include <string>

// Up to three pieces: what happened, to what, how often.
struct SysMsgRec {
    struct Piece {
        std::string text;
        RDColor colour;
    };
    Piece action, name, number;

    uint32_t AddTickCount = 0; // from when it is held
    int m_LineIndex = 0;       // from the newest
    int m_AlphaData = 255;
    bool IsAlive() const;
    void Updata(size_t shownLines); // one step of fading
};

class SysMsgLines : public RDWndBase {
public:
    void AddContent(SysMsgRec line);
    void AddContent(std::string text);
    void AddOnce(std::string text); // what still stands there isn't said again: it stays longer
    void UpDatedataM() override;

protected:
    static constexpr int kLineHeight = 21, kBottom = 125;
    using RDWndBase::RDWndBase;
    int TopOf(size_t line) const
    {
        return kBottom + kLineHeight * (int(line) - int(m_DrawMessgeList.size())) + m_MoveDis;
    }
    void Fade();

    std::deque<SysMsgRec> m_MessgeList, m_DrawMessgeList; // waiting and shown, the oldest first

private:
    void Move();

    uint32_t m_IdleStartTick = 0; // of the last move's end
    int m_MoveDis = 0;
    bool m_isMoving = false;
};

// A child "Back" that a script put into it lies behind the lines, while there are any.
class SysMsgWindow : public SysMsgLines {
public:
    SysMsgWindow(const std::string& ID, RDWndBase* parent);

protected:
    bool DrawM() override;

private:
    static constexpr size_t kMostShown = 10;
    std::array<std::array<TextPart, 3>, kMostShown> m_texts;
};

// The same with marked-up texts.
class SysMsgWindow2 : public SysMsgLines {
public:
    SysMsgWindow2(const std::string& ID, RDWndBase* parent);

protected:
    bool DrawM() override;

private:
    std::deque<std::string> m_written; // as the children have them
};
