#include "game/net/name_lookup.h"

#include <arpa/inet.h>
#include <cstring>
#include <mutex>
#include <netdb.h>
#include <netinet/in.h>
#include <vector>

// The system's resolver looks names up on threads of its own.
struct NameLookup::Query {
    std::string host;
    addrinfo hints{};
    gaicb request{};

    ~Query()
    {
        if (request.ar_result)
            ::freeaddrinfo(request.ar_result);
    }
    bool IsDone() { return ::gai_error(&request) != EAI_INPROGRESS; }
};

// Those that nobody waits for any more, while the resolver still writes into them.
struct NameLookup::Left {
    std::mutex lock;
    std::vector<std::unique_ptr<Query>> queries;

    static Left& The()
    {
        static Left* const left = new Left; // the resolver may write until the end
        return *left;
    }
};

namespace {

std::string AddressOf(const addrinfo* found)
{
    char text[INET_ADDRSTRLEN] = "";
    if (found)
        ::inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(found->ai_addr)->sin_addr, text, sizeof text);
    return text;
}

} // namespace

NameLookup::NameLookup(const std::string& host)
{
    in_addr numeric;
    if (::inet_pton(AF_INET, host.c_str(), &numeric) == 1) {
        m_address = host;
        return;
    }
    m_query = std::make_unique<Query>();
    m_query->host = host;
    m_query->hints.ai_family = AF_INET;
    m_query->hints.ai_socktype = SOCK_STREAM;
    m_query->request.ar_name = m_query->host.c_str();
    m_query->request.ar_request = &m_query->hints;
    gaicb* list[] = {&m_query->request};
    if (::getaddrinfo_a(GAI_NOWAIT, list, 1, nullptr) != 0)
        m_query.reset();
}

NameLookup::~NameLookup()
{
    if (!m_query)
        return;
    Left& left = Left::The();
    const std::lock_guard guard(left.lock);
    std::erase_if(left.queries, [](const auto& query) { return query->IsDone(); });
    if (::gai_cancel(&m_query->request) == EAI_NOTCANCELED)
        left.queries.push_back(std::move(m_query));
}

bool NameLookup::IsDone() const
{
    return !m_query || m_query->IsDone();
}

std::string NameLookup::Address() const
{
    return m_query && IsDone() ? AddressOf(m_query->request.ar_result) : m_address;
}

std::string NameLookup::Find(const std::string& host, int milliseconds)
{
    const NameLookup lookup(host);
    if (lookup.m_query) {
        const gaicb* list[] = {&lookup.m_query->request};
        const timespec limit{milliseconds / 1000, milliseconds % 1000 * 1000000l};
        ::gai_suspend(list, 1, &limit);
    }
    return lookup.IsDone() ? lookup.Address() : std::string();
}
