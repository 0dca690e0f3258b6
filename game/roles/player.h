// A player's character, as others see it; the local player and the hero companion add to it what they do themselves.
#pragma once

#include "game/roles/player_names.h"
#include "game/roles/role.h"

#include <string>
#include <string_view>
#include <vector>

class UIBindToRole;

class Player : public Role, public PlayerNames {
public:
    static constexpr uint16_t GRAYNAME_BUFFID = 70;

    // ---- Who. The longer name may hold more in brackets.

    CustomMap m_CustomData; // what the server says of him besides
    std::string m_StallName;
    int32_t m_PrestigeData = 0; // for scripts that don't take the attribute
    uint32_t m_HairColorIdx = 0;

    // What the user doesn't want to see of anyone. All follow with their next step.
    static inline bool HIDE_HAT = false, HIDE_SHIELD = false;
    uint32_t GetHairStyle() const override; // a hat, or the hair that it covers
    uint32_t GetRealHair() const;

    eRoleType RoleType() const override { return eRoleType::Player; }
    std::string GetMasterName() const override { return m_RoleProperty.master_name; }
    bool IsGrayName() const { return HasBuff(GRAYNAME_BUFFID); }
    int64_t GetRoleCamp() const { return m_RoleProperty.Property[protocol::role_camp]; }
    bool AllowSelectCorpse() const override;
    bool IsHightLightSpriteWhenSelected() const override;

    // "阿澈(小棠的英雄)" is 阿澈, whose master is 小棠.
    void SetName(std::string_view name) override;
    void SetCastleName(std::string_view castles);

    void Init(uint64_t id) override;
    void ResetParam() override;
    void Update() override;
    void OnDestroy() override;

    // All others look alike, as the player wants it.
    bool GetUniformState() const;

    // Replaces what is known of him.
    void UpdateAppearData(const CRoleProperty& record);
    void RefreshAvatarList(); // what he has to wear now is seen

    // ---- What the server says

    bool SetCurStatus(RoleState state) override;
    // One tile of a walk takes twice as long as one of a run.
    virtual void SetPlayerWalk(bool walks);
    int32_t m_CurPlayerMoveSpeed = 10000; // milliseconds for a tile
    void OnMoveAckNtf(int32_t x, int32_t y, int32_t moveType, bool forHero) override;
    virtual void OnMoveFaild(int32_t x, int32_t y, bool wasRush);
    void SetClientRushState(uint32_t tick)
    {
        m_ClientRushStateTick = tick;
        m_Pace = Busy;
    }
    void SetInStallState(bool on);
    void StartToStall();
    bool GetInStallState() const { return m_InStall; }
    // A blow of two: each strikes after a while of his own, at the place when there is nobody.
    void ReadyToJoinHit(int32_t skill, std::vector<uint64_t> targets, int32_t delay, ::Tile place = ::Tile::invalid);
    bool HasJoinHit() const { return m_JoinHit.skill != 0; }

    void BeAttack(uint64_t attacker, int64_t hp, int64_t mp, int32_t type, int32_t skill) override;
    void PlayPlayerSound(RoleState state, uint64_t attacker, int32_t skill);

    // ---- Whom he attacks

    void SetAttacObj(Role* role) { m_pAttObj = role; }
    Role* GetAttacRole() const { return m_pAttObj.Get(); }
    virtual void ClearAttacObj() { m_pAttObj = {}; }
    virtual void ClearAllAttacObject() { ClearAttacObj(); } // and whom spells are locked on

    // ---- Over his head

    void Render(bool show) override;
    void PlayerUpdataNameColor();
    bool IsShowTitleInSetting() const;
    bool IsShowHp() const;
    bool OnStallTitleClick() const; // the pointer is on the name of his stall
    UIBindToRole& BoundItems();     // bars of the scripts

protected:
    RolePlate& Plate() override;
    std::string OnBadKeyWord(std::string_view text) const override;
    void UpdateAvatarBuffProperty() override;
    void UpdateAvatarPart() override;
    bool IsAtLeisure() const override { return RoleType() == eRoleType::Player && m_ClientRushStateTick == 0; }
    void UpdateState() override;
    void OnAvatarPrepared() override;
    virtual void IdleProc();
    virtual void WalkProc();
    virtual void RunProc();
    virtual void AttackProc();
    virtual void DamageProc();
    virtual void DieProc();
    virtual void RushProc();
    virtual void JoinHitPorc();
    bool UseStandActionOnHourse() const; // the mount carries him on his feet

private:
    void BeginStay();
    AvatarParts PartsToWear() const;
    void DoPlayerRash(::Tile tile);
    void SitBehindStall();
    void DropStall();
    ACTION OnFootOr(ACTION onFoot, ACTION riding) const;

    void UpdateTeamColor();

    RoleRef m_pAttObj;
    bool m_IsWarColor = false;
    bool mHideHat = false, mHideShield = false; // as it is dressed now
    uint32_t m_ClientRushStateTick = 0;         // game clock; 0 for none
    bool m_InStall = false;
    NodeRef<Avatar> m_Stall; // in his body's place
    struct JoinHit {
        int32_t skill = 0;
        std::vector<uint64_t> targets;
        uint32_t startTick = 0;
        int32_t delay = 0;
        ::Tile place = ::Tile::invalid;
    } m_JoinHit;
};
