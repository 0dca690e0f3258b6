// What becomes of the links in pages of the web, whichever of our pages they show in.
#pragma once

#include <QUrl>

#include <functional>

namespace portal {

enum class LinkTo {
    Web,  // a page for the browser
    Apps, // payments, phone numbers and the like: whatever app takes the link
};
// Opens a link outside this app; false when nothing does. Programs and documents of this device are never opened.
bool launchExternal(const QString& link, LinkTo to = LinkTo::Web);
// The system's part of it. Tests put their own here.
extern std::function<bool(const QUrl& link)> openOutside;

// Whether a web view can show it itself: the web, and a page's own pieces.
bool isWebLink(const QString& link);
// Whether a web view shows the link. What it doesn't show goes to the app that does.
bool showsWebLink(const QString& link);

// The program sets these when it has a web engine.
extern bool hasWebEngine;
// What the engine sends with the first request for a page: where the user came from, "" for nowhere. Pages learn the
// app's look as the backend does.
extern std::function<void(const QString& url, const QString& referer, bool isDark)> expectWebPage;
// Gives a view the user's own cookies and storage.
extern std::function<void(QObject* view)> joinWebSession;
// Pages that open from now on know nothing of what the earlier ones kept.
extern std::function<void()> forgetWebPages;

} // namespace portal
