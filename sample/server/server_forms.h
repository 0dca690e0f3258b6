// How the sample server reads server forms, whichever way they come.
#pragma once

#include "game/protocol/codec.h"

#include <array>
#include <cstdint>
#include <string>

namespace sample {

// "bank.take(abc, -2)". Empty when the message is no form; what is wrong with one stands in "<…>". `challenge` is the
// last that the server sent, `role` the player's.
std::string ReadForm(const protocol::AnyMessage& message, uint64_t role, const std::array<uint8_t, 32>& challenge);

} // namespace sample
