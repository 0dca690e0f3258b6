#include "portal/account/agreements.h"

#include "portal/api/identity.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/device.h"
#include "portal/app/core/helpers.h"
#include "portal/app/theme/theme_util.h"
#include "portal/app/views/web_links.h"
#include "portal/login/user_state.h"

#include <QLoggingCategory>

namespace portal {
namespace {

QString setting(const char* name)
{
    return app().settings.text(name);
}

// Scheme and host of the standard API.
QString apiHost()
{
    return QUrl(setting("apiBase")).toString(QUrl::RemovePath | QUrl::RemoveQuery | QUrl::RemoveFragment);
}

QString storedPage(const QString& name)
{
    return setting("imageHost") + "/image-storage/image/" + name;
}

struct Agreement {
    const char* title;
    QString url;
};

std::vector<Agreement> agreements()
{
    const AppInfoConfig& info = app().info;
    const QString cloud = apiHost() + "/api/ftl/protocol/cloud.html?themeModel=";
    const QString appeal = apiHost() + "/api/ftl/protocol/appeal.html?themeModel=";
    return {
        {"服务条款", themedUrl(info.service, storedPage("service.html"), storedPage("service-light.html"))},
        {"隐私政策", themedUrl(info.privacy, storedPage("privacy.html"), storedPage("privacy-light.html"))},
        {"第三方SDK目录", themedUrl(info.sdk, storedPage("sdk.html"), storedPage("sdk-light.html"))},
        {"云挂机服务协议", themedUrl(info.cloudDeviceAgreement, cloud + "2", cloud + "1")},
        {"中国移动认证服务条款", setting("mobileTermsUrl")},
        {"联通统一认证服务条款", setting("unicomTermsUrl")},
        {"天翼账号服务与隐私协议", setting("telecomTermsUrl")},
        {"申诉模块申诉协议", themedUrl("", appeal + "2", appeal + "1")},
    };
}

} // namespace

QString themedUrl(const QString& configured, const QString& darkDefault, const QString& lightDefault)
{
    if (!configured.isEmpty())
        return configured + (configured.contains('?') ? "&" : "?") +
               "themeModel=" + QString::number(int(theme().mode()));
    const QString url = theme().isDarkMode() ? darkDefault : lightDefault;
    qInfo("defaultUrl: %s", qUtf8Printable(url));
    return url;
}

ProtocolLogic::ProtocolLogic(const Arguments& arguments)
{
    const std::vector<Agreement> all = agreements();
    const Num index = std::clamp<Num>(arguments.value<Num>("index"), 0, Num(all.size()) - 1);
    m_title = all[size_t(index)].title;
    m_url = all[size_t(index)].url;
    qInfo("_url------->%s", qUtf8Printable(m_url));
}

QString AboutLogic::logo() const
{
    const QString& configured = app().info.companyLogoUrl;
    qInfo("companyLogoUrl--->%s", qUtf8Printable(configured));
    return themedUrl(configured, apiHost() + "/api/ftl/protocol/logo.png", storedPage("115_rj_log.png"));
}

QString AboutLogic::versionText() const
{
    const AppContext& context = app();
    return QString("当前版本：%1.%2.%3.%4(%5)")
        .arg(context.globals.version)
        .arg(currentGroupId())
        .arg(context.host.subAgentId, context.config.subTid)
        .arg(int(context.config.packageType));
}

QString AboutLogic::deviceText() const
{
    return m_showsDevice ? "OAID:" + app().globals.deviceId : QString();
}

QStringList AboutLogic::records() const
{
    const AppInfoConfig& info = app().info;
    return {"著作权号：" + info.copyright + "｜著作权人：" + info.companyName,
            "审批文号：" + info.approvalNumber + "｜出版物号：" + info.publicationNumber};
}

QString AboutLogic::icpText() const
{
    return app().info.icpText();
}

void AboutLogic::tap()
{
    if (++m_taps < 3)
        return;
    m_taps = 0;
    m_showsDevice = !m_showsDevice;
    QLoggingCategory::setFilterRules("portal.*.debug=true");
    emit deviceTextChanged();
}

void AboutLogic::openAgreement(int index)
{
    open("/protocol_screen", {{"index", index}});
}

void AboutLogic::openIcpLookup()
{
    if (!icpText().isEmpty())
        launchExternal(setting("icpLookupUrl"));
}

QVariantList ContactLogic::contacts() const
{
    const auto row = [](const char* label, const char* name) {
        return QVariantMap{{"label", label}, {"value", setting(name)}};
    };
    QVariantList rows{row("官方客服QQ", "serviceQq"), row("官方客服电话", "servicePhone")};
    if (app().config.isMultiEdition())
        rows += row("官方公众号", app().config.isKwzMulti() ? "officialAccountKwz" : "officialAccountQwy");
    return rows;
}

void ContactLogic::copy(const QString& value)
{
    copyToClipboard(value);
    showToast("复制成功");
}

void PermissionLogic::onReady()
{
    spawn([this] { return askHost(); });
}

Task<> PermissionLogic::askHost()
{
    const QStringList permissions{"phone", "storage", "microphone", "camera"};
    for (int i = 0; i < permissions.size(); ++i) {
        const QString& permission = permissions[i];
        const bool isGranted = co_await permissionStatus(permission);
        m_states[i] = isGranted;
        emit statesChanged();
    }
}

void PermissionLogic::openSystemSettings()
{
    spawnOnce("settings", [] { return openAppSettings(); });
}

} // namespace portal
