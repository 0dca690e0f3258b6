#include "game/net/name_lookup.h"

#include <arpa/inet.h>
#include <chrono>
#include <netdb.h>
#include <netinet/in.h>
#include <thread>

namespace {

std::string AddressOf(const std::string& host)
{
    addrinfo hints{}, *found = nullptr;
    hints.ai_family = AF_INET;
    hints.ai_socktype = SOCK_STREAM;
    if (::getaddrinfo(host.c_str(), nullptr, &hints, &found) != 0)
        return {};
    char text[INET_ADDRSTRLEN] = "";
    ::inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(found->ai_addr)->sin_addr, text, sizeof text);
    ::freeaddrinfo(found);
    return text;
}

} // namespace

NameLookup::NameLookup(const std::string& host)
{
    std::promise<std::string> answer;
    m_address = answer.get_future().share();
    in_addr numeric;
    if (::inet_pton(AF_INET, host.c_str(), &numeric) == 1) {
        answer.set_value(host);
        return;
    }
    // The system may take half a minute, and nobody can call it back: the thread belongs to nobody.
    std::thread([host, answer = std::move(answer)]() mutable { answer.set_value(AddressOf(host)); }).detach();
}

bool NameLookup::IsDone() const
{
    return m_address.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

std::string NameLookup::Address() const
{
    return IsDone() ? m_address.get() : std::string();
}

std::string NameLookup::Find(const std::string& host, int milliseconds)
{
    const NameLookup lookup(host);
    lookup.m_address.wait_for(std::chrono::milliseconds(milliseconds));
    return lookup.Address();
}
