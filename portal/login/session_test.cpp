#include "portal/api/endpoints/points.h"
#include "portal/app/home/web_page.h"
#include "portal/login/user_state.h"
#include "portal/testing/app_test.h"

namespace portal {

TEST_F(AppTest, AnEndedSessionLogsOutWithOneDialog)
{
    start("/main_screen");
    UserInfo user;
    user.userId = 5;
    userState().setSessionUser(user);
    shell->context.prefs.setString("RJ_LOGIN_COOKIE", "old");
    backend->replies["/smallTarget/score/mallList"] = R"({"code": 106, "status": false, "msg": "x"})";
    const size_t before = shell->router->entries().size();
    for (int i = 0; i < 8; ++i)
        spawn(nullptr, [] { return []() -> Task<> { co_await api(ep::mallList, 1, -1); }(); });
    advance(500);
    EXPECT_EQ(shell->router->entries().size(), before + 1);
    EXPECT_EQ(text("message"), "账号登录已失效，需重新登录");
    EXPECT_EQ(toast(), QString());
    EXPECT_FALSE(userState().isLoggedIn());
    EXPECT_EQ(shell->context.prefs.getString("RJ_LOGIN_COOKIE"), "");
    tap("main");
    advance(500);
    EXPECT_EQ(topRoute(), "/login_screen");
}

TEST_F(AppTest, TheLoginPageReplacesAShopWhoseSessionEnded)
{
    settings.set("sessionWebHosts", "shop.test");
    start("/main_screen");
    backend->replies["/smallTarget/score/mallList"] = R"({"code": 106, "status": false, "msg": "x"})";
    spawn(nullptr, [] { return showWebPage("http://shop.test/#/", false); });
    advance(500);
    ASSERT_TRUE(openWebPageOn({"shop.test"}));
    spawn(nullptr, [] { return []() -> Task<> { co_await api(ep::mallList, 1, -1); }(); });
    advance(500);
    tap("main");
    advance(500);
    EXPECT_EQ(topRoute(), "/login_screen");
    EXPECT_FALSE(openWebPageOn({"shop.test"}));
}

} // namespace portal
