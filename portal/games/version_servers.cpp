#include "portal/games/version_servers.h"

#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/not_built.h"
#include "portal/app/core/toast.h"

namespace portal {

VersionServerRow rowOf(const VersionDetailServer& server)
{
    const QString text = server.showTime.value_or("");
    const QString date = text.section(' ', 0, 0);
    const QDateTime now = app().clock.now();
    const auto dayFrom = [&](int days) { return now.addDays(days).toString("yyyy-MM-dd"); };
    VersionServerRow row;
    row.name = server.serverName;
    row.time = text.section(' ', 1, 1);
    row.isToday = date == dayFrom(0);
    row.day = date == dayFrom(0) ? "今 天" : date == dayFrom(1) ? "明 天" : date == dayFrom(-1) ? "昨 天" : date.mid(5);
    return row;
}

void startVersionServer(const VersionDetailServer& /*server*/, VersionEntryKind /*kind*/, Num /*versionId*/)
{
    NotBuilt("start of the game from a version's server");
    showToast("该功能暂未开放");
}

VersionServersLogic::VersionServersLogic(const QString& versionName, const List<VersionDetailServer>& servers,
                                         int first, VersionEntryKind kind, Num versionId)
    : m_versionName(versionName), m_servers(servers), m_first(first), m_kind(kind), m_versionId(versionId)
{
    std::vector<VersionServerRow> rows;
    for (const VersionDetailServer& server : servers)
        rows.push_back(rowOf(server));
    m_rows.show(std::move(rows));
}

QString VersionServersLogic::title() const
{
    return m_versionName.isEmpty() ? "最新开区" : m_versionName + " | 最新开区";
}

void VersionServersLogic::start(int row)
{
    startVersionServer(m_servers.at(size_t(row)), m_kind, m_versionId);
}

} // namespace portal
