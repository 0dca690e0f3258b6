// Bridges between the older and the newer forms of what the servers send.
#pragma once

#include "game/protocol/common_records.h"
#include "game/protocol/item_records.h"
#include "game/protocol/role_records.h"

#include <concepts>
#include <string_view>

namespace pb::ClientDB {
class ROLE_BRIEF_INFO;
}

namespace protocol {

class ProtocolTools {
public:
    // From here on every message that has a newer form reaches the handlers of that form, whichever of the two arrives.
    // Those with handlers of their own go only there. Once, when all handlers are registered.
    static void AcceptOldForms();

    // Equipment gets its 64-bit record, and so does an item without extension bytes; other extensions stay as they are.
    static void ItemInfoTo64(const ITEM_INFO& from, ITEM_INFO_64& to);

    // Copies an older form into its newer one, items included. `to` may hold an earlier message.
    static void To64(const Layout& from, const void* source, const Layout& to, void* target);
    template <class From, class To>
    static void To64(const From& from, To& to)
    {
        To64(From::kLayout, &from, To::kLayout, &to);
    }

    // A role of the login server's list, in whichever form it came.
    static ROLE_INFO_LOCAL ROLE_BRIEF_INFO_to_ROLE_INFO_LOCAL(const ROLE_BRIEF_INFO& from);
    static ROLE_INFO_LOCAL ROLE_BRIEF_INFO_to_ROLE_INFO_LOCAL(const pb::ClientDB::ROLE_BRIEF_INFO& from);

    // A parameter of a server form.
    template <std::integral Number>
    static PARAM_INFO GetParmInfo(Number value)
    {
        constexpr u8 width = sizeof(Number) == 1 ? 1 : sizeof(Number) == 2 ? 3 : sizeof(Number) == 4 ? 5 : 7;
        return Parameter(width + std::unsigned_integral<Number>, &value, sizeof value);
    }
    static PARAM_INFO GetParmInfo(std::string_view text);

private:
    static PARAM_INFO Parameter(u8 type, const void* data, size_t size);
};

} // namespace protocol
