// For controls that there are hundreds of, and that seldom change.
//
// One that has drawn all it shows, and in which nothing moves, may set this flag: the passes leave it out until
// something is set on it, but for each third time it is drawn. Then it looks for its news itself, and takes the flag
// away when there are any. It stands among the flags because those are at hand in the passes anyway; scripts don't see
// it.
#pragma once

#include <cstdint>

constexpr uint32_t flg_wndBase_rests = 0x80000;
