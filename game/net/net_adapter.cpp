#include "game/net/net_adapter.h"

#include "common/text.h"
#include "game/base/debug.h"
#include "game/net/network_utility.h"

#include <algorithm>
#include <cstring>

std::array<uint8_t, 12> GetHandshakePkg(uint32_t version, uint32_t zone)
{
    const uint32_t values[3] = {12, version, zone};
    std::array<uint8_t, 12> package;
    std::memcpy(package.data(), values, sizeof values);
    return package;
}

NetTester::NetTester(std::string host, const std::string& port, uint32_t zone, int timeOut)
    : m_host(std::move(host)), m_zone(zone), m_timeOut(timeOut), m_startedAt(NetworkUtility::GetTickCountM())
{
    const auto number = common::WholeNumber<decltype(m_port)>(port);
    if (!number)
        return;
    m_port = *number;
    m_session = Sockets::Instance().Connect(m_host, m_port, *this);
    m_status = NETSTATE_CONNECTING;
}

NetTester::~NetTester()
{
    Disconnect();
}

void NetTester::Update()
{
    if (ConnectFinish() || m_status == NETSTATE_INI || NetworkUtility::GetTickCountM() - m_startedAt < m_timeOut)
        return;
    m_isHandTimeOut = m_status == NETSTATE_RUN;
    Disconnect();
    Fail("超时");
}

int64_t NetTester::DelayTime() const
{
    return ConnectSuccess() ? m_delay : -1;
}

int NetTester::OverLoadNum() const
{
    return ConnectSuccess() ? m_load : -1;
}

void NetTester::OnEstablish(SocketSession session)
{
    m_status = NETSTATE_RUN;
    Sockets::Instance().Send(session, GetHandshakePkg(1, m_zone));
    CDebug::Log("IP连接成功，发送了握手包... {0}:{1} ，{2}", m_host, m_port, m_zone);
}

void NetTester::OnRecv(SocketSession, protocol::Bytes frame)
{
    struct {
        int32_t length;
        uint32_t refusal;
        int32_t load;
        int32_t delay;
    } reply{};
    const bool isReply = frame.size() == sizeof reply;
    if (isReply)
        std::memcpy(&reply, frame.data(), sizeof reply);
    m_load = reply.load;
    m_delay = NetworkUtility::GetTickCountM() - m_startedAt + reply.delay;
    m_status = isReply && reply.refusal == 0 ? NETSTATE_TEST_SUCESS : NETSTATE_TEST_FAILED;
    Disconnect();
}

void NetTester::OnError(SocketSession, int)
{
    m_session = 0;
    Fail("无法连接");
}

void NetTester::Disconnect()
{
    Sockets::Instance().Disconnect(std::exchange(m_session, 0));
}

void NetTester::Fail(const char* reason)
{
    m_status = NETSTATE_TEST_FAILED;
    CDebug::Log(">>>>>>>>>>>> 本段IP连接失败[{0}]：[NETSTATE_TEST_FAILED] --> {1} : {2} ，{3}", reason, m_host, m_port,
                m_zone);
}

bool NetAdapter::Start(const std::vector<std::string>& hosts, const std::vector<std::string>& ports, uint32_t zone,
                       End end)
{
    Stop();
    if (hosts.empty() || hosts.size() != ports.size())
        return false;
    for (size_t i = 0; i < hosts.size(); ++i)
        m_testers.push_back(std::make_unique<NetTester>(hosts[i], ports[i], zone, m_IPDelay));
    m_endsAt = NetworkUtility::GetTickCountM() + m_IPDelay;
    m_end = std::move(end);
    return true;
}

void NetAdapter::Stop()
{
    m_testers.clear();
    m_end = nullptr;
}

void NetAdapter::Update()
{
    if (!IsRunning())
        return;
    for (const auto& tester : m_testers)
        tester->Update();
    const bool isAnyGood =
        std::any_of(m_testers.begin(), m_testers.end(), [](const auto& tester) { return tester->ConnectSuccess(); });
    if (!isAnyGood && NetworkUtility::GetTickCountM() < m_endsAt)
        return;

    std::vector<Candidate> candidates;
    std::vector<const NetTester*> answered;
    int slow = 0;
    for (const auto& tester : m_testers) {
        slow += tester->IsHandTimeOut();
        if (tester->ConnectSuccess()) {
            candidates.push_back({tester->DelayTime(), tester->OverLoadNum()});
            answered.push_back(tester.get());
        }
    }
    std::string host;
    int port = 0;
    if (const int best = ChooseBest(candidates, m_IPOverload); best >= 0) {
        host = answered[size_t(best)]->CurrentIP();
        port = answered[size_t(best)]->CurrentPort();
        CDebug::Log("------->>>最终找到最优IP是：{0}:{1}", host, port);
    } else {
        CDebug::Log("------->>>所有IP访问超时或无法建立有效链接！最大延迟配置是：{0}，负载是：{1}", m_IPDelay,
                    m_IPOverload);
    }
    const std::string text = fmt::format("（错误码：{0}-{1}）", slow, m_testers.size());
    const End end = std::move(m_end);
    Stop(); // `end` may start the next test
    if (end)
        end(host, port, text);
}

int NetAdapter::ChooseBest(const std::vector<Candidate>& candidates, int fullLoad)
{
    if (candidates.empty())
        return -1;
    constexpr int kNear = 70; // milliseconds
    const auto byDelay = [](const Candidate& one, const Candidate& other) { return one.delay < other.delay; };
    const int64_t shortest = std::min_element(candidates.begin(), candidates.end(), byDelay)->delay;
    const auto isFirst = [&](const Candidate& candidate) {
        return candidate.delay <= shortest + kNear && float(candidate.load) <= 0.95f * float(fullLoad);
    };
    const bool isAnyFirst = std::any_of(candidates.begin(), candidates.end(), isFirst);
    int best = -1;
    for (int i = 0; i < int(candidates.size()); ++i)
        if (isFirst(candidates[size_t(i)]) == isAnyFirst &&
            (best < 0 || candidates[size_t(i)].load < candidates[size_t(best)].load))
            best = i;
    return best;
}
