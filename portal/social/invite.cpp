/*
 * Runs the invitation page, the dialog for a friend's code and the page with the card to save. The
 * first page loads the invitation into m_invite, from which its texts, its code check and its card
 * are taken; copying the link and opening the cards load it themselves if it isn't there yet. The
 * dialog hands back whether a code was bound as the value it closes with. The cards page gets its
 * data when it is made and asks the host only for the icon.
 */
#include "portal/social/invite.h"

#include "portal/api/client_version.h"
#include "portal/api/endpoints/account.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/device.h"
#include "portal/app/core/events.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/router.h"
#include "portal/app/views/permissions.h"
#include "portal/login/album.h"

#include <QRegularExpression>

namespace portal {
namespace {

Task<QByteArray> appIcon()
{
    const QVariant none;
    const QVariant bytes = co_await app().bridge.ask(HostChannel::App, "getInviteIcon", none, none, 5000);
    // An answer that holds no bytes becomes an empty array, which iconAddress takes as no icon.
    co_return bytes.toByteArray();
}

// The address of the app's icon, which is handed in the first time.
Task<QString> iconAddress()
{
    const char* const iconKey = "RJ_ICON_FILE_KEY";
    QString address = app().prefs.getString(iconKey);
    if (!address.isEmpty())
        co_return address;
    const QByteArray picture = co_await appIcon();
    // Nothing is stored without a picture, so the next load asks the host again.
    if (picture.isEmpty())
        co_return address;
    const auto uploaded = co_await api(ep::uploadScreenshot, picture);
    address = uploaded.entity ? uploaded.entity->ossUrl.value_or("") : QString();
    // An upload without an address stores "", which the check above treats like no entry, so the
    // next load uploads again.
    app().prefs.setString(iconKey, address);
    co_return address;
}

} // namespace

void InviteMakeMoneyLogic::onInit()
{
    on<PointsChangedEvent>([this](const PointsChangedEvent&) { load(); });
}

void InviteMakeMoneyLogic::onReady()
{
    // Runs beside load, which doesn't wait for it. The inner lambda captures nothing, so the
    // coroutine doesn't depend on the lambda object's life.
    spawn([] { return []() -> Task<> { co_await api(ep::syncInviteData); }(); });
    load();
}

void InviteMakeMoneyLogic::load()
{
    // Only the first load shows the waiting state; a later one leaves the invitation visible.
    if (!m_invite)
        setStatus(Loading);
    spawn([this] { return askAgain(); });
}

// What was shown stays when there is no answer.
Task<> InviteMakeMoneyLogic::askAgain()
{
    try {
        co_await ask();
    } catch (const std::exception& error) {
        tellFault(error);
    }
    setStatus(m_invite ? Success : Error);
}

Task<> InviteMakeMoneyLogic::ask()
{
    // Taken before the first wait, so that an answer overtaken by a newer load is dropped and
    // can't replace the newer data.
    const auto current = m_loads.next();
    const QString icon = co_await iconAddress();
    const QString package = clientVersion().firstUrl(), name = app().launcher.appName;
    const auto reply = co_await api(ep::myReward, icon, package, name);
    if (!current())
        co_return;
    m_invite = reply.entity;
    setStatus(Success);
    emit changed();
}

bool InviteMakeMoneyLogic::takesCode() const
{
    constexpr qint64 hour = 3600;
    const QDateTime since = m_invite ? readDate(m_invite->regDate.value_or("")) : QDateTime();
    // The division drops the rest: 24 h 59 min are 89,940 s and give 24, which passes, while 25 h
    // give 25 and don't. Without an invitation or a readable date there is no code to enter.
    return since.isValid() && since.secsTo(app().clock.now()) / hour <= 24;
}

QStringList InviteMakeMoneyLogic::rules()
{
    return {"1、点击上方【分享图片】或【复制链接】发送给好友\n\n2、好友扫描图片二维码或打开分享链接，下载并注册岑霁游"
            "戏账号，正确填写邀请码，实名认证成功且实名信息唯一，视作邀请成功，",
            "每日最多邀请5位好友，最高可获得5000积分",
            "\n\n温馨提示：\n若好友通过非邀请以外方式下载APP、24小时内未正确填写邀请码、账号已在平台其他APP注册登录、"
            "未完成实名或者在平台其他APP实名，均视作邀请失败，不发放奖励。若账号有虚假邀请好友行为，将会受到积分清零处"
            "罚，严重者将做封停账号处理。"};
}

void InviteMakeMoneyLogic::copyCode()
{
    copyToClipboard(m_invite ? m_invite->inviteCode.value_or("") : "");
    showToast("邀请码复制成功");
}

void InviteMakeMoneyLogic::copyLink()
{
    spawnOnce("link", [this] { return copyAddress(); });
}

Task<> InviteMakeMoneyLogic::copyAddress()
{
    if (!m_invite)
        co_await ask();
    // ask can return without an invitation, for instance when a newer load has overtaken it, so
    // this is checked again.
    if (!m_invite)
        throw Failure("the invitation is missing");
    copyToClipboard(m_invite->inviteUrl.value_or(""));
    showToast("分享链接复制成功");
}

void InviteMakeMoneyLogic::enterCode()
{
    spawnOnce("code", [this] { return askForCode(); });
}

Task<> InviteMakeMoneyLogic::askForCode()
{
    ShowOptions options;
    options.kind = PageKind::Dialog;
    options.dismissable = false;
    options.closesByBack = true;
    const QFuture<QVariant> closed =
        router().show("social/InviteCodeDialog.qml", std::make_shared<InviteCodeLogic>(), options)->result();
    const QVariant isBound = co_await closed;
    // Leaving the dialog by the back key brings no true, and then nothing changes here.
    if (!isBound.toBool() || !m_invite)
        co_return;
    // Without the date takesCode turns false, and the signal makes the page stop offering the code
    // without a new load.
    m_invite->regDate.reset(); // there is only one
    emit changed();
}

void InviteMakeMoneyLogic::showCards()
{
    spawnOnce("cards", [this] { return openCards(); });
}

Task<> InviteMakeMoneyLogic::openCards()
{
    for (const char* permission : {"phone", "storage"}) {
        const QString name = permission;
        co_await requestPermission(name); // the next page looks at the answer
    }
    if (!m_invite)
        co_await ask();
    if (!m_invite)
        throw Failure("the invitation is missing");
    const auto cards = m_invite->qrCodes.value_or(List<InviteQrCode>());
    // The user may have left during the waits above, and then no further page should open.
    if (!cards.empty() && !closed())
        router().show("social/InviteCardsPage.qml",
                      std::make_shared<InviteShareImageLogic>(cards.front(), m_invite->inviteCode.value_or("")));
}

QString InviteCodeLogic::clean(const QString& text)
{
    // Keeps the beginning of the text up to the first character that doesn't fit: "ab12 x" gives
    // "ab12", and " ab12" gives "" because the match has to start at the front.
    static const QRegularExpression code("^[a-z0-9A-z]+");
    return code.match(text).captured();
}

void InviteCodeLogic::bind(const QString& code)
{
    spawnOnce("bind", [this, code] { return ask(code); });
}

Task<> InviteCodeLogic::ask(QString code)
{
    try {
        co_await api(ep::bindInviteCode, code);
    } catch (const std::exception& error) {
        // The dialog stays open after a failure, so the user can correct the code. Success closes
        // it with the value that askForCode waits for.
        showErrorToast(error);
        co_return;
    }
    showToast("绑定成功");
    close(true);
}

InviteShareImageLogic::InviteShareImageLogic(const InviteQrCode& card, const QString& code)
    : m_user(card.userName.value_or("")), m_code(code), m_qrCode(card.qrCode.value_or(""))
{
}

void InviteShareImageLogic::onReady()
{
    spawn([this] { return start(); });
}

Task<> InviteShareImageLogic::start()
{
    // Comes before the icon, since a refusal closes the page at once.
    const bool mayStore = co_await ensurePermission();
    if (!mayStore) {
        showToast("您没有权限请申请权限后再来吧");
        close();
        co_return;
    }
    const QByteArray picture = co_await appIcon();
    // Bytes that aren't a picture give a null image, the same state as before the answer.
    m_icon = QImage::fromData(picture);
    emit iconChanged();
}

void InviteShareImageLogic::save(QQuickItem* card)
{
    constexpr double sharpness = 3; // a scanner has to read the code
    // The QPointer turns null if the card is destroyed before it is saved, where a plain pointer
    // would dangle.
    spawnOnce("save", [card = QPointer(card)] { return saveCard(card, sharpness); });
}

} // namespace portal
