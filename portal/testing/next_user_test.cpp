// Somebody else logs in: nothing of the last user shows any more.
#include "portal/app/views/dialogs.h"
#include "portal/testing/sample_pages.h"

namespace portal {
namespace {

class NextUser : public SamplePages {
public:
    void become(const QString& account, const QString& password)
    {
        if (topRoute() != "/login_screen")
            open("/login_screen");
        type("account", account);
        type("password", password);
        if (!property("agree", "checked").toBool())
            tap("agree");
        press("login");
        advance(500);
        EXPECT_EQ(shell->user.user->userName, account);
    }
    // Answers wait from now on, and bear a mark.
    void holdAnswers()
    {
        backend->onRequest = [this, usual = backend->onRequest](const HttpRequest& request) {
            usual(request);
            HttpReply reply;
            reply.body = backend->replies[request.path];
            reply.body.replace("浮灯", "迟到").replace("1260", "7777");
            backend->late[request.number] = {Answer<bool>(), reply};
        };
    }
    bool shows(const QString& words)
    {
        const std::function<bool(const QQuickItem*)> search = [&](const QQuickItem* item) {
            const QList<QQuickItem*> children = item->childItems();
            return item->isVisible() &&
                   (item->property("text").toString().contains(words) || std::ranges::any_of(children, search));
        };
        return search(shell->window.contentItem());
    }
};

TEST_F(NextUser, AnswersForTheLastOneComeTooLate)
{
    startAs("ache", "lantern1");
    const auto usual = backend->onRequest;
    for (const char* tab : {"navigation/playing", "navigation/mission_lobby", "navigation/me"}) {
        SCOPED_TRACE(tab);
        holdAnswers();
        tap(tab);
        advance(300);
        backend->onRequest = usual;
        EXPECT_FALSE(backend->late.empty());
        become("xiaotang", "lantern2");
        while (!backend->late.empty())
            for (const auto& [number, answer] : std::exchange(backend->late, {}))
                answer.first.give(true);
        advance(500);
        EXPECT_TRUE(shows("浮灯") || shows("1260"));
        EXPECT_FALSE(shows("迟到") || shows("7777"));
        become("ache", "lantern1");
    }
}

TEST_F(NextUser, StaysWhenTheLastOnesPasswordHasChanged)
{
    const QString path = "/smallTarget/editPassword";
    const Answer<bool> arrival;
    startAs("ache", "lantern1");
    open("/setting_reset_pwd_screen");
    backend->held.insert_or_assign(path, arrival);
    QMetaObject::invokeMethod(shell->router->top()->logic().get(), "change", Q_ARG(QString, "lantern9"));
    become("xiaotang", "lantern2");
    backend->replies[path] = R"({"code": 0, "status": true})";
    arrival.give(true);
    advance(500);
    EXPECT_TRUE(shell->user.isLoggedIn());
}

TEST_F(NextUser, PagesOfTheLastOneClose)
{
    struct Case {
        const char* page;
        bool stays;
    };
    startAs("ache", "lantern1");
    for (const auto& [page, stays] : {Case{"/voucher_pack_screen", false},
                                      {"/my_exchange_screen", false},
                                      {"/setting_reset_pwd_start_screen", false},
                                      {"/search_screen", true}})
        for (const bool isSame : {true, false}) {
            SCOPED_TRACE(page);
            become("ache", "lantern1");
            shell->router->backToMain();
            open(page);
            server.EndSessions();
            spawn(nullptr, [this] { return shell->user.refreshMessageHints(); });
            advance(500);
            EXPECT_EQ(text("message"), "账号登录已失效，需重新登录");
            press("main");
            isSame ? become("ache", "lantern1") : become("xiaotang", "lantern2");
            EXPECT_EQ(topRoute(), isSame || stays ? page : "/main_screen");
        }
    // Those without a route, and what lies over them.
    become("ache", "lantern1");
    shell->router->backToMain();
    const auto logic = [] { return std::make_shared<PageLogic>(); };
    const auto mission = shell->router->show("points/MissionRulesDialog.qml", logic(), {.kind = PageKind::Dialog});
    const auto own = shell->router->show("points/MissionRulesDialog.qml", logic());
    const auto question = openDialog({.message = "放弃填写？"});
    become("xiaotang", "lantern2");
    EXPECT_FALSE(mission->isOpen() || own->isOpen() || !question->closed());
}

} // namespace
} // namespace portal
