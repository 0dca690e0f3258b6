#include "portal/login/login_ways.h"

#include "portal/api/endpoints/app_config.h"
#include "portal/app/core/app_context.h"

namespace portal {

LoginWays& loginWays()
{
    static LoginWays ways;
    return ways;
}

// The carrier lets nobody in before it knows the app. A host that stays silent costs a log line.
static Task<> initOneKey()
{
    constexpr int patienceMs = 5000;
    const QVariant identity = QVariantMap{{"appKey", app().settings.text("oneKeyAppKey")},
                                          {"channel", "0"},
                                          {"secret", app().settings.text("oneKeySecret")}};
    const QString begin = "preInit", finish = "init";
    const QVariant none;
    co_await app().bridge.ask(HostChannel::OneKeyLogin, begin, identity, none, patienceMs);
    co_await app().bridge.ask(HostChannel::OneKeyLogin, finish, none, none, patienceMs);
}

Task<> selectOneKeyLoginProvider()
{
    const Num config = co_await checkOneClick();
    const bool isKnown = config >= 0 && config <= Num(OneKeyProvider::Umeng);
    loginWays().oneKeyProvider = isKnown && !app().globals.isEmulator ? OneKeyProvider(config) : OneKeyProvider::None;
    if (loginWays().oneKeyProvider == OneKeyProvider::Umeng && app().config.isKwzMulti())
        co_await initOneKey();
}

void initWechatForPackage(const QString& groupAppId)
{
    const AppConfig& config = app().config;
    const QString appId = app().launcher.wechatAppId(config, app().settings);
    const bool isWanted = config.isKwzMulti() || (config.isCommon() && !groupAppId.isEmpty() && !appId.isEmpty());
    loginWays().wechatReady = isWanted;
    if (!isWanted)
        return;
    const QVariant argument = appId;
    spawn(nullptr,
          [argument] { return [](QVariant id) -> Task<> { co_await app().bridge.call("initWechat", id); }(argument); });
}

Task<bool> openWechatLogin()
{
    constexpr int patienceMs = 10000;
    const QString method = "wechatLogin";
    const QVariant none, no = false;
    const QVariant isOpen = co_await app().bridge.ask(HostChannel::App, method, none, no, patienceMs);
    co_return isOpen.toBool();
}

} // namespace portal
