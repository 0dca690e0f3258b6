// Start, routes, login gate, lists: the frame that every page stands in.
#include "portal/testing/app_test.h"

#include "portal/api/endpoints/points.h"
#include "portal/api/reports.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/list_logic.h"
#include "portal/app/main/script.h"
#include "portal/app/views/dialogs.h"

#include <QKeyEvent>

namespace portal {
namespace {

MODEL(Entry, (Text, title), (Text, detail), (Text, picture))

// A list whose pages are answered by the test.
class ListPage : public ListLogic<Entry> {
public:
    struct Request {
        int page;
        Answer<std::vector<Entry>> answer;
    };
    static inline std::vector<Request> asked;
    static inline bool hidesRows; // as a filter that lets nothing through
    size_t beside = 0;            // what belongs to the rows: here, their number

    Task<std::vector<Entry>> loadPage(int page) override
    {
        const Answer<std::vector<Entry>> answer;
        const auto reply = answer.future();
        asked.push_back({page, answer});
        return wait(reply);
    }

private:
    Task<std::vector<Entry>> wait(QFuture<std::vector<Entry>> reply)
    {
        std::vector<Entry> rows = co_await reply;
        tellReceived(rows.size());
        withRows([this, count = rows.size()] { beside = count; });
        if (hidesRows)
            rows.clear();
        co_return rows;
    }
};

class PlainLogic : public PageLogic {};

// Writes down which of its hooks run, and may do something in the first.
class Probe : public PageLogic {
public:
    explicit Probe(QString name = "page", std::function<void(Probe&)> first = {}) : m_name(name), m_first(first) {}
    static inline QStringList told;

    void onInit() override
    {
        told += m_name + " init";
        if (m_first)
            m_first(*this);
    }
    void onReady() override { told += m_name + " ready"; }
    void onShown() override { told += m_name + " shown"; }
    void onClose() override { told += m_name + " closed"; }

    using PageLogic::adopt, PageLogic::after, PageLogic::every, PageLogic::spawnOnce;

private:
    QString m_name;
    std::function<void(Probe&)> m_first;
};

const Route* findRoute(const QString& path)
{
    return &*std::ranges::find_if(allRoutes(), [&](const Route& row) { return path == row.path; });
}

const Route routes[]{
    *findRoute("/main_screen"),
    *findRoute("/login_screen"),
    {"/list", "gallery/GalleryListPage.qml", Login::No, make<ListPage>},
    {"/members", "gallery/GallerySheet.qml", Login::Yes, make<PlainLogic>},
    {"/plain", "gallery/GallerySheet.qml", Login::No, make<PlainLogic>},
    {"/broken", "app/main/NoSuchPage.qml", Login::No, make<PlainLogic>},
};

std::vector<Entry> rows(int count)
{
    std::vector<Entry> made;
    made.resize(size_t(count));
    return made;
}

class App : public AppTest {
public:
    App()
    {
        ListPage::asked.clear();
        ListPage::hidesRows = false;
        Probe::told.clear();
        backend->replies["/smallTarget/login"] =
            R"({"code":0,"status":true,"entity":{"user":{"userId":1,"userName":"小棠","nickName":"小棠"}}})";
        backend->headers["/smallTarget/login"] = {{"rj-cookie", "a session"}};
    }
    ~App() override { stop(); } // its pages' ends still write the result

    std::optional<QVariant> result; // of the last push that ended
    void push(const QString& route, const PushOptions& options = {})
    {
        result.reset();
        spawn(nullptr, [this, route, options] { return wait(route, options); });
        advance(300);
    }
    Task<> wait(QString route, PushOptions options)
    {
        const QVariant closed = co_await router().push(route, options);
        result = closed;
    }
    void login(const QString& name)
    {
        item("accountText")->setProperty("text", name);
        item("passwordText")->setProperty("text", "secret");
        tap("agree");
        advance(2100);
        tap("login");
        advance(400);
    }
    QStringList open()
    {
        QStringList names;
        for (const auto& entry : shell->router->entries())
            names += entry->name();
        return names;
    }
};

TEST_F(App, StartsOnWhatTheHostSays)
{
    host.assets["config.xml"] = "<c><PackageType>2</PackageType><ClientVersion>a</ClientVersion></c>";
    start("/main_screen", routes);
    EXPECT_EQ(topRoute(), "/main_screen");
    EXPECT_TRUE(shell->context.config.isKwzMulti());
    EXPECT_EQ(shell->context.globals.deviceId, "device");
    EXPECT_EQ(shell->context.globals.writablePath, data.path() + "/files");
    EXPECT_EQ(shell->window.title(), "测试");
}

TEST_F(App, StartsWithoutAnyAnswerOfTheHost)
{
    host.answers.clear();
    host.assets = {{"rj.json", "{ broken"}};
    host.silent = {"getUuidForDevice"};
    start("/main_screen", routes);
    advance(1700);
    EXPECT_EQ(topRoute(), "/main_screen");
    EXPECT_EQ(shell->context.launcher.gameInfoId, "13");
}

TEST_F(App, EachSilentAnswerOfTheHostCostsOnlyItself)
{
    host.assets["config.xml"] = "<c><PackageType>2</PackageType></c>";
    for (const char* method : {"isEmulator", "getMacAddress", "getLocation", "getGameInfoId"}) {
        SCOPED_TRACE(method);
        host.silent = {method};
        start("/main_screen", routes);
        EXPECT_EQ(topRoute(), "") << "it is waited for";
        advance(1500);
        EXPECT_EQ(topRoute(), "/main_screen");
        EXPECT_EQ(shell->context.globals.deviceId, "device");
        EXPECT_TRUE(shell->context.config.isKwzMulti()) << "what the host did say counts";
    }
    host.silent = {"readAssetsFile"};
    start("/main_screen", routes);
    advance(1500);
    EXPECT_EQ(topRoute(), "/main_screen") << "all limits run side by side";
}

TEST_F(App, LoginGateOpensTheWantedPageAndItsResultComesBack)
{
    start("/main_screen", routes);
    push("/members");
    EXPECT_EQ(topRoute(), "/login_screen");
    back();
    EXPECT_EQ(topRoute(), "/main_screen");
    EXPECT_TRUE(result && !result->isValid()) << "no login, no page, no value";

    push("/members", {.replaces = shell->router->top()});
    EXPECT_EQ(topRoute(), "/login_screen");
    login("小棠");
    EXPECT_EQ(open(), QStringList({"/main_screen", "/members"}));
    shell->router->top()->close(7);
    advance(300);
    ASSERT_TRUE(result);
    EXPECT_EQ(*result, 7);
}

TEST_F(App, KilledAndStartedIsStillLoggedIn)
{
    start("/main_screen", routes);
    push("/members");
    login("小棠");
    start("/main_screen", routes);
    EXPECT_TRUE(shell->user.isLoggedIn());
    push("/members");
    EXPECT_EQ(topRoute(), "/members");
}

TEST_F(App, StepsThatEndWithTheAppAreNoFailures)
{
    start("/main_screen", routes);
    int asked = 0;
    spawn(nullptr, [&asked]() -> Task<> {
        co_await tell("公告");
        ++asked;
        co_await ReportService::reportError(0, 0, "", "home");
        co_await api(ep::getPlayerScore);
    });
    settle();
    static QString told;
    const auto usual =
        qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString& text) { told += text + '\n'; });
    stop();
    qInstallMessageHandler(usual);
    EXPECT_FALSE(told.contains("API client")) << told.toStdString();
    EXPECT_EQ(asked, 1);
}

TEST_F(App, ClosesTheEntryItMeansWhereverItIs)
{
    start("/main_screen", routes);
    push("/list");
    const auto list = shell->router->top();
    push("/login_screen");
    list->close();
    list->close();
    advance(300);
    EXPECT_EQ(open(), QStringList({"/main_screen", "/login_screen"}));
    push("/list");
    shell->router->backToMain("/nowhere");
    EXPECT_EQ(open().size(), 3);
    shell->router->backToMain();
    advance(300);
    EXPECT_EQ(open(), QStringList({"/main_screen"}));
    back();
    EXPECT_EQ(open().size(), 1) << "the first page stays";
}

TEST_F(App, TheMainScreenTakesTheLastPagesPlace)
{
    start("/plain", routes);
    shell->router->top()->close();
    advance(300);
    EXPECT_EQ(open(), QStringList({"/main_screen"}));
    start("/login_screen", routes);
    login("小棠");
    EXPECT_EQ(open(), QStringList({"/main_screen"}));
}

TEST_F(App, APageIsReplacedWhereItLies)
{
    start("/plain", routes);
    const auto asking = shell->router->top();
    const auto dialog = openDialog({.message = "还没有回答"});
    asking->logic()->replaceWith("/main_screen");
    advance(300);
    EXPECT_EQ(open(), QStringList({"/main_screen", ""}));
    EXPECT_EQ(text("message"), "还没有回答");
    dialog->change({.message = "第二步", .secondText = "好"});
    EXPECT_EQ(text("message"), "第二步");
    dialog->close();
    advance(300);
    EXPECT_EQ(topRoute(), "/main_screen");
}

TEST_F(App, ControllersInsideAPageShareItsLife)
{
    start("/main_screen", routes);
    const auto child = std::make_shared<Probe>("child");
    int rings = 0;
    const auto page = std::make_shared<Probe>("page", [&](Probe& self) {
        self.adopt(child);
        (void)self.every(100, [&] { ++rings; });
    });
    const auto entry = router().show("gallery/GallerySheet.qml", page);
    advance(250);
    EXPECT_EQ(rings, 2);
    push("/plain");
    push("/plain");
    EXPECT_FALSE(child->closed());
    EXPECT_EQ(Probe::told, QStringList({"page init", "child init", "page ready", "child ready"}));
    Probe::told.clear();
    shell->router->top()->close();
    shell->router->top()->close();
    EXPECT_EQ(Probe::told, QStringList({"page shown", "child shown"})) << "only once it lies on top";
    Probe::told.clear();
    child->close();
    const int before = rings;
    advance(500);
    EXPECT_FALSE(entry->isOpen());
    EXPECT_TRUE(child->closed());
    EXPECT_EQ(Probe::told, QStringList({"child closed", "page closed"}));
    EXPECT_EQ(rings, before);
}

TEST_F(App, DelayedStepsEndWithTheirPage)
{
    start("/main_screen", routes);
    int rings = 0;
    const auto open = [&] {
        const auto page = std::make_shared<Probe>("page", [&](Probe& self) {
            (void)self.after(400, [&] { ++rings; });
            Timer stopped = self.after(200, [&] { rings += 100; });
            stopped.stop();
        });
        return router().show("gallery/GallerySheet.qml", page);
    };
    const auto left = open();
    advance(300);
    left->close();
    advance(1000);
    EXPECT_EQ(rings, 0) << "the page is gone";
    (void)open();
    advance(1000);
    EXPECT_EQ(rings, 1);
}

TEST_F(App, PagesMayOpenAndCloseWhileTheyStart)
{
    start("/main_screen", routes);
    router().show("gallery/GallerySheet.qml",
                  std::make_shared<Probe>("asks", [](Probe&) { openDialog({.message = "先回答"}); }));
    advance(300);
    EXPECT_EQ(text("message"), "先回答");
    tap("main");
    router().show("gallery/GallerySheet.qml", std::make_shared<Probe>("goes", [](Probe& self) { self.close(); }));
    advance(600);
    EXPECT_EQ(open(), QStringList({"/main_screen", "gallery/GallerySheet.qml"}));
    EXPECT_FALSE(Probe::told.contains("goes ready"));
}

TEST_F(App, ButtonsShareOneLoginPageAndRunOnce)
{
    start("/main_screen", routes);
    QStringList answers;
    const auto ask = [&](const char* name) {
        spawn(nullptr, [&answers, name] {
            return [](QStringList& answers, QString name) -> Task<> {
                const bool isLoggedIn = co_await ensureLogin();
                answers += name + (isLoggedIn ? " yes" : " no");
            }(answers, name);
        });
        advance(300);
    };
    ask("first");
    ask("second");
    EXPECT_EQ(open(), QStringList({"/main_screen", "/login_screen"}));
    login("小棠");
    EXPECT_EQ(answers, QStringList({"first yes", "second yes"}));

    const auto page = std::make_shared<Probe>();
    const Answer<int> reply;
    int sent = 0;
    for (int taps = 0; taps < 3; ++taps)
        page->spawnOnce("send", [&] {
            ++sent;
            return [](QFuture<int> reply) -> Task<> { co_await reply; }(reply.future());
        });
    EXPECT_EQ(sent, 1);
    reply.give(1);
    settle();
}

TEST_F(App, AHeldBackKeyIsOneStep)
{
    start("/main_screen", routes);
    push("/plain");
    push("/plain");
    const auto send = [&](QEvent::Type type, bool repeated = false) {
        QKeyEvent event(type, Qt::Key_Escape, Qt::NoModifier, {}, repeated);
        QCoreApplication::sendEvent(&shell->window, &event);
        advance(300);
    };
    send(QEvent::KeyRelease); // an input method has taken the press, and ended a composition
    for (int i = 0; i < 5; ++i) {
        send(QEvent::KeyPress, i > 0);
        send(QEvent::KeyRelease, i < 4);
    }
    EXPECT_EQ(open(), QStringList({"/main_screen", "/plain"}));
}

TEST_F(App, UnknownAndBrokenPagesSayWhy)
{
    start("/main_screen", routes);
    push("/nowhere?x=1");
    EXPECT_EQ(toast(), "该页面暂未开放");
    push("/broken");
    EXPECT_EQ(toast(), "页面打开失败");
    EXPECT_EQ(open(), QStringList({"/main_screen"}));
    start("/nowhere", routes);
    EXPECT_EQ(topRoute(), "/main_screen");
}

TEST(Arguments, ComeTypedOrNotAtAll)
{
    const Arguments arguments{{{"id", 5}, {"name", "n"}, {"gone", QVariant()}}, QUrlQuery("type=3")};
    EXPECT_EQ(arguments.value<qint64>("id"), 5);
    EXPECT_EQ(arguments.value<int>("gone", 2), 2);
    EXPECT_EQ(arguments.value<int>("absent", -1), -1);
    EXPECT_THROW(arguments.value<int>("name"), Failure);
    EXPECT_THROW(arguments.value<QString>("id"), Failure);
    EXPECT_THROW(arguments.required<int>("absent"), Failure);
    EXPECT_EQ(arguments.value<int>("type", -1), 3) << "the address counts where nothing else is given";
    EXPECT_EQ((Arguments{{{"type", 5}}, QUrlQuery("type=3")}.value<int>("type")), 5);
    EXPECT_EQ((Arguments{{}, QUrlQuery("type=x")}.value<int>("type", -1)), -1);
}

TEST_F(App, ListsLoadPageByPage)
{
    start("/main_screen", routes);
    push("/list");
    auto& list = dynamic_cast<ListPage&>(*shell->router->top()->logic());
    auto& asked = ListPage::asked;
    const auto answer = [&](size_t index, int count) {
        asked.at(index).answer.give(rows(count));
        settle();
    };
    EXPECT_EQ(list.status(), PageLogic::Loading);
    answer(0, 20);
    EXPECT_EQ(list.status(), PageLogic::Success);
    EXPECT_EQ(list.header(), ListLogicBase::Completed);

    list.loadMore();
    list.loadMore();
    ASSERT_EQ(asked.size(), 2u) << "one load at a time";
    asked[1].answer.fail("no network");
    settle();
    EXPECT_EQ(list.footer(), ListLogicBase::MoreFailed);
    EXPECT_EQ(toast(), "加载失败，请检查网络是否正常~");
    EXPECT_EQ(list.rows().count(), 20);
    list.loadMore();
    EXPECT_EQ(asked[2].page, 2) << "the failed page again";
    answer(2, 19);
    EXPECT_EQ(list.footer(), ListLogicBase::NoMore);
    EXPECT_EQ(list.rows().count(), 39);

    // A refresh overtakes the load of more rows; the late page must not land in the new list.
    list.refresh();
    answer(3, 20);
    EXPECT_EQ(list.footer(), ListLogicBase::MoreIdle) << "a full first page can go on";
    list.loadMore();
    list.refresh();
    answer(5, 3);
    answer(4, 20);
    EXPECT_EQ(list.rows().count(), 3);
    EXPECT_EQ(list.beside, 3u) << "nor may what belongs to it";

    list.refresh();
    answer(6, 0);
    EXPECT_EQ(list.status(), PageLogic::Empty);
    list.loadMore();
    EXPECT_EQ(asked[7].page, 1) << "an empty list has no second page";
    asked[7].answer.fail("no network");
    settle();
    EXPECT_EQ(list.status(), PageLogic::Error);
    EXPECT_EQ(list.header(), ListLogicBase::Failed);

    list.refresh();
    answer(8, 5);
    list.reload();
    EXPECT_EQ(list.status(), PageLogic::Loading) << "another search begins with an empty page";
    EXPECT_EQ(list.rows().count(), 0);
    answer(9, 5);
    EXPECT_EQ(list.status(), PageLogic::Success);
}

TEST_F(App, AListLooksForRowsThatItMayShowUntilItCloses)
{
    start("/main_screen", routes);
    push("/list");
    ListPage::hidesRows = true;
    ListPage::asked[0].answer.give(rows(20));
    settle();
    ASSERT_EQ(ListPage::asked.size(), 2u);
    back();
    ListPage::asked[1].answer.give(rows(20));
    settle();
    EXPECT_EQ(ListPage::asked.size(), 2u);
}

TEST_F(App, APageThatClosedWhileItWaitedIsForgotten)
{
    start("/main_screen", routes);
    push("/list");
    const std::weak_ptr<PageLogic> waiting = shell->router->top()->logic();
    back();
    EXPECT_FALSE(waiting.expired());
    ListPage::asked[0].answer.give(rows(20));
    settle();
    EXPECT_TRUE(waiting.expired());
}

TEST_F(App, EndsInTheMiddleOfEverything)
{
    start("/main_screen");
    shell->context.isLoggedIn = [] { return true; };
    shell->router->open("/gallery_list_screen"); // waits for its first rows
    shell->router->open("/gallery_screen");
    settle();
    advance(50);
    tap("询问");
    tap("忙碌");
    stop();
}

TEST_F(App, AnExpiredSessionLogsOutWithOneDialog)
{
    start("/main_screen", routes);
    push("/members");
    login("小棠");
    back();
    backend->replies["/smallTarget/message/queryHintV2"] = R"({"status": false, "code": 106, "msg": "expired"})";
    for (int call = 0; call < 2; ++call)
        spawn(nullptr, [this] { return shell->user.refreshMessageHints(); });
    settle();
    advance(300);
    EXPECT_EQ(text("message"), "账号登录已失效，需重新登录");
    EXPECT_FALSE(shell->user.isLoggedIn());
    EXPECT_EQ(shell->router->entries().size(), 2u);
    tap("main");
    advance(300);
    EXPECT_EQ(property("accountText", "text"), "小棠");
    back();
    EXPECT_EQ(topRoute(), "/main_screen");
}

TEST_F(App, ATapTellsThatItTakesLongAndThatItFailed)
{
    start("/main_screen", routes);
    const QString path = "/smallTarget/score/receiveScore";
    const Answer<bool> answered;
    backend->held[path] = answered;
    const auto claim = [] { return []() -> Task<> { (co_await api(ep::receiveScore, 1)).check(); }(); };
    spawnTap(nullptr, claim, "领取失败，请稍后再试~");
    advance(600);
    EXPECT_FALSE(find("waiting"));
    advance(200);
    EXPECT_TRUE(find("waiting"));
    const auto busy = showBusyDialog();
    advance(20);
    EXPECT_FALSE(find("waiting")) << "one sign is enough";
    back(); // nobody has to wait
    EXPECT_FALSE(busy->isOpen());
    const auto question = openDialog({.message = "先回答"});
    advance(20);
    EXPECT_FALSE(find("waiting")) << "it is the user's turn";
    question->close();
    advance(400);
    EXPECT_TRUE(find("waiting"));
    shell->router->open("/login_screen");
    advance(600);
    EXPECT_FALSE(find("waiting")) << "it is of the page below";
    back();
    advance(800);
    EXPECT_TRUE(find("waiting"));
    answered.give(true);
    advance(300);
    EXPECT_FALSE(find("waiting"));
    EXPECT_EQ(toast(), "领取失败，请稍后再试~");

    backend->replies[path] = R"({"code": 7, "status": false, "msg": "任务已过期"})";
    spawnTap(nullptr, claim, "领取失败，请稍后再试~");
    settle();
    EXPECT_EQ(toast(), "任务已过期") << "the server knows better";
}

TEST_F(App, ThrottledTapsShareOneSteadyTime)
{
    start("/main_screen", routes);
    int taps = 0;
    const auto tapAfter = [&](int ms, int interval) {
        shell->context.clock.advance(ms);
        throttleTap([&] { ++taps; }, interval);
        return taps;
    };
    EXPECT_EQ(tapAfter(0, 2000), 1) << "the first tap counts";
    EXPECT_EQ(tapAfter(2000, 2000), 1) << "exactly the interval is too soon";
    EXPECT_EQ(tapAfter(1, 2000), 2);
    EXPECT_EQ(tapAfter(201, 200), 3);
}

TEST_F(App, HelpersReadDates)
{
    start("/main_screen", routes);
    const std::pair<const char*, bool> cases[]{
        {"2024-05-01 12:59:00", true},
        {"2024-05-01T12:59:00", true},
        {"2024-05-01 13:00:01", false},
        {"2024-05-01 12:00:00", false},
        {"soon", false},
        {"", false},
    };
    for (const auto& [time, soon] : cases)
        EXPECT_EQ(expiresWithinHour(time), soon) << time;
    EXPECT_EQ(formatDate(readDate("2024-05-01 12:59:00"), "MM-dd"), "05-01");
    EXPECT_EQ(formatDate({}, "MM-dd"), "");
}

TEST_F(App, ListenersOfTheHostHearEveryCall)
{
    start("/main_screen", routes);
    NativeBridge& bridge = shell->context.bridge;
    QStringList heard;
    bridge.addListener("first", [&](const QString& method, const QVariant&) {
        heard += "first " + method;
        bridge.removeListener("first");
        throw std::runtime_error("broken listener");
    });
    bridge.addListener("second", [&](const QString&, const QVariant&) { heard += "old"; });
    bridge.addListener("second", [&](const QString& method, const QVariant&) { heard += "second " + method; });
    host.onCall("a", {});
    host.onCall("b", {});
    EXPECT_EQ(heard, QStringList({"first a", "second a", "second b"}));
}

// Every page of the app, in both themes. Any warning of QML fails it. PORTAL_PICTURES keeps a picture of each.
TEST_F(App, EveryRouteOpensInBothThemes)
{
    // Some pages don't stay without a permission, or without the text that they are for.
    host.answers["isPermissionGranted"] = true;
    for (const char* address : {"http://files.test/rule.json", "http://files.test/course.json"})
        backend->replies[address] = "{}";
    settings.set("cloudRuleUrl", "http://files.test/rule.json");
    settings.set("cloudCourseUrl", "http://files.test/course.json");
    start("/main_screen");
    shell->context.isLoggedIn = [] { return true; };
    for (const Route& route : shell->router->routes()) {
        SCOPED_TRACE(route.path);
        if (QString(route.path) == "/home_screen") // goes on by itself
            continue;
        shell->router->open(route.path, {.arguments = route.sample ? route.sample() : QVariantMap()});
        settle();
        advance(700);
        EXPECT_EQ(topRoute(), route.path);
        for (const RJThemeMode mode : {RJThemeMode::DARK_MODE, RJThemeMode::LIGHT_MODE}) {
            shell->theme.setMode(mode);
            advance(100);
            const QString look = mode == RJThemeMode::DARK_MODE ? "-dark" : "-light";
            EXPECT_FALSE(picture("page" + QString(route.path).replace('/', '-') + look).isNull());
        }
        shell->router->backToMain();
        advance(300);
    }
}

// A script that waits wakes up when the window is gone already.
TEST_F(AppTest, WhoClosesTheWindowEndsItsScript)
{
    start("/about_screen");
    const QString script = data.path() + "/wait.run";
    QFile file(script);
    ASSERT_TRUE(file.open(QFile::WriteOnly));
    file.write("wait nothing\n");
    file.close();
    static QStringList told;
    const QtMessageHandler usual =
        qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString& text) { told += text; });
    int code = 0;
    spawn(nullptr, [&] { return playScript(*shell, script, data.path(), code); });
    stop();
    qInstallMessageHandler(usual);
    EXPECT_EQ(code, 1);
    EXPECT_TRUE(told.contains(script + ":1: wait nothing: the app was closed")) << told.join('\n').toStdString();
    EXPECT_FALSE(QFile::exists(data.path() + "/fault.png"));
}

} // namespace
} // namespace portal
