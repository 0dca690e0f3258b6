#include "portal/app/core/events.h"

#include "portal/app/core/task.h"

namespace portal {

void EventBus::tell(std::type_index type, const void* event)
{
    const auto found = m_listeners.find(type);
    if (found == m_listeners.end())
        return;
    std::erase_if(found->second, [](const auto& listener) { return listener.expired(); });
    const auto walked = found->second; // listeners come and go while they are told
    for (const auto& weak : walked) {
        const auto listener = weak.lock();
        if (!listener)
            continue;
        try {
            (*listener)(event);
        } catch (const std::exception& error) {
            logException(error);
        }
    }
}

} // namespace portal
