// The role that the user plays, from its entry into the world to its way out.
#pragma once

#include "game/base/door.h"
#include "game/player/skill_cool_downs.h"
#include "game/roles/player.h"
#include "game/scene/scene_player.h"
#include "game/stores/item_owner.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct ItemDB;

class PlayerSelf : public Player, public ItemOwner, public ScenePlayer {
public:
    static PlayerSelf* Get(); // none outside the world
    // What belongs to his stay in the world goes. His hot keys are kept on the server while there is a connection.
    static void Leave(bool isDisconnected = false);

    ~PlayerSelf() override;
    eRoleType RoleType() const override { return eRoleType::PlayerSelf; }
    void Init(uint64_t id) override;
    void OnDestroy() override;

    glm::vec3 ScenePosition() const override { return GetPosition(); }
    ::Tile SceneTile() const override { return RoleMove::Tile; }
    bool IsMoving() const override { return Role::IsMoving(); }
    bool IsAlive() const override { return ::Player::IsAlive(); }
    std::vector<::Tile> ScenePath() const override { return MovePath; }

    uint64_t GetID() const override { return DBID; }
    int64_t GetProperty(protocol::role_attr attribute) const override { return m_RoleProperty.Property[attribute]; }
    int64_t GetProperty(protocol::role_attr_ext attribute) const { return m_RoleProperty.Property64[attribute]; }

    // ---- Items

    bool IsInStall() const override { return GetInStallState(); }
    bool MayUseItems() const override { return m_RoleCanUseItem; }
    using ItemOwner::SendPkg;
    void SendPkg(const protocol::Layout& layout, const void* message) override;
    // True also when there is nothing to do, or when it has to wait for its skill.
    bool UseItem(uint64_t guid, bool tells = false) override;
    void PlayItemSound(int itemID, ITEMSOUNDTYPE sound) override;
    // The map has a list of what may not be used there.
    static bool ItemForbidInCurMap(uint16_t itemId);
    static bool ItemForbidInCurMap(std::string_view itemKeyName);
    static inline Door<std::string()> MapKeyName{"which map the player is on"};
    // Of an item that counts its uses.
    static bool CheckCountCanUse(uint16_t useCount, uint16_t needCount);

    bool m_ReadyToStall = false;
    uint64_t m_CurHeroGUID = 0; // 0 without a hero

    // ---- Skills

    using ::Player::UseSkill;
    void UseSkill(uint16_t skill) override;
    std::vector<uint16_t> m_PlayerSkillList; // by their ids
    SkillCoolDowns m_SkillCDs;
    std::optional<CoolDown> GetSkillCD(uint16_t skill) const override;
    uint32_t GetClientSkillCD(const SkillDB& skill) const override { return SkillCoolDowns::Length(skill, Faster()); }
    uint32_t GetClientSkillChainCD(const SkillDB& skill) const override
    {
        return SkillCoolDowns::ChainLength(skill, Faster());
    }
    // The skill was used: it rests from now on, and its slots show it.
    void SkillOnCD(uint16_t skill);
    void InitSkillCD(uint16_t skill, uint32_t left); // of a rest that began before

private:
    int64_t Faster() const { return GetProperty(protocol::role_spell_speed_pct); }
    bool PutOn(uint64_t guid, const ItemDB& row);
    void Apply(uint64_t guid, const ItemDB& row);

    int m_SpecEquimentItem[3] = {}; // things of which two are worn take turns
};
