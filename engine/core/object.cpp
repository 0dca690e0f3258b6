#include "engine/core/object.h"

namespace engine {

Object::Object()
{
    static uint32_t last = 0;
    m_instanceId = ++last;
}

Object::~Object()
{
    MarkDestroyed();
}

void Object::MarkDestroyed()
{
    m_destroyed = true;
    if (!m_life)
        return;
    m_life->alive = false;
    if (m_life->references == 0)
        delete m_life;
    m_life = nullptr;
}

Object::Life* Object::SharedLife() const
{
    static Life dead{{}, false, 1}; // never freed: the reference that the count starts with stays
    if (m_destroyed)
        return &dead;
    if (!m_life)
        m_life = new Life;
    return m_life;
}

} // namespace engine
