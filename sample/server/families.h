// Families, as other features of the server see them.
#pragma once

#include "game/protocol/common_records.h"
#include "sample/server/game_server.h"

#include <string>
#include <vector>

namespace sample {

struct Families {
    // The forms of the script "行会", and those that declare war. False for other forms.
    static bool Answer(Client& client, const std::string& script, const std::string& function,
                       const std::vector<protocol::PARAM_INFO>& values);
};

} // namespace sample
