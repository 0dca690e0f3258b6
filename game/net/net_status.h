// How far a connection is: of the game, of an address under test, of a side session.
#pragma once

enum NetStatus {
    NETSTATE_INI,
    NETSTATE_CONNECTING,
    NETSTATE_CONNECTFAILED,
    NETSTATE_RUN,
    NETSTATE_TESTING,
    NETSTATE_TEST_SUCESS,
    NETSTATE_TEST_FAILED,
};
