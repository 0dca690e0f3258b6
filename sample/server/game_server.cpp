#include "sample/server/game_server.h"

#include "engine/core/random.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/frame.h"
#include "game/protocol/global_messages.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/registry.h"
#include "game/protocol/servant_messages.h"
#include "game/protocol/tunnel.h"
#include "game/protocol/tunnel_messages.h"
#include "sample/server/accounts.h"
#include "sample/server/attacks.h"
#include "sample/server/feature.h"
#include "sample/server/identities.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstring>
#include <poll.h>

namespace sample {

using namespace protocol;

namespace {

constexpr int kLifeStep = 50; // milliseconds

} // namespace

static std::vector<GameServer*> s_all;

GameServer::GameServer(GameOptions options, GameScript script, std::shared_ptr<KeptRecords> kept)
    : m_options(options), m_script(std::move(script)), m_kept(std::move(kept)),
      m_listener(std::in_place, "the game server", options.port)
{
    m_options.port = m_listener->Port();
    Accounts::HandOver(*m_kept);
    WorldStore& world = *m_kept->World();
    for (const auto& [name, password] : m_script.accounts) {
        nlohmann::json account = Identities::Find(world, name);
        if (account.is_null())
            account = Identities::Make(world, name, "");
        Identities::SetPassword(world, account, password);
    }
    for (const auto& [account, fields] : m_script.roles) {
        ROLE_BRIEF_INFO role;
        Parse(ROLE_BRIEF_INFO::kLayout, &role, fields);
        Accounts::AddRole(*m_kept, account, role);
    }
    s_all.push_back(this);
}

GameServer::~GameServer()
{
    std::erase(s_all, this);
}

std::vector<GameServer*> GameServer::OfWorld() const
{
    std::vector<GameServer*> servers = s_all;
    std::erase_if(servers, [this](const GameServer* server) { return server->m_kept != m_kept; });
    return servers;
}

void GameServer::Poll(int milliseconds)
{
    std::vector<pollfd> polled{{m_listener ? m_listener->Socket() : -1, POLLIN, 0}};
    for (const auto& client : m_clients) {
        polled.push_back({client->m_stream.Socket(), short(POLLIN | (client->m_stream.HasUnsent() ? POLLOUT : 0)), 0});
        if (!client->m_plays.empty() || !client->m_comes.empty() || !client->m_goes.empty())
            milliseconds = std::min(milliseconds, 1);
    }
    ::poll(polled.data(), polled.size(), std::min(milliseconds, 10));

    for (size_t i = 0; i < polled.size() - 1; ++i) {
        Client& client = *m_clients[i];
        if (polled[i + 1].revents & POLLOUT && !client.m_stream.Flush())
            client.m_state = Client::Gone;
        if (client.m_state != Client::Gone && polled[i + 1].revents & (POLLIN | POLLHUP | POLLERR)) {
            const auto received = client.m_stream.Receive([&](Bytes frame) {
                if (!client.HasSlowLine())
                    return Take(client, frame);
                client.PutOn(client.m_comes, frame);
                return true;
            });
            if (received < FrameStream::Received::End)
                continue;
            for (const Client::Underway& last : std::exchange(client.m_comes, {})) // was said before the end
                if (client.m_state != Client::Gone)
                    Take(client, last.frame);
            client.m_state = Client::Gone;
        }
    }
    if (m_listener && polled[0].revents) // a script may just have closed it
        while (Descriptor socket = m_listener->Accept())
            m_clients.push_back(std::make_unique<Client>(*this, std::move(socket)));

    if (!m_listener && Now() >= m_reachedAt)
        m_listener.emplace("the game server", uint16_t(Port()));

    for (size_t i = 0; i < m_clients.size(); ++i)
        Serve(*m_clients[i]);
    if (Now() >= m_livesAt) {
        m_livesAt = std::max(m_livesAt + kLifeStep, Now()); // whoever walks keeps his pace
        for (const Feature& feature : Enter::All())
            if (feature.lives && !m_options.echo)
                feature.lives(*this);
        m_kept->Save();
    }
    for (const auto& client : m_clients)
        client->Deliver();
    std::erase_if(m_clients, [](const auto& client) { return client->m_hasLeft; }); // others have ended just now
}

// What has arrived from it, and what scripts do for it.
void GameServer::Serve(Client& client)
{
    while (!client.m_comes.empty() && client.m_comes.front().arrives <= Now() && client.m_state != Client::Gone) {
        const Client::Underway next = std::move(client.m_comes.front());
        client.m_comes.pop_front();
        Take(client, next.frame);
    }
    if (client.IsInWorld())
        for (const auto& block : m_script.blocks) {
            int64_t& at = client.m_repeatsAt[block.get()];
            if (block->period && Now() >= at) {
                at = Now() + block->period;
                client.m_plays.emplace_back(block, AnyMessage());
            }
        }
    for (size_t play = 0; play < client.m_plays.size() && client.m_state != Client::Gone; ++play)
        Play(client, client.m_plays[play]);
    std::erase_if(client.m_plays, [](const GamePlay& play) { return play.wakesAt < 0; });
    if (client.m_state == Client::Gone) {
        client.LeaveWorld();
        client.m_hasLeft = true;
    }
}

void GameServer::Stop()
{
    KickUserNtf notice;
    notice.errcode = ERR_SVR_STOP;
    notice.errmsg = CErrInfo::GetErrDesc(ERR_SVR_STOP);
    for (const auto& client : m_clients) {
        if (client->m_state == Client::Open)
            client->Send(notice);
        client->m_state = Client::Gone;
        client->Deliver();
        client->m_stream.FinishSending();
    }
    for (const auto& client : m_clients) // nobody hears it, but it is kept where he was
        client->LeaveWorld();
    m_clients.clear();
    m_kept->Save();
}

// Answers whether the client is still there.
bool GameServer::Take(Client& client, Bytes frame)
{
    if (client.m_state == Client::Waiting) {
        u32 values[3];
        if (frame.size() != sizeof values)
            return client.m_state = Client::Gone, false;
        std::memcpy(values, frame.data(), sizeof values);
        client.m_zone = values[2];
        Greet(client);
        return true;
    }
    if (frame.size() < sizeof(FrameHeader))
        return client.m_state = Client::Gone, false;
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
    try {
        if (m_options.echo)
            client.Send(*layout, message.Get());
        else
            Begin(client, layout, {}, std::move(message));
    } catch (const std::exception& error) { // the others play on
        fmt::print("{}: {}: {}\n", Port(), layout->name, error.what());
    }
    return client.m_state != Client::Gone;
}

void GameServer::Greet(Client& client)
{
    client.m_state = Client::Open;
    const i32 answer[4] = {16, i32(m_options.refusal), m_options.load, 0};
    client.Transmit({reinterpret_cast<const u8*>(answer), sizeof answer});
    if (!m_options.echo)
        Begin(client, nullptr, "connect", {});
}

// Starts the script's first block for it, else does the usual.
void GameServer::Begin(Client& client, const Layout* layout, std::string_view trigger, AnyMessage cause)
{
    for (const auto& block : m_script.blocks)
        if (layout ? block->IsFor(*layout, cause.Get()) : block->trigger == trigger && !block->period) {
            client.m_plays.emplace_back(block, std::move(cause));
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
                    other->Send(message.GetLayout(), message.Get());
            break;
        }
        case GameStep::Raw: {
            std::vector<u8> bytes;
            for (size_t i = 0; i + 1 < text.size(); i += 2)
                bytes.push_back(u8(std::strtoul(text.substr(i, 2).c_str(), nullptr, 16)));
            client.Transmit(bytes);
            break;
        }
        case GameStep::Wait:
            play.wakesAt = Now() + std::atoi(text.c_str());
            break;
        case GameStep::Usual:
            Usual(client, play.Cause());
            break;
        case GameStep::Close:
            client.Close();
            if (const int away = std::atoi(text.c_str())) {
                m_reachedAt = Now() + away;
                m_listener.reset();
            }
            play.wakesAt = -1;
            return;
        case GameStep::Log:
            fmt::print("{}: {}\n", Port(), text);
            break;
        case GameStep::Random:
            m_frame.Clear();
            for (int left = std::atoi(text.c_str()); left > 0; --left)
                text += fmt::format(" {}", AppendRandomFrame(m_frame, client.session->role));
            fmt::print("random {}\n", text); // the last ones before an end are to blame
            client.Transmit(m_frame);
            break;
        case GameStep::Damage:
            client.m_damage = std::atoi(text.c_str());
            break;
        default:
            break;
        }
    }
}

void GameServer::Usual(Client& client, const AnyMessage& cause)
{
    if (!cause) { // the client has just connected
        for (const Feature& feature : Enter::All())
            if (feature.connects)
                feature.connects(client);
        return;
    }
    u16 number = 0; // of a tunnelled message
    const void* message = cause.Get();
    const auto unwrap = [&](const auto* wrapper) {
        if (wrapper)
            number = wrapper->proto_id, message = &wrapper->data;
    };
    unwrap(cause.As<ProtobufClientDB>());
    unwrap(cause.As<ProtobufClientCS>());
    unwrap(cause.As<ProtobufClientGS>());
    const auto answer = [&](const std::vector<Answer>& answers) {
        for (const Answer& row : answers)
            if (number ? row.number == number : row.message == &cause.GetLayout())
                row.function(client, message);
    };
    const bool isLoggedIn = client.IsLoggedIn(), isInWorld = client.IsInWorld(); // an answer may change them
    for (const Feature& feature : Enter::All())
        if (isInWorld && feature.forbids && feature.forbids(client, cause.GetLayout()))
            return;
    for (const Feature& feature : Enter::All()) {
        answer(feature.anybody);
        if (isLoggedIn)
            answer(feature.loggedIn);
        if (isInWorld)
            answer(feature.inWorld);
    }
}

uint32_t GameServer::Today() const
{
    constexpr int64_t kZone = 8 * 3'600'000;
    return uint32_t((TimeOfDay() + kZone) / m_options.day);
}

void Client::Send(const Layout& layout, const void* message)
{
    Buffer& frame = m_server.m_frame;
    frame.Clear();
    if (std::string fault; !AppendFrame(layout, message, frame, &fault)) {
        fmt::print("{}\n", fault);
        return;
    }
    if (hero) {
        constexpr size_t kLength = 4; // before the message's two numbers
        DummyPackage envelope;
        envelope.dummy_guid = std::exchange(hero, 0);
        envelope.package.assign(frame.Data() + kLength, frame.Data() + frame.Size());
        Send(envelope);
        hero = envelope.dummy_guid;
        return;
    }
    Transmit(frame);
    if (!m_server.m_options.echo)
        for (const Feature& feature : Enter::All())
            for (const Answer& row : feature.sends)
                if (row.message == &layout)
                    row.function(*this, message);
    if (m_server.m_options.shows)
        fmt::print("{} > {}\n", m_server.Port(), Dump(layout, message));
}

void Client::Send(const google::protobuf::Message& message)
{
    const AnyMessage packed = Tunnel::Wrap(message);
    Send(packed.GetLayout(), packed.Get());
}

void Client::Refuse(i32 code, uint64_t about)
{
    // The client begins with whose bag it is; the rest of the sentence comes from here.
    const bool isBag = code == ERR_ITEM_SPACE_FULL || code == ERR_TRADE_STALL_OWNER_BAG_FULL;
    Send(ErrorAck{code, isBag && !about ? session->role : about, isBag ? "背包已满。" : ""});
}

// ---- The line

bool Client::HasSlowLine() const
{
    return m_server.m_options.delay > 0 || m_server.m_options.uneven > 0;
}

void Client::PutOn(Way& way, Bytes frame)
{
    const GameOptions& options = m_server.m_options;
    const int64_t span = options.delay / 2 + (options.uneven > 0 ? engine::Random::Int(0, options.uneven) : 0);
    way.push_back({std::max(Now() + span, way.empty() ? 0 : way.back().arrives), {frame.begin(), frame.end()}});
}

void Client::Transmit(Bytes frame)
{
    std::vector<u8> damaged;
    if (m_damage > 0 && !frame.empty() && engine::Random::Int(1, 1000) <= m_damage)
        frame = damaged = Damaged(frame);
    if (HasSlowLine())
        PutOn(m_goes, frame);
    else if (!m_stream.Gather(frame))
        m_state = Gone;
}

// What has come to the other end, and all that was said in this round. The last words before the server hangs up are
// heard all the same.
void Client::Deliver()
{
    while (!m_goes.empty() && (m_state == Gone || m_goes.front().arrives <= Now())) {
        if (!m_stream.Gather(m_goes.front().frame))
            m_state = Gone;
        m_goes.pop_front();
    }
    if (!m_stream.Flush())
        m_state = Gone;
}

void Client::EnterWorld(uint64_t role)
{
    session->role = role;
    for (const Feature& feature : Enter::All())
        if (feature.enters)
            feature.enters(*this);
}

void Client::LeaveWorld()
{
    if (!session->role)
        return;
    for (const Feature& feature : Enter::All())
        if (feature.leaves)
            feature.leaves(*this);
    for (const auto& block : m_server.m_script.blocks)
        if (block->trigger == "leave") {
            GamePlay play(block, {});
            m_server.Play(*this, play);
        }
}

} // namespace sample
