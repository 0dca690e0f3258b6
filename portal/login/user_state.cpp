#include "portal/login/user_state.h"

#include "portal/api/api_client.h"
#include "portal/api/endpoints/messages.h"
#include "portal/api/endpoints/points.h"
#include "portal/app/core/app_context.h"
#include "portal/app/views/web_links.h"
#include "portal/login/saved_accounts.h"

#include <QDebug>
#include <QScopeGuard>

#include <utility>

namespace portal {

namespace {
UserState* current = nullptr;
}

UserState& userState()
{
    Q_ASSERT(current);
    return *current;
}

UserState::UserState()
{
    current = this;
    app().isLoggedIn = [this] { return isLoggedIn(); };
}

UserState::~UserState()
{
    current = nullptr;
}

void UserState::restoreSession()
{
    const QString cookie = app().prefs.getString("RJ_LOGIN_COOKIE");
    const QString entity = app().prefs.getString("RJ_LOGIN_ENTITY");
    if (cookie.isEmpty() || entity.isEmpty())
        return;
    try {
        user = std::make_shared<UserInfo>(fromJsonText<UserInfo>(entity.toUtf8()));
        token = user->loginToken.value_or("");
        platform = user->platform.value_or("");
    } catch (const std::exception& error) {
        qInfo("the stored login can't be read (%s); starting logged out", error.what());
    }
    emit changed();
}

// What was known of one user says nothing about the next.
void UserState::forgetAccount()
{
    phoneBound = passwordSet = std::nullopt;
    boundPhone.clear();
    realNameResult.reset();
    setMessageHints(0);
    if (forgetWebPages)
        forgetWebPages();
}

void UserState::setSession(const UserInfo& next, const Text& nextToken, const Text& nextPlatform)
{
    if (!user || user->userId != next.userId)
        forgetAccount();
    user = std::make_shared<UserInfo>(next);
    token = nextToken;
    platform = nextPlatform;
    saveLoginEntity();
    emit changed();
}

void UserState::setSessionUser(const UserInfo& next)
{
    setSession(next, next.loginToken.value_or(""), next.platform.value_or(""));
}

void UserState::setSessionEntity(const LoginEntity& login)
{
    setSession(login.user.value_or(UserInfo()), login.token.value_or(""), login.platform.value_or(""));
}

void UserState::saveLoginEntity() const
{
    if (!user)
        return;
    UserInfo stored = *user;
    stored.loginToken = token;
    stored.platform = platform;
    app().prefs.setString("RJ_LOGIN_ENTITY", QString::fromUtf8(toJsonText(stored)));
}

void UserState::clearSession()
{
    if (const auto last = std::exchange(user, nullptr))
        lastUserId = last->userId.value_or(0);
    forgetAccount();
    token.clear();
    platform.clear();
    apiClient().forgetSession();
    for (const char* key : {"RJ_LOGIN_ENTITY", "RJ_QUESTION_MESSAGE_KEY"})
        app().prefs.setString(key, "");
    emit changed();
    app().events.post(LoginStateChangeEvent{false});
}

// The points belong to the group's set-up, or the package's where it has several games. Without one they are shown.
bool UserState::isUserScoreShown() const
{
    const AppConfig& config = app().config;
    if (config.isQwyMulti())
        return false;
    if (config.isCommon())
        return !loggerConfig || loggerConfig->isShowUserScore == 1;
    return !appLoggerConfig || appLoggerConfig->isShowUserScore == 1;
}

bool UserState::isVersionHallShown() const
{
    return app().config.isMultiEdition() || !loggerConfig || loggerConfig->versionHallShowFlag.value_or(1) == 1;
}

bool UserState::isTradingBankShown() const
{
    const std::optional<Num> flag = app().config.isCommon()
                                        ? (loggerConfig ? loggerConfig->rjBankShowFlag : std::nullopt)
                                        : (appLoggerConfig ? appLoggerConfig->rjBankShowFlag : std::nullopt);
    return flag.value_or(1) == 1;
}

bool UserState::isAdvertSpaceShown() const
{
    if (app().config.isCommon())
        return loggerConfig && loggerConfig->showAdvertSpaceFlag == 1;
    return appLoggerConfig && appLoggerConfig->showAdvertSpaceFlag == 1;
}

bool UserState::isGroup2DGame() const
{
    constexpr Num game2D = 13;
    return !loggerConfig || loggerConfig->gameInfoId.value_or(game2D) == game2D;
}

Task<> UserState::refreshMessageHints()
{
    if (!isLoggedIn())
        co_return;
    const auto isAsker = asker();
    const Num points = isUserScoreShown() ? 1 : 0;
    const auto reply = co_await api(ep::queryHintV2, points);
    if (reply && isAsker())
        setMessageHints(reply.entity ? int(reply.entity->count.value_or(0)) : 0);
}

void UserState::setMessageHints(int count)
{
    if (std::exchange(m_messageHints, count) != count)
        emit hintsChanged();
}

void UserState::loadNoticeTexts()
{
    if (m_noticeTexts.isEmpty() && !std::exchange(m_awaitsNoticeTexts, true))
        spawn(nullptr, [this] { return fetchNoticeTexts(); });
}

Task<> UserState::fetchNoticeTexts()
{
    const auto ended = qScopeGuard([this] { m_awaitsNoticeTexts = false; });
    const auto reply = co_await api(ep::pollMessage);
    if (reply.entity.empty())
        co_return;
    m_noticeTexts = QStringList(reply.entity.begin(), reply.entity.end());
    emit noticesChanged();
}

} // namespace portal
