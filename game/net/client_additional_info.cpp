#include "common/text.h"
#include "game/base/debug.h"
#include "game/net/net_manager.h"
#include "game/net/net_module.h"
#include "game/protocol/login_messages.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"

#include "engine/core/device.h"

namespace {

// 0 for a text that is no number.
uint32_t Number(std::string_view text)
{
    return common::WholeNumber<uint32_t>(text).value_or(0);
}

// "tag|key:value|…", from the host.
std::string_view PromoterValue(std::string_view point, std::string_view key)
{
    while (!point.empty()) {
        std::string_view part = point.substr(0, point.find('|'));
        point.remove_prefix(std::min(part.size() + 1, point.size()));
        if (part.size() > key.size() && part.starts_with(key) && part[key.size()] == ':') {
            part.remove_prefix(key.size() + 1);
            return part.substr(0, part.find(':'));
        }
    }
    return {};
}

void SendClientAdditionalInfo()
{
    const ServerList& servers = ServerList::Instance();
    const uint32_t group = Number(servers.GetSiteValue("m_GroupID"));
    const uint32_t launcherGroup = Number(PromoterValue(engine::Host::Call("getRjPoint"), "zoz_gid"));
    protocol::ClientAdditionalInfoReq request;
    request.json =
        fmt::format(R"({{"zoz_group_id":{},"game_group_id":{},"sub_package_id":{},)"
                    R"("client_type":3,"game_client_type":5}})",
                    launcherGroup ? launcherGroup : group, group, Number(servers.GetSiteValue("m_SubPackageId")));
    CDebug::Log("SendClientAdditionalInfo:{0}", request.json);
    if (NetModule* net = Modules::Net())
        net->Send(request);
    if (NetManager* manager = Managers::Net(); manager && CloudMode::CloudClient)
        manager->CloudLog(fmt::format("GameStatus:SendClientAdditionalInfo data:{} version:{}", request.json,
                                      engine::Device::Fact("version")));
}

const bool s_fillsConnectIP = GameStatus::m_ConnectIP.Fill([] {
    const NetModule* net = Modules::Net();
    return net ? net->CurrentIP : std::string();
}) && GameStatus::m_ConnectPort.Fill([] {
    const NetModule* net = Modules::Net();
    return std::to_string(net ? net->CurrentPort : 0);
}) && GameStatus::SendClientAdditionalInfo.Fill(SendClientAdditionalInfo);

} // namespace
