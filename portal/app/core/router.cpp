#include "portal/app/core/router.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/not_built.h"
#include "portal/app/core/session_notice.h"

#include <QDebug>
#include <QKeyEvent>
#include <QQuickWindow>

namespace portal {

namespace {

Router* current = nullptr;
constexpr auto loginRoute = "/login_screen";
constexpr auto mainRoute = "/main_screen";
constexpr auto startRoute = "/home_screen";

QString withoutQuery(const QString& route)
{
    return route.left(route.indexOf('?'));
}

bool isNumber(QMetaType type)
{
    switch (type.id()) {
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::LongLong:
    case QMetaType::ULongLong:
    case QMetaType::Double:
    case QMetaType::Float:
        return true;
    default:
        return false;
    }
}

} // namespace

Router& router()
{
    Q_ASSERT(current);
    return *current;
}

QVariantMap routeArguments()
{
    const auto& entries = router().entries();
    const auto page = std::find_if(entries.rbegin(), entries.rend(), [](const auto& entry) { return entry->isPage(); });
    return page == entries.rend() ? QVariantMap() : (*page)->arguments();
}

bool Arguments::fits(const QVariant& value, QMetaType wanted)
{
    const QMetaType type = value.metaType();
    return type == wanted || (isNumber(type) && isNumber(wanted));
}

bool RouteEntry::isTop() const
{
    return m_router && m_router->top().get() == this;
}

void RouteEntry::close(const QVariant& result)
{
    if (Router* router = std::exchange(m_router, nullptr))
        router->closed(*this, result);
}

void RouteEntry::dismiss(bool byBack)
{
    if (!m_router || (m_logic && m_logic->handleBack()))
        return;
    if (m_dismissable || (byBack && m_closesByBack))
        close();
}

Router::Router(QQmlEngine& engine, QQuickItem& stage, std::span<const Route> routes)
    : m_engine(engine), m_stage(stage), m_routes(routes)
{
    current = this;
    if (stage.window())
        stage.window()->installEventFilter(this);
}

Router::~Router()
{
    closeAll();
    current = nullptr;
}

void Router::closeAll()
{
    m_ending = true;
    while (!m_entries.empty())
        m_entries.back()->close();
    while (!m_leaving.empty())
        bury(m_leaving.back());
    m_forMain.clear();
}

const Route* Router::find(const QString& path) const
{
    const auto found =
        std::ranges::find_if(m_routes, [&](const Route& row) { return path == QLatin1String(row.path); });
    return found == m_routes.end() ? nullptr : &*found;
}

Task<QVariant> Router::push(QString route, PushOptions options)
{
    const Route* row = find(withoutQuery(route));
    if (!row) {
        NotBuilt("page " + withoutQuery(route));
        showToast("该页面暂未开放");
        if (m_entries.empty() && find(mainRoute))
            open(mainRoute);
        co_return QVariant();
    }
    if (row->login == Login::Yes && !app().isLoggedIn()) {
        PushOptions loginOptions;
        loginOptions.replaces = std::exchange(options.replaces, {});
        loginOptions.arguments = options.loginArguments;
        loginOptions.arguments["pushedScreen"] = route;
        co_await login(loginOptions);
        if (!app().isLoggedIn())
            co_return QVariant();
    }
    if (withoutQuery(route) == loginRoute && !options.arguments.contains("sourceScreen"))
        options.arguments["sourceScreen"] = pageBelow(options.replaces.lock());
    Arguments arguments;
    arguments.given = options.arguments;
    if (const int question = route.indexOf('?'); question >= 0)
        arguments.query = QUrlQuery(route.mid(question + 1));
    ShowOptions shown;
    shown.kind = withoutQuery(route) == loginRoute ? PageKind::Login : PageKind::Page;
    shown.name = withoutQuery(route);
    shown.replaces = options.replaces;
    shown.inTab = options.inTab;
    shown.arguments = options.arguments;
    std::shared_ptr<RouteEntry> entry;
    QString fault;
    try {
        entry = show(row->page, row->make(arguments), shown);
    } catch (const std::exception& error) {
        fault = QString::fromUtf8(error.what());
    }
    if (!entry) {
        showToast("页面打开失败");
        throw Failure("page " + route + " didn't open: " + fault);
    }
    const QFuture<QVariant> closed = entry->result();
    entry.reset(); // whoever waits must not keep the page
    co_return co_await closed;
}

// The page to which a login leads back: the one that asked for it, or the main screen with the pages of its tabs. Never
// another login page, which may still be open when a session ends again.
QString Router::pageBelow(const std::shared_ptr<RouteEntry>& replaced) const
{
    const auto covers = [&](const auto& entry) {
        return entry != replaced && entry->m_kind == PageKind::Page && entry->m_stage == &m_stage;
    };
    const auto page = std::find_if(m_entries.rbegin(), m_entries.rend(), covers);
    return page == m_entries.rend() ? QString() : (*page)->name();
}

Task<> Router::login(PushOptions options)
{
    const QFuture<bool> notice = sessionNotice;
    if (!notice.isFinished())
        co_await notice;
    const QString page = loginRoute;
    const auto isLogin = [&](const auto& entry) { return entry->name() == page; };
    const auto open = std::ranges::find_if(m_entries, isLogin);
    if (open == m_entries.end()) {
        co_await push(page, options);
        co_return;
    }
    const QFuture<QVariant> closed = (*open)->result();
    co_await closed;
}

Task<bool> ensureLogin(QVariantMap loginArguments)
{
    if (!app().isLoggedIn()) {
        PushOptions options;
        options.arguments = loginArguments;
        co_await router().login(options);
    }
    co_return app().isLoggedIn();
}

void Router::open(const QString& route, const PushOptions& options)
{
    spawn(nullptr, [this, route, options] { return push(route, options); });
}

QQuickItem* Router::build(const QString& page, PageLogic* logic, QQuickItem* parent, const QVariantMap& more)
{
    auto& component = m_components[page];
    if (!component)
        component = std::make_unique<QQmlComponent>(&m_engine, QUrl("qrc:/qt/qml/portal/" + page));
    QVariantMap properties = more;
    properties["parent"] = QVariant::fromValue(parent);
    if (logic)
        properties["logic"] = QVariant::fromValue<QObject*>(logic);
    // Within the context of what it lies in: that ends first, and with it all bindings, which would read what is gone.
    QObject* object =
        component->isReady() ? component->createWithInitialProperties(properties, qmlContext(parent)) : nullptr;
    auto* item = qobject_cast<QQuickItem*>(object);
    if (!item) {
        const QString why = component->errorString();
        delete object;
        m_components.erase(page);
        throw Failure(page + ": " + (why.isEmpty() ? "is no item" : why.trimmed()));
    }
    item->setParent(parent);
    return item;
}

std::shared_ptr<RouteEntry> Router::show(const QString& page, const std::shared_ptr<PageLogic>& logic,
                                         const ShowOptions& options)
{
    if (m_ending) // a question that nobody could answer would keep its step waiting beyond the app
        throw Failure("the app ends");
    const std::shared_ptr<RouteEntry> asked = options.replaces.lock();
    const std::shared_ptr<RouteEntry> replaced = asked && asked->isOpen() ? asked : nullptr;
    auto entry = std::make_shared<RouteEntry>();
    entry->m_kind = options.kind;
    entry->m_name = options.name.isEmpty() && entry->isPage() ? page : options.name;
    entry->m_page = page;
    entry->m_arguments = options.arguments;
    entry->m_dismissable = options.dismissable;
    entry->m_closesByBack = options.closesByBack;
    entry->m_logic = logic;
    entry->m_stage = replaced ? replaced->m_stage.get() : options.inTab && isTabInSight() ? m_tab.get() : &m_stage;
    QQmlEngine::setObjectOwnership(entry.get(), QQmlEngine::CppOwnership);
    entry->m_layer = build("app/views/PageLayer.qml", nullptr, entry->m_stage,
                           {{"kind", int(options.kind)}, {"entry", QVariant::fromValue<QObject*>(entry.get())}});

    // It has its place before its controller starts, so that whatever is opened there lies above it.
    const bool first = m_entries.empty();
    entry->m_router = this;
    m_entries.insert(placeFor(*entry, replaced), entry);
    restack();
    try {
        if (logic)
            logic->begin(entry);
        if (entry->isOpen()) {
            QVariantMap size;
            if (entry->isPage())
                size = {{"width", entry->m_stage->width()}, {"height", entry->m_stage->height()}};
            entry->m_item = build(page, logic.get(), entry->m_layer->property("slot").value<QQuickItem*>(), size);
        }
    } catch (...) {
        discard(entry);
        throw;
    }
    if (entry->isOpen()) {
        if (options.kind == PageKind::Floating)
            entry->m_item->setPosition(options.place);
        entry->m_layer->setProperty("page", QVariant::fromValue(entry->m_item.get()));
        QMetaObject::invokeMethod(entry->m_layer, "enter", Q_ARG(QVariant, QVariant(!first)));
        if (logic)
            QMetaObject::invokeMethod(logic.get(), [logic] { logic->becomeReady(); }, Qt::QueuedConnection);
    }
    if (replaced)
        replaced->close();
    return entry;
}

// Nothing that stays lies over the main screen with its bar.
bool Router::isTabInSight() const
{
    const auto covers = [&](const auto& entry) {
        return entry->m_kind != PageKind::Busy && entry->m_kind != PageKind::Floating && entry->m_stage == &m_stage;
    };
    const auto last = std::find_if(m_entries.rbegin(), m_entries.rend(), covers);
    return m_tab && last != m_entries.rend() && (*last)->m_item && (*last)->m_item->isAncestorOf(m_tab);
}

// Above the page that it replaces; in a tab below whatever covers the main screen; else on top.
std::vector<std::shared_ptr<RouteEntry>>::iterator Router::placeFor(const RouteEntry& entry,
                                                                    const std::shared_ptr<RouteEntry>& replaced)
{
    if (replaced)
        return std::ranges::find(m_entries, replaced) + 1;
    if (entry.m_stage == &m_stage)
        return m_entries.end();
    const auto holdsTab = [&](const auto& other) {
        return other->m_item && other->m_item->isAncestorOf(entry.m_stage);
    };
    const auto host = std::ranges::find_if(m_entries, holdsTab);
    return std::find_if(host == m_entries.end() ? host : host + 1, m_entries.end(),
                        [this](const auto& other) { return other->m_stage == &m_stage; });
}

// One that couldn't be shown.
void Router::discard(const std::shared_ptr<RouteEntry>& entry)
{
    entry->m_router = nullptr;
    std::erase(m_entries, entry);
    if (entry->m_logic)
        entry->m_logic->end();
    delete entry->m_layer;
    restack();
}

void Router::closed(RouteEntry& entry, const QVariant& result)
{
    const std::shared_ptr<RouteEntry> kept = entry.shared_from_this();
    const auto entries = m_entries;
    for (auto inner = entries.rbegin(); inner != entries.rend(); ++inner) // pages of its tabs
        if (entry.m_item && (*inner)->m_layer && entry.m_item->isAncestorOf((*inner)->m_layer))
            (*inner)->close();
    const bool wasTop = top() == kept;
    std::erase(m_entries, kept);
    if (entry.m_logic)
        entry.m_logic->end();
    entry.m_result.give(result);
    m_leaving.push_back(kept);
    restack();
    if (m_clearing && !wasTop)
        entry.m_layer->setVisible(false);

    // The layer tells when it has moved out; its page is then deleted from the event loop, since it may be the page's
    // own button that closed it.
    connect(entry.m_layer, SIGNAL(gone()), this, SLOT(sweep()), Qt::QueuedConnection);
    QMetaObject::invokeMethod(entry.m_layer, "leave", Q_ARG(QVariant, QVariant(wasTop)));
    if (entry.isPage() && !m_ending && find(mainRoute) &&
        std::ranges::none_of(m_entries, [](const auto& other) { return other->isPage(); }))
        open(mainRoute);
    else if (wasTop && entry.isPage() && !m_clearing)
        tellShown(entry.m_stage);
}

// Whoever lies on top now, and with a page of a tab the main screen around it.
void Router::tellShown(const QQuickItem* freed)
{
    const auto shown = top();
    const auto onWindow = [this](const auto& entry) { return entry->m_stage == &m_stage; };
    const auto last = std::find_if(m_entries.rbegin(), m_entries.rend(), onWindow);
    if (last != m_entries.rend() && *last != shown && freed == &m_stage && (*last)->m_logic)
        (*last)->m_logic->tellShown();
    if (shown && shown->isOpen() && shown->m_logic)
        shown->m_logic->tellShown();
}

void Router::sweep()
{
    const auto leaving = m_leaving;
    for (auto entry = leaving.rbegin(); entry != leaving.rend(); ++entry) // a page's tabs go after it
        if (!(*entry)->m_layer || (*entry)->m_layer->property("isGone").toBool())
            bury(*entry);
}

void Router::bury(const std::shared_ptr<RouteEntry>& entry)
{
    const std::shared_ptr<RouteEntry> kept = entry;
    std::erase(m_leaving, kept);
    delete kept->m_item; // the page before its controller, or its bindings would read what is gone
    delete kept->m_layer;
    kept->m_logic.reset();
}

// Order in the list is order on the screen. Pages that are fully covered aren't drawn.
void Router::restack()
{
    const auto pageAbove = [this](size_t from, const QQuickItem* stage) -> QQuickItem* {
        for (; from < m_entries.size(); ++from)
            if (m_entries[from]->m_stage == stage && m_entries[from]->isPage())
                return m_entries[from]->m_layer;
        return nullptr;
    };
    for (size_t i = 0; i < m_entries.size(); ++i) {
        m_entries[i]->m_layer->setZ(double(i));
        m_entries[i]->m_layer->setProperty("above", QVariant::fromValue(pageAbove(i + 1, m_entries[i]->m_stage)));
    }
    if (m_tab)
        m_tab->setProperty("above", QVariant::fromValue(pageAbove(0, m_tab)));
    for (const QQuickItem* stage : {m_tab.get(), &m_stage}) {
        const auto isHere = [&](const auto& entry) { return entry->m_stage == stage; };
        const auto last = std::find_if(m_entries.rbegin(), m_entries.rend(), isHere);
        if (last != m_entries.rend())
            (*last)->m_layer->setFocus(true);
    }
    app().waiting.goTo(place());
    if (isMainOnTop())
        for (const auto& step : std::exchange(m_forMain, {}))
            step.give(true);
}

std::shared_ptr<RouteEntry> Router::top() const
{
    const auto isThere = [this](const auto& entry) {
        return entry->m_stage == &m_stage || (m_tab && entry->m_stage == m_tab);
    };
    const auto found = std::find_if(m_entries.rbegin(), m_entries.rend(), isThere);
    return found == m_entries.rend() ? nullptr : *found;
}

bool Router::isMainOnTop() const
{
    const auto shown = top();
    return shown && shown->name() == mainRoute;
}

Task<> Router::mainScreenOnTop()
{
    while (!isMainOnTop()) { // it may be covered again by the time this step goes on
        if (m_ending)
            throw Failure("the app ends");
        const QFuture<bool> shown = m_forMain.emplace_back().future();
        co_await shown;
    }
}

const QObject* Router::place() const
{
    const auto isShown = [this](const auto& entry) {
        return entry->isPage() && (entry->m_stage == &m_stage || entry->m_stage == m_tab);
    };
    const auto page = std::find_if(m_entries.rbegin(), m_entries.rend(), isShown);
    if (page == m_entries.rend())
        return nullptr;
    const bool holdsTab = m_tab && (*page)->m_layer->isAncestorOf(m_tab);
    return holdsTab ? static_cast<const QObject*>(m_tab) : page->get();
}

void Router::showTab(QQuickItem* stack)
{
    m_tab = stack;
    restack();
}

bool Router::isCovered(const QQuickItem* stack) const
{
    return std::ranges::any_of(m_entries, [&](const auto& entry) { return entry->m_stage == stack; });
}

// Before the main screen is there, the start page leads to it; without one, the end of the last page does.
void Router::backToMain(const QString& name)
{
    const auto find = [this](const QString& wanted) { // the last one of that name
        const auto isIt = [&](const auto& entry) { return entry->name() == wanted; };
        const auto found = std::find_if(m_entries.rbegin(), m_entries.rend(), isIt);
        return found == m_entries.rend() ? m_entries.end() : found.base() - 1;
    };
    const QString wanted = name.isEmpty() ? mainRoute : name;
    auto target = find(wanted);
    if (target == m_entries.end() && wanted == mainRoute)
        target = find(startRoute);
    else if (target == m_entries.end()) {
        qInfo("back to %s: it isn't open", qUtf8Printable(wanted));
        return;
    }
    const QQuickItem* stage = target == m_entries.end() ? &m_stage : (*target)->m_stage.get();
    std::vector<std::shared_ptr<RouteEntry>> above;
    std::copy_if(target == m_entries.end() ? m_entries.begin() : target + 1, m_entries.end(), std::back_inserter(above),
                 [&](const auto& entry) { return entry->m_stage == stage || entry->m_stage == &m_stage; });
    const bool hidden = std::ranges::any_of(above, [](const auto& entry) { return entry->isPage(); });
    m_clearing = true;
    for (const auto& entry : above)
        entry->close();
    m_clearing = false;
    if (hidden)
        tellShown(&m_stage);
}

bool Router::back()
{
    const auto entry = top();
    if (!entry)
        return false;
    if (entry != m_entries.front() || !entry->isPage()) {
        entry->dismiss(true);
        return true;
    }
    return entry->m_logic && entry->m_logic->handleBack();
}

bool Router::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() == QEvent::KeyPress) { // an input method takes the press that ends a composition, not its release
        const auto* pressed = static_cast<QKeyEvent*>(event);
        if (pressed->key() == Qt::Key_Back || pressed->key() == Qt::Key_Escape)
            return pressed->isAutoRepeat() || back(); // held down, it is still one step
    }
    return QObject::eventFilter(watched, event);
}

} // namespace portal
