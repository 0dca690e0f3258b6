// What is on the screen as long as the player is in the world. For now that is the chat.
#pragma once

#include "game/gui/wnd_base.h"

#include <string>

class GameMainInterface : public RDWndBase {
public:
    explicit GameMainInterface(const std::string& ID);
    RDWndBase* GetChatWindow() const { return m_chat.Get(); }

    bool OnSizeChangeParentM(RDWndBase* window) override;

private:
    void Place();

    WndRef m_chat;
};
