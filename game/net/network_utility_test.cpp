/*
 * Checks the search for addresses in texts, name lookups that are abandoned, and the clock
 * comparison against a time server of its own. That server is a UDP socket on the loopback
 * address, served by a new thread for each request. NtpHost and NtpPort are static and keep the
 * values set here afterwards.
 */
#include "game/net/name_lookup.h"
#include "game/net/network_utility.h"

#include <gtest/gtest.h>

#include <arpa/inet.h>
#include <chrono>
#include <cstring>
#include <netinet/in.h>
#include <sys/socket.h>
#include <thread>

TEST(NetworkUtility, AddressesInTexts)
{
    const std::pair<const char*, bool> cases[] = {
        {"10.0.0.1", true},    {"at 255.255.255.255:80", true},
        {"1.2.3", false},      {"1.256.3.4", false},
        {"1.02.3.4", false},   {"game.example.com", false},
        {"", false},           {"v1.2.3.4", true},
        {"1.2.3.4.5.6", true}, {"....", false},
        {"1.2.3.x", false},
    };
    for (const auto& [text, isMatch] : cases)
        EXPECT_EQ(NetworkUtility::IsIPMatch(text), isMatch) << text;
}

TEST(NameLookup, MayBeGivenUpAtAnyTime)
{
    for (int i = 0; i < 100; ++i) {
        // The lookup is destroyed at the end of each turn, after a pause of 0 to 990 microseconds,
        // so it is given up at different stages.
        const NameLookup lookup("localhost");
        std::this_thread::sleep_for(std::chrono::microseconds(i * 10));
        EXPECT_TRUE(!lookup.IsDone() || lookup.Address() == "127.0.0.1");
    }
    EXPECT_EQ(NameLookup::Find("localhost", 10'000), "127.0.0.1");
    EXPECT_EQ(NameLookup::Find("10.1.2.3", 0), "10.1.2.3");
}

// A time server that is some hours off.
TEST(NetworkUtility, TheClockMayBeADayOff)
{
    const Descriptor socket(::socket(AF_INET, SOCK_DGRAM, 0));
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    ASSERT_EQ(::bind(socket.Get(), reinterpret_cast<sockaddr*>(&address), size), 0);
    ASSERT_EQ(::getsockname(socket.Get(), reinterpret_cast<sockaddr*>(&address), &size), 0);
    NetworkUtility::NtpHost = "127.0.0.1";
    NetworkUtility::NtpPort = ntohs(address.sin_port);

    for (const int hours : {-25, -23, 0, 23, 25}) {
        std::thread server([&] {
            uint8_t package[48];
            sockaddr_in client{};
            socklen_t clientSize = sizeof client;
            ::recvfrom(socket.Get(), package, sizeof package, 0, reinterpret_cast<sockaddr*>(&client), &clientSize);
            const auto now =
                std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch());
            // NTP counts from 1900, hence the offset of 2'208'988'800 seconds. The rest of the
            // answer is the request sent back, whose fraction is zero.
            const uint32_t seconds = htonl(uint32_t(now.count() + 2'208'988'800 + hours * 3600));
            std::memcpy(package + 40, &seconds, sizeof seconds);
            ::sendto(socket.Get(), package, sizeof package, 0, reinterpret_cast<sockaddr*>(&client), clientSize);
        });
        // The socket was bound before the thread started, so a request that comes before recvfrom
        // waits there.
        EXPECT_EQ(NetworkUtility::TestNtpTime(), std::abs(hours) < 24) << hours;
        server.join();
    }
    // The socket is still open but no thread reads it, so the query runs out of time.
    EXPECT_TRUE(NetworkUtility::TestNtpTime()); // nobody answers
}
