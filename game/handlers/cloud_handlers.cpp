#include "game/handlers/cloud_handlers.h"

#include "game/base/debug.h"
#include "game/login/leave_game.h"
#include "game/net/net_manager.h"
#include "game/protocol/tunnel.h"

#include "engine/core/world.h"

#include "RobotCtl.pb.h"

void HandleCloudMessages()
{
    using protocol::Tunnel;
    Tunnel::On<pb::RobotCtl::RobotStopClientReq>([](const pb::RobotCtl::RobotStopClientReq&) {
        CDebug::Log("[CLOUD] RobotStopClientReq}");
        LeaveGame::DoQuiteGame();
    });
    Tunnel::On<pb::RobotCtl::HeartBeatAck>(
        [](const pb::RobotCtl::HeartBeatAck&) { CDebug::Log("[CLOUD] HeartBeatAck}"); });
    Tunnel::On<pb::RobotCtl::RobotDestoryClientReq>([](const pb::RobotCtl::RobotDestoryClientReq&) {
        CDebug::Log("[CLOUD] RobotDestoryClientReq}");
        Managers::Net()->Disconnect();
        engine::World::The().RequestQuit();
    });
}
