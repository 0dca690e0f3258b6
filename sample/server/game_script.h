// What the game server says and when, as a text that people write:
//
//     account lin secret                     # nobody else can log in; without such lines everybody can
//     role lin name="Lin" job=1 level=30     # fields of ROLE_BRIEF_INFO
//
//     on EnterGSReqEx roleguid=7             # when the client sends it, with these values
//         usual                              # what the server does by itself; left out, it doesn't
//         wait 200                           # milliseconds
//         send MoveNtf guid=7 dst_x=10 dst_y=20
//         send RoleAttrNtf role_guid=$roleguid attr_name=[18] attr_value=[600]
//         repeat 300                         # $i counts from 0
//             send MonsterAppearNtf guid=$(1000+i) x=$(10+i%20) y=$(10+i/20)
//
//     on connect                             # after the handshake
//     on leave                               # its `all` lines tell the others
//     every 5000                             # for each client that is in the world
//         all HeartBeatReq                   # to everybody in the world
//
// Further steps: `raw 0c0000…` sends these bytes, `close` ends the connection, `close 5000` also lets nobody in for so
// many milliseconds, `log …` writes a line. `random 20` sends so many messages of any kind with any content, and
// after `damage 10` so many of a thousand frames to this client come damaged. $name is a field of the message that
// began the block, $(…) a sum with + - * / % and brackets.
#pragma once

#include "game/protocol/codec.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace sample {

struct GameStep {
    enum Kind { Send, All, Raw, Wait, Usual, Close, Log, Random, Damage, Repeat, End } kind;
    std::string text;
    size_t end = 0; // of a repetition: the step behind it
    int line = 0;
};

struct GameBlock {
    std::string trigger; // "connect", "leave", a message's name, or empty for one that repeats by itself
    protocol::AnyMessage condition;
    std::vector<std::string> fields; // of the condition
    int period = 0;                  // milliseconds
    std::vector<GameStep> steps;

    bool IsFor(const protocol::Layout& layout, const void* message) const;
};

struct GameScript {
    std::map<std::string, std::string> accounts;            // name and password
    std::vector<std::pair<std::string, std::string>> roles; // account and fields
    std::vector<std::shared_ptr<const GameBlock>> blocks;

    // Answers an error text that names the line; the script is then as before.
    std::string Load(std::string_view text);
};

// A block on its way: where it stands and what it knows.
class GamePlay {
public:
    using Names = std::map<std::string, std::string>;

    GamePlay(std::shared_ptr<const GameBlock> block, protocol::AnyMessage cause)
        : m_block(std::move(block)), m_cause(std::move(cause))
    {
    }

    // The next step with its names filled in; null at the end. Waits are up to the caller.
    const GameStep* Next(std::string& text);
    const protocol::AnyMessage& Cause() const { return m_cause; }

    int64_t wakesAt = 0;

private:
    struct Loop {
        size_t begin;
        int64_t i, count;
    };

    std::string Fill(std::string_view text) const;
    std::string Value(std::string_view name) const;
    int64_t Sum(std::string_view& text, int level = 0) const;

    std::shared_ptr<const GameBlock> m_block;
    protocol::AnyMessage m_cause;
    std::vector<Loop> m_loops;
    size_t m_at = 0;
};

} // namespace sample
