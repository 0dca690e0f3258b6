#include "engine/web/request.h"

#include "common/file.h"
#include "engine/core/world.h"
#include "sample/server/web_server.h"

#include <gtest/gtest.h>

#include <dlfcn.h>
#include <netdb.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <filesystem>
#include <string_view>
#include <thread>
#include <vector>

constexpr std::chrono::seconds kSearch{3};

// In place of the system's, which searches half a minute for a name while nobody answers it.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* wanted, addrinfo** found)
{
    if (name && name == std::string_view("nobody.example")) {
        std::this_thread::sleep_for(kSearch);
        return EAI_AGAIN;
    }
    static const auto usual = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    return usual(name, service, wanted, found);
}

namespace engine {
namespace {

// Keeps its connections for further requests, as most servers do and the sample's doesn't.
class KeepingServer {
public:
    KeepingServer() : m_listener(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
    {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        const auto plain = reinterpret_cast<sockaddr*>(&address);
        EXPECT_EQ(::bind(m_listener, plain, size), 0);
        EXPECT_EQ(::listen(m_listener, 8), 0);
        EXPECT_EQ(::getsockname(m_listener, plain, &size), 0);
        m_address = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
        m_thread = std::thread([this] { Serve(); });
    }
    ~KeepingServer()
    {
        m_stop = true;
        m_thread.join();
    }

    const std::string& Address() const { return m_address; }

    // What befalls a request on a connection that has had an answer before.
    enum Fate { Answer, Silence, HangUp };
    std::atomic<Fate> onKept = Answer;
    std::atomic<int> asked = 0;

private:
    void Serve()
    {
        constexpr std::string_view kAnswer = "HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello";
        struct Line {
            int socket;
            bool isKept;
        };
        std::vector<Line> lines;
        std::vector<pollfd> ready;
        while (!m_stop) {
            ready = {{m_listener, POLLIN, 0}};
            for (const Line& line : lines)
                ready.push_back({line.socket, POLLIN, 0});
            ::poll(ready.data(), ready.size(), 20);
            for (size_t i = lines.size(); i-- > 0;) {
                char bytes[4096];
                if (!ready[i + 1].revents)
                    continue;
                const bool isOver = ::recv(lines[i].socket, bytes, sizeof bytes, 0) <= 0;
                const Fate fate = lines[i].isKept ? onKept.load() : Answer;
                asked += !isOver;
                if (isOver || fate == HangUp) {
                    ::close(lines[i].socket);
                    lines.erase(lines.begin() + std::ptrdiff_t(i));
                } else if (fate == Answer) {
                    lines[i].isKept = ::send(lines[i].socket, kAnswer.data(), kAnswer.size(), MSG_NOSIGNAL) > 0;
                }
            }
            if (ready[0].revents)
                lines.push_back({::accept4(m_listener, nullptr, nullptr, SOCK_CLOEXEC), false});
        }
        for (const Line& line : lines)
            ::close(line.socket);
        ::close(m_listener);
    }

    const int m_listener;
    std::string m_address;
    std::atomic<bool> m_stop = false;
    std::thread m_thread;
};

class WebTest : public testing::Test {
protected:
    WebTest()
    {
        Clock::SetStep(5);
        const std::string rules = "text /hello Hello there\n"
                                  "redirect /old /hello\n"
                                  "status /gone 410\n"
                                  "stall /never\n"
                                  "zeros /big 3000000\n"
                                  "zeros /short 3000000\n"
                                  "cut /short 1000\n";
        EXPECT_EQ(m_server.AddRules(rules, "."), "");
        std::filesystem::create_directories(m_folder);
    }
    ~WebTest() override
    {
        World::End();
        std::filesystem::remove_all(m_folder);
    }

    std::shared_ptr<WebRequest> Finish(std::shared_ptr<WebRequest> request)
    {
        for (int frame = 0; frame < 5000 && !request->IsDone(); ++frame)
            World::The().Frame();
        EXPECT_TRUE(request->IsDone());
        return request;
    }

    sample::WebServer m_server;
    const std::string m_folder = testing::TempDir() + "halvric-web-" + std::to_string(getpid());
};

TEST_F(WebTest, AnswersArriveOnTheMainThread)
{
    int called = 0;
    const auto request =
        Finish(WebRequest::Get(m_server.Address() + "/old", 5, [&](WebRequest& done) { called += done.Succeeded(); }));
    EXPECT_EQ(request->Body(), "Hello there");
    EXPECT_EQ(request->Status(), 200);
    EXPECT_EQ(request->Header("content-length"), "11");
    EXPECT_EQ(called, 1);
}

TEST_F(WebTest, EveryFailureNamesTheAddressAndLeavesNoFile)
{
    struct Case {
        std::string address;
        const char* error;
    };
    const Case cases[] = {
        {m_server.Address() + "/gone?token=secret", "/gone: the server answered 410"},
        {m_server.Address() + "/never", "/never: no answer in time"},
        {m_server.Address() + "/short", "/short: "},
        {"http://127.0.0.1:1/nobody", "http://127.0.0.1:1/nobody: "},
    };
    for (const Case& one : cases) {
        WebOptions options;
        options.address = one.address;
        options.saveTo = m_folder + "/download.bin";
        options.timeout = 0.5;
        const auto request = Finish(WebRequest::Start(options));
        EXPECT_FALSE(request->Succeeded());
        EXPECT_NE(request->Error().find(one.error), std::string::npos) << request->Error();
        EXPECT_EQ(request->Error().find("secret"), std::string::npos);
        EXPECT_TRUE(std::filesystem::is_empty(m_folder)) << one.address;
    }
}

TEST_F(WebTest, AFileAppearsWhenItIsComplete)
{
    WebOptions options;
    options.address = m_server.Address() + "/big";
    options.saveTo = m_folder + "/new/folder/big.bin";
    EXPECT_TRUE(Finish(WebRequest::Start(options))->Succeeded());
    EXPECT_EQ(std::filesystem::file_size(options.saveTo), 3000000u);
}

TEST_F(WebTest, AnAbortedRequestNeverCallsBack)
{
    bool called = false;
    const auto request = WebRequest::Get(m_server.Address() + "/never", 0, [&](WebRequest&) { called = true; });
    World::The().Frame();
    request->Abort();
    Finish(request);
    EXPECT_FALSE(called);
}

TEST_F(WebTest, ANameThatIsStillSearchedForHoldsNobodyUp)
{
    const auto began = std::chrono::steady_clock::now();
    EXPECT_FALSE(Finish(WebRequest::Get("http://nobody.example/", 0.1))->Succeeded());
    EXPECT_TRUE(Finish(WebRequest::Get(m_server.Address() + "/hello", 5))->Succeeded());
    EXPECT_LT(std::chrono::steady_clock::now() - began, kSearch);
}

TEST_F(WebTest, AKeptConnectionThatDiedWithoutAWordCostsAtMostOneRequest)
{
    KeepingServer server;
    const auto get = [&](double patience) { return WebRequest::Get(server.Address(), patience); };
    const auto keepTwo = [&] {
        server.onKept = KeepingServer::Answer;
        const auto one = get(5), other = get(5);
        EXPECT_TRUE(Finish(one)->Succeeded() && Finish(other)->Succeeded());
        server.onKept = KeepingServer::Silence;
    };
    keepTwo();
    EXPECT_FALSE(Finish(get(0.3))->Succeeded());
    EXPECT_TRUE(Finish(get(5))->Succeeded()) << "the other one is as dead";

    keepTwo();
    Clock::SetStep(31'000); // as the phone sleeps
    World::The().Frame();
    Clock::SetStep(5);
    EXPECT_TRUE(Finish(get(5))->Succeeded()) << "nobody knows whether it still is there";
}

TEST_F(WebTest, WhatIsPostedArrivesOnce)
{
    KeepingServer server;
    EXPECT_TRUE(Finish(WebRequest::Get(server.Address(), 5))->Succeeded());
    server.onKept = KeepingServer::HangUp; // once it has read the request
    Finish(WebRequest::Post(server.Address(), "buy=1", 5));
    EXPECT_EQ(server.asked, 2);
}

TEST_F(WebTest, PostsBodiesAndParts)
{
    std::vector<sample::WebQuery> seen;
    m_server.Handle("/post", [&](const sample::WebQuery& query) {
        seen.push_back(query);
        return sample::WebAnswer{};
    });
    Finish(WebRequest::Post(m_server.Address() + "/post", "a=1", 5));
    WebOptions options;
    options.address = m_server.Address() + "/post";
    options.parts = {{"name", "value", "", ""}, {"picture", "\x89PNG", "face.png", "image/png"}};
    Finish(WebRequest::Start(options));
    ASSERT_EQ(seen.size(), 2u);
    EXPECT_EQ(seen[0].body, "a=1");
    EXPECT_NE(seen[1].body.find("filename=\"face.png\""), std::string::npos);
}

TEST(WebAddress, ShowsNoSecrets)
{
    EXPECT_EQ(PublicAddress("https://me:word@host/path?token=1#x"), "https://host/path");
}

} // namespace
} // namespace engine
