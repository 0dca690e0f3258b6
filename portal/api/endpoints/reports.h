// The services beside the portal's API that take reports.
#pragma once

#include "portal/api/endpoint.h"

namespace portal {

MODEL(ErrorReport, (Num, agentId), (Num, apiVersion), (Text, appVersion), (Num, channel), (Text, content),
      (Text, deviceId), (Num, gameAgentId), (Num, gameGroupId), (Num, gameServerId), (Num, groupId), (Text, level),
      (Text, pageName), (Num, subType), (Text, tid), (Text, traceId), (Num, type))

MODEL(TargetReportReqVO, (Num, agentId), (Text, agentName), (Num, apiVersion), (Num, appType), (Text, appVersion),
      (Num, channel), (Text, clientSubtype), (Text, clientType), (Text, deviceId), (Num, gameAgentId),
      (Num, gameGroupId), (Num, gameServerId), (Num, groupId), (Text, groupName), (Num, masterPackageId),
      (Text, pageName), (Text, represent), (Num, serverId), (Text, serverName), (Num, subType), (Num, tid),
      (Text, traceId), (Num, type), (Num, advertId), (Text, sourceId), (Text, sign), (Num, unixtime),
      (Text, searchTerm), (Text, searchLabel))

namespace ep {

inline constexpr Endpoint<Anything> writeGameLog{.path = "/api/telegrafLog/writeGameLog",
                                                 .service = GameLog,
                                                 .body = "*",
                                                 .fail = Throw,
                                                 .quiet = Quiet::Always,
                                                 .check = false};
inline constexpr Endpoint<Anything> reportNew{
    .path = "/api/smallTarget/reportNew", .service = Reports, .body = "*", .fail = Throw, .quiet = Quiet::Always};
// Counts visits of the brand's multi-game package.
inline constexpr Endpoint<Anything> browsecount{.path = "/browsecount.do",
                                                .verb = Get,
                                                .service = Counter,
                                                .query = "tid subname referer=android",
                                                .log = "error--->",
                                                .quiet = Quiet::Always,
                                                .envelope = false};

} // namespace ep
} // namespace portal
