#include "portal/points/balance.h"

#include "portal/points/events.h"

namespace portal {

void PointsBalance::onInit()
{
    on<PointsChangedEvent>([this](const PointsChangedEvent&) { refresh(); });
}

void PointsBalance::onReady()
{
    if (m_asking == 0) // the page may have begun already
        refresh();
}

void PointsBalance::set(Num points)
{
    m_loads.next();
    if (std::exchange(m_points, points) != points)
        emit changed();
}

void PointsBalance::refresh()
{
    spawn([this] { return load(); });
}

void PointsBalance::follow(const ListLogicBase& list)
{
    connect(&list, &ListLogicBase::headerChanged, this, [this, &list] {
        if (list.header() == ListLogicBase::Refreshing)
            onReady();
    });
}

void PointsBalance::askAgain()
{
    spawnOnce("ask", [this] { return load(); });
}

Task<Num> PointsBalance::ask()
{
    const auto score = co_await api(ep::getPlayerScore);
    if (score.error)
        std::rethrow_exception(score.error);
    co_return score.entity;
}

Task<> PointsBalance::load()
{
    const auto current = m_loads.next();
    ++m_asking;
    const auto answered = qScopeGuard([this] { --m_asking; });
    const Num points = co_await ask();
    if (current())
        set(points);
}

} // namespace portal
