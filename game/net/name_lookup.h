// Finds the IPv4 address of a host without holding up the frame.
#pragma once

#include <memory>
#include <string>

class NameLookup {
public:
    explicit NameLookup(const std::string& host);
    ~NameLookup();
    NameLookup(const NameLookup&) = delete;
    NameLookup& operator=(const NameLookup&) = delete;

    bool IsDone() const;
    // Once done: as "1.2.3.4", empty when the host has none.
    std::string Address() const;

    // Waits at most that long; the address is empty when it took longer.
    static std::string Find(const std::string& host, int milliseconds);

private:
    struct Query;
    struct Left;
    std::unique_ptr<Query> m_query; // goes to what is left when it can't be cancelled
    std::string m_address;
};
