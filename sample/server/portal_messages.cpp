// What the backend tells a user, and the feedback that it answers at once.
#include "sample/server/portal_features.h"

#include <fmt/format.h>

namespace sample {
namespace {

using nlohmann::json;

constexpr auto kMessageKind = "message";
constexpr int kFeedbackReply = 7;
enum Status { Unread = 1, IsRead };

json Messages(const PortalCall& call)
{
    return RecordsOf(call, kMessageKind, "id", call.Past("messages"));
}

void Keep(const PortalCall& call, const json& message)
{
    call.store.Put(kMessageKind, call.user, message["id"].dump(), message);
}

json CountUnread(const PortalCall& call)
{
    const json messages = Messages(call);
    return std::ranges::count_if(messages, [](const json& message) { return message["status"] == Unread; });
}

json Hint(const PortalCall& call)
{
    return {{"sphere", 1}, {"userId", 10001}, {"count", CountUnread(call)}};
}

json Message(const PortalCall& call)
{
    Messages(call);
    json message = call.store.Get(kMessageKind, call.user, call.Text("id"));
    if (message.is_null())
        throw PortalRefusal{"该消息已删除"};
    message["status"] = IsRead;
    Keep(call, message);
    return message;
}

// One, or all of them.
json MarkRead(const PortalCall& call)
{
    const std::string wanted = call.Text("id");
    for (json message : Messages(call))
        if (wanted.empty() || message["id"].dump() == wanted) {
            message["status"] = IsRead;
            Keep(call, message);
        }
    return true;
}

json Rate(const PortalCall& call)
{
    for (json message : Messages(call))
        if (message.value("feedbackId", json()) == call.Number("feedbackId")) {
            message["help"] = call.Number("help");
            Keep(call, message);
        }
    return nullptr;
}

json AddFeedback(const PortalCall& call)
{
    const std::string detail = call.Text("detail");
    if (detail.empty())
        throw PortalRefusal{"请填写反馈内容"};
    Messages(call);
    const int id = NewNumber(call.store, "feedback", 6001);
    const json pictures = call.arguments.value("screenshotList", json::array());
    fmt::print("feedback {} with {} pictures: {}\n", id, pictures.size(), detail);
    Keep(call, {{"id", id},
                {"feedbackId", id},
                {"feedBackReplyId", id},
                {"partitionMonth", 5},
                {"type", kFeedbackReply},
                {"status", Unread},
                {"title", "您的反馈有了回复"},
                {"content", "您反馈的问题已经处理，谢谢您。"},
                {"replyContent", "已经处理，谢谢您的反馈。"},
                {"detail", detail},
                {"collectHelp", 1},
                {"createTime", TimeText(0, "%Y-%m-%d")},
                {"screenshotList", pictures}});
    return nullptr;
}

} // namespace

std::span<const PortalRow> MessageRows()
{
    static constexpr PortalRow kRows[]{
        {"/smallTarget/message/queryMessage", Messages},
        {"/smallTarget/message/queryNotReadCount", CountUnread},
        {"/smallTarget/message/queryHintV2", Hint},
        {"/smallTarget/message/queryCloudDetail", Message},
        {"/smallTarget/message/queryFeedbackDetail", Message},
        {"/smallTarget/message/updateUserAllRead", MarkRead},
        {"/smallTarget/message/updateFeedbackHelp", Rate},
        {"/smallTarget/addFeedback", AddFeedback},
    };
    return kRows;
}

} // namespace sample
