#include "portal/cloud/small_pages.h"

#include "portal/api/downloads.h"
#include "portal/api/endpoints/account.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/home/remote_config.h"
#include "portal/cloud/conflict.h"
#include "portal/login/login_ways.h"
#include "portal/login/user_state.h"

namespace portal {
namespace {

constexpr auto account = "岚澈云助手"; // whom to follow for alerts
constexpr auto hostListener = "cloud_games_wechat_alert_key";

template <class Row>
QVariantList shownRows(const std::optional<List<Row>>& rows)
{
    QVariantList shown;
    for (const Row& row : rows.value_or(List<Row>()))
        shown += toMap(row);
    return shown;
}

Task<bool> hasMessenger()
{
    const QVariant isInstalled = co_await app().bridge.call("wechatHasInstalled");
    if (!isInstalled.toBool())
        showToast("微信未安装或未启动，请稍后重试");
    co_return isInstalled.toBool();
}

} // namespace

// ---- Versions

Task<List<GameVersionItem>> CloudVersionsLogic::loadPage(int page)
{
    const int inOrder = 0, count = 20;
    const QString text = m_text.trimmed();
    auto reply = co_await api(ep::appHallCloudList, inOrder, text, page, count);
    co_return std::move(reply.entity);
}

void CloudVersionsLogic::type(const QString& text)
{
    constexpr int typingMs = 500;
    if (std::exchange(m_text, text) == text)
        return;
    m_pause.stop();
    m_pause = after(typingMs, [this] { reload(); });
}

void CloudVersionsLogic::search()
{
    m_pause.stop();
    reload();
}

QString CloudVersionsLogic::joined(const QVariantList& labels)
{
    return QVariant(labels).toStringList().join(" · ");
}

// ---- Alerts

void WechatAlertLogic::onInit()
{
    app().bridge.addListener(hostListener, [this](const QString& method, const QVariant& arguments) {
        if (method != "WechatLoginCallBack")
            return;
        const auto isAsker = std::exchange(m_isAsker, nullptr); // one answer to each question
        if (isAsker && isAsker())
            spawn([this, answer = arguments.toMap()] { return finishBinding(answer); });
    });
    on<AppResumedEvent>([this](const AppResumedEvent&) {
        if (std::exchange(m_isAway, false))
            spawn([this] { return load(); });
    });
}

void WechatAlertLogic::onReady()
{
    isKnown();
}

void WechatAlertLogic::onClose()
{
    app().bridge.removeListener(hostListener);
}

Task<> WechatAlertLogic::load()
{
    try {
        const auto reply = co_await api(ep::getWxStatus);
        m_state = reply.entity.value_or(WechatAlertStatus());
        setStatus(Success);
        emit changed();
    } catch (const std::exception& error) {
        setStatus(m_state ? Success : Error);
        tellFault(error);
    }
}

// Before the state is known, a tap on a step asks for it.
bool WechatAlertLogic::isKnown()
{
    if (!m_state)
        spawnOnce("load", [this] { return load(); });
    return m_state.has_value();
}

void WechatAlertLogic::bind()
{
    if (isKnown() && !bound() && app().config.isKwzMulti())
        spawnOnce("bind", [this] { return askToBind(); });
}

// The host calls back once the user has agreed.
Task<> WechatAlertLogic::askToBind()
{
    const bool isThere = co_await hasMessenger();
    if (!isThere)
        co_return;
    m_isAsker = userState().asker();
    const bool isAsked = co_await openWechatLogin();
    if (isAsked)
        co_return;
    m_isAsker = nullptr;
    showToast("授权失败，请稍后重试");
}

Task<> WechatAlertLogic::finishBinding(QVariantMap answer)
{
    const QString code = answer["authCode"].toString();
    if (answer["code"].toString() != "0" || code.isEmpty()) {
        showToast("授权失败，请稍后重试");
        co_return;
    }
    const QString appId = app().launcher.wechatAppId(app().config, app().settings);
    try {
        co_await api(ep::bindWechat, code, appId);
        co_await load();
    } catch (const std::exception& error) {
        showErrorToast(error);
    }
}

void WechatAlertLogic::follow()
{
    if (isKnown())
        spawnOnce("follow", [this] { return goAndFollow(); });
}

Task<> WechatAlertLogic::goAndFollow()
{
    const bool isThere = co_await hasMessenger();
    if (!isThere)
        co_return;
    copyToClipboard(account);
    m_isAway = true;
    co_await app().bridge.call("openWeChat");
}

// ---- Newcomers

void NewcomerCardLogic::receive()
{
    spawnOnce("claim", [this] { return claim(); });
}

Task<> NewcomerCardLogic::claim()
{
    try {
        co_await api(ep::newUserReceive);
        showToast("领取成功");
        if (!closed())
            showCloudPage();
        app().events.post(CloudOrderChangedEvent{});
    } catch (const std::exception& error) {
        showErrorToast(error);
    }
}

// ---- Texts

void CloudTextLogic::onReady()
{
    spawn([this] { return load(); });
}

Task<> CloudTextLogic::load()
{
    try {
        const QString place = address();
        const QByteArray text = co_await TextFetcher::bytes(place);
        m_cards = read(text);
        setStatus(Success);
        emit changed();
    } catch (const std::exception& error) {
        logException(error);
        if (!closed())
            showToast("内容显示错误，请联系客服反馈");
        close();
    }
}

QString CloudTextLogic::paragraph(const QVariantList& pieces, const QString& question)
{
    QVariantList runs;
    if (!question.isEmpty())
        runs += QVariant(QVariantList{question, "", true});
    for (const QVariant& piece : pieces) {
        const QVariantMap part = piece.toMap();
        runs += QVariant(QVariantList{part["text"], part["textColor"] == "red" ? "#E02020" : ""});
    }
    return styledText(runs);
}

QString UpgradeRuleLogic::address() const
{
    return remoteConfig().cloudAutoLevelUrl;
}

QVariantList UpgradeRuleLogic::read(const QByteArray& text) const
{
    return shownRows(fromJsonText<RichTextRun>(text).contents);
}

QString CourseLogic::address() const
{
    return remoteConfig().cloudTutorialUrl;
}

QVariantList CourseLogic::read(const QByteArray& text) const
{
    return shownRows(fromJsonText<CloudCourse>(text).courseList);
}

} // namespace portal
