// What the player says without typing, as he has set it: words that repeat, and an answer to private lines. Whom he
// doesn't want to hear is decided here too.
#pragma once

#include "game/base/owner.h"

#include <cstdint>
#include <string>
#include <string_view>

struct ChatRecord;

class ChatHabits {
public:
    void Tick(); // once a second
    static void Answer(const ChatRecord& record);
    static bool IsUnwanted(const ChatRecord& record);

private:
    static inline Owned<Owner::Role, int64_t> m_LastAutoChatTime; // of a text or an answer, in UTC milliseconds
    int m_LastAutoChatIdx = 0;
};
