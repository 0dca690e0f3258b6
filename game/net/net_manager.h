// The manager of the connections as the player sees them: losing the server, coming back, and the controller of a cloud
// device.
#pragma once

#include "game/framework/managers.h"

#include <string_view>

class NetManager : public Manager {
public:
    // Tells the cloud device's controller how the client is.
    void CloudReport(int state, std::string_view text, std::string_view addition = {});
    void CloudLog(std::string_view text);
    void CloudDisconnect();
};
