// Pictures that fly along points: things that were picked up, announcements.
#include "game/base/timer_manager.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_image.h"

#include <algorithm>

// Moves a picture through a queue of points by the game clock: adding fills the queue, and each
// drawing pass works out from the elapsed time how far the way to the front point has come, then
// sets place, alpha and scale from that share. A reached point is popped and its goal becomes the
// next start. Both clocks restart with each added point, so the front point's wait counts from the
// latest call.
void RDWndImage::AddTracePoint(float x, float y, int duration, bool fadeIn, int wait, int states)
{
    if (duration <= 0)
        return;
    if (!m_trace)
        m_trace = std::make_unique<Trace>();
    if (m_trace->points.empty())
        m_trace->from = {GetPosM().x, GetPosM().y};
    m_trace->points.push_back({{x, y}, wait, duration, states, fadeIn});
    m_trace->waitsSince = m_trace->movesSince = TimerManager::Instance().g_curTime;
    SetTraceLook(states, fadeIn ? 0 : 1);
    SetDrawCenter(true);
    Changed();
}

// The picture stays where it is with the look it had; closing at the end happens only when a point
// is reached, so not here.
void RDWndImage::ResetTracePoint()
{
    if (m_trace)
        m_trace->points.clear();
}

void RDWndImage::SetTraceEndDelete(bool on)
{
    if (!m_trace)
        m_trace = std::make_unique<Trace>();
    m_trace->closesAtEnd = on;
}

// From 0, nothing to be seen, to 1.
void RDWndImage::SetTraceLook(int states, float part)
{
    const glm::vec4 colour = m_ImageColor.GetColor();
    if (states & Fade)
        m_ImageColor.SetColor(colour.r, colour.g, colour.b, part);
    // Taken from the scale as set, not the current one, so repeated passes don't multiply up.
    if (states & ScaleX)
        m_ScaleX = m_OriginScale.x * part;
    if (states & ScaleY)
        m_ScaleY = m_OriginScale.y * part;
    if (m_picture)
        m_picture.Image().SetColour(m_ImageColor.GetColor());
    ForEachChild([&](RDWndBase& child) {
        auto* const text = dynamic_cast<RDWndEdit*>(&child);
        if (!text)
            return;
        // Keeps the text's RGB and replaces its alpha: a part of 0.5 gives 127.
        if (states & Fade)
            text->SetTextColorM((text->GetTextColorM() & 0xffffff) | uint32_t(part * 255) << 24);
        if (states & (ScaleX | ScaleY))
            text->SetTraceScale(m_ScaleX, m_ScaleY);
    });
}

void RDWndImage::DrawTrace()
{
    if (!m_trace || m_trace->points.empty())
        return DrawNormal();
    // The place depends on time, so the control must stay stale until the queue is empty.
    Changed(); // in each pass
    Trace& trace = *m_trace;
    // A copy, since the goal is still needed after the pop.
    const Trace::Point point = trace.points.front();
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (now - trace.waitsSince < uint32_t(std::max(point.wait, 0))) {
        if (point.fadeIn)
            SetTraceLook(point.states & Fade, 0);
        // Pushed along while waiting, so that the move starts at share 0.
        trace.movesSince = now;
        return DrawNormal();
    }
    if (m_ImageID == 0) {
        m_picture.ShowSprite(nullptr);
        return SetVisibleM(false);
    }
    if (!GetVisibleM())
        SetVisibleM(true);
    const float part = std::min(float(now - trace.movesSince) / float(point.duration), 1.f);
    // With a duration of 400, 100 ms give 0.25 fading in and 0.75 fading out.
    SetTraceLook(point.states, point.fadeIn ? part : 1 - part);
    const glm::vec2 place = part < 1 ? glm::mix(trace.from, point.goal, part) : point.goal;
    SetPosM(int(place.x), int(place.y));
    DrawNormal();
    if (part < 1)
        return;
    trace.points.pop_front();
    trace.from = point.goal;
    trace.waitsSince = trace.movesSince = now;
    if (trace.points.empty() && trace.closesAtEnd)
        CloseM();
}
