// The users' cloud devices, which play on by themselves.
#include "sample/server/portal_features.h"

#include <fmt/format.h>

#include <ctime>

namespace sample {
namespace {

using nlohmann::json;

constexpr int kHour = 3600;
constexpr const char* kServers[] = {"浮灯一区", "浮灯二区", "苇桥一区", "晚汀一区"};
constexpr int kFirstServer = 71;

int64_t SecondsUntil(const std::string& time)
{
    tm end{};
    strptime(time.c_str(), "%Y-%m-%d %H:%M:%S", &end);
    end.tm_isdst = -1;
    return int64_t(std::mktime(&end) - std::time(nullptr));
}

int64_t SecondsLeft(const json& device)
{
    return SecondsUntil(device["expireTime"]);
}

// ---- What is kept

void Keep(const PortalCall& call, const json& device)
{
    call.store.Put("device", call.user, device["spaceInfoId"].dump(), device);
}

json Make(int id, const std::string& name, int gameType, int hours)
{
    return {{"spaceInfoId", id},
            {"spaceName", name},
            {"gameType", gameType},
            {"spaceStatus", 0},
            {"startNum", 1},
            {"canRenew", true},
            {"canUpgrade", 0},
            {"purchaseType", 1},
            {"spaceResourceId", id + 9000},
            {"startTime", TimeText(-24 * kHour)},
            {"expireTime", TimeText(int64_t(hours) * kHour)},
            {"gameGroupId", 11},
            {"traceId", fmt::format("run-{}", id)}};
}

// Who has a past has three, of which one plays.
json All(const PortalCall& call)
{
    json devices = json::array();
    if (call.user.empty())
        return devices;
    if (HasPast(call.user) && call.store.Get("seen", call.user, "device").is_null()) {
        call.store.Put("seen", call.user, "device", true);
        Keep(call, Make(801, "灯河一号", 2, 72));
        json unused = Make(802, "灯河二号", 2, 50);
        unused.update({{"startNum", 0}, {"canUpgrade", 1}});
        Keep(call, unused);
        json playing = Make(803, "守夜灯", 0, 20);
        playing.update({{"spaceStatus", 1},
                        {"gameServerId", kFirstServer + 1},
                        {"gameServerName", kServers[1]},
                        {"gameName", "浮灯·双人版"},
                        {"roleName", "小棠"},
                        {"onHookStartTime", TimeText(-5 * kHour)}});
        Keep(call, playing);
    }
    for (auto& [key, device] : call.store.All("device", call.user))
        if (SecondsLeft(device) > 0) {
            if (call.shared.contains("oemUrl"))
                device["oemUrl"] = call.shared["oemUrl"]; // the list with its game's server
            devices.push_back(std::move(device));
        }
    return devices;
}

// None when the user has no such device.
json Wanted(const PortalCall& call, const char* argument = "spaceInfoId")
{
    All(call);
    return call.store.Get("device", call.user, call.Text(argument));
}

bool Contains(const json& list, const json& value)
{
    return !list.is_array() || std::find(list.begin(), list.end(), value) != list.end();
}

// ---- What is asked

json Devices(const PortalCall& call)
{
    json found = json::array();
    for (const json& device : All(call))
        if (Contains(call.arguments.value("gameTypeList", json()), device["gameType"]) &&
            (!call.arguments.contains("spaceStatus") || call.arguments["spaceStatus"] == device["spaceStatus"]))
            found.push_back(device);
    return found;
}

json Device(const PortalCall& call)
{
    return Wanted(call);
}

json PlayingOn(const PortalCall& call, const json& serverId)
{
    for (const json& device : All(call))
        if (device["spaceStatus"] == 1 && device.value("gameServerId", json()) == serverId)
            return device;
    return nullptr;
}

json DeviceOnServer(const PortalCall& call)
{
    return PlayingOn(call, call.arguments.value("gameServerId", json()));
}

json Change(const PortalCall& call, const char* field, const json& value)
{
    json device = Wanted(call);
    if (device.is_null())
        return nullptr;
    device[field] = value;
    Keep(call, device);
    return device;
}

json Stop(const PortalCall& call)
{
    return Change(call, "spaceStatus", 0);
}

json Rename(const PortalCall& call)
{
    return Change(call, "spaceName", call.arguments.value("spaceName", ""));
}

json SwitchReportOff(const PortalCall& call)
{
    Change(call, "isReported", true);
    return nullptr;
}

// As the user saw them, which is at most the page's two minutes ago. One that is gone was merged already.
json Merge(const PortalCall& call)
{
    constexpr int64_t kLongest = 180;
    const int64_t ago = std::clamp<int64_t>(-SecondsUntil(call.Text("snapshotTime")), 0, kLongest);
    json target = Wanted(call, "targetSpaceInfoId");
    call.store.Together([&] {
        int64_t sum = 0;
        const auto take = [&](const std::string& id) {
            const json device = call.store.Get("device", call.user, id);
            if (target.is_null() || device.is_null() || device["spaceStatus"] != 0 ||
                device["gameType"] != target["gameType"])
                throw PortalRefusal{"云设备有变化，请重新选择"};
            sum += SecondsLeft(device) + ago;
            call.store.Remove("device", call.user, id);
        };
        for (const json& id : call.arguments.value("sourceSpaceInfoIds", json::array()))
            take(id.dump());
        take(call.Text("targetSpaceInfoId"));
        target["expireTime"] = TimeText(sum / kHour * kHour);
        Keep(call, target);
    });
    return nullptr;
}

int NewId(const PortalCall& call)
{
    int last = 800;
    for (const json& device : All(call))
        last = std::max(last, device["spaceInfoId"].get<int>());
    return last + 1;
}

json HasBought(const PortalCall& call)
{
    return HasPast(call.user) || !call.store.All("device", call.user).empty();
}

json Newcomer(const PortalCall& call)
{
    if (!call.store.Get("seen", call.user, "newcomer").is_null())
        throw PortalRefusal{"您已领取过体验卡"};
    call.store.Put("seen", call.user, "newcomer", true);
    Keep(call, Make(NewId(call), "新人体验", 0, 24));
    return true;
}

json Expired(const PortalCall& call)
{
    if (!HasPast(call.user))
        return json::array();
    return json::array({{{"spaceInfoId", 700},
                         {"spaceName", "旧灯"},
                         {"startTime", TimeText(-40 * 24 * kHour)},
                         {"expireTime", TimeText(-10 * 24 * kHour)}}});
}

json History(const PortalCall& call)
{
    constexpr int kRuns = 26, kPageSize = 20;
    json runs = json::array();
    if (!HasPast(call.user))
        return runs;
    const int first = (std::clamp(call.arguments.value("pageNum", 1), 1, kRuns) - 1) * kPageSize;
    for (int i = first; i < std::min(kRuns, first + kPageSize); ++i)
        runs.push_back({{"gameName", "浮灯·初渡版"},
                        {"gameServerName", kServers[i % 4]},
                        {"gameType", 2},
                        {"onHookStartTime", TimeText(-(i + 1) * 9 * kHour)},
                        {"onHookEndTime", TimeText(-(i + 1) * 9 * kHour + 4 * kHour)},
                        {"rptStatsStatus", i % 5 == 3   ? 0
                                           : i % 5 == 4 ? 2
                                                        : 1},
                        {"spaceResourceId", 9000 + i},
                        {"traceId", fmt::format("run-{}", i)}});
    return runs;
}

// The one that plays stands in a bad place.
json WithoutGain(const PortalCall& call)
{
    json found = json::array();
    for (const json& device : All(call))
        if (device["spaceStatus"] == 1 && !device.contains("isReported"))
            found.push_back(device);
    return found;
}

// One of the things that happen to a role in the fields.
json Event(int64_t second)
{
    json event{{"priority", second % 9 == 0 ? 5 : 1}, {"primaryKey", second * 1'000'000'000}};
    const time_t at = time_t(second);
    char clock[16];
    std::strftime(clock, sizeof clock, "%H:%M:%S", std::localtime(&at));
    event["time"] = clock;
    const json place{"63", std::to_string(40 + second % 20)};
    switch (second % 5) {
    case 0:
        event.update({{"eventType", 1},
                      {"eventName", "击杀"},
                      {"eventDesc", "赶走了$creature$，在$location$"},
                      {"eventVar", {{"creature", {"泥壳蟹"}}, {"location", place}}}});
        break;
    case 1:
        event.update(
            {{"eventType", 2},
             {"eventId", 7},
             {"eventName", "战利品"},
             {"eventDesc", "gain"},
             {"eventVar", {{"total", {"3"}}, {"coin", {"48"}}, {"items", {"红莲汁", "蟹壳"}}, {"location", place}}}});
        break;
    case 2:
        event.update({{"eventType", 3}, {"eventName", "移动"}, {"eventDesc", "沿着灯河走到了晚汀野"}});
        break;
    case 3:
        event.update({{"eventType", 2},
                      {"eventId", second % 30 == 3 ? 3 : 8},
                      {"eventName", "提醒"},
                      {"eventDesc", "生命不足，已使用$item$"},
                      {"eventVar", {{"item", {"红莲汁"}}, {"total", {"1"}}, {"items", {"蛾粉"}}}}});
        break;
    default:
        event.update({{"eventType", 1},
                      {"eventName", "技能"},
                      {"eventDesc", "使用了$skill$"},
                      {"eventVar", {{"skill", {"攻心斩", "萤弹"}}}}});
    }
    return event;
}

// Alerts come by the messenger, once the account is bound there and follows the service, which takes a moment.
json AlertState(const PortalCall& call)
{
    constexpr int kMoment = 5;
    const json since = call.store.Get("alerts", call.user, "bound");
    return {{"bindStatus", int(!since.is_null())},
            {"subscribe", int(!since.is_null() && std::time(nullptr) - since.get<int64_t>() > kMoment)}};
}

json BindAlerts(const PortalCall& call)
{
    if (!call.user.empty())
        call.store.Put("alerts", call.user, "bound", int64_t(std::time(nullptr)));
    return true;
}

// An event a second, newest first.
json Reports(const PortalCall& call)
{
    constexpr int64_t kNanoseconds = 1'000'000'000, kAtFirst = 14;
    const int64_t now = std::time(nullptr);
    const int64_t last = call.arguments.value("lastReportKey", int64_t(0)) / kNanoseconds;
    json events = json::array();
    for (int64_t second = now; second > std::max(last, now - kAtFirst); --second)
        events.push_back(Event(second));
    return {{"map", "晚汀野"},
            {"x", 63},
            {"y", 40 + now % 20},
            {"playerName", "小棠"},
            {"eventList", events},
            {"roleAttr",
             {{"level", 32},
              {"jobName", "战士"},
              {"reinLevel", 0},
              {"exp", now % 100000},
              {"hp", 1860},
              {"mp", 420},
              {"bagWeight", 88},
              {"equipWeight", 120},
              {"brawn", 96}}},
            {"currencyAttr",
             {{"gold", 30120 + now % 1000},
              {"bindGold", 5000},
              {"ingot", 12},
              {"bindIngot", 30},
              {"integral", 210},
              {"warehouseGold", 0}}}};
}

} // namespace

void GiveDevice(WorldStore& store, const std::string& user, int id, int gameType, int days)
{
    const json none;
    const PortalCall call{none, user, none, none, store};
    if (id == 0) {
        const int made = NewId(call);
        Keep(call, Make(made, fmt::format("渡灯 {}", made), gameType, days * 24));
        return;
    }
    json device = store.Get("device", user, std::to_string(id));
    if (device.is_null())
        throw PortalRefusal{"该设备不存在"};
    if (gameType >= 0)
        device["gameType"] = gameType;
    if (gameType == 0)
        device["canUpgrade"] = 0; // it plays everything now
    device["expireTime"] = TimeText(std::max<int64_t>(0, SecondsLeft(device)) + int64_t(days) * 24 * kHour);
    Keep(call, device);
}

bool IsOnCloud(const PortalCall& call, const json& serverId)
{
    return !PlayingOn(call, serverId).is_null();
}

size_t CountDevices(const PortalCall& call)
{
    return All(call).size();
}

std::span<const PortalRow> DeviceRows()
{
    static constexpr PortalRow kRows[]{
        {"/qvxApp/space/queryList", Devices},
        {"/qvxApp/space/queryBriefList", Devices},
        {"/qvxApp/space/getById", Device},
        {"/qvxApp/space/getByGameServer", DeviceOnServer},
        {"/qvxApp/space/stop", Stop},
        {"/qvxApp/space/update", Rename},
        {"/qvxApp/space/merge", Merge},
        {"/qvxApp/space/havePurchasedSpace", HasBought},
        {"/qvxApp/space/newUserReceive", Newcomer},
        {"/qvxApp/space/myExpiredList", Expired},
        {"/qvxApp/space/queryHistoryList", History},
        {"/qvxApp/space/playerReport/queryNoChange", WithoutGain},
        {"/qvxApp/space/playerReport/checkSwitch", SwitchReportOff},
        {"/qvxApp/space/playerReport/V2/list", Reports},
        {"/qvx/app/wx/getWxStatus", AlertState},
        {"/qvx/app/wx/bind", BindAlerts},
    };
    return kRows;
}

} // namespace sample
