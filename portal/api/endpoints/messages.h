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

inline const Endpoint<UserSphere> queryHintV2{{.path = "/smallTarget/message/queryHintV2", .body = "isShowUserScore"}};
inline const Endpoint<List<UserNotificationDescription>> queryMessage{
    {.path = "/smallTarget/message/queryMessage",
     .body = "pageSize pageStart type=15 isShowUserScore",
     .fail = Rethrow}};
inline const Endpoint<Int> queryNotReadCount{
    {.path = "/smallTarget/message/queryNotReadCount", .body = "isShowUserScore"}};
inline const Endpoint<UserNotificationDescription> queryCloudDetail{
    {.path = "/smallTarget/message/queryCloudDetail", .body = "spaceInfId id type partitionMonth"}};
inline const Endpoint<UserNotificationDescription> queryFeedbackDetail{
    {.path = "/smallTarget/message/queryFeedbackDetail",
     .body = "feedbackId feedbackReplyId id partitionMonth type=7"}};
inline const Endpoint<Flag> updateUserAllRead{{.path = "/smallTarget/message/updateUserAllRead", .body = "id?"}};
inline const Endpoint<Anything> updateFeedbackHelp{
    {.path = "/smallTarget/message/updateFeedbackHelp", .body = "feedbackId feedbackReplyId help"}};

inline const Endpoint<List<ActivityInfo>> getLatestNoticeList{{.path = "/smallTarget/app/group/getLatestNoticeList",
                                                               .body = "groupId",
                                                               .kind = GetNotice,
                                                               .log = "get notice req exception: "}};

inline const Endpoint<FeedbackTypeList> feedbackType{{.path = "/smallTarget/feedbackType"}};
inline const Endpoint<FeedbackType> getDefaultFeedbackType{
    {.path = "/smallTarget/getDefaultFeedbackType", .verb = Get, .query = "id=10"}};
inline const Endpoint<Anything> addFeedback{
    {.path = "/smallTarget/addFeedback", .body = "*", .fail = Rethrow, .kind = AddFeedback}};
inline const Endpoint<Anything> addFeedbackRecord{{.path = "/smallTarget/app/feedback/record/add", .body = "*"}};

} // namespace ep
} // namespace portal
