#include "portal/app/home/remote_config.h"

#include "portal/app/core/app_context.h"

namespace portal {

namespace {
RemoteConfig* current = nullptr;
}

RemoteConfig& remoteConfig()
{
    Q_ASSERT(current);
    return *current;
}

RemoteConfig::RemoteConfig()
{
    apply({});
    current = this;
}

RemoteConfig::~RemoteConfig()
{
    current = nullptr;
}

void RemoteConfig::apply(const RemoteAppConfig& config)
{
    const Deployment& settings = app().settings;
    haoSoufuMap = config.haoSoufuMap.value_or("");
    versionScoreConfig = config.versionScoreConfig.value_or(0);
    showServerLabels = config.oemGameServerLabelConfig == 1;
    cloudServersEnabled = config.getOemCloudServersSwitch == 1;
    showGroupLabels = config.oemGameGroupLabelConfig == 1;
    cloudPageDarkUrl = config.cloudPageDeepUrl.value_or("");
    cloudPageLightUrl = config.cloudPageLightUrl.value_or("");
    cloudAutoLevelUrl = config.cloudAutoLevel ? *config.cloudAutoLevel : settings.text("cloudRuleUrl");
    cloudTutorialUrl = config.cloudTutorial ? *config.cloudTutorial : settings.text("cloudCourseUrl");
    rjBkH5Url = config.rjBkH5Url ? *config.rjBkH5Url : settings.text("tradingShopUrl");
    jvqBkH5Url = config.jvqBkH5Url ? *config.jvqBkH5Url : settings.text("jvqTradingShopUrl");
    chooseServerEnabled = config.chooseServerSwitch == 1;

    if (!config.labelDes)
        return;
    agentLabels.clear();
    for (const AgentLabelInfo& label : *config.labelDes)
        if (label.labelConfig == 1 && label.labelType != Text("1"))
            agentLabels.push_back(label);
    std::ranges::stable_sort(agentLabels, {}, [](const AgentLabelInfo& label) { return label.sort.value_or(0); });
}

Task<> RemoteConfig::load()
{
    const auto config = co_await api(ep::loggerGlobalConfig);
    apply(config.entity.value_or(RemoteAppConfig()));
}

Task<> RemoteConfig::loadPlayPage()
{
    const auto check = co_await api(ep::checkPlay);
    playPageType = check.entity ? check.entity->pageType.value_or(0) : 0;
}

Task<> RemoteConfig::loadCloudGameTypes()
{
    auto types = co_await api(ep::gameTypeInfo);
    if (types.entity.empty())
        co_return;
    std::ranges::stable_sort(types.entity, {}, [](const CloudGameType& type) { return type.gameType.value_or(0); });
    cloudGameTypes = std::move(types.entity);
}

} // namespace portal
