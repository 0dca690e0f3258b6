// Finds the IPv4 address of a host without holding up the frame. It may be given up at any time.
#pragma once

#include <future>
#include <string>

class NameLookup {
public:
    explicit NameLookup(const std::string& host);

    bool IsDone() const;
    // Once done: as "1.2.3.4", empty when the host has none.
    std::string Address() const;

    // Waits at most that long; the address is empty when it took longer.
    static std::string Find(const std::string& host, int milliseconds);

private:
    std::shared_future<std::string> m_address;
};
