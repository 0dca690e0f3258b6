// Where requests go out. Qt keeps its connections for the next request, and one may die without a word while the phone
// sleeps or changes its network: after a rest, and after any request without an answer, all are left behind.
#pragma once

#include <QDateTime>
#include <QNetworkReply>

#include <functional>
#include <limits>
#include <vector>

class QNetworkAccessManager;

namespace portal {

class NetworkLines : public QObject {
public:
    // `setUp` gets each new manager. No more than `mostAtOnce` requests share one.
    explicit NetworkLines(std::function<void(QNetworkAccessManager&)> setUp,
                          int mostAtOnce = std::numeric_limits<int>::max());

    // `begin` sends the request with the manager that it gets.
    QNetworkReply* send(const std::function<QNetworkReply*(QNetworkAccessManager&)>& begin);
    // Later requests get new connections. What is under way ends on the old ones.
    void leave();

private:
    struct Line;
    void onFinished(Line* line, const QNetworkReply& reply);

    const std::function<void(QNetworkAccessManager&)> m_setUp;
    const int m_mostAtOnce;
    std::vector<Line*> m_lines; // children, as are those that were left while they are needed
    QDateTime m_asked;          // the last time
};

} // namespace portal
