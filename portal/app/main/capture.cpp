#include "portal/app/main/capture.h"

#include "portal/app/core/helpers.h"
#include "portal/app/views/dialogs.h"
#include "portal/cloud/cloud_devices.h"
#include "portal/login/finish_login.h"

#include <QDebug>

namespace portal {
namespace {

// Somebody of the sample world, so that no page is empty.
Task<> logIn()
{
    const QString account = "ache", password = "lantern1";
    LoginDone done;
    done.type = LoginType::Password;
    done.password = password;
    done.entity = co_await loginByPassword(account, password);
    co_await finishLogin(done);
    co_await cloudDevices().load(); // what can be merged is chosen from those that are known
}

} // namespace

Task<> capturePages(Shell& shell, QString folder)
{
    constexpr int restMs = 750; // for the page to slide in, and what it shows to load
    ensureDirectory(folder);
    try {
        co_await logIn();
    } catch (const std::exception& error) {
        qInfo("nobody is logged in, so pages will be empty: %s", error.what());
        shell.context.isLoggedIn = [] { return true; };
    }
    for (const Route& route : shell.router->routes()) {
        PushOptions options;
        if (route.sample)
            options.arguments = route.sample();
        for (const bool dark : {false, true}) { // opened anew, since web pages keep the looks that they began with
            shell.theme.show(dark ? RJThemeMode::DARK_MODE : RJThemeMode::LIGHT_MODE);
            hideTopNotice(); // it would lie over many pages
            shell.router->open(route.path, options);
            for (int i = 0; i < 2; ++i) // the first film holds everything up for a while
                co_await shell.context.clock.pause(restMs);
            const QString name = QString(route.path).replace('/', '_') + (dark ? "_dark" : "_light");
            if (!shell.window.grabWindow().save(folder + '/' + name + ".png"))
                qInfo("can't write pictures into %s", qUtf8Printable(folder));
            shell.router->backToMain();
        }
    }
}

} // namespace portal
