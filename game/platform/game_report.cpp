#include "game/platform/game_report.h"

#include "common/cipher_keys.h"
#include "common/digest.h"
#include "common/json.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/gui/ui_manager.h"
#include "game/net/http_client_manager.h"
#include "game/platform/platform_sdk.h"
#include "game/platform/urls_manager.h"
#include "game/resources/bundle_module.h"
#include "game/session/cloud_config.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/session/launcher_shared_data.h"
#include "game/session/server_list.h"
#include "game/util/device_utility.h"

#include "engine/core/clock.h"
#include "engine/core/random.h"

namespace {

constexpr int kReportEvery = 300; // seconds
constexpr int kLookEvery = 600;   // frames

// What each launcher wants. Others get nothing.
struct Launcher {
    LAUNCHER_TYPE type;
    URL_TYPE service;
    const char *path, *playTimePath;
    int playType; // of reports about logins and the time of play
};
constexpr Launcher kLaunchers[] = {
    {LAUNCHER_TYPE_MV, URL_TYPE::GAME_BOX_REPORT, "/api/boxUser/mervoltReport", "/api/app/gameBox/report/v2/timeReport",
     7},
    {LAUNCHER_TYPE_KWZ, URL_TYPE::GAME_REPORT, "/smallTarget/report", "/smallTarget/gameData/v2/timeReport", 5},
    {LAUNCHER_TYPE_KWZ_JVQ, URL_TYPE::GAME_REPORT, "/smallTarget/report", "/smallTarget/gameData/v2/timeReport", 5},
};

const Launcher* CurrentLauncher()
{
    for (const Launcher& launcher : kLaunchers)
        if (launcher.type == GameStatus::Instance().m_LauncherType)
            return &launcher;
    return nullptr;
}

uint32_t Number(std::string_view text)
{
    return common::WholeNumber<uint32_t>(text).value_or(0);
}

std::string Milliseconds()
{
    return std::to_string(engine::Clock::UtcMilliseconds());
}

int64_t Seconds()
{
    return engine::Clock::UtcMilliseconds() / 1000;
}

std::string DeviceId()
{
    const std::string& uuid = PlatformSDK::Instance().GetUUID();
    return uuid.empty() ? "0" : uuid;
}

std::string Sign(const char* key, std::initializer_list<std::string_view> values)
{
    std::string text = common::CipherKeys::Get(key);
    for (const std::string_view value : values)
        text += value;
    return common::Md5Hex(text);
}

void Post(const std::string& url, const std::string& body, const std::string& tag, HttpUtility::Headers headers = {})
{
    if (!body.empty())
        headers["Content-Type"] = "application/json;charset=utf-8";
    HttpClientManager::Instance().Post(
        url, body, tag, headers,
        [](int, const std::string& sent, const std::string&, const std::optional<std::string>& reply) {
            CDebug::Log("game report receive data = {0} ({1})", reply.value_or(""), sent);
        });
}

} // namespace

static const bool s_reports = UIManager::FrameSteps[UIManager::UsageReport].Fill([] {
    GameReport::Instance().Update();
}) && BundleModule::SendResError.Fill([](const std::string& bundle, const std::string& path, const std::string& url) {
    GameReport::Instance().ReportResError(bundle, path, url);
});

// ---- Who started the game

GameReport::GameReport() : m_ReportUserUniqueId(std::to_string(Seconds())), m_LastDay(GetDay())
{
    struct Tag {
        std::string_view tag;
        LAUNCHER_TYPE type;
    };
    constexpr Tag kTags[] = {{"rjwmpoint", LAUNCHER_TYPE_FERN},
                             {"mv", LAUNCHER_TYPE_MV},
                             {"qvx", LAUNCHER_TYPE_KWZ},
                             {"jvq", LAUNCHER_TYPE_KWZ_JVQ},
                             {"cloud", LAUNCHER_TYPE_CLOUD}};
    const std::string point = PlatformSDK::Instance().GetRjPoint();
    LAUNCHER_TYPE& type = GameStatus::Instance().m_LauncherType;
    if (!point.empty()) {
        const std::vector<std::string_view> parts = common::Split(point, '|');
        type = LAUNCHER_TYPE_NORMAL;
        for (const auto& [tag, itsType] : kTags)
            if (parts[0] == tag)
                type = itsType;
        for (size_t i = 1; i < parts.size(); ++i)
            if (const std::vector<std::string_view> pair = common::Split(parts[i], ':'); pair.size() > 1)
                m_RjPointMap[std::string(pair[0])] = pair[1];
    }
    m_RjPointMap["app_type"] = point.empty() ? "0" : std::to_string(int(type));
    const auto orSite = [this](const char* key, const char* site) {
        if (std::string& value = m_RjPointMap[key]; value.empty())
            value = ServerList::Site(site).empty() ? "0" : ServerList::Site(site);
    };
    orSite("zoz_agent_id", "m_AgentID");
    orSite("zoz_gid", "m_GroupID");
    CDebug::Log("rjPoint = {0} launcherType = {1} ", point, int(type));
}

std::string GameReport::RjPointValue(std::string_view key) const
{
    const auto found = m_RjPointMap.find(key);
    return found == m_RjPointMap.end() ? "0" : found->second;
}

void GameReport::SetUserId(uint32_t userId)
{
    if (m_UserId != 0 && m_UserId != userId)
        m_ReportTimeCount = 0;
    m_UserId = userId;
}

bool GameReport::CanReport() const
{
    return CurrentLauncher() != nullptr;
}

int GameReport::GetDay()
{
    return int(Seconds() / 86400);
}

// ---- Events

OrderedJson GameReport::Head() const
{
    return {{"gameAgentId", Number(ServerList::Site("m_AgentID"))},
            {"gameGroupId", Number(ServerList::Site("m_GroupID"))},
            {"serverId", Number(ServerList::Site("m_AreaID"))},
            {"tid", Number(ServerList::Site("m_PromoterID"))},
            {"subpackageid", Number(ServerList::Site("m_SubPackageId"))},
            {"appType", Number(RjPointValue("app_type"))},
            {"agentId", Number(RjPointValue("zoz_agent_id"))},
            {"groupId", Number(RjPointValue("zoz_gid"))}};
}

std::string GameReport::EventBody(int type, int subType, const OrderedJson& represent) const
{
    const std::string now = Milliseconds(), device = DeviceId(), trace = RjPointValue("trace_id");
    OrderedJson body = Head();
    body["traceId"] = Number(trace);
    body["appVersion"] = RjPointValue("version");
    body["clientType"] = "1";
    body["clientSubtype"] = "";
    body["deviceId"] = device;
    body["platformUserId"] = m_UserId;
    body["type"] = type;
    body["sonType"] = subType;
    body["subType"] = subType;
    body["unixtime"] = now;
    if (const Launcher* launcher = CurrentLauncher(); launcher && launcher->type == LAUNCHER_TYPE_MV) {
        body["mvId"] = Number(RjPointValue("mvId"));
        body["sign"] = Sign("box_report.key", {now, std::to_string(type), std::to_string(subType), trace, device});
    } else if (launcher) {
        body["sign"] = Sign("report.key", {now});
    }
    body["represent"] = represent.dump();
    return body.dump();
}

void GameReport::SendEvent(int type, int subType, const OrderedJson& represent, const std::string& tag) const
{
    if (const Launcher* launcher = CurrentLauncher())
        Post(UrlsManager::Instance().GetUrlByUrlType(launcher->service) + launcher->path,
             EventBody(type, subType, represent), tag);
}

void GameReport::ReportLogin()
{
    if (const Launcher* launcher = CurrentLauncher())
        SendEvent(launcher->playType, 1, {{"userId", m_UserId}}, "reportLogin");
}

void GameReport::ReportRegister(const std::string& userId, const std::string& account)
{
    const Launcher* launcher = CurrentLauncher();
    if (!launcher || launcher->service != URL_TYPE::GAME_REPORT)
        return;
    SendEvent(5, 0, {{"userId", Number(userId)}}, "reportRegister");

    const std::string agent = RjPointValue("zoz_agent_id"), group = RjPointValue("zoz_gid"), tid = RjPointValue("tid");
    const int64_t now = Seconds();
    const std::string sign =
        common::Md5Hex(agent + group + tid + common::CipherKeys::Get("report.key") + std::to_string(now));
    const OrderedJson body = {{"platformUsrId", Number(userId)},
                              {"gid", group},
                              {"tid", tid},
                              {"cellphone", ""},
                              {"mainAgentId", agent},
                              {"mainAgentName", ""},
                              {"nickName", ""},
                              {"userName", account},
                              {"deviceId", DeviceId()},
                              {"clientType", "1"},
                              {"unixtime", now},
                              {"sign", sign}};
    Post(UrlsManager::Instance().GetUrlByUrlType(URL_TYPE::GAME_REPORT) + "/smallTarget/addUserInGameMsg", body.dump(),
         "addUserInGameMsgPath");
}

void GameReport::ReportPay(uint32_t money, uint32_t source, std::string_view orderNo)
{
    const std::string now = std::to_string(Seconds()), appType = RjPointValue("app_type");
    const std::string url = fmt::format(
        "{}/index.do?mod=order&act=report&PayOperatorID={}&PayGroupID={}&PayGameServerID={}&PayMoney={}&PaySource={}"
        "&GroupID={}&OperatorID={}&TID={}&NTID={}&GroupQvxType={:d}&AppVersion={}&OrderID={}&unixtime={}&sign={}"
        "&Remark={}|{}",
        UrlsManager::Instance().GetUrlByUrlType(URL_TYPE::REPORT_PAY), Number(ServerList::Site("m_AgentID")),
        Number(ServerList::Site("m_GroupID")), Number(ServerList::Site("m_AreaID")), money, source,
        RjPointValue("zoz_gid"), RjPointValue("zoz_agent_id"), ServerList::Site("m_PromoterID"),
        ServerList::Site("m_SubPackageId"), appType == "3" || appType == "4", PlatformSDK::Instance().GetAppVersion(),
        orderNo, now, common::Md5HexUpper(now + common::CipherKeys::Get("box_report.key")), m_UserId,
        PlatformSDK::Instance().GetUUID());
    Post(url, "", "reportPay");
}

// ---- The time of play

std::string GameReport::PlayTimeBody() const
{
    const Launcher* launcher = CurrentLauncher();
    const bool isBox = launcher && launcher->type == LAUNCHER_TYPE_MV;
    const int type = launcher ? launcher->playType : 0, subType = launcher ? 2 : 0;
    const std::string now = Milliseconds(), device = DeviceId(), trace = RjPointValue("trace_id");
    OrderedJson body = Head();
    body["unixtime"] = now;
    body["sign"] = Sign("report.key", {now, std::to_string(type), std::to_string(subType), trace, device});
    body["traceId"] = trace;
    body["appVersion"] = RjPointValue("version");
    body["clientType"] = "1";
    body["clientSubtype"] = "";
    body["deviceId"] = device;
    body["platformUserId"] = m_UserId;
    body["type"] = type;
    body["subType"] = subType;
    body["represent"] =
        OrderedJson{{"userId", m_UserId}, {"uuid", m_ReportUserUniqueId}, {"count", m_ReportTimeCount}}.dump();
    if (isBox) {
        body["advertId"] = RjPointValue("advertId");
        body["mvId"] = RjPointValue("mvId");
        body["userId"] = m_UserId;
    }
    return body.dump();
}

GameReport::GameReportData GameReport::GetGameTimeSendReportData() const
{
    const Launcher* launcher = CurrentLauncher();
    return {launcher ? UrlsManager::Instance().GetUrlByUrlType(launcher->service) + launcher->playTimePath : "",
            PlayTimeBody()};
}

GameReport::GameReportData GameReport::GetStartSendReportData() const
{
    const Launcher* launcher = CurrentLauncher();
    return {launcher ? UrlsManager::Instance().GetUrlByUrlType(launcher->service) + launcher->path : "",
            EventBody(0, 0, {{"userId", m_UserId}, {"uuid", m_ReportUserUniqueId}})};
}

void GameReport::ReportUserPlayTime()
{
    if (!CanReport())
        return;
    const GameReportData report = GetGameTimeSendReportData();
    Post(report.url, report.data, "reportUserPlayTime");
    PlanNextDayStart(m_LastDay);
}

void GameReport::PlanNextDayStart(int& lastDay)
{
    if (const int day = GetDay(); std::exchange(lastDay, day) != day) {
        m_NextDayStartDelay = 60000 + uint32_t(engine::Random::Int(0, 1799999));
        m_NextDayStartFrom = TimerManager::Instance().g_curTime;
        m_hasNextDayStart = true;
        CDebug::Log("report start app time = {0}", m_NextDayStartDelay / 60000);
    }
}

bool GameReport::IsNextDayStartDue()
{
    const bool isDue =
        m_hasNextDayStart && TimerManager::Instance().g_curTime - m_NextDayStartFrom >= m_NextDayStartDelay;
    m_hasNextDayStart &= !isDue;
    return isDue;
}

// What the phone prepared goes on from here, with the time and signature of now.
static void SendPrepared(const CloudGameConfig::Report& report, const std::string& tag, int launcher)
{
    if (report.url.empty())
        return;
    OrderedJson body = *report.data;
    const std::string now = Milliseconds();
    const auto text = [&](const char* name) {
        const OrderedJson value = body.value(name, OrderedJson());
        return value.is_string() ? value.get<std::string>() : value.is_null() ? "" : value.dump();
    };
    body["represent"] = body["represent"].dump();
    body["unixtime"] = now;
    if (tag == "reportUserPlayTime" || launcher == LAUNCHER_TYPE_MV)
        body["sign"] = Sign(tag == "reportUserPlayTime" ? "report.key" : "box_report.key",
                            {now, text("type"), text("subType"), text("traceId"), text("deviceId")});
    else if (launcher == LAUNCHER_TYPE_KWZ || launcher == LAUNCHER_TYPE_KWZ_JVQ)
        body["sign"] = Sign("report.key", {now});
    Post(report.url, body.dump(), tag);
}

void GameReport::UpdateOnCloud()
{
    CloudGameConfig* const config = CloudConfig::Instance().GetCloudConfigPtr();
    if (!config || config->day == 0 || ++m_SystemTickCount < kLookEvery)
        return;
    m_SystemTickCount = 0;
    if (const int64_t now = Seconds(); config->gametime.data && now > m_ReportTimeTick + kReportEvery) {
        m_ReportTimeTick = now;
        (*config->gametime.data)["represent"]["count"] = m_ReportTimeCount++;
        SendPrepared(config->gametime, "reportUserPlayTime", config->launcher_type);
        PlanNextDayStart(config->day);
    }
    if (config->start.data && IsNextDayStartDue())
        SendPrepared(config->start, "reportStartApp", config->launcher_type);
}

void GameReport::Update()
{
    if (CloudMode::CloudClient)
        return UpdateOnCloud();
    if (++m_SystemTickCount < kLookEvery)
        return;
    m_SystemTickCount = 0;
    if (const int64_t now = Seconds(); now > m_ReportTimeTick + kReportEvery) {
        m_ReportTimeTick = now;
        ReportUserPlayTime();
        ++m_ReportTimeCount;
    }
    if (IsNextDayStartDue())
        SendEvent(0, 0, {{"userId", m_UserId}, {"uuid", m_ReportUserUniqueId}}, "reportStartApp");
}

// ---- What fails

void GameReport::SendMonitorReport(int type, int subType, const OrderedJson& content, const std::string& tag) const
{
    const std::string& device = PlatformSDK::Instance().GetUUID();
    const OrderedJson body = {{"apiVersion", 1},
                              {"appVersion", PlatformSDK::Instance().GetAppVersion()},
                              {"channel", 0},
                              {"content", content.dump(-1, ' ', false, OrderedJson::error_handler_t::replace)},
                              {"deviceId", device},
                              {"gameAgentId", Number(ServerList::Site("m_AgentID"))},
                              {"gameGroupId", Number(ServerList::Site("m_GroupID"))},
                              {"gameServerId", Number(ServerList::Site("m_AreaID"))},
                              {"groupId", Number(ServerList::Site("m_GroupID"))},
                              {"tid", Number(ServerList::Site("m_PromoterID"))},
                              {"subpackageid", Number(ServerList::Site("m_SubPackageId"))},
                              {"level", "ERROR"},
                              {"pageName", "game"},
                              {"traceId", device},
                              {"type", type},
                              {"subType", subType}};
    Post(UrlsManager::Instance().GetUrlByUrlType(URL_TYPE::MONITOR) + "/api/telegrafLog/writeGameGateway", body.dump(),
         tag, {{"sign", Sign("monitor.key", {DeviceUtility::GetNowTime("%Y%m%d%H%M")})}});
}

void GameReport::ReportWebSiteError(const std::string& ip, const std::string& port, const std::string& message,
                                    int protocolId, const std::string& request)
{
    SendMonitorReport(
        0, 100, {{"ip", ip}, {"port", port}, {"msg", message}, {"protocolId", protocolId}, {"requestParam", request}},
        "reportWebSiteError");
}

void GameReport::ReportResError(const std::string& bundle, const std::string& path, const std::string& address)
{
    OrderedJson content = {{"imageId", bundle}, {"filePath", path}, {"downloadUrl", address}};
    const bool isUsers = path.find("userresource") != path.npos;
    if (isUsers)
        content["userResourceId"] = LauncherSharedData::Instance().userResourceId;
    SendMonitorReport(1, isUsers ? 100 : 101, content, "reportResError");
}
