// What the player says without typing: his lines again and again, and an answer for who writes to him meanwhile. The
// settings' chat page has the words.
#pragma once

#include "game/base/door.h"
#include "game/base/singleton.h"

#include <cstdint>
#include <string>

class AutoChat : public Singleton<AutoChat> {
public:
    // Once a second, while the chat is open.
    void AutoChatProc();
    void AutoReplyProc(const std::string& sender);

    static inline Door<bool(const std::string& name)> IsInFriendList{"the list of friends"};

private:
    static int64_t Now(); // milliseconds

    int64_t m_LastAutoChatTime = 0; // of a line or an answer
    int m_LastAutoChatIdx = 0;
};
