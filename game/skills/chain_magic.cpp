#include "game/skills/chain_magic.h"

#include "game/util/math_util.h"

#include "engine/core/random.h"

#include <glm/geometric.hpp>

#include <algorithm>

NodeRef<ChainMagic> ChainMagic::Create(std::shared_ptr<const ChainMagicCfg> cfg, SkillRole* start, SkillRole* end)
{
    if (!cfg || !start || !end)
        return nullptr;
    const NodeRef<ChainMagic> chain = Make<ChainMagic>();
    chain->m_Data = std::move(cfg);
    chain->m_StartRole = start->GetID();
    chain->m_EndRole = end->GetID();
    chain->m_Rand = MathUtil::RandomRange(glm::vec3(0), glm::vec3(1));
    if (chain->Init(chain->m_Data, chain->m_Data->duration, nullptr, glm::vec3(0)))
        return chain;
    chain->Destroy();
    return nullptr;
}

void ChainMagic::OnModelPrepared()
{
    Magic::OnModelPrepared();
    std::vector<engine::LineRenderer*> lines;
    Model()->GetAll(lines);
    m_LineRenderer = lines.empty() ? nullptr : lines.front();
}

bool ChainMagic::OnUpdate()
{
    engine::LineRenderer* const line = m_LineRenderer.Get();
    if (!line)
        return true;
    const bool isFirst = line->points.empty(), isMoved = m_Data->bindStartBone || m_Data->bindEndBone;
    if (const SkillRole* const role = isFirst || m_Data->bindStartBone ? SkillRole::Find(m_StartRole) : nullptr)
        m_StartPos = role->GetBonePos(m_Data->startBone);
    if (const SkillRole* const role = isFirst || m_Data->bindEndBone ? SkillRole::Find(m_EndRole) : nullptr)
        m_EndPos = role->GetBonePos(m_Data->endBone);
    if (isFirst || isMoved) {
        SetWorldPosition(m_StartPos);
        LookAt(m_EndPos);
    }
    if (isFirst || isMoved || m_Data->moveX.count > 0 || m_Data->moveY.count > 0 || m_Data->moveZ.count > 0)
        BuildPoints(*line);
    return true;
}

// Seen from the chain, which looks along the line.
void ChainMagic::BuildPoints(engine::LineRenderer& line)
{
    const ChainMagicCfg& cfg = *m_Data;
    const size_t count = cfg.vertexCount < 2 ? 0 : size_t(std::min(cfg.vertexCount, 1000));
    const float length = glm::distance(m_StartPos, m_EndPos) / std::max(localScale().z, 1e-4f);
    line.points.resize(count);
    for (size_t i = 0; i < count; ++i) {
        const float t = float(i) / float(count - 1);
        line.points[i] = {CurveLerp(cfg.minX, cfg.maxX, t, m_Rand.x) + MoveLerp(cfg.moveX, t, currentTime),
                          CurveLerp(cfg.minY, cfg.maxY, t, m_Rand.y) + MoveLerp(cfg.moveY, t, currentTime),
                          length * t + CurveLerp(cfg.minZ, cfg.maxZ, t, m_Rand.z) +
                              MoveLerp(cfg.moveZ, t, currentTime)};
    }
}

float ChainMagic::CurveLerp(const engine::AnimationCurve& min, const engine::AnimationCurve& max, float t, float blend)
{
    if (min.keys.empty() || max.keys.empty())
        return MathUtil::CurveEvaluate(min.keys.empty() ? max : min, t);
    return glm::mix(MathUtil::CurveEvaluate(min, t), MathUtil::CurveEvaluate(max, t), blend);
}

float ChainMagic::MoveLerp(const ChainMagicMove& move, float t, float time)
{
    const size_t count = std::min(size_t(std::max(move.count, 0)), move.frames.size());
    size_t next = 0;
    while (next < count && move.frames[next].time <= time)
        ++next;
    if (next == 0)
        return 0;
    const ChainMagicFrame& before = move.frames[next - 1];
    if (next == count)
        return MathUtil::CurveEvaluate(before.curve, t);
    const ChainMagicFrame& after = move.frames[next];
    return CurveLerp(before.curve, after.curve, t, (time - before.time) / (after.time - before.time));
}

void ChainMagic::OnEnd()
{
    m_LineRenderer = nullptr;
    Magic::OnEnd();
}
