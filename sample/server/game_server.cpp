#include "sample/server/game_server.h"

#include "game/protocol/error_codes.h"
#include "game/protocol/form_messages.h"
#include "game/protocol/frame.h"
#include "game/protocol/global_messages.h"
#include "game/protocol/login_digest.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/registry.h"
#include "game/protocol/session_messages.h"
#include "game/protocol/tunnel.h"
#include "game/protocol/tunnel_messages.h"
#include "sample/server/server_forms.h"

#include "ClientGS.pb.h"

#include <fmt/format.h>

#include <algorithm>
#include <arpa/inet.h>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <netinet/in.h>
#include <poll.h>
#include <random>
#include <sys/socket.h>

namespace sample {

using namespace protocol;

namespace {

constexpr int kHeartBeat = 30'000; // milliseconds
constexpr size_t kMostRoles = 4;

int64_t Now()
{
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

// Puts a failure into an answer; ERR_OK is none.
template <class Ack>
void SetFault(Ack& ack, i32 code)
{
    ack.errcode = code;
    ack.errmsg = CErrInfo::GetErrDesc(code);
}

std::string_view AsText(const std::vector<u8>& bytes)
{
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

} // namespace

// What a person can go on with on another connection.
struct GameServer::Session {
    std::string account;
    u64 role = 0; // in the world
};

struct GameServer::Client {
    explicit Client(Descriptor socket) : stream(std::move(socket)) {}

    bool IsInWorld() const { return session && session->role && state == Open; }

    FrameStream stream;
    enum { Waiting, Greeting, Open, Gone } state = Waiting;
    int64_t greetAt = 0;
    u32 zone = 0;
    std::string randomKey;
    std::shared_ptr<Session> session; // none before the login
    int64_t heartBeatAt = 0;
    std::array<u8, 32> challenge{}; // the last that went out for server forms
    std::vector<GamePlay> plays;
    std::map<const GameBlock*, int64_t> repeatsAt;
};

GameServer::GameServer(GameOptions options, GameScript script) : m_options(options), m_script(std::move(script))
{
    m_listener = Descriptor(::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    const int on = 1;
    ::setsockopt(m_listener.Get(), SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(m_options.port);
    socklen_t size = sizeof address;
    if (::bind(m_listener.Get(), reinterpret_cast<sockaddr*>(&address), size) != 0 ||
        ::listen(m_listener.Get(), SOMAXCONN) != 0 ||
        ::getsockname(m_listener.Get(), reinterpret_cast<sockaddr*>(&address), &size) != 0)
        throw std::runtime_error(
            fmt::format("the game server can't listen on port {}: {}", options.port, std::strerror(errno)));
    m_options.port = ntohs(address.sin_port);

    for (const auto& [account, fields] : m_script.roles) {
        ROLE_BRIEF_INFO role;
        Parse(ROLE_BRIEF_INFO::kLayout, &role, fields);
        if (!role.guid)
            role.guid = ++m_lastRole;
        m_roles[account].push_back(role);
    }
}

GameServer::~GameServer() = default;

void GameServer::Poll(int milliseconds)
{
    std::vector<pollfd> polled{{m_listener.Get(), POLLIN, 0}};
    for (const auto& client : m_clients) {
        polled.push_back({client->stream.Socket(), short(POLLIN | (client->stream.HasUnsent() ? POLLOUT : 0)), 0});
        if (!client->plays.empty() || client->state == Client::Greeting)
            milliseconds = std::min(milliseconds, 1);
    }
    ::poll(polled.data(), polled.size(), std::min(milliseconds, 10));

    for (size_t i = 0; i < polled.size() - 1; ++i) {
        Client& client = *m_clients[i];
        if (polled[i + 1].revents & POLLOUT && !client.stream.Flush())
            client.state = Client::Gone;
        if (client.state != Client::Gone && polled[i + 1].revents & (POLLIN | POLLHUP | POLLERR)) {
            const auto received = client.stream.Receive([&](Bytes frame) { return Take(client, frame); });
            if (received >= FrameStream::Received::End)
                client.state = Client::Gone;
        }
    }
    if (polled[0].revents)
        Accept();

    for (size_t i = 0; i < m_clients.size(); ++i) {
        Client& client = *m_clients[i];
        if (client.state == Client::Greeting && Now() >= client.greetAt)
            Greet(client);
        if (client.state == Client::Open && Now() >= client.heartBeatAt) {
            client.heartBeatAt = Now() + kHeartBeat;
            Send(client, HeartBeatReq());
        }
        if (client.IsInWorld())
            for (const auto& block : m_script.blocks) {
                int64_t& at = client.repeatsAt[block.get()];
                if (block->period && Now() >= at) {
                    at = Now() + block->period;
                    client.plays.emplace_back(block, AnyMessage());
                }
            }
        for (size_t play = 0; play < client.plays.size() && client.state != Client::Gone; ++play)
            Play(client, client.plays[play]);
        std::erase_if(client.plays, [](const GamePlay& play) { return play.wakesAt < 0; });
        if (client.state == Client::Gone)
            Leave(client);
    }
    std::erase_if(m_clients, [](const auto& client) { return client->state == Client::Gone; });
}

void GameServer::Stop()
{
    KickUserNtf notice;
    SetFault(notice, ERR_SVR_STOP);
    for (const auto& client : m_clients) {
        if (client->state == Client::Open)
            Send(*client, notice);
        client->stream.FinishSending();
    }
    m_clients.clear();
    m_listener = Descriptor();
}

void GameServer::Accept()
{
    while (true) {
        Descriptor socket(::accept4(m_listener.Get(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
        if (!socket)
            return;
        m_clients.push_back(std::make_unique<Client>(std::move(socket)));
    }
}

// Answers whether the client is still there.
bool GameServer::Take(Client& client, Bytes frame)
{
    if (client.state == Client::Waiting) {
        u32 values[3];
        if (frame.size() != sizeof values)
            return client.state = Client::Gone, false;
        std::memcpy(values, frame.data(), sizeof values);
        client.zone = values[2];
        client.greetAt = Now() + m_options.delay;
        client.state = Client::Greeting;
        return true;
    }
    if (frame.size() < sizeof(FrameHeader))
        return client.state = Client::Gone, false;
    const FrameHeader header = FrameHeader::Of(frame.data());
    const Layout* layout = Registry::Find(header.module, header.protocol);
    if (!layout) {
        fmt::print("{}: message {}/{} is unknown\n", Port(), header.module, header.protocol);
        return true;
    }
    AnyMessage message(*layout);
    if (std::string fault; !Decode(*layout, message.Get(), frame.subspan(sizeof header), &fault)) {
        fmt::print("{}: {}\n", Port(), fault);
        return true;
    }
    if (m_options.shows)
        fmt::print("{} < {}\n", Port(), Dump(*layout, message.Get()));
    if (m_options.echo)
        Send(client, *layout, message.Get());
    else
        Begin(client, layout, {}, std::move(message));
    return client.state != Client::Gone;
}

void GameServer::Greet(Client& client)
{
    client.state = Client::Open;
    client.heartBeatAt = Now() + kHeartBeat;
    const i32 answer[4] = {16, i32(m_options.refusal), m_options.load, 0};
    client.stream.Send({reinterpret_cast<const u8*>(answer), sizeof answer});
    if (!m_options.echo)
        Begin(client, nullptr, "connect", {});
}

// Starts the script's first block for it, else does the usual.
void GameServer::Begin(Client& client, const Layout* layout, std::string_view trigger, AnyMessage cause)
{
    for (const auto& block : m_script.blocks)
        if (layout ? block->IsFor(*layout, cause.Get()) : block->trigger == trigger && !block->period) {
            client.plays.emplace_back(block, std::move(cause));
            return;
        }
    Usual(client, cause);
}

// As far as it goes without waiting.
void GameServer::Play(Client& client, GamePlay& play)
{
    std::string text, fault;
    while (Now() >= play.wakesAt) {
        const GameStep* step = play.Next(text);
        if (!step) {
            play.wakesAt = -1;
            return;
        }
        switch (step->kind) {
        case GameStep::Send:
        case GameStep::All: {
            const AnyMessage message = ParseMessage(text, &fault);
            if (!message) {
                fmt::print("line {}: {}\n", step->line, fault);
                break;
            }
            for (const auto& other : m_clients)
                if (step->kind == GameStep::All ? other->IsInWorld() : other.get() == &client)
                    Send(*other, message.GetLayout(), message.Get());
            break;
        }
        case GameStep::Raw: {
            std::vector<u8> bytes;
            for (size_t i = 0; i + 1 < text.size(); i += 2)
                bytes.push_back(u8(std::strtoul(text.substr(i, 2).c_str(), nullptr, 16)));
            client.stream.Send(bytes);
            break;
        }
        case GameStep::Wait:
            play.wakesAt = Now() + std::atoi(text.c_str());
            break;
        case GameStep::Usual:
            Usual(client, play.Cause());
            break;
        case GameStep::Close:
            client.state = Client::Gone;
            play.wakesAt = -1;
            return;
        case GameStep::Log:
            fmt::print("{}: {}\n", Port(), text);
            break;
        default:
            break;
        }
    }
}

void GameServer::Leave(Client& client)
{
    if (!client.session || !client.session->role)
        return;
    for (const auto& block : m_script.blocks)
        if (block->trigger == "leave") {
            GamePlay play(block, {});
            Play(client, play);
        }
}

void GameServer::Send(Client& client, const Layout& layout, const void* message)
{
    m_frame.Clear();
    if (std::string fault; !AppendFrame(layout, message, m_frame, &fault)) {
        fmt::print("{}\n", fault);
        return;
    }
    if (!client.stream.Send(m_frame))
        client.state = Client::Gone;
    if (&layout == &SubmitFormAck2::kLayout)
        client.challenge = static_cast<const SubmitFormAck2*>(message)->check;
    if (m_options.shows)
        fmt::print("{} > {}\n", Port(), Dump(layout, message));
}

void GameServer::LogIn(Client& client, const std::string& account, int32_t fault)
{
    LoginAck ack;
    SetFault(ack, fault);
    if (!fault) {
        client.session = m_sessions[client.randomKey] = std::make_shared<Session>(Session{account});
        ack.dbobjid = u32(1 + std::distance(m_roles.begin(), m_roles.try_emplace(account).first));
    }
    Send(client, ack);
}

void GameServer::AnswerTunnelled(Client& client, const ProtobufClientGS& wrapper)
{
    pb::ClientGS::BatchRoleInfoReq request;
    if (wrapper.proto_id != Tunnel::NumberOf(*request.GetDescriptor()) ||
        !request.ParseFromArray(wrapper.data.data(), int(wrapper.data.size())))
        return;
    pb::ClientGS::BatchRoleInfoAck reply;
    reply.set_tag(request.tag());
    reply.set_param(request.param());
    for (const auto& [account, roles] : m_roles)
        for (const ROLE_BRIEF_INFO& role : roles)
            if (std::find(request.guid_list().begin(), request.guid_list().end(), role.guid) !=
                request.guid_list().end()) {
                pb::ClientGS::ROLE_INFO& info = *reply.add_role_list();
                info.set_guid(role.guid);
                info.set_name(role.name);
                info.set_level(role.level);
                info.set_job(role.job);
            }
    const AnyMessage packed = Tunnel::Wrap(reply);
    Send(client, packed.GetLayout(), packed.Get());
}

// What a server does by itself.
void GameServer::Usual(Client& client, const AnyMessage& cause)
{
    if (!cause) { // the client has just connected
        std::random_device random;
        RandKeyNtf greeting;
        greeting.code.resize(16);
        std::generate(greeting.code.begin(), greeting.code.end(), [&] { return u8(random()); });
        client.randomKey = AsText(greeting.code);
        return Send(client, greeting);
    }

    if (const auto* login = cause.As<LoginReq>()) {
        const auto account = m_script.accounts.find(login->UserName);
        int32_t fault = ERR_OK;
        if (!m_script.accounts.empty() && account == m_script.accounts.end())
            fault = ERR_LOGIN_WRONG_USER;
        else if (!m_script.accounts.empty() &&
                 AsText(login->password) !=
                     LoginDigest(InnerLoginDigest(account->first, account->second), client.randomKey))
            fault = ERR_LOGIN_WRONG_PASSWORD;
        return LogIn(client, login->UserName, fault);
    }
    if (const auto* login = cause.As<LoginReq3rd>())
        return LogIn(client, login->user_name, ERR_OK);
    if (const auto* login = cause.As<CloudLoginReq3rd>())
        return LogIn(client, login->user_name, ERR_OK);
    if (const auto* login = cause.As<ReLoginReq>()) {
        const auto session = m_sessions.find(login->session_key);
        ReLoginAck ack;
        if (session != m_sessions.end())
            client.session = m_sessions[client.randomKey] = session->second;
        else
            SetFault(ack, ERR_LOGINTIMEOUT);
        return Send(client, ack);
    }
    if (cause.As<ClientKeepAlive>())
        return Send(client, ClientKeepAliveRet());
    if (!client.session)
        return; // the rest is for those who are logged in

    std::vector<ROLE_BRIEF_INFO>& roles = m_roles[client.session->account];
    const auto find = [&](u64 guid) {
        return std::find_if(roles.begin(), roles.end(), [&](const auto& role) { return role.guid == guid; });
    };
    if (cause.As<GetRoleListReq>()) {
        GetRoleListAck ack;
        ack.rolelist = roles;
        ack.last_role = roles.empty() ? 0 : roles.back().guid;
        Send(client, ack);
    } else if (const auto* create = cause.As<CreateRoleReq>()) {
        CreateRoleAck ack;
        for (const auto& [account, others] : m_roles)
            for (const auto& other : others)
                if (other.name == create->createrole.name)
                    SetFault(ack, ERR_ROLENAMEEXIST);
        if (roles.size() >= kMostRoles)
            SetFault(ack, ERR_CREATEMAXROLE);
        ack.newrole = create->createrole;
        if (!ack.errcode) {
            ack.newrole.guid = ++m_lastRole;
            ack.newrole.level = 1;
            roles.push_back(ack.newrole);
        }
        Send(client, ack);
    } else if (const auto* remove = cause.As<DeleteRoleReq>()) {
        DeleteRoleAck ack;
        ack.guid = remove->guid;
        if (const auto role = find(remove->guid); role != roles.end())
            role->status = 2;
        else
            SetFault(ack, ERR_NOROLEINLIST);
        Send(client, ack);
    } else if (const auto* recover = cause.As<RecoverRoleReq>()) {
        RecoverRoleAck ack;
        if (const auto role = find(recover->guid); role != roles.end())
            role->status = 0, ack.recoverrole = *role;
        else
            SetFault(ack, ERR_NOROLEINLIST);
        Send(client, ack);
    } else if (const auto* enter = cause.As<EnterGSReqEx>()) {
        EnterGSAck ack;
        ack.roleguid = enter->roleguid;
        if (find(enter->roleguid) != roles.end())
            client.session->role = enter->roleguid;
        else
            SetFault(ack, ERR_NOROLEINLIST);
        Send(client, ack);
    } else if (const std::string form = ReadForm(cause, client.session->role, client.challenge); !form.empty()) {
        SubmitFormAck ack;
        ack.script_name = form.substr(0, form.find('.'));
        ack.result = form;
        Send(client, ack);
    } else if (const auto* wrapper = cause.As<ProtobufClientGS>()) {
        AnswerTunnelled(client, *wrapper);
    } else if (const auto* exit = cause.As<ExitGSReq>()) {
        ExitGSAck ack;
        ack.exittype = exit->exittype;
        client.session->role = 0;
        Send(client, ack);
    }
}

} // namespace sample
