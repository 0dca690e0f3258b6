// The timeline of one skill that a role shows, and the players of its events. Main thread only.
#pragma once

#include "game/skills/skill_effect_cfg.h"
#include "game/skills/skill_role.h"

#include <memory>
#include <vector>

class SkillPlayer;

// One event while it is played. Each kind has a class of its own, made by its record.
class EventPlayer : public engine::Recycled {
public:
    explicit EventPlayer(SkillPlayer& owner) : m_Player(owner) {}
    virtual ~EventPlayer() = default;

    virtual const EventData& GetData() const = 0;
    bool IsRunning() const { return m_State == Running; }
    bool IsEnded() const { return m_State == Ended; }

    void OnUpdate(); // in each frame from its time on
    void End();

protected:
    // An event that ends in its start has no further hooks.
    virtual void Start() {}
    virtual void Update() {}
    virtual void OnEnd() {}

    double PastTime() const; // seconds since it began, whatever the timeline's speed
    SkillPlayer& Timeline() const { return m_Player; }
    SkillRole* Caster() const;
    SkillRole* Subject(bool isTarget) const; // looked up anew each time; it may be gone

private:
    enum State : uint8_t { NotStarted, Running, Ended };

    SkillPlayer& m_Player;
    State m_State = NotStarted;
    double m_StartTime = 0;
};

// The base of a kind's player.
template <class Data>
class PlayerOf : public EventPlayer {
public:
    PlayerOf(const Data& data, SkillPlayer& owner) : EventPlayer(owner), m_Data(data) {}
    const EventData& GetData() const override { return m_Data; }

protected:
    const Data& m_Data;
};

class SkillPlayer {
public:
    SkillPlayer(const SkillEffectCfg& cfg, SkillRole& caster) : Cfg(cfg), m_Caster(&caster) {}

    const SkillEffectCfg& Cfg;
    // Fields for whoever starts it.
    glm::vec3 TargetPos{0};
    engine::RecycledList<uint64_t> Targets;
    std::shared_ptr<CustomMap> Map; // values of this use, or none
    uint64_t RefTarget = 0;         // the only one that its bullets hit
    float Speed = 1;
    bool NeedShake = false;
    // Which events there are: 1 only the first two, 2 only those behind them, else all.
    int32_t SkillState = 0;

    SkillRole* Caster() const { return m_Caster.Get(); } // none once it is gone
    SkillRole* Target() const;                           // the first one

    void Update();
    // The events end at once, the timeline with its next step.
    void End();
    bool IsEnded() const { return m_State == Ended; }
    float PastTime() const { return m_PastTime; } // on the timeline
    // No movement is left to wait for.
    bool IsAnimationEnd() const;

private:
    enum State : uint8_t { NotStarted, Running, Ended };

    bool Takes(size_t event) const;
    bool AllEventsEnd() const;

    engine::Ref<SkillRole> m_Caster;
    engine::RecycledList<std::unique_ptr<EventPlayer>> m_Events;
    State m_State = NotStarted;
    float m_PastTime = 0;
};
