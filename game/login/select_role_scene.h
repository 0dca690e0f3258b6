// The scene behind login and choice of roles: a stage on which one role at a time is shown. The windows for choosing
// and making roles stay hidden until it is there.
#pragma once

#include "game/base/singleton.h"

class SelectRoleSceneManager : public Singleton<SelectRoleSceneManager> {
public:
    void Show(); // the stage, and the open role window
    void Hide(); // for the choice of servers
    void Close();
    void Release(); // the world is entered

    void SetRole(int job, int gender);
    void SetShowIdle(bool showIdle) { m_ShowIdle = showIdle; } // models don't begin with their entrance

private:
    int m_Job = 0, m_Gender = 0; // what is shown
    bool m_ShowIdle = false;
};
