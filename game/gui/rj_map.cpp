#include "game/gui/rj_map.h"

#include "game/gui/gui_events.h"
#include "game/gui/ui_manager.h"
#include "game/gui/ui_utility.h"
#include "game/gui/wnd_base.h"

void RJMap::Tell(const TouchEvent& call, int kind, const engine::ui::PointerEvent& event) const
{
    const RDWndBase* dialog = UIManager::The().GetCurPopUpDialogM();
    if (call && IsLive() && !(dialog && dialog->GetVisibleM()))
        call(kind, event, UIUtility::GetLocalPosition(event), event.finger);
}

bool RJMap::OnPress(const engine::ui::PointerEvent& event)
{
    Tell(onDown, mouse_lbDown, event);
    return true;
}

void RJMap::OnClick(const engine::ui::PointerEvent& event)
{
    Tell(onClick, mouse_lbClick, event);
}
