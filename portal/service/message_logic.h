#pragma once

#include "portal/api/endpoints/messages.h"
#include "portal/app/core/list_logic.h"

namespace portal {

// The message centre. The brand's multi-game package shows only the replies to feedback.
class MessageLogic : public ListLogic<UserNotificationDescription> {
public:
    void onReady() override;

    Num unreadCount = 0;

protected:
    Task<List<UserNotificationDescription>> loadPage(int page) override;
    size_t fullPage() const override;

private:
    Task<> loadUnreadCount();
};

} // namespace portal
