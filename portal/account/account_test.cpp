#include "portal/account/agreements.h"
#include "portal/account/setting_logic.h"
#include "portal/account/theme_switch.h"
#include "portal/app/theme/theme_util.h"
#include "portal/login/account_risk.h"
#include "portal/login/user_state.h"
#include "portal/testing/app_test.h"

#include <QDir>
#include <QElapsedTimer>

namespace portal {

class Account : public AppTest {
public:
    void open(const QString& route, const QVariantMap& arguments = {})
    {
        shell->router->open(route, {.arguments = arguments});
        advance(300);
    }
    // Files are handled off the main thread.
    void waitFor(const std::function<bool()>& condition)
    {
        QElapsedTimer patience;
        patience.start();
        while (!condition() && patience.elapsed() < 20000)
            advance(20);
        EXPECT_TRUE(condition());
    }
};

TEST_F(Account, TheCacheIsClearedWhileThePageLives)
{
    start("/main_screen");
    const QString folder = shell->context.globals.localPath("/res/extra/");
    QDir().mkpath(folder + "deep");
    for (const char* name : {"a", "deep/b"}) {
        QFile file(folder + name);
        ASSERT_TRUE(file.open(QFile::WriteOnly) && file.resize(qint64(512) << 20));
    }
    QFile outside(data.path() + "/outside");
    ASSERT_TRUE(outside.open(QFile::WriteOnly) && outside.resize(1 << 20));
    ASSERT_TRUE(outside.link(folder + "link"));
    open("/setting_screen");
    waitFor([&] { return text("cacheValue") == "1024.00M"; });
    tap("cache");
    waitFor([&] { return toast() == "清除缓存成功" && topRoute() == "/setting_screen"; });
    EXPECT_EQ(text("cacheValue"), "0.00M");
    EXPECT_FALSE(QFile::exists(folder));
    EXPECT_TRUE(outside.exists());
}

TEST_F(Account, ARowsOwnButtonTakesItsTaps)
{
    start("/main_screen");
    open("/contact_screen");
    tap("copy0");
    EXPECT_EQ(toast(), "复制成功");
}

TEST_F(Account, TheWayOutOfTheAccount)
{
    start("/main_screen");
    open("/setting_screen");
    EXPECT_FALSE(find("logout"));
    UserInfo user;
    user.userId = 7;
    user.userName = "ache";
    user.nickName = "ache";
    userState().setSessionUser(user);
    shell->context.events.post(LoginStateChangeEvent{true});
    settle();
    EXPECT_EQ(text("profileValue"), "未设置") << "the nickname is still the account's";
    tap("logout");
    advance(300);
    tap("main"); // to another account
    advance(400);
    EXPECT_EQ(topRoute(), "/replace_account_screen");
    EXPECT_TRUE(userState().isLoggedIn());
    tap("logout");
    advance(300);
    tapAt({5, 400});
    advance(300);
    ASSERT_TRUE(find("second")) << "a tap beside it doesn't close it";
    tap("second");
    advance(400);
    EXPECT_EQ(topRoute(), "/main_screen");
    EXPECT_FALSE(userState().isLoggedIn());
}

TEST_F(Account, TheSheetSwitchesTheColours)
{
    start("/main_screen");
    showThemeModeSheet();
    advance(300);
    tap("dark");
    advance(100);
    EXPECT_TRUE(theme().isDarkMode());
    EXPECT_FALSE(theme().isLightStored());
    picture("theme-sheet");
    tap("close");
    advance(400);
    EXPECT_EQ(topRoute(), "/main_screen");
}

TEST_F(Account, AgreementsComeInTheModeThatShows)
{
    settings.set("imageHost", "http://images");
    settings.set("apiBase", "http://api/api");
    host.assets["rj.json"] = R"({"service": "http://a/s.html", "privacy": "http://a/p.html?x=1"})";
    start("/main_screen");
    theme().show(RJThemeMode::DARK_MODE);
    const std::pair<int, QString> cases[] = {{0, "http://a/s.html?themeModel=0"},
                                             {1, "http://a/p.html?x=1&themeModel=0"},
                                             {2, "http://images/image-storage/image/sdk.html"},
                                             {7, "http://api/api/ftl/protocol/appeal.html?themeModel=2"}};
    for (const auto& [index, url] : cases)
        EXPECT_EQ(ProtocolLogic(Arguments{{{"index", index}}, {}}).property("url"), url);
}

TEST_F(Account, ARealNameIsAskedForUntilItIsAccepted)
{
    start("/main_screen");
    UserInfo user;
    user.userId = 7;
    userState().setSessionUser(user);
    EXPECT_FALSE(needsRealNameAuth()) << "nothing is known yet";
    for (const auto& [code, needed] : {std::pair(0, true), {1, false}, {2, false}, {3, true}}) {
        userState().realNameResult.emplace().code = code;
        EXPECT_EQ(needsRealNameAuth(), needed) << code;
    }
    open("/real_name_auth_screen");
    item("nameText")->setProperty("text", "阿澈");
    item("cardText")->setProperty("text", "11010119900101001");
    EXPECT_FALSE(property("submit", "enabled").toBool());
    item("cardText")->setProperty("text", "11010119900101001X");
    const QString path = "/qvx/app/auth/approveTrueName";
    backend->replies[path] = R"({"code":0,"status":true,"entity":{"code":3,"msg":"姓名与证件不符"}})";
    tap("submit");
    advance(300);
    EXPECT_EQ(text("message"), "姓名与证件不符");
    tap("main");
    advance(300);
    EXPECT_EQ(property("nameText", "text"), "阿澈");
    backend->replies[path] = R"({"code":0,"status":true,"entity":{"code":2}})";
    tap("submit");
    advance(300);
    EXPECT_EQ(text("message"), "提交成功，实名认证中");
    tap("main");
    advance(400);
    EXPECT_EQ(topRoute(), "/main_screen");
}

} // namespace portal
