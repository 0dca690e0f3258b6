#include "game/login/queue_rank.h"

#include "game/framework/managers.h"
#include "game/net/net_manager.h"
#include "game/net/net_module.h"
#include "game/protocol/login_messages.h"
#include "game/session/game_status.h"

QueueRank::QueueRank(const std::string& ID) : LoginWindow(ID)
{
    OpenScript("QueueRank");
    OnChildClick("QueueWnd\\CanCelQueue", [this] { CanCelQueue(); });
    SetChildText("QueueWnd\\ServerName", GameStatus::Instance().m_CurServerName);
}

void QueueRank::SetRank(uint32_t rank)
{
    SetChildText("QueueWnd\\RankEdit", std::to_string(rank));
}

void QueueRank::CanCelQueue()
{
    Modules::Net()->Send(protocol::CancelQueueNtf());
    GameStatus::Instance().m_TryReConnectGate = false;
    Managers::Net()->Disconnect();
    Client::Instance().FSM.Transition(GameState::SelectServer);
}
