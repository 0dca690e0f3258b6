// A talk with one friend in a window of its own, with all that was said before. Its record button opens a list of that
// beside it.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/gui/wnd_ref.h"
#include "game/stores/friend_data.h"

#include <string>

class FriendChatRecordWnd;

class FriendChatWnd : public GameWindow, private FriendTalk {
public:
    explicit FriendChatWnd(const std::string& friendName);

    void SendChatMessage();
    void CloseM() override;

private:
    void AddChatContent(const std::string& sender, const std::string& text) override;
    void UpdateUI(const FriendDetailData& detail) override;
    void CloseTalk() override { CloseM(); }
    void ChatRecordBtn_OnLButtonUp();

    RefTo<FriendChatRecordWnd> m_pChatRecordWnd;
};

class FriendChatRecordWnd : public GameWindow {
public:
    FriendChatRecordWnd(RDWndBase& talk, const std::string& friendName);
};
