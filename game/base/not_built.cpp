#include "game/base/not_built.h"

#include "engine/core/log.h"

#include <mutex>
#include <set>

void NotBuilt(std::string_view what)
{
    static std::mutex lock;
    static std::set<std::string, std::less<>> told;
    const std::lock_guard guard(lock);
    if (told.emplace(what).second)
        engine::LogWarning("not built yet: {}", what);
}
