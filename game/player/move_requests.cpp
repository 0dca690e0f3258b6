#include "game/player/move_requests.h"

#include "game/protocol/combat_messages.h"
#include "game/protocol/map_messages.h"

#include <algorithm>
#include <numeric>

using namespace protocol;

namespace {

constexpr uint32_t kAfterBlow = 20; // milliseconds more between two blows that were held back

uint32_t IdOf(const MoveRequests::Request& request)
{
    return std::visit([](const auto& message) { return uint32_t(message.idx); }, request);
}

} // namespace

struct MoveRequests::Held {
    Request request;
    uint32_t sendTick; // game clock
    uint32_t distance; // to whatever goes out before it
};

MoveRequests::MoveRequests(std::function<bool(const Request&)> send) : m_Send(std::move(send)) {}

MoveRequests::~MoveRequests() = default;

MoveRequests& MoveRequests::operator=(MoveRequests&&) = default;

MoveRequests::Kind MoveRequests::KindOf(const Request& request)
{
    return request.index() == 0 ? Step : Spell;
}

void MoveRequests::Add(uint32_t now, const Request& request, const Pace& pace)
{
    if (m_DetchReq)
        m_CurTickcountErrorV = 0;
    const bool isBlow = KindOf(request) == Spell;
    const uint32_t spacing = m_LastSendReqType == Spell  ? (isBlow ? m_ReqSendTickSlice : pace.afterSpell)
                             : m_LastSendReqType == Step ? m_ReqSendTickSlice
                                                         : 0;
    if (now - m_LastSendReqTick < spacing || !m_SendDelayReqList.empty() || !m_WaitServerAckList.empty()) {
        const uint32_t before = m_SendDelayReqList.empty() ? m_LastSendReqTick : m_SendDelayReqList.back().sendTick;
        const uint32_t distance = isBlow ? pace.betweenBlows + kAfterBlow : pace.step;
        m_SendDelayReqList.push_back({request, before + spacing + uint32_t(m_CurTickcountErrorV), distance});
    } else {
        m_CurTickcountErrorV = 0;
        Send(now, request, pace);
    }
    if (m_WaitServerAckList.size() > PRE_MOVECOUNT)
        FallBehind(now);
}

void MoveRequests::Send(uint32_t now, const Request& request, const Pace& pace)
{
    if (!m_Send(request))
        return;
    m_LastSendReqType = KindOf(request);
    m_WaitServerAckList.push_back({m_LastSendReqType, IdOf(request)});
    if (!m_DetchReq)
        m_LastSendReqTick = now;
    m_ReqSendTickSlice = m_LastSendReqType == Step ? pace.step : pace.betweenBlows;
    MoveCount += m_LastSendReqType == Step;
}

void MoveRequests::FallBehind(uint32_t now)
{
    m_ServerAckSucess = false;
    if (m_ConectStatus)
        m_ServerFailedTime = now;
    m_ConectStatus = false;
}

void MoveRequests::Update(uint32_t now, const Pace& pace)
{
    if (m_WaitServerAckList.size() > PRE_MOVECOUNT || m_SendDelayReqList.size() > (m_DetchReq ? 0 : PRE_MOVECOUNT)) {
        FallBehind(now);
    } else {
        m_ServerAckSucess = m_ConectStatus = true;
        m_ServerFailedTime = now;
    }

    if (m_WaitServerAckList.size() >= PRE_MOVECOUNT)
        return;
    // A blow may overtake a step, but steps keep their order: the server has to know where each begins.
    bool isStepHeld = false;
    const auto due = std::ranges::find_if(m_SendDelayReqList, [&](const Held& held) {
        const bool isStep = KindOf(held.request) == Step, hasToWait = isStep && isStepHeld;
        isStepHeld |= isStep;
        return !hasToWait && int32_t(now - held.sendTick) >= 0;
    });
    if (due == m_SendDelayReqList.end())
        return;
    const Held held = std::move(*due);
    m_SendDelayReqList.erase(due);
    if (KindOf(held.request) == Step) {
        m_CurTickcountErrorV = m_DetchReq ? 0 : int32_t(held.sendTick - now);
        m_SendMoveTick = now;
        m_IsTimed = true;
    }
    Send(now, held.request, pace);
    for (Held& other : m_SendDelayReqList)
        other.sendTick = now + other.distance;
}

void MoveRequests::Forget(Kind kind, uint32_t idx)
{
    const auto sent =
        std::ranges::find_if(m_WaitServerAckList, [&](const Sent& one) { return one.kind == kind && one.idx == idx; });
    if (sent != m_WaitServerAckList.end())
        m_WaitServerAckList.erase(sent);
}

void MoveRequests::OnMoveAck(uint32_t now, uint32_t idx, bool accepted)
{
    constexpr size_t kTimes = 10;
    if (m_DetchReq)
        m_LastSendReqTick = now;
    if (std::exchange(m_IsTimed, false)) {
        m_MoveDelayTickList.push_back(int32_t(now - m_SendMoveTick));
        if (m_MoveDelayTickList.size() > kTimes)
            m_MoveDelayTickList.pop_front();
    }
    MoveCount = std::max(MoveCount - 1, 0);
    if (accepted)
        return Forget(Step, idx);
    Clear();
    MoveCount = 0;
}

void MoveRequests::Clear()
{
    m_WaitServerAckList.clear();
    m_SendDelayReqList.clear();
    m_ServerAckSucess = true;
}

void MoveRequests::Reset()
{
    Clear();
    MoveCount = 0;
}

bool MoveRequests::HasWaitedTooLong(uint32_t now)
{
    constexpr uint32_t kPatience = 3500; // milliseconds
    if (m_ConectStatus || now - m_ServerFailedTime <= kPatience)
        return false;
    m_ConectStatus = true;
    return true;
}

int MoveRequests::GetMoveNetDelayTick() const
{
    constexpr int kUnknown = 100;
    return m_MoveDelayTickList.empty() ? kUnknown
                                       : std::accumulate(m_MoveDelayTickList.begin(), m_MoveDelayTickList.end(), 0) /
                                             int(m_MoveDelayTickList.size());
}
