// Messages, notices and feedback.
#pragma once

#include "portal/api/endpoint.h"

namespace portal {

MODEL(UserSphere, (Int, sphere), (Int, userId), (Int, count))
MODEL(UserNotificationDescription, (Num, collectHelp), (Text, content), (Text, createTime), (Text, detail),
      (Num, feedbackId), (Num, feedBackReplyId), (Num, help), (Num, id), (Num, partitionMonth), (Text, replyContent),
      (List<Text>, screenshotList), (Num, status), (Text, title), (Text, topTitle), (Text, continueTitle),
      (Text, topIcon), (Num, type), (Num, spaceInfId), (Num, startNum), (Text, spaceName), (Text, gameServerName),
      (Text, onHookStartTime), (Text, onHookEndTime), (Text, cloudContent), (Text, playerName))
MODEL(ActivityInfo, (Text, activity), (Text, activityEndTime), (Text, activityStartTime), (Text, displayEndTime),
      (Text, displayStartTime), (Num, id), (Text, name), (Text, openingTime), (Num, type))
MODEL(FeedbackType, (Num, id), (Text, name), (Num, sort), (Text, promptText))
MODEL(FeedbackTypeList, (List<FeedbackType>, list))

namespace ep {

inline constexpr Endpoint<UserSphere> queryHintV2{.path = "/smallTarget/message/queryHintV2",
                                                  .body = "isShowUserScore"};
inline constexpr Endpoint<List<UserNotificationDescription>> queryMessage{
    .path = "/smallTarget/message/queryMessage", .body = "pageSize pageStart type=15 isShowUserScore", .fail = Rethrow};
inline constexpr Endpoint<Int> queryNotReadCount{.path = "/smallTarget/message/queryNotReadCount",
                                                 .body = "isShowUserScore"};
inline constexpr Endpoint<UserNotificationDescription> queryCloudDetail{.path = "/smallTarget/message/queryCloudDetail",
                                                                        .body = "spaceInfId id type partitionMonth"};
inline constexpr Endpoint<UserNotificationDescription> queryFeedbackDetail{
    .path = "/smallTarget/message/queryFeedbackDetail", .body = "feedbackId feedbackReplyId id partitionMonth type=7"};
inline constexpr Endpoint<Flag> updateUserAllRead{.path = "/smallTarget/message/updateUserAllRead", .body = "id?"};
inline constexpr Endpoint<Anything> updateFeedbackHelp{.path = "/smallTarget/message/updateFeedbackHelp",
                                                       .body = "feedbackId feedbackReplyId help"};

inline constexpr Endpoint<List<ActivityInfo>> getLatestNoticeList{.path = "/smallTarget/app/group/getLatestNoticeList",
                                                                  .body = "groupId",
                                                                  .kind = GetNotice,
                                                                  .log = "get notice req exception: "};

inline constexpr Endpoint<FeedbackTypeList> feedbackType{.path = "/smallTarget/feedbackType"};
inline constexpr Endpoint<FeedbackType> getDefaultFeedbackType{
    .path = "/smallTarget/getDefaultFeedbackType", .verb = Get, .query = "id=10"};
inline constexpr Endpoint<Anything> addFeedback{
    .path = "/smallTarget/addFeedback", .body = "*", .fail = Rethrow, .kind = AddFeedback};
inline constexpr Endpoint<Anything> addFeedbackRecord{.path = "/smallTarget/app/feedback/record/add", .body = "*"};

} // namespace ep
} // namespace portal
