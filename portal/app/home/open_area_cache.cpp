#include "portal/app/home/open_area_cache.h"

#include "common/json.h"
#include "portal/app/core/app_context.h"

#include <random>

namespace portal {
namespace {

const Endpoint<List<GameInfo>>& endpointOf(OpenArea area)
{
    const Endpoint<List<GameInfo>>* const endpoints[] = {&ep::todayOpenAreaPage, &ep::futureOpenAreaPage,
                                                         &ep::historicalOpenAreaPage};
    return *endpoints[size_t(area)];
}

QString storageKey(OpenArea area)
{
    static constexpr const char* packages[] = {"RJ_KWZ_ADS_", "RJ_QWY_ADS_", "RJ_KWZ_MULTI_ADS_", "RJ_CPS_ADS_"};
    static constexpr const char* areas[] = {"TODAY", "FUTURE", "HISTORY"};
    return QString(packages[size_t(app().config.packageType)]) + areas[size_t(area)];
}

// The stored copy is an envelope whose entity is the list once more as text.
QString storedText(const BaseApiResponse<List<GameInfo>>& response)
{
    OrderedJson rows;
    detail::ValueKind<List<GameInfo>>::kind.write(&response.entity, rows);
    OrderedJson envelope;
    envelope["entity"] = rows.dump(-1, ' ', false, Json::error_handler_t::replace);
    envelope["code"] = response.code;
    envelope["status"] = response.status;
    envelope["count"] = response.count ? OrderedJson(*response.count) : OrderedJson();
    envelope["msg"] = response.msg ? OrderedJson(response.msg->toStdString()) : OrderedJson();
    return QString::fromStdString(envelope.dump());
}

List<GameInfo> readStored(const QString& text)
{
    List<GameInfo> rows;
    try {
        const Json envelope = Json::parse(text.toStdString());
        const Json list = Json::parse(envelope.at("entity").get<std::string>());
        detail::ValueKind<List<GameInfo>>::kind.read(list, &rows);
    } catch (const std::exception& error) {
        qInfo("the stored list of servers can't be read: %s", error.what());
        rows.clear();
    }
    return rows;
}

OpenAreaCache* current = nullptr;

} // namespace

OpenAreaCache& openAreaCache()
{
    Q_ASSERT(current);
    return *current;
}

OpenAreaCache::OpenAreaCache()
{
    current = this;
}

OpenAreaCache::~OpenAreaCache()
{
    current = nullptr;
}

Task<OpenAreaPage> OpenAreaCache::load(OpenArea area, bool useCache, int pageStart)
{
    List<GameInfo>& known = m_rows[size_t(area)];
    OpenAreaPage page;
    try {
        const auto response = co_await api(endpointOf(area), pageStart);
        page.received = response.entity.size();
        if (!useCache) {
            appendGrouped(response.entity, page.rows);
            co_return page;
        }
        const QString key = storageKey(area);
        const QString stored = response.entity.empty() ? app().prefs.getString(key) : QString();
        const List<GameInfo> next = response.entity.empty() ? readStored(stored) : response.entity;
        if (response.entity.empty() && stored.isEmpty())
            co_return page;
        if (!next.empty()) {
            known.clear();
            appendGrouped(next, known);
        }
        if (!response.entity.empty())
            app().prefs.setString(key, storedText(response));
    } catch (const std::exception&) {
        page.error = std::current_exception();
    }
    if (useCache)
        page.rows = known;
    co_return page;
}

void OpenAreaCache::appendGrouped(const List<GameInfo>& rows, List<GameInfo>& to)
{
    static std::minstd_rand random(std::random_device{}());
    std::vector<std::pair<std::optional<Text>, List<GameInfo>>> groups;
    for (const GameInfo& row : rows) {
        auto group =
            std::find_if(groups.begin(), groups.end(), [&](const auto& known) { return known.first == row.showTime; });
        if (group == groups.end())
            group = groups.insert(group, {row.showTime, {}});
        group->second.push_back(row);
    }
    for (auto& [time, group] : groups) {
        std::shuffle(group.begin(), group.end(), random);
        std::move(group.begin(), group.end(), std::back_inserter(to));
    }
}

} // namespace portal
