// What a hostile server and a bad line do, so that the client can be tried with it. All of it comes from the random
// source: the same seed does the same.
#pragma once

#include "game/protocol/codec.h"

#include <vector>

namespace sample {

// Appends the frame of any message with any content, and gives its name. Much of it is about `role`.
std::string_view AppendRandomFrame(protocol::Buffer& out, protocol::u64 role);

// The frame as it comes over a bad line: with wrong bytes, without its end, or twice.
std::vector<protocol::u8> Damaged(protocol::Bytes frame);

} // namespace sample
