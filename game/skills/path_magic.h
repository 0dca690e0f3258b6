// An effect that runs along a path from a role's bone, ahead of the role. Its model has the paths: the children of an
// object "Path0", "Path1" and so on are a path's points. Without the one that is asked for it ends at once.
#pragma once

#include "game/skills/magic.h"

#include <vector>

class PathMagic : public Magic {
public:
    static NodeRef<PathMagic> Create(std::shared_ptr<const PathMagicCfg> cfg, int32_t pathIndex, SkillRole* start);

    float CalcDuration() const override { return 0; }
    void OnEnd() override;

protected:
    PathMagic() = default;
    friend class Node;

    bool OnStart() override;
    bool OnUpdate() override;
    void OnModelPrepared() override;

private:
    std::shared_ptr<const PathMagicCfg> m_Data;
    int32_t m_PathIndex = 0;
    uint64_t m_StartRole = 0;
    glm::vec3 m_StartPos{0};
    float m_PathLength = 0, m_Start = 0; // when it set out
    std::vector<glm::vec3> m_ControlPoints;
};
