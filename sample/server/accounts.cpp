#include "game/protocol/error_codes.h"
#include "game/protocol/role_records.h"

#include "game/protocol/tables.h"

#include "sample/server/accounts.h"
#include "sample/server/identities.h"

#include <fmt/format.h>

#include <algorithm>

namespace sample {

using namespace protocol;

void Accounts::HandOver(KeptRecords& kept)
{
    kept.ForEach<SampleAccount>([&](const std::string& name, SampleAccount& account) {
        if (account.digest.empty())
            return;
        if (Identities::Find(*kept.World(), name).is_null()) {
            nlohmann::json person = Identities::Make(*kept.World(), name, "");
            std::string digits;
            for (const char byte : std::string_view(account.digest))
                digits += fmt::format("{:02x}", uint8_t(byte));
            person["digest"] = digits;
            Identities::Keep(*kept.World(), person);
        }
        account.digest = std::string();
    });
}

SampleAccount& Accounts::Open(KeptRecords& kept, std::string_view name)
{
    SampleAccount& account = kept.Of<SampleAccount>(Identities::KeyOf(name));
    if (!account.user_id) {
        u32 last = 0;
        kept.ForEach<SampleAccount>(
            [&](const std::string&, SampleAccount& other) { last = std::max(last, other.user_id); });
        account.user_id = last + 1;
    }
    return account;
}

ROLE_BRIEF_INFO& Accounts::AddRole(KeptRecords& kept, std::string_view account, ROLE_BRIEF_INFO role)
{
    u64 last = 1000;
    ROLE_BRIEF_INFO* same = nullptr;
    kept.ForEach<SampleAccount>([&](const std::string&, SampleAccount& other) {
        for (ROLE_BRIEF_INFO& known : other.roles) {
            last = std::max(last, known.guid);
            if (known.name == role.name)
                same = &known;
        }
    });
    if (same)
        return *same;
    if (!role.guid)
        role.guid = last + 1;
    return Open(kept, account).roles.emplace_back(std::move(role));
}

void SetFault(int32_t& errcode, std::string& errmsg, int32_t code)
{
    errcode = code;
    errmsg = CErrInfo::GetErrDesc(code);
}

} // namespace sample
