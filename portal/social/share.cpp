#include "portal/social/share.h"

#include "common/json.h"
#include "portal/api/client_version.h"
#include "portal/api/endpoints/app_config.h"
#include "portal/api/identity.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/router.h"

namespace portal {

void SharePageLogic::onReady()
{
    loadState([this] { return loadConfig(); });
}

Task<> SharePageLogic::loadConfig()
{
    const Num agentId = currentAgentId(), groupId = currentGroupId();
    const Num package = Num(app().config.packageType);
    const QString tid = app().host.subAgentId;
    try {
        const auto reply = co_await api(ep::loggerDetail, agentId, package, groupId, tid);
        m_configured = reply.entity;
    } catch (const std::exception& error) {
        tellFault(error);
    }
}

bool SharePageLogic::showsSlogan() const
{
    return app().config.isQwyMulti();
}

bool SharePageLogic::showsAccount() const
{
    return app().config.isKwzMulti();
}

bool SharePageLogic::hasMessenger() const
{
    return !app().launcher.wechatAppId(app().config, app().settings).isEmpty();
}

// "" where the publisher has no address.
QString SharePageLogic::buildShareUrl(bool forSharing) const
{
    const AppConfig& config = app().config;
    const QString package = clientVersion().firstUrl();
    const QString page = package.isEmpty() ? "" : app().settings.text("downloadPageUrl") + "?down=" + package;
    QString url = forSharing ? page : package;
    if (config.isQwyMulti() || (config.isCps() && forSharing))
        url = clientVersion().AppMainWebPage;
    else if (config.isKwzMulti() && !m_configured.isEmpty())
        url = m_configured;
    qInfo("url--->%s", qUtf8Printable(url));
    return url;
}

void SharePageLogic::shareToWeChat()
{
    const QString url = buildShareUrl(true);
    if (url.isEmpty())
        return;
    const bool isCommon = app().config.isCommon();
    const OrderedJson request{
        {"wxAppId", app().launcher.wechatAppId(app().config, app().settings).toStdString()},
        {"type", "0"},
        {"sceneType", "1"},
        {"url", url.toStdString()},
        {"title", isCommon ? "来岑霁，和朋友一起冒险！" : "岑霁总登录器全新改版上线！！"},
        {"desc", isCommon ? "新版本、新区服持续更新，欢迎加入" : "新版本、新区服持续更新，手机与电脑均可游戏"},
    };
    const QVariant text = QString::fromStdString(request.dump());
    spawn([text] {
        return [](QVariant request) -> Task<> { co_await app().bridge.call("wechatShare", request); }(text);
    });
}

void SharePageLogic::copyLink(bool tells)
{
    const QString url = buildShareUrl(false);
    if (url.isEmpty())
        return;
    copyToClipboard(url);
    if (tells) {
        showToast("复制链接成功");
        return;
    }
    m_copied = "【" + app().launcher.appName + "】" + url;
    emit copiedChanged();
}

void SharePageLogic::openMessenger()
{
    spawnOnce("messenger", [this] { return invite(); });
}

Task<> SharePageLogic::invite()
{
    co_await app().bridge.call("openWeChat");
    close();
}

void showShareSheet()
{
    router().show("social/ShareSheet.qml", std::make_shared<SharePageLogic>(), {.kind = PageKind::Sheet});
}

} // namespace portal
