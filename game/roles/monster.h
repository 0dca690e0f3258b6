// Monsters, and the servants among them, which follow a player. What one looks and sounds like stands in the table of
// its kind.
#pragma once

#include "game/roles/role.h"

#include <string>
#include <unordered_map>

struct MonsterDB;

class Monster : public Role {
public:
    uint32_t m_TemplateID = 0;
    int32_t m_MonsterLevel = 0; // that the server sent
    std::string m_CustomMonsterName;
    bool m_UseEntityLevel = false; // the server's level counts, not the table's
    bool m_ShowHpText = true;
    bool m_IgnoreUniformAvatar = false; // it keeps its own shape when all others look alike
    uint32_t m_RoleDieTick = 0;         // game clock

    eRoleType RoleType() const override { return eRoleType::Monster; }
    virtual void SetTemplateID(uint32_t id);
    const MonsterDB* GetMonsterDB() const;
    std::string GetMonsterName(bool removeLineBreaks = false) const;
    uint32_t GetMonsterLevel() const;

    void SetCustomModel(uint32_t model); // in place of its kind's; 0 is that again

    void SetMasterName(std::string_view name) { m_MasterName = name; }
    std::string GetMasterName() const override { return m_MasterName; }
    uint64_t GetMasterGuid() const override { return m_MasterGuid; }
    bool HasMaster() const override { return m_MasterGuid || !m_MasterName.empty(); }
    bool IsMyServant() const override;
    Role* Master() const; // when he is in view

    bool CanSelect() const override { return m_CanSelect; }
    bool IsHightLightSpriteWhenSelected() const override;
    virtual bool SelectCanTalk() const;

    void Init(uint64_t id) override;
    void Update() override;
    void OnMoveAckNtf(int32_t x, int32_t y, int32_t moveType, bool forHero) override;
    void Die() override;
    void OnRoleDie() override;
    void OnDeleteRole(); // it goes when its death was seen
    void UseSkill(const SkillDB* skill, const glm::vec3& point, const std::vector<uint64_t>& targets,
                  const SkillCast& use = {}) override;
    void BeAttack(uint64_t attacker, int64_t hp, int64_t mp, int32_t type, int32_t skill) override;
    void PlayRoleSound(RoleState state);
    void UpdateModelScale() override;
    void SetStaticShadow(bool on) override;

    void Render(bool show) override;
    RDColor GetNameColor();

    // ---- So that automatic fighters leave alone what others fight already

    void SetAttackPlayerMap(uint64_t attacker);
    bool IsAttackByOtherPlayer() const;

protected:
    void UpdateAvatarBuffProperty() override;
    void UpdateAvatarPart() override;
    void UpdateState() override;
    void UpdateDieEffect() override;
    bool IsAtLeisure() const override { return m_AttackPlayerMap.empty(); }
    bool ShowsBody() const override { return !IsDead || (m_ShowDieBody && CorpseStays()); }
    virtual void IdleProc();
    virtual void IdleProc2() {}
    int32_t m_BubbleOffsetY = 0; // of what it says, as the scripts want it

private:
    void MoveProc();
    void DamageProc();
    void DieProc();
    void UpdateAttackPlayerMap();
    bool CorpseStays() const;
    uint32_t OwnModel() const; // without buffs

    uint32_t m_CustomModel = 0;

    std::string m_MasterName;
    bool m_CanSelect = true;
    int32_t m_MaxAttackPlayer = 1;
    struct {
        int32_t level = -1; // none was asked for yet
        RDColor color;
    } m_LevelColor;
    std::unordered_map<uint64_t, uint32_t> m_AttackPlayerMap; // player and the clock of his last hit
};
