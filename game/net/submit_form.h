// Calls of server scripts: a script's name, a function's name and typed parameters. The game server decides in which of
// three forms it wants them: plain, with the answer to its last challenge, or scrambled.
//
//     SubmitForm form{.script_name = "bank", .function_name = "open"};
//     form.info.push_back(ProtocolTools::GetParmInfo("3"));
//     SendSubmitForm(std::move(form));
#pragma once

#include "game/protocol/codec.h"
#include "game/protocol/form_messages.h"

#include <array>
#include <cstdint>
#include <optional>

// False when a name is too long for a scrambled form. Without a connection the form is lost, as everything is.
bool SendSubmitForm(protocol::SubmitForm form);

// The same without sending it: the message that goes out.
protocol::AnyMessage PackSubmitForm(protocol::SubmitForm form);

// The numbers that both sides must have; they stand in ciphers.cfg.
struct FormNumbers {
    int32_t challengeModulus;
    uint64_t multiplier, increment, modulus;

    static FormNumbers Load();
    uint64_t Next(uint64_t value) const { return (value * multiplier + increment) % modulus; }
};

// The answer to the server's challenge, in a block of 32 bytes.
std::array<uint8_t, 32> AnswerFormChallenge(const std::array<uint8_t, 32>& challenge, int32_t modulus);

// `count` is the number of this form, from 1. None when a name has more than 256 bytes.
std::optional<protocol::SubmitForm4> ScrambleForm(const protocol::SubmitForm& form, uint64_t roleId, int32_t count,
                                                  const FormNumbers& numbers);
// What the server does with it. None when the form isn't from that role.
std::optional<protocol::SubmitForm> UnscrambleForm(protocol::SubmitForm4 form, uint64_t roleId, int32_t& count,
                                                   const FormNumbers& numbers);
