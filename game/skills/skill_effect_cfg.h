// What skills look like: each configuration is a timeline of events, read from "Skill.xml". Records are shared by all
// who play them, and live until the program ends.
#pragma once

#include "game/models/material_property.h"
#include "game/util/tables/data_pools.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

class EventPlayer;
class SkillPlayer;

// One event of a timeline. `isTarget` means the first target in place of the caster.
struct EventData {
    float m_EventTime = 0; // seconds on the timeline

    virtual ~EventData() = default;
    // None for an event without a kind.
    virtual std::unique_ptr<EventPlayer> CreatePlayer(SkillPlayer& owner) const;
    static std::span<const RecordType* const> Kinds();

    BASE_RECORD_FIELDS(EventData, {"eventTime", &Self::m_EventTime, kStrict})
};

struct SkillAnimationData : EventData {
    int32_t animation = 0; // ACTION
    bool isTarget = false;
    float duration = 0; // 0 is the movement's own length; below 0 it follows the attack speed
    float speed = 0;    // a factor; 0 and less is 1

    std::unique_ptr<EventPlayer> CreatePlayer(SkillPlayer& owner) const override;
    DERIVED_RECORD_FIELDS(SkillAnimationData, EventData, {"animation", &Self::animation, kStrict},
                          {"isTarget", &Self::isTarget, Missing("0")}, {"duration", &Self::duration, kStrict},
                          {"speed", &Self::speed, kStrict})
};

struct SkillBlurData : EventData {
    float duration = 0;
    float interval = 0, lastTime = 0; // between two images, and how long one is seen
    int32_t part = 0;                 // 0 the right hand's weapon, 1 the left one's
    std::string attach, material;
    std::vector<MaterialProperty> properties;

    std::unique_ptr<EventPlayer> CreatePlayer(SkillPlayer& owner) const override;
    DERIVED_RECORD_FIELDS(SkillBlurData, EventData, {"duration", &Self::duration, kStrict},
                          {"interval", &Self::interval, kStrict}, {"lastTime", &Self::lastTime, kStrict},
                          {"part", &Self::part, kStrict}, {"attach", &Self::attach}, {"material", &Self::material},
                          {"property", &Self::properties, Elements})
};

struct SkillBulletData : EventData {
    int32_t magic = 0;
    int32_t targetType = 0; // eBulletMagicType
    float distance = 0, angle = 0;
    bool collide = false, weaponMagic = false;

    std::unique_ptr<EventPlayer> CreatePlayer(SkillPlayer& owner) const override;
    DERIVED_RECORD_FIELDS(SkillBulletData, EventData, {"magic", &Self::magic, kStrict},
                          {"targetType", &Self::targetType, kStrict}, {"distance", &Self::distance, kStrict},
                          {"angle", &Self::angle, kStrict}, {"collide", &Self::collide, Missing("0")},
                          {"weaponMagic", &Self::weaponMagic, Missing("0")})
};

struct SkillChainData : EventData {
    int32_t magic = 0;

    std::unique_ptr<EventPlayer> CreatePlayer(SkillPlayer& owner) const override;
    DERIVED_RECORD_FIELDS(SkillChainData, EventData, {"magic", &Self::magic, kStrict})
};

struct SkillDynamicPathData : EventData {
    int32_t magic = 0;
    bool damage = false;
    float duration = 0;
    std::string pathclassname;
    glm::vec3 startdir{0}, startpos{0}; // the place is relative to the caster
    std::string speed;                  // a number, or two with "~" between them for something between the two

    std::unique_ptr<EventPlayer> CreatePlayer(SkillPlayer& owner) const override;
    DERIVED_RECORD_FIELDS(SkillDynamicPathData, EventData, {"magic", &Self::magic, kStrict},
                          {"damage", &Self::damage, Missing("0")}, {"duration", &Self::duration, kStrict},
                          {"pathclassname", &Self::pathclassname}, {"startdir", &Self::startdir},
                          {"startpos", &Self::startpos}, {"speed", &Self::speed})
};

struct SkillEffectData : EventData {
    int32_t magic = 0;
    bool isTarget = false; // on all targets
    std::string bone;      // in place of the effect's own
    bool weaponMagic = false, useSkillSpeed = false;
    float magicScale = 1;

    std::unique_ptr<EventPlayer> CreatePlayer(SkillPlayer& owner) const override;
    DERIVED_RECORD_FIELDS(SkillEffectData, EventData, {"magic", &Self::magic, kStrict},
                          {"isTarget", &Self::isTarget, Missing("0")}, {"bone", &Self::bone},
                          {"weaponMagic", &Self::weaponMagic, Missing("0")},
                          {"useSkillSpeed", &Self::useSkillSpeed, Missing("0")},
                          {"magicScale", &Self::magicScale, Missing("1")})
};

struct SkillHideData : EventData {
    float duration = 0;
    bool isTarget = false;

    std::unique_ptr<EventPlayer> CreatePlayer(SkillPlayer& owner) const override;
    DERIVED_RECORD_FIELDS(SkillHideData, EventData, {"duration", &Self::duration, kStrict},
                          {"isTarget", &Self::isTarget, Missing("0")})
};

struct SkillMaterialData : EventData {
    std::string path;
    float duration = 0;
    bool isTarget = false;
    std::vector<MaterialProperty> properties;

    std::unique_ptr<EventPlayer> CreatePlayer(SkillPlayer& owner) const override;
    DERIVED_RECORD_FIELDS(SkillMaterialData, EventData, {"path", &Self::path}, {"duration", &Self::duration, kStrict},
                          {"isTarget", &Self::isTarget, Missing("0")}, {"property", &Self::properties, Elements})
};

// Moves nothing.
struct SkillMoveData : EventData {
    bool isTarget = false;
    float duration = 0;
    engine::AnimationCurve distance;

    std::unique_ptr<EventPlayer> CreatePlayer(SkillPlayer& owner) const override;
    DERIVED_RECORD_FIELDS(SkillMoveData, EventData, {"isTarget", &Self::isTarget, Missing("0")},
                          {"duration", &Self::duration, kStrict}, {"distance", &Self::distance})
};

struct SkillPathEffectData : EventData {
    int32_t magic = 0;
    bool damage = false;

    std::unique_ptr<EventPlayer> CreatePlayer(SkillPlayer& owner) const override;
    DERIVED_RECORD_FIELDS(SkillPathEffectData, EventData, {"magic", &Self::magic, kStrict},
                          {"damage", &Self::damage, Missing("0")})
};

struct SkillShakeData : EventData {
    float duration = 0;
    engine::AnimationCurve strengthX, strengthY; // metres, over the event
    float interval = 0;                          // between two pushes

    std::unique_ptr<EventPlayer> CreatePlayer(SkillPlayer& owner) const override;
    DERIVED_RECORD_FIELDS(SkillShakeData, EventData, {"duration", &Self::duration, kStrict},
                          {"strengthX", &Self::strengthX}, {"strengthY", &Self::strengthY},
                          {"interval", &Self::interval, kStrict})
};

struct SkillSoundData : EventData {
    std::string soundName; // or two with "," between them: for men and for women

    std::unique_ptr<EventPlayer> CreatePlayer(SkillPlayer& owner) const override;
    DERIVED_RECORD_FIELDS(SkillSoundData, EventData, {"soundName", &Self::soundName})
};

struct SkillSpecialEventData : EventData {
    std::string specialEventType;
    float duration = 0;

    std::unique_ptr<EventPlayer> CreatePlayer(SkillPlayer& owner) const override;
    DERIVED_RECORD_FIELDS(SkillSpecialEventData, EventData, {"specialEventType", &Self::specialEventType},
                          {"duration", &Self::duration, kStrict})
};

struct SkillEffectCfg {
    int32_t m_Id = 0;
    std::string m_Name;
    int32_t m_HitMagicId = 0; // shown on whom it hits
    bool m_WeaponMagic = false;
    float m_SendDelayTime = 0; // seconds that the hit's result waits
    float m_StiffPost = 0;     // -1: the speed follows the caster's
    MixedList<EventData> m_Events;

    RECORD_FIELDS(SkillEffectCfg, {"id", &Self::m_Id, kStrict}, {"name", &Self::m_Name},
                  {"hitMagicId", &Self::m_HitMagicId, Missing("0")},
                  {"weaponMagic", &Self::m_WeaponMagic, Missing("0")},
                  {"sendDelayTime", &Self::m_SendDelayTime, Missing("0")},
                  {"stiffPost", &Self::m_StiffPost, Missing("0")}, {"event", &Self::m_Events, Elements})
};

class SkillEffectCfgMgr {
public:
    static SkillEffectCfgMgr& Instance();

    // Reads the game's file and then the area's on top. What they no longer hold stays.
    void Load();
    // None for an unknown id.
    const SkillEffectCfg* Get(int32_t id) const;
    void AddTemplate(const SkillEffectCfg& cfg) { m_configs[cfg.m_Id] = &cfg; } // which must stay

private:
    void LoadFile(bool isExtra);

    std::map<int32_t, const SkillEffectCfg*> m_configs;
};
