// What the player says: how often he may, how it goes to the servers, and what they can take.
#pragma once

#include "game/base/door.h"
#include "game/base/singleton.h"

#include <cstdint>
#include <string>
#include <string_view>

class ChatSending : public Singleton<ChatSending> {
public:
    // The servers take so many bytes. What is beyond is cut off, at a whole character and a whole code.
    static constexpr size_t kMostBytes = 255;
    static std::string CutForWire(std::string_view text);

    // With its marks and faces. Private talk needs a partner, and the own line is kept once it is sent. False when the
    // player must wait, who is told so, or when the line is down.
    bool Send(std::string text, int channel, const std::string& partner = {});

    // The chat's line begins a talk with him.
    static inline Door<void(const std::string& name)> StartPrivateChat{"private talk"};
    static inline Door<void(uint64_t item)> LinkItem{"links to items in the chat"}; // into the line that is typed

    // Between two lines, as the scripts say: below 1000 their numbers are seconds.
    void ReadIntervals();

private:
    bool MaySpeak(int channel);

    struct Pause {
        uint32_t length, last = 0; // milliseconds
    };
    Pause m_common{1000}, m_world{10000}, m_allServers{10000};
};
