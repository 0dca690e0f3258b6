#include "portal/cloud/device_detail_logic.h"

#include "portal/api/http.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/cloud/cloud_text.h"
#include "portal/cloud/hang_logic.h"

namespace portal {
namespace {

constexpr Num playing = 1;

QVariantList cells(std::initializer_list<std::pair<const char*, std::optional<Num>>> values)
{
    QVariantList list;
    for (const auto& [label, value] : values)
        list += QVariant(QVariantList{label, value ? QString::number(*value) : QString()});
    return list;
}

// Whether `now` is there and another one; then it takes the place of `shown`.
template <class Row>
bool update(std::optional<Row>& shown, const std::optional<Row>& now)
{
    if (!now || (shown && toJsonText(*shown) == toJsonText(*now)))
        return false;
    shown = now;
    return true;
}

// Nobody answered.
bool isLineGone(const std::exception& error)
{
    const auto* failure = dynamic_cast<const HttpError*>(&error);
    return failure && !failure->reply;
}

} // namespace

DeviceDetailLogic::DeviceDetailLogic(const Arguments& arguments)
    : m_id(arguments.required<Num>("id")), m_server(arguments.value<Num>("serverId"))
{
}

void DeviceDetailLogic::onInit()
{
    on<AppResumedEvent>([this](const AppResumedEvent&) { resume(); });
}

void DeviceDetailLogic::onReady()
{
    load();
}

void DeviceDetailLogic::onShown()
{
    resume();
}

QString DeviceDetailLogic::icon() const
{
    return cloudGameIcon(m_device.gameType, m_device.headIcon.value_or(""));
}

QString DeviceDetailLogic::played() const
{
    const QDateTime since = readDate(m_device.onHookStartTime.value_or(""));
    return playedText(since.isValid() ? std::max<qint64>(0, since.secsTo(app().clock.now())) : 0);
}

QVariantList DeviceDetailLogic::attributes() const
{
    if (!m_currency)
        return {};
    const CloudRoleAttributes role = m_role.value_or(CloudRoleAttributes());
    QVariantList list = cells({{"当前等级：", role.level},
                               {"转生等级：", role.reinLevel},
                               {"经验：", role.exp},
                               {"生命：", role.hp},
                               {"魔法：", role.mp},
                               {"背包负重：", role.bagWeight},
                               {"装备负重：", role.equipWeight},
                               {"腕力重量：", role.brawn}});
    list.insert(1, QVariant(QVariantList{"职业：", role.jobName.value_or("")}));
    return list;
}

QVariantList DeviceDetailLogic::currencies() const
{
    const CloudCurrencyAttributes money = m_currency.value_or(CloudCurrencyAttributes());
    return cells({{"元宝：", money.ingot},
                  {"绑定元宝：", money.bindIngot},
                  {"金币：", money.gold},
                  {"绑定金币：", money.bindGold},
                  {"积分：", money.integral},
                  {"仓库金币：", money.warehouseGold}});
}

void DeviceDetailLogic::load()
{
    setStatus(Loading);
    spawnOnce("load", [this] { return fetch(); });
}

Task<> DeviceDetailLogic::fetch()
{
    constexpr int second = 1000;
    m_ticker.stop();
    try {
        const auto reply = co_await api(ep::getById, m_id);
        if (closed())
            co_return;
        m_device = reply.entity.value_or(CloudDevice());
    } catch (const std::exception& error) {
        tellFault(error);
        setStatus(Error);
        co_return;
    }
    if (m_device.spaceStatus != playing) {
        leaveLostDevice();
        co_return;
    }
    const QString end = m_device.expireTime.value_or("");
    m_remaining = remainingTimeText(end, Smallest::Seconds);
    m_offersRenewal = m_device.canRenew && expiresWithinOneDay(end);
    if (!m_remaining.isEmpty())
        m_ticker = every(second, [this] { tick(); });
    emit timeChanged();
    co_await query(true);
}

// The device stopped by itself. The page goes after the user could read why.
void DeviceDetailLogic::leaveLostDevice()
{
    constexpr int pauseMs = 500;
    m_stopped = true;
    m_ticker.stop();
    app().events.post(CloudOrderChangedEvent{});
    after(pauseMs, [this] {
        showToast("云设备意外退出");
        close();
    });
}

Task<> DeviceDetailLogic::query(bool first)
{
    constexpr int mostFailures = 4;
    if (m_asking || m_stopped || m_failures >= mostFailures)
        co_return;
    m_asking = true;
    try {
        co_await ask(first);
        m_failures = 0;
    } catch (const ApiException& error) {
        enum Refusal { NotAllowed = 401, Lost = 403, WrongClock = 413 };
        ++m_failures;
        m_stopped = error.code == NotAllowed || error.code == WrongClock;
        if (error.code == Lost)
            leaveLostDevice();
        else if (error.code == WrongClock)
            showToast("数据查询有误，请校准本机时间");
        else
            tellFault(error);
    } catch (const std::exception& error) { // a lost line is told once: it comes back, and the questions go on
        const int before = m_failures;
        m_failures = isLineGone(error) ? std::max(before, 1) : before + 1;
        if (m_failures > before)
            tellFault(error);
    }
    m_asking = false;
    m_lastAsked = app().clock.ticks();
    if (first)
        setStatus(Success);
    emit changed();
}

Task<> DeviceDetailLogic::ask(bool first)
{
    const int interval = first ? 600 : 5;
    if (first)
        m_lastKey = 0;
    const auto reply = co_await api(ep::playerReports, interval, m_server, m_id, first, m_lastKey);
    const CloudPlayerData data = reply.entity.value_or(CloudPlayerData());
    apply(data);
    List<CloudPlayerEvent> events = data.eventList.value_or(List<CloudPlayerEvent>());
    sortEvents(events);
    if (!events.empty())
        m_lastKey = events.front().primaryKey.value_or(0);
    if (first)
        m_feed.begin(events, isFreshReportKey(m_lastKey, app().clock.now()));
    else
        m_feed.receive(events);
}

void DeviceDetailLogic::apply(const CloudPlayerData& data)
{
    constexpr int mostLetters = 6, roleEvery = 60;
    QString map = data.map.value_or("");
    if (map.size() > mostLetters)
        map = map.left(mostLetters) + "...";
    if (!map.isEmpty())
        m_place = QString("%1(%2,%3)").arg(map).arg(data.x.value_or(0)).arg(data.y.value_or(0));
    const bool looksAgain = m_roleTicks > roleEvery;
    if (looksAgain)
        m_roleTicks = 0;
    if (!m_roleOpen && !looksAgain && m_role && m_currency)
        return;
    update(m_currency, data.currencyAttr);
    update(m_role, data.roleAttr);
}

void DeviceDetailLogic::tick()
{
    constexpr int secondsBetweenQuestions = 6;
    if (!isTop() || !app().inFront || app().gameLoadingOpen || status() != Success)
        return;
    m_remaining = remainingTimeText(m_device.expireTime.value_or(""), Smallest::Seconds);
    emit timeChanged();
    ++m_roleTicks;
    if (++m_ticks >= secondsBetweenQuestions && !m_stopped) {
        m_ticks = 0;
        m_feed.thin();
        spawn([this] { return query(false); });
    }
    const int before = m_feed.rows().count();
    m_feed.tick(m_offset);
    if (before == 0 && m_feed.rows().count() > 0)
        emit changed();
    if (m_remaining.isEmpty())
        m_ticker.stop();
}

// What happened meanwhile isn't told second by second: the feed begins anew.
void DeviceDetailLogic::resume()
{
    constexpr qint64 shortPauseMs = 5000;
    if (m_stopped || !isTop() || !m_lastAsked || app().clock.ticks() - *m_lastAsked < shortPauseMs)
        return;
    m_ticks = m_roleTicks = 0;
    m_feed.dropWaiting();
    spawn([this] { return query(true); });
}

void DeviceDetailLogic::toggleOrder()
{
    m_feed.toggleOrder();
    m_turned = true;
    emit changed();
}

void DeviceDetailLogic::openHistory()
{
    open("/cloud_games_history_page", {{"id", m_id}});
}

void DeviceDetailLogic::renew()
{
    reportCloudClick(21, "cloud_detail");
    openCloudPurchase(&m_device);
}

} // namespace portal
