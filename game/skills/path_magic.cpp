#include "game/skills/path_magic.h"

#include <glm/geometric.hpp>

NodeRef<PathMagic> PathMagic::Create(std::shared_ptr<const PathMagicCfg> cfg, int32_t pathIndex, SkillRole* start)
{
    if (!cfg || !start || pathIndex < 0)
        return nullptr;
    const NodeRef<PathMagic> magic = Make<PathMagic>();
    magic->m_Data = std::move(cfg);
    magic->m_PathIndex = pathIndex;
    magic->m_StartRole = start->GetID();
    if (magic->Init(magic->m_Data, 0, nullptr, magic->m_StartPos))
        return magic;
    magic->Destroy();
    return nullptr;
}

bool PathMagic::OnStart()
{
    const SkillRole* const role = SkillRole::Find(m_StartRole);
    if (!role)
        return false;
    m_StartPos = role->GetBonePos(m_Data->bone);
    SetPosition(m_StartPos);
    SetRotation(0, Direction8::GetAngleByDirection(role->GetDir()), 0);
    Loop = true;
    return Magic::OnStart();
}

void PathMagic::OnModelPrepared()
{
    Magic::OnModelPrepared();
    m_Start = currentTime;
    m_ControlPoints.clear();
    m_PathLength = 0;
    const engine::GameObject* const path = Model()->Find(fmt::format("Path{}", m_PathIndex), true);
    for (size_t i = 0; path && i < path->ChildCount(); ++i) {
        m_ControlPoints.push_back(path->Child(i)->Place().Position());
        if (i > 0)
            m_PathLength += glm::distance(m_ControlPoints[i - 1], m_ControlPoints[i]);
    }
}

bool PathMagic::OnUpdate()
{
    if (!IsDone())
        return true;
    float way = (currentTime - m_Start) * m_Data->speed;
    if (way >= m_PathLength)
        return false;
    for (size_t i = 1; i < m_ControlPoints.size(); ++i) {
        const glm::vec3 &from = m_ControlPoints[i - 1], &to = m_ControlPoints[i];
        const float length = glm::distance(from, to);
        if (way < length) {
            SetPosition(m_StartPos + localRotation() * glm::mix(from, to, way / length));
            break;
        }
        way -= length;
    }
    return true;
}

void PathMagic::OnEnd()
{
    m_ControlPoints.clear();
    Magic::OnEnd();
}
