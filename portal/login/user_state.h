// Who is logged in. Lives as long as the app; the session outlives it in the preferences.
#pragma once

#include "portal/api/endpoints/account.h"
#include "portal/api/endpoints/app_config.h"

#include <QObject>

#include <memory>

namespace portal {

class UserState : public QObject {
    Q_OBJECT
    Q_PROPERTY(bool loggedIn READ isLoggedIn NOTIFY changed)
    Q_PROPERTY(int messageHintCount READ messageHintCount NOTIFY hintsChanged)
    Q_PROPERTY(QStringList noticeTexts READ noticeTexts NOTIFY noticesChanged)
public:
    UserState();
    ~UserState() override;

    // Takes up the stored session. It needs both the cookie and the user; otherwise nobody is logged in.
    void restoreSession();
    void setSessionUser(const UserInfo& user);
    void saveLoginEntity() const;
    // Forgets the session on this device.
    void clearSession();

    bool isLoggedIn() const { return bool(user); }
    // Whether this package shows points at all.
    bool isUserScoreShown() const;

    // Asks how many messages are unread. A failure counts as none.
    Task<> refreshMessageHints();
    int messageHintCount() const { return m_messageHints; }

    // The texts of the rolling notices, loaded when the first ticker shows.
    Q_INVOKABLE void loadNoticeTexts();
    QStringList noticeTexts() const { return m_noticeTexts; }

    std::shared_ptr<UserInfo> user; // none when nobody is logged in
    Text token;
    Text platform;
    std::optional<LoggerConfigEntity> loggerConfig; // of the game group
    std::optional<AppLoggerConfig> appLoggerConfig;

signals:
    void changed();
    void hintsChanged();
    void noticesChanged();

private:
    Task<> fetchNoticeTexts();

    int m_messageHints = 0;
    QStringList m_noticeTexts;
};

UserState& userState();

} // namespace portal
