#include "sample/server/portal_games.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <ctime>

namespace sample {
namespace {

using Json = nlohmann::json;

std::string TimeText(int64_t secondsFromNow)
{
    const time_t at = std::time(nullptr) + time_t(secondsFromNow);
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", std::localtime(&at));
    return text;
}

constexpr int Hour = 3600;
constexpr const char* Servers[] = {"浮灯一区", "浮灯二区", "苇桥一区", "晚汀一区"};
constexpr int FirstServer = 71;

bool Contains(const Json& list, const Json& value)
{
    return !list.is_array() || std::find(list.begin(), list.end(), value) != list.end();
}

// One of the things that happen to a role in the fields.
Json Event(int64_t second)
{
    Json event{{"priority", second % 9 == 0 ? 5 : 1}, {"primaryKey", second * 1'000'000'000}};
    const time_t at = time_t(second);
    char clock[16];
    std::strftime(clock, sizeof clock, "%H:%M:%S", std::localtime(&at));
    event["time"] = clock;
    const Json place{"63", std::to_string(40 + second % 20)};
    switch (second % 5) {
    case 0:
        event.update({{"eventType", 1}, {"eventName", "击杀"}, {"eventDesc", "赶走了$creature$，在$location$"},
                      {"eventVar", {{"creature", {"泥壳蟹"}}, {"location", place}}}});
        break;
    case 1:
        event.update({{"eventType", 2}, {"eventId", 7}, {"eventName", "战利品"}, {"eventDesc", "gain"},
                      {"eventVar", {{"total", {"3"}}, {"coin", {"48"}}, {"items", {"红莲汁", "蟹壳"}}, {"location", place}}}});
        break;
    case 2:
        event.update({{"eventType", 3}, {"eventName", "移动"}, {"eventDesc", "沿着灯河走到了晚汀野"}});
        break;
    case 3:
        event.update({{"eventType", 2}, {"eventId", second % 30 == 3 ? 3 : 8}, {"eventName", "提醒"},
                      {"eventDesc", "生命不足，已使用$item$"}, {"eventVar", {{"item", {"红莲汁"}}, {"total", {"1"}}, {"items", {"蛾粉"}}}}});
        break;
    default:
        event.update({{"eventType", 1}, {"eventName", "技能"}, {"eventDesc", "使用了$skill$"},
                      {"eventVar", {{"skill", {"攻心斩", "萤弹"}}}}});
    }
    return event;
}

} // namespace

PortalGames::PortalGames(const std::string& address) : m_address(address)
{
    AddDevice("灯河一号", 2, 72);
    AddDevice("灯河二号", 2, 50);
    AddDevice("守夜灯", 0, 20);
    m_devices[2].update({{"spaceStatus", 1}, {"gameServerId", FirstServer + 1}, {"gameServerName", Servers[1]},
                         {"gameName", "浮灯·双人版"}, {"roleName", "小棠"}, {"onHookStartTime", TimeText(-5 * Hour)},
                         {"startNum", 4}});
    for (int i = 0; i < 3; ++i)
        AddPlayed({{"groupId", i < 2 ? 11 : 12},
                   {"groupName", i < 2 ? "浮灯" : "苇桥"},
                   {"mainAgentId", 5},
                   {"mainAgentName", i < 2 ? "浮灯·初渡版" : "苇桥·悠闲版"},
                   {"oemUrl", address + "/publisher/mobile/fudeng/OemServerList.xml"},
                   {"serverId", FirstServer + i},
                   {"serverName", Servers[i]},
                   {"qvxPro", 1}});
}

const std::map<std::string, PortalGames::Handler>& PortalGames::Handlers()
{
    static const std::map<std::string, Handler> handlers{
        {"/smallTarget/playedList", &PortalGames::Played},
        {"/smallTarget/addPalyed", &PortalGames::AddPlayed},
        {"/smallTarget/deletePlayedByGroupIds", &PortalGames::DeletePlayed},
        {"/qvxApp/space/queryList", &PortalGames::Devices},
        {"/qvxApp/space/queryBriefList", &PortalGames::Devices},
        {"/qvxApp/space/getById", &PortalGames::Device},
        {"/qvxApp/space/getByGameServer", &PortalGames::DeviceOnServer},
        {"/qvxApp/space/stop", &PortalGames::Stop},
        {"/qvxApp/space/update", &PortalGames::Rename},
        {"/qvxApp/space/merge", &PortalGames::Merge},
        {"/qvxApp/space/newUserReceive", &PortalGames::Newcomer},
        {"/qvxApp/space/myExpiredList", &PortalGames::Expired},
        {"/qvxApp/space/queryHistoryList", &PortalGames::History},
        {"/qvxApp/space/playerReport/queryNoChange", &PortalGames::WithoutGain},
        {"/qvxApp/space/playerReport/checkSwitch", &PortalGames::SwitchReportOff},
        {"/qvxApp/space/playerReport/V2/list", &PortalGames::Reports},
    };
    return handlers;
}

std::optional<Json> PortalGames::Answer(const std::string& path, const Json& arguments)
{
    const auto found = Handlers().find(path);
    return found == Handlers().end() ? std::nullopt : std::optional((this->*found->second)(arguments));
}

// ---- Records

Json PortalGames::Played(const Json&)
{
    for (Json& record : m_played) {
        const auto plays = [&](const Json& device) {
            return device["spaceStatus"] == 1 && device["gameServerId"] == record["serverId"];
        };
        record["isOnCloud"] = int(std::any_of(m_devices.begin(), m_devices.end(), plays));
    }
    return m_played;
}

Json PortalGames::AddPlayed(const Json& arguments)
{
    std::erase_if(m_played.get_ref<Json::array_t&>(),
                  [&](const Json& known) { return known["serverId"] == arguments["serverId"]; });
    Json record = arguments;
    record.update({{"id", ++m_lastId}, {"gmtModify", TimeText(0)}, {"serverStatus", 1}, {"isSupportCloud", 1},
                   {"gameInfoId", 23}, {"isMerge", 0}, {"name", "阿澈"}, {"level", 12}});
    m_played.insert(m_played.begin(), record);
    return nullptr;
}

Json PortalGames::DeletePlayed(const Json& arguments)
{
    std::erase_if(m_played.get_ref<Json::array_t&>(),
                  [&](const Json& record) { return Contains(arguments["groupIds"], record["groupId"]); });
    return nullptr;
}

// ---- Devices

void PortalGames::AddDevice(const std::string& name, int gameType, int hours)
{
    m_devices.push_back({{"spaceInfoId", ++m_lastId}, {"spaceName", name}, {"gameType", gameType}, {"spaceStatus", 0},
                         {"startNum", 1}, {"canRenew", true}, {"canUpgrade", 0}, {"purchaseType", 1},
                         {"spaceResourceId", m_lastId + 9000}, {"startTime", TimeText(-24 * Hour)},
                         {"expireTime", TimeText(int64_t(hours) * Hour)},
                         {"oemUrl", m_address + "/publisher/mobile/fudeng/OemServerList.xml"}, {"gameGroupId", 11},
                         {"traceId", fmt::format("run-{}", m_lastId)}});
}

Json* PortalGames::Find(const Json& id)
{
    const std::string wanted = id.is_string() ? id.get<std::string>() : id.dump(); // from the address or the body
    for (Json& device : m_devices)
        if (device["spaceInfoId"].dump() == wanted)
            return &device;
    return nullptr;
}

Json PortalGames::Devices(const Json& arguments)
{
    Json found = Json::array();
    for (const Json& device : m_devices)
        if (Contains(arguments.value("gameTypeList", Json()), device["gameType"]) &&
            (!arguments.contains("spaceStatus") || arguments["spaceStatus"] == device["spaceStatus"]))
            found.push_back(device);
    return found;
}

Json PortalGames::Device(const Json& arguments)
{
    const Json* device = Find(arguments["spaceInfoId"]);
    return device ? *device : Json();
}

Json PortalGames::DeviceOnServer(const Json& arguments)
{
    for (const Json& device : m_devices)
        if (device["spaceStatus"] == 1 && device.value("gameServerId", Json()) == arguments["gameServerId"])
            return device;
    return nullptr;
}

Json PortalGames::Stop(const Json& arguments)
{
    Json* device = Find(arguments["spaceInfoId"]);
    if (!device)
        return nullptr;
    (*device)["spaceStatus"] = 0;
    return *device;
}

Json PortalGames::Rename(const Json& arguments)
{
    Json* device = Find(arguments["spaceInfoId"]);
    if (!device)
        return nullptr;
    (*device)["spaceName"] = arguments["spaceName"];
    return *device;
}

Json PortalGames::Merge(const Json& arguments)
{
    const auto secondsLeft = [](const Json& device) {
        tm end{};
        strptime(device["expireTime"].get<std::string>().c_str(), "%Y-%m-%d %H:%M:%S", &end);
        end.tm_isdst = -1;
        return int64_t(std::mktime(&end) - std::time(nullptr));
    };
    Json* target = Find(arguments["targetSpaceInfoId"]);
    if (!target)
        return nullptr;
    int64_t sum = secondsLeft(*target);
    for (const Json& id : arguments["sourceSpaceInfoIds"])
        if (const Json* source = Find(id))
            sum += secondsLeft(*source);
    (*target)["expireTime"] = TimeText(sum / Hour * Hour);
    std::erase_if(m_devices.get_ref<Json::array_t&>(), [&](const Json& device) {
        return Contains(arguments["sourceSpaceInfoIds"], device["spaceInfoId"]);
    });
    return nullptr;
}

Json PortalGames::Newcomer(const Json&)
{
    AddDevice("新人体验", 0, 24);
    return true;
}

Json PortalGames::Expired(const Json&)
{
    return Json::array({{{"spaceInfoId", 700},
                         {"spaceName", "旧灯"},
                         {"startTime", TimeText(-40 * 24 * Hour)},
                         {"expireTime", TimeText(-10 * 24 * Hour)}}});
}

Json PortalGames::History(const Json& arguments)
{
    constexpr int Runs = 26, PageSize = 20;
    Json runs = Json::array();
    const int first = (arguments.value("pageNum", 1) - 1) * PageSize;
    for (int i = first; i < std::min(Runs, first + PageSize); ++i)
        runs.push_back({{"gameName", "浮灯·初渡版"},
                        {"gameServerName", Servers[i % 4]},
                        {"gameType", 2},
                        {"onHookStartTime", TimeText(-(i + 1) * 9 * Hour)},
                        {"onHookEndTime", TimeText(-(i + 1) * 9 * Hour + 4 * Hour)},
                        {"rptStatsStatus", i % 5 == 3 ? 0 : i % 5 == 4 ? 2 : 1},
                        {"spaceResourceId", 9000 + i},
                        {"traceId", fmt::format("run-{}", i)}});
    return runs;
}

// The user's device that plays is in a bad place.
Json PortalGames::WithoutGain(const Json&)
{
    Json found = Json::array();
    for (const Json& device : m_devices)
        if (device["spaceStatus"] == 1 && !device.contains("isReported"))
            found.push_back(device);
    return found;
}

Json PortalGames::SwitchReportOff(const Json& arguments)
{
    if (Json* device = Find(arguments["spaceInfoId"]))
        (*device)["isReported"] = true;
    return nullptr;
}

// An event a second, newest first.
Json PortalGames::Reports(const Json& arguments)
{
    constexpr int64_t Nanoseconds = 1'000'000'000, AtFirst = 14;
    const int64_t now = std::time(nullptr);
    const int64_t last = arguments.value("lastReportKey", int64_t(0)) / Nanoseconds;
    Json events = Json::array();
    for (int64_t second = now; second > std::max(last, now - AtFirst); --second)
        events.push_back(Event(second));
    return {{"map", "晚汀野"},
            {"x", 63},
            {"y", 40 + now % 20},
            {"playerName", "小棠"},
            {"eventList", events},
            {"roleAttr",
             {{"level", 32}, {"jobName", "战士"}, {"reinLevel", 0}, {"exp", now % 100000}, {"hp", 1860}, {"mp", 420},
              {"bagWeight", 88}, {"equipWeight", 120}, {"brawn", 96}}},
            {"currencyAttr",
             {{"gold", 30120 + now % 1000}, {"bindGold", 5000}, {"ingot", 12}, {"bindIngot", 30}, {"integral", 210}, {"warehouseGold", 0}}}};
}

} // namespace sample
