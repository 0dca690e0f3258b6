#include "game/login/age_limit.h"

#include "game/gui/gui_form_manager.h"
#include "game/gui/ui_manager.h"

static const bool s_knowsAgeLimit = GUIFormManager::Know<AgeLimit>();

AgeLimit::AgeLimit(const std::string& ID) : GameWindow(ID)
{
    if (OpenWindowScript(*this, "AgeLimitScript"))
        UIManager::The().m_FloatingWnd = this;
}
