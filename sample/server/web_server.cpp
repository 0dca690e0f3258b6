#include "sample/server/web_server.h"

#include "common/file.h"
#include "common/json_depth.h"

#include <fmt/format.h>

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <sstream>
#include <stdexcept>

namespace sample {
namespace {

constexpr size_t kLargestQuery = 64 << 20;

bool IsManner(const std::string& kind)
{
    return kind == "cut" || kind == "slow";
}

std::string Decoded(std::string_view path)
{
    std::string plain;
    for (size_t i = 0; i < path.size(); ++i)
        if (path[i] == '%' && i + 2 < path.size()) {
            plain += char(std::strtol(std::string(path.substr(i + 1, 2)).c_str(), nullptr, 16));
            i += 2;
        } else {
            plain += path[i];
        }
    return plain;
}

// Browsers show only what is called by its name.
std::string ContentType(std::string_view path)
{
    return path.ends_with(".html") ? "text/html; charset=utf-8"
           : path.ends_with(".js") ? "text/javascript; charset=utf-8"
                                   : "application/octet-stream";
}

bool ReadQuery(int connection, const std::atomic<bool>& stop, WebQuery& query)
{
    std::string received;
    size_t headEnd = std::string::npos;
    size_t bodySize = 0;
    char block[65536];
    while (headEnd == std::string::npos || received.size() < headEnd + 4 + bodySize) {
        pollfd ready{connection, POLLIN, 0};
        while (poll(&ready, 1, 100) == 0)
            if (stop)
                return false;
        const ssize_t count = recv(connection, block, sizeof block, 0);
        if (count <= 0 || received.size() > kLargestQuery)
            return false;
        received.append(block, size_t(count));
        if (!std::isupper(uint8_t(received.front()))) // no request: somebody wants a safe line
            return false;
        if (headEnd != std::string::npos || (headEnd = received.find("\r\n\r\n")) == std::string::npos)
            continue;
        std::istringstream head(received.substr(0, headEnd));
        std::string target, line;
        head >> query.method >> target;
        std::getline(head, line);
        const size_t mark = target.find('?');
        query.path = Decoded(target.substr(0, mark));
        query.query = mark == std::string::npos ? "" : target.substr(mark + 1);
        while (std::getline(head, line)) {
            const size_t colon = line.find(':');
            if (colon == std::string::npos)
                continue;
            std::string name = line.substr(0, colon);
            std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
            std::string value = line.substr(std::min(line.find_first_not_of(" \t", colon + 1), line.size()));
            while (!value.empty() && (value.back() == '\r' || value.back() == ' '))
                value.pop_back();
            query.headers[name] = value;
        }
        if (const auto length = query.headers.find("content-length"); length != query.headers.end())
            bodySize = std::min<size_t>(std::strtoull(length->second.c_str(), nullptr, 10), kLargestQuery);
    }
    query.body = received.substr(headEnd + 4, bodySize);
    return true;
}

} // namespace

WebServer::WebServer(uint16_t port)
{
    m_listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int yes = 1;
    setsockopt(m_listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    if (bind(m_listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(m_listener, 64) != 0 ||
        getsockname(m_listener, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
        close(m_listener);
        throw std::runtime_error(fmt::format("can't listen on port {}: {}", port, std::strerror(errno)));
    }
    m_port = ntohs(address.sin_port);
    m_accepting = std::thread([this] { Accept(); });
}

WebServer::~WebServer()
{
    m_stop = true;
    m_accepting.join();
    close(m_listener);
    m_connections.clear(); // waits for each
}

std::string WebServer::AddRules(const std::string& text, const std::string& folder)
{
    static constexpr const char* kKinds[] = {"files", "text", "status", "redirect", "garbage",
                                             "zeros", "cut",  "slow",   "stall"};
    std::vector<Rule> rules;
    std::istringstream lines(text);
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        std::istringstream words(line);
        Rule rule;
        if (!(words >> rule.kind) || rule.kind[0] == '#')
            continue;
        words >> rule.path;
        std::getline(words >> std::ws, rule.value);
        if (std::find(std::begin(kKinds), std::end(kKinds), rule.kind) == std::end(kKinds) ||
            !rule.path.starts_with('/'))
            return fmt::format("line {}: \"{}\" is no rule", number, line);
        if (rule.kind == "files" && !rule.value.starts_with('/'))
            rule.value = folder + "/" + rule.value;
        rules.push_back(std::move(rule));
    }
    const std::lock_guard guard(m_lock);
    std::move(rules.begin(), rules.end(), std::back_inserter(m_rules));
    return {};
}

void WebServer::Handle(const std::string& path, std::function<WebAnswer(const WebQuery&)> answer)
{
    const std::lock_guard guard(m_lock);
    m_rules.push_back({"function", path, "", std::move(answer)});
}

std::vector<std::string> WebServer::Asked() const
{
    const std::lock_guard guard(m_lock);
    return m_asked;
}

void WebServer::Accept()
{
    while (!m_stop) {
        pollfd ready{m_listener, POLLIN, 0};
        if (poll(&ready, 1, 50) <= 0)
            continue;
        const int connection = accept4(m_listener, nullptr, nullptr, SOCK_CLOEXEC);
        if (connection < 0)
            continue;
        // A thread keeps its stack until somebody has waited for it.
        std::erase_if(m_connections, [](const std::future<void>& served) {
            return served.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        });
        m_connections.push_back(std::async(std::launch::async, [this, connection] {
            Serve(connection);
            close(connection);
        }));
    }
}

const WebServer::Rule* WebServer::Find(const std::string& path, bool manner) const
{
    const Rule* best = nullptr;
    for (const Rule& rule : m_rules)
        if (IsManner(rule.kind) == manner && path.starts_with(rule.path) &&
            (!best || rule.path.size() >= best->path.size()))
            best = &rule;
    return best;
}

WebAnswer WebServer::Answer(const WebQuery& query, int64_t& zeros) const
{
    Rule rule;
    {
        const std::lock_guard guard(m_lock);
        if (const Rule* found = Find(query.path, false))
            rule = *found;
    }
    // A form with a picture is no JSON, whatever brackets it has.
    if (const size_t begin = query.body.find_first_not_of(" \t\r\n");
        begin != std::string::npos && (query.body[begin] == '{' || query.body[begin] == '[') &&
        common::NestsTooDeep(query.body))
        return {.status = 400, .body = "it nests too deep"};
    if (rule.answer)
        try {
            return rule.answer(query);
        } catch (const std::exception& error) { // the others are served on
            fmt::print("{} {}: {}\n", query.method, query.path, error.what());
            return {.status = 500, .body = error.what()};
        }
    if (rule.kind == "text")
        return {.body = rule.value};
    if (rule.kind == "status")
        return {.status = std::atoi(rule.value.c_str()), .body = "as the rules say"};
    if (rule.kind == "redirect")
        return {.status = 302, .body = "", .headers = {"Location: " + rule.value}};
    if (rule.kind == "garbage") {
        WebAnswer answer{.contentType = "application/octet-stream"};
        answer.body.resize(size_t(std::atoll(rule.value.c_str())));
        uint32_t noise = 12345;
        for (char& byte : answer.body)
            byte = char((noise = noise * 1664525 + 1013904223) >> 24);
        return answer;
    }
    if (rule.kind == "zeros") {
        zeros = std::atoll(rule.value.c_str());
        return {.contentType = "application/octet-stream"};
    }
    if (rule.kind == "files" && query.path.find("..") == std::string::npos)
        if (auto bytes = common::ReadFile(rule.value + "/" + query.path.substr(rule.path.size())))
            return {.body = std::move(*bytes), .contentType = ContentType(query.path)};
    return {.status = 404, .body = "not here"};
}

// For those who go on where they were: "bytes=1000-" or "bytes=1000-1999".
static void KeepRange(const std::string& range, WebAnswer& answer)
{
    size_t from = 0, to = 0;
    const int count = std::sscanf(range.c_str(), "bytes=%zu-%zu", &from, &to);
    const size_t size = answer.body.size();
    if (count < 1 || answer.status != 200 || from >= size)
        return;
    to = count == 2 ? std::min(to, size - 1) : size - 1;
    answer.status = 206;
    answer.headers.push_back(fmt::format("Content-Range: bytes {}-{}/{}", from, to, size));
    answer.body = answer.body.substr(from, to < from ? 0 : to - from + 1);
}

void WebServer::Serve(int connection)
{
    WebQuery query;
    if (!ReadQuery(connection, m_stop, query))
        return;
    Rule manner;
    bool stalls = false;
    {
        const std::lock_guard guard(m_lock);
        m_asked.push_back(query.path);
        if (const Rule* found = Find(query.path, true))
            manner = *found;
        const Rule* rule = Find(query.path, false);
        stalls = rule && rule->kind == "stall";
    }
    while (stalls && !m_stop) {
        pollfd gone{connection, POLLRDHUP, 0};
        if (poll(&gone, 1, 50) > 0)
            return;
    }
    int64_t zeros = 0;
    WebAnswer answer = Answer(query, zeros);
    if (const auto range = query.headers.find("range"); range != query.headers.end() && !zeros)
        KeepRange(range->second, answer);

    const int64_t size = zeros ? zeros : int64_t(answer.body.size());
    std::string head = fmt::format("HTTP/1.1 {} -\r\nContent-Length: {}\r\nContent-Type: {}\r\nConnection: close\r\n"
                                   "Accept-Ranges: bytes\r\n",
                                   answer.status, size, answer.contentType);
    for (const std::string& header : answer.headers)
        head += header + "\r\n";
    head += "\r\n";

    const auto sendAll = [&](std::string_view bytes) {
        while (!bytes.empty() && !m_stop) {
            pollfd ready{connection, POLLOUT, 0};
            if (poll(&ready, 1, 100) == 0) // somebody who takes nothing doesn't keep the server from its end
                continue;
            const ssize_t count = send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
            if (count <= 0)
                return false;
            bytes.remove_prefix(size_t(count));
        }
        return !m_stop;
    };
    if (!sendAll(head) || query.method == "HEAD")
        return;
    const int64_t rate = manner.kind == "slow" ? std::max(20ll, std::atoll(manner.value.c_str())) : 0;
    const int64_t end = manner.kind == "cut" ? std::min<int64_t>(size, std::atoll(manner.value.c_str())) : size;
    const std::string nothing(zeros ? 65536 : 0, '\0');
    for (int64_t sent = 0; sent < end;) {
        const int64_t count = std::min<int64_t>(end - sent, rate ? rate / 20 : 65536);
        const std::string_view bytes = zeros ? std::string_view(nothing).substr(0, size_t(count))
                                             : std::string_view(answer.body).substr(size_t(sent), size_t(count));
        if (!sendAll(bytes))
            return;
        sent += count;
        if (rate)
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
}

} // namespace sample
