// Carries the player through his quests without taps: a while after something has happened, the quest that he follows
// is pressed for him, or the button of the person's dialog. The list of quests beside the world does it while it is
// open.
#pragma once

#include "game/base/owner.h"

#include <cstdint>

class AutoQuest : public OwnedStore<AutoQuest, Owner::Role> {
public:
    enum Status : int { Standby, Quest, ClickLeftTask, Battle }; // as scripts give it

    void ChangeStatus(int status);
    void Rest() { m_Status = Standby; }
    bool IsAutoQuesting() const { return m_Status == Quest || m_Status == ClickLeftTask; }
    // That is what comes next, and the player has had time to do it himself.
    bool IsDue(Status status) const;

private:
    int m_Status = Standby;
    uint32_t m_ChangeStateTick = 0;                               // game clock
    uint32_t m_TaskStandWaitTick = 10'000, m_TaskWaitTick = 5000; // milliseconds
};
