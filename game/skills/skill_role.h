// A role as skills and effects know it: where it stands and looks, its body with the bones that effects hang on, and
// the timelines of the skills that it shows. Main thread only.
//
//     caster.UseSkillEffect(10100, point, {target});   // steps with each UpdateSkill, ends by itself
#pragma once

#include "game/base/door.h"
#include "game/framework/go_node.h"
#include "game/models/animation_type.h"
#include "game/models/avatar.h"
#include "game/scene/tile.h"
#include "game/util/values/custom_map.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Magic;
class SkillPlayer;

// A role that may have gone meanwhile, or whose object may be another's by now.
template <class T>
class RoleHandle {
public:
    RoleHandle() = default;
    RoleHandle(T* role) : m_Role(role), m_Id(role ? role->GetID() : 0) {}

    T* Get() const { return m_Role && m_Role->GetID() == m_Id && m_Id ? m_Role.Get() : nullptr; }
    T* operator->() const { return Get(); }
    explicit operator bool() const { return Get(); }
    uint64_t Id() const { return m_Id; }

private:
    engine::Ref<T> m_Role;
    uint64_t m_Id = 0;
};

// An effect that may have ended meanwhile, or that may be in use for something else by now.
class MagicRef {
public:
    MagicRef() = default;
    MagicRef(Magic* magic);

    Magic* Get() const;
    Magic* operator->() const { return Get(); }
    explicit operator bool() const { return Get(); }
    uint64_t Id() const { return m_Id; }

private:
    engine::Ref<Magic> m_Magic;
    uint64_t m_Id = 0;
};

class SkillRole : public GONode {
public:
    SkillRole();
    ~SkillRole() override;

    // Among all roles in view, by id.
    static inline Door<SkillRole*(uint64_t id)> Find{"finding the roles that skills aim at"};
    // None outside the world.
    static inline Door<SkillRole*()> Self{"the player's own role among those of skills"};

    virtual uint64_t GetID() const = 0; // 0 for one that is in no use

    // ---- What skills ask of a role

    virtual Avatar* RoleAvatar() const = 0;
    virtual Avatar* MountAvatar() const { return nullptr; }
    virtual bool RoleOnHorse() const { return false; }
    virtual bool IsAvatarLoading() const { return false; }
    virtual bool IsModelHidden() const { return false; }
    virtual glm::vec3 GetBonePos(std::string_view bone) const = 0; // the role's place for an empty name
    virtual float GetColliderHeight() const { return 2; }
    virtual Tile GetCurGridPos() const = 0;
    virtual eDirection8 GetDir() const { return eDirection8::Up; }
    virtual int32_t Gender() const { return 0; }
    virtual bool IsAlive() const { return true; }
    virtual bool IsItem() const { return false; }
    virtual bool IsPlayerSelf() const { return false; }
    virtual bool IsMyServant() const { return false; }
    virtual std::string GetMasterName() const { return {}; }
    virtual uint64_t GetMasterGuid() const { return 0; }
    virtual bool ShowsSkillEffects() const { return true; } // the player may not want them

    virtual void Hide(bool hide) { SetActive(!hide); } // for a while; each shows it again
    virtual void SetCurAction(ACTION action) = 0;
    virtual bool PlayAnimation(ACTION action, float speed = 1, float start = 0,
                               eAniamtionWrapMode wrap = eAniamtionWrapMode::Default) = 0;
    virtual bool IsPlayingAnim(ACTION action) const = 0;
    virtual float GetAnimationLength(ACTION action) const = 0; // seconds

    // ---- The skills that it shows, oldest first

    const std::vector<std::shared_ptr<SkillPlayer>>& SkillPlayers() const { return m_SkillPlayers; }
    // The one that began last, or none.
    SkillPlayer* NewestSkill() const;

    // None when nobody knows the effect. `map` has values of this one use.
    SkillPlayer* UseSkillEffect(int32_t effectId, const glm::vec3& point, const std::vector<uint64_t>& targets,
                                std::shared_ptr<CustomMap> map = nullptr, uint64_t refTarget = 0, float speed = 1);
    SkillPlayer* UseSkillEffect(int32_t effectId) { return UseSkillEffect(effectId, GetPosition(), {}); }
    void UpdateSkill();                     // in each frame of its life
    void StopSkillEffect(int32_t effectId); // only the oldest of them
    bool HasSkillEffect(int32_t effectId) const;
    void ClearSkillEffect();

    // ---- Effects that go with it

    void SetBindMagic(Magic* magic);
    void DestroyBindMagic();

private:
    bool ShakesCamera() const; // the player's own skills do, and those of his servants

    std::vector<std::shared_ptr<SkillPlayer>> m_SkillPlayers;
    std::vector<MagicRef> m_BindMagicList;
};

using SkillRoleRef = RoleHandle<SkillRole>;
