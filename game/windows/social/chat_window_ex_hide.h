// The newest lines of the chat while its window is put away. A touch beside their links is the scripts' to open it
// again.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/windows/social/chat_lines.h"

#include <string>

class ChatWindowEXHide : public GameWindow, private ChatView {
public:
    ChatWindowEXHide(const std::string& ID, RDWndBase* parent);

    void SetPrivateChatSenderPrefix(std::string words) { m_look.partnerPrefix = std::move(words); }
    void SetPrivateChatSenderSuffix(std::string words) { m_look.partnerSuffix = std::move(words); }

private:
    bool AddContent(const ChatRecordPtr& record, bool isNew) override;
    void ShowOnly(const std::vector<ChatRecordPtr>& records) override;
    void Write(const ChatRecord& record);
    void OnPressed();

    RefTo<RDWndRichEdit> m_content;
    ChatLook m_look;
};
