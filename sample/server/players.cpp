#include "sample/server/players.h"

#include "common/encoding.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/notice_messages.h"
#include "sample/server/accounts.h"
#include "sample/server/town.h"

#include "ClientGS.pb.h"

#include <algorithm>

namespace sample {

using namespace protocol;

namespace {

template <class Test>
Client* FindIf(GameServer& server, Test test)
{
    for (const auto& client : server.Clients())
        if (client->IsInWorld() && test(*client))
            return client.get();
    return nullptr;
}

bool IsBlank(char32_t character)
{
    return character == ' ' || character == 0xa0 || character == 0x3000;
}

template <class Test>
const ROLE_BRIEF_INFO* KnownIf(GameServer& server, Test test)
{
    const ROLE_BRIEF_INFO* found = nullptr;
    server.Kept().ForEach<SampleAccount>([&](const std::string&, const SampleAccount& account) {
        for (const ROLE_BRIEF_INFO& role : account.roles)
            if (test(role))
                found = &role;
    });
    return found;
}

} // namespace

const ROLE_BRIEF_INFO* Players::Of(Client& client)
{
    const auto& roles = client.OfAccount<SampleAccount>().roles;
    const auto own = std::ranges::find(roles, client.session->role, &ROLE_BRIEF_INFO::guid);
    return own == roles.end() ? nullptr : &*own;
}

std::string Players::NameOf(Client& client)
{
    const ROLE_BRIEF_INFO* const role = Of(client);
    return role ? role->name : std::string();
}

Client* Players::Find(GameServer& server, uint64_t role)
{
    return FindIf(server, [=](Client& client) { return client.session->role == role; });
}

Client* Players::Find(GameServer& server, std::string_view name)
{
    return FindIf(server, [=](Client& client) { return !name.empty() && NameOf(client) == name; });
}

bool Players::IsStaying(GameServer& server, uint64_t role)
{
    constexpr int kPatience = 300'000; // milliseconds
    return std::ranges::any_of(server.Sessions(), [=](const auto& one) {
        return one.second->role == role && Now() - one.second->lastSeen <= kPatience;
    });
}

const ROLE_BRIEF_INFO* Players::Known(GameServer& server, uint64_t guid)
{
    return KnownIf(server, [=](const ROLE_BRIEF_INFO& role) { return role.guid == guid; });
}

const ROLE_BRIEF_INFO* Players::Known(GameServer& server, std::string_view name)
{
    return KnownIf(server, [=](const ROLE_BRIEF_INFO& role) { return role.name == name; });
}

void Players::Describe(GameServer& server, uint64_t guid, pb::ClientGS::ROLE_INFO& info)
{
    info.set_guid(guid);
    if (const ROLE_BRIEF_INFO* const role = Known(server, guid)) {
        info.set_name(role->name);
        info.set_level(role->level);
        info.set_job(role->job);
    }
    Client* const client = Find(server, guid);
    if (!client)
        return;
    const PlayerAppearNtf64& look = client->Get<Visitor>().look;
    info.set_is_online(true);
    info.set_family(look.family_name);
    info.set_cur_hp(look.hp);
    info.set_max_hp(look.max_hp);
    info.set_cur_mp(look.mp);
    info.set_max_mp(look.max_mp);
}

bool Players::IsName(std::string_view name)
{
    // What isn't seen, turns the line's way or means something in the clients' texts: first and last of each.
    constexpr std::pair<char32_t, char32_t> kRefused[] = {
        {0, 0x1f},        {'#', '#'},       {'(', '('},      {':', ':'},       {'<', '<'},
        {'>', '>'},       {0x7f, 0x9f},     {0xad, 0xad},    {0x200b, 0x200f}, {0x2028, 0x202e},
        {0x2060, 0x206f}, {0xfeff, 0xfeff}, {0xfffd, 0xfffd}};
    char32_t last = ' ';
    for (size_t at = 0; at < name.size();) {
        const bool isFirst = at == 0;
        last = common::NextCharacter(name, at);
        if ((isFirst && IsBlank(last)) || std::ranges::any_of(kRefused, [&](const auto& range) {
                return last >= range.first && last <= range.second;
            }))
            return false;
    }
    return !IsBlank(last);
}

void Players::Tell(Client& client, std::string text)
{
    CSSysMsgNtf line;
    line.msg_type = eMsgType_PlayerNotice;
    line.msg = std::move(text);
    client.Send(line);
}

} // namespace sample
