// What is on the screen as long as the player is in the world. For now that is the chat.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/windows/social/chat_window.h"

#include <string>

class GameMainInterface : public RDWndBase {
public:
    explicit GameMainInterface(const std::string& ID);
    ChatWindow* GetChatWindow() const { return m_chat.Get(); }

    bool OnSizeChangeParentM(RDWndBase* window) override;

private:
    void Place();

    RefTo<ChatWindow> m_chat;
};
