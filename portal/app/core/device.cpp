#include "portal/app/core/device.h"

#include "portal/app/core/app_context.h"

namespace portal {
namespace {
constexpr int patience = 3000;   // ms
constexpr int userTime = 600000; // for a question of the system
} // namespace

Task<NetworkKind> readNetworkKind()
{
    const QString method = "networkKind";
    const QVariant none;
    const QVariant wifi = "wifi";
    const QVariant kind = co_await app().bridge.ask(HostChannel::App, method, none, wifi, patience);
    co_return kind == "mobile" ? NetworkKind::MOBILE : kind == "none" ? NetworkKind::NO_NET : NetworkKind::WIFI;
}

Task<bool> permissionStatus(QString permission)
{
    const QString method = "isPermissionGranted";
    const QVariant argument = permission;
    const QVariant no = false;
    const QVariant isGranted = co_await app().bridge.ask(HostChannel::App, method, argument, no, patience);
    co_return isGranted.toBool();
}

Task<PermissionAnswer> requestPermission(QString permission)
{
    const QString method = "requestPermission";
    const QVariant argument = permission;
    const QVariant denied = "denied";
    const QVariant answer = co_await app().bridge.ask(HostChannel::App, method, argument, denied, userTime);
    co_return answer == "granted" ? PermissionAnswer::Granted
    : answer == "denied"          ? PermissionAnswer::Denied
                                  : PermissionAnswer::Refused;
}

Task<> openAppSettings()
{
    co_await app().bridge.call("openAppSettings");
}

} // namespace portal
