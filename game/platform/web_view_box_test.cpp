#include "game/platform/web_view_box.h"

#include "game/gui/gui_form_manager.h"
#include "game/gui/testing/window_test.h"
#include "game/login/login_gui.h"
#include "game/lua/lua_manager.h"
#include "game/lua/lua_module.h"
#include "game/lua/lua_task.h"
#include "game/platform/payment.h"
#include "game/session/game_status.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Keeps what it is told.
struct FakePage : engine::PageView {
    explicit FakePage(Events itsEvents) : events(std::move(itsEvents)) {}
    void Load(const std::string& address, const Headers& headers) override
    {
        loaded = address;
        referer = headers.contains("referer") ? headers.at("referer") : "";
    }
    void Run(const std::string&) override {}
    void RunEverywhere(const std::string&) override {}
    void Place(glm::vec2 from, glm::vec2 to) override { size = to - from; }
    void Show(bool on) override { isShown = on; }
    void AllowCamera(bool on) override { mayUseCamera = on; }
    bool IsOpen() const override { return !hasCrashed; }

    Events events;
    std::string loaded, referer;
    glm::vec2 size{0};
    bool isShown = false, mayUseCamera = false, hasCrashed = false;
};

class WebBox : public WindowTest {
protected:
    WebBox()
    {
        engine::PageView::make = [this](engine::PageView::Events events) {
            auto made = std::make_unique<FakePage>(std::move(events));
            page = made.get();
            return made;
        };
        GameStatus::Instance().m_DefPayUrls = "https://shop.test/pay/;https://help.test";
    }
    ~WebBox() override { engine::PageView::make = nullptr; }
    void Open(const std::string& name, const std::string& address, std::string_view options = "")
    {
        box.NewWebBox(name, {0, 0}, {400, 300}, address, options,
                      [this](WebBoxEvent event, const std::string&, const std::string& info) {
                          told.push_back(fmt::format("{}{}", int(event), info.empty() ? "" : " " + info));
                      });
        if (page->events.ready)
            std::exchange(page->events.ready, nullptr)();
    }
    void Say(const std::string& type, const std::string& value, const std::string& from)
    {
        page->events.message(type, value, from);
    }

    GWebBoxMgr& box = GWebBoxMgr::Instance();
    FakePage* page = nullptr;
    std::vector<std::string> told;
};

} // namespace

TEST(WebBoxTrust, FollowsSchemeHostPortAndPath)
{
    GameStatus::Instance().m_DefPayUrls = "https://shop.test/pay/;https://help.test";
    for (const auto& [address, isTrusted] : {std::pair("https://shop.test/pay/order?x=1", true),
                                             {"https://shop.test/pay", true},
                                             {"https://help.test/a/b", true},
                                             {"https://help.test", true},
                                             {"https://shop.test/payment", false},
                                             {"https://shop.test/pay/../x", false},
                                             {"http://shop.test/pay/", false},
                                             {"https://shop.test:81/pay/", false},
                                             {"https://help.test.evil.test/", false},
                                             {"https://help.test@evil.test/", false},
                                             {"https://evil.test/?https://help.test", false},
                                             {"", false}})
        EXPECT_EQ(GWebBoxMgr::IsTrusted(address), isTrusted) << address;
}

TEST_F(WebBox, TakesItsSizeFromThePageOrFromTheCaller)
{
    Open("帮助", "help.test/how", "ResizeOnce|HTTPHeader={\"referer\":\"https://x.test\"}");
    EXPECT_EQ(page->loaded, "http://help.test/how");
    EXPECT_EQ(page->referer, "https://x.test");
    EXPECT_EQ(page->size, glm::vec2(200, 200));
    Say("AutoSize", "300|200", page->loaded);
    EXPECT_EQ(page->size, glm::vec2(300, 200));
    Say("AutoSize", "500|500", page->loaded);
    EXPECT_EQ(page->size, glm::vec2(300, 200)) << "once";
    EXPECT_FALSE(box.RunJavaScript("1")) << "not there yet";
    page->events.progress(1);
    EXPECT_TRUE(box.RunJavaScript("1"));

    Open("支付", "https://shop.test/pay/1", "NoAutoResize|NoBorder");
    EXPECT_EQ(page->size, glm::vec2(400, 300));
    EXPECT_TRUE(box.GetWebBox("支付"));
    Say("WebCmd", "Close", page->loaded);
    EXPECT_FALSE(page->isShown);
    EXPECT_FALSE(box.GetWebBox("支付"));
    EXPECT_EQ(told.back(), "2");
}

TEST_F(WebBox, EachOrderComesFromItsOwnPage)
{
    for (const std::string shop : {"https://shop.test/a", "https://shop.test/b"}) {
        PayHelper::ShowPayWebView("https://pay.test/order", shop);
        if (page->events.ready)
            std::exchange(page->events.ready, nullptr)();
        EXPECT_EQ(page->referer, shop);
        EXPECT_TRUE(page->isShown);
    }
}

TEST_F(WebBox, GoesWithTheRole)
{
    Open("支付", "https://shop.test/pay/1");
    EXPECT_TRUE(page->isShown);
    Leave(Owner::Role);
    EXPECT_FALSE(page->isShown);
    EXPECT_FALSE(box.GetWebBox("支付"));
}

TEST_F(WebBox, ComesBackAfterACrash)
{
    Open("帮助", "https://help.test/a");
    page->hasCrashed = true;
    Open("帮助", "https://help.test/b");
    EXPECT_FALSE(page->hasCrashed);
    EXPECT_TRUE(page->isShown);
    EXPECT_EQ(page->loaded, "https://help.test/b");
}

TEST_F(WebBox, OnlyTheGamesOwnPagesRunScriptsAndLogIn)
{
    LuaModule::InitializationScriptEngine();
    Open("登录", "https://login.test/start");
    const auto run = [&](const char* from) {
        Say("WebCmd", "runluastring|ran = (ran or 0) + 1", from);
        LuaTask::Instance().Run();
        return LuaManager::GetVar<int>("ran");
    };
    EXPECT_EQ(run("https://login.test/start"), 0);
    EXPECT_EQ(run("https://help.test/a"), 1);
    LuaState::Close();

    GUIFormManager::Instance().ShowClass<LoginGUI>();
    GameStatus::Instance().m_UserTockenStr.clear();
    Say("WebLogin", "achen|lamp", "https://evil.test/");
    EXPECT_EQ(GameStatus::Instance().m_UserTockenStr, "") << "a page that the user went on to";
    Say("WebLogin", "achen|lamp", "https://login.test/done");
    EXPECT_EQ(GameStatus::Instance().m_UserTockenStr, "lamp");
    EXPECT_FALSE(page->isShown);
    GUIFormManager::Instance().CloseClass<LoginGUI>();
}
