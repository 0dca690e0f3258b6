// What is on the screen as long as the player is in the world. For now that is the chat, and what the servers
// announce.
#pragma once

#include "game/gui/hud.h"

#include <string>

class GameMainInterface : public RDWndBase {
public:
    explicit GameMainInterface(const std::string& ID);
    bool OnSizeChangeParentM(RDWndBase* window) override;

private:
    void Place();
};
