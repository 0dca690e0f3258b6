#include "engine/core/shared_time.h"

#include "engine/core/log.h"

#include <arpa/inet.h>
#include <cstdlib>
#include <cstring>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

namespace engine {
namespace {

int s_server = -1;

} // namespace

std::string SharedTime::Join(const std::string& server)
{
    const size_t colon = server.rfind(':');
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = colon == server.npos ? 0 : htons(uint16_t(std::atoi(server.c_str() + colon + 1)));
    if (!address.sin_port || ::inet_pton(AF_INET, server.substr(0, colon).c_str(), &address.sin_addr) != 1)
        return server + " is no address with a port";
    const int on = 1;
    s_server = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (::connect(s_server, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0) {
        const std::string why = std::strerror(errno);
        ::close(std::exchange(s_server, -1));
        return "nobody counts frames at " + server + ": " + why;
    }
    ::setsockopt(s_server, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    return {};
}

bool SharedTime::IsOn()
{
    return s_server >= 0;
}

void SharedTime::Pass(uint32_t milliseconds)
{
    if (!IsOn())
        return;
    uint8_t answer;
    if (::send(s_server, &milliseconds, sizeof milliseconds, MSG_NOSIGNAL) == sizeof milliseconds &&
        ::recv(s_server, &answer, sizeof answer, 0) == sizeof answer)
        return;
    LogWarning("the server that counts the frames has ended; they take their time now");
    ::close(std::exchange(s_server, -1));
}

} // namespace engine
