#include "game/platform/gateway_exchange.h"

#include "common/cipher_keys.h"
#include "common/encoding.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/net/network_utility.h"
#include "game/net/veltor_utility.h"

#include "engine/core/world.h"

#include <cstring>
#include <utility>

namespace {

#pragma pack(push, 1)
struct Header { // of the check code and of requests
    int32_t length;
    int16_t id;
    uint32_t check;
};
#pragma pack(pop)
static_assert(sizeof(Header) == 10);

constexpr size_t kReplyHeader = 6;

} // namespace

GatewayExchange::GatewayExchange(const std::vector<std::string>& addresses, GatewayRequest request, End end)
    : m_request(std::move(request)), m_end(std::move(end)), m_startedAt(NetworkUtility::GetTickCountM()),
      m_alive(std::make_shared<Alive>(Alive{this}))
{
    for (const std::string& address : addresses) {
        const std::vector<std::string_view> parts = common::Split(address, ':');
        if (const auto port = parts.size() == 2 ? common::WholeNumber<int>(parts[1]) : std::nullopt)
            m_candidates.push_back({std::string(parts[0]), *port, 0});
    }
    for (Candidate& one : m_candidates)
        one.session = Sockets::Instance().Connect(one.host, one.port, *this);
    engine::World::The().Host().StartRoutine(Run(m_alive));
}

GatewayExchange::~GatewayExchange()
{
    m_alive->exchange = nullptr;
    Close();
}

engine::Routine GatewayExchange::Run(std::shared_ptr<Alive> alive)
{
    const auto choose = [alive] { return !alive->exchange || alive->exchange->Choose(); };
    const auto isOver = [alive] {
        const GatewayExchange* const own = alive->exchange;
        return !own || own->m_hasReply || !own->m_session ||
               NetworkUtility::GetTickCountM() - own->m_startedAt >= kAnswering;
    };
    const engine::Until hasChosen(choose);
    const engine::Until hasAnswered(isOver);
    co_await engine::NextFrame();
    co_await hasChosen;
    if (alive->exchange)
        alive->exchange->Open();
    co_await hasAnswered;
    if (alive->exchange)
        alive->exchange->Finish();
}

// Who greets first is the fastest. True when there is one, or nobody is left.
bool GatewayExchange::Choose()
{
    bool isAnyLeft = false;
    m_chosen = m_candidates.size();
    for (size_t i = 0; i < m_candidates.size(); ++i) {
        isAnyLeft |= m_candidates[i].session != 0;
        if (m_candidates[i].delay >= 0 &&
            (m_chosen == m_candidates.size() || m_candidates[i].delay < m_candidates[m_chosen].delay))
            m_chosen = i;
    }
    return m_chosen < m_candidates.size() || !isAnyLeft || NetworkUtility::GetTickCountM() - m_startedAt >= kChoosing;
}

void GatewayExchange::Open()
{
    Close();
    m_startedAt = NetworkUtility::GetTickCountM();
    if (m_chosen >= m_candidates.size())
        return CDebug::LogError("无可用ip");
    const Candidate& gateway = m_candidates[m_chosen];
    m_address = fmt::format("{}:{}", gateway.host, gateway.port);
    m_session = Sockets::Instance().Connect(gateway.host, gateway.port, *this);
}

void GatewayExchange::Close()
{
    for (Candidate& one : m_candidates)
        Sockets::Instance().Disconnect(std::exchange(one.session, 0));
    Sockets::Instance().Disconnect(std::exchange(m_session, 0));
}

void GatewayExchange::Finish()
{
    Close();
    const End end = std::move(m_end); // it may delete this exchange
    const std::string reply = std::move(m_reply);
    end(m_hasReply ? &reply : nullptr);
}

void GatewayExchange::OnRecv(SocketSession session, protocol::Bytes frame)
{
    for (Candidate& one : m_candidates)
        if (one.session == session && one.delay < 0)
            one.delay = NetworkUtility::GetTickCountM() - m_startedAt;
    if (session != m_session || m_hasReply)
        return;
    if (m_isSent) {
        const std::string_view bytes(reinterpret_cast<const char*>(frame.data()), frame.size());
        m_reply = common::DecodeUnknown(bytes.substr(std::min(bytes.size(), kReplyHeader)));
        if (m_reply.ends_with('\0'))
            m_reply.pop_back();
        m_hasReply = true;
        return;
    }
    Header header{};
    if (frame.size() != sizeof header) // this is no gateway
        return Sockets::Instance().Disconnect(std::exchange(m_session, 0));
    std::memcpy(&header, frame.data(), sizeof header);
    if (header.length != sizeof header || header.id != 0)
        return;
    const std::optional<std::string> body =
        VeltorUtility::DoRJEncrypt(m_request.text, common::CipherKeys::Get("pay_gateway.key"));
    if (!body)
        return Sockets::Instance().Disconnect(std::exchange(m_session, 0));
    header.length = int32_t(sizeof header + body->size());
    header.id = m_request.protocolId;
    std::string package(reinterpret_cast<const char*>(&header), sizeof header);
    package += *body;
    m_isSent = Sockets::Instance().Send(session, {reinterpret_cast<const uint8_t*>(package.data()), package.size()});
}

void GatewayExchange::OnTerminate(SocketSession session)
{
    for (Candidate& one : m_candidates)
        if (one.session == session)
            one.session = 0;
    if (m_session == session)
        m_session = 0;
}
