#include "portal/app/views/native.h"

#include "portal/app/core/helpers.h"
#include "portal/app/core/page_logic.h"

#include <QQmlEngine>

namespace portal {

// Small services for views.
class QmlApp : public QObject {
    Q_OBJECT
    Q_PROPERTY(QObject* toast READ toast CONSTANT)
public:
    explicit QmlApp(AppContext& app) : m_app(app) {}
    QObject* toast() const { return &m_app.toast; }

    // False when the tap came too soon after another one.
    Q_INVOKABLE bool acceptTap(int ms) const { return portal::acceptTap(ms); }

private:
    AppContext& m_app;
};

void registerNative(QQmlEngine& engine, AppContext& app, ThemeUtil& theme)
{
    Q_UNUSED(engine)
    static AppContext* shown = nullptr; // each engine asks anew; there is one app at a time
    static ThemeUtil* skin = nullptr;
    shown = &app;
    skin = &theme;
    qmlRegisterSingletonType<QmlApp>("portal", 1, 0, "App", [](QQmlEngine*, QJSEngine*) { return new QmlApp(*shown); });
    qmlRegisterSingletonType<ThemeUtil>("portal", 1, 0, "Skin", [](QQmlEngine*, QJSEngine*) {
        QQmlEngine::setObjectOwnership(skin, QQmlEngine::CppOwnership);
        return skin;
    });
    qmlRegisterUncreatableType<PageLogic>("portal", 1, 0, "PageLogic", "pages get theirs from the router");
}

} // namespace portal

#include "native.moc"
