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

void LoginWindow::OnPress(std::string_view control, std::function<void()> call)
{
    if (RDWndBase* const found = GetChildM(control))
        found->SetOnLButtonClick([call = std::move(call)](EventDataD&) { call(); });
}

void LoginWindow::ShowControl(std::string_view control, bool show)
{
    if (RDWndBase* const found = GetChildM(control))
        found->SetVisibleM(show);
}

void LoginWindow::EnableControl(std::string_view control, bool enable)
{
    if (RDWndBase* const found = GetChildM(control); found && found->GetEnableM() != enable)
        found->SetEnableM(enable);
}

void LoginWindow::SetControlText(std::string_view control, std::string text)
{
    if (RDWndBase* const found = GetChildM(control))
        found->SetTextM(std::move(text));
}

std::string LoginWindow::ControlText(std::string_view control) const
{
    const RDWndBase* const found = GetChildM(control);
    return found ? found->GetTextM() : "";
}
