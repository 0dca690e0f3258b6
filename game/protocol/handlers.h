// Who acts on which message. Features register functions for the messages that they know:
//
//     Handlers::On<MoveAck>([](MoveAck& move) { ... });
//
// A handler may dispatch other messages, and may take things out of its own when nobody else handles it. Main thread
// only.
#pragma once

#include "game/protocol/codec.h"

#include <concepts>
#include <functional>
#include <utility>

namespace protocol {

class Handlers {
public:
    // For the rest of the program. Several handlers of one message are called in the order in which they came.
    template <Declared T, std::invocable<T&> Function>
    static void On(Function handler)
    {
        Add(T::kLayout, [handler = std::move(handler)](void* message) mutable { handler(*static_cast<T*>(message)); });
    }

    // The same for a message known at run time only.
    static void Add(const Layout& layout, std::function<void(void*)> handler);

    // Decodes the message and calls its handlers; without any, nothing is read. What they throw goes to the caller.
    // Answers false with `fault` set when there is no such message or its body is wrong.
    static bool Dispatch(u16 module, u16 protocol, Bytes body, std::string& fault);

    // Calls the handlers of a message that came another way than as a package of its own.
    template <Declared T>
    static void Call(T& message)
    {
        Call(T::kLayout, &message);
    }
    static void Call(const Layout& layout, void* message);
    static bool HasAny(const Layout& layout);

    // Whoever handles `to` also gets each `from` that arrives, converted.
    using ConvertMessage = void (*)(const Layout& from, const void* source, const Layout& to, void* target);
    static void Forward(const Layout& from, const Layout& to, ConvertMessage convert);

    // Forgets all handlers, for tests. Not while one runs.
    static void Clear();
};

} // namespace protocol
