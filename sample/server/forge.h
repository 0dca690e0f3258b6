// What the smith and the ferryman do with the things that they are given.
#pragma once

#include "game/protocol/form_messages.h"
#include "sample/server/game_server.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace sample {

struct Forge {
    // False for a choice in a talk that has nothing to do with it.
    static bool Open(Client& client, std::string_view choice);
    // The answer to its forms, empty when the work is done; none for other forms.
    static std::optional<std::string> Answer(Client& client, const protocol::SubmitForm& form);
};

} // namespace sample
