#include "portal/app/main/capture.h"

#include "portal/app/core/helpers.h"

#include <QDebug>

namespace portal {

Task<> capturePages(Shell& shell, QString folder)
{
    constexpr int pageMs = 900; // for the page to slide in and its pictures to load
    ensureDirectory(folder);
    shell.context.isLoggedIn = [] { return true; };
    for (const Route& route : shell.router->routes()) {
        PushOptions options;
        if (route.sample)
            options.arguments = route.sample();
        for (const bool dark : {false, true}) { // opened anew, since web pages keep the looks that they began with
            shell.theme.show(dark ? RJThemeMode::DARK_MODE : RJThemeMode::LIGHT_MODE);
            shell.router->open(route.path, options);
            co_await shell.context.clock.pause(pageMs);
            const QString name = QString(route.path).replace('/', '_') + (dark ? "_dark" : "_light");
            if (!shell.window.grabWindow().save(folder + '/' + name + ".png"))
                qInfo("can't write pictures into %s", qUtf8Printable(folder));
            shell.router->backToMain();
        }
    }
}

} // namespace portal
