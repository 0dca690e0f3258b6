#include "portal/account/setting_logic.h"

#include "common/json.h"
#include "portal/account/cache_folder.h"
#include "portal/account/theme_switch.h"
#include "portal/api/model.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/home/app_upgrade.h"
#include "portal/app/theme/theme_util.h"
#include "portal/app/views/dialogs.h"
#include "portal/login/account_risk.h"
#include "portal/login/album.h"
#include "portal/login/logout.h"

#include <QBuffer>
#include <QImage>

namespace portal {
namespace {

QString cacheFolder()
{
    return app().globals.localPath("/res/extra/");
}

} // namespace

void SettingLogic::onInit()
{
    on<LoginStateChangeEvent>([this](const LoginStateChangeEvent&) { emit userChanged(); });
    on<AccountChangedEvent>([this](const AccountChangedEvent&) { emit userChanged(); });
    on<ThemeChangedEvent>([this](const ThemeChangedEvent&) { emit themeChanged(); });
}

void SettingLogic::onReady()
{
    spawn([this] { return measureCache(); });
}

bool SettingLogic::profileRisk() const
{
    return hasSecurityRisk();
}

bool SettingLogic::switchesTheme() const
{
    return !app().config.isQwyMulti();
}

QString SettingLogic::themeText() const
{
    if (!theme().hasSkin())
        return "深色模式/浅色模式";
    return theme().isDarkMode() ? "切换为浅色模式" : "切换为深色模式";
}

QString SettingLogic::cacheText() const
{
    return formatMegabytes(m_cacheSize) + "M";
}

QString SettingLogic::playerGroup() const
{
    return app().config.isKwzMulti() ? app().settings.text("playerGroup") : QString();
}

QString SettingLogic::versionText() const
{
    const QString& version = app().globals.version;
    const qsizetype lastDot = version.lastIndexOf('.');
    return "当前版本" + (lastDot > 0 ? version.left(lastDot) : version);
}

bool SettingLogic::hasNewVersion() const
{
    return !appUpgradeService().releaseNotes.isEmpty();
}

bool SettingLogic::hasOfficialAccount() const
{
    return app().config.isKwzMulti();
}

Task<> SettingLogic::measureCache()
{
    const QFuture<qint64> size = folderSize(cacheFolder());
    m_cacheSize = co_await size;
    emit cacheChanged();
}

void SettingLogic::clearCache()
{
    if (!std::exchange(m_clearing, true))
        spawn([this] { return deleteCache(); });
}

Task<> SettingLogic::deleteCache()
{
    const auto busy = showBusyDialog();
    const auto ended = qScopeGuard([this, busy] {
        busy->close();
        m_clearing = false;
        qInfo("清理成功");
    });
    const QFuture<qint64> size = folderSize(cacheFolder());
    const qint64 found = co_await size;
    if (found == 0)
        co_return;
    try {
        const QFuture<bool> deleted = deleteFolder(cacheFolder());
        co_await deleted;
        m_cacheSize = 0;
        emit cacheChanged();
        showToast("清除缓存成功");
    } catch (const std::exception& error) {
        qInfo("the cache isn't cleared: %s", error.what());
        showToast("清除缓存失败");
    }
}

void SettingLogic::toggleTheme()
{
    throttleTap([this] { spawnOnce("theme", [] { return portal::toggleTheme(); }); });
}

// The host opens the messenger with it, or not.
void SettingLogic::joinPlayerGroup()
{
    const auto setting = [](const char* name) { return app().settings.text(name).toStdString(); };
    const OrderedJson group{{"qqNumber", setting("playerGroup")},
                            {"qqKey", setting("playerGroupKey")},
                            {"qqKeyAndroid", setting("playerGroupKeyAndroid")}};
    const QVariant argument = QString::fromStdString(group.dump());
    spawnOnce("group", [argument] {
        return [](QVariant text) -> Task<> { co_await app().bridge.call("joinQQGroup", text); }(argument);
    });
}

void SettingLogic::checkVersion()
{
    offerNewVersion();
}

void SettingLogic::askLogout()
{
    spawn([this] { return showLogoutPrompt([this] { open("/replace_account_screen"); }); });
}

void SettingLogic::saveOfficialCode()
{
    spawnOnce("save", [this] { return saveCode(); });
}

Task<> SettingLogic::saveCode()
{
    const QUrl source = theme().url("kwz_multi_or_code", "png", theme().isDarkMode());
    QByteArray picture;
    QBuffer buffer(&picture);
    const bool isDrawn = QImage(source.isLocalFile() ? source.toLocalFile() : ':' + source.path()).save(&buffer, "PNG");
    const QString name = "wechat_or_code";
    bool isSaved = false;
    if (isDrawn)
        isSaved = co_await saveToAlbum(picture, name);
    showToast(isSaved ? "保存成功" : "保存失败");
}

} // namespace portal
