#include "game/gui/first_glance.h"

#include "game/base/now.h"
#include "game/gui/ui_manager.h"

#include <cstdlib>

void FirstGlance::Begin()
{
    m_began = SeenTime();
    m_lasts = kLasts;
    m_finger.reset();
}

void FirstGlance::BeginAtFinger(uint32_t lasts)
{
    m_began = SeenTime();
    m_lasts = lasts;
    m_finger = UIManager::The().GetMousePos();
}

bool FirstGlance::IsOver(int elsewhere) const
{
    if (!m_began || !UIManager::The().IsPlayerHeard() || SeenTime() - *m_began >= m_lasts)
        return true;
    const RDPoint moved = m_finger ? UIManager::The().GetMousePos() - *m_finger : RDPoint{};
    return std::abs(moved.x) >= elsewhere || std::abs(moved.y) >= elsewhere;
}
