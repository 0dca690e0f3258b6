// Single game servers: their state, their marks, and which list holds them.
#pragma once

#include "portal/api/endpoint.h"

namespace portal {

MODEL(ServerStatus, (Num, serverId), (Num, status))
MODEL(VersionServerIds, (List<Num>, gameServerIds), (List<Num>, testGameServerIds))
MODEL(ServerCloudSupport, (Must<Num>, gameServerId), (Must<Num>, isSupportCloud))
MODEL(CloudServerSwitch, (Flag, cloudGamesSwitch), (Num, gameServerId), (Num, isSupportCloud))
MODEL(GameInfoIdResult, (Int, gameInfoId))
MODEL(ServerStatusCheck, (Text, msg), (Int, serviceId), (Int, status), (Int, mergeServerId), (Text, startTime))
MODEL(LauncherListAddress, (Text, zozListAddr))
MODEL(OemServerInfo, (Must<Num>, groupId), (Must<Num>, zoneId), (Must<Num>, mergeToId), (Must<Text>, ips),
      (Must<Text>, res), (Must<Num>, userresourceid), (Must<Text>, clientverno), (Must<Text>, starttime))
MODEL(OemServerInfoResponse, (Must<OemServerInfo>, data), (Must<Num>, code), (Must<Text>, msg))
MODEL(GameMergedServerIdResponse, (Text, state), (Num, mergetoserverid), (Num, gameserverid), (Text, msg))

namespace ep {

inline constexpr Endpoint<List<ServerStatus>> hallGameZoneStatus{.path = "/smallTarget/gameZone/hallGameZoneStatus",
                                                                 .body = "gid serverIds sign unixtime type=1",
                                                                 .sign = "requestKey unixtime",
                                                                 .kind = AdInfoReq};
inline constexpr Endpoint<List<ServerStatus>> gameZoneStatus{.path = "/smallTarget/gameZone/gameZoneStatus",
                                                             .body = "gid serverIds sign unixtime type=2",
                                                             .sign = "requestKey unixtime",
                                                             .fail = Rethrow,
                                                             .kind = AdInfoReq};
inline constexpr Endpoint<VersionServerIds> getInVersionServer{.path = "/smallTarget/gameZone/ad/getInVersionServer",
                                                               .body = "gameGroupId gameServerIds testGameServerIds",
                                                               .kind = AdInfoReq,
                                                               .check = false};
inline constexpr Endpoint<List<ServerCloudSupport>> getCloudServersSwitch{
    .path = "/target/cloud/getCloudServersSwitch", .body = "serviceIds", .kind = AdInfoReq, .check = false};
inline constexpr Endpoint<CloudServerSwitch> gameServerSwitch{
    .path = "/target/cloud/gameServer/switch", .body = "gameServerId", .fail = Rethrow, .needed = true};
inline constexpr Endpoint<Int> getAgentTradeBankFlag{
    .path = "/smallTarget/getAgentTradeBankFlag", .verb = Get, .query = "agentId"};
inline constexpr Endpoint<Text> getTradeBankCode{.path = "/smallTarget/getTradeBankCode", .fail = Rethrow};

inline constexpr Endpoint<GameInfoIdResult> getGameInfo{.path = "/smallTarget/gameZone/ad/getGameInfo",
                                                        .body = "serverId sign unixtime",
                                                        .sign = "requestKey unixtime",
                                                        .fail = Rethrow,
                                                        .check = false};
inline constexpr Endpoint<ServerStatusCheck> checkServerStatus{.path = "/smallTarget/gameZone/ad/checkServerStatus",
                                                               .body = "serviceId sign unixtime",
                                                               .sign = "requestKey unixtime"};
inline constexpr Endpoint<LauncherListAddress> getOemMegByServerId{
    .path = "/smallTarget/app/group/getOemMegByServerId", .body = "serverId", .needed = true};

// The game-server API answers GBK text without an envelope.
inline constexpr Endpoint<OemServerInfoResponse> getZoneOemInfo{.path = "/gameserverapi.do",
                                                                .service = GameServer,
                                                                .query =
                                                                    "zoneId groupId unixtime sign act=getzoneoeminfo",
                                                                .body = "*",
                                                                .sign = "zoneId unixtime gameServerKey",
                                                                .stamp = Stamp::Seconds,
                                                                .fail = Throw,
                                                                .envelope = false,
                                                                .gbk = true};
inline constexpr Endpoint<GameMergedServerIdResponse> getMergeToServerId{
    .path = "/gameserverapi.do",
    .verb = Get,
    .service = GameServer,
    .query = "GameServerID mod=gameserverapi act=getmergetoserverid",
    .fail = Throw,
    .envelope = false,
    .gbk = true};

} // namespace ep
} // namespace portal
