// The user's own games: played and followed ones.
#pragma once

#include "portal/api/endpoint.h"

namespace portal {

MODEL(PlayedGame, (Text, gmtModify), (Num, groupId), (Text, groupName), (Num, id), (Flag, isExist), (Num, mainAgentId),
      (Text, mainAgentName), (Text, oemUrl), (Num, serverId), (Text, serverName), (Num, serverStatus), (Num, level),
      (Text, name), (Num, isMerge), (Num, mergeServerId), (Text, mergeServerName), (Text, appUrl), (Text, packageName),
      (Num, gameInfoId), (Text, iconUrl), (Num, isOnCloud), (Num, isSupportCloud), (Num, qvxPro))
MODEL(FollowedGame, (Text, gmtModify), (Num, groupId), (Text, groupName), (Num, id), (Text, lastEntryTime),
      (Num, mainAgentId), (Text, mainAgentName), (Text, oemUrl), (List<Text>, picUrls), (List<Text>, templateNames))
MODEL(CollectionFlag, (Flag, collectionFlag))

// Request bodies.
MODEL(CollectionReqVO, (Num, groupId), (Text, groupName), (Num, mainAgentId), (Text, mainAgentName), (Text, oemUrl),
      (Num, type))
MODEL(AddPlayedReqVO, (Num, groupId), (Text, groupName), (Num, mainAgentId), (Text, mainAgentName), (Text, oemUrl),
      (Num, serverId), (Text, serverName), (Num, location), (Num, subLocation), (Num, qvxPro))

namespace ep {

inline constexpr Endpoint<List<PlayedGame>> playedList{.path = "/smallTarget/playedList",
                                                       .body = "pageSize=100 pageStart=0",
                                                       .fail = Rethrow,
                                                       .kind = PlayedList,
                                                       .quiet = Quiet::Always};
// Where a points exchange can go to.
inline constexpr Endpoint<List<PlayedGame>> choiceServer{.path = "/smallTarget/score/choiceServer",
                                                         .body = "id pageSize=100 pageStart=0",
                                                         .fail = Rethrow,
                                                         .kind = PlayedList,
                                                         .quiet = Quiet::Always};
inline constexpr Endpoint<Anything> addPlayed{.path = "/smallTarget/addPalyed", .body = "*", .kind = AddPlayed};
inline constexpr Endpoint<Anything> deletePlayedByGroupIds{.path = "/smallTarget/deletePlayedByGroupIds",
                                                           .body = "groupIds",
                                                           .kind = DeletePlayedByGroup,
                                                           .log = "delete palyed by group exception "};

inline constexpr Endpoint<List<FollowedGame>> collectionList{
    .path = "/smallTarget/collectionList", .body = "pageSize=100 pageStart", .fail = Rethrow, .kind = CollectionList};
inline constexpr Endpoint<CollectionFlag> isCollection{
    .path = "/smallTarget/isCollection", .body = "*", .kind = IsCollection};
inline constexpr Endpoint<Anything> collection{
    .path = "/smallTarget/collection", .body = "*", .fail = Rethrow, .kind = CollectionOperation};
inline constexpr Endpoint<Anything> cancelCollectionByIds{
    .path = "/smallTarget/cancelCollectionByIds", .body = "ids", .kind = CancelCollection};

} // namespace ep

// Filled when the user enters a game from a server list; the follow prompt asks about it afterwards.
CollectionReqVO& lastEnteredGame();

// Whether the game is followed: 1 yes, 0 no or unknown, -1 when the request lacks what it needs.
Task<Num> isCollection(CollectionReqVO request);

} // namespace portal
