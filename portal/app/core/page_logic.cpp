#include "portal/app/core/page_logic.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/router.h"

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
    router().open(route, {.arguments = arguments});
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

} // namespace portal
