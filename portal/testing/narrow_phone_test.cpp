// Every page on a narrow phone: what the app itself says fits.
#include "portal/testing/sample_pages.h"

namespace portal {
namespace {

// Those that end early, or run out of their place.
QStringList cutTexts(const QQuickItem& item)
{
    QStringList cut;
    if (!item.isVisible())
        return cut;
    const bool runsOut = item.property("contentWidth").toDouble() > item.width() + 1;
    if (item.inherits("QQuickText") && (runsOut || item.property("truncated").toBool()))
        cut += item.property("text").toString();
    for (const QQuickItem* child : item.childItems())
        cut += cutTexts(*child);
    return cut;
}

TEST_F(SamplePages, NoTextIsCutOnANarrowPhone)
{
    host.answers["isPermissionGranted"] = true; // some pages don't stay without one
    startAs("ache", "lantern1");
    shell->window.resize(360, 780);
    for (const Route& route : shell->router->routes()) {
        const QString path = route.path;
        if (path == "/home_screen" || path.startsWith("/gallery")) // one goes on by itself, others try long texts
            continue;
        open(path, route.sample ? route.sample() : QVariantMap());
        advance(700);
        EXPECT_EQ(cutTexts(*shell->window.contentItem()).join(" | ").toStdString(), "") << route.path;
        shell->router->backToMain();
        advance(300);
    }
}

} // namespace
} // namespace portal
