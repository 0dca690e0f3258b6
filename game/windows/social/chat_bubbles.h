// Writes what was said into a rich text, as the new chat has it: each line has the speaker's head and name, and what he
// said in a bubble; the player's own lines stand on the right.
//
// The numbers of its layout are the box's user data, which the scripts set.
#pragma once

#include "game/gui/controls/wnd_rich_edit.h"
#include "game/stores/chat_data.h"

#include <functional>
#include <string>

// Whose head was pressed.
using HeadPressed = std::function<void(const std::string& name)>;
void WriteChatBubble(RDWndRichEdit& content, const ChatRecord& record, HeadPressed onHead);

// Presses what lies there in the content box. Answers the line that it belongs to, none where nothing can be pressed.
RDWndRichEdit* PressChatBubble(RDWndRichEdit& content, RDPoint point);
