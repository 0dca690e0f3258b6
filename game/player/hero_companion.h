// The hero companion, a second character that fights beside the player. The server leads it; the client shows it, lets
// it drink its potions, and sends it home when it is hurt.
#pragma once

#include "game/player/player_self.h"

class PlayerHeroCL : public PlayerSelf {
public:
    static PlayerHeroCL* Get(); // none without a hero

    eRoleType RoleType() const override { return eRoleType::PlayerHero; }
    void Init(uint64_t id) override;
    void Update() override;
    void OnDestroy() override;
    void LoadProtectSettingData() { m_HeroPotions.LoadProtectSettingData(); }
    void SetHeroState(int state) { m_ControlState = state; }

    using PlayerSelf::SendPkg;
    void SendPkg(const protocol::Layout& layout, const void* message) override; // in the hero's name
    void OnMoveAckNtf(int32_t x, int32_t y, int32_t moveType, bool forHero) override;
    void OnArrive() override { ::Player::OnArrive(); }
    void StopMove(bool immediate) override { ::Player::StopMove(immediate); }
    void MoveTo(::Tile tile, protocol::move_type moveType, int32_t distance, eMoveToAction action,
                uint64_t target) override
    {
        ::Player::MoveTo(tile, moveType, distance, action, target);
    }
    bool IsStayMove() const override { return false; }
    void BeAttack(uint64_t attacker, int64_t hp, int64_t mp, int32_t type, int32_t skill) override
    {
        ::Player::BeAttack(attacker, hp, mp, type, skill);
    }

protected:
    void OnNextPathIndex() override {}
    bool MayStepOn() const override { return true; }
    void UpdateState() override;
    void IdleProc() override { ::Player::IdleProc(); }
    void WalkProc() override;
    void RunProc() override;
    void RushProc() override { ::Player::RushProc(); }
    void AttackProc() override { ::Player::AttackProc(); }

private:
    class HeroProtection : public Protection {
    public:
        using Protection::Protection;
        void LoadProtectSettingData() override;
        void OnAppear(); // he isn't sent home at once
        void Update();

    protected:
        GameProtectSettingData* Settings() const override;
        bool UNPackItemByItemID(uint32_t item) override;
        bool SearchBag(const std::function<bool(const ItemGUIDataCL&)>& use) override;

    private:
        void BackHero(int index);
        void TellMissing(uint32_t item, bool isMana);

        std::optional<uint32_t> LAST_HINT_TICK, LAST_BACKHEROTICK; // game clock
        uint32_t m_HeroAppearTick = 0;
    };

    HeroProtection m_HeroPotions{*this};
    int m_ControlState = protocol::CLIENT_DUMMY_STATE_IDLE; // as the server has confirmed it
};
