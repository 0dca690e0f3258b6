// An effect that flies from a role to another, to a point or into a direction, on a way that may be bent; where it
// arrives or hits, it bursts, while its trail fades.
#pragma once

#include "game/skills/magic.h"

class BulletMagic : public Magic {
public:
    static NodeRef<BulletMagic> Create(std::shared_ptr<const BulletMagicCfg> cfg, SkillRole* start, SkillRole* end,
                                       const glm::vec3& point);

    uint64_t RefTarget = 0; // the only role that it hits

    void OnRestart() override;
    void OnEnd() override;
    float CalcDuration() const override;

protected:
    BulletMagic() = default;
    friend class Node;

    bool OnStart() override;
    bool OnUpdate() override;

private:
    bool Init(std::shared_ptr<const BulletMagicCfg> cfg, const SkillRole* start, const SkillRole* end,
              const glm::vec3& point);
    glm::vec3 EndPos() const; // where it flies to now
    void UpdateFlying(float time);
    bool HitsAnything() const;
    bool UpdateLanded();
    void PlayEnd();

    // Of one flight.
    struct Flight {
        eBulletMagicType type = eBulletMagicType::TargetDir;
        uint64_t startRole = 0, endRole = 0;
        glm::vec3 start{0}, end{0};
        glm::vec3 now{0}; // on the straight line
        glm::vec3 forward{0, 0, 1}, right{1, 0, 0};
        bool flies = true, collided = false, hasEnded = false;
        float hitTime = 0; // of the flight
    };
    Flight m_Flight;
    std::shared_ptr<const BulletMagicCfg> m_Data;
    NodeRef<Magic> m_TrailMagic, m_EndMagic;
};
