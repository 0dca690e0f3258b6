// One visual effect in the world: a model of particles, lines and movements with a clock of its own. It may hang on a
// role's bone, follow a role, travel, lie on the ground, and sound. Made and led by the MagicManager; whoever remembers
// one beyond a call holds a MagicRef. Main thread only.
//
// Effects that come often are used again with the model that they have: all that belongs to one use stands in MagicUse.
#pragma once

#include "game/data/magic_configs.h"
#include "game/models/model_obj.h"
#include "game/skills/skill_role.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

// Set the fields right after the effect was made.
struct MagicUse {
    float Speed = 1;     // of the model's movements; the duration is divided by it
    float Duration = 0;  // seconds; 0 takes the model's own when that comes
    float LifeCycle = 0; // seconds after which it ends, whatever it plays; 0 is never
    float EffectScale = 1;
    bool Loop = false; // doesn't end by its duration
    bool LookAtCamera = false;
    bool IsPersistent = false; // however many effects there are
    bool IsUI = false;         // in a window
    uint64_t MagicID = 0;
    uint64_t TargetId = 0; // the role that it belongs to
    SkillRoleRef FollowTarget;
    double EventStartTime = 0; // game time before which it stays hidden

protected:
    double m_StartTime = 0;
    float currentTime = 0, lastTime = 0; // since the start, less the delay
    float m_OffsetY = 0;
    glm::vec3 m_OriginPos{0};
    bool m_AutoHeight = false;
    bool m_FindBone = false; // it hangs where it belongs
    bool m_WaitsForBone = false, m_IsShown = true;
    double m_FindBoneTimer = 0;
    float m_LastScale = 1, m_LastSpeed = 1;
    int32_t m_nSoundID = 0;
    glm::vec3 m_MoveDir{0}, m_MoveEndPos{0};
    float m_MoveSpeed = 0; // units in a second; 0 stands
};

class Magic : public ModelObj, public MagicUse {
public:
    using CfgPtr = std::shared_ptr<const MagicCfg>;
    // Rows of the table live until the program ends, changed copies as long as their effects.
    template <class T>
    static std::shared_ptr<const T> Shared(const T* row)
    {
        return {std::shared_ptr<void>(), row};
    }

    CfgPtr Cfg; // none for effects by their model's path, whose last ten characters are its id

    // All answer none when there is nothing to show or the device draws nothing; by path it draws nevertheless.
    static NodeRef<Magic> Create(CfgPtr cfg, float duration, engine::GameObject* parent, const glm::vec3& position);
    static NodeRef<Magic> Create(std::string_view prefab, float duration, engine::GameObject* parent,
                                 const glm::vec3& position);
    // Where the configuration says, seen from the role or the point.
    static NodeRef<Magic> CreateTarget(const std::shared_ptr<const TargetMagicCfg>& cfg, SkillRole* role,
                                       const glm::vec3& point);

    void Update() override;
    void LateUpdate() override;
    void OnRestart() override;
    void OnEnd() override;
    void OnDestroy() override;

    bool AutoHeight() const { return m_AutoHeight; }
    void SetAutoHeight(bool on); // it lies on the ground
    void UpdateHeight();
    void SetOffsetY(float offset) { m_OffsetY = offset; }
    // Travels in a straight line; thousandths of a unit in a second.
    void SetTracePoint(const glm::vec3& from, const glm::vec3& to, int32_t speed);
    void UpdateScaleSpeed(); // after a change of either
    // The role gets another body: what hangs on a bone waits for the new one.
    void SetTargetLoading();
    void StopMagicSound();
    engine::GameObject* GetParticleSystemByName(std::string_view name) const; // the first active one
    virtual float CalcDuration() const;                                       // seconds that it will take

protected:
    Magic();
    friend class Node;

    bool Init(CfgPtr cfg, float duration, engine::GameObject* parent, const glm::vec3& position);
    // False when it can't begin, or is over.
    virtual bool OnStart();
    virtual bool OnUpdate() { return true; }
    void OnModelPrepared() override;
    void OnModelFailed() override { End(); }
    const TargetMagicCfg* Target() const { return dynamic_cast<const TargetMagicCfg*>(Cfg.get()); }

private:
    bool Init(std::string_view prefab, float duration, engine::GameObject* parent, const glm::vec3& position);
    void PlayMagicSound();
    bool IsDue() const; // its delay is over, and its event's time has come
    void UpdateActive();
    void UpdateTargetMagicBone(const TargetMagicCfg& cfg);
    void UpdateTargetPlace(const TargetMagicCfg& cfg);
    void UpdateTravel();
};
