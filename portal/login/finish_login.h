// Every way to log in ends here.
#pragma once

#include "portal/api/endpoints/account.h"
#include "portal/login/saved_accounts.h"

namespace portal {

void reportLogin(); // to the statistics

// Right before a login is asked for: gives what has to be called with the answer. That throws when somebody else has
// logged in by then, whose session it must not replace, or the user has turned away.
std::function<void()> expectLogin();

// Asks the backend for a login and tells the statistics when it succeeded. Without a user in the answer: nothing.
template <class T>
Task<std::optional<T>> requestLogin(const Endpoint<T>& endpoint, Body request)
{
    const auto checkTime = expectLogin();
    auto reply = co_await api(endpoint, request);
    checkTime();
    reportLogin();
    co_return std::move(reply.entity);
}
// The same with the account's name and password.
Task<std::optional<LoginEntity>> loginByPassword(QString account, QString password);
// With a code by SMS. `isNew` is what the code's sending answered: a phone without account gets one.
Task<std::optional<UserInfo>> loginByCaptcha(QString phone, QString code, Num isNew);
// Makes an account and logs in with it. The backend compares the two passwords.
constexpr Num accountExists = 9024; // the code of its refusal
Task<std::optional<LoginEntity>> registerAccount(QString account, QString password, QString again);

struct LoginDone {
    LoginType type = LoginType::None;
    QString password = {};                  // kept with the account, for password logins
    std::optional<LoginEntity> entity = {}; // what the backend answered: this
    std::optional<UserInfo> user = {};      // or this
    bool isRegister = false;                // the account is new
    bool askRealName = false;               // the next page that checks it asks for the real name
    bool revokedNotice = true;              // tells when the login took back a cancellation of the account
};

// Makes the login the app's session: stores it, remembers the account, tells host and app. False when the backend named
// no user.
Task<bool> finishLogin(LoginDone done);

// Tells in the middle of the screen why a login failed.
void handleLoginError(const std::exception& error);

} // namespace portal
