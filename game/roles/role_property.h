// What the servers say about one role.
#pragma once

#include "game/protocol/game_codes.h"

#include <array>
#include <cstdint>
#include <string>

struct CRoleProperty {
    uint64_t RoleID = 0;
    std::string roleName;
    std::array<int64_t, protocol::role_attr_max> Property{};       // by role_attr
    std::array<int64_t, protocol::role_attr_ext_max> Property64{}; // by role_attr_ext

    void Clear() // the numbers; the rest comes anew with the next one
    {
        Property = {};
        Property64 = {};
    }
};
