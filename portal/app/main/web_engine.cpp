// What the app needs of the web engine in C++. It is a library of its own, loaded with the first page of the web: the
// engine takes longer to start than all the rest of the app.
#include <QCoreApplication>
#include <QHash>
#include <QQuickWebEngineProfile>
#include <QVariant>
#include <QWebEngineUrlRequestInfo>
#include <QWebEngineUrlRequestInterceptor>

#include <memory>

namespace {

// Tells the server of a page where the user came from, as a browser would, and whether the app is dark.
class PageHeaders : public QWebEngineUrlRequestInterceptor {
public:
    void expect(const QUrl& url, const QByteArray& referer, bool isDark)
    {
        if (!referer.isEmpty())
            m_referers[url] = referer;
        m_isDark = isDark;
    }
    void interceptRequest(QWebEngineUrlRequestInfo& request) override
    {
        if (const QByteArray referer = m_referers.take(request.requestUrl()); !referer.isEmpty())
            request.setHttpHeader("Referer", referer);
        if (request.resourceType() == QWebEngineUrlRequestInfo::ResourceTypeMainFrame)
            request.setHttpHeader("themeId", m_isDark ? "1" : "2");
    }

private:
    QHash<QUrl, QByteArray> m_referers;
    bool m_isDark = false;
};

// One user's cookies and storage, which never reach the disk.
struct Session {
    PageHeaders headers;
    QQuickWebEngineProfile profile;
    Session() { profile.setUrlRequestInterceptor(&headers); }
};

// The views that show it hold it too. The engine wants every session gone before it ends with the app.
std::shared_ptr<Session>& session()
{
    static std::shared_ptr<Session> current;
    static bool isBegun = false;
    if (!std::exchange(isBegun, true)) {
        current = std::make_shared<Session>();
        QObject::connect(qApp, &QCoreApplication::aboutToQuit, [] { current.reset(); });
    }
    return current;
}

} // namespace

extern "C" Q_DECL_EXPORT void expectWebPage(const QString& url, const QString& referer, bool isDark)
{
    if (const auto current = session())
        current->headers.expect(QUrl(url), referer.toUtf8(), isDark);
}

extern "C" Q_DECL_EXPORT void joinWebSession(QObject* view)
{
    const auto current = session();
    if (!current)
        return;
    view->setProperty("profile", QVariant::fromValue(&current->profile));
    QObject::connect(view, &QObject::destroyed, [current] {});
}

extern "C" Q_DECL_EXPORT void forgetWebPages()
{
    if (session())
        session() = std::make_shared<Session>();
}
