#include "portal/login/replace_account_logic.h"

#include "portal/app/core/app_context.h"
#include "portal/app/views/dialogs.h"
#include "portal/login/logout.h"
#include "portal/login/user_state.h"

namespace portal {

void ReplaceAccountLogic::onInit()
{
    on<LoginStateChangeEvent>([this](const LoginStateChangeEvent& event) {
        qInfo("event----->LoginStateChangeEvent{isLogin: %s}", event.isLogin ? "true" : "false");
        m_loginChanged = true;
        show();
    });
}

void ReplaceAccountLogic::onReady()
{
    loadSavedAccounts();
    show();
    spawn([this] { return load(); });
}

// A login made above this page was what the user came for. The pages above may still be closing.
void ReplaceAccountLogic::onShown()
{
    if (m_loginChanged)
        QMetaObject::invokeMethod(this, [this] { close(); }, Qt::QueuedConnection);
    else
        spawn([this] { return load(); });
}

bool ReplaceAccountLogic::onBack()
{
    userState().isLoggedIn() ? close() : returnTo("/main_screen");
    return true;
}

// Nicknames and pictures may have changed elsewhere. They aren't stored.
Task<> ReplaceAccountLogic::load()
{
    List<Text> names;
    for (const SavedAccount& account : userState().savedAccounts)
        names.push_back(account.user ? account.user->userName.value_or("") : "");
    const auto profiles = co_await api(ep::getAccountInfos, names);
    for (SavedAccount& account : userState().savedAccounts) {
        const auto isOf = [&](const AccountListEntry& entry) {
            return account.user && entry.accountName == account.user->userName.value_or("");
        };
        const auto profile = std::ranges::find_if(profiles.entity, isOf);
        if (profile == profiles.entity.end())
            continue;
        account.user->nickName = profile->nickname;
        account.user->headImg = profile->avatar;
    }
    show();
}

void ReplaceAccountLogic::show()
{
    std::vector<AccountRow> rows;
    for (const SavedAccount& account : userState().savedAccounts) {
        const UserInfo user = account.user ? *account.user : UserInfo();
        AccountRow& row = rows.emplace_back();
        row.userId = account.userId();
        row.userName = user.userName.value_or("");
        row.nickName = user.nickName.value_or("");
        row.headImg = user.headImg.value_or("");
        row.current = account.logined.value_or(false);
        row.selected = std::ranges::count(m_selected, row.userId) > 0;
    }
    m_rows.show(std::move(rows));
    emit selectionChanged();
}

void ReplaceAccountLogic::setManaging(bool managing)
{
    if (managing == m_managing)
        return;
    m_managing = managing;
    m_selected.clear();
    show();
}

void ReplaceAccountLogic::tap(int index)
{
    if (index < 0 || index >= m_rows.count()) // the row went before it was drawn anew
        return;
    const Num userId = m_rows[index].userId;
    if (m_managing) {
        if (std::erase(m_selected, userId) == 0)
            m_selected.push_back(userId);
        show();
        return;
    }
    const SavedAccount* account = findSavedAccount(userId);
    const auto& user = userState().user;
    if (account && !(user && account->user && user->userName == account->user->userName))
        submit([this, account = *account] { return switchTo(account); });
}

Task<> ReplaceAccountLogic::switchTo(SavedAccount account)
{
    const QString userName = account.user ? account.user->userName.value_or("") : "";
    const LoginType type = LoginType(account.accountType.value_or(0));
    if (type == LoginType::Captcha)
        openLogin({{"userName", userName}, {"loginByCaptcha", true}});
    else if (type == LoginType::None)
        co_await renewLogin(userName);
    else if (type != LoginType::Password)
        openLogin({});
    if (type != LoginType::Password)
        co_return;
    LoginDone done;
    done.type = type;
    done.password = account.password;
    done.askRealName = true;
    done.entity = co_await loginByPassword(userName, account.password);
    const bool isDone = co_await finishLogin(done);
    if (!isDone)
        co_return;
    co_await load();
    showToast("切换账号成功");
}

Task<> ReplaceAccountLogic::renewLogin(QString userName)
{
    co_await tell("您的登录已失效，需重新登录", "好的");
    openLogin({{"userName", userName}});
}

void ReplaceAccountLogic::openLogin(QVariantMap arguments)
{
    arguments["sourceScreen"] = "/replace_account_screen";
    open("/login_screen", arguments);
}

void ReplaceAccountLogic::addAccount()
{
    openLogin({});
}

void ReplaceAccountLogic::askLogout()
{
    spawn([] { return showLogoutPrompt({}); });
}

void ReplaceAccountLogic::toggleSelectAll()
{
    if (!m_managing)
        return;
    const bool hadAll = m_selected.size() == m_rows.rows().size();
    m_selected.clear();
    if (!hadAll)
        for (const AccountRow& row : m_rows.rows())
            m_selected.push_back(row.userId);
    show();
}

void ReplaceAccountLogic::deleteSelected()
{
    if (m_selected.empty())
        showToast("请选择账号");
    else
        spawnOnce("delete", [this] { return confirmDeletion(); });
}

Task<> ReplaceAccountLogic::confirmDeletion()
{
    const QString question = QString("确认将 %1 个账号从列表中删除吗？").arg(m_selected.size());
    const bool agreed = co_await confirmDelete(question);
    if (agreed)
        co_await deleteAccounts();
}

Task<> ReplaceAccountLogic::deleteAccounts()
{
    showToast("删除成功");
    List<SavedAccount>& accounts = userState().savedAccounts;
    bool wasCurrent = false;
    std::erase_if(accounts, [&](const SavedAccount& account) {
        const bool isSelected = std::ranges::count(m_selected, account.userId()) > 0;
        wasCurrent |= isSelected && account.logined.value_or(false);
        return isSelected;
    });
    m_selected.clear();
    saveAccountHistory();
    if (wasCurrent)
        userState().clearSession();
    show();
    if (!accounts.empty())
        co_return;
    const QString login = "/login_screen";
    co_await router().push(login);
    if (!userState().isLoggedIn())
        returnTo("/main_screen");
}

} // namespace portal
