#include "portal/launcher/network_kind.h"

#include "portal/api/api_client.h"
#include "portal/app/core/app_context.h"

namespace portal {

Task<NetworkKind> checkNetworkKind()
{
    if (!apiClient().isOnline())
        co_return NetworkKind::NO_NET;
    const QString method = "isMobileNetwork";
    const QVariant nothing, no = false;
    constexpr int patience = 1000;
    const QVariant isMobile = co_await app().bridge.ask(HostChannel::App, method, nothing, no, patience);
    co_return isMobile.toBool() ? NetworkKind::MOBILE : NetworkKind::WIFI;
}

} // namespace portal
