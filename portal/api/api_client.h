// The way to the backend: one HTTP client with its interceptors, and the addresses of the services behind it. Made once
// at the start, after the host's configuration was read; calls are written with `api(...)` of endpoint.h.
#pragma once

#include "portal/api/endpoint.h"
#include "portal/api/http.h"

namespace portal {

class ApiClient {
public:
    // Tests hand in a transport of their own.
    explicit ApiClient(std::unique_ptr<Transport> transport = nullptr);
    ~ApiClient();

    HttpClient http;
    std::unique_ptr<Transport> files; // for downloads, which carry neither the backend's headers nor its cookies

    // Filled in by those who know.
    std::function<bool()> isDark = [] { return false; };
    std::function<bool()> isOnline;
    // The server no longer knows the session: logs out and tells the user. Ends when the user has read it.
    std::function<Task<>()> sessionExpired;
    // Ends the session on this side: its cookies are gone, and late replies to its requests neither bring them back nor
    // tell of its end.
    void forgetSession();
    CancelToken login; // of the last one that was asked for: once cancelled it brings neither a user nor his cookies
    // A new session begins: replies to earlier requests don't touch it.
    void ignoreEarlierReplies() { m_earlier = http.lastSent(); }
    bool isOfEarlierSession(const HttpRequest& request) const { return request.number <= m_earlier; }
    bool versionHallShown = false;
    Num userId = -1; // of the user who is logged in

    // "" for a service without address.
    QString address(Service service) const;

    // The portal API moves to its fallback address, until the app starts again.
    void switchToFallbackApiBase();

private:
    QString m_apiBase;
    QString m_cloudBase;
    quint64 m_earlier = 0; // the last request of the session before
};

// The one that was made last. Throws when there is none.
ApiClient& apiClient();

// Whether the configured API base is the default one.
bool usesDefaultApiHost();

} // namespace portal
