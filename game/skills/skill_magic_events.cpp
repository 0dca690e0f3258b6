// Events that put effects into the world. Each keeps the last one that it made, and ends with it.
#include "game/scene/scene_expand_util.h"
#include "game/session/cloud_mode.h"
#include "game/skills/magic_manager.h"
#include "game/skills/skill_player.h"

#include "engine/core/clock.h"

#include <algorithm>

namespace {

template <class Data>
class MagicPlayer : public PlayerOf<Data> {
public:
    using PlayerOf<Data>::PlayerOf;

protected:
    // Answers the effect to keep.
    virtual Magic* Make() = 0;

    void Start() override
    {
        m_Magic = Make();
        if (!m_Magic)
            this->End();
    }
    void Update() override
    {
        if (!m_Magic)
            this->End();
    }
    void OnEnd() override { Managers::Magic()->DestroyMagic(m_Magic.Get()); }

    // The player may not want effects, or nobody sees them.
    bool IsWanted() const
    {
        const SkillRole* const caster = this->Caster();
        return caster && caster->ShowsSkillEffects() && !CloudMode::CloudUnRenderImages;
    }
    template <class Cfg>
    const Cfg* ConfigOf() const
    {
        return dynamic_cast<const Cfg*>(MagicCfgMgr::Instance().Get(this->m_Data.magic));
    }

    MagicRef m_Magic;
};

class SkillEffectPlayer : public MagicPlayer<SkillEffectData> {
public:
    using MagicPlayer::MagicPlayer;

private:
    Magic* Make() override
    {
        const TargetMagicCfg* const row = ConfigOf<TargetMagicCfg>();
        if (!IsWanted() || !row)
            return nullptr;
        std::shared_ptr<const TargetMagicCfg> cfg = Magic::Shared(row);
        if (!m_Data.bone.empty() && m_Data.bone != row->bone) {
            const auto own = std::make_shared<TargetMagicCfg>(*row);
            own->bone = m_Data.bone;
            cfg = own;
        }
        const SkillPlayer& timeline = Timeline();
        SkillRole* const target = Subject(m_Data.isTarget);
        Magic* last = nullptr;
        if (target && m_Data.isTarget) {
            for (const uint64_t id : timeline.Targets)
                if (SkillRole* const role = SkillRole::Find(id))
                    last = Show(cfg, role, role->GetPosition(), timeline.Speed);
            return last;
        }
        return Show(cfg, target, PointFor(*cfg, target), std::min(timeline.Speed, 2.f));
    }

    glm::vec3 PointFor(const TargetMagicCfg& cfg, const SkillRole* target) const
    {
        using enum eTargetMagicType;
        if (cfg.targetType != WorldPos && (cfg.targetType != TargetPos || target))
            return Caster()->GetPosition();
        glm::vec3 point = Timeline().TargetPos;
        point.y = 1000;
        SceneExpandUtil::RaycastTerrain(point, 2000);
        return point;
    }

    Magic* Show(const std::shared_ptr<const TargetMagicCfg>& cfg, SkillRole* role, const glm::vec3& point, float speed)
    {
        Magic* const magic = Managers::Magic()->CreateTargetMagic(cfg, role, point);
        if (magic) {
            magic->EffectScale = m_Data.magicScale;
            magic->Speed = speed;
            magic->EventStartTime = engine::Clock::GameTime() + double(m_Data.m_EventTime);
            magic->UpdateScaleSpeed();
        }
        return magic;
    }
};

class SkillBulletPlayer : public MagicPlayer<SkillBulletData> {
public:
    using MagicPlayer::MagicPlayer;

private:
    Magic* Make() override
    {
        const BulletMagicCfg* const row = ConfigOf<BulletMagicCfg>();
        if (!IsWanted() || !row)
            return nullptr;
        using enum eBulletMagicType;
        const auto cfg = std::make_shared<BulletMagicCfg>(*row);
        cfg->targetType = eBulletMagicType(m_Data.targetType);
        cfg->angle = m_Data.angle;
        cfg->collide = m_Data.collide;
        if (cfg->targetType == TargetDir)
            cfg->distance = m_Data.distance;
        const SkillPlayer& timeline = Timeline();
        if (timeline.Targets.size() < 2)
            return Fire(cfg, timeline.Target(), timeline.TargetPos);
        const bool isForAll = cfg->targetType == MultiTarget || cfg->targetType == MultiFollowTarget;
        Magic* last = nullptr;
        for (size_t i = 0; i < timeline.Targets.size() && (i == 0 || isForAll); ++i)
            if (SkillRole* const role = SkillRole::Find(timeline.Targets[i]))
                last = Fire(cfg, role, role->GetPosition());
        return last;
    }

    Magic* Fire(const std::shared_ptr<const BulletMagicCfg>& cfg, SkillRole* target, const glm::vec3& point)
    {
        SkillRole* const caster = Caster();
        BulletMagic* const bullet =
            Managers::Magic()->CreateBulletMagic(cfg, caster, target, {point.x, caster->GetPosition().y, point.z});
        if (bullet)
            bullet->RefTarget = Timeline().RefTarget;
        return bullet;
    }
};

class SkillChainPlayer : public MagicPlayer<SkillChainData> {
public:
    using MagicPlayer::MagicPlayer;

private:
    Magic* Make() override
    {
        return Managers::Magic()->CreateChainMagic(ConfigOf<ChainMagicCfg>(), Caster(), Timeline().Target());
    }
};

class SkillPathEffectPlayer : public MagicPlayer<SkillPathEffectData> {
public:
    using MagicPlayer::MagicPlayer;

private:
    Magic* Make() override
    {
        const PathMagicCfg* const cfg = ConfigOf<PathMagicCfg>();
        if (!cfg || !Caster())
            return nullptr;
        int32_t path = 0;
        if (CustomMap* const map = Timeline().Map.get(); map && !map->GetInt("hl", path))
            map->SetInt("hl", path);
        return Managers::Magic()->CreatePathMagic(cfg, path, Subject(cfg->m_IsTarget));
    }
};

// There are no paths that move it: it stays for its time, without the event.
class SkillDynamicPathPlayer : public MagicPlayer<SkillDynamicPathData> {
public:
    using MagicPlayer::MagicPlayer;

private:
    Magic* Make() override
    {
        if (const SkillRole* const caster = Caster())
            Managers::Magic()->CreateMagic(m_Data.magic, m_Data.duration, nullptr,
                                           caster->GetPosition() + m_Data.startpos);
        return nullptr;
    }
};

} // namespace

#define MADE_BY(Data, Player)                                                                                          \
    std::unique_ptr<EventPlayer> Data::CreatePlayer(SkillPlayer& owner) const                                          \
    {                                                                                                                  \
        return std::make_unique<Player>(*this, owner);                                                                 \
    }
MADE_BY(SkillEffectData, SkillEffectPlayer)
MADE_BY(SkillBulletData, SkillBulletPlayer)
MADE_BY(SkillChainData, SkillChainPlayer)
MADE_BY(SkillPathEffectData, SkillPathEffectPlayer)
MADE_BY(SkillDynamicPathData, SkillDynamicPathPlayer)
