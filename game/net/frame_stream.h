// One TCP connection that never blocks and speaks in frames: each begins with its own length in 32 little-endian bits,
// itself included. The client and the sample server share it.
#pragma once

#include "game/protocol/codec.h"

#include <cstdint>
#include <functional>
#include <string_view>

// A file descriptor that closes itself.
class Descriptor {
public:
    explicit Descriptor(int number = -1) : m_number(number) {}
    Descriptor(Descriptor&& other) noexcept : m_number(other.m_number) { other.m_number = -1; }
    Descriptor& operator=(Descriptor&& other) noexcept;
    ~Descriptor();

    int Get() const { return m_number; }
    explicit operator bool() const { return m_number >= 0; }

private:
    int m_number;
};

class FrameStream {
public:
    using Bytes = protocol::Bytes;

    static constexpr uint32_t kLongestFrame = 4 << 20;

    // Of a connected or connecting socket, which becomes non-blocking.
    explicit FrameStream(Descriptor socket);

    int Socket() const { return m_socket.Get(); }

    // Sends now what the connection takes and keeps the rest, in order. False when the connection is broken, or when
    // the peer has taken nothing for so long that 64 MiB wait.
    bool Send(Bytes bytes);
    bool Gather(Bytes bytes); // the same, with the next Flush: one call for many frames
    bool Flush();
    bool HasUnsent() const { return m_unsentFrom < m_unsent.Size(); }

    // Reads what has arrived and gives out each whole frame; the bytes are valid during the call. `take` answers
    // whether to go on: after false the stream may be gone and isn't touched any more.
    enum class Received { Nothing, Something, End, Broken, BadLength, Stopped };
    Received Receive(const std::function<bool(Bytes frame)>& take);

    // Says that nothing more will be sent.
    void FinishSending();

private:
    Descriptor m_socket;
    protocol::Buffer m_unsent;
    size_t m_unsentFrom = 0;
    protocol::Buffer m_received; // the begin of a frame
};
