// What happens to every request on its way out and back, in this order: the response cache, the common headers with the
// session, the request log. Ordinary cookies are the transport's business.
#pragma once

#include "portal/api/http.h"

#include <QHash>
#include <QSet>

namespace portal {

class ApiClient;

// Answers requests that ask for it with "rjSaveRespCache" (milliseconds) from earlier replies.
class ResponseCacheInterceptor : public Interceptor {
public:
    std::optional<HttpReply> onRequest(HttpRequest& request) override;
    void onResponse(const HttpRequest& request, HttpReply& reply) override;

private:
    struct Entry {
        QByteArray body;
        qint64 validTill = 0; // ticks of the clock
        qint64 lastUse = 0;
    };
    QHash<QString, Entry> m_entries;
};

// Tells the backend who asks, signs, keeps the session cookie and notices when the session has ended.
class CommonInterceptor : public Interceptor {
public:
    explicit CommonInterceptor(ApiClient& client) : m_client(client) {}

    std::optional<HttpReply> onRequest(HttpRequest& request) override;
    void onResponse(const HttpRequest& request, HttpReply& reply) override;
    void onError(HttpError& error) override;

private:
    void captureCookie(const HttpRequest& request, const HttpReply& reply);
    void endSession(const HttpRequest& request);

    ApiClient& m_client;
    std::shared_ptr<bool> m_telling = std::make_shared<bool>(false);
};

// One debug line for each finished request ("portal.requests"), without its query. Paths that asked for it stay out.
class LoggingInterceptor : public Interceptor {
public:
    std::optional<HttpReply> onRequest(HttpRequest& request) override;
    void onResponse(const HttpRequest& request, HttpReply& reply) override;
    void onError(HttpError& error) override;

private:
    QSet<QString> m_silent;
};

} // namespace portal
