#include "portal/app/core/network_lines.h"

#include "portal/app/core/app_context.h"

#include <QNetworkAccessManager>

#include <algorithm>
#include <utility>

namespace portal {

struct NetworkLines::Line : QObject {
    using QObject::QObject;
    QNetworkAccessManager manager;
    int underWay = 0;
};

NetworkLines::NetworkLines(std::function<void(QNetworkAccessManager&)> setUp, int mostAtOnce)
    : m_setUp(std::move(setUp)), m_mostAtOnce(mostAtOnce)
{
}

QNetworkReply* NetworkLines::send(const std::function<QNetworkReply*(QNetworkAccessManager&)>& begin)
{
    constexpr qint64 longestRest = 30000;
    const QDateTime now = app().clock.now(); // steady time may stand still while the phone sleeps
    if (std::abs(m_asked.msecsTo(now)) > longestRest)
        leave();
    m_asked = now;
    const auto isFree = [this](const Line* line) { return line->underWay < m_mostAtOnce; };
    auto line = std::ranges::find_if(m_lines, isFree);
    if (line == m_lines.end()) {
        line = m_lines.insert(line, new Line(this));
        m_setUp((*line)->manager);
    }
    ++(*line)->underWay;
    QNetworkReply* const reply = begin((*line)->manager);
    connect(reply, &QNetworkReply::finished, this, [this, line = *line, reply] { onFinished(line, *reply); });
    return reply;
}

void NetworkLines::onFinished(Line* line, const QNetworkReply& reply)
{
    if (--line->underWay == 0 && std::ranges::find(m_lines, line) == m_lines.end())
        line->deleteLater();
    const bool isAnswered = reply.attribute(QNetworkRequest::HttpStatusCodeAttribute).isValid() &&
                            reply.error() != QNetworkReply::OperationCanceledError; // so do time-outs end
    if (!isAnswered) // the other kept connections may be as dead
        leave();
}

void NetworkLines::leave()
{
    for (Line* line : std::exchange(m_lines, {}))
        if (line->underWay == 0)
            line->deleteLater();
}

} // namespace portal
