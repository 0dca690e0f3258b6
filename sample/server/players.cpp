#include "sample/server/players.h"

#include "game/protocol/game_codes.h"
#include "game/protocol/notice_messages.h"
#include "sample/server/accounts.h"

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

const ROLE_BRIEF_INFO* Players::Known(GameServer& server, uint64_t guid)
{
    return KnownIf(server, [=](const ROLE_BRIEF_INFO& role) { return role.guid == guid; });
}

const ROLE_BRIEF_INFO* Players::Known(GameServer& server, std::string_view name)
{
    return KnownIf(server, [=](const ROLE_BRIEF_INFO& role) { return role.name == name; });
}

bool Players::IsName(std::string_view name)
{
    return !name.empty() && std::ranges::none_of(name, [](char c) {
        return uint8_t(c) < ' ' || c == 127 || c == '#' || c == '<' || c == '>';
    });
}

void Players::Tell(Client& client, std::string text)
{
    CSSysMsgNtf line;
    line.msg_type = eMsgType_PlayerNotice;
    line.msg = std::move(text);
    client.Send(line);
}

} // namespace sample
