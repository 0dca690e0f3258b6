// How effects in the world look and move: skills, buffs and areas name them by id. "Magic.xml" mixes them; each row's
// "Type" names its class.
#pragma once

#include "game/util/tables/data_pools.h"

#include <memory>
#include <string>
#include <vector>

struct MagicCfg {
    int32_t id = 0;
    std::string name;
    std::string prefab; // the model
    bool fitModel = false;
    float delay = 0; // seconds before it shows
    std::string m_SoundName;
    int32_t m_SoundDelayTime = 0; // milliseconds
    bool m_SoundLoop = false;
    int32_t m_Scale = 0; // percent; 0 leaves the size as it is

    virtual ~MagicCfg() = default;
    // Whether an effect that ended waits for its next use.
    virtual bool CanRecycle() const { return false; }

    BASE_RECORD_FIELDS(MagicCfg, {"Id", &Self::id, kStrict}, {"Name", &Self::name}, {"Prefab", &Self::prefab},
                       {"FitModel", &Self::fitModel, kStrict}, {"Delay", &Self::delay, kStrict},
                       {"SoundName", &Self::m_SoundName}, {"SoundDelayTime", &Self::m_SoundDelayTime, kStrict},
                       {"SoundLoop", &Self::m_SoundLoop, kStrict}, {"Scale", &Self::m_Scale, kStrict})
};

enum class eTargetMagicType : int32_t { BindBone, BonePos, WorldPos, BonePosInRole, TargetPos, FollowTargetPos };

// Stands at a role or a place.
struct TargetMagicCfg : MagicCfg {
    float duration = 0;
    eTargetMagicType targetType = eTargetMagicType::BindBone;
    std::string bone;       // empty is the role itself
    bool mountBone = false; // of the mount, while it rides
    glm::vec3 position{0};  // added
    bool rotateY = false;   // BonePos: only the bone's turn about the vertical

    bool CanRecycle() const override
    {
        return targetType == eTargetMagicType::BonePos || targetType == eTargetMagicType::WorldPos;
    }
    DERIVED_RECORD_FIELDS(TargetMagicCfg, MagicCfg, {"Duration", &Self::duration, kStrict},
                          {"TargetType", &Self::targetType, kStrict}, {"Bone", &Self::bone},
                          {"MountBone", &Self::mountBone, kStrict}, {"Position", &Self::position},
                          {"RotateY", &Self::rotateY, kStrict})
};

enum class eBulletMagicType : int32_t {
    TargetDir, // so far into a direction
    TargetPos,
    FollowTarget,
    MultiTarget,       // one bullet for each target
    MultiFollowTarget, // the same
    CameraFollow       // the player's own takes the camera along
};

// Flies. The curves bend its way: aside, up and ahead over its progress from 0 to 1.
struct BulletMagicCfg : MagicCfg {
    std::string startBone, endBone;
    eBulletMagicType targetType = eBulletMagicType::TargetDir;
    float distance = 0, angle = 0; // the angle turns a flight into a direction
    bool collide = false;
    float collideIn = 0;
    float speed = 0; // of the world a second
    engine::AnimationCurve curveX, curveY, curveZ;
    float startDelay = 0, endDelay = 0;
    std::string trailPrefab;
    float trailDuration = 0;
    std::string endPrefab;
    float endDuration = 0;
    bool alwaysPlayEnd = false;

    bool CanRecycle() const override { return true; }
    DERIVED_RECORD_FIELDS(BulletMagicCfg, MagicCfg, {"StartBone", &Self::startBone}, {"EndBone", &Self::endBone},
                          {"TargetType", &Self::targetType, kStrict}, {"Distance", &Self::distance, kStrict},
                          {"Angle", &Self::angle, kStrict}, {"Collide", &Self::collide, kStrict},
                          {"CollideIn", &Self::collideIn, kStrict}, {"Speed", &Self::speed, kStrict},
                          {"CurveX", &Self::curveX}, {"CurveY", &Self::curveY}, {"CurveZ", &Self::curveZ},
                          {"StartDelay", &Self::startDelay, kStrict}, {"EndDelay", &Self::endDelay, kStrict},
                          {"TrailPrefab", &Self::trailPrefab}, {"TrailDuration", &Self::trailDuration, kStrict},
                          {"EndPrefab", &Self::endPrefab}, {"EndDuration", &Self::endDuration, kStrict},
                          {"AlwaysPlayEnd", &Self::alwaysPlayEnd, kStrict})
};

// Runs along a path from a role.
struct PathMagicCfg : MagicCfg {
    std::string bone;
    float speed = 0;
    std::string pathPrefab;
    bool m_IsTarget = false; // the path begins at the skill's target

    DERIVED_RECORD_FIELDS(PathMagicCfg, MagicCfg, {"Bone", &Self::bone}, {"Speed", &Self::speed, kStrict},
                          {"PathPrefab", &Self::pathPrefab}, {"isTarget", &Self::m_IsTarget, kStrict})
};

struct ChainMagicFrame {
    float time = 0;
    engine::AnimationCurve curve;
    RECORD_FIELDS(ChainMagicFrame, {"Time", &Self::time}, {"Curve", &Self::curve})
};
struct ChainMagicMove {
    int32_t count = 0; // of the frames that are used
    std::vector<ChainMagicFrame> frames;
    RECORD_FIELDS(ChainMagicMove, {"Count", &Self::count}, {"Frame", &Self::frames, Elements})
};

// A line between two roles. It is moved aside, up and along by something between the curves "min" and "max", and by
// what "move" adds in time.
struct ChainMagicCfg : MagicCfg {
    float duration = 0;
    std::string startBone;
    bool bindStartBone = false;
    std::string endBone;
    bool bindEndBone = false;
    int32_t vertexCount = 0;
    engine::AnimationCurve maxX, minX, maxY, minY, maxZ, minZ;
    ChainMagicMove moveX, moveY, moveZ;

    DERIVED_RECORD_FIELDS(ChainMagicCfg, MagicCfg, {"Duration", &Self::duration, kStrict},
                          {"StartBone", &Self::startBone}, {"BindStartBone", &Self::bindStartBone, kStrict},
                          {"EndBone", &Self::endBone}, {"BindEndBone", &Self::bindEndBone, kStrict},
                          {"VertexCount", &Self::vertexCount, kStrict}, {"MaxX", &Self::maxX}, {"MinX", &Self::minX},
                          {"MaxY", &Self::maxY}, {"MinY", &Self::minY}, {"MaxZ", &Self::maxZ}, {"MinZ", &Self::minZ},
                          {"MoveX", &Self::moveX}, {"MoveY", &Self::moveY}, {"MoveZ", &Self::moveZ})
};

class MagicCfgMgr {
public:
    static MagicCfgMgr& Instance();

    // Reads the game's file and, with `withExtra`, the area's on top. A file with a bad row gives nothing and keeps the
    // player out of the game. What a file no longer holds stays.
    void Load(bool withExtra);
    // None for an unknown id. Whoever changes a configuration for one use copies it first.
    const MagicCfg* Get(int id) const;

private:
    void LoadFile(bool isExtra);

    std::map<int, const MagicCfg*> m_configs;
};
