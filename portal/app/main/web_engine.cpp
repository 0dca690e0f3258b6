// What the app needs of the web engine in C++. It is a library of its own, loaded with the first page of the web: the
// engine takes longer to start than all the rest of the app.
#include <QHash>
#include <QQuickWebEngineProfile>
#include <QWebEngineUrlRequestInfo>
#include <QWebEngineUrlRequestInterceptor>

namespace {

// Tells the server of a page where the user came from, as a browser would.
class RefererOfFirstPages : public QWebEngineUrlRequestInterceptor {
public:
    using QWebEngineUrlRequestInterceptor::QWebEngineUrlRequestInterceptor;

    void expect(const QUrl& url, const QByteArray& referer) { m_referers[url] = referer; }
    void interceptRequest(QWebEngineUrlRequestInfo& request) override
    {
        if (const QByteArray referer = m_referers.take(request.requestUrl()); !referer.isEmpty())
            request.setHttpHeader("Referer", referer);
    }

private:
    QHash<QUrl, QByteArray> m_referers;
};

} // namespace

extern "C" Q_DECL_EXPORT void expectWebPage(const QString& url, const QString& referer)
{
    QQuickWebEngineProfile* profile = QQuickWebEngineProfile::defaultProfile();
    static auto* const referers = new RefererOfFirstPages(profile);
    profile->setUrlRequestInterceptor(referers);
    referers->expect(QUrl(url), referer.toUtf8());
}
