#include "portal/api/api_client.h"

#include "portal/api/interceptors.h"
#include "portal/api/network_transport.h"
#include "portal/api/user_errors.h"
#include "portal/app/core/app_context.h"

#include <QNetworkInformation>

namespace portal {
namespace {

ApiClient* current = nullptr;

// A system that can't tell counts as connected.
bool hasConnection()
{
    if (!QNetworkInformation::loadBackendByFeatures(QNetworkInformation::Feature::Reachability))
        return true;
    return QNetworkInformation::instance()->reachability() != QNetworkInformation::Reachability::Disconnected;
}

} // namespace

ApiClient::ApiClient(std::unique_ptr<Transport> transport)
    : http(transport ? std::move(transport) : std::make_unique<NetworkTransport>()),
      files(std::make_unique<NetworkTransport>()), isOnline(hasConnection)
{
    const AppContext& context = app();
    m_apiBase = context.config.apiBasePath.value_or("");
    if (m_apiBase.isEmpty())
        m_apiBase = context.settings.text(context.config.isQwyMulti() ? "qwyApiBase" : "apiBase");
    m_cloudBase = context.config.cloudApiPath.value_or("");
    qInfo("api:%s", qUtf8Printable(m_apiBase));
    http.add(std::make_shared<ResponseCacheInterceptor>());
    http.add(std::make_shared<CommonInterceptor>(*this));
    http.add(std::make_shared<LoggingInterceptor>());
    app().describeError = describeApiError;
    current = this;
}

ApiClient::~ApiClient()
{
    if (current == this)
        current = nullptr;
    // The steps that wait go on now, and find everything else still here.
    http.close();
    files.reset();
}

QString ApiClient::address(Service service) const
{
    static constexpr const char* settings[] = {"", "", "reportHost", "gameLogHost", "gameServerHost", "counterHost"};
    if (service == Service::Portal)
        return m_apiBase;
    return service == Service::Cloud ? m_cloudBase : app().settings.text(settings[int(service)]);
}

void ApiClient::forgetSession()
{
    ignoreEarlierReplies();
    http.forgetCookies();
    qInfo("the cookies are cleared");
    app().prefs.setString("RJ_LOGIN_COOKIE", "");
}

void ApiClient::switchToFallbackApiBase()
{
    const QString fallback = app().settings.text("fallbackApiBase");
    if (m_apiBase.startsWith("https") && !fallback.isEmpty() && isOnline())
        m_apiBase = fallback;
}

ApiClient& apiClient()
{
    if (!current)
        throw std::logic_error("the API client isn't set up yet");
    return *current;
}

bool usesDefaultApiHost()
{
    const QUrl standard(app().settings.text("apiBase"));
    const QString host = standard.toString(QUrl::RemovePath | QUrl::RemoveQuery | QUrl::RemoveFragment);
    return !host.isEmpty() && app().config.apiBasePath.value_or("").startsWith(host);
}

} // namespace portal
