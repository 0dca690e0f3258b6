// Who may log in to the sample world, and the roles that everybody has.
#pragma once

#include "game/protocol/role_records.h"
#include "sample/server/kept_records.h"

#include <string>
#include <string_view>

namespace protocol {
// clang-format off

// `digest` is what stands for the password: 16 bytes, or none when any password will do.
RECORD(SampleAccount, (u32,user_id)(secret<64>,digest)(u64,last_role)(u8,rolenum)(ROLE_BRIEF_INFO,roles,rolenum))

// Lets its account in without a password; kept by what it says.
RECORD(SampleToken, (str<64>,account))

// clang-format on
} // namespace protocol

namespace sample {

struct Accounts {
    static constexpr size_t kMostRoles = 4;

    // Capitals don't count in an account's name.
    static std::string KeyOf(std::string_view name);
    // Null when nobody has it.
    static protocol::SampleAccount* Find(KeptRecords& kept, std::string_view name);
    // Whether anybody has a password; else everybody gets in.
    static bool AreClosed(KeptRecords& kept);

    static void Register(KeptRecords& kept, std::string_view name, std::string_view password);
    // The account's record, made when there is none.
    static protocol::SampleAccount& Open(KeptRecords& kept, std::string_view name);
    // What the game's own account service gives to whoever has proved himself to it.
    static std::string GiveToken(KeptRecords& kept, std::string_view name);
    static bool IsToken(KeptRecords& kept, std::string_view name, std::string_view token);

    // With a number of its own unless it has one. A role that is there already stays as it is.
    static protocol::ROLE_BRIEF_INFO& AddRole(KeptRecords& kept, std::string_view account,
                                              protocol::ROLE_BRIEF_INFO role);
};

// Puts a failure into an answer; ERR_OK is none.
void SetFault(int32_t& errcode, std::string& errmsg, int32_t code);
template <class Ack>
void SetFault(Ack& ack, int32_t code)
{
    SetFault(ack.errcode, ack.errmsg, code);
}

} // namespace sample
