#include "game/handlers/session_handlers.h"

#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/net/network_utility.h"
#include "game/player/auto_fight.h"
#include "game/protocol/global_messages.h"
#include "game/protocol/handlers.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/servant_messages.h"
#include "game/protocol/session_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/session/game_status.h"
#include "game/settings/auto_battle_config.h"

#include <algorithm>
#include <optional>

namespace {

using namespace protocol;

void OnRecv_HeartBeatReq(HeartBeatReq&)
{
    Modules::Net()->Send(HeartBeatAck());
}

void SetSwitchOfRoles(const std::string& name, int value)
{
    constexpr int kMilliseconds = 1000;
    if (name == "1001")
        AutoFight::m_WarriorAutoSkill = true; // whatever its value
    else if (name == "AutoQuestContinue")
        AutoFight::m_IsAutoPlay = value != 0;
    else if (name == "AutoContinueQuestTime")
        AutoFight::m_AutoPlayWaitInterval = value * kMilliseconds;
    else if (name == "Reposition")
        Managers::Scene()->IsReposition = value != 0;
    else if (name == "RepelInterval" && LuaManager::Instance().GetLuaGlobal("RushUseServerSpeed", false))
        RoleDataManager::Instance().rush_speed = value;
}

void OnRecv_GlobalNtf(GlobalNtf& ntf)
{
    for (const IntData& data : ntf.int_data) {
        GameStatus& status = GameStatus::Instance();
        status.SetSwitch(data.name, int64_t(data.value));
        if (data.name == "UseNewAutoBattleLogic" && status.m_ToggleAutoBattleLogic && status.m_PlayerSelfID != 0)
            CustomAutoBattleConfiguration::LoadOwn();
        SetSwitchOfRoles(data.name, int(data.value));
    }
}

// The server wants to know the way to the client, and how the client reaches others.
void OnRecv_NetDelayReq(NetDelayReq& probe)
{
    static std::optional<PingAdapter> pings; // while the server asks for them
    if (pings) {
        NetDelayAck ack;
        ack.sg_elpase = i32(probe.sg_tick);
        ack.gt_elpase = i32(probe.gt_tick);
        ack.gs_elpase = i32(probe.gs_tick);
        ack.baidu_delay = pings->GetTick(PingAdapter::SearchHost);
        ack.taobao_delay = pings->GetTick(PingAdapter::ShopHost);
        Modules::Net()->Send(ack);
    }
    if (!probe.ping) {
        pings.reset();
        return;
    }
    if (!pings)
        pings.emplace();
    pings->Connect(PingAdapter::SearchHost);
    pings->Connect(PingAdapter::ShopHost);
}

void OnRecv_DummyPackage(DummyPackage& package)
{
    Modules::Net()->HandleDummyPkg(package.package);
}

} // namespace

void HandleSessionMessages()
{
    Handlers::On<HeartBeatReq>(OnRecv_HeartBeatReq);
    Handlers::On<GlobalNtf>(OnRecv_GlobalNtf);
    Handlers::On<NetDelayReq>(OnRecv_NetDelayReq);
    Handlers::On<DummyPackage>(OnRecv_DummyPackage);
}
