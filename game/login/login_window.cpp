#include "game/login/login_window.h"

#include "game/gui/controls/game_window.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"

LoginWindow::LoginWindow(const std::string& ID, RDWndBase* parent)
    : RDWndBase(ID, parent ? parent : UIManager::The().GetDeskTopM())
{
}

bool LoginWindow::OpenScript(std::string_view name)
{
    return OpenWindowScript(*this, name);
}
