// The root of the update tree: everything that happens in a frame starts here. Main thread only.
#pragma once

#include "game/framework/node.h"

#include "engine/core/routine.h"

#include <cstdint>

namespace protocol {
struct ExitGSAck;
}

enum repair_type : int { repair_type_null, repair_type_normal, repair_type_ex, repair_type_bag };
enum destroy_type : int { destroy_type_null, destory_type_normal };

class GameClient : public SingletonNode<GameClient> {
public:
    bool DebugMode = false;
    // What the pointer does instead of acting.
    repair_type MouseRepair = repair_type_null;
    destroy_type MouseDestroy = destroy_type_null;
    bool isFastFunctionMouse = false;
    uint32_t UICursor = 1; // the cursor over a window

    uint32_t mCurrentUserID = 0;  // the account's, of the current login
    bool pauseProcessMsg = false; // the network's messages wait: out of focus, or a map is loading
    static inline bool pauseGame = false;
    bool m_InputFocus = false; // a text input has the keyboard
    bool m_EnableKeyInput = true;
    bool enableKeyInput() const { return m_EnableKeyInput && !m_InputFocus; }

    void Awake();
    void Start() override;
    void Update() override; // the frame
    void OnApplicationFocus(bool focus) override;
    void OnApplicationQuit() override; // says good-bye to the servers and releases everything

    // True in a frame in which the screen has another size than before.
    bool IsUpdateScreen() const { return m_UpdateScreen; }
    uint32_t GetCursorId(bool onUI) const;
    // With Control, Shift and Alt: F1 shows the scene's tiles, F2 the log, F9 asks whether to update the agent's files.
    void ProcessKeyInput();

    // Asks the engine to quit.
    bool Quit(float seconds);
    engine::Routine OnQuit(float seconds); // leaves the servers after that time
    void ExcuteQuit();                     // leaves the servers now
    bool IsExiting() const { return m_exiting; }
    // The game server's answer to leaving.
    void OnExitGame(const protocol::ExitGSAck& ack);

    // Back to the choice of servers or of roles, as the main interface does it.
    void ReturnLogin();
    void ReturnSelectRole();
    void UpdateAgentResource(); // asks whether to

private:
    void WatchScreen();
    void OnWidowSizeChange();
    void CheckConnect();
    void CheckServerKeepAlive();
    void SendExitGame();
    void SendLogout();

    int m_ScreenWidth = 0;
    int m_ScreenHeight = 0;
    bool m_UpdateScreen = true;
    bool m_exiting = false;
    double m_KeepAliveTimer = 0; // game time of the last one
    uint32_t m_lastCheck = 0;    // game clock
    uint32_t m_disconnectCount = 0;
};
