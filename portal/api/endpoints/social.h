// Comments, rankings, medals and invitations.
#pragma once

#include "portal/api/endpoint.h"

namespace portal {

MODEL(UserCommentItem, (Num, id), (Text, headImg), (Text, nickName), (Real, gameLength), (Text, gameLengthStr),
      (Real, score), (Num, scoreCode), (Text, contentTimeStr), (Text, content), (Num, billboardType), (Num, grade),
      (Flag, like), (Num, likeNumber), (Text, ipProvince), (Text, versionName), (Num, versionId),
      (Text, versionHeaderImage), (List<Text>, versionLabelList), (Num, versionStatus), (Flag, selfBoolean),
      (Local<Flag>, expanded), (Local<Flag>, mine), (Position, listPosition))
MODEL(ScoreLevels, (Num, levelTwo), (Num, levelOne), (Num, levelFour), (Num, levelThree), (Num, levelFive))
MODEL(VersionScore, (Num, versionId), (Real, totalVersionScore), (Num, totalScoreNum), (ScoreLevels, scoreDetail))
MODEL(CommentPublishCheck, (Num, code), (Text, message), (Text, limitGameTimeLength))

MODEL(BillboardGrade, (Num, billboardType), (Num, grade))
MODEL(UserBillboardEntry, (Text, headImg), (Num, platformUserId), (Num, ranking),
      (List<BillboardGrade>, userBillboardBOS), (Text, userName))
MODEL(UserBillboard, (Text, billboardName), (Num, billboardType), (Text, billboardTypeEnum), (Text, myHeadImg),
      (Num, myRanking), (Num, topData), (List<UserBillboardEntry>, userBillboardDetailList))

MODEL(InviteQrCode, (Text, backImg), (Text, headImg), (Text, platformId), (Text, qrCode), (Text, userId),
      (Text, userName))
MODEL(InviteData, (Real, available), (Num, cumulativeRewards), (Num, inviteNum), (Text, inviteCode), (Text, inviteUrl),
      (Text, regDate), (List<Text>, pollMessages), (IfSet<List<InviteQrCode>>, qrCodes))

namespace ep {

inline constexpr Endpoint<List<UserCommentItem>> gameVersionCommentList{
    .path = "/smallTarget/app/gameVersionComment/list",
    .body = "versionId pageSize=20 pageStart sortType sortBool=true",
    .fail = Rethrow};
inline constexpr Endpoint<UserCommentItem> getVersionComment{
    .path = "/smallTarget/app/gameVersionComment/get", .verb = Get, .query = "versionId", .fail = Rethrow};
inline constexpr Endpoint<VersionScore> totalScore{
    .path = "/smallTarget/app/gameVersionComment/totalScore", .verb = Get, .query = "versionId", .fail = Rethrow};
inline constexpr Endpoint<List<UserCommentItem>> allLikeCommentsList{
    .path = "/smallTarget/app/gameVersionComment/allLikeCommentsList",
    .body = "pageSize=20 pageStart",
    .fail = Rethrow};
inline constexpr Endpoint<List<UserCommentItem>> allVersionCommentsList{
    .path = "/smallTarget/app/gameVersionComment/allVersionCommentsList",
    .body = "pageSize=20 pageStart",
    .fail = Rethrow};
inline constexpr Endpoint<CommentPublishCheck> publishVerify{
    .path = "/smallTarget/app/gameVersionComment/publishVerify", .verb = Get, .query = "versionId", .fail = Rethrow};
inline constexpr Endpoint<UserCommentItem> saveComment{
    .path = "/smallTarget/app/gameVersionComment/save", .body = "versionId scoreCode content id?", .fail = Rethrow};
inline constexpr Endpoint<Anything> likeComment{
    .path = "/smallTarget/app/gameVersionComment/like", .body = "id like", .fail = Rethrow};
inline constexpr Endpoint<Anything> deleteComment{
    .path = "/smallTarget/app/gameVersionComment/del", .verb = Get, .query = "id", .fail = Rethrow};

inline constexpr Endpoint<List<UserBillboard>> getUserBillboardList{.path = "/smallTarget/getUserBillboardList",
                                                                    .body = "sign unixtime",
                                                                    .sign = "unixtime requestKey",
                                                                    .fail = Rethrow,
                                                                    .kind = GetUserBillboradList,
                                                                    .log = "get user billboradr list req exception: "};
inline constexpr Endpoint<List<BillboardGrade>> getMedal{.path = "/smallTarget/getMedal",
                                                         .verb = Get,
                                                         .fail = Rethrow,
                                                         .kind = GetUserMedal,
                                                         .log = "get user medal req exception: "};

inline constexpr Endpoint<InviteData> myReward{
    .path = "/target/invite/myReward", .body = "iconFile apkUrl groupName", .fail = Rethrow};
inline constexpr Endpoint<Anything> syncInviteData{.path = "/target/invite/syncInviteData"};
inline constexpr Endpoint<Anything> bindInviteCode{
    .path = "/target/invite/userBindInviteInfo", .body = "inviteCode", .fail = Rethrow};
// Words that hide a server's name in the lists of played games.
inline constexpr Endpoint<List<Text>> wordList{.path = "/desensitization/word/list", .verb = Get};

} // namespace ep
} // namespace portal
