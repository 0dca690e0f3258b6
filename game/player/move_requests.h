// The steps of the player's own role on their way to the server. One request waits for its answer; those behind it are
// held back, so that they leave at the pace of the steps. Spells at a tile stand in the same line. When the answers
// stay away, the role has to stand still.
//
// It knows neither role nor map: whoever owns it hands over the game clock with every call.
#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <functional>
#include <variant>
#include <vector>

namespace protocol {
struct MoveReq;
struct SpellGrid;
} // namespace protocol

class MoveRequests {
public:
    using Request = std::variant<protocol::MoveReq, protocol::SpellGrid>;
    // Milliseconds that the role needs at the moment.
    struct Pace {
        uint32_t step = 0;
        uint32_t afterSpell = 0; // until it may move
        uint32_t betweenBlows = 0;
    };

    // `send` answers whether the request went out: a spell doesn't while a map is loaded, and nobody waits for it then.
    explicit MoveRequests(std::function<bool(const Request&)> send);
    ~MoveRequests();
    MoveRequests& operator=(MoveRequests&&);

    void Add(uint32_t now, const Request& request, const Pace& pace);
    // Once a frame: looks whether the answers come in time, and sends what is due.
    void Update(uint32_t now, const Pace& pace);
    // The answer to a step. A refused one takes all others along.
    void OnMoveAck(uint32_t now, uint32_t idx, bool accepted);
    void OnSpellAck(uint16_t idx) { Forget(Spell, idx); }
    void Clear();
    void Reset(); // the role begins anew

    // False while too many are under way: the role stands still.
    bool ServerAckSucess() const { return m_ServerAckSucess; }
    // Whether the role has run as far ahead as it may.
    bool IsAhead() const { return MoveCount >= MaxMoveCount; }
    int MoveCount = 0; // sent, not answered
    // Since when the answers are missing; 0 while they come. Asked for once, it starts anew.
    bool HasWaitedTooLong(uint32_t now);

    // Milliseconds from a step to its answer.
    int GetMoveNetDelayTick() const;
    // The pace then counts from the answers.
    void SetDetchMoveReq(bool on) { m_DetchReq = on; }
    bool IsDetached() const { return m_DetchReq; }
    // Something left at that very moment.
    bool HasSentAt(uint32_t now) const { return m_LastSendReqType != None && m_LastSendReqTick == now; }

private:
    static constexpr size_t PRE_MOVECOUNT = 1; // may wait for an answer
    static constexpr int MaxMoveCount = 2;
    enum Kind { None, Step, Spell };
    struct Sent {
        Kind kind;
        uint32_t idx;
    };
    struct Held;

    static Kind KindOf(const Request& request);
    void Send(uint32_t now, const Request& request, const Pace& pace);
    void Forget(Kind kind, uint32_t idx);
    void FallBehind(uint32_t now);

    std::function<bool(const Request&)> m_Send;
    std::vector<Sent> m_WaitServerAckList;
    std::vector<Held> m_SendDelayReqList;
    uint32_t m_LastSendReqTick = 0;
    Kind m_LastSendReqType = None;
    uint32_t m_ReqSendTickSlice = 0;  // until the next one may follow a step
    int32_t m_CurTickcountErrorV = 0; // how late the last one left
    bool m_DetchReq = false;
    bool m_ServerAckSucess = true;
    bool m_ConectStatus = true;
    uint32_t m_ServerFailedTime = 0;
    uint32_t m_SendMoveTick = 0;
    bool m_IsTimed = false; // the time above is one
    std::deque<int32_t> m_MoveDelayTickList;
};
