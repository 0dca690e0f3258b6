#include "portal/login/user_data.h"

#include "portal/api/api_client.h"
#include "portal/api/endpoints/social.h"
#include "portal/api/identity.h"
#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/login/user_state.h"

namespace portal {

Task<> askBindings()
{
    UserState& state = userState();
    const auto isAsker = state.asker();
    const auto binding = co_await api(ep::isBindByInfo);
    binding.check();
    if (!isAsker() || !binding.entity)
        co_return;
    state.phoneBound = binding.entity->bindTel.value_or(false);
    state.passwordSet = binding.entity->bindPwd.value_or(false);
    state.boundPhone = binding.entity->tel.value_or("");
}

Task<> askRealName()
{
    UserState& state = userState();
    const auto isAsker = state.asker();
    const auto realName = co_await api(ep::getAccountStatus);
    realName.check();
    if (isAsker())
        state.realNameResult = realName.entity;
}

Task<> loadBindInfo()
{
    const auto isAsker = userState().asker();
    // Both at the same time: a login waits for them.
    const auto bindings = runStep(nullptr, askBindings);
    const auto realName = runStep(nullptr, askRealName);
    co_await bindings;
    co_await realName;
    if (isAsker() && userState().isLoggedIn())
        app().events.post(AccountChangedEvent{});
}

Task<> loadLoggerConfig()
{
    const Num groupId = currentGroupId();
    const auto config = co_await api(ep::getLoggerConfig, groupId);
    if (!config.entity)
        co_return;
    userState().loggerConfig = config.entity;
    qInfo("_loggerConfigEntity---->%s", qUtf8Printable(toText(*config.entity)));
    apiClient().versionHallShown = userState().isVersionHallShown();
}

Task<> loadAppLoggerConfig()
{
    const Num agentId = currentAgentId();
    const Num package = Num(app().config.packageType);
    const Num groupId = currentGroupId();
    const QString tid = app().host.subAgentId;
    const auto config = co_await api(ep::getConfig, agentId, package, groupId, tid);
    if (config.entity)
        userState().appLoggerConfig = config.entity;
}

Task<> loadHrefModules()
{
    const auto modules = co_await api(ep::queryHrefModule);
    if (modules.entity)
        userState().linkModules = modules.entity;
    emit userState().linksChanged();
}

Task<> loadLatestNotices()
{
    const Num groupId = currentGroupId();
    const auto notices = co_await api(ep::getLatestNoticeList, groupId);
    if (notices)
        userState().latestNotices = notices.entity;
}

Task<> loadSensitiveWords()
{
    if (!userState().sensitiveWords.isEmpty())
        co_return;
    const auto words = co_await api(ep::wordList);
    userState().sensitiveWords = SensitiveWords(QStringList(words.entity.begin(), words.entity.end()));
}

void reportAppOpen()
{
    spawn(nullptr, [] { return ReportService::sendReport(0, 0, ""); });
}

void reportThemeMode(bool isDark)
{
    spawn(nullptr, [isDark] { return ReportService::sendReport(7, isDark ? 2 : 3, "theme"); });
}

} // namespace portal
