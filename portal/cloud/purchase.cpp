#include "portal/cloud/purchase.h"

#include "portal/api/http.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/home/web_page.h"
#include "portal/cloud/cloud_devices.h"
#include "portal/cloud/cloud_text.h"
#include "portal/cloud/hang_logic.h"
#include "portal/login/user_state.h"

#include <QFile>
#include <QJsonDocument>

namespace portal {
namespace {

constexpr auto noNoticeKey = "RJ_CLOUD_DEVICE_BUY_NOTICE_USER_ID";

// In the order of the pages.
constexpr Num gameTypes[]{Num(CloudGames::Game2D), Num(CloudGames::Game3D), Num(CloudGames::All)};

// Pages are opened with a device as a map.
std::optional<CloudDevice> deviceOf(const Arguments& arguments)
{
    const QVariantMap device = arguments.value<QVariantMap>("deviceInfo");
    if (device.isEmpty())
        return std::nullopt;
    return fromJsonText<CloudDevice>(QJsonDocument::fromVariant(device).toJson());
}

QVariantMap shownDevice(const std::optional<CloudDevice>& device)
{
    if (!device)
        return {};
    const QString end = device->expireTime.value_or("");
    return {
        {"name", device->spaceName.value_or("")}, {"left", remainingTimeText(end)}, {"urgent", expiresWithinHour(end)}};
}

// As the cards show it.
QVariantMap shownPackage(const CloudPackage& package)
{
    QVariantMap shown = toMap(package);
    shown["typeName"] = cloudGameTypeLabel(package.gameType.value_or(0));
    return shown;
}

QVariantList allShown(const List<CloudPackage>& packages)
{
    QVariantList list;
    for (const CloudPackage& package : packages)
        list += shownPackage(package);
    return list;
}

ServiceEntryList readNotice()
{
    QFile file(":/qt/qml/portal/assets/files/cloud_mobile_notice.json");
    return file.open(QFile::ReadOnly) ? fromJsonText<ServiceEntryList>(file.readAll()) : ServiceEntryList();
}

List<HrefModule> shownEvents()
{
    List<HrefModule> events;
    const auto& group = userState().loggerConfig;
    if (userState().isUserScoreShown() && group)
        events = group->cloudEventZone.value_or(List<HrefModule>());
    std::erase_if(events, [](const HrefModule& event) { return event.isShow != Num(1); });
    return events;
}

Num currentUserId()
{
    const auto& user = userState().user;
    return user ? user->userId.value_or(-1) : -1;
}

} // namespace

CloudPurchaseLogic::CloudPurchaseLogic(const Arguments& arguments)
    : m_renews(arguments.required<Num>("pageType") != 0), m_device(deviceOf(arguments)),
      m_gameType(arguments.value<Num>("gameType", 1))
{
}

CloudPurchaseLogic::CloudPurchaseLogic(Num gameType) : m_renews(false), m_gameType(gameType) {}

void CloudPurchaseLogic::load()
{
    setStatus(Loading);
    loadState([this] { return fetch(); });
}

Task<> CloudPurchaseLogic::fetch()
{
    enum PackageType { ToBuy = 1, ToRenew };
    const auto current = m_loads.next();
    m_service = readNotice();
    if (!m_notice.cloudSpacePackageNotice) {
        try {
            const auto reply = co_await api(ep::packageConfInfo);
            m_notice = reply.entity.value_or(CloudPackageNotice());
        } catch (const std::exception&) {
            // Reported already; the packages matter more.
        }
    }
    try {
        const List<Num> types = m_device ? List<Num>{m_device->gameType.value_or(1)} : List<Num>{0, 1, 2};
        const int packageType = m_renews ? ToRenew : ToBuy;
        const auto reply = co_await api(ep::packageInfos, packageType, types);
        size_t owned = 0;
        if (!m_renews) {
            const List<CloudDevice> devices = co_await cloudDevices().known();
            owned = devices.size();
        }
        if (!current())
            co_return;
        m_packages = reply.entity;
        m_room = std::max(0, int(CloudDevices::most) - int(owned));
    } catch (const std::exception& error) {
        tellFault(error);
        throw;
    }
    if (!m_renews)
        m_count = std::min(1, m_room);
    const List<CloudPackage> first = m_renews         ? m_packages
                                     : m_gameType < 0 ? List<CloudPackage>()
                                                      : packagesOf(m_gameType == 1 ? 1 : 2);
    m_selected = first.empty() ? 0 : first.front().id.value_or(0);
    emit loaded();
    emit changed();
    onLoaded();
}

QVariantMap CloudPurchaseLogic::device() const
{
    return shownDevice(m_device);
}

List<CloudPackage> CloudPurchaseLogic::packagesOf(Num gameType) const
{
    List<CloudPackage> list;
    for (const CloudPackage& package : m_packages) {
        const Num type = package.gameType.value_or(1);
        if ((type == 0 || type == 2 ? type : 1) != gameType)
            continue;
        list.push_back(package);
        list.back().gameType = gameType;
    }
    return list;
}

QVariantList CloudPurchaseLogic::sections() const
{
    QVariantList list;
    for (const Num type : gameTypes) {
        const List<CloudPackage> packages = packagesOf(type);
        if (!packages.empty())
            list += QVariantMap{{"gameType", type},
                                {"title", cloudGameTypeLabel(type)},
                                {"subtitle", "支持" + playableGames(type).replace(",", "、") + "游戏云挂机"},
                                {"packages", allShown(packages)}};
    }
    return list;
}

QVariantList CloudPurchaseLogic::packages() const
{
    return allShown(m_packages);
}

QVariantList CloudPurchaseLogic::events() const
{
    QVariantList list;
    for (const HrefModule& event : shownEvents())
        list += toMap(event);
    return list;
}

void CloudPurchaseLogic::openEvent(int event)
{
    const HrefModule chosen = shownEvents().at(size_t(event));
    const QString target = chosen.hrefPage.value_or(""), type = chosen.hrefType.value_or("");
    if (target.isEmpty())
        return;
    if (type == "2")
        spawn([target] { return showWebPage(target, true); });
    else if (type == "3")
        open(target);
    else if (type == "4")
        launchExternal(target, LinkTo::Apps);
}

void CloudPurchaseLogic::select(int package)
{
    m_selected = package;
    emit changed();
}

void CloudPurchaseLogic::setCount(int count)
{
    m_count = count;
    emit changed();
}

void CloudPurchaseLogic::leave()
{
    reportCloudClick(11, m_renews ? "cloud_1" : "cloud_0");
    close();
}

const CloudPackage* CloudPurchaseLogic::chosen() const
{
    const auto found = std::ranges::find(m_packages, std::optional(m_selected), &CloudPackage::id);
    return found == m_packages.end() ? nullptr : &*found;
}

void CloudPurchaseLogic::buy()
{
    if (m_count == 0)
        showToast("当前云设备数量已达上限~");
    else if (!chosen())
        showToast("请选择套餐");
    else
        spawnOnce("buy", [this] { return order(); });
}

Task<> CloudPurchaseLogic::order()
{
    DeviceOrder order;
    order.source = m_renews ? OrderSource::Renewal : OrderSource::Purchase;
    order.package = *chosen();
    order.count = m_count;
    order.cents = cents();
    order.device = m_device;
    if (order.count > 1) {
        const bool isMeant = co_await confirmsCount(order.package);
        if (!isMeant)
            co_return;
    }
    try {
        co_await placeOrder(order);
    } catch (const std::exception& error) {
        showErrorToast(error);
    }
}

Task<bool> CloudPurchaseLogic::confirmsCount(CloudPackage package)
{
    const Num user = currentUserId();
    if (app().prefs.getInt(noNoticeKey) == user)
        co_return true;
    const auto notice = std::make_shared<CloudBuyNoticeLogic>(m_count, package.days.value_or(0));
    ShowOptions options;
    options.kind = PageKind::Dialog;
    const QFuture<QVariant> closed = router().show("cloud/BuyNoticeDialog.qml", notice, options)->result();
    const QVariant answer = co_await closed;
    if (!answer.isValid())
        co_return false;
    const bool buys = answer.toMap()["result"].toBool(), asksAgain = answer.toMap()["showAgain"].toBool();
    reportPayment((buys ? 22 : 24) + (asksAgain ? 1 : 0), "cloud_confirm_payment", OrderSource::Purchase);
    if (!asksAgain)
        app().prefs.setInt(noNoticeKey, user);
    co_return buys;
}

void CloudBuyNoticeLogic::answer(bool buys, bool asksAgain)
{
    close(QVariantMap{{"result", buys}, {"showAgain", asksAgain}});
}

void CloudBulkPurchaseLogic::onLoaded()
{
    if (!types().isEmpty())
        return;
    showToast("数据异常");
    close();
}

QVariantList CloudBulkPurchaseLogic::types() const
{
    QVariantList list;
    for (const Num type : gameTypes)
        if (!packagesOf(type).empty())
            list += QVariantMap{{"gameType", type}, {"name", cloudGameTypeLabel(type)}};
    return list;
}

List<CloudPackage> CloudBulkPurchaseLogic::shownPackages() const
{
    return packagesOf(m_type < 0 ? 1 : types().value(m_type).toMap()["gameType"].toLongLong());
}

QVariantList CloudBulkPurchaseLogic::packages() const
{
    return allShown(shownPackages());
}

void CloudBulkPurchaseLogic::chooseType(int type)
{
    if (type == m_type)
        return;
    const bool hadType = std::exchange(m_type, type) >= 0;
    select(hadType ? 0 : selected());
}

void CloudBulkPurchaseLogic::chooseCount(int count)
{
    if (count <= room())
        setCount(count);
}

void CloudBulkPurchaseLogic::buy()
{
    const List<CloudPackage> offered = shownPackages();
    const bool isOffered =
        std::ranges::find(offered, std::optional<Num>(selected()), &CloudPackage::id) != offered.end();
    if (m_type < 0) {
        showToast("请选择游戏类型");
    } else if (count() == 0) {
        showToast("请选择购买云设备数量");
    } else if (!isOffered) {
        select(0);
        showToast("请选择套餐");
    } else {
        CloudPurchaseLogic::buy();
    }
}

CloudUpgradeLogic::CloudUpgradeLogic(const Arguments& arguments) : m_device(deviceOf(arguments)) {}

void CloudUpgradeLogic::onClose()
{
    hideFloatingOverlay(); // its explanation
}

QVariantMap CloudUpgradeLogic::device() const
{
    return shownDevice(m_device);
}

void CloudUpgradeLogic::load()
{
    setStatus(Loading);
    loadState([this] { return fetch(); });
}

Task<> CloudUpgradeLogic::fetch()
{
    enum Refusal { Expired = 419, NotUpgradable = 420 };
    const Num id = m_device ? m_device->spaceInfoId.value_or(0) : 0;
    try {
        const auto reply = co_await api(ep::upgradeInfos, id);
        m_offer = reply.entity.value_or(CloudPackageList());
        emit changed();
    } catch (const ApiException& error) {
        if (error.code != Expired && error.code != NotUpgradable) {
            tellFault(error);
            throw;
        }
        showToast(QString::fromUtf8(error.what()));
        close();
    } catch (const std::exception& error) {
        tellFault(error);
        throw;
    }
}

QVariantMap CloudUpgradeLogic::current() const
{
    return shownPackage(m_offer.currentPackage.value_or(CloudPackage()));
}

QVariantList CloudUpgradeLogic::packages() const
{
    return allShown(m_offer.packageList.value_or(List<CloudPackage>()));
}

const CloudPackage* CloudUpgradeLogic::chosen() const
{
    const bool isThere = m_selected >= 0 && m_offer.packageList && size_t(m_selected) < m_offer.packageList->size();
    return isThere ? &(*m_offer.packageList)[size_t(m_selected)] : nullptr;
}

void CloudUpgradeLogic::buy()
{
    if (chosen())
        spawnOnce("buy", [this] { return order(); });
    else
        showToast("请选择升级套餐");
}

Task<> CloudUpgradeLogic::order()
{
    DeviceOrder order;
    order.source = OrderSource::Upgrade;
    order.package = *chosen();
    order.cents = cents();
    order.device = m_device;
    order.oldGameType = m_offer.currentPackage ? m_offer.currentPackage->gameType : std::nullopt;
    try {
        co_await placeOrder(order);
    } catch (const std::exception& error) {
        showErrorToast(error);
    }
}

void CloudUpgradeLogic::explain(double x, double y)
{
    showOverlayOnce("cloud/UpgradeHint.qml", std::make_shared<PageLogic>(), QPointF(x - 61.5, y - 62));
}

} // namespace portal
