/*
 * Reads the device's clock and network state, finds IPv4 addresses in texts, asks a time server,
 * and times TCP connections. The kind of link comes from one fact of the device, and being online
 * also takes a usable address. The time query blocks its caller, while a PingTest starts
 * connecting in its constructor and gets its result later through the callbacks of Sockets.
 * PingAdapter owns one such test per host.
 */
#include "game/net/network_utility.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"

#include <arpa/inet.h>
#include <cerrno>
#include <chrono>
#include <cmath>
#include <cstring>
#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>
#include <stdexcept>
#include <sys/socket.h>

int64_t NetworkUtility::GetTickCountM()
{
    return engine::Clock::UtcMilliseconds();
}

int64_t NetworkUtility::GetTickCount()
{
    return std::llrint(double(GetTickCountM()) / 1000); // halves go to the even second
}

bool NetworkUtility::IsNetworkOnline()
{
    return engine::Device::Fact("network") != "none" && !GetAllIPAddress().empty();
}

bool NetworkUtility::IsWifiLink()
{
    const std::string link = engine::Device::Fact("network");
    // With an empty fact the kind of link isn't known, and being online counts as a local network.
    return link.empty() ? IsNetworkOnline() : link == "wifi";
}

bool NetworkUtility::IsCarrierLink()
{
    return engine::Device::Fact("network") == "mobile";
}

bool NetworkUtility::IsIPMatch(std::string_view text)
{
    // The first and the last number may be part of longer ones, so only the two in the middle are looked at closely.
    const auto isDigit = [&](size_t at) { return at < text.size() && text[at] >= '0' && text[at] <= '9'; };
    // Takes one to three digits up to 255 without a leading zero: 0 passes, 02 and 256 don't. A
    // fourth digit stands where the dot must be and fails too.
    const auto skipMiddle = [&](size_t at) -> size_t { // behind its dot; 0 when there is none
        size_t end = at;
        int value = 0;
        while (isDigit(end) && end < at + 3)
            value = value * 10 + (text[end++] - '0');
        const bool isNumber = end > at && value <= 255 && (text[at] != '0' || end == at + 1);
        return isNumber && end < text.size() && text[end] == '.' ? end + 1 : 0;
    };
    for (size_t dot = text.find('.', 1); dot < text.size(); dot = text.find('.', dot + 1)) {
        size_t at = isDigit(dot - 1) ? skipMiddle(dot + 1) : 0;
        at = at ? skipMiddle(at) : 0;
        if (at && isDigit(at))
            return true;
    }
    return false;
}

std::vector<std::string> NetworkUtility::GetAllIPAddress()
{
    std::vector<std::string> addresses;
    ifaddrs* all = nullptr;
    if (::getifaddrs(&all) != 0)
        return addresses;
    for (const ifaddrs* one = all; one; one = one->ifa_next) {
        // An interface may have no address at all, so the pointer is checked before its family.
        const bool isUsable = one->ifa_addr && one->ifa_addr->sa_family == AF_INET && one->ifa_flags & IFF_UP &&
                              !(one->ifa_flags & IFF_LOOPBACK);
        char text[INET_ADDRSTRLEN];
        if (isUsable &&
            ::inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(one->ifa_addr)->sin_addr, text, sizeof text))
            addresses.emplace_back(text);
    }
    ::freeifaddrs(all);
    return addresses;
}

std::string NetworkUtility::GetDeviceInfo(bool refresh)
{
    static std::string info;
    if (!info.empty() && !refresh)
        return info;
    const auto word = [](bool value) { return value ? "True" : "False"; };
    info = "=========================NET INFORMATION START=========================\n";
    info += fmt::format("网络状态: {}\nWIFI网络状态: {}\n数据网络状态: {}\n", word(IsNetworkOnline()),
                        word(IsWifiLink()), word(IsCarrierLink()));
    for (const std::string& address : GetAllIPAddress())
        info += "IP : " + address + "\n";
    info += "=========================NET INFORMATION  END=========================\n";
    return info;
}

int64_t NetworkUtility::GetNtpTime()
{
    constexpr int kWait = 300; // milliseconds, for the name and for the answer
    sockaddr_in server{};
    server.sin_family = AF_INET;
    server.sin_port = htons(uint16_t(NtpPort));
    if (::inet_pton(AF_INET, NameLookup::Find(NtpHost, kWait).c_str(), &server.sin_addr) != 1)
        throw std::runtime_error("the time server " + NtpHost + " has no address");

    const Descriptor socket(::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0));
    const timeval wait{0, kWait * 1000};
    ::setsockopt(socket.Get(), SOL_SOCKET, SO_RCVTIMEO, &wait, sizeof wait);
    uint8_t package[48] = {0x1B}; // version 3, client
    // Connecting a UDP socket sends nothing; it fixes the peer, so recv takes only that server's
    // packets. The answer overwrites the request in the same buffer.
    if (::connect(socket.Get(), reinterpret_cast<const sockaddr*>(&server), sizeof server) != 0 ||
        ::send(socket.Get(), package, sizeof package, 0) != sizeof package ||
        ::recv(socket.Get(), package, sizeof package, 0) != sizeof package)
        throw std::runtime_error("the time server " + NtpHost + " doesn't answer: " + std::strerror(errno));

    const auto number = [&](size_t at) {
        uint32_t value;
        std::memcpy(&value, package + at, sizeof value);
        return uint64_t(ntohl(value));
    };
    constexpr int64_t kFrom1900To1970 = 2'208'988'800'000;
    // Bytes 40 to 47 hold when the answer was sent: seconds since 1900, then a fraction in units
    // of 2^-32 seconds. A fraction of 2^31 gives 2^31 * 1000 >> 32 = 500 ms. The numbers are 64
    // bits wide so that the products fit.
    return int64_t(number(40) * 1000 + (number(44) * 1000 >> 32)) - kFrom1900To1970;
}

bool NetworkUtility::TestNtpTime()
{
    try {
        const int64_t now =
            std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch())
                .count();
        return std::abs(GetNtpTime() - now) < 86'400'000;
    } catch (const std::exception&) {
        return true;
    }
}

PingTest::PingTest(const std::string& address, int port)
    : m_startedAt(NetworkUtility::GetTickCountM()), m_session(Sockets::Instance().Connect(address, port, *this))
{
}

// Sockets calls back into this object, so a connection still under way has to end with it.
PingTest::~PingTest()
{
    Sockets::Instance().Disconnect(m_session);
}

void PingTest::OnEstablish(SocketSession session)
{
    // At least 1, since 0 stands for no answer yet.
    Tick = std::max(1, Sockets::Instance().RoundTripTime(session));
    // The member is 0 before Disconnect runs, so the destructor doesn't close this session again.
    Sockets::Instance().Disconnect(std::exchange(m_session, 0));
}

void PingTest::OnError(SocketSession, int systemError)
{
    // Errors other than a refusal leave Tick at 0, as if nobody had answered. The clock stands
    // still within a frame, so a refusal in the starting frame measures 0 and becomes 1.
    m_session = 0;
    if (systemError == ECONNREFUSED) // in whole frames
        Tick = int(std::max<int64_t>(1, NetworkUtility::GetTickCountM() - m_startedAt));
}

void PingAdapter::Connect(const std::string& host)
{
    // The new test is made before the old one for that host is destroyed.
    m_PingDic[host] = std::make_unique<PingTest>(host, Port);
}

int PingAdapter::GetTick(const std::string& host) const
{
    const auto test = m_PingDic.find(host);
    return test == m_PingDic.end() ? 0 : test->second->Tick;
}
