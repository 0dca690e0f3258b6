/*
 * Fills the message list page by page, keeps the number of unread messages in step with the rows,
 * and opens the page that belongs to a message. loadPage turns what the backend sends into rows
 * and takes the looks that a message lacks from a table of kinds. Reading one message or all of
 * them ends in setRead, which changes row and count together; the backend is told separately, by
 * markRead or tellAllRead. The list and the count come from two requests that don't wait for each
 * other.
 */
#include "portal/service/message_logic.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/login/user_state.h"

namespace portal {
namespace {

constexpr Num feedbackReply = 7, unread = 1, isRead = 2;

// How a kind of message looks where the backend doesn't say so itself, and the two labels that its text is made of.
struct About {
    Num type;
    const char* icon;
    const char* caption;
    const char* action;
    const char* labels[2];
    const char* route; // "": the message in full
};
constexpr About kinds[]{
    {7, "message_feedback_icon", "意见反馈", "消息详情", {}, ""},
    {8, "message_sign_in_icon", "每日签到", "立即签到", {"签到有礼", "积分商城"}, "/bonus_points_page"},
    {9, "message_task_lobby", "任务大厅", "查看任务", {"开始时间", "活动提示"}, "/mission_lobby_mine_page"},
    {10, "message_task_lobby", "任务大厅", "立即领取", {"待领奖励", "领取提示"}, "/mission_lobby_mine_page"},
    {11, "message_task_lobby", "任务大厅", "查看任务", {"到期时间", "活动参与"}, "/mission_lobby_mine_page"},
    {12, "message_task_lobby", "任务大厅", "立即使用", {"过期时间", "使用提示"}, "/mission_game_coupon_screen"},
    {13, "message_cloud_device_notice_icon", "系统通知", "查看详情", {}, ""},
    {14, "message_cloud_device_notice_icon", "系统通知", "查看详情", {}, ""},
    {15, "message_cloud_device_notice_icon", "系统通知", "查看详情", {}, ""},
};

const About& aboutOf(const UserNotificationDescription& message)
{
    // A message without a type counts as 7, and an unknown type such as 99 also ends at the first
    // entry, so the entry for 7 has to stay first.
    const auto found = std::ranges::find(kinds, message.type.value_or(feedbackReply), &About::type);
    return found == std::end(kinds) ? kinds[0] : *found;
}

// Label, text, label, text; or one piece where the labels aren't there in their order.
List<Text> split(const QString& content, const About& kind)
{
    // Kinds with empty braces have null labels, and their text stays whole.
    if (!kind.labels[0])
        return {content};
    const QString first = kind.labels[0], second = kind.labels[1];
    // Without the first label `start` is -1 and `text` means nothing, which the next line guards
    // against. With "开始时间10:00活动提示快来", start is 0, text 4 and middle 9, so the pieces are the two
    // labels with "10:00" and "快来" after them.
    const qsizetype start = content.indexOf(first), text = start + first.size();
    const qsizetype middle = start < 0 ? -1 : content.indexOf(second, text);
    if (middle < 0)
        return {content};
    return {first, content.mid(text, middle - text), second, content.mid(middle + second.size())};
}

} // namespace

void MessageLogic::onInit()
{
    // This calls setRead and not markRead, so the event changes the list without another request
    // to the backend.
    on<MessageReadEvent>([this](const MessageReadEvent& event) { setRead(event.id); });
    on<SwitchTabEvent>([this](const SwitchTabEvent&) { close(); });
}

void MessageLogic::onReady()
{
    refresh();
    spawn([this] { return loadUnreadCount(); });
}

bool MessageLogic::onBack()
{
    leave();
    return true;
}

void MessageLogic::leave()
{
    app().events.post(MessageHintsRefreshEvent{});
    spawn([] { return userState().refreshMessageHints(); });
    close();
}

size_t MessageLogic::fullPage() const
{
    // In the multi-game package loadPage drops messages after they have arrived, so a request
    // there asks for 200 to have enough left to show.
    return app().config.isQwyMulti() ? 200 : 20;
}

Task<List<MessageRow>> MessageLogic::loadPage(int page)
{
    const Num pageSize = Num(fullPage());
    const int withPoints = userState().isUserScoreShown();
    auto reply = co_await api(ep::queryMessage, pageSize, page, withPoints);
    // Counted before the filter, so that tellReceived hears what the backend sent: 200 messages
    // with 3 replies among them are told as 200.
    const size_t received = reply.entity.size();
    // An empty type is unequal to 7 too, so a message without one is dropped here, although
    // aboutOf would show it as a reply.
    if (app().config.isQwyMulti())
        std::erase_if(reply.entity, [](const auto& message) { return message.type != feedbackReply; });
    List<MessageRow> list;
    // A later page goes on from the last row that is already in the list, so its first row is
    // compared with the one above it.
    QString day = page > 1 && rows().count() > 0 ? rows()[rows().count() - 1].message->createTime.value_or("") : "";
    for (const UserNotificationDescription& message : reply.entity) {
        const About& kind = aboutOf(message);
        MessageRow& row = list.emplace_back();
        row.message = message;
        row.icon = message.topIcon.value_or(kind.icon);
        row.caption = message.topTitle.value_or(kind.caption);
        row.action = message.continueTitle.value_or(kind.action);
        row.pieces = split(message.content.value_or(""), kind);
        // Says that the kind has labels, not that they were found: `pieces` may still be a single
        // text.
        row.labelled = kind.labels[0] != nullptr;
        // exchange stores this row's time and gives back the one before it. Of two neighbours with
        // the same createTime the upper one gets true and the lower one false.
        row.first = std::exchange(day, message.createTime.value_or("")) != message.createTime.value_or("");
        row.unread = message.status == unread;
    }
    tellReceived(received);
    co_return list;
}

// A failure keeps the number.
Task<> MessageLogic::loadUnreadCount()
{
    const int withPoints = userState().isUserScoreShown();
    const auto count = co_await api(ep::queryNotReadCount, withPoints);
    if (!count.error)
        unreadCount = count.entity;
}

bool MessageLogic::hasUnread() const
{
    const auto isUnread = [](const MessageRow& row) { return row.unread.value_or(false); };
    // Either sign is enough: the count knows messages that aren't loaded, and the rows still know
    // theirs when the count couldn't be fetched. An empty list has nothing unread, whatever the
    // count says.
    return rows().count() > 0 && (unreadCount > 0 || std::ranges::any_of(rows().rows(), isUnread));
}

void MessageLogic::setRead(Num id)
{
    // Only a row that is still unread lowers the count, so a second call for the same id changes
    // nothing: 3 becomes 2 and stays 2. The lower bound matters when the count was never loaded
    // and is still 0.
    for (int i = 0; i < rows().count(); ++i)
        if (rows()[i].message->id == id && rows()[i].unread.value_or(false)) {
            unreadCount = std::max<Num>(0, unreadCount - 1);
            rows().change(i, [](MessageRow& row) {
                row.unread = false;
                row.message->status = isRead;
            });
        }
}

void MessageLogic::markRead(Num id)
{
    // The inner lambda takes the id as a parameter because a coroutine keeps its parameters in its
    // own frame, while captures end with the lambda object. The row loses its mark without waiting
    // for the answer.
    spawn([id] { return [](Num id) -> Task<> { co_await api(ep::updateUserAllRead, id); }(id); });
    setRead(id);
}

void MessageLogic::show(int row)
{
    // A copy, since the rows may change while the other page is open.
    const UserNotificationDescription message = *rows()[row].message;
    const QString route = aboutOf(message).route;
    // The detail page gets the whole message as JSON. Nothing is marked here: the row stays unread
    // until a MessageReadEvent arrives.
    if (route.isEmpty())
        open("/message_detail_screen", {{"message", QString::fromUtf8(toJsonText(message))}});
    else
        spawnOnce("open", [this, message, route] { return openPage(message, route); });
}

Task<> MessageLogic::openPage(UserNotificationDescription message, QString route)
{
    constexpr Num coupon = 12; // read as soon as its page opens; the others when the user is back
    const Num id = message.id.value_or(0);
    if (message.type == coupon)
        markRead(id);
    co_await router().push(route);
    if (message.type != coupon)
        markRead(id);
}

void MessageLogic::markAllRead()
{
    if (!acceptTap())
        return;
    if (hasUnread())
        spawnOnce("all", [this] { return tellAllRead(); });
    else
        showToast("当前无未读消息");
}

Task<> MessageLogic::tellAllRead()
{
    // An empty id stands for all messages; markRead uses the same endpoint with one id.
    const std::optional<Num> all;
    const auto reply = co_await api(ep::updateUserAllRead, all);
    if (reply.error) {
        showErrorToast(reply.error);
        co_return;
    }
    // Goes through a copy, as setRead changes the rows during the loop.
    for (const MessageRow& row : List<MessageRow>(rows().rows()))
        setRead(row.message->id.value_or(0));
    // The loop lowers the count only for loaded rows: 30 unread with 20 of them loaded would leave
    // 10.
    unreadCount = 0;
    showToast("已将所有消息标为已读");
}

} // namespace portal
