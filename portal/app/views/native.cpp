#include "portal/app/views/native.h"

#include "portal/app/core/helpers.h"
#include "portal/app/core/list_logic.h"
#include "portal/app/theme/theme_util.h"
#include "portal/app/views/dialogs.h"
#include "portal/app/views/fold_text.h"
#include "portal/app/views/gradient_shape.h"
#include "portal/app/views/movie_picture.h"
#include "portal/app/views/photos.h"
#include "portal/app/views/pictures.h"
#include "portal/app/views/video_player.h"
#include "portal/app/views/web_links.h"

#include <QGuiApplication>
#include <QLineF>
#include <QQmlEngine>
#include <QQuickWindow>
#include <QScreen>

namespace portal {

// Small services for views.
class QmlApp : public QObject {
    Q_OBJECT
    Q_PROPERTY(QObject* toast READ toast CONSTANT)
    Q_PROPERTY(QObject* waiting READ waiting CONSTANT)
    Q_PROPERTY(qreal pixelRatio READ pixelRatio CONSTANT)
    Q_PROPERTY(bool hasWebEngine READ hasWebEngine CONSTANT)
public:
    explicit QmlApp(AppContext& app) : m_app(app) {}
    QObject* toast() const { return &m_app.toast; }
    QObject* waiting() const { return &m_app.waiting; }
    qreal pixelRatio() const { return qGuiApp->primaryScreen()->devicePixelRatio(); }
    bool hasWebEngine() const { return portal::hasWebEngine; }
    // To be called right before the address is loaded.
    Q_INVOKABLE QString expectPage(const QString& url, const QString& referer) const
    {
        if (expectWebPage)
            expectWebPage(url, referer, theme().isDarkMode());
        return url;
    }
    Q_INVOKABLE void joinWebSession(QObject* view) const
    {
        if (portal::joinWebSession)
            portal::joinWebSession(view);
    }
    Q_INVOKABLE void forgetWebPages() const
    {
        if (portal::forgetWebPages)
            portal::forgetWebPages();
    }
    Q_INVOKABLE bool isWebLink(const QString& link) const { return portal::isWebLink(link); }
    Q_INVOKABLE bool showsWebLink(const QString& link) const { return portal::showsWebLink(link); }

    // False when the tap came too soon after another one.
    Q_INVOKABLE bool acceptTap(int ms) const { return portal::acceptTap(ms); }
    // The second of two quick taps at one place was meant for what the first one hit: false when something else has
    // come to lie there, even while the finger was down. With `once` it is false in any case.
    Q_INVOKABLE bool isMeant(QQuickItem* area, const QPointF& start, bool once)
    {
        constexpr int quickMs = 400, slip = 20;
        const QPointF place = area->mapToScene(start);
        const qint64 now = m_app.clock.ticks();
        const QPointer<RouteEntry> page = router().top().get();
        const bool isSecond = m_lastPlace && now - m_lastTap < quickMs && QLineF(*m_lastPlace, place).length() < slip;
        if (isSecond && (once || area != m_lastArea || page != m_lastPage))
            return false;
        m_lastPlace = place;
        m_lastTap = now;
        m_lastArea = area;
        m_lastPage = page;
        return true;
    }
    // Takes the focus from the text field that has it, so that the keyboard goes.
    Q_INVOKABLE void dropFocus() const
    {
        auto* window = qobject_cast<QQuickWindow*>(qGuiApp->focusWindow());
        if (window && window->activeFocusItem())
            window->activeFocusItem()->setFocus(false);
    }
    Q_INVOKABLE QString picture(const QString& source, const QUrl& error, const QString& fit, qreal radius,
                                int tries = 1) const
    {
        return Pictures::address(source, error, fit, radius * pixelRatio(), tries);
    }
    Q_INVOKABLE QString firstCharacters(const QString& text, int count) const
    {
        return portal::firstCharacters(text, count);
    }
    Q_INVOKABLE QString resized(const QString& address, qreal width) const
    {
        return portal::ossResizeUrl(address, width);
    }
    Q_INVOKABLE void copy(const QString& text, const QString& told) const
    {
        copyToClipboard(text);
        showToast(told);
    }
    // Runs of [text, colour, bold] as one text of the kind StyledText. Nothing in them is read as markup.
    Q_INVOKABLE QString styled(const QVariantList& runs) const { return portal::styledText(runs); }
    Q_INVOKABLE QVariantMap fold(const QString& text, const QFont& font, qreal width, int lines,
                                 const QString& link) const
    {
        const Fold folded = foldText(text, font, width, lines, link);
        return {{"cut", folded.cut}, {"text", folded.text}, {"end", folded.end}};
    }
    Q_INVOKABLE bool isMoving(const QUrl& address) const { return MoviePicture::isMoving(address); }
    Q_INVOKABLE qreal dialogWidth(qreal width, qreal height) const { return portal::dialogWidth(width, height); }
    Q_INVOKABLE int estimateLineCount(int width, int fontSize, const QString& text) const
    {
        return portal::estimateLineCount(width, fontSize, text);
    }

private:
    AppContext& m_app;
    std::optional<QPointF> m_lastPlace; // of a tap that counted, in the window
    qint64 m_lastTap = 0;               // in clock ticks
    QPointer<QQuickItem> m_lastArea;    // that it hit
    QPointer<RouteEntry> m_lastPage;    // on top then
};

void registerNative(QQmlEngine& engine, AppContext& app, ThemeUtil& theme, const FetchPicture& fetch)
{
    static AppContext* shown = nullptr; // each engine asks anew; there is one app at a time
    static ThemeUtil* skin = nullptr;
    shown = &app;
    skin = &theme;
    MoviePicture::fetch = fetch;
    engine.addImageProvider("picture", new Pictures(fetch));
    engine.addImageProvider("missing", new MissingPictures);
    static bool registered = false;
    if (std::exchange(registered, true))
        return;
    qmlRegisterSingletonType<QmlApp>("portal", 1, 0, "App", [](QQmlEngine*, QJSEngine*) { return new QmlApp(*shown); });
    qmlRegisterSingletonType<ThemeUtil>("portal", 1, 0, "Skin", [](QQmlEngine*, QJSEngine*) {
        QQmlEngine::setObjectOwnership(skin, QQmlEngine::CppOwnership);
        return skin;
    });
    qmlRegisterType<GradientShape>("portal", 1, 0, "GradientShape");
    qmlRegisterType<MoviePicture>("portal", 1, 0, "MoviePicture");
    qmlRegisterType<PhotoView>("portal", 1, 0, "PhotoView");
    qmlRegisterType<VideoPicture>("portal", 1, 0, "VideoPicture");
    qmlRegisterUncreatableType<VideoPlayer>("portal", 1, 0, "VideoPlayer", "pages get theirs from their controllers");
    qmlRegisterUncreatableType<PageLogic>("portal", 1, 0, "PageLogic", "pages get theirs from the router");
    qmlRegisterUncreatableType<ListLogicBase>("portal", 1, 0, "ListLogic", "pages get theirs from the router");
}

} // namespace portal

#include "native.moc"
