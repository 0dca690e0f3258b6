// Writes what was said into a rich text, as the classic chat has it: "[队伍]小棠(Lv12) 走吧". Names are links, and what
// players write can't do anything.
#pragma once

#include "game/gui/controls/wnd_rich_edit.h"
#include "game/windows/social/chat_channels.h"

struct ChatLook {
    const ChatChannels::Colours* colours = &ChatChannels::window;
    bool isWhiteBack = false;
    bool fillsBack = false;    // channels have colours behind their texts
    bool forcesWhite = false;  // what players say is white
    bool showsChannel = false; // lines begin with its name
    const char* afterName = " ";
};

void WriteChatLine(RDWndRichEdit& box, const ChatRecord& record, const ChatLook& look);
// Faces, and nothing else of its own.
void PrepareChatBox(RDWndRichEdit& box);

// Whose name was pressed; 0 for none. What it answers is the player's name alone.
std::string PressedChatName(const RDWndRichEdit& box, int& type);
