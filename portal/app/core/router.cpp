#include "portal/app/core/router.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/not_built.h"

#include <QDebug>
#include <QKeyEvent>
#include <QQuickWindow>

namespace portal {

namespace {

Router* current = nullptr;
constexpr auto loginRoute = "/login_screen";
constexpr auto mainRoute = "/main_screen";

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

void RouteEntry::dismiss()
{
    if (!m_router || (m_logic && m_logic->onBack()) || !m_dismissable)
        return;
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
    while (!m_entries.empty())
        m_entries.back()->close();
    while (!m_leaving.empty())
        bury(m_leaving.back());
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
    bool replace = options.replace;
    if (row->login == Login::Yes && !app().isLoggedIn()) {
        PushOptions login;
        login.replace = std::exchange(replace, false);
        login.arguments = options.loginArguments;
        login.arguments["pushedScreen"] = route;
        const QString loginPage = loginRoute;
        co_await push(loginPage, login);
        if (!app().isLoggedIn())
            co_return QVariant();
    }
    Arguments arguments;
    arguments.given = options.arguments;
    if (const int question = route.indexOf('?'); question >= 0)
        arguments.query = QUrlQuery(route.mid(question + 1));
    ShowOptions shown;
    shown.kind = withoutQuery(route) == loginRoute ? PageKind::Login : PageKind::Page;
    shown.name = withoutQuery(route);
    shown.replace = replace;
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
    QObject* object = component->isReady() ? component->createWithInitialProperties(properties) : nullptr;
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
    auto entry = std::make_shared<RouteEntry>();
    entry->m_name = options.name;
    entry->m_arguments = options.arguments;
    entry->m_kind = options.kind;
    entry->m_dismissable = options.dismissable;
    entry->m_logic = logic;
    QQmlEngine::setObjectOwnership(entry.get(), QQmlEngine::CppOwnership);
    if (logic) {
        QQmlEngine::setObjectOwnership(logic.get(), QQmlEngine::CppOwnership);
        logic->m_entry = entry;
        logic->onInit();
    }
    entry->m_layer = build("app/views/PageLayer.qml", nullptr, &m_stage,
                           {{"kind", int(options.kind)}, {"entry", QVariant::fromValue<QObject*>(entry.get())}});
    try {
        QVariantMap size;
        if (entry->isPage())
            size = {{"width", m_stage.width()}, {"height", m_stage.height()}};
        entry->m_item = build(page, logic.get(), entry->m_layer->property("slot").value<QQuickItem*>(), size);
    } catch (...) {
        delete entry->m_layer;
        throw;
    }
    if (options.kind == PageKind::Floating)
        entry->m_item->setPosition(options.place);
    entry->m_layer->setProperty("page", QVariant::fromValue(entry->m_item.get()));
    entry->m_router = this;

    const std::shared_ptr<RouteEntry> replaced = options.replace ? top() : nullptr;
    const bool first = m_entries.empty();
    m_entries.push_back(entry);
    restack();
    QMetaObject::invokeMethod(entry->m_layer, "enter", Q_ARG(QVariant, QVariant(!first)));
    if (replaced)
        replaced->close();
    if (logic)
        QMetaObject::invokeMethod(
            logic.get(), [logic] { logic->closed() ? void() : logic->onReady(); }, Qt::QueuedConnection);
    return entry;
}

void Router::closed(RouteEntry& entry, const QVariant& result)
{
    const std::shared_ptr<RouteEntry> kept = entry.shared_from_this();
    const bool wasTop = top() == kept;
    std::erase(m_entries, kept);
    if (entry.m_logic) {
        entry.m_logic->m_entry.reset();
        entry.m_logic->m_subscriptions.clear();
        entry.m_logic->onClose();
    }
    entry.m_result.give(result);
    m_leaving.push_back(kept);
    restack();

    // The layer tells when it has moved out; its page is then deleted from the event loop, since it may be the page's
    // own button that closed it.
    connect(entry.m_layer, SIGNAL(gone()), this, SLOT(sweep()), Qt::QueuedConnection);
    QMetaObject::invokeMethod(entry.m_layer, "leave", Q_ARG(QVariant, QVariant(wasTop)));
    if (wasTop && entry.isPage() && top() && top()->m_logic)
        top()->m_logic->onShown();
}

void Router::sweep()
{
    const auto leaving = m_leaving;
    for (const auto& entry : leaving)
        if (!entry->m_layer || entry->m_layer->property("isGone").toBool())
            bury(entry);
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
    for (size_t i = 0; i < m_entries.size(); ++i) {
        QQuickItem* above = nullptr;
        for (size_t j = i + 1; j < m_entries.size() && !above; ++j)
            if (m_entries[j]->isPage())
                above = m_entries[j]->m_layer;
        m_entries[i]->m_layer->setZ(double(i));
        m_entries[i]->m_layer->setProperty("above", QVariant::fromValue(above));
    }
    if (!m_entries.empty())
        m_entries.back()->m_layer->setFocus(true);
}

void Router::backToMain(const QString& name)
{
    const QString wanted = name.isEmpty() ? mainRoute : name;
    if (std::ranges::none_of(m_entries, [&](const auto& entry) { return entry->name() == wanted; })) {
        qInfo("back to %s: it isn't open", qUtf8Printable(wanted));
        return;
    }
    while (top()->name() != wanted)
        top()->close();
}

void Router::closeDialogs()
{
    const auto entries = m_entries;
    for (const auto& entry : entries)
        if (entry->kind() == PageKind::Dialog)
            entry->close();
}

bool Router::back()
{
    const auto entry = top();
    if (!entry)
        return false;
    if (m_entries.size() > 1 || !entry->isPage()) {
        entry->dismiss();
        return true;
    }
    return entry->m_logic && entry->m_logic->onBack();
}

bool Router::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() == QEvent::KeyRelease) {
        const int key = static_cast<QKeyEvent*>(event)->key();
        if (key == Qt::Key_Back || key == Qt::Key_Escape)
            return back();
    }
    return QObject::eventFilter(watched, event);
}

} // namespace portal
