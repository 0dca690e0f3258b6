#include "portal/login/login_ways.h"

#include "portal/api/endpoints/app_config.h"
#include "portal/app/core/app_context.h"

namespace portal {

LoginWays& loginWays()
{
    static LoginWays ways;
    return ways;
}

Task<> selectOneKeyLoginProvider()
{
    const Num config = co_await checkOneClick();
    const bool isKnown = config >= 0 && config <= Num(OneKeyProvider::Umeng);
    loginWays().oneKeyProvider = isKnown && !app().globals.isEmulator ? OneKeyProvider(config) : OneKeyProvider::None;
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

} // namespace portal
