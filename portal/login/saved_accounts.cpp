#include "portal/login/saved_accounts.h"

#include "common/json.h"
#include "portal/app/core/app_context.h"
#include "portal/login/user_state.h"

#include <openssl/evp.h>

namespace portal {
namespace {

// AES-256 in counter mode from a zero block: enciphering and deciphering are the same step.
QByteArray cipher(const QByteArray& bytes)
{
    QByteArray key = app().settings.text("accountKey").toUtf8();
    key.resize(32, '\0');
    const unsigned char start[16] = {};
    QByteArray result(bytes.size(), Qt::Uninitialized);
    int size = 0;
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    EVP_EncryptInit_ex(context.get(), EVP_aes_256_ctr(), nullptr, reinterpret_cast<const unsigned char*>(key.data()),
                       start);
    EVP_EncryptUpdate(context.get(), reinterpret_cast<unsigned char*>(result.data()), &size,
                      reinterpret_cast<const unsigned char*>(bytes.data()), int(bytes.size()));
    return result;
}

// The plain text is filled up to whole blocks of 16; each byte of the filling tells its length.
QString encryptPassword(const QString& password)
{
    QByteArray plain = password.toUtf8();
    const int filling = 16 - int(plain.size() % 16);
    plain.append(filling, char(filling));
    return QString::fromLatin1(cipher(plain).toBase64());
}

// "" for what doesn't decipher.
QString decryptPassword(const QString& text)
{
    const auto decoded = QByteArray::fromBase64Encoding(text.toLatin1(), QByteArray::AbortOnBase64DecodingErrors);
    QByteArray plain = decoded ? cipher(*decoded) : QByteArray();
    const int filling = plain.isEmpty() ? 0 : plain.back();
    if (plain.size() % 16 != 0 || filling < 1 || filling > 16 || !plain.endsWith(QByteArray(filling, char(filling))))
        return {};
    plain.chop(filling);
    return QString::fromUtf8(plain);
}

// A saved account as it is written; its user is JSON text.
MODEL(StoredAccount, (Text, targetUser), (Text, password), (Num, accountType), (Flag, logined))
MODEL(StoredHistory, (List<Text>, accountList))

} // namespace

QString SavedAccount::toJson() const
{
    const bool keepsPassword = accountType == Num(LoginType::Password) && !password.isEmpty();
    StoredAccount stored;
    stored.targetUser = QString::fromUtf8(toJsonText(user ? *user : UserInfo()));
    stored.password = keepsPassword ? encryptPassword(password) : QString("");
    stored.accountType = accountType;
    stored.logined = logined;
    return QString::fromUtf8(toJsonText(stored));
}

SavedAccount SavedAccount::fromJson(const QString& text)
{
    const auto stored = fromJsonText<StoredAccount>(text.toUtf8());
    SavedAccount account;
    account.user = std::make_shared<UserInfo>(fromJsonText<UserInfo>(stored.targetUser.value_or("").toUtf8()));
    account.accountType = stored.accountType;
    account.logined = stored.logined;
    if (stored.accountType == Num(LoginType::Password))
        account.password = decryptPassword(stored.password.value_or(""));
    return account;
}

void loadSavedAccounts()
{
    List<SavedAccount>& accounts = userState().savedAccounts;
    if (!accounts.empty())
        return;
    const QString text = app().prefs.getString("RJ_LOGIN_HISTORY");
    if (text.isEmpty()) {
        rememberAccount();
        return;
    }
    Json entries;
    try {
        entries = Json::parse(text.toStdString()).at("accountList");
    } catch (const std::exception& error) {
        qInfo("the saved accounts can't be read: %s", error.what());
    }
    for (const Json& entry : entries)
        try {
            const SavedAccount account = SavedAccount::fromJson(QString::fromStdString(entry.get<std::string>()));
            const auto same = [&](const SavedAccount& known) { return known.userId() == account.userId(); };
            if (std::ranges::none_of(accounts, same))
                accounts.push_back(account);
        } catch (const std::exception& error) {
            qInfo("a saved account can't be read and is left out: %s", error.what());
        }
}

void saveAccountHistory()
{
    StoredHistory history;
    history.accountList.emplace();
    for (const SavedAccount& account : userState().savedAccounts)
        history.accountList->push_back(account.toJson());
    app().prefs.setString("RJ_LOGIN_HISTORY", QString::fromUtf8(toJsonText(history)));
}

SavedAccount* findSavedAccount(Num userId)
{
    List<SavedAccount>& accounts = userState().savedAccounts;
    const auto found =
        std::ranges::find_if(accounts, [&](const SavedAccount& account) { return account.userId() == userId; });
    return found == accounts.end() ? nullptr : &*found;
}

static void apply(const AccountChange& change, UserInfo& user)
{
    for (const auto& [field, value] : {std::pair(&UserInfo::headImg, &change.headImg),
                                       {&UserInfo::nickName, &change.nickName},
                                       {&UserInfo::country, &change.country},
                                       {&UserInfo::province, &change.province},
                                       {&UserInfo::city, &change.city}})
        if (*value)
            user.*field = *value;
}

void updateSavedAccount(Num userId, const AccountChange& change)
{
    SavedAccount* account = findSavedAccount(userId);
    if (!account)
        account = &userState().savedAccounts.emplace_back(SavedAccount{userState().user, {}, "", true});
    account->accountType = change.accountType ? change.accountType : account->accountType;
    account->password = change.password.value_or(account->password);
    if (account->user)
        apply(change, *account->user);
    saveAccountHistory();
    app().events.post(AccountChangedEvent{});
}

void changeProfile(const AccountChange& change)
{
    UserState& state = userState();
    if (!state.user)
        return;
    apply(change, *state.user);
    emit state.changed();
    updateSavedAccount(state.user->userId.value_or(0), change);
    state.saveLoginEntity();
}

void markLoggedInAccount(Num userId)
{
    for (SavedAccount& account : userState().savedAccounts)
        account.logined = account.userId() == userId;
    if (userId >= 1) // the end of a session was told already
        app().events.post(LoginStateChangeEvent{true});
    saveAccountHistory();
}

void rememberAccount()
{
    UserState& state = userState();
    const auto isUser = [&](const SavedAccount& known) { return known.userId() == state.user->userId.value_or(0); };
    if (state.user && std::ranges::none_of(state.savedAccounts, isUser))
        state.savedAccounts.push_back({state.user, Num(LoginType::None), "", true});
}

} // namespace portal
