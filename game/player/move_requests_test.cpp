#include "game/player/move_requests.h"

#include "game/protocol/combat_messages.h"
#include "game/protocol/map_messages.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace protocol;

namespace {

// What happens at a time, and what leaves because of it.
struct Event {
    uint32_t time;
    enum { Step, Spell, Accepted, Refused, Frame } what;
    uint32_t idx;
    const char* sent;
};

void Play(MoveRequests& requests, std::string& sent, std::initializer_list<Event> events, uint32_t start = 1000)
{
    const MoveRequests::Pace pace{400, 500, 1200};
    for (const Event& event : events) {
        SCOPED_TRACE(event.time);
        const uint32_t now = start + event.time;
        sent.clear();
        if (event.what == Event::Step) {
            MoveReq step;
            step.idx = event.idx;
            requests.Add(now, step, pace);
        } else if (event.what == Event::Spell) {
            SpellGrid spell;
            spell.idx = u16(event.idx);
            requests.Add(now, spell, pace);
        } else if (event.what != Event::Frame) {
            requests.OnMoveAck(now, event.idx, event.what == Event::Accepted);
        }
        requests.Update(now, pace);
        EXPECT_EQ(sent, event.sent);
    }
}

class MoveRequestsTest : public testing::Test {
protected:
    std::string m_sent;
    MoveRequests m_requests{[this](const MoveRequests::Request& request) {
        m_sent += request.index() == 0 ? fmt::format("step {} ", std::get<0>(request).idx)
                                       : fmt::format("spell {} ", std::get<1>(request).idx);
        return true;
    }};
};

TEST_F(MoveRequestsTest, LeaveAtThePaceOfTheSteps)
{
    for (const uint32_t start : {1000u, 0xFFFFFF00u}) { // the clock starts over in the middle of it
        m_requests = MoveRequests([this](const MoveRequests::Request& request) {
            m_sent += fmt::format("step {} ", std::get<0>(request).idx);
            return true;
        });
        Play(m_requests, m_sent,
             {{0, Event::Step, 1, "step 1 "},
              {150, Event::Accepted, 1, ""},
              {390, Event::Step, 2, ""}, // ten milliseconds early
              {399, Event::Frame, 0, ""},
              {400, Event::Frame, 0, "step 2 "},
              {800, Event::Step, 3, ""}, // the answer is late
              {900, Event::Frame, 0, ""},
              {950, Event::Accepted, 2, "step 3 "}},
             start);
    }
    EXPECT_EQ(m_requests.GetMoveNetDelayTick(), 550);
}

TEST_F(MoveRequestsTest, TheRoleStandsWhenAnswersStayAway)
{
    Play(m_requests, m_sent, {{0, Event::Step, 1, "step 1 "}, {400, Event::Step, 2, ""}});
    EXPECT_TRUE(m_requests.ServerAckSucess());
    Play(m_requests, m_sent, {{800, Event::Step, 3, ""}});
    EXPECT_FALSE(m_requests.ServerAckSucess());
    Play(m_requests, m_sent, {{4000, Event::Frame, 0, ""}});
    EXPECT_FALSE(m_requests.HasWaitedTooLong(1000 + 4300));
    EXPECT_TRUE(m_requests.HasWaitedTooLong(1000 + 4301));
    EXPECT_FALSE(m_requests.HasWaitedTooLong(1000 + 4302)) << "told once";
    Play(m_requests, m_sent, {{5000, Event::Accepted, 1, "step 2 "}, {5100, Event::Accepted, 2, ""}});
    EXPECT_TRUE(m_requests.ServerAckSucess());
}

TEST_F(MoveRequestsTest, ARefusalDropsWhatIsBehindIt)
{
    Play(m_requests, m_sent,
         {{0, Event::Step, 1, "step 1 "},
          {400, Event::Step, 2, ""},
          {450, Event::Refused, 1, ""},
          {900, Event::Frame, 0, ""}});
    EXPECT_EQ(m_requests.MoveCount, 0);
    Play(m_requests, m_sent, {{1000, Event::Step, 3, "step 3 "}, {1100, Event::Accepted, 77, ""}});
}

TEST_F(MoveRequestsTest, SpellsStandInTheSameLine)
{
    Play(m_requests, m_sent,
         {{0, Event::Step, 1, "step 1 "},
          {50, Event::Spell, 9, ""},
          {100, Event::Accepted, 1, ""},
          {400, Event::Frame, 0, "spell 9 "}});
    m_requests.OnSpellAck(9);
    Play(m_requests, m_sent,
         {{500, Event::Step, 2, ""}, {899, Event::Frame, 0, ""}, {900, Event::Frame, 0, "step 2 "}});
}

} // namespace
