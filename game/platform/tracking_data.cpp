#include "game/platform/tracking_data.h"

#include "common/digest.h"
#include "common/json.h"
#include "game/base/debug.h"
#include "game/platform/platform_sdk.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"
#include "game/util/device_utility.h"

#include "engine/core/clock.h"
#include "engine/web/request.h"

TrackingDataHelper::TrackingDataHelper(BuryPoint type) : m_Type(type), m_UUID(PlatformSDK::Instance().GetUUID()) {}

void TrackingDataHelper::Count(PayRegState step)
{
    if (ServerList::Site("m_IsMulti").empty())
        return;
    TrackingDataHelper event(BuryPoint::LOGIN_REG_COUNT);
    event.SetUUID(PlatformSDK::CallText("getUUID2"));
    event.UploadData(step, std::to_string(GameStatus::Instance().m_UserID), "");
}

void TrackingDataHelper::UploadData(PayRegState step, const std::string& userName, const std::string& info) const
{
    constexpr const char* kGame = "岑霁";
    const ServerList& servers = ServerList::Instance();
    const std::string address = servers.GetSiteValue("m_TrackingDataUrl");
    if (address.empty())
        return; // this partner counts nothing
    const DeviceData& phone = PlatformSDK::Instance().GetDeviceData();
    const std::string time = DeviceUtility::GetNowTime("%Y-%m-%d %H:%M:%S");
    const std::string device = phone._Model.empty() ? "0" : phone._Model, os = phone._Platform + phone._OS,
                      area = servers.GetSiteValue("m_AreaID"), group = servers.GetSiteValue("m_GroupID"),
                      type = std::to_string(int(m_Type)), subType = std::to_string(int(step));
    // The service signs the name of the agent's setting, not its value.
    const std::string sign = common::Md5Hex(fmt::format(
        "agent=m_AgentID&area_id={}&device={}&hwid={}&info={}&group={}&os={}&sub_type={}&type={}&game_type={}", area,
        device, time, info, group, os, subType, type, kGame));
    const nlohmann::ordered_json event = {{"hwid", time},
                                          {"device", device},
                                          {"device_type", "移动"},
                                          {"os", os},
                                          {"user_name", userName},
                                          {"agent", servers.GetSiteValue("m_AgentID")},
                                          {"group", group},
                                          {"area_id", area},
                                          {"type", type},
                                          {"sub_type", subType},
                                          {"version_num", PlatformSDK::Instance().GetAppVersion()},
                                          {"error_stack", "0"},
                                          {"info", info},
                                          {"game_type", kGame},
                                          {"unique_code", m_UUID},
                                          {"sign", sign}};
    engine::WebRequest::Post(address, event.dump(), 30, [](const engine::WebRequest& reply) {
        if (!reply.Succeeded())
            CDebug::LogError("UploadData failed URL:{}", reply.Error());
    });
}
