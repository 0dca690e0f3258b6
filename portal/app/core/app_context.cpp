/*
 * Sets up the app's long-lived objects, makes them reachable through one global pointer, and fills
 * their fields with the host's answers. The pointer is valid from the end of the constructor until
 * the destructor runs. Loading first starts all questions and then collects the answers in a fixed
 * order, so fields fill one after another while other code may run in between.
 */
#include "portal/app/core/app_context.h"

#include <QDebug>

namespace portal {

namespace {
AppContext* current = nullptr;
constexpr int hostPatience = 1500; // for each of the host's start-up answers, in ms
} // namespace

AppContext& app()
{
    // Checked in debug builds only, so code that may run outside the context's life has to ask
    // hasApp() first.
    Q_ASSERT(current);
    return *current;
}

bool hasApp()
{
    return current;
}

// Members are built in the order of the header, not of this list: settings and clock come before
// the members that take them. `host` here is the parameter, which hides the HostConfig member of
// the same name.
AppContext::AppContext(HostApp& host, const QString& data, const Deployment& deployment)
    : settings(deployment), prefs(data + "/preferences"), bridge(host, clock), info(settings), toast(clock),
      waiting(clock), m_host(host)
{
    current = this;
}

AppContext::~AppContext()
{
    current = nullptr;
}

// All are asked at once and each has its own limit: a slow answer costs only itself.
Task<> AppContext::loadHostValues()
{
    const auto ask = [this](HostChannel channel, const char* method, const QVariant& argument,
                            const QVariant& otherwise) {
        return bridge.ask(channel, method, argument, otherwise, hostPatience);
    };
    const auto read = [&](HostChannel channel, const char* file) { return ask(channel, "readAssetsFile", file, ""); };
    // These variables hold questions already under way. Awaiting each where it is asked would add
    // up the limits: eight silent answers would take 8 × 1500 ms, 12 seconds instead of 1.5.
    auto deviceId = ask(HostChannel::App, "getUuidForDevice", {}, "");
    auto isEmulator = ask(HostChannel::GameUtility, "isEmulator", {}, false);
    auto macAddress = ask(HostChannel::GameUtility, "getMacAddress", {}, "");
    auto location = ask(HostChannel::GameUtility, "getLocation", {}, "");
    auto infoText = read(HostChannel::App, "rj.json");
    // The present value is its own fallback, so a silent host leaves it unchanged.
    auto gameInfoId = ask(HostChannel::App, "getGameInfoId", {}, launcher.gameInfoId);
    auto versionText = read(HostChannel::App, "soversion.json");
    auto configText = read(HostChannel::GameUtility, "config.xml");

    const PackageInfo package = m_host.package();
    globals.setPackage(package);
    qInfo("GlobalDef _writablePath---->%s", qUtf8Printable(globals.writablePath));
    launcher.appName = package.displayName;
    qInfo("package name: %s  version: %s", qUtf8Printable(globals.packageName), qUtf8Printable(globals.version));
    const QVariant device = co_await deviceId;
    globals.deviceId = device.toString();
    const QVariant emulator = co_await isEmulator;
    globals.isEmulator = emulator.toBool();
    const QVariant mac = co_await macAddress;
    globals.macAddress = mac.toString();
    const QVariant place = co_await location;
    globals.location = place.toString();
    const QVariant about = co_await infoText;
    info.load(about.toString());
    qInfo("-------End init");

    bridge.attach();
    const QVariant game = co_await gameInfoId;
    launcher.gameInfoId = game.toString();
    const QVariant library = co_await versionText;
    host.loadSoVersion(library.toString());
    const QVariant settingsText = co_await configText;
    // The result isn't needed here, because defaults stand in for what is missing. A silent host
    // gives an empty text, which can't be parsed and so fills configFault.
    loadConfigXml(settingsText.toString(), config, host, configFault);
}

} // namespace portal
