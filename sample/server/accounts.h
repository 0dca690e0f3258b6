// The roles that everybody has in the sample world. Who somebody is stands in identities.h.
#pragma once

#include "game/protocol/role_records.h"
#include "sample/server/kept_records.h"

#include <string>
#include <string_view>

namespace protocol {
// clang-format off

// `digest` stood for the password in older worlds, which also had the next two.
RECORD(SampleAccount, (u32,user_id)(secret<64>,digest)(u64,last_role)(u8,rolenum)(ROLE_BRIEF_INFO,roles,rolenum))
RECORD(SampleToken, (str<64>,account))
RECORD(SamplePhone, (str<64>,account))

// clang-format on
} // namespace protocol

namespace sample {

struct Accounts {
    static constexpr size_t kMostRoles = 4;

    // The passwords of older worlds go where the others are.
    static void HandOver(KeptRecords& kept);
    // The account's record, made when there is none.
    static protocol::SampleAccount& Open(KeptRecords& kept, std::string_view name);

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
