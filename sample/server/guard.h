// What guards the roles: the lock with a password of their own, and the night watch, who asks whether somebody is
// there.
#pragma once

#include "game/protocol/common_records.h"
#include "game/protocol/form_messages.h"
#include "sample/server/game_server.h"

#include <optional>
#include <string>

namespace sample {

struct Guard {
    // Shows eight lanterns, of which two burn.
    static void Ask(Client& client);
    // What the role's appearance says of its lock.
    static protocol::CUSTOM_INFO Marks(Client& client);
    // Whether the lock keeps the role's things where they are, so that this can't be done. Then it says so.
    static bool Forbids(Client& client, const protocol::Layout& request);
    // The answer to a form of the lock, empty when it did what it should; none for other forms.
    static std::optional<std::string> Answer(Client& client, const std::string& script,
                                             const std::vector<protocol::PARAM_INFO>& values);
};

} // namespace sample
