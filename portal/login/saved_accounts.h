// The accounts that have logged in on this device, kept in the preferences.
#pragma once

#include "portal/api/endpoints/account.h"

#include <memory>

namespace portal {

// How an account logged in. Stored by number.
enum class LoginType { None, Password, Captcha, Wechat, BitLibOneKey, UmengOneKey };

struct SavedAccount {
    std::shared_ptr<UserInfo> user; // may be the session's own record
    std::optional<Num> accountType;
    QString password; // only of password accounts
    std::optional<bool> logined;

    Num userId() const { return user ? user->userId.value_or(0) : 0; }

    // JSON text whose user is JSON text again; the password is enciphered.
    QString toJson() const;
    static SavedAccount fromJson(const QString& text);
};

// Reads the history into the user state, once. An entry that can't be read is left out. Without a history the user who
// is logged in becomes its first account.
void loadSavedAccounts();
void saveAccountHistory();
// Adds the user who is logged in, unless the account is there already.
void rememberAccount();

// What is given changes; the rest stays.
struct AccountChange {
    std::optional<Num> accountType = {};
    std::optional<QString> password = {};
    std::optional<Text> headImg = {}, nickName = {}, country = {}, province = {}, city = {};
};
// Adds the user who is logged in when the account isn't saved yet. Stores the history and tells the app.
void updateSavedAccount(Num userId, const AccountChange& change);
// Changes the record of the user who is logged in, in the session, in the list of accounts and for the next start.
void changeProfile(const AccountChange& change);
// The one account that is logged in now; 0 for none. Stores the history and tells the app.
void markLoggedInAccount(Num userId);
SavedAccount* findSavedAccount(Num userId);

} // namespace portal
