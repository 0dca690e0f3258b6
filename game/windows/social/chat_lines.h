// Writes what was said into a rich text, as the classic chat has it: "[队伍]小棠(Lv12) 走吧". Names are links, and what
// players write can't do anything.
#pragma once

#include "game/gui/color_utility.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/windows/social/chat_channels.h"

struct ChatLook {
    const ChatChannels::Colours* colours = &ChatChannels::window;
    bool isNewStyle = false; // names without levels, with badges and without arrows
    bool isWhiteBack = false;
    bool fillsBack = false;    // channels have colours behind their texts
    bool forcesWhite = false;  // what players say is white
    bool showsChannel = false; // lines begin with its name
    const char* afterName = " ";
    // Around the partner's name in private lines of the new style: "你对:说". The suffix is for those that came.
    std::string partnerPrefix = {}, partnerSuffix = {};
    RDColor partnerColour = ColorUtility::COLOR_ORANGE; // of both
};

void WriteChatLine(RDWndRichEdit& box, const ChatRecord& record, const ChatLook& look);

// ---- Its parts

// Names are links that say whose they are.
void WriteChatName(RDWndRichEdit& box, std::string name, int type, const RDColor& colour);
// What a player said: his codes can't do anything, and forbidden words are masked.
void WriteChatText(RDWndRichEdit& box, std::string text, bool withColours);
std::string VipBadge(int level);
// Faces, and nothing else of its own.
void PrepareChatBox(RDWndRichEdit& box);

// Whose name was pressed; 0 for none. What it answers is the player's name alone.
std::string PressedChatName(const RDWndRichEdit& box, int& type);
