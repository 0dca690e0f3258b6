#include "sample/server/frame_server.h"

#include <fmt/format.h>

#include <arpa/inet.h>
#include <cerrno>
#include <cstring>
#include <netinet/in.h>
#include <stdexcept>
#include <sys/socket.h>

namespace sample {

FrameServer::FrameServer(uint16_t port, const std::string& name)
    : m_listener(::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0))
{
    const int on = 1;
    ::setsockopt(m_listener.Get(), SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(port);
    socklen_t size = sizeof address;
    if (::bind(m_listener.Get(), reinterpret_cast<sockaddr*>(&address), size) != 0 ||
        ::listen(m_listener.Get(), SOMAXCONN) != 0 ||
        ::getsockname(m_listener.Get(), reinterpret_cast<sockaddr*>(&address), &size) != 0)
        throw std::runtime_error(fmt::format("{} can't listen on port {}: {}", name, port, std::strerror(errno)));
    m_port = ntohs(address.sin_port);
}

void FrameServer::Poll(const std::function<void(Guest&)>& greet,
                       const std::function<bool(Guest&, protocol::Bytes)>& answer)
{
    while (true) {
        Descriptor socket(::accept4(m_listener.Get(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
        if (!socket)
            break;
        m_guests.push_back(std::make_unique<Guest>(Guest{FrameStream(std::move(socket))}));
        greet(*m_guests.back());
    }
    for (const auto& guest : m_guests) {
        const auto received = guest->stream.Receive([&](protocol::Bytes frame) { return answer(*guest, frame); });
        guest->isDone = !guest->stream.Flush() || received >= FrameStream::Received::End;
    }
    std::erase_if(m_guests, [](const auto& guest) { return guest->isDone; });
}

} // namespace sample
