#include "game/gui/controls/game_window.h"

#include "game/base/debug.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/lua/lua_manager.h"

GameWindow::GameWindow(const std::string& ID, RDWndBase* parent)
    : RDWndDialog(ID, parent ? parent : UIManager::The().GetDeskTopM(), 0, 0, 0)
{
}

bool GameWindow::Build(std::string_view name)
{
    if (name.empty())
        name = GetIDM();
    const bool hasLayout = !LuaGUIManager::Instance().GetLayOut(name).empty();
    const bool isBuilt = hasLayout ? LoadLayOut(name) : OpenWindowScript(*this, name);
    if (!isBuilt)
        CDebug::LogError("{0}: there is no layout {1}, and no window script", GetIDM(), name);
    CalSize();
    return isBuilt;
}

void GameWindow::Centre()
{
    m_isCentred = true;
    if (const RDWndBase* parent = GetParentM()) {
        const RDSize room = parent->GetSizeM();
        SetPosM((room.cx - m_UISize.cx) / 2, (room.cy - m_UISize.cy) / 2);
    }
}

bool GameWindow::OnSizeChangeParentM(RDWndBase* window)
{
    if (m_isCentred)
        Centre();
    return RDWndDialog::OnSizeChangeParentM(window);
}

void ModifyWndProperty(RDWndBase* window, unsigned flags, RDPoint place, RDSize size)
{
    if (!window)
        return;
    if (flags & WndMovable)
        window->SetMoveWithLBM();
    if (flags & WndClosesByEsc)
        window->SetIsESCClose(true);
    if (flags & WndPlaced)
        window->SetPosM(place.x, place.y);
    if (RDWndBase* backdrop = window->FindChildM("GUI_2"))
        backdrop->SetCanRevMsg(false);
    if (flags & WndPopup)
        UIManager::The().PushPopUpDialogM(*window);
    if (flags & WndSized)
        window->SetSizeM(size.cx, size.cy);
    window->UpDatedataM();
}
