#include "portal/app/core/app_context.h"

#include <QDebug>

namespace portal {

namespace {
AppContext* current = nullptr;
constexpr int hostPatience = 1500; // all of the host's start-up answers together, in ms
} // namespace

AppContext& app()
{
    Q_ASSERT(current);
    return *current;
}

bool hasApp()
{
    return current;
}

AppContext::AppContext(HostApp& host, const QString& data, const Deployment& deployment)
    : settings(deployment), prefs(data + "/preferences"), bridge(host, clock), info(settings), toast(clock),
      m_host(host)
{
    current = this;
}

AppContext::~AppContext()
{
    current = nullptr;
}

Task<> AppContext::loadHostValues()
{
    const qint64 end = clock.ticks() + hostPatience;
    const auto ask = [this, end](HostChannel channel, const char* method, const QVariant& argument,
                                 const QVariant& otherwise) {
        const int left = int(std::max<qint64>(end - clock.ticks(), 1));
        return bridge.ask(channel, method, argument, otherwise, left);
    };
    const QVariant none;
    const QVariant no = false;
    const QVariant emptyText = "";

    const QVariant deviceId = co_await ask(HostChannel::App, "getUuidForDevice", none, emptyText);
    globals.deviceId = deviceId.toString();
    const PackageInfo package = m_host.package();
    globals.setPackage(package);
    qInfo("GlobalDef _writablePath---->%s", qUtf8Printable(globals.writablePath));
    launcher.appName = package.displayName;
    qInfo("package name: %s  version: %s", qUtf8Printable(globals.packageName), qUtf8Printable(globals.version));
    const QVariant isEmulator = co_await ask(HostChannel::GameUtility, "isEmulator", none, no);
    globals.isEmulator = isEmulator.toBool();
    const QVariant macAddress = co_await ask(HostChannel::GameUtility, "getMacAddress", none, emptyText);
    globals.macAddress = macAddress.toString();
    const QVariant location = co_await ask(HostChannel::GameUtility, "getLocation", none, emptyText);
    globals.location = location.toString();
    const QVariant infoFile = "rj.json";
    const QVariant infoText = co_await ask(HostChannel::App, "readAssetsFile", infoFile, emptyText);
    info.load(infoText.toString());
    qInfo("-------End init");

    bridge.attach();
    const QVariant usualGame = launcher.gameInfoId;
    const QVariant gameInfoId = co_await ask(HostChannel::App, "getGameInfoId", none, usualGame);
    launcher.gameInfoId = gameInfoId.toString();
    const QVariant versionFile = "soversion.json";
    const QVariant versionText = co_await ask(HostChannel::App, "readAssetsFile", versionFile, emptyText);
    host.loadSoVersion(versionText.toString());
    const QVariant configFile = "config.xml";
    const QVariant configText = co_await ask(HostChannel::GameUtility, "readAssetsFile", configFile, emptyText);
    loadConfigXml(configText.toString(), config, host, configFault);
}

} // namespace portal
