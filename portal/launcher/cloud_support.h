#pragma once

#include "portal/app/core/task.h"

namespace portal {

struct CloudSupport {
    bool server = false; // the server can be played on a cloud device
    bool device = false; // and the user has one for it
};

// Asked while a game loads. `stopsCloud`: the start takes the game over from a device, so there is one. Throws when the
// server can't be asked.
Task<CloudSupport> checkCloudSupport(qint64 gameServerId, bool is3D, bool stopsCloud);

} // namespace portal
