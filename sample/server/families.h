// Families, as other features of the server see them.
#pragma once

#include "game/protocol/appearance_messages.h"
#include "game/protocol/common_records.h"
#include "sample/server/game_server.h"

#include <string>
#include <vector>

namespace sample {

struct Families {
    static std::string NameFor(GameServer& server, uint64_t role); // empty without one
    static bool AreTogether(Client& one, Client& other);           // also one with himself, when he has a family
    // Somebody who only strolls about wears its name: the first one leads it.
    static void Enlist(GameServer& server, const protocol::PlayerAppearNtf64& stroller);
    // The forms of the script "行会", and those that declare war. False for other forms.
    static bool Answer(Client& client, const std::string& script, const std::string& function,
                       const std::vector<protocol::PARAM_INFO>& values);
};

} // namespace sample
