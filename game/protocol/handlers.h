// Who acts on which message. Features register functions for the messages that they know:
//
//     Handlers::On<MoveAck>([](MoveAck& move) { ... });
//
// A handler may take things out of its message and may dispatch others. Main thread only.
#pragma once

#include "game/protocol/codec.h"

#include <functional>
#include <utility>

namespace protocol {

class Handlers {
public:
    // For the rest of the program. Several handlers of one message are called in the order in which they came.
    template <Declared T>
    static void On(std::function<void(T&)> handler)
    {
        Add(T::kLayout, [handler = std::move(handler)](void* message) { handler(*static_cast<T*>(message)); });
    }

    // Decodes the message and calls its handlers; without any, nothing is read. What they throw goes to the caller.
    // Answers false with `fault` set when there is no such message or its body is wrong.
    static bool Dispatch(u16 module, u16 protocol, Bytes body, std::string& fault);

    // Forgets all handlers, for tests.
    static void Clear();

private:
    static void Add(const Layout& layout, std::function<void(void*)> handler);
};

} // namespace protocol
