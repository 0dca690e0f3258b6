// What belongs to each channel of the chat wherever it is shown: its name, its mark in front of a typed line, its
// colours.
#pragma once

#include "game/gui/gui_types.h"
#include "game/stores/chat_data.h"

#include <array>
#include <string>
#include <string_view>

struct ChatChannel {
    const char *name, *nameGlobal; // the scripts' own name for it
    const char* mark;
    int limit; // width of a typed line
    int64_t image;
    const char* colour; // of its name
};

class ChatChannels {
public:
    static const ChatChannel& Of(int channel);
    // "[附近]" with its colour; empty for a channel without a name.
    static std::string Tag(int channel);
    static std::string SystemTag();
    static std::string Name(int channel);
    // By how a typed line begins. Channels that aren't there count as the map's.
    static int ChannelOf(std::string_view typed);
    // Whether there is such a channel on this server.
    static bool IsThere(int channel);

    struct Colours {
        std::array<RDColor, E_CHAT_COUT> text, fill;
        uint32_t ownPrivate = 0, ownPrivateFill = 0, otherPrivate = 0, otherPrivateFill = 0; // 0: the built-in ones
        Colours();
    };
    static inline Colours window, collapsed;
    // Those that the window has by itself.
    static void InitChannelTextColor(bool isWhiteBack, bool fillsBack);
};
