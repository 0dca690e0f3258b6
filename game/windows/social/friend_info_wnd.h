// What the server tells of a player from the list of friends, beside that list. Details of anybody that arrive while it
// is open are shown.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/stores/friend_data.h"

#include <string>

class FriendInfoWnd : public GameWindow {
public:
    FriendInfoWnd(std::string playerName, RDWndBase* list);
    void UpdateUI(const FriendDetailData& detail);

private:
    template <class Call>
    void EndWith(const char* button, Call call);

    std::string m_PlayerName;
};
