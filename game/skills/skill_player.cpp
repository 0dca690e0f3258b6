/*
 * Plays the events of one skill against the game clock. The timeline's first step asks each
 * event's record for a player and stays at time zero; later steps add frame time times speed, then
 * step the events that are due. An event starts and gets its first update in the same frame. Once
 * the events that the timeline takes are over, it ends too.
 */
#include "game/skills/skill_player.h"

#include "engine/core/clock.h"

#include <algorithm>

using engine::Clock;

// ---- One event

double EventPlayer::PastTime() const
{
    return Clock::GameTime() - m_StartTime;
}

SkillRole* EventPlayer::Caster() const
{
    return m_Player.Caster();
}

SkillRole* EventPlayer::Subject(bool isTarget) const
{
    return isTarget ? m_Player.Target() : m_Player.Caster();
}

void EventPlayer::OnUpdate()
{
    if (m_State == NotStarted) {
        m_StartTime = Clock::GameTime();
        Start();
        // Start may have called End already; setting Running regardless would revive the event.
        if (m_State == NotStarted)
            m_State = Running;
    }
    if (m_State == Running)
        Update();
}

void EventPlayer::End()
{
    // Only a running event has something to undo: one that never started, or that ends within
    // Start, skips OnEnd, and a second call does nothing.
    if (std::exchange(m_State, Ended) == Running)
        OnEnd();
}

std::unique_ptr<EventPlayer> EventData::CreatePlayer(SkillPlayer&) const
{
    return nullptr;
}

// ---- The timeline

SkillRole* SkillPlayer::Target() const
{
    return Targets.empty() ? nullptr : SkillRole::Find(Targets.front());
}

bool SkillPlayer::Takes(size_t event) const
{
    return SkillState == 1 ? event < 2 : SkillState != 2 || event >= 2;
}

void SkillPlayer::Update()
{
    if (m_State == NotStarted) {
        m_State = Running;
        m_Events.reserve(Cfg.m_Events.size());
        for (const std::unique_ptr<EventData>& event : Cfg.m_Events)
            m_Events.push_back(event->CreatePlayer(*this));
    } else if (m_State == Running) {
        m_PastTime += float(Clock::GameFrameTime()) * Speed;
    }
    if (m_State != Running)
        return;
    // A record without a player leaves a null, so that indices still fit Takes.
    for (size_t i = 0; i < m_Events.size(); ++i)
        if (m_Events[i] && Takes(i) && m_PastTime >= m_Events[i]->GetData().m_EventTime)
            m_Events[i]->OnUpdate();
    if (AllEventsEnd())
        m_State = Ended;
}

bool SkillPlayer::AllEventsEnd() const
{
    for (size_t i = 0; i < m_Events.size(); ++i)
        if (m_Events[i] && Takes(i) && !m_Events[i]->IsEnded())
            return false;
    return true;
}

void SkillPlayer::End()
{
    for (size_t i = 0; i < m_Events.size(); ++i)
        if (m_Events[i] && Takes(i))
            m_Events[i]->End();
    if (m_State == NotStarted)
        m_State = Ended;
}

bool SkillPlayer::IsAnimationEnd() const
{
    if (m_State == NotStarted)
        return false;
    return SkillState == 2 || std::ranges::none_of(m_Events, [](const auto& event) {
               return event && !event->IsEnded() && dynamic_cast<const SkillAnimationData*>(&event->GetData());
           });
}
