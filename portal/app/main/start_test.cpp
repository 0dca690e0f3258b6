// From the icon to the main screen, and what is asked there.
#include "portal/testing/app_test.h"

#include "portal/api/client_version.h"
#include "portal/app/core/package_signature.h"
#include "portal/app/home/app_upgrade.h"
#include "portal/app/home/home_view_logic.h"
#include "portal/app/home/main_tabs.h"
#include "portal/app/home/theme_download.h"
#include "portal/app/main/main_screen.h"

#include "common/archive.h"
#include "common/digest.h"
#include "sample/server/portal_publisher.h"

#include <QBuffer>
#include <QFile>
#include <QThreadPool>

namespace portal {
namespace {

QByteArray png()
{
    QImage water(39, 84, QImage::Format_RGB32);
    water.fill(Qt::darkCyan);
    QByteArray bytes;
    QBuffer buffer(&bytes);
    water.save(&buffer, "PNG");
    return bytes;
}

class Start : public AppTest {
public:
    Start()
    {
        host.answers["initThirdSDk"] = {};
        host.answers["isPermissionGranted"] = true;
        host.answers["getExternalStorageDirectory"] = data.path() + "/external";
        settings.set("serverListKey", "key");
        package(PackageType::KwzMulti);
        publish(45);
        backend->replies["http://files.test/oem/list.xml"] = "<x><config><groupid>11</groupid></config></x>";
    }
    void package(PackageType type)
    {
        host.assets["config.xml"] = QString("<c><PackageType>%1</PackageType><ClientVersion>http://dead.test/v.xml;"
                                            "http://files.test/v.xml</ClientVersion><SubAgentID>1001</SubAgentID></c>")
                                        .arg(int(type));
    }
    void publish(int version, bool forced = false)
    {
        backend->replies["http://files.test/v.xml"] =
            QString("<v><ver>%1</ver><url>http://files.test/app_2.apk</url><ForceUpdateApp>%2</ForceUpdateApp>"
                    "<OEMServerList>http://dead.test/oem/list.xml;http://files.test/oem/list.xml</OEMServerList></v>")
                .arg(version)
                .arg(forced ? 1 : 0)
                .toUtf8();
    }
    void answer(const QString& path, const QByteArray& entity)
    {
        backend->replies[path] = R"({"code":0,"status":true,"entity":)" + entity + "}";
    }
    // Through the start page to the main screen.
    void startWhole()
    {
        start("/home_screen");
        for (int second = 0; second < 12 && !isOpen("/main_screen"); ++second)
            advance(500);
        advance(500);
    }
    bool isOpen(const QString& route)
    {
        const auto& entries = shell->router->entries();
        return std::ranges::any_of(entries, [&](const auto& entry) { return entry->name() == route; });
    }
    void press(const QString& button)
    {
        advance(2100); // past the shared throttle
        tap(button);
        advance(400);
    }
    size_t asked(const QString& path) const
    {
        return size_t(std::ranges::count(backend->requests, path, &HttpRequest::path));
    }
};

TEST_F(Start, TheFirstOneAsksAndTheNextOneShowsTheSplash)
{
    host.answers["needShownSplashPermissionDialog"] = true;
    answer("/qvx/app/module/queryModuleHrefSplash",
           R"({"seconds": 3, "url": "http://files.test/s.png?x", "isSkip": 1, "haveSplash": true, "md5": "a"})");
    backend->replies["http://files.test/s.png?x"] = png();

    start("/home_screen");
    picture("start-consent");
    EXPECT_NEAR(property("agreement", "width").toDouble(), 390 * 0.8 - 32, 1) << "it stays on its card";
    back();
    tap("main");
    EXPECT_FALSE(find("agreement"));
    picture("start-permissions");
    EXPECT_EQ(host.calls.back().first, "needShownSplashPermissionDialog") << "nothing else starts before";
    host.answers["getUuidForDevice"] = "phone";
    tap("main");
    advance(2000);
    picture("start-loading");
    advance(4000);
    EXPECT_TRUE(isOpen("/main_screen")) << "within six seconds";
    EXPECT_EQ(shell->context.globals.deviceId, "phone") << "it names itself after the consent";
    EXPECT_EQ(shell->context.launcher.serverListConfig.value("groupid"), "11");

    start("/home_screen");
    EXPECT_EQ(text("splash"), "3s 跳过");
    picture("start-splash");
    advance(2000);
    EXPECT_EQ(text("splash"), "1s 跳过");
    tap("splash");
    EXPECT_FALSE(find("splash"));
    EXPECT_FALSE(find("agreement"));
    advance(6000);
    EXPECT_TRUE(isOpen("/main_screen"));

    ASSERT_TRUE(QFile::remove(shell->context.globals.localPath("/veltorImgCache/splash.png")));
    startWhole();
    start("/home_screen");
    EXPECT_TRUE(find("splash")) << "a lost picture is downloaded again";
}

TEST_F(Start, WithoutANetworkItAsksAgainUntilThereIsOne)
{
    const auto files = std::exchange(backend->replies, {});
    start("/home_screen");
    advance(1000);
    EXPECT_EQ(text("message"), "当前网络不可用，请检查是否连接了可用的Wifi或移动网络。");
    EXPECT_EQ(shell->router->entries().size(), 2u) << "one dialog";
    tap("second");
    advance(1200);
    EXPECT_TRUE(find("message"));
    backend->replies = files;
    tap("second");
    advance(7000);
    EXPECT_TRUE(isOpen("/main_screen"));
}

TEST_F(Start, WhoLeavesAtTheConsentStartsNothing)
{
    const auto called = [&](const QString& method) {
        return std::ranges::count(host.calls, method, &std::pair<QString, QVariant>::first);
    };
    host.answers["needShownSplashPermissionDialog"] = true;
    host.answers["exit"] = {};
    start("/home_screen");
    tap("second");
    EXPECT_EQ(called("exit"), 1);
    stop(); // as the host does then
    EXPECT_EQ(called("initThirdSDk"), 0);
}

TEST_F(Start, ASilentBackendKeepsNobodyOut)
{
    backend->onRequest = [&](const HttpRequest& request) {
        if (request.path.startsWith('/'))
            backend->held[request.path];
    };
    start("/home_screen");
    for (int second = 0; second < 16 && !isOpen("/main_screen"); ++second)
        advance(1000);
    EXPECT_TRUE(isOpen("/main_screen"));
    backend->onRequest = nullptr;
    backend->held.clear(); // the line breaks at last
    settle();
}

TEST_F(Start, ASlowBackendStillDecidesAboutTheTabs)
{
    answer("/smallTarget/getLoggerConfig", "{}");
    answer("/app/logger/config/getConfig", R"({"isShowUserScore": 0})");
    answer("/qvx/user/checkPlay", R"({"pageType": 1})");
    std::vector<Timer> answers;
    backend->onRequest = [&](const HttpRequest& request) {
        constexpr int slowMs = 1500;
        if (!request.path.startsWith('/'))
            return;
        const Answer<bool> arrival;
        backend->late[request.number] = {arrival, {.body = backend->replies[request.path]}};
        const bool comes = request.path != "/qvxApp/package/gameTypeInfo";
        if (comes)
            answers.push_back(shell->context.clock.after(slowMs, [arrival] { arrival.give(true); }));
    };
    start("/home_screen");
    for (int second = 0; second < 16 && !isOpen("/main_screen"); ++second)
        advance(1000);
    advance(300);
    EXPECT_TRUE(find("navigation/me"));
    EXPECT_FALSE(find("navigation/mission_lobby"));
    EXPECT_TRUE(property("navigation/version_hall", "chosen").toBool());
    backend->onRequest = nullptr;
    for (const auto& [number, late] : std::exchange(backend->late, {}))
        late.first.give(true);
    advance(300);
}

TEST_F(Start, PromptsWaitForTheMainScreen)
{
    const QString path = "/app/logger/config/getNoticeConfig";
    answer(path, R"({"type": 1, "notice": "今晚在灯河放灯"})");
    const Answer<bool> arrival;
    backend->held[path] = arrival;
    startWhole();
    shell->router->open("/setting_screen");
    advance(300);
    arrival.give(true);
    advance(300);
    EXPECT_FALSE(find("message"));
    back();
    EXPECT_EQ(text("message"), "今晚在灯河放灯");
}

TEST_F(Start, EachPackageHasItsTabs)
{
    start("/main_screen");
    struct Case {
        const char* name;
        PackageType package;
        bool group, hall, points;
        const char* tabs;
        std::array<int, 4> begins; // for the backend's wishes 0 to 3
    };
    constexpr auto all = "open_server version_hall playing mission_lobby me";
    const Case cases[]{
        {"one brand", PackageType::QwyMulti, true, true, true, "qwy me", {0, 0, 0, 0}},
        {"several brands", PackageType::KwzMulti, true, true, true, all, {0, 1, 0, 3}},
        {"no points", PackageType::KwzMulti, true, true, false, "open_server version_hall playing me", {0, 1, 0, 3}},
        {"partner", PackageType::CPS, true, false, true, "open_server playing me", {0, 1, 0, 0}},
        {"one group", PackageType::Common, true, true, true, "home kwz playing mission_lobby me", {0, 1, 1, 0}},
        {"without hall", PackageType::Common, true, false, true, "home playing me", {0, 0, 0, 0}},
        {"hidden group", PackageType::Common, false, true, true, all, {0, 0, 0, 0}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        shell->context.config.packageType = c.package;
        LoggerConfigEntity group;
        group.displayFlag = c.group;
        group.versionHallShowFlag = c.hall;
        group.isShowUserScore = c.points;
        shell->user.loggerConfig = group;
        shell->user.appLoggerConfig = AppLoggerConfig();
        shell->user.appLoggerConfig->isShowUserScore = c.points;
        QStringList tabs;
        for (const MainTab* tab : visibleMainTabs())
            tabs += tab->icon;
        EXPECT_EQ(tabs.join(' '), c.tabs);
        for (int wish = 0; wish < 4; ++wish)
            EXPECT_EQ(initialMainTab(wish), c.begins[size_t(wish)]) << wish;
    }
}

TEST_F(Start, TabsKeepTheirOwnPages)
{
    start("/main_screen");
    picture("main-first-tab");
    const auto inTab = router().show("gallery/GallerySheet.qml", std::make_shared<PageLogic>(), {.inTab = true});
    advance(300);
    EXPECT_TRUE(find("navigation/me")) << "the bar stays";
    EXPECT_TRUE(inTab->isTop());
    tap("navigation/me");
    EXPECT_FALSE(inTab->isTop());
    EXPECT_TRUE(find("user"));
    picture("main-me");
    tap("ic_setting");
    advance(300);
    EXPECT_EQ(topRoute(), "/setting_screen");
    EXPECT_FALSE(find("navigation/me")) << "other pages cover the bar";
    back();
    tap("navigation/open_server");
    EXPECT_TRUE(inTab->isTop());
    back();
    EXPECT_FALSE(inTab->isOpen());
    EXPECT_EQ(topRoute(), "/main_screen");

    back();
    EXPECT_EQ(toast(), "再按一次退出App");
    advance(1100);
    back();
    EXPECT_EQ(host.calls.back().first == "exit", false);
    back();
    EXPECT_EQ(host.calls.back().first, "exit");
}

TEST_F(Start, TheGamesTabWantsAUserAndPagesLeadToTabs)
{
    start("/main_screen");
    tap("navigation/playing");
    advance(300);
    EXPECT_EQ(topRoute(), "/login_screen");
    back();
    EXPECT_TRUE(property("navigation/open_server", "chosen").toBool());

    std::optional<DoubleTapRefreshEvent> refreshed;
    const Subscription listener = shell->context.events.listen<DoubleTapRefreshEvent>(
        [&](const DoubleTapRefreshEvent& event) { refreshed = event; });
    QMetaObject::invokeMethod(item("navigation/open_server"), "doubleTapped");
    ASSERT_TRUE(refreshed);
    EXPECT_EQ(refreshed->userScreenIndex, 4);

    shell->router->open("/setting_screen");
    advance(300);
    showCloudHang(); // its tab stands elsewhere in this package
    advance(300);
    EXPECT_TRUE(property("navigation/playing", "chosen").toBool());
    EXPECT_EQ(shell->context.playGamesPage, 1);
    advance(1400);
    scrollToFirstMatch();
    EXPECT_TRUE(property("navigation/open_server", "chosen").toBool());
    shell->context.events.post(SwitchTabEvent{99});
    EXPECT_TRUE(property("navigation/open_server", "chosen").toBool());
}

TEST_F(Start, PromptsComeInTheirOrderOnceAStart)
{
    answer("/app/logger/config/getNoticeConfig",
           R"({"type": 3, "notice": "今晚在灯河放灯", "url": "http://a.test", "isClose": 1})");
    publish(46);
    answer("/smallTarget/getVersionUpdateContent", R"({"content": "第一行\r\n第二行"})");
    startWhole();
    EXPECT_EQ(text("message"), "今晚在灯河放灯");
    picture("prompt-notice");
    tap("second");
    advance(400);
    picture("prompt-update");
    // The session ends meanwhile. That is told afterwards.
    shell->user.setSessionUser(UserInfo{.userId = 1, .userName = "小棠"});
    backend->replies["/smallTarget/message/queryHintV2"] = R"({"status": false, "code": 106, "msg": "expired"})";
    spawn(nullptr, [this] { return shell->user.refreshMessageHints(); });
    settle();
    EXPECT_TRUE(shell->user.isLoggedIn());
    press("second");
    EXPECT_EQ(text("message"), "账号登录已失效，需重新登录");
    EXPECT_FALSE(shell->user.isLoggedIn());
    tap("main");
    advance(400);
    EXPECT_EQ(topRoute(), "/login_screen");

    startWhole();
    EXPECT_EQ(text("message"), "今晚在灯河放灯") << "as long as it is published";
    tap("second");
    advance(400);
    EXPECT_EQ(text("message"), "竖屏选服，横屏激战，三端互通！") << "the update was put off for a week";
}

TEST_F(Start, AnUpdateGoesOnBehindItsDialogAndMustBeThePublishers)
{
    publish(46);
    answer("/app/logger/config/getNoticeConfig", "null");
    backend->replies["http://files.test/app_2.apk"] = "a package";
    host.answers["installApp"] = false;
    startWhole();
    press("main");
    EXPECT_EQ(text("message"), "网络异常, 更新失败，请重试！");
    EXPECT_EQ(appUpgradeService().state(), DownloadAppState::NotStart);
    const QString path = data.path() + "/external/veltor/app_2_46_1001.apk";
    EXPECT_EQ(host.calls.back().second, path);
    EXPECT_FALSE(QFile::exists(path)) << "a refused package goes";
    host.answers["installApp"] = true;
    tap("second");
    advance(400);
    EXPECT_EQ(appUpgradeService().state(), DownloadAppState::Finish);
    EXPECT_TRUE(QFile::exists(path));
    EXPECT_EQ(text("percent"), "100%");
    picture("prompt-update-done");
}

TEST_F(Start, AnUpdateCanBeCalledOffFromTheFirstTapOn)
{
    const QString package = "http://files.test/app_2.apk";
    publish(46);
    answer("/app/logger/config/getNoticeConfig", "null");
    backend->endless.insert(package);
    startWhole();
    press("main");
    EXPECT_EQ(text("percent"), "0%");
    EXPECT_EQ(asked(package), 1u);
    press("second");
    EXPECT_FALSE(find("percent"));
    EXPECT_EQ(appUpgradeService().state(), DownloadAppState::NotStart);
    EXPECT_EQ(asked(package), 1u) << "nothing is downloaded";
    EXPECT_FALSE(find("message") && text("message").startsWith("网络异常"));
}

TEST_F(Start, AnUpdateThatWasPutOffStillTellsThatItFails)
{
    publish(46);
    answer("/app/logger/config/getNoticeConfig", "null");
    startWhole();
    press("second"); // later
    spawn(nullptr, [] { return []() -> Task<> { co_await showNewVersionDialog(); }(); });
    advance(300);
    press("main");
    EXPECT_EQ(text("message"), "网络异常, 更新失败，请重试！");
    press("main"); // later again
    EXPECT_FALSE(find("percent"));
}

TEST_F(Start, AnUpdateArrivesWhileTheUserDoesOtherThings)
{
    const QString package = "http://files.test/app_2.apk";
    publish(46);
    answer("/app/logger/config/getNoticeConfig", "null");
    backend->replies[package] = "a package";
    host.answers["installApp"] = true;
    const auto installed = [&] {
        return std::ranges::count(host.calls, QString("installApp"), &std::pair<QString, QVariant>::first);
    };
    for (const bool works : {false, true}) {
        SCOPED_TRACE(works);
        const Answer<bool> arrival;
        backend->held.insert_or_assign(package, arrival);
        startWhole();
        press("main");
        EXPECT_EQ(appUpgradeService().state(), DownloadAppState::Downloading);
        press("main"); // on in the background
        EXPECT_FALSE(find("message"));
        shell->router->open("/setting_screen");
        advance(300);
        works ? arrival.give(true) : arrival.fail("the line was cut");
        advance(300);
        EXPECT_EQ(installed(), works ? 1 : 0);
        if (!works) {
            EXPECT_EQ(text("message"), "网络异常, 更新失败，请重试！");
            tap("main"); // later
            advance(300);
        }
        EXPECT_EQ(topRoute(), "/setting_screen") << "the user's own page stays";
    }
}

TEST(PackageSignature, RefusesWhatWasChangedOrIsSomebodyElses)
{
    const QByteArray key = QByteArray::fromBase64("DjGIa5lF4r6bv4eL/NXhB+XYX/kBSOVTxLWhV57E/Mk=");
    QByteArray otherKey = key;
    otherKey[0] = char(otherKey[0] ^ 1);
    const QByteArray package = QByteArray::fromStdString(sample::SignedPackage("a package"));
    QByteArray changed = package;
    changed[3] = 'x';
    struct Case {
        const char* name;
        QByteArray package, key;
        bool isGood;
    };
    const Case cases[]{
        {"the publisher's", package, key, true},       {"changed", changed, key, false},
        {"cut short", package.chopped(1), key, false}, {"only a signature", package.right(64), key, false},
        {"somebody else's", package, otherKey, false}, {"no key", package, {}, false},
    };
    const QTemporaryDir folder;
    for (const Case& c : cases) {
        QFile file(folder.filePath("package"));
        ASSERT_TRUE(file.open(QFile::WriteOnly));
        file.write(c.package);
        file.close();
        EXPECT_EQ(isSignedPackage(file.fileName(), c.key), c.isGood) << c.name;
    }
    EXPECT_FALSE(isSignedPackage("no such file", key));
}

TEST_F(Start, ADarkSkinReplacesTheOldOneAsAWholeAndOutlivesARestart)
{
    const auto pack = [&](const std::string& name) {
        common::ZipWriter zip;
        zip.Add(name, png().toStdString());
        const std::string bytes = zip.Finish();
        backend->replies["http://files.test/skin.zip"] = QByteArray::fromStdString(bytes);
        return ThemeSkinPack{.md5 = QString::fromStdString(common::Md5Hex(bytes)).toUpper(),
                             .resUrl = "http://files.test/skin.zip"};
    };
    start("/main_screen");
    const auto install = [&](const ThemeSkinPack& offered) {
        const auto download = std::make_shared<ThemeDownload>(offered);
        spawn(nullptr, [download] {
            return [](std::shared_ptr<ThemeDownload> download) -> Task<> { co_await download->run(); }(download);
        });
        QThreadPool::globalInstance()->waitForDone();
        settle();
        QThreadPool::globalInstance()->waitForDone();
        settle();
    };
    install(pack("assets/images/navigation/me.png"));
    EXPECT_TRUE(shell->theme.isDarkMode());
    EXPECT_EQ(shell->theme.url("navigation/me", "png", true),
              QUrl::fromLocalFile(shell->theme.skinFolder() + "assets/images/navigation/me.png"));
    for (ThemeSkinPack bad :
         {pack("../../outside.png"), ThemeSkinPack{.md5 = "0", .resUrl = "http://files.test/skin.zip"}}) {
        install(bad);
        advance(300);
        EXPECT_EQ(text("message"), "深色版皮肤资源包下载失败，请重新尝试下载");
        tap("main");
        advance(300);
        EXPECT_TRUE(QFile::exists(shell->theme.skinFolder() + "assets/images/navigation/me.png"));
    }
    EXPECT_FALSE(QFile::exists(data.path() + "/outside.png"));

    startWhole();
    EXPECT_TRUE(shell->theme.isDarkMode());
    host.shown.version = "1.2.4";
    startWhole();
    EXPECT_FALSE(shell->theme.isDarkMode()) << "nobody says whether the skin fits this version";
    backend->held["/qvx/app/theme/getResourceBundle"];
    start("/home_screen");
    advance(16000);
    EXPECT_TRUE(isOpen("/main_screen")) << "nor waits for it";
    backend->held.clear();
}

} // namespace
} // namespace portal
