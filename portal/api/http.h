// One request and its reply, on their way through the interceptors to the network and back.
#pragma once

#include "portal/api/model.h"
#include "portal/app/core/task.h"

#include <QByteArray>
#include <QUrl>

#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

namespace portal {

// Ends a request from outside. Copies share one state.
class CancelToken {
public:
    void cancel(const QString& reason) const;
    bool cancelled() const { return m_state->cancelled; }
    QString reason() const { return m_state->reason; }
    // At most one step, which runs at once when the token is cancelled already.
    void onCancel(std::function<void()> step) const;

private:
    struct State {
        bool cancelled = false;
        QString reason;
        std::function<void()> step;
    };
    std::shared_ptr<State> m_state = std::make_shared<State>();
};

// Few and in order; names are compared without regard to case.
using HttpHeaders = std::vector<std::pair<QByteArray, QByteArray>>;
const QByteArray* findHeader(const HttpHeaders& headers, const char* name);
void setHeader(HttpHeaders& headers, const char* name, const QByteArray& value);

struct HttpRequest {
    QByteArray method = "POST";
    QString base; // "" when `path` is a whole address
    QString path; // as the endpoint names it
    std::vector<std::pair<QString, QString>> query;
    HttpHeaders headers;
    QByteArray contentType = "application/json";
    QByteArray body;
    quint64 number = 0; // in the order of sending

    int connectMs = 15000;
    int receiveMs = 30000;  // from one piece to the next, and for the first: buttons wait for it
    qint64 most = 64 << 20; // bytes of the reply; a larger one is cut off
    CancelToken cancel;

    // For downloads: the reply's bytes go to this file. `progress` hears the bytes so far and all of them, or -1.
    QString saveTo;
    std::function<void(qint64 received, qint64 total)> progress;

    QUrl url() const;
};

struct HttpReply {
    int status = 200;
    HttpHeaders headers;
    QByteArray body;
    std::shared_ptr<const Json> json; // the body, once somebody has read it
};

// None for bytes that are no JSON, or JSON nested deeper than any reply of ours. A text with a damaged character, such
// as half of an emoji, keeps the rest.
std::shared_ptr<const Json> parseJson(const QByteArray& bytes);

// Whether the server says here that it doesn't know the session any more. Replies without envelope can't say it.
bool tellsSessionEnd(const HttpRequest& request, const HttpReply& reply);

// What the server or this app says about a refused or failed call.
class ApiException : public std::runtime_error {
public:
    ApiException(Num code, const QString& message);
    Num code;
    QString message;
};

enum class HttpErrorKind {
    Cancel,
    ConnectTimeout,
    SendTimeout,
    ReceiveTimeout,
    BadCertificate,
    BadResponse,
    TooLarge,
    Connection,
    Unknown
};
const char* kindName(HttpErrorKind kind);

class HttpError : public std::runtime_error {
public:
    HttpError(HttpErrorKind kind, const QString& message);

    HttpErrorKind kind;
    QString message;
    std::shared_ptr<const HttpRequest> request;
    std::optional<HttpReply> reply;
    std::optional<ApiException> cause; // what the interceptors made of it
};

// What carries requests. Failures are thrown as HttpError; so is a status outside 200 to 299, with its reply.
class Transport {
public:
    virtual ~Transport() = default;
    virtual Task<HttpReply> send(std::shared_ptr<const HttpRequest> request) = 0;
    // Later requests know none of the ordinary cookies, and replies under way bring none back.
    virtual void forgetCookies() {}
};

class Interceptor {
public:
    virtual ~Interceptor() = default;
    // May answer in place of the server; nothing is sent then.
    virtual std::optional<HttpReply> onRequest(HttpRequest&) { return {}; }
    // May throw an HttpError, which ends the request without a round through onError.
    virtual void onResponse(const HttpRequest&, HttpReply&) {}
    virtual void onError(HttpError&) {}
};

class HttpClient {
public:
    explicit HttpClient(std::unique_ptr<Transport> transport) : m_transport(std::move(transport)) {}

    // Each step runs in the order of adding.
    void add(std::shared_ptr<Interceptor> interceptor) { m_interceptors.push_back(std::move(interceptor)); }

    Task<HttpReply> send(HttpRequest request);
    quint64 lastSent() const { return m_sent; } // its number

    void forgetCookies();

    // Ends what is under way: its callers get a cancellation. Nothing is sent any more.
    void close();

private:
    std::unique_ptr<Transport> m_transport;
    std::vector<std::shared_ptr<Interceptor>> m_interceptors;
    quint64 m_sent = 0;
    const std::shared_ptr<bool> m_isClosed = std::make_shared<bool>(false);
};

} // namespace portal
