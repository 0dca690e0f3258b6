// Pages, sheets and dialogs are entries of one list. A route is a row: name, QML file, whether it needs a login,
// controller.
#pragma once

#include "portal/app/core/answer.h"
#include "portal/app/core/page_logic.h"

#include <QQmlComponent>
#include <QQuickItem>
#include <QUrlQuery>

#include <map>
#include <span>

namespace portal {

// What a page was opened with. Keys from the query ("/page?type=3") count where the arguments have none.
struct Arguments {
    QVariantMap given;
    QUrlQuery query;

    // Throws a Failure when the arguments have the key with another type. Text of the query that can't be read as one
    // counts as absent.
    template <class T>
    std::optional<T> find(const QString& key) const
    {
        const auto found = given.find(key);
        if (found == given.end() || !found->isValid() || found->isNull()) {
            QVariant text = query.queryItemValue(key, QUrl::FullyDecoded);
            if (!query.hasQueryItem(key) || !text.convert(QMetaType::fromType<T>()))
                return std::nullopt;
            return text.template value<T>();
        }
        if (!fits(*found, QMetaType::fromType<T>()))
            throw Failure("argument \"" + key + "\" has the wrong type: " + found->typeName());
        return found->template value<T>();
    }
    template <class T>
    T value(const QString& key, T otherwise = {}) const
    {
        return find<T>(key).value_or(std::move(otherwise));
    }
    template <class T>
    T required(const QString& key) const
    {
        if (auto found = find<T>(key))
            return *found;
        throw Failure("argument \"" + key + "\" is missing");
    }

private:
    static bool fits(const QVariant& value, QMetaType wanted);
};

enum class Login { No, Yes };

struct Route {
    const char* path;
    const char* page; // under portal/, as in "points/MallPage.qml"
    Login login;
    std::shared_ptr<PageLogic> (*make)(const Arguments&);
    // Arguments to open it with when every page is tried.
    QVariantMap (*sample)() = nullptr;
};

template <class Logic>
std::shared_ptr<PageLogic> make(const Arguments& arguments)
{
    if constexpr (std::is_constructible_v<Logic, const Arguments&>)
        return std::make_shared<Logic>(arguments);
    else
        return std::make_shared<Logic>();
}

enum class PageKind {
    Page,     // slides in from the right
    Login,    // a page that slides in from below
    Sheet,    // at the bottom, over a dimmed page
    Dialog,   // in the middle, over a dimmed page
    Busy,     // like a dialog, over a page that isn't dimmed
    Floating, // a small view at a place of its own; any tap takes it away
};

class Router;

// One open page, sheet or dialog.
class RouteEntry : public QObject, public std::enable_shared_from_this<RouteEntry> {
    Q_OBJECT
public:
    QString name() const { return m_name; } // its route, or its QML file
    QString page() const { return m_page; } // its QML file
    QVariantMap arguments() const { return m_arguments; }
    PageKind kind() const { return m_kind; }
    bool isPage() const { return m_kind == PageKind::Page || m_kind == PageKind::Login; }
    bool isOpen() const { return m_router; }
    bool isTop() const;
    std::shared_ptr<PageLogic> logic() const { return m_logic; }
    QQuickItem* item() const { return m_item; }
    // What it was closed with; nothing when somebody else closed it.
    QFuture<QVariant> result() const { return m_result.future(); }

    // Does nothing when it is already closed.
    void close(const QVariant& result = {});
    // Back key or a tap outside.
    Q_INVOKABLE void dismiss(bool byBack = false);

private:
    friend class Router;
    Router* m_router = nullptr; // none once closed
    QString m_name, m_page;
    QVariantMap m_arguments;
    PageKind m_kind = PageKind::Page;
    bool m_dismissable = true, m_closesByBack = false;
    std::shared_ptr<PageLogic> m_logic;
    Answer<QVariant> m_result;
    QPointer<QQuickItem> m_stage; // where it lies: the window, or a tab of the main screen
    QPointer<QQuickItem> m_layer; // holds the item, dims what is below, moves in and out
    QPointer<QQuickItem> m_item;
};

struct PushOptions {
    std::weak_ptr<RouteEntry> replaces = {}; // the page that makes room for it
    bool inTab = false;                      // inside the main screen's tab with the bar, when that is in sight
    QVariantMap arguments = {};
    QVariantMap loginArguments = {};
};

struct ShowOptions {
    PageKind kind = PageKind::Page;
    QString name = {};
    bool dismissable = true;   // by the back key or a tap outside
    bool closesByBack = false; // only by the key
    std::weak_ptr<RouteEntry> replaces = {};
    bool inTab = false;
    QPointF place = {};
    QVariantMap arguments = {};
};

class Router : public QObject {
    Q_OBJECT
public:
    // Pages become children of `stage`.
    Router(QQmlEngine& engine, QQuickItem& stage, std::span<const Route> routes);
    ~Router() override;

    // Opens a page and waits until it closes. A page that needs a login opens the login page first; when nobody logged
    // in there, the wait ends without a value.
    Task<QVariant> push(QString route, PushOptions options);
    Task<QVariant> push(const QString& route) { return push(route, PushOptions()); }
    // The same for callers that don't wait.
    void open(const QString& route, const PushOptions& options = {});

    // Shows a page, sheet or dialog that has no route. Throws a Failure when its QML file can't be used.
    std::shared_ptr<RouteEntry> show(const QString& page, const std::shared_ptr<PageLogic>& logic,
                                     const ShowOptions& options = {});

    // Closes what lies above the main screen, or above another open page. Pages within its tabs stay.
    void backToMain(const QString& name = {});
    // At the end of the app.
    void closeAll();
    // The back key: the top entry decides. False when only the first page is left and wants to go.
    bool back();

    // The main screen shows this tab: pages opened `inTab` lie on `stack`, and those of other tabs wait.
    void showTab(QQuickItem* stack);
    // Whether pages lie on a tab.
    bool isCovered(const QQuickItem* stack) const;

    std::shared_ptr<RouteEntry> top() const;
    // Where the user is, whatever dialogs are open: a page, or the tab of the main screen that shows. Only to compare.
    const QObject* place() const;
    // Tells whether the user is still there. After a wait, whoever opens something asks: elsewhere it would surprise
    // him.
    auto stay() const
    {
        return [this, here = QPointer(place())] { return here == place(); };
    }
    const std::vector<std::shared_ptr<RouteEntry>>& entries() const { return m_entries; }
    std::span<const Route> routes() const { return m_routes; }
    const Route* find(const QString& path) const;
    // Ends when nothing lies over the main screen, not even a dialog.
    Task<> mainScreenOnTop();

    // Makes the view of a page that lives inside another one, such as a tab. Its owner deletes it before the
    // controller.
    QQuickItem* build(const QString& page, PageLogic* logic, QQuickItem* parent, const QVariantMap& more = {});

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    friend class RouteEntry;
    Task<> login(PushOptions options);
    QString pageBelow(const std::shared_ptr<RouteEntry>& replaced) const;
    friend Task<bool> ensureLogin(QVariantMap loginArguments);
    std::vector<std::shared_ptr<RouteEntry>>::iterator placeFor(const RouteEntry& entry,
                                                                const std::shared_ptr<RouteEntry>& replaced);
    bool isTabInSight() const;
    bool isMainOnTop() const;
    void discard(const std::shared_ptr<RouteEntry>& entry);
    void closed(RouteEntry& entry, const QVariant& result);
    void tellShown(const QQuickItem* freed);
    void restack();
    Q_SLOT void sweep();
    void bury(const std::shared_ptr<RouteEntry>& entry);

    QQmlEngine& m_engine;
    QQuickItem& m_stage;
    std::span<const Route> m_routes;
    std::map<QString, std::unique_ptr<QQmlComponent>> m_components;
    std::vector<std::shared_ptr<RouteEntry>> m_entries;
    std::vector<std::shared_ptr<RouteEntry>> m_leaving; // closed, still moving out
    QPointer<QQuickItem> m_tab;                         // the stack of the tab that shows
    std::vector<Answer<bool>> m_forMain;                // who waits for the main screen
    bool m_ending = false;                              // no page takes the last one's place
    bool m_clearing = false;                            // several close at once; nobody in between is shown
};

Router& router();

// For buttons that need a user: true when one is logged in, now or after the login page that this opens. Callers share
// a login page that is open already.
Task<bool> ensureLogin(QVariantMap loginArguments = {});

// What the page that now shows was opened with.
QVariantMap routeArguments();

} // namespace portal
