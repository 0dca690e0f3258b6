#include "portal/account/appeal.h"

#include "portal/api/http.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/views/dialogs.h"
#include "portal/login/user_state.h"

#include <QRegularExpression>

namespace portal {
namespace {

constexpr auto resultRoute = "/account_appeal_success_screen";
constexpr const char* wishes[]{"清空手机号", "清空邮箱", "清空密保", "密码重置"};
constexpr int resetPassword = 3;

QVariantMap reviewArguments(const AppealUserInfo& user)
{
    return {{"appealNum", user.requestNumber.value_or("")},
            {"urlName", user.urlName.value_or("")},
            {"url", user.url.value_or("")},
            {"isReview", true}};
}

} // namespace

Task<> startAppeal()
{
    if (userState().isLoggedIn()) {
        const std::weak_ptr<RouteEntry> page = router().top();
        const auto busy = showBusyDialog("请稍后");
        const auto ended = qScopeGuard([busy] { busy->close(); });
        const QString account = userState().user->userName.value_or("");
        std::optional<AppealUserInfo> appeal;
        try {
            appeal = (co_await api(ep::checkAppealing, account)).entity;
        } catch (const std::exception& error) {
            if (busy->isOpen())
                showErrorToast(error);
            co_return;
        }
        if (!busy->isOpen())
            co_return; // the user didn't wait
        if (appeal && appeal->dealing == Num(1)) {
            router().open(resultRoute, {.replaces = page, .arguments = reviewArguments(*appeal)});
            co_return;
        }
    }
    router().open("/account_appeal_statement_screen");
}

void AppealStatementLogic::onInit()
{
    m_countdown = every(1000, [this] {
        if (--m_secondsLeft == 0)
            m_countdown.stop();
        emit changed();
    });
}

QString AppealStatementLogic::buttonText() const
{
    if (m_asksAccount)
        return "下一步";
    return m_secondsLeft ? QString("开始申诉（%1s）").arg(m_secondsLeft) : "开始申诉";
}

void AppealStatementLogic::toggleAgreed()
{
    m_agreed = !m_agreed;
    emit changed();
}

void AppealStatementLogic::openAgreement()
{
    constexpr int appealAgreement = 7;
    open("/protocol_screen", {{"index", appealAgreement}});
}

void AppealStatementLogic::start(const QString& account)
{
    const auto& user = userState().user;
    const QString name = user ? user->userName.value_or("") : account;
    if (!user && !std::exchange(m_asksAccount, true))
        emit changed();
    else if (!name.isEmpty())
        submit([this, name] { return check(name); });
}

Task<> AppealStatementLogic::check(QString account)
{
    AppealUserInfo user;
    try {
        auto checking = api(ep::checkAppealing, account); // both at the same time
        auto preparing = api(ep::prepAppealing, account);
        const auto appeal = co_await checking;
        const auto allowed = co_await preparing;
        if (closed())
            co_return;
        if (!appeal.entity) {
            replaceWith("/account_appeal_screen", {{"accountAppealUserResponse", "null"}});
            co_return;
        }
        user = *appeal.entity;
        user.grey = allowed.entity ? allowed.entity->grey : std::nullopt;
        user.hasRecharge = allowed.entity ? allowed.entity->hasRecharge : std::nullopt;
    } catch (const ApiException&) {
        co_return; // told already
    }
    if (user.dealing == Num(1))
        replaceWith(resultRoute, reviewArguments(user));
    else
        replaceWith("/account_appeal_screen", {{"accountAppealUserResponse", QString::fromUtf8(toJsonText(user))}});
}

AppealFormLogic::AppealFormLogic(const Arguments& arguments)
    : m_userText(arguments.value<QString>("accountAppealUserResponse"))
{
    connect(m_idPhoto.get(), &PictureRow::changed, this, &AppealFormLogic::optionsChanged);
}

void AppealFormLogic::onInit()
{
    try {
        m_user = fromJsonText<AppealUserInfo>(m_userText.toUtf8());
    } catch (const std::exception& error) {
        qInfo("the account of an appeal can't be read: %s", error.what());
    }
}

void AppealFormLogic::onReady()
{
    if (m_user)
        return;
    showToast("用户信息不能为空！");
    close();
}

// An account without any security settings has only its password to reset.
QVariantList AppealFormLogic::options() const
{
    const bool isBare = m_user && m_user->grey.value_or(false);
    QVariantList list;
    for (int i = 0; i <= resetPassword; ++i)
        list += QVariantMap{
            {"label", wishes[i]}, {"allowed", (i == resetPassword) == isBare}, {"chosen", m_chosen.contains(i)}};
    return list;
}

void AppealFormLogic::toggleOption(int index)
{
    if (!options().value(index).toMap()["allowed"].toBool())
        return;
    if (m_chosen.removeAll(index) == 0)
        m_chosen += index;
    emit optionsChanged();
}

void AppealFormLogic::showExample()
{
    showImagePreview("ic_account_appeal_example", false);
}

QString AppealFormLogic::fault(const AppealBody& body) const
{
    static const QRegularExpression mobile("^1[0-9]{10}$");
    if (m_chosen.isEmpty())
        return "请选择申诉项目";
    if (body.trueName->isEmpty())
        return "请输入正确的实名姓名";
    if (body.idCard->size() != 18)
        return "请输入正确的身份证号";
    if (!mobile.match(*body.mobile).hasMatch())
        return "请输入正确的联系方式";
    if (m_idPhoto->files().isEmpty())
        return "请上传手持证件照";
    if (m_user && m_user->hasRecharge.value_or(false) && m_recharges->files().isEmpty())
        return "请上传充值截图";
    return {};
}

void AppealFormLogic::hand(const QString& name, const QString& idCard, const QString& phone, const QString& remark)
{
    const auto flag = [this](int wish) { return QString(m_chosen.contains(wish) ? "1" : ""); };
    AppealBody body;
    body.userName = m_user ? m_user->userName.value_or("") : "";
    body.trueName = name;
    body.idCard = idCard;
    body.mobile = phone;
    body.description = remark;
    body.clearMobile = flag(0);
    body.clearEmail = flag(1);
    body.clearSecret = flag(2);
    body.resetPassword = flag(resetPassword);
    if (const QString text = fault(body); !text.isEmpty())
        showToast(text);
    else
        submit([this, body] { return upload(body); });
}

Task<> AppealFormLogic::upload(AppealBody body)
{
    const QList<QByteArray> files = m_idPhoto->files() + m_recharges->files();
    List<Text> addresses = co_await uploadPictures(files);
    body.path = addresses.front();
    addresses.erase(addresses.begin());
    body.rechargePics = addresses;
    replaceWith("account/AppealVerifyPage.qml", std::make_shared<AppealVerifyLogic>(body));
}

void AppealVerifyLogic::sendCode()
{
    if (m_code.ready())
        spawnOnce("send", [this] { return requestCode(); });
}

Task<> AppealVerifyLogic::requestCode()
{
    const QString to = phone();
    try {
        co_await api(ep::appealingGetSms, to);
    } catch (const std::exception& error) {
        showErrorToast(error, true);
        co_return;
    }
    m_code.begin();
    showToast("验证码发送成功");
    emit sent();
}

void AppealVerifyLogic::hand(const QString& code)
{
    submit([this, code] { return file(code); });
}

Task<> AppealVerifyLogic::file(QString code)
{
    const QString from = phone();
    co_await api(ep::appealingCheckSms, from, code);
    const Body body = bodyOf(m_body);
    const auto reply = co_await api(ep::appealing, body);
    const AppealResult result = reply.entity.value_or(AppealResult());
    replaceWith(resultRoute, {{"appealNum", result.requestNumber.value_or("")},
                              {"urlName", result.urlName.value_or("")},
                              {"url", result.url.value_or("")}});
}

AppealResultLogic::AppealResultLogic(const Arguments& arguments)
    : m_inReview(arguments.value<bool>("isReview")), m_number(arguments.value<QString>("appealNum")),
      m_site(arguments.value<QString>("urlName")), m_address(arguments.value<QString>("url"))
{
    if (m_site.isEmpty())
        m_site = "岑霁官网";
}

void AppealResultLogic::copy(const QString& text)
{
    copyToClipboard(text);
    showToast("复制成功");
}

void AppealResultLogic::leave()
{
    router().backToMain();
}

} // namespace portal
