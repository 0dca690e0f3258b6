// A login that goes on without the player: after a jump to another server, or when the account was still online. Kept
// here for the connection, which must not ask for the old session then.
#pragma once

#include <cstdint>

struct ReLogin {
    enum Mode : int {
        No,
        FromLogin, // by the login window or the real-name check
        InGame     // goes back to the role that was played
    };
    static inline int m_DoAutoReLogin = No;
    static inline bool m_DOJumpServer = false;   // to another area's servers
    static inline uint64_t m_SelcetRoleGUID = 0; // the role to enter then; 0 is none
};
