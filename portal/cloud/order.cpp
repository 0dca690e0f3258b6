#include "portal/cloud/order.h"

#include "common/json.h"
#include "portal/api/http.h"
#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/router.h"
#include "portal/app/home/web_page.h"
#include "portal/cloud/cloud_text.h"
#include "portal/login/user_state.h"

#include <QNetworkInterface>

#include <cmath>

namespace portal {
namespace {

constexpr auto agreedKey = "RJ_CLOUD_DEVICE_BUY_AGREEMENT_USER_LIST_ID";
constexpr Num cloudAgreement = 3;

// What the backend calls the ways to pay.
constexpr int alipay = 0, wechat = 1;

// The first address of this device in its network.
OrderedJson deviceAddress()
{
    for (const QNetworkInterface& card : QNetworkInterface::allInterfaces())
        for (const QNetworkAddressEntry& entry : card.addressEntries()) {
            const QHostAddress address = entry.ip();
            if (address.protocol() == QAbstractSocket::IPv4Protocol && !address.isLoopback() && !address.isLinkLocal())
                return address.toString().toStdString();
        }
    return nullptr;
}

void addApp(OrderedJson& request)
{
    const std::string package = app().globals.packageName.toStdString();
    request["appName"] = app().launcher.appName.toStdString();
    request["packageName"] = package;
    request["bundleId"] = package;
    request["deviceType"] = 0;
}

double amountOf(qint64 cents)
{
    return double(cents) / 100;
}

// The app's own page ends when the user leaves it; another app has just begun.
Task<> openPayPage(CloudPayResult payment)
{
    const bool isOutside = payment.useJumpUrl.value_or(false);
    const QString address = (isOutside ? payment.h5JumpUrl : payment.h5Data).value_or("");
    if (address.isEmpty())
        throw Failure("the payment has no address");
    if (!isOutside)
        co_await showWebPage(address, true);
    else if (!launchExternal(address, LinkTo::Apps))
        showToast("本机未安装应用");
}

// The user's first order here explains that nothing is given back.
bool rememberAgreement()
{
    const auto& user = userState().user;
    const QString id = QString::number(user ? user->userId.value_or(-1) : -1);
    QStringList agreed = app().prefs.getStringList(agreedKey);
    if (agreed.contains(id))
        return false;
    app().prefs.setStringList(agreedKey, agreed << id);
    return true;
}

} // namespace

qint64 centsOf(const std::optional<Real>& price)
{
    return std::llround(price.value_or(0) * 100);
}

QString moneyText(qint64 cents)
{
    return QString("%1.%2").arg(cents / 100).arg(cents % 100, 2, 10, QChar('0'));
}

QString moneyText(const std::optional<Real>& price)
{
    return moneyText(centsOf(price));
}

QString playableGames(Num gameType)
{
    const Num first = Num(CloudGames::Game2D), second = Num(CloudGames::Game3D);
    return gameType == first || gameType == second ? cloudGameTypeName(gameType)
                                                   : cloudGameTypeName(first) + ',' + cloudGameTypeName(second);
}

void reportPayment(int subType, const QString& name, OrderSource source)
{
    const QString page = name + '_' + QString::number(int(source));
    spawn(nullptr, [subType, page] { return ReportService::sendReport(20, subType, page); });
}

Task<> placeOrder(DeviceOrder order)
{
    reportPayment(15, "cloud_immediate_payment", order.source);
    OrderedJson request{{"orderSourceType", int(order.source)},
                        {"packageId", order.package.id.value_or(0)},
                        {"purchaseCount", order.count},
                        {"paymentAmount", amountOf(order.cents)}};
    if (order.device && order.source != OrderSource::Upgrade)
        request["spaceInfoId"] = order.device->spaceInfoId.value_or(0);
    const Body body{QByteArray::fromStdString(request.dump())};
    const auto stays = router().stay();
    co_await api(ep::orderPayBefore, body);
    if (!stays())
        co_return;
    ShowOptions options;
    options.kind = PageKind::Sheet;
    router().show("cloud/OrderSheet.qml", std::make_shared<CloudOrderConfirmLogic>(order), options);
}

void CloudOrderConfirmLogic::onReady()
{
    spawn([this] { return loadChannels(); });
}

Task<> CloudOrderConfirmLogic::loadChannels()
{
    QList<int> channels;
    try {
        const auto config = co_await api(ep::payConfig);
        const List<Num> known = config.entity ? config.entity->availableChannel.value_or(List<Num>()) : List<Num>();
        for (const Num channel : known)
            channels += int(channel);
    } catch (const std::exception&) {
        // Reported already.
    }
    const bool isKnown =
        std::ranges::all_of(channels, [](int channel) { return channel == alipay || channel == wechat; });
    m_channels = channels.isEmpty() || !isKnown ? QList<int>{alipay} : channels;
    m_channel = m_channels.front();
    setStatus(Success);
    emit changed();
}

QVariantList CloudOrderConfirmLogic::facts() const
{
    const auto& user = userState().user;
    const CloudPackage& package = m_order.package;
    const Num gameType = package.gameType.value_or(0);
    const QString duration = package.duration.value_or("");
    QVariantList list;
    const auto add = [&](const QString& label, const QString& value, bool standsOut = false) {
        list.push_back(QVariantList{label, value, standsOut});
    };
    add("游戏账号", user ? user->userName.value_or("") : "");
    if (upgrades()) {
        const bool isForOne = gameType != 0;
        add("当前套餐", playableGames(m_order.oldGameType.value_or(gameType)) + "专属" + duration);
        add("升级套餐", (isForOne ? playableGames(gameType) + "专属" : "全能版") + duration, true);
    } else if (m_order.source == OrderSource::Renewal) {
        const QString name = m_order.device ? m_order.device->spaceName.value_or("") : "";
        add("订单信息", name + " 【" + duration + "】");
    } else {
        add("订单信息", QString("%1台【%2 云设备】").arg(m_order.count).arg(duration));
    }
    add("支持游戏", playableGames(gameType));
    return list;
}

QString CloudOrderConfirmLogic::timeLeft() const
{
    return m_order.device ? remainingTimeText(m_order.device->expireTime.value_or("")) : QString();
}

void CloudOrderConfirmLogic::showAgreement()
{
    open("/protocol_screen", {{"index", cloudAgreement}});
}

bool CloudOrderConfirmLogic::onBack()
{
    spawnOnce("leave", [this] { return askToLeave(); });
    return true;
}

Task<> CloudOrderConfirmLogic::askToLeave()
{
    DialogText text;
    text.message = "确认放弃本次付款吗？";
    text.mainText = "放弃";
    text.secondText = "继续付款";
    const auto dialog = openDialog(text);
    m_leaving = dialog;
    const Choice choice = co_await dialog->choice();
    if (choice == Choice::Main) {
        reportPayment(19, "cloud_bill_return", m_order.source);
        close();
    } else if (choice == Choice::Second) {
        reportPayment(17, "cloud_continue_payment", m_order.source);
        confirm();
    }
}

// Paid meanwhile: whoever went on from a question that stays would order once more.
void CloudOrderConfirmLogic::onClose()
{
    if (const auto dialog = m_leaving.lock())
        dialog->close();
}

void CloudOrderConfirmLogic::confirm()
{
    reportPayment(16, "cloud_confirm_payment", m_order.source);
    spawnOnce("pay", [this] { return pay(false); });
}

void CloudOrderConfirmLogic::showGuarantee()
{
    spawnOnce("pay", [this] { return pay(true); });
}

Task<> CloudOrderConfirmLogic::pay(bool explains)
{
    const bool isFirst = rememberAgreement();
    if (explains || isFirst) {
        const bool isAgreed = co_await agrees();
        if (!isAgreed)
            co_return;
    }
    co_await sendOrder();
}

Task<bool> CloudOrderConfirmLogic::agrees()
{
    DialogText text;
    text.title = "交易保障";
    text.mainText = "取消";
    text.secondText = "同意协议并支付";
    text.content = "cloud/GuaranteeText.qml";
    text.contentLogic = std::make_shared<PageLogic>();
    const Choice choice = co_await showAppDialog(text);
    co_return choice == Choice::Second;
}

// Whoever has given up meanwhile sees nothing of a late answer.
Task<> CloudOrderConfirmLogic::sendOrder()
{
    constexpr int tooMany = 330;
    OrderedJson request{{"orderSourceType", int(m_order.source)},
                        {"payType", m_channel},
                        {"packageId", m_order.package.id.value_or(0)},
                        {"purchaseCount", m_order.count},
                        {"paymentAmount", amountOf(m_order.cents)}};
    addApp(request);
    if (m_order.device)
        request["spaceInfoId"] = m_order.device->spaceInfoId.value_or(0);
    request["ip"] = deviceAddress();
    const Body body{QByteArray::fromStdString(request.dump())};
    setStatus(Loading);
    try {
        const auto reply = co_await api(ep::orderPay, body);
        if (closed())
            co_return;
        const CloudPayResult payment = reply.entity.value_or(CloudPayResult());
        co_await openPayPage(payment);
        app().events.post(CloudOrderChangedEvent{});
        replaceWith("/cloudDeviceOrderStateScreen", {{"orderId", payment.orderId.value_or(0)},
                                                     {"payType", m_channel},
                                                     {"buyType", int(m_order.source)},
                                                     {"gameType", m_order.package.gameType.value_or(0)}});
        co_return;
    } catch (const ApiException& error) {
        if (error.code == tooMany)
            showToast("您购买的云设备已到达上限");
        else
            showErrorToast(error);
    } catch (const std::exception& error) {
        showErrorToast(error);
    }
    setStatus(Success);
}

OrderStateLogic::OrderStateLogic(const Arguments& arguments)
    : m_id(arguments.value<Num>("orderId")), m_payType(arguments.value<Num>("payType")),
      m_gameType(arguments.value<Num>("gameType")), m_source(OrderSource(arguments.value<Num>("buyType")))
{
}

void OrderStateLogic::onInit()
{
    on<AppResumedEvent>([this](const AppResumedEvent&) { refresh(true); });
    on<MainScreenShownEvent>([this](const MainScreenShownEvent&) { refresh(true); });
}

void OrderStateLogic::onClose()
{
    if (const auto dialog = m_notPaid.lock())
        dialog->close();
}

bool OrderStateLogic::onBack()
{
    router().backToMain();
    return true;
}

void OrderStateLogic::leave()
{
    reportPayment(20, "cloud_abandon_payment", m_source);
    router().backToMain();
}

void OrderStateLogic::refresh(bool forgets)
{
    spawn([this, forgets] { return query(forgets); });
}

// Only a clear answer ends the questions before the third. A failure counts as "not yet".
Task<> OrderStateLogic::query(bool forgets)
{
    constexpr int tries = 3, pauseMs = 1000;
    enum State { NotPaid, Paid };
    const auto current = m_series.next();
    if (forgets)
        m_order.reset();
    setStatus(Loading);
    emit changed();
    Num state = NotPaid;
    std::exception_ptr fault;
    for (int attempt = 0; attempt < tries && state == NotPaid; ++attempt) {
        if (attempt > 0)
            co_await app().clock.pause(pauseMs);
        if (!current() || closed())
            co_return;
        fault = nullptr;
        try {
            const auto reply = co_await api(ep::orderStatus, m_id);
            if (!current())
                co_return;
            m_order = reply.entity;
            state = m_order->orderStatus.value_or(NotPaid);
        } catch (const std::exception&) {
            fault = std::current_exception();
        }
    }
    if (!current() || closed())
        co_return;
    m_result = state == Paid ? Success : state == NotPaid ? Unknown : Failed;
    setStatus(PageLogic::Success);
    emit changed();
    if (fault) {
        showErrorToast(fault);
    } else if (m_result == Unknown) {
        showNotPaid();
    } else {
        if (const auto dialog = m_notPaid.lock())
            dialog->close();
        if (m_result == Success)
            app().events.post(CloudOrderChangedEvent{});
    }
}

void OrderStateLogic::showNotPaid()
{
    const auto shown = m_notPaid.lock();
    if (shown && !shown->closed())
        return;
    DialogText text;
    text.message = "尚未查询到支付成功，请重新尝试";
    m_notPaid = openDialog(text);
}

QString OrderStateLogic::money() const
{
    return m_order ? (m_result == Success ? "-￥" : "￥") + moneyText(m_order->paymentAmount) : QString();
}

QVariantList OrderStateLogic::facts() const
{
    if (!m_order)
        return {};
    const auto& user = userState().user;
    const Num source = m_order->orderSourceType.value_or(0);
    const bool isPurchase = source == Num(OrderSource::Purchase), isRenewal = source == Num(OrderSource::Renewal),
               isUpgrade = source == Num(OrderSource::Upgrade);
    const auto number = [](const std::optional<Num>& value) { return value ? QString::number(*value) : QString(); };
    QVariantList list;
    const auto add = [&](bool isShown, const QString& label, const QString& value) {
        if (isShown)
            list.push_back(QVariantList{label, value});
    };
    add(true, "订单编号：", m_order->orderNo.value_or(""));
    add(true, "订单类型：", isPurchase ? "云设备购买" : isRenewal ? "云设备续费" : "云设备升级");
    add(isRenewal, "云设备编号：", number(m_order->relatedSpaceId));
    add(true, "游戏账号：", user ? user->userName.value_or("") : "");
    add(!isUpgrade, "购买时长：", number(m_order->purchaseDays) + "天");
    add(isPurchase, "购买数量：", number(m_order->purchaseAmount));
    add(isUpgrade, "当前套餐：", m_order->oldPackageName.value_or(""));
    add(isUpgrade, "升级套餐：", m_order->packageName.value_or(""));
    add(true, "支持游戏：", playableGames(m_gameType));
    return list;
}

void OrderStateLogic::act()
{
    if (m_result == Success)
        router().backToMain();
    else if (m_result == Failed)
        payAgain();
    else
        refresh(false);
}

void OrderStateLogic::payAgain()
{
    spawnOnce("repay", [this] { return repay(); });
}

Task<> OrderStateLogic::repay()
{
    reportPayment(18, "cloud_repayment", m_source);
    OrderedJson request{{"payType", m_payType}, {"orderNo", nullptr}};
    if (m_order && m_order->orderNo)
        request["orderNo"] = m_order->orderNo->toStdString();
    addApp(request);
    request["ip"] = deviceAddress();
    const Body body{QByteArray::fromStdString(request.dump())};
    try {
        const auto reply = co_await api(ep::orderRepay, body);
        const CloudPayResult payment = reply.entity.value_or(CloudPayResult());
        if (!closed() && m_result != Success) // it may be paid meanwhile
            co_await openPayPage(payment);
    } catch (const ApiException& error) { // it may be paid already
        showErrorToast(error);
        refresh(false);
    } catch (const std::exception& error) {
        showErrorToast(error);
    }
}

} // namespace portal
