#include "portal/cloud/hang_logic.h"

#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/router.h"
#include "portal/app/home/remote_config.h"
#include "portal/app/views/dialogs.h"
#include "portal/cloud/cloud_text.h"

namespace portal {
namespace {

enum SpaceStatus { Idle = 0, Playing = 1, Starting = 2 };

CloudCard cardOf(const CloudDevice& device)
{
    const CloudBadge badge = cloudGameTypeBadge(device.gameType.value_or(Num(CloudGames::Game2D)));
    const QString end = device.expireTime.value_or("");
    CloudCard card;
    card.spaceInfoId = device.spaceInfoId;
    card.name = device.spaceName;
    card.badge = badge.picture;
    card.badgeWidth = badge.width / 2;
    card.badgeHeight = badge.height / 2;
    card.remaining = remainingTimeText(end);
    card.endsSoon = expiresWithinHour(end);
    card.busy = device.spaceStatus.value_or(Idle) != Idle;
    card.icon = cloudGameIcon(device.gameType, device.iconUrl.value_or(""));
    card.gameName = device.gameName;
    card.serverName = device.gameServerName;
    card.actions = cloudActions(device);
    return card;
}

// A device's new name, as it is typed.
class NameLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString name MEMBER name NOTIFY changed)
public:
    explicit NameLogic(const QString& name) : name(name) {}
    QString name;

signals:
    void changed();
};

Task<> askForName(Num spaceInfoId, QString name)
{
    const auto typed = std::make_shared<NameLogic>(name);
    DialogText text;
    text.title = "修改云设备名称";
    text.mainText = "取消";
    text.secondText = "保存";
    text.content = "cloud/DeviceName.qml";
    text.contentLogic = typed;
    text.mayClose = [typed](Choice choice) {
        const bool isMissing = choice == Choice::Second && typed->name.isEmpty();
        if (isMissing)
            showToast("请输入云设备名称");
        return !isMissing;
    };
    const Choice choice = co_await showAppDialog(text);
    if (choice != Choice::Second)
        co_return;
    try {
        co_await cloudDevices().rename(spaceInfoId, typed->name);
    } catch (const std::exception& error) {
        showErrorToast(error);
    }
}

Task<> stopDevice(Num spaceInfoId)
{
    const QString progress = "退出挂机中";
    const auto busy = showBusyDialog(progress);
    const auto ended = qScopeGuard([&] { busy->close(); });
    try {
        co_await cloudDevices().stop(spaceInfoId);
    } catch (const std::exception& error) {
        showErrorToast(error);
    }
}

} // namespace

List<Text> cloudActions(const CloudDevice& device)
{
    constexpr Num gift = 2; // by how it was bought
    List<Text> actions;
    if (device.purchaseType != gift && device.canRenew)
        actions.push_back("renew");
    if (device.startNum.value_or(0) > 0)
        actions.push_back("data");
    if (device.spaceStatus == Num(Playing) || device.spaceStatus == Num(Starting))
        actions.push_back("stop");
    if (device.canUpgrade == Num(1) && actions.size() == 1)
        actions.push_back("upgrade");
    return actions;
}

bool hasMergeableDevices(const List<CloudDevice>& devices, bool idle)
{
    constexpr qint64 day = 24 * 60 * 60;
    List<std::optional<Num>> types;
    for (const CloudDevice& device : devices) {
        if ((idle && device.spaceStatus != Num(Idle)) || secondsUntil(device.expireTime.value_or("")) < day)
            continue;
        if (std::ranges::find(types, device.gameType) != types.end())
            return true;
        types.push_back(device.gameType);
    }
    return false;
}

void openCloudPurchase(const CloudDevice* device)
{
    PushOptions options;
    options.arguments = {{"pageType", device ? 1 : 0}, {"deviceInfo", device ? QVariant(toMap(*device)) : QVariant()}};
    router().open("/cloud_device_purchase_screen", options);
}

void reportCloudClick(int subType, const QString& page)
{
    spawn(nullptr, [subType, page] { return ReportService::sendReport(20, subType, page); });
}

void CloudHangLogic::onInit()
{
    QObject::connect(&cloudDevices(), &CloudDevices::changed, this, &CloudHangLogic::follow);
    on<AppResumedEvent>([this](const AppResumedEvent&) { renew(); });
    on<MainScreenShownEvent>([this](const MainScreenShownEvent&) { renew(); });
    on<CloudOrderChangedEvent>([this](const CloudOrderChangedEvent&) { renew(); });
    on<LoginStateChangeEvent>([this](const LoginStateChangeEvent&) {
        m_hasPurchased = false;
        reload();
    });
}

Task<List<CloudCard>> CloudHangLogic::loadPage(int)
{
    if (!app().isLoggedIn())
        co_return List<CloudCard>();
    if (m_versions.empty())
        spawn([this] { return loadVersions(); });
    if (!m_hasPurchased)
        spawn([this] { return loadHasPurchased(); });
    co_await cloudDevices().load();
    lookAgainWhileOneStarts();
    List<CloudCard> cards;
    for (const CloudDevice& device : cloudDevices().list().value_or(List<CloudDevice>()))
        cards.push_back(cardOf(device));
    co_return cards;
}

// A device was stopped, renamed, or left; or a minute has passed.
void CloudHangLogic::follow()
{
    const auto& devices = cloudDevices().list();
    if (!devices)
        return;
    List<CloudCard> cards;
    for (const CloudDevice& device : *devices)
        cards.push_back(cardOf(device));
    rows().show(cards);
    setStatus(cards.empty() ? Empty : Success);
    emit changed();
}

void CloudHangLogic::lookAgainWhileOneStarts()
{
    constexpr int recheckMs = 10000;
    const auto isStarting = [](const CloudDevice& device) { return device.spaceStatus == Num(Starting); };
    const auto& devices = cloudDevices().list();
    if (devices && std::ranges::any_of(*devices, isStarting) && !m_recheck.running())
        m_recheck = after(recheckMs, [this] { renew(); });
}

const CloudDevice* CloudHangLogic::deviceAt(int row) const
{
    const auto& devices = cloudDevices().list();
    return devices && row >= 0 && size_t(row) < devices->size() ? &(*devices)[size_t(row)] : nullptr;
}

Task<> CloudHangLogic::loadVersions()
{
    const int random = 1, page = 1, count = 9;
    const QVariant everything;
    const auto reply = co_await api(ep::appHallCloudList, random, everything, page, count);
    m_versions = reply.entity;
    emit changed();
}

Task<> CloudHangLogic::loadHasPurchased()
{
    const auto reply = co_await api(ep::havePurchasedSpace);
    m_hasPurchased = reply.entity;
    emit changed();
}

QVariantList CloudHangLogic::versions() const
{
    QVariantList shown;
    for (const GameVersionItem& version : m_versions)
        shown += toMap(version);
    return shown;
}

QString CloudHangLogic::pictureLight() const
{
    return remoteConfig().cloudPageLightUrl;
}

QString CloudHangLogic::pictureDark() const
{
    return remoteConfig().cloudPageDarkUrl;
}

bool CloudHangLogic::canMerge() const
{
    const auto& devices = cloudDevices().list();
    return devices && hasMergeableDevices(*devices, false);
}

void CloudHangLogic::run(const QString& action, int row)
{
    const CloudDevice* device = deviceAt(row);
    if (!device)
        return;
    const Num id = device->spaceInfoId.value_or(0), status = device->spaceStatus.value_or(Idle);
    if (action == "renew") {
        reportCloudClick(21);
        openCloudPurchase(device);
    } else if (action == "stop") {
        spawnOnce("stop", [this, id] { return stop(id); });
    } else if (action == "upgrade") {
        open("/cloud_device_upgrade_screen", {{"deviceInfo", toMap(*device)}});
    } else if (status == Idle) {
        open("/cloud_games_history_page", {{"id", id}});
    } else if (status == Starting) {
        showToast("设备启动中，请稍后再试");
    } else {
        open("/cloud_hang_device_detail_page", {{"id", id}, {"serverId", device->gameServerId.value_or(0)}});
    }
}

Task<> CloudHangLogic::stop(Num spaceInfoId)
{
    DialogText text;
    text.title = "云挂机提示";
    text.message = "退出后当前游戏将停止挂机，相关云设备将进入空闲状态。";
    text.mainText = "取消";
    text.secondText = "退出挂机";
    const Choice choice = co_await showAppDialog(text);
    if (choice == Choice::Second) // whoever doesn't wait for its end can stop the next one
        spawn([spaceInfoId] { return stopDevice(spaceInfoId); });
}

void CloudHangLogic::rename(int row)
{
    if (const CloudDevice* device = deviceAt(row))
        spawnOnce("rename", [id = device->spaceInfoId.value_or(0), name = device->spaceName.value_or("")] {
            return askForName(id, name);
        });
}

void CloudHangLogic::buy(int reportAs, const QString& page)
{
    if (!canBuy()) {
        showToast("当前云设备数量已达上限~");
        return;
    }
    reportCloudClick(reportAs, page);
    openCloudPurchase();
}

void CloudHangLogic::merge()
{
    const auto& devices = cloudDevices().list();
    if (devices && hasMergeableDevices(*devices, true))
        open("/cloud_merge_device_page");
    else
        showToast("请先保持要合并的云设备处于空闲状态。");
}

} // namespace portal

#include "hang_logic.moc"
