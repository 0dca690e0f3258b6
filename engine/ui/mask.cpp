#include "engine/ui/mask.h"

#include "engine/core/log.h"

namespace engine::ui {

void Mask::OnWake()
{
    m_box = BoxOf(Owner());
    if (!m_box) {
        LogError("{} has no box: make its object with ui::Create", Describe());
        return;
    }
    if (m_box->m_mask)
        LogWarning("{} has two masks: the later one counts", Owner().Path());
    m_box->m_mask = this;
}

void Mask::OnEnable()
{
    MaskChanged();
}

void Mask::OnDisable()
{
    MaskChanged();
}

void Mask::OnDestroy()
{
    if (m_box && m_box->m_mask == this)
        m_box->m_mask = nullptr;
    MaskChanged();
}

void Mask::MaskChanged()
{
    if (m_box)
        m_box->Ask(Box::Ordering);
}

void ShapeMask::SetShowsGraphic(bool on)
{
    if (on == m_showsGraphic)
        return;
    m_showsGraphic = on;
    MaskChanged();
}

} // namespace engine::ui
