// Clocks, facts about the device's network, and pings.
#pragma once

#include "game/net/name_lookup.h"
#include "game/net/sockets.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class NetworkUtility {
public:
    // UTC since 1970, in milliseconds and in seconds. Stands still within a frame.
    static int64_t GetTickCountM();
    static int64_t GetTickCount();

    static bool IsNetworkOnline();
    static bool IsWifiLink();    // on a local network
    static bool IsCarrierLink(); // on a phone network

    static bool IsIPMatch(std::string_view text); // holds an IPv4 address somewhere
    static std::vector<std::string> GetAllIPAddress();
    // A block of lines for the head of the log file. Built once, and again when asked to.
    static std::string GetDeviceInfo(bool refresh = false);

    // Milliseconds since 1970 by a time server. Blocks up to 600 ms; throws std::runtime_error with the reason.
    static int64_t GetNtpTime();
    // Whether the device's clock is less than a day off. True when the time server can't be asked.
    static bool TestNtpTime();

    static uint32_t SwapEndianness(uint32_t value) { return __builtin_bswap32(value); }

    // Of the time server: a setting.
    static inline std::string NtpHost = "pool.ntp.org";
    static inline int NtpPort = 123;
};

// How long a host takes to answer. An echo request is a privilege on many systems, so the time of a TCP connection is
// measured; a refusal is an answer too.
class PingTest final : SocketEvents {
public:
    explicit PingTest(const std::string& address, int port);
    ~PingTest();

    int Tick = 0; // milliseconds; 0 until it has answered

private:
    void OnEstablish(SocketSession) override;
    void OnRecv(SocketSession, protocol::Bytes) override {}
    void OnError(SocketSession, int systemError) override;
    void OnTerminate(SocketSession) override { m_session = 0; }

    int64_t m_startedAt;
    SocketSession m_session;
};

class PingAdapter {
public:
    // Measures anew; the tick is 0 until then.
    void Connect(const std::string& host);
    int GetTick(const std::string& host) const;
    void Clear() { m_PingDic.clear(); }

    // Two public web sites that the game server likes to compare with: settings.
    static inline std::string SearchHost = "www.baidu.com";
    static inline std::string ShopHost = "www.taobao.com";
    static inline int Port = 80;

private:
    std::map<std::string, std::unique_ptr<PingTest>> m_PingDic;
};
