// The ways out of the world and back from the choice of roles. The main interface's commands and the scripts use them.
#pragma once

#include "game/base/door.h"

class LeaveGame {
public:
    // Ask first: a window of the game, or the scripts when they want to decide (ModifyQuiteGameMethod).
    static void QuiteGame();
    static void QuiteToLogin();

    static void DoQuiteGame();           // ends the program
    static void DoQuiteToLogin();        // to the choice of roles, when the server agrees
    static void DoQuiteToServerSelect(); // leaves the server
    static void DoBackToServerSelect();
    static void ClearPlatformAccount();

    // From the choice of roles: to another login, or to the servers when the account came from elsewhere.
    static void BackFromRoles();

    // While the game is being left under a launcher, scripts can't open web pages.
    static inline bool m_KwzCannotOpenUrl = false;

    static inline Door<void(bool quits)> CampaignLeft{"the window that asks before the game is left"};
    // What lies on the skill bar is kept by the server.
    static inline Door<void()> SaveSkillBar{"the skill bar"};

private:
    static void SayGoodBye(int exitType);
    static void EndWorld();
};
