#include "portal/app/core/page_logic.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/router.h"
#include "portal/app/core/toast.h"

#include <QQmlEngine>

namespace portal {

EventBus& PageLogic::bus()
{
    return app().events;
}

bool PageLogic::isTop() const
{
    const auto entry = m_entry.lock();
    return entry && entry->isTop();
}

void PageLogic::close(const QVariant& result)
{
    if (const auto entry = m_entry.lock())
        entry->close(result);
}

void PageLogic::open(const QString& route, const QVariantMap& arguments)
{
    if (!closed())
        router().open(route, {.arguments = arguments});
}

void PageLogic::replaceWith(const QString& route, const QVariantMap& arguments)
{
    if (!closed())
        router().open(route, {.replaces = m_entry, .arguments = arguments});
}

void PageLogic::replaceWith(const QString& page, const std::shared_ptr<PageLogic>& logic)
{
    if (!closed())
        router().show(page, logic, {.replaces = m_entry});
}

const Timer& PageLogic::after(int ms, std::function<void()> step)
{
    return keep(app().clock.after(ms, std::move(step)));
}

const Timer& PageLogic::every(int ms, std::function<void()> step)
{
    return keep(app().clock.every(ms, std::move(step)));
}

const Timer& PageLogic::keep(Timer timer)
{
    std::erase_if(m_timers, [](const Timer& known) { return !known.running(); });
    if (closed())
        timer.stop();
    m_timers.push_back(std::move(timer));
    return m_timers.back();
}

void PageLogic::setStatus(Status status)
{
    if (std::exchange(m_status, status) != status)
        emit statusChanged();
}

Task<> PageLogic::runLoad(std::function<Task<>()> step)
{
    Status outcome = Success;
    try {
        co_await step();
    } catch (const std::exception& error) {
        logException(error);
        outcome = Error;
    }
    setStatus(outcome);
}

Task<> PageLogic::runOnce(const char* name, std::function<Task<>()> step, QString words)
{
    const auto ended = qScopeGuard([this, name] { m_running.erase(name); });
    co_await runTap(step, words);
}

void PageLogic::adopt(const std::shared_ptr<PageLogic>& child)
{
    m_children.push_back(child);
    if (m_life == Life::Open || m_life == Life::Ready)
        child->begin(m_entry);
    if (m_life == Life::Ready)
        QMetaObject::invokeMethod(child.get(), [child] { child->becomeReady(); }, Qt::QueuedConnection);
}

void PageLogic::begin(const std::weak_ptr<RouteEntry>& entry)
{
    if (m_life != Life::New)
        return;
    QQmlEngine::setObjectOwnership(this, QQmlEngine::CppOwnership);
    m_entry = entry;
    m_life = Life::Open;
    onInit();
    for (size_t i = 0; i < m_children.size() && !closed(); ++i) // hooks may adopt more
        m_children[i]->begin(entry);
}

void PageLogic::becomeReady()
{
    if (m_life != Life::Open)
        return;
    m_life = Life::Ready;
    onReady();
    for (size_t i = 0; i < m_children.size() && !closed(); ++i)
        m_children[i]->becomeReady();
}

void PageLogic::tellShown()
{
    if (m_life != Life::Ready)
        return;
    onShown();
    for (size_t i = 0; i < m_children.size() && !closed(); ++i)
        if (shows(*m_children[i]))
            m_children[i]->tellShown();
}

bool PageLogic::handleBack()
{
    const auto children = m_children;
    return std::ranges::any_of(children, [this](const auto& child) { return shows(*child) && child->handleBack(); }) ||
           onBack();
}

void PageLogic::tellFault(const std::exception& error) const
{
    if (!closed())
        showErrorToast(error);
}

void PageLogic::tellFault(const std::exception_ptr& error) const
{
    if (!closed())
        showErrorToast(error);
}

void PageLogic::end()
{
    if (m_life == Life::Closed)
        return;
    m_life = Life::Closed;
    m_entry.reset();
    m_subscriptions.clear();
    for (Timer& timer : m_timers)
        timer.stop();
    const auto children = m_children;
    for (const auto& child : children)
        child->end();
    onClose();
}

} // namespace portal
