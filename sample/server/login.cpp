// Greeting, login, the queue of a full server, and coming back on another connection.
#include "common/text.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/login_digest.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/session_messages.h"
#include "sample/server/accounts.h"
#include "sample/server/feature.h"
#include "sample/server/identities.h"
#include "sample/server/register_service.h"

#include <algorithm>
#include <random>
#include <utility>

namespace sample {
namespace {

using namespace protocol;

constexpr int kHeartBeat = 30'000;            // milliseconds
constexpr int kSessionLasts = 12 * 3'600'000; // without a connection: who hunts by himself has nobody to log in anew

struct Beats {
    int64_t nextAt = 0;
};

std::string_view AsText(const std::vector<u8>& bytes)
{
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

void Greet(Client& client)
{
    std::random_device random;
    RandKeyNtf greeting;
    greeting.code.resize(16);
    std::generate(greeting.code.begin(), greeting.code.end(), [&] { return u8(random()); });
    client.randomKey = AsText(greeting.code);
    client.Send(greeting);
}

// Who waits for a seat.
struct Queue {
    std::string name; // empty for those who don't
    int64_t since = 0;
    u32 rank = 0; // that was told last
};

// The account's other connection has to go first; the next attempt succeeds.
bool IsOnline(Client& client, const std::string& account)
{
    bool isOnline = false;
    for (GameServer* const server : client.Server().OfWorld())
        for (const auto& other : server->Clients()) {
            if (other.get() == &client || !other->IsLoggedIn() || other->session->account != account)
                continue;
            KickUserNtf notice;
            SetFault(notice, ERR_REPEATLOGIN);
            other->Send(notice);
            other->Close();
            isOnline = true;
        }
    return isOnline;
}

bool HasSeat(GameServer& server)
{
    const auto seated =
        std::ranges::count_if(server.Clients(), [](const auto& client) { return client->IsLoggedIn(); });
    return server.Options().seats == 0 || seated < server.Options().seats;
}

// Where names aren't wanted, or this one is known, the client goes on to its roles.
RealnameInfoNtf NameOf(Client& client, u32 user)
{
    constexpr u32 kUnknown = 201;
    RealnameInfoNtf name;
    name.realname_token = fmt::format("name-{}", user);
    if (client.Server().Options().names && !RealNames::IsKnown(std::string(name.realname_token)))
        name.realname_status = kUnknown;
    return name;
}

void LogIn(Client& client, const std::string& name, i32 fault)
{
    LoginAck ack;
    if (!fault && IsOnline(client, Identities::KeyOf(name)))
        fault = ERR_ALREADYONLINE;
    if (!fault && !HasSeat(client.Server())) {
        client.Get<Queue>() = {name, Now()};
        return;
    }
    SetFault(ack, fault);
    if (!fault) {
        if (client.IsLoggedIn()) { // as somebody else, who goes
            client.LeaveWorld();
            client.session = std::make_shared<Session>();
        }
        ack.dbobjid = Accounts::Open(client.Server().Kept(), name).user_id;
        client.session->account = Identities::KeyOf(name);
        for (GameServer* const server : client.Server().OfWorld()) // those of the account's other devices end
            std::erase_if(server->Sessions(),
                          [&](const auto& one) { return one.second->account == client.session->account; });
        client.Server().Sessions()[client.randomKey] = client.session;
    }
    client.Send(ack);
    if (!fault)
        client.Send(NameOf(client, ack.dbobjid));
}

void OnCancelQueue(Client& client, const CancelQueueNtf&)
{
    client.Get<Queue>() = {};
}

// The first one gets the free seat, the others hear how far they are.
void MoveQueue(GameServer& server)
{
    std::vector<Client*> waiting;
    for (const auto& client : server.Clients())
        if (client->IsOpen() && !client->Get<Queue>().name.empty())
            waiting.push_back(client.get());
    std::ranges::stable_sort(waiting, {}, [](Client* client) { return client->Get<Queue>().since; });
    if (!waiting.empty() && HasSeat(server)) {
        Client& next = *waiting.front();
        const std::string name = next.Get<Queue>().name;
        if (!IsOnline(next, Identities::KeyOf(name))) { // else he keeps his turn until his other device has gone
            next.Get<Queue>() = {};
            LogIn(next, name, ERR_OK);
            waiting.erase(waiting.begin());
        }
    }
    for (size_t i = 0; i < waiting.size(); ++i)
        if (std::exchange(waiting[i]->Get<Queue>().rank, u32(i + 1)) != i + 1) {
            QueueRankNtf rank;
            rank.user_id = Accounts::Open(server.Kept(), waiting[i]->Get<Queue>().name).user_id;
            rank.rank = u32(i + 1);
            waiting[i]->Send(rank);
        }
}

void OnLogin(Client& client, const LoginReq& login)
{
    const WorldStore& world = *client.Server().Kept().World();
    const nlohmann::json account = Identities::Find(world, login.UserName);
    if (account.is_null())
        return LogIn(client, login.UserName, Identities::AreNone(world) ? ERR_OK : ERR_LOGIN_WRONG_USER);
    const std::string digest = Identities::LoginDigest(account);
    const bool isHis = !digest.empty() && AsText(login.password) == LoginDigest(digest, client.randomKey);
    LogIn(client, account["userName"], isHis ? ERR_OK : ERR_LOGIN_WRONG_PASSWORD);
}

// Who logs in by another's word brings the token that he got there: from the portal, the account service or the login
// page.
template <Declared T>
void OnLogin3rd(Client& client, const T& login)
{
    const WorldStore& world = *client.Server().Kept().World();
    const nlohmann::json account = Identities::Find(world, login.user_name);
    if (account.is_null())
        return LogIn(client, login.user_name, Identities::AreNone(world) ? ERR_OK : ERR_LOGIN_WRONG_USER);
    // The game sends some tokens among other words, parted by "^".
    const bool isHis = std::ranges::any_of(common::Split(AsText(login.token), '^'), [&](std::string_view part) {
        return Identities::IsToken(world, account, part);
    });
    LogIn(client, account["userName"], isHis ? ERR_OK : ERR_LOGIN_WRONG_PASSWORD);
}

// A client on a cloud device hears first where its player is.
void OnCloudLogin(Client& client, const CloudLoginReq3rd& login)
{
    LoginAdditionInfoNtf info;
    info.json = R"({"clientstatus":1})"; // not in the world
    client.Send(info);
    OnLogin3rd(client, login);
}

void OnReLogin(Client& client, const ReLoginReq& login)
{
    auto& sessions = client.Server().Sessions();
    const auto session = sessions.find(login.session_key);
    ReLoginAck ack;
    if (session != sessions.end() &&
        Accounts::Open(client.Server().Kept(), session->second->account).user_id == login.user_id) {
        for (const auto& other : client.Server().Clients())
            if (other.get() != &client && other->session == session->second) { // its end hasn't been noticed yet
                other->LeaveWorld();
                other->session = std::make_shared<Session>();
                other->Close();
            }
        const std::shared_ptr<Session> own = session->second;
        if (client.session != own)
            client.LeaveWorld();
        client.session = sessions[client.randomKey] = own;
    } else {
        SetFault(ack, ERR_LOGINTIMEOUT);
    }
    client.Send(ack);
}

void OnKeepAlive(Client& client, const ClientKeepAlive&)
{
    client.Send(ClientKeepAliveRet());
}

// Who doesn't come back in time logs in anew.
void EndSessions(GameServer& server)
{
    for (const auto& client : server.Clients())
        client->session->lastSeen = Now();
    std::erase_if(server.Sessions(), [](const auto& one) { return Now() - one.second->lastSeen > kSessionLasts; });
}

void Live(GameServer& server)
{
    MoveQueue(server);
    EndSessions(server);
    for (const auto& client : server.Clients()) {
        if (!client->IsOpen())
            continue;
        Beats& beats = client->Get<Beats>();
        if (beats.nextAt && Now() >= beats.nextAt)
            client->Send(HeartBeatReq());
        if (Now() >= beats.nextAt)
            beats.nextAt = Now() + kHeartBeat;
    }
}

const Enter s_login{{
    .anybody = {On(OnLogin), On(OnLogin3rd<LoginReq3rd>), On(OnCloudLogin), On(OnReLogin), On(OnCancelQueue),
                On(OnKeepAlive)},
    .connects = Greet,
    .lives = Live,
}};

} // namespace
} // namespace sample
