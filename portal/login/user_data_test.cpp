#include "portal/login/finish_login.h"
#include "portal/login/saved_accounts.h"
#include "portal/login/user_data.h"
#include "portal/login/user_state.h"
#include "portal/testing/offline.h"

namespace portal {

class UserData : public OfflineTest {
public:
    UserState state;
};

TEST_F(UserData, SavedAccountsReadBackAndABadOneCostsOnlyItself)
{
    context->settings.set("accountKey", "KTRVmBqzhNWcdjsPw48gkrtyvnbXJFea");
    for (const Num id : {1, 2, 3}) {
        UserInfo user;
        user.userId = id;
        state.savedAccounts.push_back({std::make_shared<UserInfo>(user), id, "pässword", id == 1});
    }
    saveAccountHistory();
    const QString stored = context->prefs.getString("RJ_LOGIN_HISTORY");
    EXPECT_FALSE(stored.contains("pässword"));

    Json history = Json::parse(stored.toStdString());
    history["accountList"].insert(history["accountList"].begin() + 1, "{damaged");
    history["accountList"].push_back(history["accountList"][0]);
    history["accountList"].push_back(5);
    context->prefs.setString("RJ_LOGIN_HISTORY", QString::fromStdString(history.dump()));
    state.savedAccounts.clear();
    loadSavedAccounts();
    ASSERT_EQ(state.savedAccounts.size(), 3u);
    EXPECT_EQ(state.savedAccounts[0].password, "pässword");
    EXPECT_EQ(state.savedAccounts[1].password, ""); // an SMS login keeps none
    EXPECT_EQ(state.savedAccounts[2].userId(), 3);

    context->prefs.setString("RJ_LOGIN_HISTORY", "");
    state.savedAccounts.clear();
    loadSavedAccounts();
    EXPECT_TRUE(state.savedAccounts.empty());
    UserInfo user;
    user.userId = 9;
    state.setSessionUser(user);
    loadSavedAccounts();
    ASSERT_EQ(state.savedAccounts.size(), 1u);
    EXPECT_EQ(state.savedAccounts[0].accountType, 0);
}

TEST_F(UserData, WhatCannotBeLoadedKeepsItsValue)
{
    answer("/qvx/user/isBindByInfo", R"({"bindTel": true, "bindPwd": null, "tel": "138"})");
    answer("/qvx/app/auth/getAccountStatus", R"({"code": 1})");
    EXPECT_FALSE(state.phoneBound) << "not known yet";
    UserInfo user;
    user.userId = 5;
    state.setSessionUser(user);
    int told = 0;
    const Subscription heard = context->events.listen<AccountChangedEvent>([&](const auto&) { ++told; });
    finish(loadBindInfo());
    EXPECT_EQ(state.phoneBound, true);
    EXPECT_EQ(state.boundPhone, "138");
    EXPECT_EQ(state.realNameResult->code, 1);
    world->replies.clear();
    finish(loadBindInfo());
    EXPECT_EQ(state.phoneBound, true);
    EXPECT_EQ(state.realNameResult->code, 1) << "a failed question says nothing";
    EXPECT_EQ(told, 2);

    answer("/smallTarget/app/group/getLatestNoticeList", R"([{"id": 12.0}])");
    finish(loadLatestNotices());
    EXPECT_EQ(lastBody()["groupId"], -1);
    world->replies.clear();
    finish(loadLatestNotices());
    EXPECT_EQ(state.latestNotices.at(0).id, 12);

    EXPECT_TRUE(state.isUserScoreShown());
    answer("/smallTarget/getLoggerConfig", R"({"isShowUserScore": 0, "versionHallShowFlag": 0})");
    finish(loadLoggerConfig());
    EXPECT_FALSE(state.isUserScoreShown());
    EXPECT_FALSE(client->versionHallShown);
    EXPECT_TRUE(state.isTradingBankShown());

    answer("/desensitization/word/list", "[]");
    finish(loadSensitiveWords());
    answer("/desensitization/word/list", R"(["a"])");
    finish(loadSensitiveWords());
    finish(loadSensitiveWords());
    EXPECT_EQ(countOf("/desensitization/word/list"), 2u);
    EXPECT_EQ(state.sensitiveWords.masked("cat"), "***");
}

TEST_F(UserData, ALoginWaitsForTheSlowestQuestionOnly)
{
    world->held["/qvx/user/isBindByInfo"];
    spawn(nullptr, loadBindInfo);
    EXPECT_EQ(countOf("/qvx/app/auth/getAccountStatus"), 1u);
    world->held.clear();
}

TEST_F(UserData, AnswersCountForNobodyOnceTheAppHasEnded)
{
    auto user = std::make_unique<UserState>();
    const auto isAsker = user->asker();
    EXPECT_TRUE(isAsker());
    user.reset();
    EXPECT_FALSE(isAsker());
}

TEST_F(UserData, NobodyInheritsWhatBelongsToTheLastUser)
{
    answer("/qvx/user/isBindByInfo", R"({"bindTel": true, "bindPwd": true, "tel": "138"})");
    answer("/qvx/app/auth/getAccountStatus", R"({"code": 1})");
    answer("/smallTarget/message/queryHintV2", R"({"count": 3})");
    const auto logIn = [&](Num id) {
        UserInfo user;
        user.userId = id;
        state.setSessionUser(user);
    };
    const auto knowsNothing = [&] {
        return !state.phoneBound && !state.passwordSet && state.boundPhone.isEmpty() && !state.realNameResult &&
               state.messageHintCount() == 0;
    };
    logIn(1);
    finish(loadBindInfo());
    finish(state.refreshMessageHints());
    EXPECT_EQ(state.messageHintCount(), 3);
    logIn(1); // the same one
    EXPECT_EQ(state.boundPhone, "138");
    logIn(2);
    EXPECT_TRUE(knowsNothing());
    finish(loadBindInfo());
    state.clearSession();
    EXPECT_TRUE(knowsNothing());

    logIn(3); // whose answers come when somebody else is there
    world->onRequest = [&](const HttpRequest&) { logIn(4); };
    finish(loadBindInfo());
    finish(state.refreshMessageHints());
    EXPECT_TRUE(knowsNothing());

    answer("/smallTarget/login", R"({"user": {"userId": 3}})");
    EXPECT_THROW(result(loginByPassword("three", "secret")), HttpError)
        << "nor does a late login replace the newer one";
}

} // namespace portal
