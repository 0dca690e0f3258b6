#include "game/windows/main/game_main_interface.h"

#include "game/base/not_built.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"

static const bool s_opens =
    GuiCalls::OpenMainInterface.Fill([] { GUIFormManager::Instance().ShowClass<GameMainInterface>(); });

GameMainInterface::GameMainInterface(const std::string& ID) : RDWndBase(ID, UIManager::The().GetDeskTopM())
{
    m_chat = GuiCalls::MakeChatWindow(this);
    NotBuilt("the main interface beside the chat");
    Place();
}

void GameMainInterface::Place()
{
    constexpr int Left = 163, Height = 139;
    const RDSize room = GetParentM()->GetSizeM();
    if (RDWndBase* chat = m_chat.Get())
        chat->SetPosM(Left, room.cy - Height);
}

bool GameMainInterface::OnSizeChangeParentM(RDWndBase* window)
{
    Place();
    return RDWndBase::OnSizeChangeParentM(window);
}
