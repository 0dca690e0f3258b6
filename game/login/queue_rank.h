// The place in the queue of a full server.
#pragma once

#include "game/login/login_window.h"

#include <cstdint>

class QueueRank : public LoginWindow {
public:
    explicit QueueRank(const std::string& ID);
    void SetRank(uint32_t rank);

private:
    void CanCelQueue();
};
