#include "portal/app/home/privacy_consent.h"

#include "portal/app/core/app_context.h"
#include "portal/app/views/dialogs.h"
#include "portal/app/views/web_links.h"

namespace portal {
namespace {

constexpr auto shownKey = "LAST_SHOW_SPLASH_PERMISSION_DIALOG_TIME";
constexpr auto permissionText =
    "[电话权限/"
    "设备状态信息]\n获取设备唯一标识符、手机号、IMEI、IMSI、OAID、目的为保障账号安全、正常游戏体验，特地向您申请"
    "该权限。您可以在系统设置中关闭授权，但可能会影响部分功能的使用。\n[存储权限]"
    "\n允许保存图片和资源下载更新等游戏功能。"
    "为保证您的正常游戏体验，特地向您申请该权限。";

// The paragraph with links to the agreements.
class AgreementText : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool shown READ shown NOTIFY changed)
public:
    bool shown() const { return m_shown; }
    void hide()
    {
        m_shown = false;
        emit changed();
    }
    Q_INVOKABLE void openLink(const QString& name)
    {
        const AppInfoConfig& info = app().info;
        const QString address = name == "service" ? info.service : name == "privacy" ? info.privacy : info.sdk;
        if (!address.isEmpty())
            launchExternal(address);
    }

signals:
    void changed();

private:
    bool m_shown = true;
};

// First the agreements, then the permissions. There is no way around them but out of the app.
Task<bool> showConsent()
{
    const auto agreement = std::make_shared<AgreementText>();
    std::shared_ptr<Dialog> dialog;
    DialogText text;
    text.title = "用户协议和隐私政策";
    text.mainText = "同意并继续";
    text.secondText = "退出应用";
    text.content = "app/home/AgreementText.qml";
    text.contentLogic = agreement;
    text.mayClose = [&dialog, agreement](Choice choice) {
        if (choice == Choice::Second) {
            spawn(nullptr, [] { return []() -> Task<> { co_await app().bridge.call("exit"); }(); });
            return false;
        }
        if (!agreement->shown())
            return true;
        DialogText next = dialog->text();
        next.title = "权限说明";
        next.message = permissionText;
        agreement->hide();
        dialog->change(next);
        return false;
    };
    DialogPicture picture;
    picture.name = "ic_permission_dialog_top";
    dialog = openDialog(text, picture);
    const Choice choice = co_await dialog->choice();
    co_return choice == Choice::Main;
}

} // namespace

Task<bool> showPrivacyConsentOnce()
{
    constexpr int patienceMs = 1500;
    if (app().prefs.getInt(shownKey) >= 1)
        co_return true;
    const QString method = "needShownSplashPermissionDialog";
    const QVariant none;
    const QVariant no = false;
    const QVariant isNeeded = co_await app().bridge.ask(HostChannel::App, method, none, no, patienceMs);
    if (!isNeeded.toBool())
        co_return true;
    const bool isAgreed = co_await showConsent();
    if (isAgreed)
        app().prefs.setInt(shownKey, app().clock.now().toSecsSinceEpoch());
    co_return isAgreed;
}

} // namespace portal

#include "privacy_consent.moc"
