// Makes, leads and ends all effects in the world. Whoever keeps one holds a MagicRef. Main thread only.
//
//     Magic* glow = Managers::Magic()->CreateTargetMagic(2001, role, role->GetPosition());
//     Managers::Magic()->DestroyMagic(glow);
//
// Answers none for an unknown id, one of another kind, a missing role, and on devices that draw nothing.
#pragma once

#include "game/framework/managers.h"
#include "game/skills/bullet_magic.h"
#include "game/skills/chain_magic.h"
#include "game/skills/magic.h"
#include "game/skills/path_magic.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

class MagicManager : public Manager {
public:
    // ---- Making. These stay however many there are, all others are the newest hundred.

    Magic* CreateMagic(int32_t id, float duration, engine::GameObject* parent, const glm::vec3& position);
    Magic* CreateMagic(std::string_view prefab, float duration, engine::GameObject* parent, const glm::vec3& position);
    Magic* AddMagicToRole(int32_t id, SkillRole* role); // and ends with it
    // On the ground, turned by so many degrees. They answer the effect's number, 0 for none.
    uint64_t AddMagicToPoint(int32_t id, const glm::vec3& point);
    uint64_t AddMagicToPoint(int32_t id, const glm::vec3& point, float angle);
    // At so many thousandths of a unit in a second.
    Magic* AddMagicFromPointAToB(int32_t id, const glm::vec3& from, const glm::vec3& to, int32_t speed);

    // ---- These don't

    Magic* CreateAvatarMagic(const MagicCfg* cfg, float duration, engine::GameObject* parent,
                             const glm::vec3& position); // in windows
    Magic* CreateTargetMagic(int32_t id, SkillRole* role, const glm::vec3& point);
    Magic* CreateTargetMagic(const std::shared_ptr<const TargetMagicCfg>& cfg, SkillRole* role, const glm::vec3& point);
    BulletMagic* CreateBulletMagic(const std::shared_ptr<const BulletMagicCfg>& cfg, SkillRole* start, SkillRole* end,
                                   const glm::vec3& point);
    PathMagic* CreatePathMagic(const PathMagicCfg* cfg, int32_t pathIndex, SkillRole* start);
    ChainMagic* CreateChainMagic(const ChainMagicCfg* cfg, SkillRole* start, SkillRole* end);

    // ---- Ending

    void DestroyMagic(Magic* magic); // none is none
    void DestroyMagic(uint64_t number) { DestroyMagic(GetMagicByID(number)); }
    void DelMagicFromPoint(int32_t id, float x, float z); // one at most
    void DelMagicFromRole(int32_t id, uint64_t role);     // one at most
    void DestroyAllMagices();
    void OnExitGame() { DestroyAllMagices(); }

    // ---- Asking

    Magic* GetMagicByID(uint64_t number) const;
    Magic* FindMagicByObj(const engine::GameObject* object) const; // that the object belongs to
    bool Exist(const Magic* magic) const;
    const std::vector<NodeRef<Magic>>& Magices() const { return m_Magices; } // oldest first
    void UpdateHeight();                                                     // the ground has come
    void SetTargetLoading(uint64_t role);                                    // it gets another body
    // Whether roles show what their buffs look like.
    bool GetBuffMagicVisible() const { return m_BuffMagicVisible; }
    void SetBuffMagicVisible(bool on) { m_BuffMagicVisible = on; }

protected:
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    template <class T>
    T* Add(const NodeRef<T>& magic, bool persistent = false);

    std::vector<NodeRef<Magic>> m_Magices;
    size_t m_MagicMaxNum = 100;
    bool m_BuffMagicVisible = true;
};
