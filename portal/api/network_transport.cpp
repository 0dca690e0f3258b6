#include "portal/api/network_transport.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/clock.h"
#include "portal/app/core/network_lines.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QNetworkAccessManager>
#include <QNetworkCookieJar>
#include <QNetworkReply>

#include <set>

namespace portal {
namespace {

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

// A body that can be read once. When a kept connection breaks before the answer, the network layer would send the
// request again by itself, and whatever it does would be done twice.
class BodyOnce : public QIODevice {
public:
    explicit BodyOnce(const QByteArray& body) : m_left(body) { open(ReadOnly | Unbuffered); }
    bool isSequential() const override { return true; }
    bool reset() override { return false; }
    bool atEnd() const override { return m_left.isEmpty(); }
    qint64 bytesAvailable() const override { return m_left.size(); }

protected:
    qint64 readData(char* to, qint64 most) override
    {
        const qint64 count = std::min<qint64>(most, m_left.size());
        std::copy_n(m_left.begin(), count, to);
        m_left.remove(0, count);
        return count;
    }
    qint64 writeData(const char*, qint64) override { return -1; }

private:
    QByteArray m_left;
};

} // namespace

class NetworkTransport::Network {
public:
    // What is under way ends with the old cookies.
    void forgetCookies()
    {
        lines.leave();
        m_cookies = std::make_shared<QNetworkCookieJar>();
    }

    // A manager opens six connections to a host and lets further requests wait for them.
    static constexpr int mostAtOnce = 6;
    NetworkLines lines{[this](QNetworkAccessManager& manager) { setUp(manager); }, mostAtOnce};
    std::set<QNetworkReply*> replies; // under way

private:
    void setUp(QNetworkAccessManager& manager) const
    {
        manager.setAutoDeleteReplies(false);
        manager.setCookieJar(m_cookies.get());
        m_cookies->setParent(nullptr);
        QObject::connect(&manager, &QObject::destroyed, [kept = m_cookies] {}); // they go after it
    }

    std::shared_ptr<QNetworkCookieJar> m_cookies = std::make_shared<QNetworkCookieJar>();
};

NetworkTransport::NetworkTransport() : m_network(std::make_unique<Network>()) {}

NetworkTransport::~NetworkTransport()
{
    while (!m_network->replies.empty())
        (*m_network->replies.begin())->abort();
}

void NetworkTransport::forgetCookies()
{
    m_network->forgetCookies();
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
    const bool isPost = request->method == "POST";
    const auto body = isPost ? new BodyOnce(request->body) : nullptr;
    if (isPost) {
        message.setHeader(QNetworkRequest::ContentLengthHeader, request->body.size());
        message.setAttribute(QNetworkRequest::DoNotBufferUploadDataAttribute, true);
    }
    QNetworkReply* const reply = m_network->lines.send([&](QNetworkAccessManager& manager) {
        return isPost                      ? manager.post(message, body)
               : request->method == "HEAD" ? manager.head(message)
                                           : manager.get(message);
    });
    if (body)
        body->setParent(reply);
    m_network->replies.insert(reply);

    QObject listener; // the reply still has signals under way when this step has ended
    Ending ending;
    Timer patience;
    Clock& clock = app().clock;
    // In two halves: when the phone wakes up after a long sleep, one is left to hear of what has arrived meanwhile.
    const auto waitForBytes = [&] {
        patience.stop();
        patience = clock.after(request->receiveMs / 2, [&] {
            patience = clock.after(request->receiveMs / 2, [&ending, reply] {
                ending.end(reply, HttpErrorKind::ReceiveTimeout, "the server stopped sending");
            });
        });
    };
    // Nothing tells that an empty body was sent: then one limit does for connection and answer.
    if (isPost && request->body.isEmpty())
        patience = clock.after(request->receiveMs, [&ending, reply] {
            ending.end(reply, HttpErrorKind::ReceiveTimeout, "no answer in time");
        });
    else
        patience = clock.after(request->connectMs, [&ending, reply] {
            ending.end(reply, HttpErrorKind::ConnectTimeout, "no connection in time");
        });
    const auto isTooMuch = [&](qint64 bytes) {
        constexpr qint64 errorPage = 1 << 20;
        const bool isGood = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt() == 200;
        return !reply->isFinished() && bytes > (isGood ? request->most : std::max(request->most, errorPage));
    };
    QObject::connect(reply, &QNetworkReply::requestSent, &listener, waitForBytes);
    QObject::connect(reply, &QNetworkReply::uploadProgress, &listener, waitForBytes);
    QObject::connect(reply, &QNetworkReply::downloadProgress, &listener, [&](qint64 received, qint64 total) {
        waitForBytes();
        if (request->progress)
            request->progress(received, total);
        if (isTooMuch(received))
            ending.end(reply, HttpErrorKind::TooLarge, "the reply is too large");
    });
    QObject::connect(reply, &QNetworkReply::metaDataChanged, &listener, [&] {
        if (isTooMuch(reply->header(QNetworkRequest::ContentLengthHeader).toLongLong()))
            ending.end(reply, HttpErrorKind::TooLarge, "the reply is too large");
    });
    if (hasSession)
        QObject::connect(reply, &QNetworkReply::redirected, &listener, [&](const QUrl& next) {
            if (next.host() == url.host() && (next.scheme() == url.scheme() || next.scheme() == "https"))
                emit reply->redirectAllowed();
            else
                ending.end(reply, HttpErrorKind::Unknown, "the server sends the request elsewhere");
        });
    const auto keepBytes = [&] {
        // A full disk takes a part first, and says why with the rest.
        for (QByteArray bytes = reply->readAll(); !bytes.isEmpty();) {
            const qint64 kept = file.write(bytes);
            if (kept <= 0)
                return ending.end(reply, HttpErrorKind::Unknown,
                                  "can't write " + request->saveTo + ": " + file.errorString());
            bytes.remove(0, kept);
        }
        if (isTooMuch(file.pos())) // the progress is told now and then only
            ending.end(reply, HttpErrorKind::TooLarge, "the reply is too large");
    };
    if (file.isOpen()) {
        constexpr qint64 pieceSize = 4 << 20; // of what waits to be written
        reply->setReadBufferSize(pieceSize);
        QObject::connect(reply, &QIODevice::readyRead, &listener, keepBytes);
    }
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
    // Of an answer that breaks off on a kept connection Qt may say that all is well. What it unpacks has no length.
    const QVariant length = reply->header(QNetworkRequest::ContentLengthHeader);
    const qint64 arrived = file.isOpen() ? file.size() : answer.body.size();
    const bool isWhole = request->method == "HEAD" || !length.isValid() || reply->hasRawHeader("Transfer-Encoding") ||
                         length.toLongLong() == arrived;
    const QNetworkReply::NetworkError error = reply->error();
    const QString errorText = reply->errorString();
    m_network->replies.erase(reply);
    reply->deleteLater();

    const bool refused = answer.status != 0 && (answer.status < 200 || answer.status > 299);
    if (ending.kind && !(refused && ending.kind == HttpErrorKind::TooLarge)) // the status says more
        throw HttpError(*ending.kind, ending.text);
    if (refused) {
        HttpError failure(HttpErrorKind::BadResponse, QString("the server answered %1").arg(answer.status));
        failure.reply = std::move(answer);
        throw failure;
    }
    if (error != QNetworkReply::NoError)
        throw HttpError(kindOf(error), errorText);
    if (!saved)
        throw HttpError(HttpErrorKind::Unknown, "can't write " + request->saveTo + ": " + file.errorString());
    if (!isWhole)
        throw HttpError(HttpErrorKind::Unknown, "the answer broke off");
    co_return answer;
}

} // namespace portal
