#include "portal/api/http.h"

#include "common/json.h"
#include "common/json_depth.h"

#include <QRegularExpression>

namespace portal {

void CancelToken::cancel(const QString& reason) const
{
    if (std::exchange(m_state->cancelled, true))
        return;
    m_state->reason = reason;
    if (const auto step = std::exchange(m_state->step, nullptr))
        step();
}

void CancelToken::onCancel(std::function<void()> step) const
{
    if (step && m_state->cancelled)
        step();
    else
        m_state->step = std::move(step);
}

const QByteArray* findHeader(const HttpHeaders& headers, const char* name)
{
    for (const auto& [known, value] : headers)
        if (known.compare(name, Qt::CaseInsensitive) == 0)
            return &value;
    return nullptr;
}

void setHeader(HttpHeaders& headers, const char* name, const QByteArray& value)
{
    for (auto& [known, old] : headers)
        if (known.compare(name, Qt::CaseInsensitive) == 0) {
            old = value;
            return;
        }
    headers.emplace_back(name, value);
}

QUrl HttpRequest::url() const
{
    QUrl url(base + path);
    if (query.empty())
        return url;
    // Values are encoded in full: "+" and "&" in a search word must arrive as they are.
    QString text = url.query(QUrl::FullyEncoded);
    for (const auto& [name, value] : query)
        text += (text.isEmpty() ? "" : "&") + QUrl::toPercentEncoding(name) + "=" + QUrl::toPercentEncoding(value);
    url.setQuery(text, QUrl::StrictMode);
    return url;
}

// Puts U+FFFD in place of bytes that are no UTF-8, and of each escaped surrogate that lacks its other half.
static QByteArray withWholeCharacters(const QByteArray& json)
{
    static const QRegularExpression escape(R"(\\(?:u(d[89ab]..)\\u(d[c-f]..)|u(d[89a-f]..)|.))",
                                           QRegularExpression::CaseInsensitiveOption);
    QString text = QString::fromUtf8(json);
    for (auto found = escape.match(text); found.hasMatch(); found = escape.match(text, found.capturedEnd()))
        if (found.capturedLength(3) > 0)
            text.replace(found.capturedStart(3), 4, "fffd");
    return text.toUtf8();
}

std::shared_ptr<const Json> parseJson(const QByteArray& bytes)
{
    if (common::NestsTooDeep({bytes.begin(), size_t(bytes.size())}))
        return nullptr;
    Json json = Json::parse(bytes.begin(), bytes.end(), nullptr, false);
    if (json.is_discarded()) {
        const QByteArray whole = withWholeCharacters(bytes);
        json = Json::parse(whole.begin(), whole.end(), nullptr, false);
    }
    return json.is_discarded() ? nullptr : std::make_shared<const Json>(std::move(json));
}

bool tellsSessionEnd(const HttpRequest& request, const HttpReply& reply)
{
    if (!reply.json || !reply.json->is_object() || findHeader(request.headers, "NotBaseResponse"))
        return false;
    const auto code = reply.json->find("code");
    return code != reply.json->end() && code->is_number_integer() && (*code == 101 || *code == 106);
}

ApiException::ApiException(Num code, const QString& message)
    : std::runtime_error((message.isEmpty() ? "请求失败，请稍后重试" : message).toStdString()), code(code),
      message(message)
{
}

const char* kindName(HttpErrorKind kind)
{
    static constexpr const char* names[] = {"cancel",         "connectTimeout",  "sendTimeout",
                                            "receiveTimeout", "badCertificate",  "badResponse",
                                            "tooLarge",       "connectionError", "unknown"};
    return names[int(kind)];
}

HttpError::HttpError(HttpErrorKind kind, const QString& message)
    : std::runtime_error(message.toStdString()), kind(kind), message(message)
{
}

void HttpClient::forgetCookies()
{
    if (m_transport)
        m_transport->forgetCookies();
}

void HttpClient::close()
{
    *m_isClosed = true;
    m_transport.reset();
}

Task<HttpReply> HttpClient::send(HttpRequest asked)
{
    asked.number = ++m_sent;
    // The client may go while the reply is awaited, and what the interceptors know with it.
    const auto interceptors = m_interceptors;
    const auto isClosed = m_isClosed;
    std::optional<HttpReply> reply;
    for (size_t i = 0; i < interceptors.size() && !reply; ++i)
        reply = interceptors[i]->onRequest(asked);
    const auto request = std::make_shared<const HttpRequest>(std::move(asked));
    std::optional<HttpError> failure;
    if (!reply) {
        try {
            if (!m_transport)
                throw HttpError(HttpErrorKind::Cancel, "the app ends");
            reply = co_await m_transport->send(request);
        } catch (const HttpError& error) {
            failure = error;
        } catch (const std::exception& error) {
            failure.emplace(HttpErrorKind::Unknown, QString::fromUtf8(error.what()));
        }
    }
    if (*isClosed)
        throw HttpError(HttpErrorKind::Cancel, "the app ends");
    if (failure) {
        failure->request = request;
        for (const auto& interceptor : interceptors)
            interceptor->onError(*failure);
        throw *failure;
    }
    try {
        for (const auto& interceptor : interceptors)
            interceptor->onResponse(*request, *reply);
    } catch (HttpError& error) {
        error.request = request;
        error.reply = *reply;
        throw;
    }
    co_return std::move(*reply);
}

} // namespace portal
