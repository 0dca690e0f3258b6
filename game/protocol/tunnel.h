// Protocol Buffers messages travel inside a framed one of their server. Their numbers stand in the schemas (*.proto).
//
//     Tunnel::On<pb::ClientGS::SpellNtf>([](const pb::ClientGS::SpellNtf& spell) { ... });
//     Modules::Net()->SendProtobufMsg(request);
//
// Main thread only.
#pragma once

#include "game/protocol/codec.h"

#include <google/protobuf/message.h>

#include <concepts>
#include <functional>
#include <utility>

namespace protocol {

class Tunnel {
public:
    // For the rest of the program. Several handlers of one message are called in the order in which they came.
    template <std::derived_from<google::protobuf::Message> T, std::invocable<const T&> Function>
    static void On(Function handler)
    {
        Add(*T::descriptor(), [handler = std::move(handler)](const google::protobuf::Message& message) mutable {
            handler(static_cast<const T&>(message));
        });
    }

    // 0 for a record that only stands inside messages.
    static u16 NumberOf(const google::protobuf::Descriptor& message);

    // The framed message that carries it. Empty when the message has no number or more than 65,535 bytes.
    static AnyMessage Wrap(const google::protobuf::Message& message);

    // Forgets all handlers, for tests.
    static void Clear();

private:
    static void Add(const google::protobuf::Descriptor& message,
                    std::function<void(const google::protobuf::Message&)> handler);
};

} // namespace protocol
