// The player's role in the small town, with a server that answers each of its requests after a while. Keeps what was
// asked for.
#pragma once

#include "game/player/assistant_ai.h"
#include "game/player/player_self.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/skill_messages.h"
#include "game/roles/testing/test_town.h"
#include "game/stores/prompts.h"

#include <deque>
#include <functional>
#include <random>
#include <string>

class TestPlayer : public PlayerSelf {
public:
    using PlayerSelf::SendPkg;
    void SendPkg(const protocol::Layout& layout, const void* message) override
    {
        using namespace protocol;
        if (&layout == &MoveReq::kLayout) {
            const auto& step = *static_cast<const MoveReq*>(message);
            const ::Tile to = TestTown::Town().ToClient({step.dst_x, step.dst_y});
            sent += fmt::format("{} {},{} ", step.type ? "run" : "walk", to.x, to.z);
            const bool isTooLong = to.Distance(m_told) > (step.type ? 2 : 1);
            tooLong += isTooLong;
            if (!isTooLong)
                m_told = to;
            Answer([this, idx = step.idx, isTooLong, at = TestTown::Town().ToServer(m_told)] {
                OnMoveAck(at.x, at.y, idx, !isTooLong);
            });
        } else if (&layout == &SpellGrid::kLayout) {
            const auto& spell = *static_cast<const SpellGrid*>(message);
            sent += fmt::format("{}@{},{} ", spell.id, spell.target_x, TestTown::kSize - 1 - spell.target_y);
            AnswerSpell(spell.id, spell.idx);
        } else if (&layout == &SpellTarget::kLayout) {
            const auto& spell = *static_cast<const SpellTarget*>(message);
            sent += fmt::format("{}>{} ", spell.id, spell.target == DBID ? 0 : spell.target & 0xffff);
            AnswerSpell(spell.id, spell.idx);
        } else if (&layout == &SkillSwitch::kLayout) {
            const auto& change = *static_cast<const SkillSwitch*>(message);
            sent += fmt::format("{}={} ", change.id, change.active);
        } else if (&layout == &RideReq::kLayout) {
            sent += "ride ";
        } else if (&layout == &ItemApply::kLayout) {
            sent += fmt::format("item{} ", static_cast<const ItemApply*>(message)->item_guid);
        } else if (&layout == &ItemPickUp::kLayout) {
            sent += "takes ";
        } else if (&layout == &TurnReq::kLayout) {
            ++turns;
        }
    }

    // What left since it was asked last.
    std::string Sent() { return std::exchange(sent, {}); }
    // Frames, with the answers that are due.
    void Pass(int milliseconds)
    {
        for (int time = 0; time < milliseconds; time += 20) {
            TestTown::Frame();
            Assistant().Update(); // it has no line to the server that it would wait for
            while (!m_answers.empty() && m_answers.front().at <= TimerManager::Instance().g_curTime) {
                const std::function<void()> answer = std::move(m_answers.front().act);
                m_answers.pop_front();
                answer();
            }
        }
    }
    // He comes into view anew, with all that he needs.
    void Appear(int job, ::Tile tile)
    {
        protocol::PlayerAppearNtf64 look =
            TestTown::Guest(TestTown::kSelf, uint16_t(tile.x), uint16_t(TestTown::kSize - 1 - tile.z), "阿澈");
        look.job = uint8_t(job);
        look.mp = look.max_mp = 100;
        look.attack_speed = 1000;
        TestTown::Tell(look);
        m_RoleProperty.Property[protocol::role_max_weight] = 100;
        m_told = tile;
    }
    void Learn(uint16_t id, uint16_t link, std::function<void(SkillDB&)> more = {})
    {
        SkillDB row;
        row.Id = id;
        row.Linkage = link;
        row.SkillId = id;
        row.Type = skill_type_fight;
        row.MaxCastDistance = 1;
        row.Chain = id; // it rests alone
        row.Direction = true;
        if (more)
            more(row);
        SkillDBMgr::Instance().Add(id, row);
        m_PlayerSkillList.push_back({.ID = id, .LinkID = link});
    }

    uint32_t delay = 150; // milliseconds until an answer
    uint32_t uneven = 0;  // at most so many more
    int refusal = 0;      // of spells
    int turns = 0;
    int tooLong = 0; // steps that no server would allow
    std::string sent;

private:
    void AnswerSpell(uint16_t id, uint16_t idx)
    {
        Answer([this, id, idx] {
            protocol::SpellAck ack;
            ack.id = id;
            ack.idx = idx;
            ack.ecode = refusal;
            TestTown::Tell(ack);
        });
    }
    void Answer(std::function<void()> act)
    {
        const uint32_t at = TimerManager::Instance().g_curTime + delay + (uneven ? uint32_t(m_random()) % uneven : 0);
        m_answers.push_back({m_answers.empty() ? at : std::max(at, m_answers.back().at), std::move(act)});
    }
    ::Tile m_told;
    std::minstd_rand m_random;
    struct Waiting {
        uint32_t at;
        std::function<void()> act;
    };
    std::deque<Waiting> m_answers;
};

class TestFight {
public:
    TestFight()
    {
        Prompts::AddSysMsg.Fill([this](const std::string& text) { told += text + ";"; });
    }
    ~TestFight() { Prompts::AddSysMsg.Fill(nullptr); }
    TestPlayer& Me() { return static_cast<TestPlayer&>(TestTown::Me()); }
    static ::Tile Here(int x, int z) { return {x, z}; }
    Monster& Crab(uint64_t number, int x, int z)
    {
        return TestTown::Come(TestTown::Creature(number, uint16_t(x), uint16_t(TestTown::kSize - 1 - z)));
    }

    std::string told; // over the scene

private:
    const DoorFilled<NodeRef<Player>()> m_self{RoleManager::MakePlayerSelf,
                                               []() -> NodeRef<Player> { return Node::Make<TestPlayer>(); }};

public:
    TestTown town;
};
