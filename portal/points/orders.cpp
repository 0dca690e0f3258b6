#include "portal/points/orders.h"

#include "common/json.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/device.h"
#include "portal/app/core/helpers.h"
#include "portal/app/views/dialogs.h"
#include "portal/cloud/cloud_devices.h"
#include "portal/cloud/cloud_text.h"
#include "portal/launcher/game_paths.h"
#include "portal/login/album.h"
#include "portal/login/user_state.h"
#include "portal/points/events.h"
#include "portal/points/records.h"

#include <QRegularExpression>

namespace portal {
namespace {

constexpr Num newDevice = 0;

// Says that a claim succeeded, and goes by itself.
class ReceivedLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString title MEMBER m_title CONSTANT) // "" for goods, which are sent
public:
    explicit ReceivedLogic(const QString& title) : m_title(title) {}
    Q_INVOKABLE void leaveSoon()
    {
        after(2000, [this] { close(); });
    }

private:
    QString m_title;
};

} // namespace

MallOrderDetailLogic::MallOrderDetailLogic(const Arguments& arguments)
    : m_id(arguments.value<Num>("orderId")), m_type(int(arguments.value<Num>("type", 2)))
{
}

void MallOrderDetailLogic::load()
{
    setStatus(Loading);
    loadState([this] { return fetch(); });
}

Task<> MallOrderDetailLogic::fetch()
{
    try {
        const auto reply = co_await api(ep::orderDetail, m_id);
        if (!reply.entity)
            throw Failure("the order is missing");
        m_order = *reply.entity;
    } catch (const std::exception& error) {
        tellFault(error);
        throw;
    }
    emit changed();
}

void MallOrderDetailLogic::copy(const QString& text, const QString& done)
{
    copyToClipboard(text);
    showToast(done);
}

void MallOrderDetailLogic::copyService()
{
    copy("kefu_wechat", "复制成功");
}

void MallOrderDetailLogic::preview()
{
    const QString picture = m_order.commodityImage.value_or("");
    showImagePreview(picture.isEmpty() ? "bonus_points/ad_picture_placeholder_light" : picture, true);
}

void MallOrderDetailLogic::savePage(QQuickItem* page)
{
    spawnOnce("save", [this, page = QPointer(page)] { return save(page); });
}

Task<> MallOrderDetailLogic::save(QPointer<QQuickItem> page)
{
    const QByteArray picture = co_await capture(page);
    const QString storage = "storage";
    const PermissionAnswer permission = co_await requestPermission(storage);
    if (picture.isEmpty() || permission != PermissionAnswer::Granted)
        co_return;
    const QString name = "order_" + QString::number(m_id);
    const bool isSaved = co_await saveToAlbum(picture, name);
    showToast(isSaved ? "截图保存成功" : "保存失败");
}

PrizeReceiveLogic::PrizeReceiveLogic(const ExchangeRecord& record, Num source, const QString& title,
                                     std::optional<Num> game)
    : m_record(record), m_source(source), m_title(title), m_game(game)
{
}

int PrizeReceiveLogic::form() const
{
    const Num thing = m_record.commodityType.value_or(1);
    return thing == 5 ? Device : thing == 3 || thing == 4 ? Payout : Goods;
}

QString PrizeReceiveLogic::account() const
{
    const auto& user = userState().user;
    return user ? user->userName.value_or("") : QString();
}

QVariantList PrizeReceiveLogic::devices() const
{
    QVariantList list;
    for (const DeviceChoice& device : m_devices)
        list += toMap(device);
    return list;
}

void PrizeReceiveLogic::load()
{
    setStatus(Loading);
    loadState([this] { return form() == Device ? loadDevices() : loadAddress(); });
}

bool PrizeReceiveLogic::fits(const CloudDevice& device) const
{
    const Num wanted = Num(m_game == Num(0)                         ? CloudGames::All
                           : m_game == gameInfoId(GameKind::Game3D) ? CloudGames::Game3D
                                                                    : CloudGames::Game2D);
    return device.gameType == wanted;
}

Task<> PrizeReceiveLogic::loadDevices()
{
    const List<Num> allGames{0, 1, 2};
    const std::optional<Num> anyState;
    const auto reply = co_await api(ep::queryBriefList, allGames, anyState);
    if (reply.error) {
        tellFault(reply.error);
        std::rethrow_exception(reply.error);
    }
    m_devices.clear();
    if (reply.entity.size() < CloudDevices::most)
        m_devices.push_back(
            {newDevice, "购买新设备", QString::number(m_record.equipmentDuration.value_or(0)) + "天", false, true});
    for (const CloudDevice& device : reply.entity) {
        const QString end = device.expireTime.value_or("");
        m_devices.push_back({device.spaceInfoId, "续费 " + device.spaceName.value_or(""), remainingTimeText(end),
                             expiresWithinHour(end), fits(device)});
    }
    const auto first =
        std::ranges::find_if(m_devices, [](const DeviceChoice& device) { return device.allowed.value_or(false); });
    m_selected = first == m_devices.end() ? -1 : int(first - m_devices.begin());
    if (m_selected < 0)
        showToast("当前无可续费设备！");
    emit changed();
}

Task<> PrizeReceiveLogic::loadAddress()
{
    const Num thing = m_record.commodityType.value_or(1);
    const auto reply = co_await api(ep::getAddress, thing);
    if (!reply.entity)
        co_return;
    m_address = *reply.entity;
    emit changed();
}

void PrizeReceiveLogic::select(int device)
{
    if (!m_devices.at(size_t(device)).allowed.value_or(false))
        return;
    m_selected = device;
    emit changed();
}

void PrizeReceiveLogic::hand(const QString& name, const QString& phone, const QString& address)
{
    static const QRegularExpression messengerName("^[a-zA-Z_][-_+%a-zA-Z0-9]{5,19}$");
    if (form() == Device ? m_selected < 0 : name.isEmpty() || phone.isEmpty() || address.isEmpty()) {
        if (form() != Device)
            showToast("请填写完整收货信息");
        return;
    }
    if (form() == Payout && !messengerName.match(address).hasMatch()) {
        showToast("请输入正确的微信号：以字母开头，由6-20个字母、数字、下划线和减号组成");
        return;
    }
    OrderedJson claim{{"id", m_record.id.value_or(0)},
                      {"address", address.toStdString()},
                      {"phone", phone.toStdString()},
                      {"userName", name.toStdString()},
                      {"commodityType", m_record.commodityType.value_or(1)}};
    if (form() == Device)
        claim["spaceInfoId"] = m_devices[size_t(m_selected)].id.value_or(newDevice);
    spawnOnce("claim", [this, body = QByteArray::fromStdString(claim.dump())] { return ask(body); });
}

Task<> PrizeReceiveLogic::ask(QByteArray claim)
{
    const QString question = form() == Device ? "提交后无法修改，确定提交吗?" : "收货信息提交后无法修改，确定提交吗?";
    const bool agreed = co_await confirm(question, "取消", "确定");
    if (agreed)
        submit([this, claim] { return send(claim); });
}

Task<> PrizeReceiveLogic::send(QByteArray claim)
{
    const Body body{claim};
    const auto reply = co_await api(ep::scoreOrderReceive, body);
    if (!reply.entity)
        co_return;
    const Num id = m_record.id.value_or(0);
    app().events.post(PrizeReceivedEvent{id});
    if (form() == Device)
        app().events.post(CloudOrderChangedEvent{});
    if (closed())
        co_return;
    if (form() == Goods) {
        replaceWith("points/ReceivedPage.qml", std::make_shared<ReceivedLogic>(""));
        co_return;
    }
    replaceWith("/mall_order_detail_screen", {{"orderId", id}, {"type", m_source}});
    router().show("points/ReceivedPage.qml", std::make_shared<ReceivedLogic>(m_title));
}

void openPrizeReceive(const ExchangeRecord& record, Num source, const QString& title, std::optional<Num> game)
{
    router().show("points/PrizeReceivePage.qml", std::make_shared<PrizeReceiveLogic>(record, source, title, game));
}

} // namespace portal

#include "orders.moc"
