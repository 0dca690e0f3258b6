// Who is told when the player's numbers change, and when a skill begins to cool down.
#pragma once

#include "game/base/observer.h"
#include "game/base/singleton.h"

#include <cstdint>
<<<<<<< HEAD
=======
#include <utility>
#include <vector>
    >>>>>>> crowds

    class RolePropertyObsever : public Observer<RolePropertyObsever> {
public:
    virtual ~RolePropertyObsever() = default;
    virtual void UpdataRoleProperty() = 0;
    virtual void UpdataHeroProperty() {}

protected:
    // For those who look later, at all of it: until then they aren't told again.
    void NoteNews()
    {
        m_hasNews = true;
    }
    bool TakeNews();

private:
    friend class GameDataObsever;
    bool m_hasNews = false;
};

class GameDataObsever : public Singleton<GameDataObsever> {
public:
    void RolePropertyUpdata()
    {
<<<<<<< HEAD
        RolePropertyObsever::TellAll([](RolePropertyObsever& observer) { observer.UpdataRoleProperty(); });
    }
    void HeroPropertyUpdata()
    {
        RolePropertyObsever::TellAll([](RolePropertyObsever& observer) { observer.UpdataHeroProperty(); });
    }
=======
        if (!m_allKnow) // servers may send a thousand numbers in a frame
            TellOfRole();
    }
    void HeroPropertyUpdata();
>>>>>>> crowds

    // The slots of the skill, of those that cool down with it, and of items that use it show how long it takes; so many
    // milliseconds have gone by.
    void CDTimeNotify(uint16_t skill, uint32_t elapsed);
<<<<<<< HEAD
=======

private:
    friend class RolePropertyObsever;
    void TellOfRole();
    template <class Call>
    void Tell(Call call);

    std::vector<RolePropertyObsever*> m_observers; // none where one has left while all are told
    int m_telling = 0;
    bool m_allKnow = false; // that there is news, and none has looked since
>>>>>>> crowds
};

inline bool RolePropertyObsever::TakeNews()
{
    GameDataObsever::Instance().m_allKnow = false;
    return std::exchange(m_hasNews, false);
}
