#include "portal/cloud/cloud_devices.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/views/dialogs.h"
#include "portal/cloud/no_gain_notice.h"

namespace portal {
namespace {

CloudDevices* current = nullptr;

const List<Num> allGames{0, 1, 2};

Task<> checkNoGainDevices(std::function<bool()> isSameUser)
{
    const auto devices = co_await api(ep::queryNoChange);
    if (isSameUser() && !devices.entity.empty())
        showNoGainNotice(devices.entity.front());
}

} // namespace

CloudDevices& cloudDevices()
{
    Q_ASSERT(current);
    return *current;
}

CloudDevices::CloudDevices()
{
    current = this;
    m_login = app().events.listen<LoginStateChangeEvent>([this](const LoginStateChangeEvent&) {
        m_load.next(); // answers on their way are the other user's
        m_check.next();
        hideTopNotice();
        show(std::nullopt);
    });
    startWatch();
}

CloudDevices::~CloudDevices()
{
    current = nullptr;
}

const CloudDevice* CloudDevices::find(Num spaceInfoId) const
{
    if (m_list)
        for (const CloudDevice& device : *m_list)
            if (device.spaceInfoId == spaceInfoId)
                return &device;
    return nullptr;
}

void CloudDevices::show(std::optional<List<CloudDevice>> list)
{
    m_list = std::move(list);
    emit changed();
}

Task<> CloudDevices::load()
{
    const auto isNewest = m_load.next();
    const auto reply = co_await api(ep::queryList, allGames);
    if (!isNewest())
        co_return;
    reply.entity.empty() ? m_watch.stop() : startWatch();
    show(reply.entity);
}

Task<List<CloudDevice>> CloudDevices::known() const
{
    if (m_list)
        co_return *m_list;
    const auto reply = co_await api(ep::queryList, allGames);
    co_return reply.entity;
}

// The device may have left the list, or stand in another one by now.
template <class Change>
void CloudDevices::change(Num spaceInfoId, Change step)
{
    if (!m_list)
        return;
    for (CloudDevice& device : *m_list)
        if (device.spaceInfoId == spaceInfoId)
            step(device);
    emit changed();
}

Task<> CloudDevices::stop(Num spaceInfoId)
{
    const auto reply = co_await api(ep::stopSpace, spaceInfoId);
    const CloudDevice stopped = reply.entity.value_or(CloudDevice());
    Num server = 0;
    change(spaceInfoId, [&](CloudDevice& device) {
        server = device.gameServerId.value_or(0);
        device.spaceStatus = stopped.spaceStatus;
        device.startNum = stopped.startNum;
    });
    app().events.post(CloudHangStoppedEvent{server});
}

Task<> CloudDevices::rename(Num spaceInfoId, QString name)
{
    co_await api(ep::updateSpace, spaceInfoId, name);
    change(spaceInfoId, [&](CloudDevice& device) { device.spaceName = name; });
}

void CloudDevices::startWatch()
{
    constexpr int minuteMs = 60000;
    if (m_watch.running())
        return;
    m_ticks = 0;
    m_watch = app().clock.every(minuteMs, [this] { tick(); });
}

void CloudDevices::tick()
{
    constexpr int minutesBetweenChecks = 5;
    if (!app().inFront || app().gameLoadingOpen)
        return;
    if (!app().isLoggedIn()) {
        m_ticks = 0;
        return;
    }
    if (m_list)
        dropExpired();
    if (++m_ticks < minutesBetweenChecks)
        return;
    m_ticks = 0;
    spawn(nullptr, [isSameUser = m_check.next()] { return checkNoGainDevices(isSameUser); });
}

void CloudDevices::dropExpired()
{
    const QDateTime now = app().clock.now();
    List<CloudDevice> left = *m_list;
    std::erase_if(left, [&](const CloudDevice& device) {
        const QDateTime end = readDate(device.expireTime.value_or(""));
        return !end.isValid() || end < now;
    });
    if (left.empty())
        m_watch.stop();
    show(left); // also where all stay: their times are shown
}

} // namespace portal
