// Greeting, login, and coming back on another connection.
#include "game/protocol/error_codes.h"
#include "game/protocol/login_digest.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/session_messages.h"
#include "sample/server/accounts.h"
#include "sample/server/feature.h"

#include <algorithm>
#include <random>

namespace sample {
namespace {

using namespace protocol;

constexpr int kHeartBeat = 30'000; // milliseconds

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

void LogIn(Client& client, const std::string& name, i32 fault)
{
    LoginAck ack;
    SetFault(ack, fault);
    if (!fault) {
        ack.dbobjid = Accounts::Open(client.Server().Kept(), name).user_id;
        client.session->account = Accounts::KeyOf(name);
        client.Server().Sessions()[client.randomKey] = client.session;
    }
    client.Send(ack);
}

void OnLogin(Client& client, const LoginReq& login)
{
    KeptRecords& kept = client.Server().Kept();
    const SampleAccount* const account = Accounts::Find(kept, login.UserName);
    i32 fault = ERR_OK;
    if (account && !account->digest.empty() && AsText(login.password) != LoginDigest(account->digest, client.randomKey))
        fault = ERR_LOGIN_WRONG_PASSWORD;
    else if ((!account || account->digest.empty()) && Accounts::AreClosed(kept))
        fault = ERR_LOGIN_WRONG_USER;
    LogIn(client, login.UserName, fault);
}

void OnLogin3rd(Client& client, const LoginReq3rd& login)
{
    LogIn(client, login.user_name, ERR_OK);
}

void OnCloudLogin(Client& client, const CloudLoginReq3rd& login)
{
    LogIn(client, login.user_name, ERR_OK);
}

void OnReLogin(Client& client, const ReLoginReq& login)
{
    auto& sessions = client.Server().Sessions();
    const auto session = sessions.find(login.session_key);
    ReLoginAck ack;
    if (session != sessions.end() &&
        Accounts::Open(client.Server().Kept(), session->second->account).user_id == login.user_id)
        client.session = sessions[client.randomKey] = session->second;
    else
        SetFault(ack, ERR_LOGINTIMEOUT);
    client.Send(ack);
}

void OnKeepAlive(Client& client, const ClientKeepAlive&)
{
    client.Send(ClientKeepAliveRet());
}

void Beat(GameServer& server)
{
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
    .anybody = {On(OnLogin), On(OnLogin3rd), On(OnCloudLogin), On(OnReLogin), On(OnKeepAlive)},
    .connects = Greet,
    .lives = Beat,
}};

} // namespace
} // namespace sample
