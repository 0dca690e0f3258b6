#include "portal/api/network_transport.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/clock.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QNetworkAccessManager>
#include <QNetworkReply>

#include <set>

namespace portal {
namespace {

// No reply comes near this; what does is cut off before it eats the phone's memory.
constexpr qint64 largestReply = 64 << 20;

// Resumes the waiting step straight from the reply's signal, so that nothing is left waiting when the app ends.
struct Finished {
    QNetworkReply* reply;
    bool await_ready() const { return reply->isFinished(); }
    void await_suspend(std::coroutine_handle<> step) const
    {
        QObject::connect(reply, &QNetworkReply::finished, [step] { step.resume(); });
    }
    void await_resume() const {}
};

HttpErrorKind kindOf(QNetworkReply::NetworkError error)
{
    switch (error) {
    case QNetworkReply::OperationCanceledError:
        return HttpErrorKind::Cancel;
    case QNetworkReply::TimeoutError:
        return HttpErrorKind::ReceiveTimeout;
    case QNetworkReply::SslHandshakeFailedError:
        return HttpErrorKind::BadCertificate;
    case QNetworkReply::ConnectionRefusedError:
    case QNetworkReply::HostNotFoundError:
    case QNetworkReply::TemporaryNetworkFailureError:
    case QNetworkReply::NetworkSessionFailedError:
    case QNetworkReply::UnknownNetworkError:
    case QNetworkReply::ProxyConnectionRefusedError:
    case QNetworkReply::ProxyNotFoundError:
        return HttpErrorKind::Connection;
    default:
        return HttpErrorKind::Unknown;
    }
}

// Why this side ended a request. To end it resumes the waiting step, whose frame may be gone afterwards: whoever calls
// end() touches nothing more.
struct Ending {
    std::optional<HttpErrorKind> kind;
    QString text;
    void end(QNetworkReply* reply, HttpErrorKind why, const QString& what)
    {
        if (!kind) {
            kind = why;
            text = what;
            reply->abort();
        }
    }
};

} // namespace

struct NetworkTransport::Network {
    QNetworkAccessManager manager;
    std::set<QNetworkReply*> underWay;
};

NetworkTransport::NetworkTransport() : m_network(std::make_unique<Network>())
{
    m_network->manager.setAutoDeleteReplies(false);
}

NetworkTransport::~NetworkTransport()
{
    while (!m_network->underWay.empty())
        (*m_network->underWay.begin())->abort();
}

Task<HttpReply> NetworkTransport::send(std::shared_ptr<const HttpRequest> request)
{
    if (request->cancel.cancelled())
        throw HttpError(HttpErrorKind::Cancel, request->cancel.reason());
    const QUrl url = request->url();
    if (!url.scheme().startsWith("http") || url.host().isEmpty())
        throw HttpError(HttpErrorKind::Unknown, "no address for " + request->path);

    QFile file(request->saveTo);
    if (!request->saveTo.isEmpty() && !file.open(QIODevice::WriteOnly | QIODevice::Truncate))
        throw std::runtime_error(("can't write " + request->saveTo + ": " + file.errorString()).toStdString());

    QNetworkRequest message(url);
    for (const auto& [name, value] : request->headers)
        message.setRawHeader(name, value);
    if (request->method == "POST")
        message.setHeader(QNetworkRequest::ContentTypeHeader, request->contentType);
    // Who redirects a request to another host must not hand it the session.
    const bool hasSession = findHeader(request->headers, "rj-cookie");
    if (hasSession)
        message.setAttribute(QNetworkRequest::RedirectPolicyAttribute, QNetworkRequest::UserVerifiedRedirectPolicy);
    QNetworkAccessManager& manager = m_network->manager;
    QNetworkReply* const reply = request->method == "POST"   ? manager.post(message, request->body)
                                 : request->method == "HEAD" ? manager.head(message)
                                                             : manager.get(message);
    m_network->underWay.insert(reply);

    QObject listener; // the reply still has signals under way when this step has ended
    Ending ending;
    Timer patience;
    Clock& clock = app().clock;
    const auto waitForBytes = [&] {
        patience.stop();
        if (request->receiveMs > 0)
            patience = clock.after(request->receiveMs, [&ending, reply] {
                ending.end(reply, HttpErrorKind::ReceiveTimeout, "the server stopped sending");
            });
    };
    patience = clock.after(request->connectMs, [&ending, reply] {
        ending.end(reply, HttpErrorKind::ConnectTimeout, "no connection in time");
    });
    QObject::connect(reply, &QNetworkReply::requestSent, &listener, waitForBytes);
    QObject::connect(reply, &QNetworkReply::downloadProgress, &listener, [&](qint64 received, qint64 total) {
        waitForBytes();
        if (request->progress)
            request->progress(received, total);
        if (request->saveTo.isEmpty() && received > largestReply)
            ending.end(reply, HttpErrorKind::Unknown, "the reply is too large");
    });
    if (hasSession)
        QObject::connect(reply, &QNetworkReply::redirected, &listener, [&](const QUrl& next) {
            if (next.host() == url.host() && (next.scheme() == url.scheme() || next.scheme() == "https"))
                emit reply->redirectAllowed();
            else
                ending.end(reply, HttpErrorKind::Unknown, "the server sends the request elsewhere");
        });
    const auto keepBytes = [&] {
        const QByteArray bytes = reply->readAll();
        if (file.write(bytes) != bytes.size())
            ending.end(reply, HttpErrorKind::Unknown, "can't write " + request->saveTo + ": " + file.errorString());
    };
    if (file.isOpen())
        QObject::connect(reply, &QIODevice::readyRead, &listener, keepBytes);
    request->cancel.onCancel([&] { ending.end(reply, HttpErrorKind::Cancel, request->cancel.reason()); });

    const Finished finished{reply};
    co_await finished;

    patience.stop();
    request->cancel.onCancel(nullptr);
    HttpReply answer;
    answer.status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    for (const auto& header : reply->rawHeaderPairs())
        answer.headers.push_back(header);
    if (reply->isOpen()) { // one that was ended early isn't
        if (file.isOpen())
            keepBytes();
        else
            answer.body = reply->readAll();
    }
    const bool saved = !file.isOpen() || file.flush();
    const QNetworkReply::NetworkError error = reply->error();
    const QString errorText = reply->errorString();
    m_network->underWay.erase(reply);
    reply->deleteLater();

    if (ending.kind)
        throw HttpError(*ending.kind, ending.text);
    const bool refused = answer.status != 0 && (answer.status < 200 || answer.status > 299);
    if (refused) {
        HttpError failure(HttpErrorKind::BadResponse, QString("the server answered %1").arg(answer.status));
        failure.reply = std::move(answer);
        throw failure;
    }
    if (error != QNetworkReply::NoError)
        throw HttpError(kindOf(error), errorText);
    if (!saved)
        throw HttpError(HttpErrorKind::Unknown, "can't write " + request->saveTo + ": " + file.errorString());
    co_return answer;
}

} // namespace portal
