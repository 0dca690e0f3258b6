// Who is told when the player's numbers change, and when a skill begins to cool down.
#pragma once

#include "game/base/observer.h"
#include "game/base/singleton.h"

#include <cstdint>

class RolePropertyObsever : public Observer<RolePropertyObsever> {
public:
    RolePropertyObsever();
    virtual ~RolePropertyObsever() = default;
    virtual void UpdataRoleProperty() = 0;
    virtual void UpdataHeroProperty() {}

protected:
    // For those who look later, at all of it: until then they aren't told again.
    void NoteNews() { m_hasNews = true; }
    bool TakeNews();

private:
    friend class GameDataObsever;
    bool m_hasNews = false;
};

class GameDataObsever : public Singleton<GameDataObsever> {
public:
    void RolePropertyUpdata()
    {
        if (!m_allKnow) // servers may send a thousand numbers in a frame
            TellOfRole();
    }
    void HeroPropertyUpdata();

    // The slots of the skill, of those that cool down with it, and of items that use it show how long it takes; so many
    // milliseconds have gone by.
    void CDTimeNotify(uint16_t skill, uint32_t elapsed);

private:
    friend class RolePropertyObsever;
    void TellOfRole();

    bool m_allKnow = false; // that there is news, and none has looked since
};
