// Who is told when the player's numbers change, and when a skill begins to cool down.
#pragma once

#include "game/base/observer.h"
#include "game/base/singleton.h"

#include <cstdint>

class RolePropertyObsever : public Observer<RolePropertyObsever> {
public:
    virtual ~RolePropertyObsever() = default;
    virtual void UpdataRoleProperty() = 0;
    virtual void UpdataHeroProperty() {}
};

class GameDataObsever : public Singleton<GameDataObsever> {
public:
    void RolePropertyUpdata()
    {
        RolePropertyObsever::TellAll([](RolePropertyObsever& observer) { observer.UpdataRoleProperty(); });
    }
    void HeroPropertyUpdata()
    {
        RolePropertyObsever::TellAll([](RolePropertyObsever& observer) { observer.UpdataHeroProperty(); });
    }

    // The slots of the skill, of those that cool down with it, and of items that use it show how long it takes; so many
    // milliseconds have gone by.
    void CDTimeNotify(uint16_t skill, uint32_t elapsed);
};
