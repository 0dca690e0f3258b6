#include "game/protocol/error_codes.h"
#include "game/protocol/login_digest.h"
#include "game/protocol/role_records.h"

#include "game/protocol/tables.h"

#include "sample/server/accounts.h"

#include <fmt/format.h>

#include <algorithm>
#include <random>

namespace sample {

using namespace protocol;

std::string Accounts::KeyOf(std::string_view name)
{
    std::string key(name);
    std::transform(key.begin(), key.end(), key.begin(),
                   [](char letter) { return letter >= 'A' && letter <= 'Z' ? char(letter + 32) : letter; });
    return key;
}

SampleAccount* Accounts::Find(KeptRecords& kept, std::string_view name)
{
    SampleAccount* found = nullptr;
    const std::string lower = KeyOf(name);
    kept.ForEach<SampleAccount>([&](const std::string& owner, SampleAccount& account) {
        if (owner == lower)
            found = &account;
    });
    return found;
}

bool Accounts::AreClosed(KeptRecords& kept)
{
    bool areClosed = false;
    kept.ForEach<SampleAccount>(
        [&](const std::string&, SampleAccount& account) { areClosed = areClosed || !account.digest.empty(); });
    return areClosed;
}

SampleAccount& Accounts::Open(KeptRecords& kept, std::string_view name)
{
    SampleAccount& account = kept.Of<SampleAccount>(KeyOf(name));
    if (!account.user_id) {
        u32 last = 0;
        kept.ForEach<SampleAccount>(
            [&](const std::string&, SampleAccount& other) { last = std::max(last, other.user_id); });
        account.user_id = last + 1;
    }
    return account;
}

void Accounts::Register(KeptRecords& kept, std::string_view name, std::string_view password)
{
    Open(kept, name).digest = InnerLoginDigest(name, password);
}

std::string Accounts::GiveToken(KeptRecords& kept, std::string_view name)
{
    std::random_device random;
    std::string token;
    while (token.size() < 32)
        token += fmt::format("{:08x}", random());
    kept.Of<SampleToken>(token).account = KeyOf(name);
    return token;
}

bool Accounts::IsToken(KeptRecords& kept, std::string_view name, std::string_view token)
{
    bool isHis = false;
    kept.ForEach<SampleToken>([&](const std::string& known, const SampleToken& given) {
        isHis = isHis || (known == token && given.account == KeyOf(name));
    });
    return isHis;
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
