#include "portal/account/theme_switch.h"

#include "portal/app/core/app_context.h"
#include "portal/app/home/app_upgrade.h"
#include "portal/app/home/theme_download.h"
#include "portal/app/theme/theme_util.h"
#include "portal/app/views/dialogs.h"

namespace portal {
namespace {

// Whether this launcher can show a dark skin that needs a newer one. If not, offers the update.
Task<bool> supportsDarkMode(int neededPackage)
{
    if (app().config.masterPackageId >= neededPackage)
        co_return true;
    const bool agreed =
        co_await confirm("当前登录器版本不支持使用深色模式，请您先升级后再进行模式切换", "以后再说", "立即更新");
    if (agreed)
        offerNewVersion();
    co_return false;
}

// False when the user has to wait for another app, gave the download up, or is in dark mode already by it.
Task<bool> installFittingSkin()
{
    if (theme().skinMatchesApp())
        co_return true;
    const auto stays = router().stay();
    const auto pack = co_await askForThemePack();
    if (!stays())
        co_return false;
    if (!pack) {
        showToast("获取主题有误，请重试");
        co_return false;
    }
    if (isThemeSkinCurrent(pack->md5.value_or("")))
        co_return true;
    const int neededPackage = pack->andVersionNum.value_or("0").toInt();
    const bool isSupported = co_await supportsDarkMode(neededPackage);
    if (!isSupported)
        co_return false;
    const bool hasSkin = theme().hasSkin();
    co_await showThemeSwitchDialog(*pack, hasSkin); // switches by itself
    if (theme().isDarkMode())
        showToast("切换成功");
    co_return false;
}

class ThemeModeLogic : public PageLogic {
    Q_OBJECT
public:
    Q_INVOKABLE void choose(bool dark)
    {
        if (dark != theme().isDarkMode())
            theme().setMode(dark ? RJThemeMode::DARK_MODE : RJThemeMode::LIGHT_MODE);
    }
};

} // namespace

void offerNewVersion()
{
    if (appUpgradeService().releaseNotes.isEmpty()) {
        showToast("已经是最新版本");
        return;
    }
    spawn(nullptr, [] { return []() -> Task<> { co_await showNewVersionDialog(); }(); });
}

Task<> toggleTheme()
{
    if (theme().isDarkMode()) {
        theme().setMode(RJThemeMode::LIGHT_MODE);
        showToast("切换成功");
        co_return;
    }
    const bool isReady = co_await installFittingSkin();
    if (!isReady)
        co_return;
    theme().setMode(RJThemeMode::DARK_MODE);
    showToast("切换成功");
}

Task<> chooseTheme()
{
    if (!theme().isDarkMode()) {
        const bool isReady = co_await installFittingSkin();
        if (!isReady)
            co_return;
    }
    showThemeModeSheet();
}

void showThemeModeSheet()
{
    ShowOptions options;
    options.kind = PageKind::Sheet;
    router().show("account/ThemeModeSheet.qml", std::make_shared<ThemeModeLogic>(), options);
}

} // namespace portal

#include "theme_switch.moc"
