// The web half of the sample server: files, and every way in which a web server can disappoint.
//
// Rules, one a line, the longest matching path wins; "#" starts a comment:
//     files    /content/  FOLDER          serves the folder's files (relative to the rules file)
//     text     /hello     Hello there     answers the rest of the line
//     status   /gone      410             answers that status
//     redirect /old       /hello          sends the client there
//     garbage  /noise     5000            answers 200 with so many senseless bytes
//     zeros    /big       200000000       answers so many zero bytes
//     cut      /content/a.bin 1000        serves what the other rules say, but closes after so many bytes
//     slow     /content/b.bin 20000       serves it at so many bytes a second
//     stall    /never                     takes the request and never answers
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <future>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace sample {

struct WebQuery {
    std::string method;
    std::string path;                           // without query
    std::string query;                          // as sent
    std::map<std::string, std::string> headers; // names in lower case
    std::string body;
};

struct WebAnswer {
    int status = 200;
    std::string body;
    std::string contentType = "text/plain; charset=utf-8";
    std::vector<std::string> headers;
};

class WebServer {
public:
    // Listens on the loopback address; port 0 takes a free one. Throws when it can't.
    explicit WebServer(uint16_t port = 0);
    ~WebServer();

    uint16_t Port() const { return m_port; }
    std::string Address() const { return "http://127.0.0.1:" + std::to_string(m_port); }

    // Adds rules. Answers an error text that names the line, empty when all are good.
    std::string AddRules(const std::string& text, const std::string& folder);

    // Paths that begin so are answered by the function, on the connection's own thread. The longest path wins here too.
    // What it throws is printed, and the client gets a status 500.
    void Handle(const std::string& path, std::function<WebAnswer(const WebQuery&)> answer);

    // Paths in the order of asking, for tests.
    std::vector<std::string> Asked() const;

private:
    struct Rule {
        std::string kind;
        std::string path;
        std::string value;
        std::function<WebAnswer(const WebQuery&)> answer;
    };

    void Accept();
    void Serve(int connection);
    WebAnswer Answer(const WebQuery& query, int64_t& zeros) const;
    const Rule* Find(const std::string& path, bool manner) const;

    int m_listener = -1;
    uint16_t m_port = 0;
    std::atomic<bool> m_stop{false};
    mutable std::mutex m_lock;
    std::vector<Rule> m_rules;
    std::vector<std::string> m_asked;
    std::vector<std::future<void>> m_connections;
    std::thread m_accepting;
};

} // namespace sample
