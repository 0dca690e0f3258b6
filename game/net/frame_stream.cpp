#include "game/net/frame_stream.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

constexpr size_t kMostUnsent = 64 << 20;
constexpr size_t kBlock = 64 << 10;
constexpr int kBlocksPerCall = 64; // so that one busy peer can't hold up the frame

bool IsPending(int error)
{
    return error == EAGAIN || error == EWOULDBLOCK || error == EINTR;
}

} // namespace

Descriptor& Descriptor::operator=(Descriptor&& other) noexcept
{
    std::swap(m_number, other.m_number);
    return *this;
}

Descriptor::~Descriptor()
{
    if (m_number >= 0)
        ::close(m_number);
}

FrameStream::FrameStream(Descriptor socket) : m_socket(std::move(socket))
{
    ::fcntl(Socket(), F_SETFL, ::fcntl(Socket(), F_GETFL) | O_NONBLOCK);
    const int on = 1; // small messages leave at once
    ::setsockopt(Socket(), IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

bool FrameStream::Send(Bytes bytes)
{
    while (!HasUnsent() && !bytes.empty()) {
        const ssize_t sent = ::send(Socket(), bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (sent < 0 && !IsPending(errno))
            return false;
        if (sent < 0)
            break;
        bytes = bytes.subspan(size_t(sent));
    }
    return Gather(bytes);
}

bool FrameStream::Gather(Bytes bytes)
{
    if (m_unsent.Size() - m_unsentFrom + bytes.size() > kMostUnsent)
        return false;
    m_unsent.Append(bytes);
    return true;
}

bool FrameStream::Flush()
{
    while (HasUnsent()) {
        const Bytes rest = Bytes(m_unsent).subspan(m_unsentFrom);
        const ssize_t sent = ::send(Socket(), rest.data(), rest.size(), MSG_NOSIGNAL);
        if (sent < 0)
            return IsPending(errno);
        m_unsentFrom += size_t(sent);
    }
    m_unsent.Clear();
    m_unsentFrom = 0;
    return true;
}

FrameStream::Received FrameStream::Receive(const std::function<bool(Bytes frame)>& take)
{
    Received result = Received::Nothing;
    for (int block = 0; block < kBlocksPerCall; ++block) {
        const size_t before = m_received.Size();
        const ssize_t read = ::recv(Socket(), m_received.Add(kBlock), kBlock, 0);
        m_received.Cut(before + size_t(std::max<ssize_t>(read, 0)));
        if (read == 0)
            return Received::End;
        if (read < 0)
            return IsPending(errno) ? result : Received::Broken;
        result = Received::Something;

        size_t from = 0;
        while (m_received.Size() - from >= sizeof(uint32_t)) {
            uint32_t length;
            std::memcpy(&length, m_received.Data() + from, sizeof length);
            if (length < sizeof length || length > kLongestFrame)
                return Received::BadLength;
            if (m_received.Size() - from < length)
                break;
            if (!take(Bytes(m_received).subspan(from, length)))
                return Received::Stopped;
            from += length;
        }
        const size_t rest = m_received.Size() - from;
        if (from && rest)
            std::memmove(m_received.Data(), m_received.Data() + from, rest);
        m_received.Cut(rest);
    }
    return result;
}

void FrameStream::FinishSending()
{
    ::shutdown(Socket(), SHUT_WR);
}
