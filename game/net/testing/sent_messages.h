// What the client sends, a line for each message, with "hero: " before what goes in the hero's name. Needs the
// framework's modules, and no connection.
//
//     SentMessages sent;
//     PressBuy();
//     EXPECT_THAT(sent.Take(), ElementsAre("TradeMallBuy index=4 num=2"));
#pragma once

#include "game/net/sent_watch.h"
#include "game/protocol/codec.h"

#include <string>
#include <utility>
#include <vector>

class SentMessages {
public:
    SentMessages()
    {
        SentWatch::See = [this](const protocol::Layout& layout, const void* message) {
            m_lines.push_back((SentWatch::Hero ? "hero: " : "") + protocol::Dump(layout, message));
        };
    }
    ~SentMessages() { SentWatch::See = nullptr; }
    SentMessages(const SentMessages&) = delete;
    SentMessages& operator=(const SentMessages&) = delete;

    std::vector<std::string> Take() { return std::exchange(m_lines, {}); }

private:
    std::vector<std::string> m_lines;
};
