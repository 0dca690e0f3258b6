#include "portal/service/message_logic.h"

#include "portal/app/core/app_context.h"
#include "portal/login/user_state.h"

namespace portal {

constexpr Num feedbackReply = 7;

void MessageLogic::onReady()
{
    refresh();
    spawn([this] { return loadUnreadCount(); });
}

size_t MessageLogic::fullPage() const
{
    return app().config.isQwyMulti() ? 200 : 20;
}

Task<List<UserNotificationDescription>> MessageLogic::loadPage(int page)
{
    const Num pageSize = Num(fullPage());
    const int withPoints = userState().isUserScoreShown();
    auto reply = co_await api(ep::queryMessage, pageSize, page, withPoints);
    const size_t received = reply.entity.size();
    if (app().config.isQwyMulti())
        std::erase_if(reply.entity, [](const auto& message) { return message.type != feedbackReply; });
    tellReceived(received);
    co_return std::move(reply.entity);
}

Task<> MessageLogic::loadUnreadCount()
{
    const int withPoints = userState().isUserScoreShown();
    const auto count = co_await api(ep::queryNotReadCount, withPoints);
    unreadCount = count.entity;
}

} // namespace portal
