// All messages and records of the program, by name and by number.
#pragma once

#include "game/protocol/layout.h"

#include <string_view>
#include <vector>

namespace protocol {

class Registry {
public:
    // Null when there is none.
    static const Layout* Find(u16 module, u16 protocol);
    static const Layout* Find(std::string_view name);

    // Messages by module and protocol id.
    static std::vector<const Layout*> Messages();

    // Called by the tables themselves, before main. Ends the program when a name or number is taken.
    static bool Enter(const Layout& layout);
};

} // namespace protocol
