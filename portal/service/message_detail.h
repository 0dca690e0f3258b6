// One message in full: a reply to the user's feedback, or what happened to a cloud device.
#pragma once

#include "portal/api/endpoints/messages.h"
#include "portal/app/core/router.h"

namespace portal {

// What a notice about a device says, as runs of [text, whether it is a value].
QVariantList cloudNotice(const UserNotificationDescription& message);

class MessageDetailLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool isReply READ isReply CONSTANT)
    Q_PROPERTY(QVariantMap message READ message NOTIFY changed)
    Q_PROPERTY(int rating READ rating NOTIFY changed) // 1 helpful, 0 not, -1 not rated
    Q_PROPERTY(QVariantList notice READ notice NOTIFY changed)
public:
    explicit MessageDetailLogic(const Arguments& arguments);
    void onReady() override;

    bool isReply() const { return m_message.type == Num(7); }
    QVariantMap message() const { return toMap(m_message); }
    int rating() const { return int(m_message.help.value_or(-1)); }
    QVariantList notice() const { return cloudNotice(m_message); }

    Q_INVOKABLE void rate(int value);
    Q_INVOKABLE void showPictures(int first);

signals:
    void changed();

private:
    Task<> load();
    Task<> send(int value);

    UserNotificationDescription m_message;
};

} // namespace portal
