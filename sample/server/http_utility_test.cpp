#include "game/base/http_utility.h"

#include "engine/core/clock.h"
#include "engine/core/world.h"
#include "engine/web/request.h"
#include "sample/server/web_server.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ContainsRegex;

namespace {

class HttpUtilityTest : public testing::Test {
protected:
    HttpUtilityTest()
    {
        engine::Clock::SetStep(5);
        EXPECT_EQ(m_server.AddRules("status /gone 404\nstall /never\nzeros /big 50000000\n", "."), "");
        m_server.Handle("/echo", [](const sample::WebQuery& query) {
            const auto header = [&](const char* name) {
                const auto found = query.headers.find(name);
                return found == query.headers.end() ? std::string() : found->second;
            };
            return sample::WebAnswer{.body = query.method + "|" + header("content-type") + "|" + header("x-mark") +
                                             "|" + query.body};
        });
    }
    ~HttpUtilityTest() override
    {
        engine::WebRequest::AbortAll();
        engine::World::End();
    }
    static void Finish(const HttpUtility::Reply& reply)
    {
        for (int frame = 0; frame < 2000 && !reply->IsDone(); ++frame)
            engine::World::The().Frame();
        ASSERT_TRUE(reply->IsDone());
    }

    sample::WebServer m_server;
};

} // namespace

TEST_F(HttpUtilityTest, SendsEachKindOfRequest)
{
    const std::string url = m_server.Address() + "/echo";
    const HttpUtility::Headers json{{"Content-Type", "application/json"}, {"X-Mark", "m"}};
    const std::pair<HttpUtility::Reply, const char*> cases[] = {
        {HttpUtility::AsyncGet(url, {{"X-Mark", "m"}}, 5), "^GET\\|\\|m\\|$"},
        {HttpUtility::AsyncPost(url, R"({"a":1})", json, 5), "^POST\\|application/json\\|m\\|\\{\"a\":1\\}$"},
        {HttpUtility::AsyncPost(url, "", json, 5), "^POST\\|application/json\\|m\\|$"},
        {HttpUtility::AsyncPostForm(url, "bytes", "field", {}, 5),
         "^POST\\|multipart/form-data.*name=\"field\".*bytes"},
        {HttpUtility::AsyncPostFile(url, "picture", "a.png", "image/png", {}, 5),
         "^POST\\|multipart/form-data.*name=\"file\"; filename=\"a.png\".*Content-Type: image/png.*picture"},
    };
    for (const auto& [reply, expected] : cases) {
        Finish(reply);
        std::string text = reply->Result();
        std::replace_if(text.begin(), text.end(), [](char c) { return c == '\r' || c == '\n'; }, ' ');
        EXPECT_THAT(text, ContainsRegex(expected));
    }
}

TEST_F(HttpUtilityTest, FailuresArriveAsErrors)
{
    for (const char* path : {"/gone", "/never"}) {
        const HttpUtility::Reply reply = HttpUtility::AsyncGet(m_server.Address() + path, {}, 1);
        Finish(reply);
        EXPECT_NE(ErrorText(reply->Exception()), "") << path;
        EXPECT_EQ(reply->Result(), "");
    }
}

TEST_F(HttpUtilityTest, QuittingDuringADownloadNeitherHangsNorCallsBack)
{
    bool called = false;
    const HttpUtility::Reply reply = HttpUtility::AsyncGet(m_server.Address() + "/big");
    reply->OnCallback([&](auto&) { called = true; });
    engine::World::The().Frame();
    engine::World::The().RequestQuit();
    engine::WebRequest::AbortAll();
    engine::World::The().Frame();
    EXPECT_FALSE(called);
}
