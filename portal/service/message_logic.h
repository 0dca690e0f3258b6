// The message centre: what the backend has to tell the user.
#pragma once

#include "portal/api/endpoints/messages.h"
#include "portal/app/core/list_logic.h"
#include "portal/app/core/router.h"

namespace portal {

// Pieces of a text; those that are labels stand out.
MODEL(MessageRow, (UserNotificationDescription, message), (Text, icon), (Text, caption), (Text, action),
      (List<Text>, pieces), (Flag, labelled), (Flag, first), (Flag, unread))

// The user has left the message centre: the number of unread ones may be another.
struct MessageHintsRefreshEvent {};
// A message was read in full.
struct MessageReadEvent {
    Num id = 0;
};

// The brand's multi-game package shows only the replies to feedback.
class MessageLogic : public ListLogic<MessageRow> {
    Q_OBJECT
public:
    void onInit() override;
    void onReady() override;
    bool onBack() override;

    Num unreadCount = 0; // also of those that aren't loaded yet

    Q_INVOKABLE void show(int row);
    Q_INVOKABLE void markAllRead();
    Q_INVOKABLE void leave();

protected:
    Task<List<MessageRow>> loadPage(int page) override;
    size_t fullPage() const override;

private:
    Task<> loadUnreadCount();
    Task<> openPage(UserNotificationDescription message, QString route);
    Task<> tellAllRead();
    bool hasUnread() const;
    void markRead(Num id);
    void setRead(Num id);
};

} // namespace portal
