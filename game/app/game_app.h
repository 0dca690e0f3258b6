// The application between the root of the update tree and the two halves of the client: the framework with its modules
// and the game with its managers. Main thread only.
#pragma once

#include "game/base/singleton.h"

class GameApp : public Singleton<GameApp> {
public:
    // From here on each frame runs the framework and the game.
    bool IsCreated() const { return m_created; }

    void StartUp();
    void Update();
    void StartUpGame();
    // Ends everything, in order. Nothing runs after it.
    void Release();

private:
    bool m_created = false;
    bool m_released = false;
};
