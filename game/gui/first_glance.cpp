#include "game/gui/first_glance.h"

#include "game/base/now.h"
#include "game/gui/ui_manager.h"

#include <cstdlib>

void FirstGlance::Begin()
{
    m_began = SeenTime();
    m_finger.reset();
}

void FirstGlance::BeginAtFinger()
{
    m_began = SeenTime();
    m_finger = UIManager::The().GetMousePos();
}

bool FirstGlance::IsOver(int elsewhere) const
{
    constexpr uint32_t kLasts = 500; // milliseconds
    if (!m_began || SeenTime() - *m_began >= kLasts)
        return true;
    const RDPoint moved = m_finger ? UIManager::The().GetMousePos() - *m_finger : RDPoint{};
    return std::abs(moved.x) >= elsewhere || std::abs(moved.y) >= elsewhere;
}
