#include "portal/login/start_steps.h"

#include "portal/app/core/app_context.h"
#include "portal/login/finish_login.h"
#include "portal/login/login_ways.h"
#include "portal/login/saved_accounts.h"
#include "portal/login/user_data.h"
#include "portal/login/user_state.h"

#include <pugixml.hpp>

#include <QFileInfo>

namespace portal {
namespace {

// Pictures that new accounts once got.
const QStringList oldAvatars{"D0D55AAC05ED45D9B550F9D93BDE0412.png", "70F5F3A2868E4E49B2DDEE0793E4B305.png",
                             "C586AF9C920F4A9FB8350681A69BBFE3.png", "C0E908F36D204ED8B823E765739A0778.png",
                             "F14BE84163C94FCD8AB7FD51B8D7F78E.png", "AE51C04FDF5C4AEBAC6A210AB1C9CC66.png"};

// Both are always asked.
Task<bool> checkSessionValid()
{
    const auto status = co_await api(ep::checkLoginStatus);
    const auto token = co_await api(ep::checkLoginToken);
    const bool isUser = status.entity && status.entity->appUserStatus.value_or(false);
    co_return isUser&& token.entity&& token.entity->valid.value_or(false);
}

Task<> verifySession()
{
    const bool isValid = co_await checkSessionValid();
    if (!isValid)
        co_return;
    co_await loadBindInfo();
    const QString host = app().settings.text("imageHost");
    const auto& user = userState().user;
    const auto isOld = [&](const QString& name) {
        return user && user->headImg == host + "/image-storage/mervolt/head/" + name;
    };
    if (std::ranges::any_of(oldAvatars, isOld))
        changeProfile({.headImg = host + "/image-storage/UploadFile/Bug/2020/12/20201224165835.png"});
}

// The name in the older launcher's start settings, "" without one.
QString legacyLoginName()
{
    pugi::xml_document document;
    const QString file = app().settings.text("legacyStartSettings");
    if (file.isEmpty() || !document.load_file(file.toUtf8().constData()))
        return {};
    const pugi::xml_node group = document.select_node("(//class)[1]/group[@name='StartSetting']").node();
    return QString::fromUtf8(group.find_child_by_attribute("data", "name", "m_LoginName").attribute("value").value());
}

QString legacySealedPassword()
{
    const QString file = QFileInfo(app().globals.writablePath).path() + "/shared_prefs/Cocos2dxPrefsFile.xml";
    pugi::xml_document document;
    document.load_file(file.toUtf8().constData());
    return QString::fromUtf8(document.select_node("//string[@name='password']").node().child_value());
}

Task<> importLegacyLogin()
{
    const QString name = legacyLoginName().toLower();
    if (name.isEmpty())
        co_return;
    const QVariant sealed = legacySealedPassword();
    const QVariant opened = co_await app().bridge.call("getGameLoginPwd", sealed);
    const QString password = opened.toString();
    if (password.isEmpty())
        co_return;
    LoginDone done;
    done.type = LoginType::Password;
    done.password = password;
    done.revokedNotice = false;
    done.entity = co_await loginByPassword(name, password);
    co_await finishLogin(done);
}

} // namespace

Task<> checkLoginAtStart()
{
    try {
        if (userState().isLoggedIn()) {
            spawn(nullptr, [] { return userState().refreshMessageHints(); });
            co_await verifySession();
        } else {
            co_await importLegacyLogin();
        }
    } catch (const std::exception& error) {
        logException(error);
    }
}

Task<> prepareLogin()
{
    co_await loadLoggerConfig();
    co_await selectOneKeyLoginProvider();
    const auto& config = userState().loggerConfig;
    initWechatForPackage(config ? config->wxAppId.value_or("") : "");
    co_await checkLoginAtStart();
}

} // namespace portal
