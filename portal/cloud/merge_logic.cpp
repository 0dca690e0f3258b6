#include "portal/cloud/merge_logic.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/cloud/cloud_devices.h"
#include "portal/cloud/cloud_text.h"

namespace portal {
namespace {

constexpr qint64 day = 24 * 60 * 60;

// From one moment for all of them, so that the sum is what the server reckons.
qint64 secondsFrom(const QDateTime& now, const CloudDevice& device)
{
    const QDateTime end = readDate(device.expireTime.value_or(""));
    return end.isValid() ? std::max<qint64>(0, now.secsTo(end)) : 0;
}

bool isIdle(const CloudDevice& device)
{
    return device.spaceStatus == Num(0);
}

} // namespace

List<CloudDevice> mergeCandidates(const List<CloudDevice>& devices, const QDateTime& now)
{
    List<CloudDevice> lasting;
    for (const CloudDevice& device : devices)
        if (device.gameType && secondsFrom(now, device) >= day)
            lasting.push_back(device);
    List<CloudDevice> candidates;
    for (const CloudDevice& device : lasting)
        if (std::ranges::count(lasting, device.gameType, &CloudDevice::gameType) > 1)
            candidates.push_back(device);
    return candidates;
}

void MergeLogic::onInit()
{
    m_opened = app().clock.now();
    m_devices = mergeCandidates(cloudDevices().list().value_or(List<CloudDevice>()), m_opened);
    showRows();
    setStatus(Success);
}

void MergeLogic::onReady()
{
    every(1000, [this] { tick(); });
}

void MergeLogic::tick()
{
    if (m_secondsLeft-- < 1) {
        showToast("操作超时，已返回云挂机页面");
        close();
        return;
    }
    emit timeChanged();
}

QString MergeLogic::timeLeft() const
{
    return QTime(0, 0).addSecs(std::max(0, m_secondsLeft)).toString("mm:ss");
}

// One that plays can't be merged, nor one alone of its type. The first tick decides for a type.
bool MergeLogic::isDisabled(const CloudDevice& device) const
{
    const auto isMate = [&](const CloudDevice& other) { return isIdle(other) && other.gameType == device.gameType; };
    if (!isIdle(device) || std::ranges::count_if(m_devices, isMate) < 2)
        return true;
    return !m_selected.empty() && m_devices[size_t(m_selected.front())].gameType != device.gameType;
}

void MergeLogic::showRows()
{
    List<MergeRow> rows;
    for (size_t i = 0; i < m_devices.size(); ++i) {
        const CloudDevice& device = m_devices[i];
        const CloudBadge badge = cloudGameTypeBadge(device.gameType.value_or(Num(CloudGames::Game2D)));
        const qint64 left = secondsFrom(m_opened, device);
        MergeRow& row = rows.emplace_back();
        row.badge = badge.picture;
        row.badgeWidth = badge.width / 2;
        row.badgeHeight = badge.height / 2;
        row.name = device.spaceName;
        row.remaining = left > 0 ? durationText(left) : "";
        row.busy = !isIdle(device);
        row.icon = cloudGameIcon(device.gameType, device.iconUrl.value_or(""));
        row.gameName = device.gameName;
        row.serverName = device.gameServerName;
        row.label = cloudGameTypeLabel(device.gameType.value_or(Num(CloudGames::Game2D)));
        row.selected = std::ranges::find(m_selected, int(i)) != m_selected.end();
        row.disabled = isDisabled(device);
    }
    if (m_rows.count() != int(rows.size()))
        m_rows.show(rows);
    else
        for (size_t i = 0; i < rows.size(); ++i) // in place, so that the list stays where it is
            m_rows.change(int(i), [&](MergeRow& row) { row = rows[i]; });
    emit changed();
}

void MergeLogic::toggle(int row)
{
    if (isDisabled(m_devices.at(size_t(row))))
        return;
    const auto known = std::ranges::find(m_selected, row);
    if (known == m_selected.end())
        m_selected.push_back(row);
    else
        m_selected.erase(known);
    showRows();
}

void MergeLogic::confirmChoice()
{
    if (m_selected.size() < 2) {
        showToast("请选择要合并的云设备");
        return;
    }
    m_target = m_selected.front();
    m_choosesTarget = true;
    emit changed();
}

void MergeLogic::chooseTarget(int row)
{
    m_target = row;
    emit changed();
}

void MergeLogic::cancelTarget()
{
    m_choosesTarget = false;
    emit changed();
}

bool MergeLogic::onBack()
{
    if (!m_choosesTarget)
        return false;
    cancelTarget();
    return true;
}

QVariantList MergeLogic::targets() const
{
    QVariantList list;
    for (const int row : m_selected)
        list += QVariantMap{{"row", row},
                            {"chosen", row == m_target},
                            {"name", m_rows[row].name.value_or("")},
                            {"label", m_rows[row].label.value_or("")},
                            {"remaining", m_rows[row].remaining.value_or("")}};
    return list;
}

QString MergeLogic::mergedTime() const
{
    qint64 sum = 0;
    for (const int row : m_selected)
        sum += secondsFrom(m_opened, m_devices[size_t(row)]);
    return durationText(sum, Smallest::Hours);
}

void MergeLogic::confirmMerge()
{
    spawnOnce("merge", [this] { return merge(); });
}

Task<> MergeLogic::merge()
{
    const auto idOf = [this](int row) { return m_devices[size_t(row)].spaceInfoId.value_or(0); };
    List<Num> sources;
    for (const int row : m_selected)
        if (row != m_target)
            sources.push_back(idOf(row));
    const QString moment = m_opened.toString("yyyy-MM-dd HH:mm:ss.zzz");
    const Num target = idOf(m_target);
    try {
        co_await api(ep::mergeSpaces, moment, target, sources);
        app().events.post(CloudOrderChangedEvent{});
        showToast("合并成功");
        close();
    } catch (const std::exception& error) {
        showErrorToast(error);
    }
}

} // namespace portal
