// Each way to log in, through its pages, against the sample backend's accounts.
#include "common/json.h"
#include "portal/login/guest_login.h"
#include "portal/login/login_ways.h"
#include "portal/login/qr_code.h"
#include "portal/login/replace_account_logic.h"
#include "portal/login/user_data.h"
#include "portal/login/user_state.h"
#include "portal/login/wechat_phone_logic.h"
#include "portal/testing/sample_pages.h"

#include <QClipboard>
#include <QDirIterator>
#include <QGuiApplication>
#include <QKeyEvent>

namespace portal {

class LoginPages : public SamplePages {
public:
    QString userName() const { return shell->user.user ? shell->user.user->userName.value_or("") : QString(); }
};

TEST_F(LoginPages, APasswordLeadsToTheWantedPageAndLastsOverARestart)
{
    start("/main_screen");
    open("/scan_tip_screen");
    EXPECT_EQ(topRoute(), "/login_screen");
    EXPECT_FALSE(property("login", "enabled").toBool());
    loginByPassword("ache", "lantern1");
    EXPECT_EQ(topRoute(), "/scan_tip_screen");
    start("/main_screen");
    EXPECT_EQ(userName(), "ache");
    EXPECT_EQ(shell->user.phoneBound, true);
    EXPECT_GT(shell->user.messageHintCount(), 0);
    EXPECT_EQ(server.Faults(), std::vector<std::string>());
}

TEST_F(LoginPages, ARefusalIsToldOnceAndTheFormKeepsWhatWasTyped)
{
    start("/login_screen");
    type("account", "ache");
    type("password", "wrong");
    press("login");
    EXPECT_EQ(toast(), "请选择同意服务协议");
    EXPECT_EQ(asked("/smallTarget/login"), 0u);
    tap("agree");
    tap("login"); // at once: the refusal took no turn
    tap("login");
    advance(300);
    EXPECT_EQ(toast(), "账号或密码错误");
    EXPECT_EQ(asked("/smallTarget/login"), 1u);
    online = false;
    press("login");
    EXPECT_EQ(toast(), "加载失败，请检查网络是否正常~");
    press("forgot");
    EXPECT_EQ(toast(), "加载失败，请检查网络是否正常~");
    EXPECT_EQ(property("passwordText", "text"), "wrong");
    EXPECT_FALSE(shell->user.isLoggedIn());
    online = true;
    press("forgot");
    EXPECT_EQ(topRoute(), "/reset_pwd_screen");
    back();
    line = Line::Silent;
    press("login");
    tapAt(item("icon")->mapToScene({12, 12}));
    advance(300);
    EXPECT_NE(topRoute(), "/login_screen") << "nobody has to wait";
}

TEST_F(LoginPages, ALoginLeadsBackToThePageThatAskedForIt)
{
    start("/main_screen");
    const auto logIn = [&](const char* account, const char* password) {
        shell->user.clearSession();
        spawn(nullptr, [] { return []() -> Task<> { co_await ensureLogin(); }(); });
        advance(300);
        loginByPassword(account, password);
    };
    // A game's page lies in its tab when the bar is in sight, and above whatever covers it.
    const PushOptions game{.inTab = true, .arguments = {{"groupId", 11}}};
    shell->router->open("/server_detail_screen", game);
    advance(300);
    EXPECT_TRUE(find("navigation/me"));
    logIn("ache", "lantern1");
    EXPECT_EQ(topRoute(), "/server_detail_screen");
    open("/setting_screen");
    shell->router->open("/server_detail_screen", game);
    advance(300);
    EXPECT_FALSE(find("navigation/me"));
    logIn("xiaotang", "lantern2");
    EXPECT_EQ(topRoute(), "/server_detail_screen");
    back();
    EXPECT_EQ(topRoute(), "/setting_screen");
    open("/login_screen"); // he thinks of another account, and his session ends
    open("/login_screen");
    loginByPassword("ache", "lantern1");
    EXPECT_EQ(topRoute(), "/setting_screen");
}

TEST_F(LoginPages, MouseAndKeysDoForEveryForm)
{
    start("/main_screen");
    const auto key = [&](int code, const QString& text = {}) {
        for (const QEvent::Type kind : {QEvent::KeyPress, QEvent::KeyRelease}) {
            QKeyEvent event(kind, code, Qt::NoModifier, text);
            QCoreApplication::sendEvent(&shell->window, &event);
        }
        settle();
    };
    const struct {
        const char *route, *mode, *first, *typed, *second, *path;
    } forms[]{
        {"/login_screen", "", "account", "ache", "password", "/smallTarget/login"},
        {"/login_screen", "mode", "phone", "13900000009", "code", "/smallTarget/loginByCaptcha"},
        {"/register_screen", "", "phone", "13900000009", "code", ""},
        {"/register_screen", "mode", "account", "newcomer", "password", ""},
        {"/reset_pwd_screen", "", "phone", "13900000009", "code", ""},
        {"the messenger's phone", "", "phone", "13900000009", "code", "/smallTarget/wechatAssociatedMobilePhone"},
    };
    for (const auto& form : forms) {
        SCOPED_TRACE(std::string(form.route) + " " + form.first);
        if (*form.route == '/')
            open(form.route);
        else
            showWechatPhonePage("/main_screen", 1);
        advance(300);
        if (*form.mode)
            press(form.mode);
        tap(QString(form.first) + "Text");
        for (const QChar letter : QString(form.typed))
            key(letter.toUpper().unicode(), letter);
        EXPECT_EQ(text(QString(form.first) + "Text"), form.typed);
        key(Qt::Key_Tab);
        for (const QChar digit : QString("12345"))
            key(digit.unicode(), digit);
        EXPECT_EQ(text(QString(form.second) + "Text"), "12345");
        if (find("agree"))
            tap("agree");
        tap(QString(form.second) + "Text");
        const size_t before = backend->requests.size();
        advance(2100);
        key(Qt::Key_Return);
        advance(200);
        if (*form.path) {
            EXPECT_GT(backend->requests.size(), before) << "the enter key sends it";
        }
        shell->router->backToMain();
        advance(300);
    }
}

TEST_F(LoginPages, ACodeProvesThePhone)
{
    start("/main_screen");
    open("/login_screen", {{"userName", "13900000009"}});
    press("mode");
    EXPECT_EQ(property("phoneText", "text"), "13900000009");
    press("send");
    EXPECT_EQ(text("send"), "发送验证码");
    advance(700);
    EXPECT_EQ(text("send"), "59s");
    press("send");
    EXPECT_EQ(asked("/smallTarget/sendCode"), 1u) << "one code a minute";
    type("code", "1234");
    EXPECT_FALSE(property("login", "enabled").toBool());
    type("code", QString::fromStdString(server.CodeFor("13900000009")));
    tap("agree");
    press("login");
    EXPECT_EQ(topRoute(), "/main_screen");
    EXPECT_EQ(userName(), "13900000009");
    EXPECT_EQ(Json::parse(backend->requests.back().body.toStdString()).value("isNew", 1), 1);
    EXPECT_EQ(std::ranges::count(host.calls, QString("reportRegister"), &std::pair<QString, QVariant>::first), 1);
}

TEST_F(LoginPages, AForgottenPasswordIsReplaced)
{
    start("/main_screen");
    open("/login_screen");
    type("account", "ache");
    press("forgot");
    type("phone", "13800000001");
    press("send");
    type("code", QString::fromStdString(server.CodeFor("13800000001")));
    const auto paste = [this](const QString& password) {
        QGuiApplication::clipboard()->setText(password);
        tap("passwordText");
        for (const int letter : {Qt::Key_A, Qt::Key_V}) {
            QKeyEvent key(QEvent::KeyPress, letter, Qt::ControlModifier);
            QCoreApplication::sendEvent(&shell->window, &key);
        }
        press("change");
    };
    paste("new lantern ");
    EXPECT_EQ(toast(), "密码须为6-18位字母数字组合") << "behind the dots nobody sees a blank";
    paste("newlantern\u200b\n"); // a whole line was copied
    EXPECT_EQ(toast(), "密码修改成功，请重新登录");
    EXPECT_EQ(topRoute(), "/login_screen");
    loginByPassword("ache", "newlantern");
    EXPECT_EQ(userName(), "ache");
}

TEST_F(LoginPages, TwoAccountsSwitchWithOneTap)
{
    start("/main_screen");
    open("/login_screen");
    press("action");
    press("mode");
    type("account", "NewName");
    type("password", "lantern3");
    type("again", "lantern4");
    tap("agree");
    press("register");
    EXPECT_EQ(toast(), "两次输入的密码不一致");
    type("again", "lantern3");
    press("register");
    EXPECT_EQ(text("message"), "注册并登录成功");
    tap("main");
    advance(400);
    EXPECT_EQ(topRoute(), "/main_screen");

    open("/replace_account_screen");
    press("add");
    loginByPassword("ache", "lantern1");
    EXPECT_EQ(topRoute(), "/main_screen") << "the list closes after a login above it";
    start("/main_screen");
    open("/replace_account_screen");
    picture("accounts");
    press("account0");
    EXPECT_EQ(toast(), "切换账号成功");
    EXPECT_EQ(userName(), "newname");
    EXPECT_TRUE(item("current0"));
    EXPECT_EQ(topRoute(), "/replace_account_screen");

    press("manage");
    press("all");
    press("delete");
    EXPECT_EQ(text("message"), "确认将 2 个账号从列表中删除吗？");
    tap("second");
    advance(400);
    EXPECT_EQ(topRoute(), "/login_screen");
    EXPECT_FALSE(shell->user.isLoggedIn());
    back();
    EXPECT_EQ(topRoute(), "/main_screen");
}

TEST_F(LoginPages, WhoTurnsAwayFromASwitchStaysWhoHeIs)
{
    startAs("xiaotang", "lantern2");
    open("/login_screen");
    loginByPassword("ache", "lantern1");
    const auto session = [this] { return shell->context.prefs.getString("RJ_LOGIN_COOKIE"); };
    const QString before = session();
    for (const char* page : {"/login_screen", "/replace_account_screen"}) {
        SCOPED_TRACE(page);
        const Answer<bool> arrival;
        backend->held.insert_or_assign("/smallTarget/login", arrival);
        open(page);
        if (find("account0"))
            press("account0");
        else
            loginByPassword("xiaotang", "lantern2");
        back();
        arrival.give(true);
        advance(500);
        EXPECT_EQ(userName(), "ache");
        EXPECT_EQ(session(), before);
    }
}

TEST_F(LoginPages, WhoTurnsAwayFromASwitchKeepsHisRenewedSession)
{
    startAs("xiaotang", "lantern2");
    const QString path = "/qvx/user/isBindByInfo";
    const Answer<bool> login, other;
    backend->held = {{"/smallTarget/login", login}, {path, other}};
    spawn(nullptr, [] { return loadBindInfo(); });
    open("/login_screen");
    loginByPassword("ache", "lantern1");
    back();
    backend->headers[path] = {{"rj-cookie", "renewed"}};
    other.give(true);
    settle();
    EXPECT_EQ(shell->context.prefs.getString("RJ_LOGIN_COOKIE"), "renewed");
}

TEST_F(LoginPages, TheCarrierAndTheMessengerLogIn)
{
    host.assets["config.xml"] = "<c><PackageType>2</PackageType><ClientVersion>a</ClientVersion></c>";
    host.answers["oneKeyLogin"] = R"({"token": "", "code": "600011", "message": "无蜂窝网络"})";
    host.answers["initWechat"] = {};
    start("/main_screen");
    const auto identity = std::ranges::find(host.calls, QString("preInit"), &std::pair<QString, QVariant>::first);
    ASSERT_NE(identity, host.calls.end()) << "the carrier hears first whose app this is";
    EXPECT_EQ(identity->second.toMap()["channel"], "0");
    open("/login_screen");
    picture("ways");
    press("onekey");
    EXPECT_EQ(toast(), "无蜂窝网络");
    host.answers["oneKeyLogin"] = R"({"token": "", "code": "700001"})";
    advance(3000);
    press("onekey");
    EXPECT_EQ(toast(), "") << "the user chose another way";
    host.answers["oneKeyLogin"] = R"({"token": "sample-carrier-token", "appKey": "key"})";
    press("onekey");
    EXPECT_EQ(userName(), "13800000003");

    // An account that the backend doesn't know proves its phone first.
    open("/login_screen");
    press("wechat");
    EXPECT_EQ(toast(), "加载失败，请检查网络是否正常~"); // the host has no messenger at all
    host.answers["wechatHasInstalled"] = true;
    host.answers["wechatLogin"] = true;
    press("wechat");
    host.onCall("WechatLoginCallBack", QVariantMap{{"code", "-2"}});
    EXPECT_EQ(toast(), "授权失败，请稍后重试");
    host.onCall("WechatLoginCallBack", QVariantMap{{"code", "0"}, {"authCode", "a stranger"}});
    advance(400);
    EXPECT_EQ(topRoute(), "/login_screen") << "nobody asked for it";
    press("wechat");
    host.onCall("WechatLoginCallBack", QVariantMap{{"code", "0"}, {"authCode", "somebody"}});
    advance(400);
    EXPECT_EQ(text("next"), "下一步");
    type("phone", "13900000007");
    press("send");
    type("code", QString::fromStdString(server.CodeFor("13900000007")));
    press("next");
    EXPECT_EQ(topRoute(), "/main_screen");
    EXPECT_EQ(userName(), "13900000007");
    open("/login_screen");
    press("wechat");
    host.onCall("WechatLoginCallBack", QVariantMap{{"code", "0"}, {"authCode", "somebody"}});
    advance(400);
    EXPECT_EQ(topRoute(), "/main_screen") << "the second time it is known";
}

TEST_F(LoginPages, AGuestGetsAnAccountAndItsPicture)
{
    host.answers["saveImageToGallery"] = QVariantMap{{"isSuccess", true}};
    start("/main_screen");
    open("/login_screen", {{"showTouristLogin", true}});
    tap("agree");
    press("guest");
    picture("guest");
    const QString first = text("name");
    press("renew");
    EXPECT_NE(text("name"), first);
    tap("enter");
    EXPECT_EQ(asked("/smallTarget/register"), 0u) << "the other account has hardly been read";
    const QString name = text("name").mid(3);
    EXPECT_TRUE(QRegularExpression("^rj\\d+\\d{3}$").match(name).hasMatch());
    EXPECT_TRUE(QRegularExpression("^密码：\\d{4}[a-z]{2}$").match(text("secret")).hasMatch());
    const Answer<bool> made;
    backend->held["/smallTarget/register"] = made;
    press("enter");
    press("renew");
    EXPECT_EQ(text("name").mid(3), name) << "the picture would show another account than is made";
    made.give(true);
    settle();
    picture("entered"); // frames come in their own time, which the clock would outrun
    advance(1200);
    EXPECT_EQ(userName(), name);
    EXPECT_EQ(topRoute(), "/main_screen");
    const auto saved =
        std::ranges::find(host.calls, QString("saveImageToGallery"), &std::pair<QString, QVariant>::first);
    ASSERT_NE(saved, host.calls.end());
    const QVariantMap picture = saved->second.toMap();
    EXPECT_EQ(picture["name"], name);
    EXPECT_GT(QImage::fromData(picture["imageBytes"].toByteArray()).width(), 500);
}

TEST_F(LoginPages, APictureOfItsCodeLogsTheComputerIn)
{
    start("/main_screen");
    open("/login_screen");
    loginByPassword("ache", "lantern1");
    open("/scan_qrcode_screen");
    const auto shown = [this](const char* path) { return server.ClientPage({.path = path}).body; };
    host.answers["pickImage"] = QByteArray("no picture");
    press("pick");
    EXPECT_EQ(text("message"), "App无法识别其他二维码");
    tap("main");
    advance(300);
    host.answers["pickImage"] = QByteArray::fromStdString(shown("/client/code.svg"));
    press("pick");
    EXPECT_EQ(text("state"), "岑霁登录确认");
    picture("confirm");
    press("confirm");
    EXPECT_EQ(topRoute(), "/main_screen");
    EXPECT_NE(shown("/client").find("阿澈"), std::string::npos);
    open("/scan_qrcode_screen");
    press("pick");
    EXPECT_EQ(text("state"), "二维码已失效") << "a code logs in once";
    press("cancel");
    EXPECT_EQ(topRoute(), "/scan_qrcode_screen");
}

TEST_F(LoginPages, NoSecretIsKeptInTheClear)
{
    static QStringList logged;
    logged.clear();
    const QtMessageHandler before =
        qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString& text) { logged += text; });
    start("/main_screen");
    open("/login_screen");
    loginByPassword("ache", "lantern1");
    const QString token = shell->user.token;
    const QString cookie = shell->context.prefs.getString("RJ_LOGIN_COOKIE");
    online = false;
    spawn(nullptr, [this] { return shell->user.refreshMessageHints(); });
    settle();
    qInstallMessageHandler(before);
    ASSERT_FALSE(token.isEmpty() || cookie.isEmpty());

    QByteArray kept = logged.join('\n').toUtf8();
    for (QDirIterator files(data.path(), QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); files.hasNext();) {
        QFile file(files.next());
        if (file.open(QFile::ReadOnly))
            kept += file.readAll();
    }
    for (const HttpRequest& request : backend->requests)
        if (request.path.contains("GameLog") || request.path.contains("report"))
            kept += request.body;
    EXPECT_GT(kept.size(), 1000);
    for (const QString& secret : {QString("lantern1"), token, cookie})
        EXPECT_FALSE(kept.contains(secret.toUtf8())) << secret.toStdString();
}

} // namespace portal
