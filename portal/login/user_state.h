// Who is logged in, and what the backend says about the account and this package. Lives as long as the app; the session
// outlives it in the preferences.
#pragma once

#include "portal/api/endpoints/account.h"
#include "portal/api/endpoints/app_config.h"
#include "portal/api/endpoints/messages.h"
#include "portal/api/sensitive_words.h"

#include <QObject>
#include <QPointer>

#include <memory>

namespace portal {

struct SavedAccount;

class UserState : public QObject {
    Q_OBJECT
    Q_PROPERTY(bool loggedIn READ isLoggedIn NOTIFY changed)
    Q_PROPERTY(QString nickName READ nickName NOTIFY changed)
    Q_PROPERTY(QString headImg READ headImg NOTIFY changed)
    Q_PROPERTY(int messageHintCount READ messageHintCount NOTIFY hintsChanged)
    Q_PROPERTY(QStringList noticeTexts READ noticeTexts NOTIFY noticesChanged)
public:
    UserState();
    ~UserState() override;

    // Takes up the stored session. It needs both the cookie and the user; otherwise nobody is logged in.
    void restoreSession();
    void setSessionUser(const UserInfo& user);
    void setSessionEntity(const LoginEntity& login);
    void saveLoginEntity() const;
    // Forgets the session on this device.
    void clearSession();

    bool isLoggedIn() const { return bool(user); }
    QString nickName() const { return user ? user->nickName.value_or("") : QString(); }
    QString headImg() const { return user ? user->headImg.value_or("") : QString(); }

    // Tells whether the user who asks now is still the one who is logged in: an answer counts for nobody else,
    // and for nobody once the app has ended.
    auto asker() const
    {
        return [state = QPointer(this), asked = user] { return state && state->user == asked; };
    }

    // Asks how many messages are unread.
    Task<> refreshMessageHints();
    int messageHintCount() const { return m_messageHints; }

    // The texts of the rolling notices, loaded when the first ticker shows, or a later one if that failed.
    Q_INVOKABLE void loadNoticeTexts();
    QStringList noticeTexts() const { return m_noticeTexts; }

    std::shared_ptr<UserInfo> user; // none when nobody is logged in
    Num lastUserId = 0;             // who was it before; pages of his may still be open
    Text token;
    Text platform;

    // Accounts that have logged in on this device.
    List<SavedAccount> savedAccounts;

    // Bindings of the user's account; none until the backend has told them. What it told stays until it tells anew.
    std::optional<bool> phoneBound, passwordSet;
    Text boundPhone;
    std::optional<RealNameResult> realNameResult;
    bool realNamePromptPending = true; // the next page that checks it asks for the real name once

    // How this package is set up: for one game group, and for the packages with several games.
    std::optional<LoggerConfigEntity> loggerConfig;
    std::optional<AppLoggerConfig> appLoggerConfig;
    bool isUserScoreShown() const; // the points
    bool isVersionHallShown() const;
    bool isTradingBankShown() const;
    bool isAdvertSpaceShown() const;
    bool isGroup2DGame() const; // whether this package's own game is the 2D one

    std::optional<LinkModuleList> linkModules; // linksChanged() tells of new ones
    List<ActivityInfo> latestNotices;
    SensitiveWords sensitiveWords;

signals:
    void changed();
    void hintsChanged();
    void noticesChanged();
    void linksChanged();

private:
    void setSession(const UserInfo& user, const Text& token, const Text& platform);
    void forgetAccount();
    void setMessageHints(int count);
    Task<> fetchNoticeTexts();

    int m_messageHints = 0;
    QStringList m_noticeTexts;
    bool m_awaitsNoticeTexts = false;
};

UserState& userState();

} // namespace portal
