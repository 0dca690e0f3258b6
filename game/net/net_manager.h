// The manager of the connections as the player sees them: connecting to the chosen server, coming back when the line
// was cut, leaving, and the controller of a cloud device.
#pragma once

#include "game/base/door.h"
#include "game/framework/managers.h"

#include <optional>
#include <string>
#include <string_view>

class BaseMessage;

class NetManager : public Manager {
public:
    // To the servers of the server list, or of the area that the player jumps to. Without any nothing happens.
    void ConnectToServer();
    void TestInitialize(std::string_view = {}) { ConnectToServer(); }
    // The next connection is to the player's own area again.
    void NetInit();
    // At the player's own will: the servers are told, and nobody tries to come back.
    void Disconnect();
    // Once more after the line was cut.
    void DoReconnet();
    // The server has taken the player back: the next cut is a new one.
    void ForgetCut();

    // What the player is told of the connection. A new box takes the place of the one before.
    enum class Notice {
        KickedOff,    // then back to the choice of servers
        Retry,        // whether to try again
        Merged,       // the server is closed or has become another one: the game ends
        ClockTrouble, // until it is over
    };
    static inline Door<void(Notice)> ShowNotice{"boxes about the connection"};
    static inline Door<void()> CloseNetMessageBox{"boxes about the connection"};

    // Tells the cloud device's controller how the client is. Elsewhere these do nothing.
    void CloudReport(int state, std::string_view text, std::string_view addition = {});
    void CloudLog(std::string_view text);
    void CloudDisconnect();

protected:
    bool OnInitialization() override;
    void OnRelease() override;

private:
    void OnConnectedMessage(const BaseMessage&);
    void OnDisconnectedMessage(const BaseMessage&);
    void OnNoNetMessage(const BaseMessage&);
    void OnTickErrorMessage(const BaseMessage&);
    void OnTickRecoveryMessage(const BaseMessage&);
    void SendExitReq();
    void SendReLoginReq();

    bool m_showTickError = true;         // once for each connection
    bool m_InitiativeDisconnect = false; // the client itself has closed it
};

// What the web says of a server that doesn't answer: whether it goes on under another number, or not at all.
bool IsMergedServer(std::string_view answer, int areaId);
