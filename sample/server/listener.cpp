#include "sample/server/listener.h"

#include <fmt/format.h>

#include <arpa/inet.h>
#include <cerrno>
#include <cstring>
#include <netinet/in.h>
#include <stdexcept>
#include <sys/socket.h>

namespace sample {

Listener::Listener(std::string_view owner, uint16_t port)
    : m_socket(::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0))
{
    const int on = 1;
    ::setsockopt(Socket(), SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(port);
    socklen_t size = sizeof address;
    if (::bind(Socket(), reinterpret_cast<sockaddr*>(&address), size) != 0 || ::listen(Socket(), SOMAXCONN) != 0 ||
        ::getsockname(Socket(), reinterpret_cast<sockaddr*>(&address), &size) != 0)
        throw std::runtime_error(fmt::format("{} can't listen on port {}: {}", owner, port, std::strerror(errno)));
    m_port = ntohs(address.sin_port);
}

Descriptor Listener::Accept()
{
    return Descriptor(::accept4(Socket(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
}

} // namespace sample
