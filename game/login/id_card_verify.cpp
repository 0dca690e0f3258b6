#include "game/login/id_card_verify.h"

#include "game/base/not_built.h"
#include "game/framework/managers.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/auto_login_handle.h"
#include "game/login/boxes.h"
#include "game/login/leave_game.h"
#include "game/login/login_gui.h"
#include "game/net/net_module.h"
#include "game/protocol/session_messages.h"
#include "game/session/game_status.h"

void IdCardVerify::CheckIdentity()
{
    if (LoginGUI* const login = GUIFormManager::Instance().GetClass<LoginGUI>())
        login->SetLoginWndVisible(false);
    switch (m_RealnameStatus) {
    case 3:
    case 201:
    case 203:
        NotBuilt("the check of the player's real name");
        return ShowBox(LanguageText(553));
    case 101:
    case 102:
    case 103: // not now: he may log in again
        ShowBox(LanguageText(m_RealnameStatus == 103 ? 552 : 546));
        return LeaveGame::BackFromRoles();
    default:
        return CompleteAnti();
    }
}

void IdCardVerify::CompleteAnti()
{
    if (LoginGUI* const login = GUIFormManager::Instance().GetClass<LoginGUI>())
        login->LoginSucess();
    else if (Client::Instance().FSM.CurrentStateID() != GlobalAction::QueueRank)
        return; // a login that nobody waits for here
    if (std::exchange(AutoLoginHandle::Instance().m_oldClientIsCloud, false)) {
        Modules::Net()->Send(protocol::ReloginRefreshReq());
        return;
    }
    GameStatus::Instance().m_ShowSelectRole = true;
    Client::Instance().FSM.Transition(GameState::SelectRole);
}
