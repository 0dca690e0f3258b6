#include "engine/core/clock.h"
#include "engine/core/world.h"
#include "game/net/http_client_manager.h"
#include "sample/server/web_server.h"

#include <gtest/gtest.h>

TEST(HttpClientManager, OneRequestForEachTag)
{
    sample::WebServer server;
    server.AddRules("text /hello Hello\nstatus /gone 410\ntext /deep " + std::string(300, '[') + "\n", ".");
    std::string uploaded;
    server.Handle("/upload", [&](const sample::WebQuery& query) {
        uploaded = query.body;
        return sample::WebAnswer{.body = "taken"};
    });
    server.Handle("/broken", [](const sample::WebQuery&) -> sample::WebAnswer { throw std::runtime_error("broken"); });
    engine::Clock::SetStep(5);

    std::vector<std::string> answers;
    const auto note = [&](int code, const std::string& tag, const std::string&,
                          const std::optional<std::string>& data) {
        answers.push_back(fmt::format("{} {} {}", tag, code, data.value_or("-")));
    };
    HttpClientManager& http = HttpClientManager::Instance();
    http.Get(server.Address() + "/hello", "a", note);
    http.Get(server.Address() + "/hello", "a", note); // busy
    http.Get(server.Address() + "/hello", "", note);
    http.Post(server.Address() + "/gone", "x=1", "b", {}, note);
    http.Get(server.Address() + "/broken", "c", note);
    http.Get(server.Address() + "/deep", "d", note);
    http.UploadFile(server.Address() + "/upload", "PNG bytes", "abc", {}, note);
    http.Post(server.Address() + "/hello", "", "quiet", {}, nullptr);
    EXPECT_FALSE(http.CheckRequestTag("a"));
    for (int frame = 0; frame < 2000 && (answers.size() < 5 || !http.CheckRequestTag("quiet")); ++frame)
        engine::World::The().Frame();

    std::sort(answers.begin(), answers.end());
    EXPECT_EQ(answers, (std::vector<std::string>{"a 200 Hello", "abc 200 taken", "b 1 -", "c 1 -", "d 1 -"}));
    EXPECT_TRUE(http.CheckRequestTag("a"));
    EXPECT_NE(uploaded.find("name=\"file\"; filename=\"abc.png\""), std::string::npos) << uploaded;
    EXPECT_NE(uploaded.find("Content-Type: image/png"), std::string::npos);
    engine::World::End();
}
