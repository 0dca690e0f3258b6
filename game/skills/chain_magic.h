// A line of light between two roles, like lamps on a string: bent by curves, and by others that change in time.
#pragma once

#include "game/skills/magic.h"

#include "engine/world/particles.h"

class ChainMagic : public Magic {
public:
    static NodeRef<ChainMagic> Create(std::shared_ptr<const ChainMagicCfg> cfg, SkillRole* start, SkillRole* end);

    float CalcDuration() const override { return m_Data->duration; }
    void OnEnd() override;

    // Between the two, as far as there are both; where `t` is a part of their lengths.
    static float CurveLerp(const engine::AnimationCurve& min, const engine::AnimationCurve& max, float t, float blend);
    static float MoveLerp(const ChainMagicMove& move, float t, float time);

protected:
    ChainMagic() = default;
    friend class Node;

    void OnModelPrepared() override;
    bool OnUpdate() override;

private:
    void BuildPoints(engine::LineRenderer& line);

    std::shared_ptr<const ChainMagicCfg> m_Data;
    uint64_t m_StartRole = 0, m_EndRole = 0;
    glm::vec3 m_StartPos{0}, m_EndPos{0};
    glm::vec3 m_Rand{0}; // where between its curves this chain lies
    engine::Ref<engine::LineRenderer> m_LineRenderer;
};
