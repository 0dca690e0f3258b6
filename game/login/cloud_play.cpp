#include "game/login/cloud_play.h"

#include "common/digest.h"
#include "common/encoding.h"
#include "common/json.h"
#include "game/base/debug.h"
#include "game/data/map_tables.h"
#include "game/login/leave_game.h"
#include "game/net/http_client_manager.h"
#include "game/platform/cloud_settings.h"
#include "game/platform/platform_sdk.h"
#include "game/player/player_self.h"
#include "game/scene/game_scene_manager.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"
#include "game/util/values/json_extension.h"

namespace {

void ShowView(bool hasBack, const std::string& text)
{
    PlatformSDK::Call("showStartCloudGameView", {hasBack, text});
}

void ShowResult(const std::string& text)
{
    PlatformSDK::Call("showCloudGameResultMessage", {text});
}

struct Answer {
    nlohmann::json object; // discarded when the text isn't JSON
    std::string fault;

    static Answer Read(const char* what, const std::optional<std::string>& data)
    {
        const std::string text = common::DecodeUnknown(data.value_or(""));
        CDebug::Log("{} Data = {}", what, text);
        if (text.empty())
            return {};
        try {
            return {nlohmann::json::parse(text), ""};
        } catch (const nlohmann::json::exception& error) {
            return {{}, fmt::format("Json parse error. {}", error.what())};
        }
    }
    bool Has(const char* member) const { return object.is_object() && object.contains(member); }
    std::string Text(const char* member) const
    {
        return JsonExtension::AsString(object.value(member, nlohmann::json()));
    }
    bool Flag(const char* member) const { return object.value(member, nlohmann::json()) == true; }
};

// ---- Before: whether the server can be played there

void CheckServer()
{
    constexpr int kRefused = 107;
    const nlohmann::json body = {{"gameServerId", ServerList::Site("m_AreaID")}};
    HttpClientManager::Instance().Post(
        PlatformSDK::CallText("getCloudGameUrl") + "/qvxApp/space/gameServer/check", body.dump(),
        "checkServerSupportCloudGame", {{"Content-Type", "application/json"}},
        [](int, const std::string&, const std::string&, const std::optional<std::string>& data) {
            const Answer answer = Answer::Read("checkServerSupportCloudGame", data);
            if (!answer.fault.empty())
                return ShowView(false, answer.fault);
            const bool isRefused = answer.Has("status") && !answer.Flag("status") && answer.Has("msg") &&
                                   JsonExtension::AsInt(answer.object.value("code", nlohmann::json())) == kRefused;
            isRefused ? ShowView(true, answer.Text("msg")) : ShowView(false, "当前已开启自动战斗，确认开始云挂机吗？");
        },
        AskedBy(Owner::Role));
}

void OnIcon()
{
    const PlayerSelf* const player = PlayerSelf::Get();
    const MapDB* const map = player ? MapDBMgr::Instance().GetByKeyName(Managers::Scene()->GetMapKeyName()) : nullptr;
    if (!map)
        return;
    if (map->ForbidCloud)
        ShowView(true, "当前地图不支持云挂机自动战斗，开始云挂机后，将仅保持原地在线状态，确认开始云挂机吗？");
    else if (player->Auto.IsAutoAttac())
        CheckServer();
    else
        ShowView(true, "当前未开启自动战斗，开始云挂机后，将仅保持原地在线状态，确认开始云挂机吗？");
}

// ---- The start

void OnStarted(const std::optional<std::string>& data)
{
    const Answer answer = Answer::Read("StartCloudGame", data);
    if (!answer.fault.empty())
        return ShowResult(answer.fault);
    if (!answer.object.is_object())
        return ShowResult("系统繁忙，请稍后再试");
    if (!answer.Has("status") || !answer.Has("entity"))
        return ShowResult("数据异常，status或者entity不存在");
    if (!answer.Flag("status"))
        return ShowResult(answer.Has("msg") ? answer.Text("msg") : "数据异常，msg不存在");
    const nlohmann::json& entity = answer.object["entity"];
    ShowResult(JsonExtension::IsMember(entity, "startMessage") ? JsonExtension::AsString(entity["startMessage"])
                                                               : "挂机成功");
    GameStatus::Instance().m_IsSendExitGame = false; // the role stays, for the device
    LeaveGame::DoQuiteGame();
}

std::string GameConfig()
{
    const GameStatus& status = GameStatus::Instance();
    const std::string data = MakeCloudGameConfig();
    const OrderedJson config = {{"content",
                                 {{"data", data},
                                  {"type", "json"},
                                  {"raw_size", common::Utf16Length(data)},
                                  {"md5", common::Md5HexUpper(data)}}},
                                {"server_version", double(status.m_ServerVersion)},
                                {"online_debug", status.m_EnableDebugCloud}};
    return config.dump();
}

void OnStart(const std::string& text)
{
    const nlohmann::json given = PlatformSDK::ReadObject(text, "onStartCloudGame");
    const PlayerSelf* const player = PlayerSelf::Get();
    if (given.empty() || !player)
        return;
    for (const char* const name : {"cloudId", "gameGroupDir", "rjCookie", "packageIndex", "tid"})
        if (!given.contains(name))
            return CDebug::LogError("onStartCloudGame: the phone doesn't say {}", name);
    const auto number = [&](const char* name) { return JsonExtension::AsInt(given.value(name, nlohmann::json())); };
    const auto word = [&](const char* name) { return JsonExtension::AsString(given.value(name, nlohmann::json())); };
    CDebug::Log("onStartCloudGame cloudId = {}, gameGroupDir = {}, packageIndex = {}, tid = {}", number("cloudId"),
                word("gameGroupDir"), number("packageIndex"), number("tid"));
    if (GameStatus::Instance().m_EnableDebugCloud)
        ShowResult("调试模式启动");
    const OrderedJson body = {{"spaceInfoId", number("cloudId")},
                              {"gameServerId", ServerList::Site("m_AreaID")},
                              {"gameGroupId", ServerList::Site("m_GroupID")},
                              {"gameGroupDir", word("gameGroupDir")},
                              {"guid", std::to_string(player->GetID())},
                              {"name", player->m_RoleProperty.roleName},
                              {"job", player->GetProperty(protocol::role_job)},
                              {"gender", player->GetProperty(protocol::role_gender)},
                              {"gameConfig", GameConfig()}};
    HttpClientManager::Instance().Post(
        PlatformSDK::CallText("getCloudGameUrl") + "/qvxApp/space/start", body.dump(), "startCloudGame",
        {{"Content-Type", "application/json"},
         {"rj-cookie", word("rjCookie")},
         {"packageIndex", std::to_string(number("packageIndex"))},
         {"agentId", ServerList::Site("m_AgentID")},
         {"tid", std::to_string(number("tid"))},
         {"groupId", ServerList::Site("m_GroupID")}},
        [](int, const std::string&, const std::string&, const std::optional<std::string>& data) { OnStarted(data); },
        AskedBy(Owner::Role));
}

} // namespace

void HandleCloudPlayCalls()
{
    PlatformSDK::Instance().On("onClickCloudGameFloatingIcon", [](const std::string&) { OnIcon(); });
    PlatformSDK::Instance().On("onStartCloudGame", OnStart);
}

void OfferCloudPlay()
{
    if (GameStatus::Instance().m_LauncherType != LAUNCHER_TYPE_KWZ &&
        PlatformSDK::CallText("canShowCloudFloatingIcon") != "true") // many phones know no such icon
        return;
    PlatformSDK::Call("closeCloudGameDialog");
    PlatformSDK::Call("showCloudGameFloatingIcon");
}
