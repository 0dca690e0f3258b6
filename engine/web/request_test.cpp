#include "engine/web/request.h"

#include "common/file.h"
#include "engine/core/world.h"
#include "sample/server/web_server.h"

#include <gtest/gtest.h>

#include <dlfcn.h>
#include <netdb.h>

#include <chrono>
#include <filesystem>
#include <string_view>
#include <thread>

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
